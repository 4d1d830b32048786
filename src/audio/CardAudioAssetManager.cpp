#include "audio/CardAudioAssetManager.h"

#include "assets/LoadingUtilities.h"
#include "audio/SoundLoader.h"
#include "audio/SpokenLines.h"

DESCRIBE(CardAudioAssetManager) {}

auto CardAudioAssetManager::LoadAudio(const Ptr<Card>& card, LoadCallback callback) -> Receipt {
    return LoadAsset(card->ResourceId.UniqueName, card, std::move(callback));
}

Ptr<CardAudioAsset> CardAudioAssetManager::ConstructAsset(const Ptr<Card>& card) {
    auto asset = Make<CardAudioAsset>();
    asset->UniqueName = card->ResourceId.UniqueName;
    asset->ContentPackIndex = card->ContentPackIndex;
    return asset;
}

void CardAudioAssetManager::StartLoadingAsset(CardAudioAsset& asset) {
    asset.Generic = SpokenLines::GetAudio(asset.UniqueName, asset.ContentPackIndex);
    asset.Sfx =
        SoundLoader::Load(LoadingUtilities::GetAudioCreatorPath("SFX", asset.UniqueName, asset.ContentPackIndex));
}

void CardAudioAssetManager::PostLoadAsset(CardAudioAsset& asset) {
    asset.GenericObject = SoundLoader::Create(asset.Generic, Object());
    asset.SfxObject = SoundLoader::Create(asset.Sfx, Object());
}

void CardAudioAssetManager::UnloadAsset(CardAudioAsset& asset) {
    SceneObject::Destroy(asset.SfxObject);
    SceneObject::Destroy(asset.GenericObject);
    AssetBundleLoadAssetOperation::Unload(asset.Generic);
    AssetBundleLoadAssetOperation::Unload(asset.Sfx);
}

bool CardAudioAssetManager::IsReadyToStartLoading() const {
    return !SpokenLines::IsLoading();
}
