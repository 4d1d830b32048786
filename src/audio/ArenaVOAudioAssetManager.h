#pragma once

#include "assets/AssetManager.h"
#include "config/modes/ArenaVOData.h"

struct ArenaVOAudioAsset : Record {
    AssetCatalog::LoadOperation Operation;
    Ref<SceneObject> AudioObject;
    std::string UniqueName;
    uint32_t ContentPackIndex = 0;
};

// Brings in what the arena announcer says, in the language of the player.
class ArenaVOAudioAssetManager final : public AssetManager<ArenaVOAudioAsset, Ptr<ArenaVOData>> {
    DESCRIBED(ArenaVOAudioAssetManager, Component)

public:
    using AssetManager::UnloadAsset;

    Receipt LoadAudio(const Ptr<ArenaVOData>& voData, LoadCallback callback = nullptr);

private:
    Ptr<ArenaVOAudioAsset> ConstructAsset(const Ptr<ArenaVOData>& voData) override;
    void StartLoadingAsset(ArenaVOAudioAsset& asset) override;
    bool IsLoadingFinished(const ArenaVOAudioAsset& asset) const override { return IsDone(asset.Operation); }
    bool CameToNothing(const ArenaVOAudioAsset& asset) const override { return HasFailed(asset.Operation); }
    void PostLoadAsset(ArenaVOAudioAsset& asset) override;
    void UnloadAsset(ArenaVOAudioAsset& asset) override;
    bool IsReadyToStartLoading() const override;
};
