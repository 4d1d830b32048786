/*
 * Loads card pictures by the path in card.Image and finds the sprite for a receipt.
 */
#include "assets/CardImageAssetManager.h"

#include "assets/LoadingUtilities.h"
#include "config/cards/Card.h"

DESCRIBE(CardImageAssetManager) {}

CardImageAssetManager::Receipt CardImageAssetManager::LoadCardAssets(const Card& card) {
    return LoadAsset(card.Image, card.Image);
}

Asset<Sprite> CardImageAssetManager::GetCardSprite(const Receipt& receipt) const {
    Ptr<ImageAsset> asset = FindLoadedAsset(receipt);
    // A load that never began counts as finished, so even a loaded record may have no CardImage.
    return asset && asset->CardImage ? asset->CardImage->GetAsset<Sprite>() : nullptr;
}

void CardImageAssetManager::StartLoadingAsset(ImageAsset& asset) {
    asset.CardImage = LoadingUtilities::LoadCardImageAsync<Sprite>(asset.filepath);
}
