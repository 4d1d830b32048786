#include "audio/FxSfxAssetManager.h"

#include "assets/LoadingUtilities.h"
#include "audio/SoundLoader.h"

DESCRIBE(FxSfxAssetManager) {}

auto FxSfxAssetManager::LoadFxSfx(const std::string& eventName, uint32_t contentPackIndex, LoadCallback callback)
    -> Receipt {
    std::string path = eventName.find("Audio/FxSfx/Prefabs/") != std::string::npos
                           ? eventName
                           : LoadingUtilities::GetFxSfxAudioCreatorPath(eventName, contentPackIndex);
    return LoadAsset(path, path, std::move(callback));
}

Ptr<FxSfxAsset> FxSfxAssetManager::ConstructAsset(const std::string& path) {
    auto asset = Make<FxSfxAsset>();
    asset->Filepath = path;
    return asset;
}

void FxSfxAssetManager::StartLoadingAsset(FxSfxAsset& asset) {
    asset.Sfx = SoundLoader::Load(asset.Filepath);
}

void FxSfxAssetManager::PostLoadAsset(FxSfxAsset& asset) {
    asset.SfxObject = SoundLoader::Create(asset.Sfx, Object());
}

void FxSfxAssetManager::UnloadAsset(FxSfxAsset& asset) {
    SceneObject::Destroy(asset.SfxObject);
    AssetBundleLoadAssetOperation::Unload(asset.Sfx);
}
