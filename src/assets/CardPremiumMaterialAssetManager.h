#pragma once

#include "assets/AssetManager.h"
#include "engine/draw/Material.h"

struct Card;

struct MaterialAsset : Record {
    AssetCatalog::LoadOperation PremiumMaterial;
    // Of the card's picture.
    std::string filepath;
};

// What the faces of premium cards are made of. Many have no material of their own.
class CardPremiumMaterialAssetManager final : public AssetManager<MaterialAsset, std::string> {
    DESCRIBED(CardPremiumMaterialAssetManager, Component)

public:
    using AssetManager::UnloadAsset;

    // An empty receipt for a card without a picture.
    Receipt LoadCardAssets(const Card& card);
    // None until it is loaded.
    Asset<Material> GetCardPremiumMaterial(const Receipt& receipt) const;

    // "Cards/Art/Hero" has "cards/art/Premium/Hero_premium".
    static std::string GenerateMaterialPath(std::string_view assetIdentifier);

private:
    Ptr<MaterialAsset> ConstructAsset(const std::string& pathId) override;
    void StartLoadingAsset(MaterialAsset& asset) override;
    bool IsLoadingFinished(const MaterialAsset& asset) const override { return IsDone(asset.PremiumMaterial); }
    bool CameToNothing(const MaterialAsset& asset) const override { return HasFailed(asset.PremiumMaterial); }
    void UnloadAsset(MaterialAsset& asset) override { AssetBundleLoadAssetOperation::Unload(asset.PremiumMaterial); }
};
