/*
 * Keeps count of who uses which content bundle, fetches bundles from the web or from the client's
 * own files, and closes them after the last release. A load takes references to the bundle and its
 * dependencies, queues an operation for each one that is neither open nor on its way, and adds an
 * operation that waits for them. EachFrame moves the queue on, and finished fetches end up among
 * the open bundles or the errors, where GetLoadedAssetBundle finds them. All of this lives in one
 * shared `state`. Initialize has to come first, and the list of bundles has to arrive before
 * ordinary bundles can be loaded.
 */
#include "assets/AssetBundleManager.h"

#include <algorithm>
#include <unordered_map>

#include "assets/AssetCatalog.h"
#include "assets/BundlePlatform.h"
#include "base/Files.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/OrderedMap.h"
#include "base/Text.h"
#include "engine/content/BundleCache.h"
#include "engine/content/TextAsset.h"

namespace {

using BundleStorageMode = BundleVersionInfo::BundleStorageMode;
using LogMode = AssetBundleManager::LogMode;

// ReserveDownload holds new downloads to this number. One that starts again after a time-out does
// not ask, so for a while there can be more.
constexpr int MaxSimultaneousBundleDownloads = 5;

// Stays in the map after it was told, because waiting loads still need to find it. IsTold only
// keeps PopError from returning it twice.
struct DownloadError {
    std::string Text;
    bool IsTold = false;
};

// A bundle moves from InFlight to Open or Errors, and its reference count says whether it may
// stay. The maps are keyed by the name after RemapVariantName, so a raw name can miss its entry.
struct State {
    LogMode Mode = LogMode::All;
    std::string BaseUrl;
    std::vector<AssetBundleManager::OverrideBaseDownloadingURLDelegate> Overrides;
    std::vector<std::string> ActiveVariants;
    Asset<ContentManifest> Manifest;
    // Belongs to ForceDownloadBundles and counts what it still has to bring. It is not the number
    // of requests that run at the moment.
    int NumDownloading = AssetBundleManager::NotStarted;

    // A name without an entry counts as zero. Entries that drop to zero stay in the map until
    // CloseAll.
    std::unordered_map<std::string, int> RefCounts;
    std::unordered_map<std::string, Ptr<LoadedAssetBundle>> Open;
    // Holds a name from Queue until ProcessFinished is through with it, including the time of
    // further attempts. Fetch relies on this to avoid a second download of the same bundle.
    std::vector<std::string> InFlight;
    OrderedMap<std::string, DownloadError> Errors;
    // The last time-out of a download that still goes on.
    std::string LastTimeout;
    // What each bundle depends on, from its first reference to its last release.
    std::unordered_map<std::string, std::vector<std::string>> Dependencies;
    // In the order of their start.
    std::vector<Ptr<AssetBundleLoadOperation>> Running;

    // Outlives Initialize, unlike Versions.
    std::unordered_map<std::string, BundleStorageMode> StorageModes;
    std::unordered_map<std::string, Ptr<BundleVersionInfo::BundleVersionEntry>> Versions;
};
// Never freed: open bundles and running loads need the engine when they end.
ClassWide<State>& state = *new ClassWide<State>;

void LogInfo(const std::string& text) {
    if (state->Mode == LogMode::All)
        Log::Info("[AssetBundleManager] " + text);
}
void LogError(const std::string& text) {
    Log::Error("[AssetBundleManager] " + text);
}

// Returns an empty string for a path that leads out of the folder, so callers have to reckon with
// an empty result.
std::string DataFilePath(const std::string& folder, const std::string& asset) {
    if (Files::IsPathInside(asset))
        return Files::Join(folder, asset);
    Log::Error("The file " + asset + " would lie outside of the content folder and is left out.");
    return {};
}

// --- References ---

const std::vector<std::string>& DependenciesOf(const std::string& bundle) {
    // Gives bundles without a record something to refer to. The result points into the map
    // otherwise, and is valid until the record is released.
    static const std::vector<std::string> none;
    auto found = state->Dependencies.find(bundle);
    return found == state->Dependencies.end() ? none : found->second;
}

// True for the first reference.
bool AddReference(const std::string& name) {
    int& count = state->RefCounts[name];
    // Stops at the largest int, since a signed overflow is undefined. A new name starts at zero,
    // so its first call makes it 1 and returns true.
    if (count < INT32_MAX)
        count++;
    return count == 1;
}

// True for the last reference.
bool RemoveReference(const std::string& name) {
    // An unknown name gets an entry of zero here and ends in the warning. The count never goes
    // below zero.
    int& count = state->RefCounts[name];
    if (count > 0)
        return --count == 0;
    Log::Warning(Format("{0} bundle ref count decrement failed. RefCount was already zero.", name));
    return false;
}

// The best one of the forms in which a bundle exists.
std::string RemapVariantName(const std::string& name) {
    if (!state->Manifest)
        return name;
    // The base is all that comes before the first dot, or the whole name if there is none: "ui.hd"
    // and "ui" both give "ui".
    auto baseOf = [](const std::string& bundle) { return bundle.substr(0, bundle.find('.')); };
    const std::string* best = nullptr;
    std::ptrdiff_t bestRank = 0;
    for (const auto& [bundle, about] : state->Manifest->Bundles) {
        if (!about.IsVariant || baseOf(bundle) != baseOf(name))
            continue;
        // Skips the base and its dot: for "ui.hd" it starts at 3 and gives "hd". The min keeps
        // substr from throwing when a name has no dot, and the variant is then empty.
        std::string variant = bundle.substr(std::min(bundle.size(), baseOf(bundle).size() + 1));
        // The rank is the place in ActiveVariants, and the lowest wins. With "hd", "sd" active,
        // "ui.hd" has 0, "ui.sd" has 1 and "ui.old" has 2, the size of the list, which means not
        // active. In a tie the first one found stays.
        auto rank = std::ranges::find(state->ActiveVariants, variant) - state->ActiveVariants.begin();
        if (!best || rank < bestRank) {
            best = &bundle;
            bestRank = rank;
        }
    }
    if (best && bestRank == std::ssize(state->ActiveVariants) && state->Mode == LogMode::All)
        Log::Warning(
            "[AssetBundleManager] Ambigious asset bundle variant chosen because there was no matching active "
            "variant: " +
            *best);
    return best ? *best : name;
}

// Runs for the first reference to a bundle only, so a dependency gets one reference for each
// bundle that needs it, however often that bundle is loaded. UnloadAssetBundle gives it back once,
// at the last release. Needs the manifest, which LoadAssetBundle has checked.
void ReferenceDependencies(const std::string& name) {
    std::vector<std::string> dependencies = state->Manifest->AllDependencies(name);
    if (dependencies.empty())
        return;
    for (std::string& dependency : dependencies) {
        // The mapped name is written back into the list, so the release later finds the same
        // bundle even if the active variants have changed since.
        dependency = RemapVariantName(dependency);
        AddReference(dependency);
    }
    state->Dependencies[name] = std::move(dependencies);
}

// --- Opening bundles ---

bool IsOpenOrInFlight(const std::string& name) {
    return state->Open.contains(name) || Lists::Contains(state->InFlight, name);
}

void Close(const std::string& name) {
    // Taken out of the map before OnUnload runs, so a lookup during the unloading no longer finds
    // it. For a bundle that is not open nothing happens.
    if (auto bundle = state->Open.extract(name)) {
        bundle.mapped()->OnUnload();
        LogInfo(name + " has been unloaded successfully");
    }
}

void Queue(const Ptr<AssetBundleDownloadOperation>& operation) {
    state->Running.push_back(operation);
    state->InFlight.push_back(operation->AssetBundleName());
}

std::string UrlOf(const std::string& bundle) {
    for (const auto& handler : state->Overrides) {
        // The first override with an answer wins, in the order they were added. It returns only
        // the base; the name is added without a separator, so the base must bring its own slash at
        // the end.
        if (std::string url = handler(bundle); !url.empty())
            return url + bundle;
    }
    return state->BaseUrl + bundle;
}

bool IsOfPlatformStore(const std::string& url) {
    std::string lowerCase = Text::ToLower(url);
    return lowerCase.starts_with("odr://") || lowerCase.starts_with("res://");
}

void Download(const std::string& name, const ContentHash& hash, int timeoutInSeconds) {
    std::string url = UrlOf(name);
    if (IsOfPlatformStore(url)) {
        std::string error = Format(
            "{0} cannot be loaded: this platform has no on-demand resources (\"odr://\") and no "
            "asset catalog (\"res://\").",
            name);
        LogError(error);
        // Nothing is queued, so this entry is what tells waiting loads that the bundle will not
        // come.
        state->Errors[name] = {error};
        return;
    }
    // Small ones need time for the connection, too.
    BundleRequest::Order order{name, url, hash, std::max(timeoutInSeconds, AssetBundleManager::UsualTimeoutInSeconds)};
    // The list of versions may be older than that of the bundles.
    if (auto version = state->Versions.find(name);
        version != state->Versions.end() && version->second->Hash() == hash) {
        // Used only when both lists speak of the same content. A checksum of another version would
        // not fit the downloaded file.
        order.Checksum = version->second->CRC;
        order.FileSize = version->second->FileSize;
    }
    Queue(Make<AssetBundleDownloadFromWebOperation>(std::move(order)));
}

// Does nothing for a bundle that is open or on its way. A failed one is tried again.
void Fetch(const std::string& name, int timeoutInSeconds) {
    if (IsOpenOrInFlight(name))
        return;
    // Must go before the new attempt, because GetLoadedAssetBundle looks at errors first and would
    // report the old failure.
    state->Errors.erase(name);
    auto mode = state->StorageModes.find(name);
    // A bundle that no version list has named is taken for one that ships with the client.
    if (mode != state->StorageModes.end() && mode->second == BundleStorageMode::DownloadableBundle)
        Download(name, state->Manifest->HashOf(name), timeoutInSeconds);
    else
        Queue(Make<AssetBundleLoadFromLocalOperation>(name));
}

// Goes around LoadAssetBundle, which would refuse without a manifest. There is no hash yet for the
// same reason. The reference keeps ProcessFinished from closing the bundle on arrival.
void FetchManifest(const std::string& name) {
    AddReference(name);
    if (BundlePlatform::DownloadsBundles())
        Download(name, {}, AssetBundleManager::UsualTimeoutInSeconds);
    else
        Queue(Make<AssetBundleLoadFromLocalOperation>(name));
}

// False before the list of all bundles is there.
bool LoadAssetBundle(const std::string& name, int timeoutInSeconds) {
    LogInfo("Loading Asset Bundle : " + name);
    if (!state->Manifest) {
        LogError("Please initialize AssetBundleManifest by calling AssetBundleManager.Initialize()");
        return false;
    }
    if (AddReference(name))
        ReferenceDependencies(name);
    // Done at each call, not only for the first reference, so that a bundle that failed while
    // others still hold it gets another attempt. The same goes for the dependencies.
    Fetch(name, timeoutInSeconds);
    for (const std::string& dependency : DependenciesOf(name))
        Fetch(dependency, AssetCatalog::GetDownloadTimeoutValue(dependency));
    return true;
}

// --- Each frame ---

// Only reading shows that a download has gone bad on the disk, because testing all at each start would take too long.
void ReplaceDamaged() {
    // Collected first, because Close changes the map that is being walked through. Bundles without
    // a download order ship with the client and are left alone.
    std::vector<BundleRequest::Order> damaged;
    for (const auto& [name, bundle] : state->Open) {
        if (bundle->Download && bundle->AssetBundle->IsDamaged())
            damaged.push_back(*bundle->Download);
    }
    for (BundleRequest::Order& order : damaged) {
        Log::Warning(order.BundleName + " has gone bad on the disk and is downloaded again.");
        BundleCache::Remove(BundleCache::NameOf(order.BundleName), order.Hash);
        Close(order.BundleName);
        // The references stay as they are. Until the new copy is open, the bundle has neither an
        // entry in Open nor an error, so loads simply wait. The order is moved last, after its
        // name and hash were used.
        Queue(Make<AssetBundleDownloadFromWebOperation>(std::move(order)));
    }
}

// False for one that was started again.
bool ProcessFinished(AssetBundleDownloadOperation& operation) {
    const std::string& name = operation.AssetBundleName();
    const std::string& error = operation.Error();
    // Everybody has released the bundle while it was on its way. Close found nothing to close
    // then, so it is done here.
    if (state->RefCounts[name] <= 0) {
        if (operation.AssetBundle())
            operation.AssetBundle()->OnUnload();
    } else if (error.empty()) {
        state->Open[name] = operation.AssetBundle();
        if (operation.BytesDownloaded() > 0)
            LogInfo(Format("DOWNLOAD SUCCESS: asset bundle {0} from {1} ({2} bytes) operation {3}", name,
                           operation.GetSourceURL(), operation.BytesDownloaded(), operation.ClassName()));
    } else if (AssetBundleManager::IsTimeout(error)) {
        LogError(Format("Bundle {0} from {1}: Timeout while downloading", name, operation.GetSourceURL()));
        // Copied before the restart, since `error` refers to the operation's own text. False keeps
        // the operation in Running and its name in InFlight, so loads go on waiting.
        state->LastTimeout = error;
        operation.ReloadAfterTimeout();
        return false;
    } else if (std::string failure = error; operation.TryAgain()) {
        // `error` is empty by now: TryAgain clears it.
        Log::Warning(Format("Bundle {0} is asked for again: {1}", name, failure));
        return false;
    } else {
        LogError(Format("Failed downloading bundle {0} from {1}: {2}", name, operation.GetSourceURL(), error));
        if (operation.ReportErrors())
            state->Errors[name] = {error};
    }
    std::erase(state->InFlight, name);
    return true;
}

void CloseAll() {
    // A copy of the names, because ForceUnloadBundle removes entries from Open.
    std::vector<std::string> names;
    for (const auto& [name, bundle] : state->Open)
        names.push_back(name);
    for (const std::string& name : names)
        AssetBundleManager::ForceUnloadBundle(name);
    // Downloads that are given up here go on where they were when their bundle is asked for again.
    std::erase_if(state->Running, [](const auto& operation) {
        return dynamic_cast<const AssetBundleDownloadOperation*>(operation.Get()) != nullptr;
    });
    // Comes after the unloading, which reads the counts for its warning. InFlight has to be
    // emptied along with the dropped operations, or Fetch would take their bundles for being on
    // the way and never start them.
    state->RefCounts.clear();
    state->Dependencies.clear();
    state->InFlight.clear();
    state->Errors.clear();
    state->LastTimeout.clear();
}

}  // namespace

DESCRIBE(AssetBundleManager) {}

ClassWide<bool> AssetBundleManager::LogBundleDownloads;
ClassWide<int> AssetBundleManager::SimulatedLoadFrameDelay{2};

// --- Start ---

void AssetBundleManager::SetSourceAssetBundleURL(std::string absolutePath) {
    if (!absolutePath.ends_with('/'))
        absolutePath += '/';
    // Ends with a slash, because UrlOf puts the bare bundle name behind it.
    SetBaseDownloadingURL(absolutePath + BundlePlatform::FolderName() + "/");
}

void AssetBundleManager::SetDevelopmentAssetBundleServer() {
    auto text = AssetCache::Load<TextAsset>("AssetBundleServerURL");
    // Trimmed, as a line break at the end of the text would become part of each URL. A missing or
    // blank text leaves the present URL in place.
    std::string url(text ? Text::Trim(text->Text) : "");
    if (url.empty())
        return LogError("Development Server URL could not be found.");
    SetSourceAssetBundleURL(url);
    Log::Info("Asset Bundle Server URL: " + url);
}

const std::string& AssetBundleManager::BaseDownloadingURL() {
    return state->BaseUrl;
}

void AssetBundleManager::SetBaseDownloadingURL(std::string url) {
    state->BaseUrl = std::move(url);
}

// Initialize does not clear these, so a handler needs to be added just once.
void AssetBundleManager::AddBaseDownloadingURLOverride(OverrideBaseDownloadingURLDelegate handler) {
    state->Overrides.push_back(std::move(handler));
}

const std::vector<std::string>& AssetBundleManager::ActiveVariants() {
    return state->ActiveVariants;
}

void AssetBundleManager::SetActiveVariants(std::vector<std::string> variants) {
    state->ActiveVariants = std::move(variants);
}

AssetBundleManager::LogMode AssetBundleManager::logMode() {
    return state->Mode;
}

void AssetBundleManager::SetLogMode(LogMode mode) {
    state->Mode = mode;
}

// Until the first call LoadAssetBundle refuses and variant names are not mapped. A later
// Initialize keeps the old list in use until a new one is set here.
void AssetBundleManager::SetAssetBundleManifestObject(const Asset<ContentManifest>& manifest) {
    state->Manifest = manifest;
}

std::vector<std::string> AssetBundleManager::GetBundleList() {
    const Asset<ContentManifest>& manifest = state->Manifest;
    return manifest ? manifest->AllBundles() : std::vector<std::string>();
}

Ptr<AssetBundleLoadManifestOperation> AssetBundleManager::Initialize(const std::string& manifestAssetBundleName,
                                                                     const Ptr<BundleVersionInfo>& versionInfo) {
    // Has to come before FetchManifest, whose operation it would otherwise throw away.
    CloseAll();
    state->NumDownloading = NotStarted;
    state->Versions.clear();
    for (const auto& entry : versionInfo ? versionInfo->_entries : BundleVersionInfo::Entries()) {
        // The first place that a bundle was given holds for good. Only the versions are read anew.
        state->StorageModes.try_emplace(entry->BundleName, entry->StorageMode);
        state->Versions.try_emplace(entry->BundleName, entry);
    }
    // Set on each call, so a SetLogMode made earlier is lost. Call it afterwards.
    state->Mode = LogMode::JustErrors;
    if (!Instance())
        SceneObject::Make("AssetBundleManager")->AddComponent<AssetBundleManager>();

    // Queued ahead of the operation that reads from it. Running is worked through in order, so the
    // reader can find the bundle in the same frame in which it opens.
    FetchManifest(manifestAssetBundleName);
    auto operation =
        Make<AssetBundleLoadManifestOperation>(manifestAssetBundleName, ManifestAsset, ContentManifest::StaticClass());
    state->Running.push_back(operation);
    return operation;
}

// --- Each frame ---

void AssetBundleManager::OnRegistration() {
    Object().KeepOverSceneChanges();
}

void AssetBundleManager::EachFrame() {
    // Comes first, so that the loads stepped below no longer find a damaged bundle in Open.
    ReplaceDamaged();
    auto& running = state->Running;
    for (size_t i = 0; i < running.size();) {
        // An operation that starts again gets its next step in this frame, too.
        Ptr<AssetBundleLoadOperation> operation = running[i];
        // The index and the local Ptr stay valid even if a step adds operations and the vector
        // moves. Finished operations other than bundle fetches just leave the list; whoever holds
        // one can still read its result.
        if (operation->Update())
            i++;
        else if (auto* bundle = dynamic_cast<AssetBundleDownloadOperation*>(operation.Get());
                 !bundle || ProcessFinished(*bundle))
            running.erase(running.begin() + static_cast<std::ptrdiff_t>(i));
    }
}

bool AssetBundleManager::IsTimeout(std::string_view error) {
    // Goes by the text alone: "Request Timeout" counts, "timed out" does not. ProcessFinished
    // decides by this whether to reload, so the wording of errors matters.
    return Text::ToLower(error).find("timeout") != std::string::npos;
}

int AssetBundleManager::GetNumActiveDownloads() {
    return static_cast<int>(
        std::ranges::count_if(state->Running, [](const auto& operation) { return operation->IsDownloading(); }));
}

bool AssetBundleManager::ReserveDownload() {
    // Nothing is set aside: a download counts once its IsDownloading is true. The caller therefore
    // has to start its request before anyone else asks.
    return GetNumActiveDownloads() < MaxSimultaneousBundleDownloads;
}

// --- Loading bundles ---

AssetBundleManager::LoadedOrError AssetBundleManager::GetLoadedAssetBundle(const std::string& assetBundleName) {
    auto lookUp = [](const std::string& name) -> LoadedOrError {
        if (const DownloadError* failure = state->Errors.Find(name))
            return {nullptr, failure->Text};
        return {Lists::ValueAt(state->Open, name), {}};
    };
    // There are three outcomes: a bundle, an error, or neither, which means not yet. An open
    // bundle is handed out only when all its dependencies are open too; otherwise the result of
    // the first one that is not takes its place.
    LoadedOrError wanted = lookUp(assetBundleName);
    for (const std::string& dependency : DependenciesOf(assetBundleName)) {
        if (!wanted.Bundle)
            break;
        if (LoadedOrError needed = lookUp(dependency); !needed.Bundle)
            wanted = needed;
    }
    return wanted;
}

bool AssetBundleManager::IsUnderWay(const std::string& assetBundleName) {
    // False means that some part is neither open nor coming, so waiting longer would bring
    // nothing.
    return IsOpenOrInFlight(assetBundleName) && std::ranges::all_of(DependenciesOf(assetBundleName), IsOpenOrInFlight);
}

bool AssetBundleManager::IsAssetBundleDownloaded(const std::string& assetBundleName) {
    return state->Open.contains(assetBundleName);
}

std::string AssetBundleManager::PopError() {
    for (auto& [name, error] : state->Errors) {
        // The exchange marks the error as told and returns the earlier mark, so each one comes out
        // once. A time-out follows when no untold error is left, and then an empty string.
        if (!std::exchange(error.IsTold, true))
            return error.Text;
    }
    return std::exchange(state->LastTimeout, {});
}

const char* AssetBundleManager::TextKeyOf(std::string_view error) {
    const bool isConnectionFault = IsTimeout(error) || error.find("unknown HTTP error") != std::string_view::npos;
    return isConnectionFault ? "error.generic.checkInternet" : "assetBundles.downloadError";
}

// --- Loading assets ---

Ptr<AssetBundleLoadAssetOperation> AssetBundleManager::LoadAssetAsync(const std::string& assetBundleName,
                                                                      const std::string& assetName,
                                                                      const ClassInfo& type) {
    LogInfo("Loading " + assetName + " from " + assetBundleName + " bundle");
    // The operation gets the mapped name, under which the bundle will be found in Open or Errors.
    std::string name = RemapVariantName(assetBundleName);
    Ptr<AssetBundleLoadAssetOperation> operation =
        LoadAssetBundle(name, UsualTimeoutInSeconds)
            ? Make<AssetBundleLoadAssetOperationFull>(name, assetName, type)
            : AssetBundleLoadAssetOperationFull::Failed(assetName + " was asked for before the list of bundles.");
    state->Running.push_back(operation);
    return operation;
}

Ptr<AssetBundleLoadAssetOperation> AssetBundleManager::LoadAssetFromBundleUnmanaged(
    const std::string& baseUrl, const std::string& bundleName, const Asset<ContentManifest>& manifest,
    const std::string& assetName, const ClassInfo& assetType, int timeoutInSeconds) {
    LogInfo("Loading " + assetName + " from " + bundleName + " bundle");
    // Does not clear the error for a new attempt as Fetch does; the caller gets null and no
    // reference is taken.
    if (state->Errors.contains(bundleName))
        return nullptr;
    AddReference(bundleName);
    // A bundle of this name that is open or on its way is used, whatever `baseUrl` says. Variants
    // and dependencies play no part here.
    if (!IsOpenOrInFlight(bundleName)) {
        ContentHash hash = manifest ? manifest->HashOf(bundleName) : ContentHash();
        constexpr bool ReportsErrors = false;
        // -1 becomes the usual time, while 0 stays 0. Download, by contrast, raises short times to
        // the usual one.
        const int timeout = timeoutInSeconds < 0 ? UsualTimeoutInSeconds : timeoutInSeconds;
        Queue(Make<AssetBundleDownloadFromWebOperation>(
            BundleRequest::Order{bundleName, baseUrl + bundleName, hash, timeout}, ReportsErrors));
    }
    auto operation = Make<AssetBundleLoadAssetOperationFull>(bundleName, assetName, assetType);
    state->Running.push_back(operation);
    return operation;
}

Ptr<AssetBundleLoadOperation> AssetBundleManager::LoadLevelAsync(const std::string& assetBundleName,
                                                                 const std::string& levelName, bool isAdditive,
                                                                 int timeoutInSeconds) {
    LogInfo("Loading " + levelName + " from " + assetBundleName + " bundle");
    const std::string name = RemapVariantName(assetBundleName);
    // The given time is for this bundle. Its dependencies get theirs from the AssetCatalog.
    LoadAssetBundle(name, timeoutInSeconds);
    auto operation = Make<AssetBundleLoadLevelOperation>(name, levelName, isAdditive);
    state->Running.push_back(operation);
    return operation;
}

Ptr<AssetBundleLoadAssetOperation> AssetBundleManager::LoadUnbundledAsset(const std::string& path) {
    auto& running = state->Running;
    // A second operation for the same file would write it at the same time.
    for (const auto& operation : running) {
        auto* same = dynamic_cast<AssetBundleLoadUnbundledAssetOperation*>(operation.Get());
        // Finished ones are passed over, so the same file can be fetched again later.
        if (same && !same->IsDone() && same->Path() == GetLocalDataFilePath(path))
            return Ptr<AssetBundleLoadAssetOperation>(same);
    }
    auto operation = Make<AssetBundleLoadUnbundledAssetOperation>(path, UsualTimeoutInSeconds);
    running.push_back(operation);
    return operation;
}

std::string AssetBundleManager::GetLocalDataFilePath(const std::string& asset) {
    return DataFilePath(Files::PersistentFolder(), asset);
}

std::string AssetBundleManager::GetTempDataFilePath(const std::string& asset) {
    return DataFilePath(Files::CacheFolder(), asset);
}

// --- Releasing ---

void AssetBundleManager::UnloadAssetBundle(const std::string& assetBundleName) {
    // Mapped anew, so the active variants have to be the same as at loading for the right
    // reference to be found.
    std::string name = RemapVariantName(assetBundleName);
    if (!RemoveReference(name))
        return;
    Close(name);
    auto record = state->Dependencies.extract(name);
    for (const std::string& dependency : record ? record.mapped() : std::vector<std::string>()) {
        // If A and B both need C, C has two references: releasing A leaves one and C stays open,
        // releasing B closes it.
        if (RemoveReference(dependency))
            Close(dependency);
    }
}

void AssetBundleManager::ForceUnloadBundle(const std::string& bundleName) {
    // Closes the bundle whatever its count. Counts and dependency records stay, so later releases
    // by its holders still add up.
    auto bundle = state->Open.extract(bundleName);
    if (!bundle)
        return;
    if (int count = state->RefCounts[bundleName]; count > 1)
        Log::Warning(Format("Unloading bundle {0} with ref count of {1}", bundleName, count));
    Log::Info("Unloading bundle " + bundleName);
    bundle.mapped()->OnUnload();
}

// --- Downloads ahead of use ---

static bool IsDependency(const std::string& bundle) {
    return std::ranges::any_of(state->Dependencies,
                               [&](const auto& entry) { return Lists::Contains(entry.second, bundle); });
}

// Takes from `loading` what has come or failed.
static void PruneDownloads(BundleVersionInfo::Entries& loading, BundleVersionInfo::Entries& failed,
                           const std::function<void(const std::string&)>& completedBundleCallback) {
    // Walks through a copy, since entries are erased from `loading` on the way. The copy also
    // keeps each entry, and with it `name`, alive to the end of the step.
    for (const auto& entry : BundleVersionInfo::Entries(loading)) {
        const std::string& name = entry->BundleName;
        auto [bundle, error] = AssetBundleManager::GetLoadedAssetBundle(name);
        // A bundle that is no longer under way counts as failed; without this test the routine
        // could wait for it for ever.
        if (!bundle && error.empty() && AssetBundleManager::IsUnderWay(name))
            continue;
        std::erase(loading, entry);
        if (bundle) {
            // Failed ones stay in the count, as they are still to be brought in the next round.
            state->NumDownloading--;
            if (completedBundleCallback)
                completedBundleCallback(name);
        } else {
            failed.push_back(entry);
        }
        // What others depend on stays open, and keeps the reference from this download.
        if (!bundle || !IsDependency(name))
            AssetBundleManager::UnloadAssetBundle(name);
    }
}

Routine AssetBundleManager::ForceDownloadBundles(
    BundleVersionInfo::Entries outdatedList, int maxSimultaneousDownloads,
    std::function<void(const std::string& bundleName)> completedBundleCallback) {
    state->NumDownloading = static_cast<int>(outdatedList.size());
    // What fails is asked for again after the others, until a whole round brings nothing more.
    for (size_t missing = SIZE_MAX; !outdatedList.empty() && outdatedList.size() < missing;) {
        // Each further round needs fewer failures than the last. Of 10 bundles 3 fail, so those 3
        // are tried again; if 3 fail once more, 3 < 3 is false and it ends.
        missing = outdatedList.size();
        BundleVersionInfo::Entries loading, failed;
        for (const auto& entry : outdatedList) {
            LoadAssetBundle(entry->BundleName, BundleVersionInfo::GetDownloadTimeoutLength(*entry));
            loading.push_back(entry);
            // Waits for a free place before the next bundle is asked for. A maximum of 0 or less
            // works like 1, because the wait ends as soon as `loading` is empty.
            while (std::ssize(loading) >= maxSimultaneousDownloads && !loading.empty()) {
                PruneDownloads(loading, failed, completedBundleCallback);
                co_await NextFrame();
            }
        }
        while (!loading.empty()) {
            PruneDownloads(loading, failed, completedBundleCallback);
            // Gives EachFrame the chance to move the downloads on; without the pause this loop
            // would never end.
            co_await NextFrame();
        }
        outdatedList = std::move(failed);
    }
    SkipBundleDownload();
    co_await NextFrame();
}

void AssetBundleManager::SkipBundleDownload() {
    // Touches the counter only. Operations in Running are not stopped by it.
    state->NumDownloading = 0;
}

int AssetBundleManager::NumDownloading() {
    return state->NumDownloading;
}
