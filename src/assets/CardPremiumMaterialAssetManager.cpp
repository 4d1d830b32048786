/*
 * Loads premium materials by a path derived from the card's picture, so a card names only the
 * picture.
 */
#include "assets/CardPremiumMaterialAssetManager.h"

#include "assets/CardAssetManager.h"
#include "config/cards/Card.h"

DESCRIBE(CardPremiumMaterialAssetManager) {}

CardPremiumMaterialAssetManager::Receipt CardPremiumMaterialAssetManager::LoadCardAssets(const Card& card) {
    return LoadAsset(card.Image, card.Image);
}

Asset<Material> CardPremiumMaterialAssetManager::GetCardPremiumMaterial(const Receipt& receipt) const {
    Ptr<MaterialAsset> asset = FindLoadedAsset(receipt);
    return asset && asset->PremiumMaterial ? asset->PremiumMaterial->GetAsset<Material>() : nullptr;
}

std::string CardPremiumMaterialAssetManager::GenerateMaterialPath(std::string_view assetIdentifier) {
    // In "Cards/Art/Hero" the last slash is at 9, so the name starts at 10. Without a slash, npos
    // + 1 wraps to 0 and the whole text is the name.
    std::string_view name = assetIdentifier.substr(assetIdentifier.find_last_of("/\\") + 1);
    return CardAssetManager::GetPremiumCardDataPath(assetIdentifier) + std::string(name) + "_premium";
}

void CardPremiumMaterialAssetManager::StartLoadingAsset(MaterialAsset& asset) {
    // Without a picture nothing is requested; the empty load counts as finished.
    if (!asset.filepath.empty())
        asset.PremiumMaterial =
            AssetCatalog::Instance()->LoadAssetFromPathAsync<Material>(GenerateMaterialPath(asset.filepath));
}
