#pragma once

#include "assets/CatalogAssetManager.h"
#include "engine/draw/Material.h"

struct Card;

struct MaterialAsset : Record {
    explicit MaterialAsset(std::string path) : filepath(std::move(path)) {}

    AssetCatalog::LoadOperation PremiumMaterial;
    // Of the card's picture.
    std::string filepath;
    static constexpr AssetPart<MaterialAsset> Parts[] = {{&MaterialAsset::PremiumMaterial}};
};

// What the faces of premium cards are made of. Many have no material of their own.
class CardPremiumMaterialAssetManager final : public CatalogAssetManager<MaterialAsset> {
    DESCRIBED(CardPremiumMaterialAssetManager, Component)

public:
    // An empty receipt for a card without a picture.
    Receipt LoadCardAssets(const Card& card);
    // None until it is loaded.
    Asset<Material> GetCardPremiumMaterial(const Receipt& receipt) const;

    // "Cards/Art/Hero" has "cards/art/Premium/Hero_premium".
    static std::string GenerateMaterialPath(std::string_view assetIdentifier);

private:
    void StartLoadingAsset(MaterialAsset& asset) override;
};
