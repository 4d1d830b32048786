/*
 * Brings pictures of offers into memory on request, from a file or else by download, and drops old
 * ones when their pixels exceed a limit. A request starts EnsureAll, which asks Settle about its
 * entries each frame until none is on its way. Settle starts Load, which reads the file or hands
 * over to StartDownload; that saves the file and sets the entry back to CACHED, so the next frame
 * loads it from there. The state of an entry is what these routines share, while worker threads
 * only handle bytes, files and pictures. Offers must be added before they are asked for.
 */
#include "services/features/shop/ShopImageCache.h"

#include <algorithm>
#include <atomic>
#include <optional>

#include "base/Files.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/MurmurHash3.h"
#include "base/StableSort.h"
#include "engine/GameTime.h"
#include "engine/content/AssetCache.h"
#include "engine/content/Workers.h"
#include "services/core/ServicesManager.h"

// Part of each file name, so a new number makes the cache pass over files saved under the old one.
static constexpr int32_t IMAGE_CACHE_VERSION = 2;
// In pixels: about seven pictures of 640 by 640.
static constexpr int64_t MAX_TEXTURE_CACHE_SIZE = 2880000;

namespace {

std::string Folder() {
    return Files::Join(Files::PersistentFolder(), "ShopImageCache");
}

// Decodes and encodes a picture on another thread.
class PictureWork : public AsyncOperation {
public:
    // None for what is no picture.
    using Result = std::optional<Picture>;
    static Ptr<PictureWork> Begin(std::function<Result()> work) {
        auto operation = Make<PictureWork>();
        // The work holds its own share of the state, so it can finish even if the operation is
        // gone, as after Abort.
        Workers::Run([state = operation->_state, work = std::move(work)] {
            const EndOfWork end(state->IsDone);
            try {
                state->Outcome = work();
            } catch (const std::exception&) {
                // The outcome stays empty, which callers take as "no picture".
            }
        });
        return operation;
    }

    bool IsDone() const override { return _state->IsDone; }
    Result& Get() { return _state->Outcome; }

private:
    struct State {
        // Tells the waiting thread that the outcome may be read. The outcome itself has no lock,
        // so nobody may touch it earlier.
        std::atomic<bool> IsDone = false;
        Result Outcome;
    };
    std::shared_ptr<State> _state = std::make_shared<State>();
};

// An exception while decoding ends in Begin as an empty outcome, and Load then turns to the
// download.
PictureWork::Result ReadPicture(const std::string& path) {
    return Picture::Decode(Files::Read(path).value_or(""));
}

PictureWork::Result SavePicture(const std::string& bytes, const std::string& path) {
    Picture picture = Picture::Decode(bytes);
    std::string png;
    try {
        png = picture.EncodePng();
    } catch (const std::runtime_error&) {
        Log::Info("ShopImageCache: Failed to get raw texture data");
        // The picture is still good without its file. The next Load finds no file, though, and
        // downloads again until the attempts run out.
        return picture;
    }
    Log::Info(Format("ShopImageCache: writing texture file to {0}", path));
    Files::Write(path, png);
    return picture;
}

}  // namespace

DESCRIBE(ShopImageCache) {}

// --- One offer ---

ShopImageEntry::ShopImageEntry(const Ptr<CatalogItem>& item)
    : state(item->IsTargetedSale() ? ImageState::FAILED : ImageState::CACHED),
      _shopItem(item),
      _cachedFilePath(
          Files::Join(Folder(), Format("img_{0}_{1}.png", MurmurHash3::Hash(item->imageUrl), IMAGE_CACHE_VERSION))) {}

int64_t ShopImageEntry::PixelCount() const {
    const Asset<Texture>& texture = _shopItem->texture;
    // A failed entry counts as 0, because its texture is the shared placeholder and dropping it
    // would free nothing. A picture of 640 by 640 counts 409600.
    return texture && state != ImageState::FAILED ? int64_t{texture->Width()} * texture->Height() : 0;
}

void ShopImageEntry::DropTexture() {
    _shopItem->texture = nullptr;
    // Back to CACHED, so that the next request reads the file again. DOWNLOADING must stay as it
    // is, or a second load would start beside the first.
    if (state == ImageState::RESIDENT)
        state = ImageState::CACHED;
}

// --- Requests ---

void ShopImageCache::Created() {
    Files::MakeFolders(Folder());
}

void ShopImageCache::AddShopItem(const Ptr<CatalogItem>& item) {
    // A key that is there already keeps its first entry.
    if (!_cache.emplace(item->itemKey, Make<ShopImageEntry>(item)).second)
        Log::Error("The picture of " + item->itemKey + " is registered already");
}

void ShopImageCache::EnsureImages(const std::vector<std::string>& itemKeys, std::function<void()> callback) {
    // The first call gets number 2, and its entries carry it too. Entries that were never asked
    // for stay at 0, so they never match the current number.
    _keepAliveCounter++;
    Entries entries;
    for (const std::string& key : itemKeys) {
        auto entry = _cache.find(key);
        if (entry == _cache.end())
            continue;
        entry->second->KeepAliveCounter = _keepAliveCounter;
        entry->second->LastEnsuredTime = GameTime::Now();
        entries.push_back(entry->second);
    }
    StartRoutine(EnsureAll(std::move(entries), std::move(callback)));
}

void ShopImageCache::EnsureSingleImage(const std::string& itemKey, std::function<void(bool isThere)> callback) {
    auto found = _cache.find(itemKey);
    if (found == _cache.end())
        return callback(false);
    Ptr<ShopImageEntry> entry = found->second;
    // Sorts before every numbered entry in DropStaleTextures. During this request the entry is
    // still protected, since EnsureAll passes it on as just asked for.
    entry->KeepAliveCounter = 0;
    entry->LastEnsuredTime = GameTime::Now();
    StartRoutine(EnsureAll({entry}, [entry, callback = std::move(callback)] {
        callback(entry->state == ImageState::RESIDENT || entry->state == ImageState::FAILED);
    }));
}

Routine ShopImageCache::EnsureAll(Entries entries, std::function<void()> callback) {
    auto isOnItsWay = [this](const Ptr<ShopImageEntry>& entry) { return !Settle(entry); };
    // Counts rather than stopping at the first hit, because Settle also starts the loads: this way
    // all pictures load side by side instead of one after another.
    while (std::ranges::count_if(entries, isOnItsWay) > 0)
        co_await NextFrame();
    // Makes room only now that the sizes of the new pictures are known.
    DropStaleTextures(entries);
    callback();
}

// False while the picture is on its way.
bool ShopImageCache::Settle(const Ptr<ShopImageEntry>& entry) {
    switch (entry->state) {
        case ImageState::NEEDS_DOWNLOAD:
            Log::Error(
                Format("Should not be in this state {0} during this part of ShopImageCache processing", entry->state));
            // Counts as settled, so that the request ends instead of waiting on.
            return true;
        case ImageState::DOWNLOADING:
            // Also true while the file is being read. A second request for the same entry just
            // waits along.
            return false;
        case ImageState::CACHED:
            // Load leaves CACHED before its first wait, so the following frames do not start it
            // again.
            StartRoutine(Load(entry));
            return false;
        case ImageState::RESIDENT:
            return true;
        case ImageState::FAILED:
            // Personal offers begin as FAILED and therefore come straight here, without a file or
            // a download.
            entry->ShopItem()->texture = ServicesManager::Instance()->PlaceholderShopImage();
            return true;
    }
    return true;
}

Routine ShopImageCache::Load(Ptr<ShopImageEntry> entry) {
    const std::string path = entry->CachedFilePath();
    entry->state = ImageState::DOWNLOADING;
    if (Files::Exists(path)) {
        auto reading = PictureWork::Begin([path] { return ReadPicture(path); });
        co_await reading;
        if (auto& picture = reading->Get()) {
            auto texture = Make<Texture>(std::move(*picture), "Loaded shop image");
            Log::Info(Format("ShopImageCache: Loaded shop image {0}x{1}, {2}, {3} mips", texture->Width(),
                             texture->Height(), texture->FormatName(), texture->MipmapCount()));
            entry->ShopItem()->texture = texture;
            entry->state = ImageState::RESIDENT;
            // A file that goes missing later gets the full number of downloads again.
            entry->Attempts = 0;
            co_return;
        }
        Log::Info(Format("ShopImageCache: LoadImage failed for {0}", path));
    }
    // Reached without a file and also with one that cannot be decoded; the download then writes it
    // anew.
    entry->state = ImageState::NEEDS_DOWNLOAD;
    co_await StartDownload(entry);
}

Routine ShopImageCache::StartDownload(Ptr<ShopImageEntry> entry) {
    constexpr int32_t MostAttempts = 2;
    constexpr double MostSeconds = 60;
    // Compares before counting: attempts 0 and 1 download, 2 gives up. A failed request ends in
    // FAILED at once, so this limit matters when downloads succeed but their file cannot be read
    // back.
    bool isGivenUp = entry->Attempts++ >= MostAttempts;
    entry->state = isGivenUp ? ImageState::FAILED : ImageState::DOWNLOADING;
    if (isGivenUp)
        co_return;

    Ptr<HttpRequest> request = HttpRequest::Send({.Url = entry->ImageUrl(), .Timeout = MostSeconds});
    // Kept here so that Abort can reach the request while the routine waits.
    entry->Download = request;
    co_await request;
    entry->Download = nullptr;
    if (!request->IsSuccess()) {
        Log::Error(Format("Failed shop image entry download for imageUrl {0}. Using placeholder. {1}",
                          entry->ImageUrl(), request->Error()));
        entry->state = ImageState::FAILED;
        co_return;
    }

    auto saving = PictureWork::Begin(
        [bytes = request->Body(), path = entry->CachedFilePath()] { return SavePicture(bytes, path); });
    co_await saving;
    if (auto& picture = saving->Get()) {
        entry->ShopItem()->texture = Make<Texture>(std::move(*picture), "SHOP TEXTURE");
        // The picture is read back from its file next, which replaces this texture.
        entry->state = ImageState::CACHED;
    } else {
        Log::Info("ShopImageCache: Failed to read downloaded texture");
        entry->state = ImageState::FAILED;
    }
}

// --- Room ---

void ShopImageCache::DropStaleTextures(const Entries& justAskedFor) {
    int64_t size = 0;
    Entries candidates;
    for (const auto& [key, entry] : _cache) {
        size += entry->PixelCount();
        // Wanted are the entries of the latest call for several images, those marked to stay, and
        // those of the request that just ended, which may be an older one.
        bool isWanted = entry->KeepAliveCounter == _keepAliveCounter || entry->ShopItem()->KeepTextureResident ||
                        std::ranges::find(justAskedFor, entry) != justAskedFor.end();
        if (entry->PixelCount() > 0 && !isWanted)
            candidates.push_back(entry);
    }
    if (size <= MAX_TEXTURE_CACHE_SIZE)
        return;
    StableSort(candidates, [](const auto& a, const auto& b) { return a->KeepAliveCounter < b->KeepAliveCounter; });
    // Eight pictures of 640 by 640 make 3276800 pixels; dropping one leaves 2867200, which is
    // below the limit, so the loop ends. If too few can be dropped, the total stays above it.
    for (const Ptr<ShopImageEntry>& entry : candidates) {
        if (size < MAX_TEXTURE_CACHE_SIZE)
            break;
        // Must come before the drop, after which the count is 0.
        size -= entry->PixelCount();
        entry->DropTexture();
    }
    AssetCache::UnloadUnused();
}

// Pays no heed to KeepTextureResident or the counters. The files stay, so a later request can load
// the pictures again.
void ShopImageCache::FreeResidentTextures() {
    int32_t count = 0;
    for (const auto& [key, entry] : _cache) {
        if (entry->state != ImageState::RESIDENT)
            continue;
        entry->DropTexture();
        count++;
    }
    if (count == 0)
        return;
    Log::Info(Format("ShopImageCache FreeResidentTextures dumped {0} images", count));
    AssetCache::UnloadUnused();
    Log::Info("ShopImageCache FreeResidentTextures has unloaded what is no longer used");
}

void ShopImageCache::Abort() {
    // Comes first, so that no routine goes on with an entry when its request is aborted. Callbacks
    // still waiting in EnsureAll are not run.
    StopAllRoutines();
    for (const auto& [key, entry] : _cache) {
        if (entry->Download)
            entry->Download->Abort();
    }
    FreeResidentTextures();
    _cache.clear();
    _keepAliveCounter = 1;
}
