/*
 * Finds the picture of an offer in three steps: by download, among the assets shipped with the
 * app, and at last as a placeholder. A download takes either a plain image or a sprite from an
 * asset bundle, for which a manifest is fetched first. The loaders report success by calling their
 * callback and failure by not calling it, and LoadStoreImageRoutine relies on this to go on to the
 * next step. LoadInto puts the result into an image.
 */
#include "store/shop/StoreImageUtils.h"

#include "assets/AssetBundleManager.h"
#include "assets/BundlePlatform.h"
#include "assets/HeldLoad.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/MurmurHash3.h"
#include "engine/Answer.h"
#include "engine/CoroutineHandler.h"
#include "engine/SceneObject.h"
#include "engine/net/HttpRequest.h"
#include "engine/ui/AspectFitter.h"
#include "engine/ui/Image.h"
#include "services/core/ServicesManager.h"
#include "services/features/shop/ShopCatalog.h"

namespace {

using StoreImageUtils::Source;
using Callback = std::function<void(Asset<Sprite>)>;

// Where the pictures of offers lie that name no address: in test environments, and in the live one.
constexpr const char* ShopImageBaseUrlIntegration_ = "http://127.0.0.1:3000/shop-images/";
constexpr const char* ShopImageBaseUrlLive_ = "https://content.bellward.example/";
constexpr int DefaultTimeoutInSeconds_ = 20;
constexpr const char* ShopImageManifestName_ = "StoreBundles";
constexpr const char* PlaceholderImagePath = "Placeholder/PlaceholderShopImage";

ClassWide<Asset<ContentManifest>> shopImageManifest;
// Kept apart from the manifest itself, because a null manifest can mean both that none was asked
// for and that the attempt failed.
ClassWide<bool> manifestDownloadAttempted;

std::string GetBaseDownloadUrl() {
    auto services = ServicesManager::Instance();
    return services && services->IsProductionEnvironment() ? ShopImageBaseUrlLive_ : ShopImageBaseUrlIntegration_;
}

// The address must end in a slash already, as both base addresses do, since the folder name is
// simply appended.
std::string ModifyUrlForPlatform(const std::string& url) {
    return url + BundlePlatform::FolderName() + "/";
}

// The attempt is marked as made even when it fails, so later pictures don't wait for the same
// timeout again. Their bundles are then requested with a null manifest.
Routine LoadShopImageManifest(std::string url) {
    auto load = AssetBundleManager::LoadAssetFromBundleUnmanaged(
        url, ShopImageManifestName_, nullptr, AssetBundleManager::ManifestAsset, ContentManifest::StaticClass(),
        DefaultTimeoutInSeconds_);
    if (load) {
        co_await load;
        *shopImageManifest = load->GetAsset<ContentManifest>();
        if (!*shopImageManifest)
            Log::Error(Format("Shop Image manifest bundle downloaded but contains no manifest: {0}",
                              url + ShopImageManifestName_));
    } else {
        Log::Error(Format("Shop Image manifest failed to download from {0}", url + ShopImageManifestName_));
    }
    *manifestDownloadAttempted = true;
}

Routine LoadFromBundle(Source source, Callback callback) {
    // Only a full web address replaces the environment's base; an empty or other text is dropped
    // here. The platform's folder is added in either case.
    const std::string base = ModifyUrlForPlatform(source.Url.starts_with("http") ? source.Url : GetBaseDownloadUrl());
    if (!*manifestDownloadAttempted)
        co_await LoadShopImageManifest(base);
    // The bundle stays open: players page back and forth.
    auto load = AssetBundleManager::LoadAssetFromBundleUnmanaged(base, source.Key, *shopImageManifest, source.Key,
                                                                 Sprite::StaticClass(), DefaultTimeoutInSeconds_);
    // Ending without the callback tells the caller that there is no picture.
    if (!load)
        co_return;
    co_await load;
    if (auto sprite = load->GetAsset<Sprite>())
        callback(sprite);
}

Routine LoadRawImage(std::string url, Callback callback) {
    auto request = HttpRequest::Send({.Url = url});
    co_await request;
    // Success of the request isn't enough: a body that decodes only to the engine's substitute
    // texture is logged as a failure, too, so that the caller can still look elsewhere.
    if (!request->IsSuccess())
        Log::Info(Format("Error downloading targeted offer image at {0}: {1}", url, request->Error()));
    else if (Asset<Texture> texture = Texture::Decode(request->Body(), url); texture != Texture::StandIn())
        callback(Make<Sprite>(texture));
    else
        Log::Info(Format("Targeted offer image at {0} failed to load", url));
}

}  // namespace

// An item without an address gets an empty one, which leads to the environment's base for the
// download and skips the shipped pictures.
StoreImageUtils::Source StoreImageUtils::SourceOf(const CatalogItem& item) {
    return {.Url = item.frontPageImageUrl.value_or(""), .Key = item.itemKey};
}

std::string StoreImageUtils::GetShippedPath(const std::string& imageUrl) {
    // The name depends on the exact text of the address, so a changed address no longer finds its
    // shipped picture. A hash of 123 gives "img_123_2".
    return Format("AppBase/UI/Textures/Store/img_{0}_2", MurmurHash3::Hash(imageUrl));
}

Routine StoreImageUtils::LoadShopImageFromCDN(Source source, Callback callback) {
    return source.IsRawImage ? LoadRawImage(source.Url, std::move(callback))
                             : LoadFromBundle(source, std::move(callback));
}

Routine StoreImageUtils::GetPlaceholderImage(Callback callback) {
    auto placeholder = AssetCache::Begin<Sprite>(PlaceholderImagePath);
    co_await placeholder;
    // If even the placeholder can't be loaded, the callback doesn't run at all.
    if (auto sprite = placeholder->Get<Sprite>())
        callback(sprite);
}

Routine StoreImageUtils::LoadStoreImageRoutine(Source source, Callback callback) {
    Answer<Asset<Sprite>> downloaded;
    // The answer itself serves as the callback. It is still not given when the routine ends
    // without a picture, and that counts as null below.
    co_await CoroutineHandler::Start(LoadShopImageFromCDN(source, downloaded));
    Asset<Sprite> sprite = downloaded.IsGiven() ? downloaded.Value() : nullptr;

    if (!sprite) {
        Log::Info(Format("Shop image for {0} not found in CDN", source.Key));
        auto catalog = AssetCatalog::Instance();
        // Without an address there is nothing to hash, and the catalog is asked first so that a
        // missing picture isn't requested.
        if (const std::string path = GetShippedPath(source.Url); !source.Url.empty() && catalog->Has<Sprite>(path)) {
            HeldLoad shipped(catalog->LoadAssetFromPathAsync<Sprite>(path));
            co_await shipped.Operation;
            sprite = shipped.Operation->GetAsset<Sprite>();
        }
    }
    if (!sprite) {
        Log::Info(Format("Shop image for {0} not found in local storage", source.Key));
        co_return co_await GetPlaceholderImage(callback);
    }
    callback(sprite);
}

Routine StoreImageUtils::LoadInto(Ref<Image> image, Source source) {
    return LoadStoreImageRoutine(std::move(source), [image](Asset<Sprite> sprite) {
        // The image may be gone by the time the picture arrives. The sprite needs no such check,
        // as every path to this callback has made it.
        if (!image)
            return;
        if (auto fitter = image->GetComponent<AspectFitter>()) {
            // A picture of 300 by 400 has the ratio 0.75 and is shown whole; one of 800 by 400 has
            // 2 and fills the frame, with its overhang outside.
            const float ratio = sprite->Size().x / sprite->Size().y;
            // Little of an upright picture would be left in a wide frame.
            fitter->SetMode(ratio < 1 ? AspectMode::FitInParent : AspectMode::EnvelopeParent);
            fitter->SetRatio(ratio);
        }
        image->SetSprite(std::move(sprite));
        // Switched on only now, so an image that was hidden until its picture came doesn't show an
        // empty frame.
        image->Object().SetActive(true);
    });
}
