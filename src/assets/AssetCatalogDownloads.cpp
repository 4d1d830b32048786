/*
 * Downloads the outdated bundles and missing videos that the start of the catalog has found, and
 * reports the progress. BeginPreload comes first: it fetches either everything or just the preload
 * lists, and may then start the rest as a background routine. Both ways end in
 * ForceBundleDownloads, which does the bundles and then the videos. _unfinishedBundles shrinks
 * with each finished bundle, and a worker writes the list of all others to the version file, one
 * write at a time.
 */
#include <algorithm>
#include <future>
#include <memory>
#include <utility>

#include "assets/AssetCatalog.h"
#include "assets/DownloadFrontEnd.h"
#include "base/Log.h"
#include "engine/content/Workers.h"

static constexpr int BundlesAtATime = 1;
static constexpr size_t VideosAtATime = 5;
static constexpr int BundlesPerSave = 10;

// Saves the list of downloads on a thread of its own, because a disk takes its time.
static std::future<void> listSaving;

static void WaitForList() {
    // A future that was never given a task is not valid and must not be waited on, which is the
    // case before the first save.
    if (listSaving.valid())
        listSaving.wait();
}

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
    // With 3 bundles counted by the manager and 5 videos in the pass this gives 8. After 2
    // finished videos RemainingDownloads gives 6.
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

    // Holds the background bundles too, so that the lists saved during the preload pass leave them
    // out until they are fetched.
    _unfinishedBundles.clear();
    for (const auto& bundle : _outdatedBundleList)
        _unfinishedBundles.push_back(bundle->BundleName);
    std::vector<std::string> preloadVideos = std::exchange(_preloadVideoList, {});
    // From now on this is no first run any more, which would begin with an empty cache.
    SaveBundleVersionInfo();
    // The write runs on a worker, so it has to end before the first download begins.
    WaitForList();

    if (downloadAll) {
        std::ranges::copy(std::exchange(_backgroundVideoList, {}), std::back_inserter(preloadVideos));
        co_await ForceFullBundleDownload(_outdatedBundleList, preloadVideos);
        _preloadBundleList.clear();
        _outdatedBundleList.clear();
    } else {
        co_await ForceBundleDownloads(std::exchange(_preloadBundleList, {}), preloadVideos);
    }
    SetPreLoadComplete(true);
    SetCacheExpiration();
    if (downloadAll)
        co_return;
    if (queueBackgroundDownload) {
        // The lists are copied into the routine, which goes on after BeginPreload has ended.
        _backgroundDownloadCoroutine =
            StartRoutine(ForceFullBundleDownload(_backgroundBundleList, _backgroundVideoList));
    } else {
        DownloadFrontEnd::Get().SetMinimumAssetsInstalled(true);
        *AssetBundleManager::LogBundleDownloads = true;
    }
}

Routine AssetCatalog::WaitOnBackgroundDownload() {
    co_await _backgroundDownloadCoroutine;
    _backgroundDownloadCoroutine = {};
}

Routine AssetCatalog::ForceFullBundleDownload(BundleVersionInfo::Entries outdatedList,
                                              std::vector<std::string> videoList) {
    co_await ForceBundleDownloads(outdatedList, videoList);
    SetFullLoadComplete(true);
    DownloadFrontEnd::Get().SetMinimumAssetsInstalled(false);
    *AssetBundleManager::LogBundleDownloads = true;
}

Routine AssetCatalog::ForceBundleDownloads(BundleVersionInfo::Entries outdatedList,
                                           std::vector<std::string> videoList) {
    *_numVideosToDownload = static_cast<int32_t>(videoList.size());
    *_numVideosDownloaded = 0;
    // The count lives in the callback: with 25 bundles it saves after 10 and 20, and the save at
    // the end of the pass covers the last 5.
    auto finish = [this, finished = 0](const std::string& bundle) mutable {
        std::erase(_unfinishedBundles, bundle);
        if (++finished % BundlesPerSave == 0)
            SaveBundleVersionInfo();
    };
    co_await AssetBundleManager::ForceDownloadBundles(outdatedList, BundlesAtATime, finish);
    co_await ForceDownloadVideosThrottled(videoList);
    SaveBundleVersionInfo();
    WaitForList();
}

// Each bundle but the unfinished ones counts as downloaded. What is missing all the same is found at the next start.
void AssetCatalog::SaveBundleVersionInfo() const {
    BundleVersionInfo finished;
    std::ranges::copy_if(
        (*_remoteBundleVersionInfo)->_entries, std::back_inserter(finished._entries), [this](const auto& entry) {
            return std::ranges::find(_unfinishedBundles, entry->BundleName) == _unfinishedBundles.end();
        });
    // Two writes must not overlap on the one file, so a save blocks here until the one before has
    // ended.
    WaitForList();
    // The task owns its list and path, so the worker reads no member of the catalog. A
    // packaged_task can only be moved; the shared pointer lets the lambda below be copied.
    auto saving =
        std::make_shared<std::packaged_task<void()>>([finished = std::move(finished), path = GetVersionJsonPath()] {
            if (!finished.Save(path))
                Log::Error(path + " cannot be written. The next start may download some bundles again.");
        });
    listSaving = saving->get_future();
    Workers::Run([saving] { (*saving)(); });
}

// Whether a download worked is seen at the next start, by its file.
Routine AssetCatalog::ForceDownloadVideosThrottled(std::vector<std::string> videoList) {
    *_numVideosDownloaded = 0;
    std::vector<LoadOperation> loads;
    for (const std::string& video : videoList) {
        Log::Info("Downloading video " + video);
        loads.push_back(AssetBundleManager::LoadUnbundledAsset(video));
        // With 5 loads under way, the next video waits here until one is done. At most one is
        // taken out per frame, and at most 4 are left for the loop below.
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
