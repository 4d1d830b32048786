/*
 * Brings in asset bundles, the assets and scenes inside them, and loose files, each as an
 * operation that repeated calls of Update move on. Update returns true while there is more to do
 * and false at the end, whether it went well or not. Bundles come from the web or from the
 * client's own folder through the same steps. Asset and scene operations don't load bundles
 * themselves: they ask AssetBundleManager until the bundle is there, has failed or is no longer
 * under way.
 */
#include "assets/AssetBundleLoadOperation.h"

#include <filesystem>

#include "assets/AssetBundleManager.h"
#include "assets/BundlePlatform.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/Log.h"
#include "engine/Scenes.h"
#include "engine/content/ContentManifest.h"

void LoadedAssetBundle::OnUnload() {
    // Closed first, so whoever is told by unload finds the bundle closed already.
    AssetBundle->Close();
    unload();
}

bool AssetBundleDownloadOperation::Update() {
    AttemptDownloadStart();
    if (!_done && ContinueDownload()) {
        FinishDownload();
        _done = true;
    }
    return !_done;
}

// --- From the web ---

AssetBundleDownloadFromWebOperation::AssetBundleDownloadFromWebOperation(BundleRequest::Order order, bool reportErrors)
    : AssetBundleDownloadOperation(order.BundleName, reportErrors), _order(std::move(order)) {}

void AssetBundleDownloadFromWebOperation::AttemptDownloadStart() {
    // ReserveDownload stands last, so that a download is reserved only when the request is really
    // made. If a check fails, a later Update asks again.
    if (!_done && !_request && _tries.IsDue() && AssetBundleManager::ReserveDownload())
        _request = std::make_unique<BundleRequest>(_order);
}

void AssetBundleDownloadFromWebOperation::ReloadAfterTimeout() {
    // Makes the new request at once, without counting a try or calling ReserveDownload.
    Reset();
    _request = std::make_unique<BundleRequest>(_order);
}

bool AssetBundleDownloadFromWebOperation::TryAgain() {
    // A caller that wants no report of errors has other places to look at, so one try is enough.
    if (!_reportErrors || !_tries.TryAgain(_error))
        return false;
    // Clears the error only after _tries has read it. AttemptDownloadStart makes the new request
    // in a later Update, once _tries is due.
    Reset();
    return true;
}

void AssetBundleDownloadFromWebOperation::Reset() {
    _done = false;
    _error.clear();
    _bytesDownloaded = 0;
}

void AssetBundleDownloadFromWebOperation::FinishDownload() {
    _error = _request->Error();
    if (_request->Bundle())
        _assetBundle = Make<LoadedAssetBundle>(_request->Bundle(), _order);
    _bytesDownloaded = _request->BytesDownloaded();
    if (_bytesDownloaded > 0 && *AssetBundleManager::LogBundleDownloads)
        Log::Warning(Format("BUNDLES: Loaded {0} bytes for bundle {1}, hash {2}", _bytesDownloaded, _assetBundleName,
                            _order.Hash.ToText()));
    // AttemptDownloadStart needs this empty before it can make another request.
    _request = nullptr;
}

// --- From the client's own files ---

AssetBundleLoadFromLocalOperation::AssetBundleLoadFromLocalOperation(std::string assetBundleName)
    : AssetBundleDownloadOperation(std::move(assetBundleName)) {
    // A name that fails this check is not opened. _opening stays null, and FinishDownload reports
    // it like a file that is no bundle.
    if (Files::IsPathInside(_assetBundleName))
        _opening = ContentBundle::Open(Files::Join(BundlePlatform::ShippedFolder(), _assetBundleName));
}

void AssetBundleLoadFromLocalOperation::FinishDownload() {
    Ptr<ContentBundle> bundle = _opening ? _opening->Bundle() : nullptr;
    if (!bundle) {
        Log::Info("FAILED to load asset bundle " + _assetBundleName);
        _error = Format("{0} is not a valid asset bundle.", _assetBundleName);
        return;
    }
    // Any number above 0, so that the manager logs the success.
    _bytesDownloaded = 1;
    _assetBundle = Make<LoadedAssetBundle>(bundle);
}

// --- Assets ---

void AssetBundleLoadAssetOperation::Unload(Ptr<AssetBundleLoadAssetOperation>& operation) {
    // An operation made by Failed has no bundle name and so holds nothing to give back.
    if (!operation || operation->AssetBundleName().empty())
        return;
    AssetBundleManager::UnloadAssetBundle(operation->AssetBundleName());
    // Clears the caller's pointer, so that a second call does not unload the bundle twice.
    operation = nullptr;
}

Ptr<AssetBundleLoadAssetOperationFull> AssetBundleLoadAssetOperationFull::Failed(std::string error) {
    auto operation = Make<AssetBundleLoadAssetOperationFull>("", "", LoadedAsset::StaticClass());
    operation->_downloadingError = std::move(error);
    return operation;
}

bool AssetBundleLoadAssetOperationFull::Update() {
    // A request stopped by a damaged bundle is dropped, and the same Update goes on to ask the
    // manager for the bundle again.
    if (_request && IsStoppedByDamage())
        _request = nullptr;
    if (_request || HasFailed())
        return _request && !_request->IsDone();
    auto found = AssetBundleManager::GetLoadedAssetBundle(_bundleName);
    _bundle = found.Bundle;
    _downloadingError = found.Error;
    if (_bundle) {
        _request = _bundle->AssetBundle->Begin(_type, _assetName);
        return true;
    }
    // With no bundle, no error and nothing under way, waiting would not end, so this becomes a
    // failure.
    if (!HasFailed() && !AssetBundleManager::IsUnderWay(_bundleName))
        _downloadingError = Format("{0} cannot be loaded: bundle {1} is not there.", _assetName, _bundleName);
    return !HasFailed();
}

bool AssetBundleLoadAssetOperationFull::IsDone() const {
    if (_request)
        return _request->IsDone() && !IsStoppedByDamage();
    if (HasFailed())
        Log::Error(_downloadingError);
    return HasFailed();
}

bool AssetBundleLoadAssetOperationFull::IsStoppedByDamage() const {
    // An asset missing from an undamaged bundle, or from one without a Download, doesn't count:
    // the operation then ends with nothing loaded. Callers must check _request first.
    return _request->IsDone() && !Loaded() && _bundle->Download && _bundle->AssetBundle->IsDamaged();
}

Ptr<LoadedAsset> AssetBundleLoadAssetOperationFull::Loaded() const {
    return _request ? _request->Get<LoadedAsset>() : nullptr;
}

bool AssetBundleLoadManifestOperation::Update() {
    AssetBundleLoadAssetOperationFull::Update();
    if (!IsLoaded())
        return !HasFailed();
    AssetBundleManager::SetAssetBundleManifestObject(GetAsset<ContentManifest>());
    return false;
}

bool AssetBundleLoadLevelOperation::Update() {
    // Another scene that is on its way would be given up for this one.
    if (Scenes::IsLoading())
        return true;
    // Takes at least two Updates: one asks for the scene and returns true, and a later one that
    // finds no scene loading returns false.
    _isDone = _isRequested;
    if (_isDone)
        return false;
    auto [bundle, error] = AssetBundleManager::GetLoadedAssetBundle(_bundleName);
    if (bundle) {
        _isAdditive ? Scenes::Add(_levelName) : Scenes::Load(_levelName);
        _isRequested = true;
    } else if (error.empty() && !AssetBundleManager::IsUnderWay(_bundleName)) {
        error = Format("{0} cannot be loaded: bundle {1} is not there.", _levelName, _bundleName);
    }
    _downloadingError = error;
    return _downloadingError.empty();
}

bool AssetBundleLoadLevelOperation::IsDone() const {
    if (!_downloadingError.empty())
        Log::Error(_downloadingError);
    return _isDone || !_downloadingError.empty();
}

// --- Loose files ---

AssetBundleLoadUnbundledAssetOperation::AssetBundleLoadUnbundledAssetOperation(const std::string& path,
                                                                               int timeoutInSeconds)
    : _path(AssetBundleManager::GetLocalDataFilePath(path)),
      _downloadPath(AssetBundleManager::BaseDownloadingURL() + path),
      _tempPath(AssetBundleManager::GetTempDataFilePath(path)),
      _timeoutInSeconds(timeoutInSeconds) {
    // A file with content is kept as it is. A missing file and one of 0 bytes are both downloaded.
    _done = _path.empty() || Files::Length(_path).value_or(0) > 0;
    if (_done)
        return;
    // Download resumes what lies at _tempPath, so the remains of an earlier operation have to go
    // first. Later tries of this one continue their own part.
    Files::Delete(_tempPath);
    Files::MakeFolders(std::filesystem::path(_path).parent_path());
    Download();
}

void AssetBundleLoadUnbundledAssetOperation::Download() {
    Log::Info("[AssetBundleManager] Downloading unbundled file from " + _downloadPath + " to :" + _tempPath);
    _request = HttpRequest::Send({.Url = _downloadPath,
                                  .Timeout = static_cast<double>(_timeoutInSeconds),
                                  .File = _tempPath,
                                  .IsResumed = true});
}

bool AssetBundleLoadUnbundledAssetOperation::Update() {
    if (_request && _request->IsDone())
        TakeDownload();
    else if (!_request && !_done && _tries.IsDue())
        Download();
    return !_done;
}

void AssetBundleLoadUnbundledAssetOperation::TakeDownload() {
    // Emptied first, since Download may fill it again. An empty _request with _done still false
    // tells Update that another try is due to come.
    Ptr<HttpRequest> request = std::exchange(_request, nullptr);
    // A timeout asks again at once and is not counted by _tries, while other errors wait until
    // _tries is due.
    if (!request->IsSuccess() && AssetBundleManager::IsTimeout(request->Error())) {
        Log::Error(Format("File {0}: Timeout while downloading", _path));
        return Download();
    }
    if (!request->IsSuccess() && _tries.TryAgain(request->Error()))
        return Log::Warning(Format("File {0} is asked for again: {1}", _path, request->Error()));
    _done = true;
    if (!request->IsSuccess())
        return Log::Error(Format("Failed to load unbundled file {0}: {1}", _path, request->Error()));

    // Moved only after a successful download, so that the length check in the constructor doesn't
    // take a partial file for the finished one.
    Log::Info("[AssetBundleManager] Moving downloaded unbundled file from " + _tempPath + " to :" + _path);
    if (!Files::Move(_tempPath, _path))
        Log::Error(Format("Failed to load unbundled file {0}: {1}", _path, "it could not be moved there"));
}
