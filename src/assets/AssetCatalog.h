#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "assets/AssetBundleManager.h"
#include "assets/BundleDownloadStats.h"
#include "assets/BundleManifest.h"
#include "assets/BundleVersionInfo.h"
#include "base/ClassWide.h"
#include "engine/Singleton.h"

// Knows what content there is, downloads what is missing or has changed, and finds assets by their path, whichever
// bundle they are in:
//
//     auto load = AssetCatalog::Instance()->LoadAssetFromPathAsync<Sprite>(card.Image);
//     co_await load;
//     picture->SetSprite(load->GetAsset<Sprite>());
//     AssetBundleLoadAssetOperation::Unload(load);
//
class AssetCatalog final : public Singleton<AssetCatalog> {
    DESCRIBED(AssetCatalog, Component)

public:
    using LoadOperation = Ptr<AssetBundleLoadAssetOperation>;

    static bool IsReady() { return static_cast<bool>(Instance()); }

    // --- Start: the shipped content, then the sign-on, then the downloads ---

    // Until these are there, the services do nothing.
    Routine InitializeLocalResources();
    static bool LocalResourcesAvailable() { return *_localResourcesAvailable; }
    static void SetLocalResourcesAvailable(bool areAvailable) { *_localResourcesAvailable = areAvailable; }

    // From the platform's downloader of expansion files.
    static void ReceiveStatusCode(const std::string& code);
    static void ReceivePermissionStatusCode(const std::string& code);

    // Finds out what there is and what this client lacks. Without an address, the development server is asked.
    Routine Initialize(std::string downloadUrl);
    // `versionInfo` tells what was downloaded before.
    Routine Initialize(Ptr<BundleVersionInfo> versionInfo);

    // A list of what there is could not be had, and whole parts of the game would be missing.
    bool LacksLists() const { return _preDownloadingEnabled && _lacksLists; }

    // Nothing was downloaded yet.
    static bool IsFirstRun();
    // False where everything ships with the client.
    static bool PlatformDownloadsBundles();

    // For developers.
    static ClassWide<bool> ForceBundleDownloads_;
    static ClassWide<bool> DebugUseLocalBundleUrl_;

    // --- Downloads, once it is initialized ---

    using BundleDownloadStats = ::BundleDownloadStats;

    // Whether all is wanted before play, or only what is needed first. The start-up screen decides.
    static ClassWide<bool> PreloadChoiceMade;
    static ClassWide<bool> PreloadChoice;

    // Ends when play can begin. The rest follows in the background, if it is wanted.
    Routine BeginPreload(bool downloadAll = false, bool queueBackgroundDownload = true);
    static bool PreLoadComplete() { return *_preloadComplete; }
    static void SetPreLoadComplete(bool isComplete) { *_preloadComplete = isComplete; }
    Routine WaitOnBackgroundDownload();
    static bool FullLoadComplete() { return *_fullLoadComplete; }
    static void SetFullLoadComplete(bool isComplete) { *_fullLoadComplete = isComplete; }

    // Bundles and films of the pass under way; AssetBundleManager::NotStarted before the first one. Finished bundles
    // leave the total, too, so whoever shows progress keeps the first one.
    static int32_t TotalDownloads();
    static int32_t RemainingDownloads();
    float GetBackgroundAssetsDownloadSizeInMB() const;

    // --- Assets by their path ---

    // Reads the manifests of all content folders. Before that no path is known.
    Routine PopulateAssetFileCatalog();

    // `path` has no extension, `extension` no dot. None, with a log line, for an unknown path.
    LoadOperation LoadAssetFromPathAsync(std::string_view path, const ClassInfo& type, std::string_view extension);
    // For pictures, materials, texts and templates, whose extension follows from the class.
    LoadOperation LoadAssetFromPathAsync(std::string_view path, const ClassInfo& type);
    template <class T>
    LoadOperation LoadAssetFromPathAsync(std::string_view path) {
        return LoadAssetFromPathAsync(path, T::StaticClass());
    }
    // For what may well be missing.
    template <class T>
    bool Has(std::string_view path) const {
        return Has(path, T::StaticClass());
    }
    bool Has(std::string_view path, const ClassInfo& type) const;

    // Adds what lies directly in a folder, which ends with "/": paths without extension.
    Routine GetAssetListFromFolder(std::string rootPath, std::shared_ptr<std::vector<std::string>> assetPaths);

    // From any thread. Gives one reference back in the next frame.
    void UnloadBundle(std::string bundleName);

    // --- Versions ---

    static std::string GetVersionJsonFilename() { return "versions.json"; }
    // Where this client remembers what it has downloaded.
    static std::string GetVersionJsonPath();
    // In seconds; below 1 for the usual time.
    static int32_t GetDownloadTimeoutValue(std::string_view bundleName);
    // How long unused downloads are kept.
    static void SetCacheExpiration();

    // What the server has. Empty where content ships with the client.
    static ClassWide<Ptr<BundleVersionInfo>> _remoteBundleVersionInfo;

private:
    void OnRegistration() override;
    void EachFrame() override;

    static void CleanupVasketAssetBundles();
    static std::vector<LoadOperation> PrepareVideos();
    static void DeleteDownloadedVideos(const std::string& path);
    void Reset();
    Routine FetchVersions();
    static std::string TakeVersions(const std::string& text);
    // `populating` fills the catalog meanwhile.
    Routine FindWhatIsMissing(Ptr<BundleVersionInfo> versionInfo, Ptr<AssetLoad> preloadTable,
                              RoutineHandle populating);
    void FindOutdatedBundles(const BundleVersionInfo& versionInfo);
    Routine FindMissingVideos(std::vector<LoadOperation> manifests);
    void ChooseWhatComesFirst(const std::string& preloadTable);

    Routine ForceFullBundleDownload(BundleVersionInfo::Entries outdatedList, std::vector<std::string> videoList);
    Routine ForceBundleDownloads(BundleVersionInfo::Entries outdatedList, std::vector<std::string> videoList);
    Routine ForceDownloadVideosThrottled(std::vector<std::string> videoList);
    void SaveBundleVersionInfo() const;

    // Loads the manifests of all bundles whose names are wanted.
    static std::vector<LoadOperation> LoadManifests(bool (*isWanted)(std::string_view bundle));
    void Add(const BundleManifest::AssetMapping& asset);
    bool Knows(std::string_view path, std::string_view extension) const;

    static ClassWide<bool> _localResourcesAvailable;
    static ClassWide<bool> _preloadComplete;
    static ClassWide<bool> _fullLoadComplete;
    static ClassWide<int32_t> _numVideosToDownload;
    static ClassWide<int32_t> _numVideosDownloaded;

    bool _preDownloadingEnabled = false;
    // The list of versions could not be had.
    bool _downloadingError = false;
    bool _lacksLists = false;
    BundleVersionInfo::Entries _outdatedBundleList;
    BundleVersionInfo::Entries _preloadBundleList;
    BundleVersionInfo::Entries _backgroundBundleList;
    // What all passes together have still to bring.
    std::vector<std::string> _unfinishedBundles;
    std::vector<std::string> _preloadVideoList;
    std::vector<std::string> _backgroundVideoList;
    std::vector<Asset<BundleManifest>> _videoManifests;
    RoutineHandle _backgroundDownloadCoroutine;

    // From the key of a path to that of its bundle, and from there to the bundle's name.
    std::unordered_map<int32_t, int32_t> _assetFileMap;
    std::unordered_map<int32_t, std::string> _bundleCatalog;

    std::mutex _unloadAccess;
    std::vector<std::string> _bundlesToUnload;
};
