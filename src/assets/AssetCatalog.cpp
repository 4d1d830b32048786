/*
 * Finds the bundle of an asset by the hash of its path and has AssetBundleManager load it.
 * PopulateAssetFileCatalog fills two maps from the manifests, one from path to bundle key, one
 * from that key to the bundle's name. Lookups fail until it has run, and it needs the manager's
 * list of bundles first. Lookups put the path in lower case, with its extension, before hashing,
 * so manifest entries must have that form to be found. Bundles to give back are queued under a
 * lock and released in EachFrame.
 */
#include "assets/AssetCatalog.h"

#include <algorithm>
#include <filesystem>
#include <utility>

#include "base/Files.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/MurmurHash3.h"
#include "base/Text.h"
#include "engine/content/BundleCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/content/TextAsset.h"
#include "engine/draw/Material.h"
#include "engine/draw/Sprite.h"

namespace {

// 45 days.
constexpr int CacheExpirationInSeconds = 1080 * 3600;
constexpr size_t EntriesPerFrame = 1000;

using Extensions = std::vector<const char*>;
struct KnownKind {
    const ClassInfo& (*Class)();
    ::Extensions Extensions;
};
// Extensions stand in order of preference, so a png is taken where a tga of the same path exists,
// too.
const KnownKind KnownKinds[] = {
    {Texture::StaticClass, {"png", "tga"}}, {Sprite::StaticClass, {"png", "tga"}},     {Material::StaticClass, {"mat"}},
    {TextAsset::StaticClass, {"json"}},     {ObjectTemplate::StaticClass, {"prefab"}},
};

// Empty for other kinds.
Extensions ExtensionsOf(const ClassInfo& type) {
    // Compares identity, so a class derived from a listed one counts as unknown.
    const KnownKind* kind = Lists::FindIf(KnownKinds, [&](const KnownKind& known) { return &known.Class() == &type; });
    return kind ? kind->Extensions : Extensions();
}

// As manifests have it.
std::string FileOf(std::string_view path, std::string_view extension) {
    // "Cards/Dragon" with "PNG" becomes "cards/dragon.png"; without an extension no dot is added.
    return Text::ToLower(path) + (extension.empty() ? "" : "." + Text::ToLower(extension));
}

std::string FolderOf(const std::string& path) {
    return std::filesystem::path(Text::ToLower(path)).parent_path();
}

}  // namespace

DESCRIBE(AssetCatalog) {}

ClassWide<Ptr<BundleVersionInfo>> AssetCatalog::_remoteBundleVersionInfo{[] { return Make<BundleVersionInfo>(); }};

void AssetCatalog::OnRegistration() {
    Object().KeepOverSceneChanges();
}

// --- The catalog ---

std::vector<AssetCatalog::LoadOperation> AssetCatalog::LoadManifests(bool (*isWanted)(std::string_view bundle)) {
    std::vector<LoadOperation> loads;
    for (const std::string& bundle : AssetBundleManager::GetBundleList()) {
        if (isWanted(bundle))
            loads.push_back(
                AssetBundleManager::LoadAssetAsync(bundle, BundleManifest::FileName, BundleManifest::StaticClass()));
    }
    return loads;
}

Routine AssetCatalog::PopulateAssetFileCatalog() {
    // All loads are begun before the first is awaited, so they run side by side.
    const std::vector<LoadOperation> loads = LoadManifests([](std::string_view bundle) {
        const bool isManifest = BundleManifest::IsInBundle(bundle);
        if (isManifest)
            Log::Info("ASSETCATALOG: Loading manifest " + std::string(bundle));
        return isManifest;
    });
    for (const LoadOperation& load : loads) {
        co_await load;
        auto manifest = load->GetAsset<BundleManifest>();
        if (!manifest) {
            Log::Error("Bundle has no manifest!");
            // The other manifests are still read; what this one would have listed is not added,
            // and LacksLists can tell of it.
            _lacksLists = true;
            continue;
        }
        for (size_t i = 0; i < manifest->_entries.size(); i++) {
            Add(manifest->_entries[i]);
            // Holds for the first entry, too: 2500 entries pause at 0, 1000 and 2000. Lookups
            // during a pause see a catalog that is only partly filled.
            if (i % EntriesPerFrame == 0)
                co_await NextFrame();
        }
    }
}

void AssetCatalog::Add(const BundleManifest::AssetMapping& asset) {
    int32_t bundleKey = MurmurHash3::Hash(asset.BundlePath);
    // An empty BundlePath is stored as well and marks a loose file. When a path comes twice, the
    // later entry wins.
    _bundleCatalog[bundleKey] = asset.BundlePath;
    _assetFileMap[MurmurHash3::Hash(asset.AssetPath)] = bundleKey;
}

// Goes back to the manifests because the catalog keeps only hashes of paths, from which no folder
// can be listed.
Routine AssetCatalog::GetAssetListFromFolder(std::string rootPath,
                                             std::shared_ptr<std::vector<std::string>> assetPaths) {
    std::string cleanedPath = Text::ToLower(rootPath);
    // Cuts from the last slash on: "Cards/Sets/" gives "cards/sets", but without the final slash
    // it would give "cards".
    cleanedPath = cleanedPath.substr(0, cleanedPath.rfind('/'));
    for (const LoadOperation& load : LoadManifests(&BundleManifest::IsInBundle)) {
        co_await load;
        auto manifest = load->GetAsset<BundleManifest>();
        if (!manifest) {
            Log::Error("Bundle has no manifest!");
            continue;
        }
        for (const BundleManifest::AssetMapping& asset : manifest->_entries) {
            const std::string path = Text::Replace(asset.AssetPath, "\\", "/");
            // Equality leaves out subfolders. Files that differ only in extension, such as a.png
            // and a.mat, add the same path twice.
            if (FolderOf(path) == cleanedPath)
                assetPaths->push_back(rootPath + Files::WithoutExtension(Files::NameOf(path)));
        }
        co_await NextFrame();
    }
}

// --- Loads ---

AssetCatalog::LoadOperation AssetCatalog::LoadAssetFromPathAsync(std::string_view path, const ClassInfo& type,
                                                                 std::string_view extension) {
    std::string wanted = FileOf(path, extension);
    auto asset = _assetFileMap.find(MurmurHash3::Hash(wanted));
    if (asset == _assetFileMap.end()) {
        Log::Error(Format("ASSETLOADING: Bundle hash for {0} is not in the asset map", wanted));
        return nullptr;
    }
    // Add writes both maps, so a key found in the first is in the second.
    const std::string& bundle = _bundleCatalog.at(asset->second);
    if (bundle.empty())
        return AssetBundleManager::LoadUnbundledAsset(wanted);
    return AssetBundleManager::LoadAssetAsync(bundle, Files::NameOf(wanted), type);
}

AssetCatalog::LoadOperation AssetCatalog::LoadAssetFromPathAsync(std::string_view path, const ClassInfo& type) {
    Extensions extensions = ExtensionsOf(type);
    if (extensions.empty()) {
        Log::Error(Format("Cannot infer file extension for asset {0} with type {1}!", path, type.Name()));
        return nullptr;
    }
    auto found = std::ranges::find_if(extensions, [&](const char* extension) { return Knows(path, extension); });
    if (found != extensions.end())
        return LoadAssetFromPathAsync(path, type, *found);
    // Each that was looked for gets its line in the log.
    for (const char* extension : extensions)
        LoadAssetFromPathAsync(path, type, extension);
    return nullptr;
}

bool AssetCatalog::Has(std::string_view path, const ClassInfo& type) const {
    // Makes the same test as the load, but starts and logs nothing; a class without known
    // extensions gives false.
    return std::ranges::any_of(ExtensionsOf(type), [&](const char* extension) { return Knows(path, extension); });
}

bool AssetCatalog::Knows(std::string_view path, std::string_view extension) const {
    return _assetFileMap.contains(MurmurHash3::Hash(FileOf(path, extension)));
}

void AssetCatalog::UnloadBundle(std::string bundleName) {
    std::lock_guard lock(_unloadAccess);
    // A name may be queued twice; each entry gives back one reference.
    _bundlesToUnload.push_back(std::move(bundleName));
}

void AssetCatalog::EachFrame() {
    std::vector<std::string> bundles;
    {
        std::lock_guard lock(_unloadAccess);
        // Swapping keeps the lock short: the unloads run outside it, and names that arrive
        // meanwhile wait for the next frame.
        bundles.swap(_bundlesToUnload);
    }
    for (const std::string& bundle : bundles)
        AssetBundleManager::UnloadAssetBundle(bundle);
}

// --- Versions ---

std::string AssetCatalog::GetVersionJsonPath() {
    return Files::Join(Files::PersistentFolder(), GetVersionJsonFilename());
}

int32_t AssetCatalog::GetDownloadTimeoutValue(std::string_view bundleName) {
    const Ptr<BundleVersionInfo>& remote = *_remoteBundleVersionInfo;
    auto entry = remote ? remote->Find(bundleName) : nullptr;
    // -1 stands for the usual time, both for a bundle that the server does not list and when there
    // is no list.
    return entry ? BundleVersionInfo::GetDownloadTimeoutLength(*entry) : -1;
}

void AssetCatalog::SetCacheExpiration() {
    BundleCache::SetExpiry(CacheExpirationInSeconds);
    Log::Info(Format("ASSETBUNDLES: Setting cache expiration delay to {0}", CacheExpirationInSeconds));
}
