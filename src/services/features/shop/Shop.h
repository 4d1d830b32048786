#pragma once

#include <functional>
#include <string>
#include <unordered_map>
#include <vector>

#include "services/core/BaseServicesFetch.h"
#include "services/features/shop/ShopCatalog.h"

struct FetchCatalogResponse : HTTPUtils::BaseResult {
    DESCRIBED(FetchCatalogResponse, HTTPUtils::BaseResult)

    ShopCatalog catalog;
};

// What the player can buy, and buying it with gold.
class Shop : public BaseServicesFetch<FetchCatalogResponse> {
    DESCRIBED(Shop, PolledService)

public:
    // --- The catalog ---

    bool IsReady() const override { return _channelCatalog != nullptr; }
    // None until there is something to sell. "shop_refresh" tells of each answer.
    const Ptr<ShopCatalog>& ChannelCatalog() const { return _channelCatalog; }
    // Grows with each answer.
    int32_t ShopUpdateCounter() const { return _shopUpdateCounter; }

    bool HasShopItem(const std::string& key) const { return _itemLookup.contains(key); }
    bool OwnsShopItem(const std::string& itemKey) const;
    // The items that have any of the tags, without personal offers.
    std::vector<Ptr<CatalogItem>> GetFilteredCatalogItems(const std::vector<std::string>& tags) const;
    // Fetches the catalog anew when an offer has run out. The callback runs after that.
    using Callback = std::function<void()>;
    void CheckForExpiredItems(Callback callback);

    // --- Buying: the callback runs at the end, whatever came of it ---

    void PurchaseItem(const std::string& itemKey, int32_t purchaseCount, bool useGold, Callback callback);
    // One item, always at the catalog's own platform.
    void PurchaseItem(const std::string& itemKey, const std::string& platformOverride, bool useGold, Callback callback);
    // One at a time. Without gold it is up to the platform's own store.
    void PurchaseItem(const std::string& itemKey, int32_t purchaseCount, const std::string& platformOverride,
                      bool useGold, Callback callback);
    void PurchaseWithGold(const CatalogItem& item, int32_t purchaseCount, Callback callback);

    // Opens the platform's store for an offer. Whoever knows such a store puts it here before the client starts.
    using PlatformStore = std::function<void(const CatalogItem& item, const std::string& platform, Callback callback)>;
    static PlatformStore BuyAtPlatformStore;

    // --- The personal offer ---

    void SetTargetedSaleSeen(Callback callback);
    // Invents an offer, to try out its window.
    void AddTestTargetedSale();

    void Init() override;
    bool ShouldAutoRefresh() const override { return !IsReady(); }
    void Abort() override;

private:
    std::string GetUrlPath() const override;
    Ptr<HttpRequest> SendHttpRequest(const std::string& path, AnswerCallback callback) override;
    void OnResponse(const FetchCatalogResponse& answer, Completed completed) override;
    void HandlePurchase(ResultCode result, const Callback& callback);
    void Merge(const ShopCatalog& newer);
    void EachFrame() override;
    void HandlePurchaseCompleted(const std::string& type, const std::string& payload);
    void HandleEntitlements(const std::string& type, const std::string& payload);
    void TellOfPurchase(const std::string& payload, const Callback& callback);

    Ptr<ShopCatalog> _channelCatalog;
    // The purchase that is under way.
    ExpectedAnswer _inFlight;
    // A purchase with gold waits for its answer.
    bool _isPaying = false;
    // A purchase was announced meanwhile, so it has worked even if the answer is lost.
    bool _isAnnounced = false;
    // The last purchase with gold. Its answer has told the player already, so its announcement must not.
    std::string _toldTransaction;
    int32_t _shopUpdateCounter = 0;
    // In real seconds since the start.
    double _lastExpiredCheckTime = 0;
    std::unordered_map<std::string, Ptr<CatalogItem>> _itemLookup;
};
