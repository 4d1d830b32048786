#include "audio/MusicAssetManager.h"

#include "audio/SoundLoader.h"
#include "audio/SpokenLines.h"

DESCRIBE(MusicAssetManager) {}

Ptr<MusicAsset> MusicAssetManager::ConstructAsset(const std::string& path) {
    auto asset = Make<MusicAsset>();
    asset->Filepath = path;
    return asset;
}

void MusicAssetManager::StartLoadingAsset(MusicAsset& asset) {
    asset.LoadOp = SoundLoader::Load(asset.Filepath);
}

void MusicAssetManager::PostLoadAsset(MusicAsset& asset) {
    asset.GenericObject = SoundLoader::Create(asset.LoadOp, Object());
}

void MusicAssetManager::UnloadAsset(MusicAsset& asset) {
    SceneObject::Destroy(asset.GenericObject);
    AssetBundleLoadAssetOperation::Unload(asset.LoadOp);
}

bool MusicAssetManager::IsReadyToStartLoading() const {
    return !SpokenLines::IsLoading();
}
