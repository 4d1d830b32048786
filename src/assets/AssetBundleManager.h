#pragma once

#include <functional>
#include <string>
#include <vector>

#include "assets/AssetBundleLoadOperation.h"
#include "assets/BundleVersionInfo.h"
#include "base/ClassWide.h"
#include "engine/Singleton.h"
#include "engine/content/ContentManifest.h"

// Fetches or opens each bundle once, together with those it depends on, and keeps it open while somebody refers to it.
// Every request is answered at once with an operation that goes on by itself. Main thread only.
//
// Most callers want AssetCatalog, which knows the bundle of an asset.
class AssetBundleManager : public Singleton<AssetBundleManager> {
    DESCRIBED(AssetBundleManager, Component)

public:
    NESTED_ENUM(LogMode, uint8_t, All, JustErrors);

    // --- Start ---

    // Where bundles are downloaded from: the folder above those of the platforms.
    static void SetSourceAssetBundleURL(std::string absolutePath);
    // The one that the shipped text "AssetBundleServerURL" names.
    static void SetDevelopmentAssetBundleServer();
    static const std::string& BaseDownloadingURL();
    static void SetBaseDownloadingURL(std::string url);
    // Asked in order for the place of one bundle; an empty answer leaves it to the next.
    using OverrideBaseDownloadingURLDelegate = std::function<std::string(const std::string& bundleName)>;
    static void AddBaseDownloadingURLOverride(OverrideBaseDownloadingURLDelegate handler);

    // Name of the list of all bundles, in the bundle that is named like the platform.
    static constexpr const char* ManifestAsset = "AssetBundleManifest";
    // Closes all bundles and loads the list of those that there are. Until the first list is there, all other loads
    // fail. `versionInfo` tells which ones are downloaded, and what they must be like; may be none.
    static Ptr<AssetBundleLoadManifestOperation> Initialize(const std::string& manifestAssetBundleName,
                                                            const Ptr<BundleVersionInfo>& versionInfo);
    static void SetAssetBundleManifestObject(const Asset<ContentManifest>& manifest);
    static std::vector<std::string> GetBundleList();

    // Where a bundle exists in several forms, such as "cards.hd" and "cards.sd": those wanted, best first.
    static const std::vector<std::string>& ActiveVariants();
    static void SetActiveVariants(std::vector<std::string> variants);
    // Variants are chosen here alone, and nothing is loaded straight from its sources.
    static constexpr bool UsesExternalBundleVariantResolutionMechanism(const std::string&) { return false; }
    static constexpr bool SimulationModeEnabled() { return false; }
    // How many frames a load without bundles takes in authors' tools.
    static ClassWide<int> SimulatedLoadFrameDelay;
    // Whether the log gets more than errors. Initialize sets JustErrors.
    static LogMode logMode();
    static void SetLogMode(LogMode mode);
    // Every finished download becomes a line in the log.
    static ClassWide<bool> LogBundleDownloads;

    // --- Loads ---

    static constexpr int UsualTimeoutInSeconds = 300;

    // Holds a reference to the bundle until AssetBundleLoadAssetOperation::Unload.
    static Ptr<AssetBundleLoadAssetOperation> LoadAssetAsync(const std::string& assetBundleName,
                                                             const std::string& assetName, const ClassInfo& type);
    // From a bundle that is in no list, at a place of its own. None when a listed bundle of that name has failed.
    static Ptr<AssetBundleLoadAssetOperation> LoadAssetFromBundleUnmanaged(
        const std::string& baseUrl, const std::string& bundleName, const Asset<ContentManifest>& manifest,
        const std::string& assetName, const ClassInfo& assetType, int timeoutInSeconds = UsualTimeoutInSeconds);
    // Changes to a scene that needs the bundle, or adds it to the current one.
    static Ptr<AssetBundleLoadOperation> LoadLevelAsync(const std::string& assetBundleName,
                                                        const std::string& levelName, bool isAdditive,
                                                        int timeoutInSeconds = UsualTimeoutInSeconds);
    // Downloads a loose file unless it is there.
    static Ptr<AssetBundleLoadAssetOperation> LoadUnbundledAsset(const std::string& path);

    // Gives one reference back; the last one closes the bundle.
    static void UnloadAssetBundle(const std::string& assetBundleName);
    // Closes the bundle, also while somebody refers to it.
    static void ForceUnloadBundle(const std::string& bundleName);
    static bool IsAssetBundleDownloaded(const std::string& assetBundleName);

    // Each failed download is told once, oldest first; empty when there is none. One that ran out of time goes on.
    static std::string PopError();
    // The key of the text that tells the player about a failed download.
    static const char* TextKeyOf(std::string_view error);

    // Where a loose file is kept, and where it goes while it arrives. Empty for a path that leads elsewhere.
    static std::string GetLocalDataFilePath(const std::string& asset);
    static std::string GetTempDataFilePath(const std::string& asset);

    // --- Downloads ahead of use ---

    // Fetches all of the list, so many at a time, and calls back for each that succeeded.
    static Routine ForceDownloadBundles(BundleVersionInfo::Entries outdatedList, int maxSimultaneousDownloads,
                                        std::function<void(const std::string& bundleName)> completedBundleCallback);
    static void SkipBundleDownload();
    // Still to come; NotStarted before the first pass.
    static int NumDownloading();
    static bool HasDownloadingStarted() { return NumDownloading() != NotStarted; }
    static constexpr int NotStarted = INT32_MAX;

    // --- For the operations ---

    struct LoadedOrError {
        Ptr<LoadedAssetBundle> Bundle;
        std::string Error;
    };
    // Empty while the bundle, or one that it depends on, is still on its way.
    static LoadedOrError GetLoadedAssetBundle(const std::string& assetBundleName);
    // Whether the bundle and those that it depends on are open or on their way.
    static bool IsUnderWay(const std::string& assetBundleName);
    static int GetNumActiveDownloads();
    // Whether one more download may begin.
    static bool ReserveDownload();
    static bool IsTimeout(std::string_view error);

private:
    void OnRegistration() override;
    void EachFrame() override;
};
