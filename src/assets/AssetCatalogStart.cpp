/*
 * Works out at the start what the client must download. Initialize resets the lists, fetches the
 * server's version list, opens the bundles by it and fills the file catalog. FindWhatIsMissing
 * then compares bundles and looks for missing videos, and ChooseWhatComesFirst splits both into
 * preload and background lists for the download passes. Two flags steer this: _downloadingError
 * means that the server's list could not be had, _lacksLists that there is no version list or
 * content manifest to work with. InitializeLocalResources separately readies the expansion files
 * and clears an old cache folder.
 */
#include <filesystem>
#include <tuple>

#include "assets/AssetCatalog.h"
#include "assets/BundlePlatform.h"
#include "assets/DownloadFrontEnd.h"
#include "assets/ExpansionFiles.h"
#include "assets/PreloadTable.h"
#include "assets/Tries.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/Json.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/content/BundleCache.h"
#include "engine/content/TextAsset.h"
#include "engine/device/Device.h"
#include "engine/net/HttpRequest.h"

namespace fs = std::filesystem;

// A file of 0 bytes was never finished.
static bool IsMissing(const std::string& video) {
    // A file for which Length has no value counts as missing as well.
    return Files::Length(AssetBundleManager::GetLocalDataFilePath(video)).value_or(0) == 0;
}

ClassWide<bool> AssetCatalog::ForceBundleDownloads_;
ClassWide<bool> AssetCatalog::DebugUseLocalBundleUrl_;
ClassWide<bool> AssetCatalog::_localResourcesAvailable;

bool AssetCatalog::IsFirstRun() {
    // BeginPreload writes this file before its first download, so even a preload that was broken
    // off ends the first run.
    return !Files::Exists(GetVersionJsonPath());
}

bool AssetCatalog::PlatformDownloadsBundles() {
    return BundlePlatform::DownloadsBundles() || *ForceBundleDownloads_;
}

// --- What ships with the client ---

Routine AssetCatalog::InitializeLocalResources() {
    CleanupVasketAssetBundles();
    co_await ExpansionFiles::Prepare();
    Log::Info("Expansion file processing complete");
    SetLocalResourcesAvailable(true);
    co_await NextFrame();
}

void AssetCatalog::ReceiveStatusCode(const std::string& code) {
    using enum ExpansionFiles::DownloadStatus;
    Log::Info("Received Status Code " + code + " from OBB Downloader");
    // Without expansion files on this platform the code is only logged. Text that names no status
    // becomes GeneralError.
    if (ExpansionFiles* files = *ExpansionFiles::OfPlatform)
        files->Download = ParseEnum<ExpansionFiles::DownloadStatus>(code).value_or(GeneralError);
}

void AssetCatalog::ReceivePermissionStatusCode(const std::string& code) {
    using enum ExpansionFiles::PermissionStatus;
    Log::Info("Received Permission Status Code " + code + " from OBB Downloader");
    if (ExpansionFiles* files = *ExpansionFiles::OfPlatform)
        files->Permission = ParseEnum<ExpansionFiles::PermissionStatus>(code).value_or(FileNotFound);
}

// An earlier version kept its downloads there.
void AssetCatalog::CleanupVasketAssetBundles() {
    std::string folder = Files::Join(Files::PersistentFolder(), "bundleCache");
    std::vector<std::string> files = Files::ListWithoutSubfolders(folder);
    // From here on the list holds just the files that BundleCache recognises as its own; others
    // are left alone.
    std::erase_if(files, [](const std::string& file) { return !BundleCache::IsOwn(file); });
    std::error_code error;
    // An empty folder goes on to be removed. For a folder that does not exist, is_empty sets the
    // error and answers false, so that case returns here, too.
    if (files.empty() && !fs::is_empty(folder, error))
        return;
    Log::Info("Found obsolete Vasket files.  Deleting.");
    for (const std::string& file : files) {
        Log::Info("Deleting file " + file);
        Files::Delete(file);
    }
    // Only an empty folder can be removed this way, so one with foreign files or subfolders stays
    // and is logged.
    if (!fs::remove(folder, error))
        Log::Warning(folder + " stays, because it cannot be removed: " + error.message());
}

// --- What there is, and what is missing ---

Routine AssetCatalog::Initialize(std::string downloadUrl) {
    auto versionInfo = Make<BundleVersionInfo>();
    versionInfo->Load(GetVersionJsonPath());
    if (downloadUrl.empty() || *DebugUseLocalBundleUrl_)
        AssetBundleManager::SetDevelopmentAssetBundleServer();
    else
        AssetBundleManager::SetSourceAssetBundleURL(downloadUrl);
    co_await Initialize(versionInfo);
}

Routine AssetCatalog::Initialize(Ptr<BundleVersionInfo> versionInfo) {
    Reset();
    Ptr<AssetLoad> preloadTable;
    if (_preDownloadingEnabled) {
        // Begins now, so that the table loads while the versions are fetched; FindWhatIsMissing
        // awaits it.
        preloadTable = AssetCache::Begin<TextAsset>(PreloadTable::ResourcePath);
        co_await FetchVersions();
        if (_lacksLists)
            co_return;
    }
    // Without the server's list, what was downloaded before can still be used.
    const Ptr<BundleVersionInfo> versions = _downloadingError ? versionInfo : *_remoteBundleVersionInfo;
    auto bundles = AssetBundleManager::Initialize(BundlePlatform::FolderName(), versions);
    co_await bundles;
    if (_downloadingError)
        AssetBundleManager::SkipBundleDownload();
    // Runs beside the search for missing files. Stays empty without a content manifest.
    RoutineHandle populating;
    _lacksLists = !bundles->GetAsset<ContentManifest>();
    if (!_lacksLists) {
        Log::Info("Populating file catalog");
        // One frame later the manager has the list, too.
        co_await NextFrame();
        populating = StartRoutine(PopulateAssetFileCatalog());
    }
    if (_preDownloadingEnabled) {
        co_await FindWhatIsMissing(versionInfo, preloadTable, populating);
    } else {
        co_await populating;
        AssetBundleManager::SkipBundleDownload();
        SetPreLoadComplete(true);
        SetCacheExpiration();
    }
    Log::Info("Asset catalog initialization complete");
}

Routine AssetCatalog::FindWhatIsMissing(Ptr<BundleVersionInfo> versionInfo, Ptr<AssetLoad> preloadTable,
                                        RoutineHandle populating) {
    std::vector<LoadOperation> videoManifests = PrepareVideos();
    // The comparison needs the server's list, which is lacking after an error.
    if (!_downloadingError)
        FindOutdatedBundles(*versionInfo);
    // The catalog must be complete before the split, which looks into _assetFileMap. It is awaited
    // after an error, too, since bundles from earlier downloads can still be used.
    co_await populating;
    Log::Info("Finished populating file catalog");
    if (_downloadingError)
        co_return;
    co_await FindMissingVideos(videoManifests);
    co_await preloadTable;
    Log::Info("Preload Table load complete");
    auto table = preloadTable->Get<TextAsset>();
    ChooseWhatComesFirst(table ? table->Text : "");
}

void AssetCatalog::Reset() {
    // Stopped first, because a pass still running would go on changing the counts that are reset
    // below.
    _backgroundDownloadCoroutine.Stop();
    _preDownloadingEnabled = PlatformDownloadsBundles();
    _downloadingError = _lacksLists = false;
    _outdatedBundleList.clear();
    _preloadBundleList.clear();
    _backgroundBundleList.clear();
    _preloadVideoList.clear();
    _backgroundVideoList.clear();
    *_numVideosToDownload = 0;
    *_numVideosDownloaded = 0;
}

Routine AssetCatalog::FetchVersions() {
    const std::string url = AssetBundleManager::BaseDownloadingURL() + GetVersionJsonFilename();
    std::string error;
    // The tries end early when the server says nothing for a minute, so that the player hears of it.
    for (Tries tries; !AssetBundleManager::IsTimeout(error);) {
        Log::Info("Attempting to download version file at " + url);
        auto request = HttpRequest::Send({.Url = url});
        co_await request;
        // A reply that cannot be read counts as a failed try, just like a failed request.
        error = request->IsSuccess() ? TakeVersions(request->Body()) : request->Error();
        if (error.empty())
            co_return;
        if (!tries.TryAgain(error))
            break;
        co_await WaitUntil([&] { return tries.IsDue(); });
    }
    Log::Error("Could not download AssetBundle version information! " + error);
    _downloadingError = true;
    // Without an older version file there is nothing to fall back on, and Initialize stops.
    // Otherwise the player gets a message and the start goes on with the older list.
    _lacksLists = IsFirstRun();
    if (!_lacksLists)
        DownloadFrontEnd::Get().ShowMessage("error.generic.title", "error.generic.checkInternet");
}

// Answers what is wrong with the text; empty when nothing is.
std::string AssetCatalog::TakeVersions(const std::string& text) {
    try {
        (*_remoteBundleVersionInfo)->LoadFromMemory(text);
        // Reached only when the text could be read, so a bad reply leaves the flag as it was.
        SetPreLoadComplete(false);
        return "";
    } catch (const Json::Error& fault) {
        return fault.what();
    }
}

void AssetCatalog::FindOutdatedBundles(const BundleVersionInfo& versionInfo) {
    auto language = DownloadFrontEnd::Get().GetCurrentLanguage();
    int32_t code = language ? static_cast<int32_t>(*language) : BundleVersionInfo::EveryLanguage;
    const BundleVersionInfo& remote = **_remoteBundleVersionInfo;
    // The order matters: the second call gets the list as the first left it, and the size is
    // summed after both.
    versionInfo.GetOutdatedBundleListAndPruneCache(remote, _outdatedBundleList, code);
    BundleVersionInfo::ReconcileBundlesOnDisk(remote._entries, _outdatedBundleList, code);
    *BundleDownloadStats::TotalOutdatedBundleSize = BundleDownloadStats::CalculateBundleSize(_outdatedBundleList);
    Log::Info(Format("Downloading {0} outdated asset bundles for {1}", _outdatedBundleList.size(),
                     language ? ToString(*language) : "non-loc"));
}

Routine AssetCatalog::FindMissingVideos(std::vector<LoadOperation> manifests) {
    _videoManifests.clear();
    if (!manifests.empty())
        Log::Info("Downloading video manifests");
    for (const LoadOperation& load : manifests) {
        co_await load;
        auto manifest = load->GetAsset<BundleManifest>();
        if (!manifest)
            continue;
        _videoManifests.push_back(manifest);
        for (const BundleManifest::AssetMapping& video : manifest->_entries) {
            // All missing videos gather in the background list for now; ChooseWhatComesFirst moves
            // the early ones out. The path is tested before IsMissing looks at the disk.
            if (Files::IsPathInside(video.AssetPath) && IsMissing(video.AssetPath))
                _backgroundVideoList.push_back(video.AssetPath);
        }
    }
    *_numVideosToDownload = static_cast<int32_t>(_backgroundVideoList.size());
    *BundleDownloadStats::TotalOutdatedVideoSize =
        BundleDownloadStats::CalculateVideoSize(_backgroundVideoList, _videoManifests);
}

void AssetCatalog::ChooseWhatComesFirst(const std::string& preloadTable) {
    PreloadTable table;
    // An empty or unreadable table does not stop the start: the error is logged at most, and the
    // lists are split all the same.
    try {
        if (!preloadTable.empty())
            table.LoadFromMemory(preloadTable);
    } catch (const Json::Error& error) {
        Log::Error(std::string("The preload table cannot be read, and all downloads may wait: ") + error.what());
    }
    table.FixupLanguageReferences(
        ToString(DownloadFrontEnd::Get().GetCurrentLanguage().value_or(LocalizedLanguage::en_US)));
    Log::Info("Identifying preload bundles");
    // _outdatedBundleList stays whole, for BeginPreload when it downloads everything at once.
    std::tie(_preloadBundleList, _backgroundBundleList) = table.SplitBundleList(_outdatedBundleList, _assetFileMap);
    // The background list is both source and target. That works because the split has returned
    // before tie assigns the two results.
    std::tie(_preloadVideoList, _backgroundVideoList) = table.SplitVideoList(_backgroundVideoList);
    *BundleDownloadStats::MinimumOutdatedBundleSize = BundleDownloadStats::CalculateBundleSize(_preloadBundleList);
    *BundleDownloadStats::MinimumOutdatedVideoSize =
        BundleDownloadStats::CalculateVideoSize(_preloadVideoList, _videoManifests);
}

// Where films are fetched ahead of use, begins to load their lists. Elsewhere, but not on consoles, deletes those that
// were fetched before.
std::vector<AssetCatalog::LoadOperation> AssetCatalog::PrepareVideos() {
    auto listsVideos = [](std::string_view bundle) { return bundle.ends_with("/videos/filemanifest"); };
    if (*BundlePlatform::DownloadsVideos)
        return LoadManifests(listsVideos);
    if (Device::Platform() == PlatformKind::Console)
        return {};
    for (const std::string& bundle : AssetBundleManager::GetBundleList()) {
        // For a bundle "hd/videos/filemanifest" the folder is "hd/videos", and the films anywhere
        // below it are deleted.
        if (listsVideos(bundle))
            DeleteDownloadedVideos(AssetBundleManager::GetLocalDataFilePath(fs::path(bundle).parent_path()));
    }
    return {};
}

// Doesn't follow links: what lies behind them is not the client's.
void AssetCatalog::DeleteDownloadedVideos(const std::string& path) {
    std::error_code error;
    // The walk ends at its first error, also when the folder does not exist. Deleting reports to a
    // variable of its own, so that a file that cannot be removed does not end the walk.
    for (fs::recursive_directory_iterator file(path, error), end; !error && file != end; file.increment(error)) {
        std::error_code ignored;
        // symlink_status looks at the link itself, so a linked film is not a regular file and
        // stays.
        if (!fs::is_regular_file(file->symlink_status(ignored)) ||
            !Text::EqualIgnoringCase(Files::ExtensionOf(file->path().string()), ".mp4"))
            continue;
        Log::Info("Deleting video file " + file->path().string());
        fs::remove(file->path(), ignored);
    }
}
