#pragma once

#include "assets/AssetManager.h"

struct FxSfxAsset : Record {
    AssetCatalog::LoadOperation Sfx;
    Ref<SceneObject> SfxObject;
    std::string Filepath;
};

// Brings in the sounds of effects.
class FxSfxAssetManager final : public AssetManager<FxSfxAsset, std::string> {
    DESCRIBED(FxSfxAssetManager, Component)

public:
    using AssetManager::UnloadAsset;

    // By the name of the sound, or by the whole path of its loader.
    Receipt LoadFxSfx(const std::string& eventName, uint32_t contentPackIndex, LoadCallback callback = nullptr);

private:
    Ptr<FxSfxAsset> ConstructAsset(const std::string& path) override;
    void StartLoadingAsset(FxSfxAsset& asset) override;
    bool IsLoadingFinished(const FxSfxAsset& asset) const override { return IsDone(asset.Sfx); }
    bool CameToNothing(const FxSfxAsset& asset) const override { return HasFailed(asset.Sfx); }
    void PostLoadAsset(FxSfxAsset& asset) override;
    void UnloadAsset(FxSfxAsset& asset) override;
};
