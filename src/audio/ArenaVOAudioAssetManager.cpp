#include "audio/ArenaVOAudioAssetManager.h"

#include "audio/SoundLoader.h"
#include "audio/SpokenLines.h"

DESCRIBE(ArenaVOAudioAssetManager) {}

auto ArenaVOAudioAssetManager::LoadAudio(const Ptr<ArenaVOData>& voData, LoadCallback callback) -> Receipt {
    return LoadAsset(voData->ResourceId.UniqueName, voData, std::move(callback));
}

Ptr<ArenaVOAudioAsset> ArenaVOAudioAssetManager::ConstructAsset(const Ptr<ArenaVOData>& voData) {
    auto asset = Make<ArenaVOAudioAsset>();
    asset->UniqueName = voData->ResourceId.UniqueName;
    asset->ContentPackIndex = voData->ContentPackIndex;
    return asset;
}

void ArenaVOAudioAssetManager::StartLoadingAsset(ArenaVOAudioAsset& asset) {
    asset.Operation = SpokenLines::GetArenaVOAudio(asset.UniqueName, asset.ContentPackIndex);
}

void ArenaVOAudioAssetManager::PostLoadAsset(ArenaVOAudioAsset& asset) {
    asset.AudioObject = SoundLoader::Create(asset.Operation, Object());
}

void ArenaVOAudioAssetManager::UnloadAsset(ArenaVOAudioAsset& asset) {
    SceneObject::Destroy(asset.AudioObject);
    AssetBundleLoadAssetOperation::Unload(asset.Operation);
}

bool ArenaVOAudioAssetManager::IsReadyToStartLoading() const {
    return !SpokenLines::IsLoading();
}
