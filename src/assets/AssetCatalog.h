#pragma once

#include <cstdint>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "assets/AssetBundleManager.h"
#include "assets/BundleManifest.h"
#include "assets/BundleVersionInfo.h"
#include "base/ClassWide.h"
#include "engine/Singleton.h"

// Finds assets by their content path, whichever bundle they are in:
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
    static std::vector<LoadOperation> LoadManifests(bool isLogged);
    void Add(const BundleManifest::AssetMapping& asset);

    // From the key of a path to that of its bundle, and from there to the bundle's name.
    std::unordered_map<int32_t, int32_t> _assetFileMap;
    std::unordered_map<int32_t, std::string> _bundleCatalog;

    std::mutex _unloadAccess;
    std::vector<std::string> _bundlesToUnload;
};
