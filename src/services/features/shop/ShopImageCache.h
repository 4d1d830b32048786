#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/Component.h"
#include "engine/net/HttpRequest.h"
#include "services/features/shop/ShopCatalog.h"

// Where the picture of an offer is. `CACHED`: in a file, or not asked for yet. `NEEDS_DOWNLOAD`: in no file, until its
// download begins at once. `DOWNLOADING`: on its way from the file or the backend. `FAILED`: a placeholder stands in
// for good.
ENUM(ImageState, int32_t, NEEDS_DOWNLOAD, DOWNLOADING, CACHED, RESIDENT, FAILED);

struct ShopImageEntry : Record {
    explicit ShopImageEntry(const Ptr<CatalogItem>& item);

    const Ptr<CatalogItem>& ShopItem() const { return _shopItem; }
    const std::string& ImageUrl() const { return _shopItem->imageUrl; }
    const std::string& CachedFilePath() const { return _cachedFilePath; }
    int64_t PixelCount() const;
    void DropTexture();

    // The number of the last call for several images that named this one; 0 after a call for it alone. The lowest ones
    // are dropped first.
    int32_t KeepAliveCounter = 0;
    // In game time.
    float LastEnsuredTime = 0;
    // Downloads since the picture was last there.
    int32_t Attempts = 0;
    ImageState state = ImageState::CACHED;
    Ptr<HttpRequest> Download;

private:
    Ptr<CatalogItem> _shopItem;
    std::string _cachedFilePath;
};

// Keeps pictures of the shop: each is downloaded once, stays in a file, and is in memory only as long as there is room.
// In reserve.
class ShopImageCache : public Component {
    DESCRIBED(ShopImageCache, Component)

public:
    // Each offer once. Until somebody asks for it, its picture is not loaded.
    void AddShopItem(const Ptr<CatalogItem>& item);
    // Gives these offers their pictures, or the placeholder. Unknown keys are passed over.
    void EnsureImages(const std::vector<std::string>& itemKeys, std::function<void()> callback);
    // False for an unknown key, but true for the placeholder. The picture is the first to go when room is needed later.
    void EnsureSingleImage(const std::string& itemKey, std::function<void(bool isThere)> callback);

    void FreeResidentTextures();
    // Gives up all work and forgets the offers. Files stay.
    void Abort();

private:
    using Entries = std::vector<Ptr<ShopImageEntry>>;

    void Created() override;
    Routine EnsureAll(Entries entries, std::function<void()> callback);
    bool Settle(const Ptr<ShopImageEntry>& entry);
    Routine Load(Ptr<ShopImageEntry> entry);
    Routine StartDownload(Ptr<ShopImageEntry> entry);
    void DropStaleTextures(const Entries& justAskedFor);

    std::unordered_map<std::string, Ptr<ShopImageEntry>> _cache;
    int32_t _keepAliveCounter = 1;
};
