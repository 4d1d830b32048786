#pragma once

#include <memory>
#include <optional>
#include <string>

#include "assets/BundleRequest.h"
#include "assets/Tries.h"
#include "engine/Event.h"
#include "engine/Routine.h"
#include "engine/content/ContentBundle.h"

// What the AssetBundleManager works on. It moves each one on once a frame; everybody else waits for it in a routine or
// asks IsDone.
class AssetBundleLoadOperation : public AsyncOperation {
public:
    // True while it needs to be called again.
    virtual bool Update() = 0;
    // Holds one of the few places for downloads.
    virtual bool IsDownloading() const { return false; }
};

// --- Bundles ---

// A bundle that is open for use.
struct LoadedAssetBundle final : Record {
    explicit LoadedAssetBundle(Ptr<ContentBundle> bundle, std::optional<BundleRequest::Order> download = {})
        : AssetBundle(std::move(bundle)), Download(std::move(download)) {}

    Ptr<ContentBundle> AssetBundle;
    // None for one that ships with the client.
    std::optional<BundleRequest::Order> Download;
    Event<> unload;

    // Closes the bundle. What was loaded from it stays.
    void OnUnload();
};

class AssetBundleDownloadOperation : public AssetBundleLoadOperation {
public:
    explicit AssetBundleDownloadOperation(std::string assetBundleName, bool reportErrors = true)
        : _assetBundleName(std::move(assetBundleName)), _reportErrors(reportErrors) {}

    const std::string& AssetBundleName() const { return _assetBundleName; }
    bool ReportErrors() const { return _reportErrors; }
    bool IsDone() const override { return _done; }

    // Once it is done: a bundle, or an error.
    const Ptr<LoadedAssetBundle>& AssetBundle() const { return _assetBundle; }
    const std::string& Error() const { return _error; }
    int64_t BytesDownloaded() const { return _bytesDownloaded; }
    virtual std::string GetSourceURL() const = 0;
    // For the log.
    virtual const char* ClassName() const = 0;

    bool Update() override;
    virtual void ReloadAfterTimeout() {}
    // Starts the download again, after a pause. False when that would be of no use.
    virtual bool TryAgain() { return false; }

protected:
    // Called each frame until it has begun.
    virtual void AttemptDownloadStart() {}
    // Takes the next step. True when there is none left.
    virtual bool ContinueDownload() = 0;
    virtual void FinishDownload() = 0;

    const std::string _assetBundleName;
    const bool _reportErrors;
    bool _done = false;
    Ptr<LoadedAssetBundle> _assetBundle;
    std::string _error;
    int64_t _bytesDownloaded = 0;
};

class AssetBundleDownloadFromWebOperation final : public AssetBundleDownloadOperation {
public:
    explicit AssetBundleDownloadFromWebOperation(BundleRequest::Order order, bool reportErrors = true);

    std::string GetSourceURL() const override { return _order.Url; }
    const char* ClassName() const override { return "AssetBundleDownloadFromWebOperation"; }
    bool IsDownloading() const override { return _request != nullptr; }
    // Fetches the bundle again at once, without asking for a place among the downloads.
    void ReloadAfterTimeout() override;
    bool TryAgain() override;

private:
    void AttemptDownloadStart() override;
    bool ContinueDownload() override { return _request && _request->Advance(); }
    void FinishDownload() override;
    void Reset();

    const BundleRequest::Order _order;
    Tries _tries;
    std::unique_ptr<BundleRequest> _request;
};

// Opens a bundle that ships with the client.
class AssetBundleLoadFromLocalOperation final : public AssetBundleDownloadOperation {
public:
    explicit AssetBundleLoadFromLocalOperation(std::string assetBundleName);

    std::string GetSourceURL() const override { return "StreamingAssets"; }
    const char* ClassName() const override { return "AssetBundleLoadFromLocalOperation"; }

private:
    bool ContinueDownload() override { return !_opening || _opening->IsDone(); }
    void FinishDownload() override;

    Ptr<BundleOpening> _opening;
};

// --- Assets ---

class AssetBundleLoadAssetOperation : public AssetBundleLoadOperation {
public:
    // None until it is done, after a failure, and when the asset is of another class.
    template <class T>
    Asset<T> GetAsset() const {
        return Loaded().template As<T>();
    }
    // True when a bundle was not there. The next load may have more luck.
    virtual bool HasFailed() const { return false; }
    // The bundle of which it holds a reference; may be empty.
    virtual std::string AssetBundleName() const { return {}; }

    // Gives the reference back and forgets the operation. An operation without a bundle stays.
    static void Unload(Ptr<AssetBundleLoadAssetOperation>& operation);

protected:
    virtual Ptr<LoadedAsset> Loaded() const { return {}; }
};

class AssetBundleLoadAssetOperationFull : public AssetBundleLoadAssetOperation {
public:
    AssetBundleLoadAssetOperationFull(std::string bundleName, std::string assetName, const ClassInfo& type)
        : _bundleName(std::move(bundleName)), _assetName(std::move(assetName)), _type(type) {}
    // An operation that failed before it took a reference to a bundle.
    static Ptr<AssetBundleLoadAssetOperationFull> Failed(std::string error);

    bool Update() override;
    // Logs the error of a failed one each time.
    bool IsDone() const override;
    bool HasFailed() const override { return !_downloadingError.empty(); }
    std::string AssetBundleName() const override { return _bundleName; }

protected:
    Ptr<LoadedAsset> Loaded() const override;
    bool IsLoaded() const { return _request && _request->IsDone(); }

private:
    // The manager fetches such a bundle anew.
    bool IsStoppedByDamage() const;

    const std::string _bundleName;
    const std::string _assetName;
    const ClassInfo& _type;
    std::string _downloadingError;
    // The bundle that the asset is read from, once it is open.
    Ptr<LoadedAssetBundle> _bundle;
    Ptr<AssetLoad> _request;
};

// Hands out an object that authors' tools have without a bundle.
class AssetBundleLoadAssetOperationSimulation : public AssetBundleLoadAssetOperation {
public:
    explicit AssetBundleLoadAssetOperationSimulation(Ptr<LoadedAsset> simulatedObject)
        : _simulatedObject(std::move(simulatedObject)) {}

    bool Update() override { return false; }
    bool IsDone() const override { return true; }

protected:
    Ptr<LoadedAsset> Loaded() const override { return _simulatedObject; }

private:
    const Ptr<LoadedAsset> _simulatedObject;
};

// Some frames later, like a real load. In reserve.
class AssetBundleLoadAssetOperationSimulationDelayed final : public AssetBundleLoadAssetOperationSimulation {
public:
    AssetBundleLoadAssetOperationSimulationDelayed(Ptr<LoadedAsset> simulatedObject, int framesToDelay)
        : AssetBundleLoadAssetOperationSimulation(std::move(simulatedObject)), _framesToDelay(framesToDelay) {}

    bool Update() override {
        _frameCount++;
        return !IsDone();
    }
    bool IsDone() const override { return _frameCount >= _framesToDelay; }

private:
    const int _framesToDelay;
    int _frameCount = 0;
};

// Changes to a scene, or adds it to the current one, once a bundle that it needs is open.
class AssetBundleLoadLevelOperation final : public AssetBundleLoadOperation {
public:
    AssetBundleLoadLevelOperation(std::string bundleName, std::string levelName, bool isAdditive)
        : _bundleName(std::move(bundleName)), _levelName(std::move(levelName)), _isAdditive(isAdditive) {}

    bool Update() override;
    // Logs the error of a failed one each time.
    bool IsDone() const override;

private:
    const std::string _bundleName;
    const std::string _levelName;
    const bool _isAdditive;
    bool _isRequested = false;
    bool _isDone = false;
    std::string _downloadingError;
};

// Hands the list of all bundles to the manager.
class AssetBundleLoadManifestOperation final : public AssetBundleLoadAssetOperationFull {
public:
    using AssetBundleLoadAssetOperationFull::AssetBundleLoadAssetOperationFull;
    bool Update() override;
};

// A file that is in no bundle, such as a film. The result is the file itself, at
// AssetBundleManager::GetLocalDataFilePath.
class AssetBundleLoadUnbundledAssetOperation final : public AssetBundleLoadAssetOperation {
public:
    AssetBundleLoadUnbundledAssetOperation(const std::string& path, int timeoutInSeconds);

    bool Update() override;
    bool IsDone() const override { return _done; }
    const std::string& Path() const { return _path; }

private:
    void Download();
    void TakeDownload();

    std::string _path;
    std::string _downloadPath;
    std::string _tempPath;
    const int _timeoutInSeconds;
    Tries _tries;
    Ptr<HttpRequest> _request;
    bool _done = false;
};
