#pragma once

#include "assets/AssetManager.h"
#include "engine/draw/Material.h"

struct CardBackMaterial : Record {
    AssetCatalog::LoadOperation Material;
    std::string filepath;
};

// The backs of cards. They stay over scene changes.
class CardBackAssetManager final : public AssetManager<CardBackMaterial, std::string, Asset<Material>> {
    DESCRIBED(CardBackAssetManager, Component)

public:
    using AssetManager::UnloadAsset;

    // `callback` gets none when there is no such material.
    Receipt LoadCardback(const std::string& assetIdentifier, LoadCallback callback);

private:
    Ptr<CardBackMaterial> ConstructAsset(const std::string& pathId) override;
    void StartLoadingAsset(CardBackMaterial& asset) override;
    bool IsLoadingFinished(const CardBackMaterial& asset) const override { return IsDone(asset.Material); }
    bool CameToNothing(const CardBackMaterial& asset) const override { return HasFailed(asset.Material); }
    void UnloadAsset(CardBackMaterial& asset) override { AssetBundleLoadAssetOperation::Unload(asset.Material); }
    Asset<Material> ConvertAssetToCallbackType(const Ptr<CardBackMaterial>& asset) const override;
    bool DumpAssetsOnActiveSceneChanged() const override { return false; }
};
