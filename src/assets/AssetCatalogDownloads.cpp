#include <algorithm>
#include <utility>

#include "assets/AssetCatalog.h"
#include "assets/DownloadingPlayer.h"
#include "base/Log.h"

static constexpr int BundlesAtATime = 1;
static constexpr size_t VideosAtATime = 5;
static constexpr int BundlesPerSave = 10;

ClassWide<bool> AssetCatalog::PreloadChoiceMade;
ClassWide<bool> AssetCatalog::PreloadChoice;
ClassWide<bool> AssetCatalog::_preloadComplete;
ClassWide<bool> AssetCatalog::_fullLoadComplete;
ClassWide<int32_t> AssetCatalog::_numVideosToDownload;
ClassWide<int32_t> AssetCatalog::_numVideosDownloaded;

// --- Progress ---

int32_t AssetCatalog::TotalDownloads() {
    if (!AssetBundleManager::HasDownloadingStarted())
        return AssetBundleManager::NotStarted;
    return AssetBundleManager::NumDownloading() + *_numVideosToDownload;
}

int32_t AssetCatalog::RemainingDownloads() {
    if (!AssetBundleManager::HasDownloadingStarted())
        return AssetBundleManager::NotStarted;
    return TotalDownloads() - *_numVideosDownloaded;
}

float AssetCatalog::GetBackgroundAssetsDownloadSizeInMB() const {
    return BundleDownloadStats::ToMegabytes(
        BundleDownloadStats::CalculateBundleSize(_backgroundBundleList) +
        BundleDownloadStats::CalculateVideoSize(_backgroundVideoList, _videoManifests));
}

// --- Passes ---

Routine AssetCatalog::BeginPreload(bool downloadAll, bool queueBackgroundDownload) {
    *AssetBundleManager::LogBundleDownloads = false;
    if (!_preDownloadingEnabled || _downloadingError)
        co_return;

    // All passes share one list, so that each save knows what is still to come.
    auto unfinishedBundles = std::make_shared<std::vector<std::string>>();
    for (const auto& bundle : _outdatedBundleList)
        unfinishedBundles->push_back(bundle->BundleName);
    std::vector<std::string> preloadVideos = std::exchange(_preloadVideoList, {});
    // From now on this is no first run any more, which would begin with an empty cache.
    SaveBundleVersionInfo(**_remoteBundleVersionInfo, *unfinishedBundles);

    if (downloadAll) {
        std::ranges::copy(std::exchange(_backgroundVideoList, {}), std::back_inserter(preloadVideos));
        co_await ForceFullBundleDownload(_outdatedBundleList, unfinishedBundles, preloadVideos, BundlesAtATime);
        _preloadBundleList.clear();
        _outdatedBundleList.clear();
        SetPreLoadComplete(true);
        SetCacheExpiration();
        co_return;
    }

    co_await ForceBundleDownloads(std::exchange(_preloadBundleList, {}), unfinishedBundles, preloadVideos,
                                  BundlesAtATime);
    SetPreLoadComplete(true);
    SetCacheExpiration();
    if (queueBackgroundDownload) {
        _backgroundDownloadCoroutine = StartRoutine(
            ForceFullBundleDownload(_backgroundBundleList, unfinishedBundles, _backgroundVideoList, BundlesAtATime));
    } else {
        DownloadingPlayer::Get().SetMinimumAssetsInstalled(true);
        *AssetBundleManager::LogBundleDownloads = true;
    }
}

Routine AssetCatalog::WaitOnBackgroundDownload() {
    co_await _backgroundDownloadCoroutine;
    _backgroundDownloadCoroutine = {};
}

Routine AssetCatalog::ForceFullBundleDownload(BundleVersionInfo::Entries outdatedList,
                                              std::shared_ptr<std::vector<std::string>> unfinishedBundleList,
                                              std::vector<std::string> videoList, int maxSimultaneous) {
    co_await ForceBundleDownloads(outdatedList, unfinishedBundleList, videoList, maxSimultaneous);
    SetFullLoadComplete(true);
    DownloadingPlayer::Get().SetMinimumAssetsInstalled(false);
    *AssetBundleManager::LogBundleDownloads = true;
}

Routine AssetCatalog::ForceBundleDownloads(BundleVersionInfo::Entries outdatedList,
                                           std::shared_ptr<std::vector<std::string>> unfinishedBundleList,
                                           std::vector<std::string> videoList, int maxSimultaneous) {
    *_numVideosToDownload = static_cast<int32_t>(videoList.size());
    *_numVideosDownloaded = 0;
    auto save = [=] { SaveBundleVersionInfo(**_remoteBundleVersionInfo, *unfinishedBundleList); };
    auto finish = [=, finished = 0](const std::string& bundle) mutable {
        std::erase(*unfinishedBundleList, bundle);
        if (++finished % BundlesPerSave == 0)
            save();
    };
    co_await AssetBundleManager::ForceDownloadBundles(outdatedList, maxSimultaneous, finish);
    co_await ForceDownloadVideosThrottled(videoList);
    save();
}

// Each bundle but the unfinished ones counts as downloaded. What is missing all the same is found at the next start.
void AssetCatalog::SaveBundleVersionInfo(const BundleVersionInfo& versionInfo,
                                         const std::vector<std::string>& unfinishedList) {
    BundleVersionInfo finished;
    std::ranges::copy_if(versionInfo._entries, std::back_inserter(finished._entries), [&](const auto& entry) {
        return std::ranges::find(unfinishedList, entry->BundleName) == unfinishedList.end();
    });
    if (!finished.Save(GetVersionJsonPath()))
        Log::Error(GetVersionJsonPath() + " cannot be written. The next start may download some bundles again.");
}

// Whether a download worked is seen at the next start, by its file.
Routine AssetCatalog::ForceDownloadVideosThrottled(std::vector<std::string> videoList) {
    *_numVideosDownloaded = 0;
    std::vector<LoadOperation> loads;
    for (const std::string& video : videoList) {
        Log::Info("Downloading video " + video);
        loads.push_back(AssetBundleManager::LoadUnbundledAsset(video));
        while (loads.size() >= VideosAtATime) {
            auto done = std::ranges::find_if(loads, [](const LoadOperation& load) { return load->IsDone(); });
            if (done != loads.end()) {
                ++*_numVideosDownloaded;
                loads.erase(done);
            }
            co_await NextFrame();
        }
    }
    for (const LoadOperation& load : loads) {
        co_await load;
        ++*_numVideosDownloaded;
    }
    co_await NextFrame();
}
