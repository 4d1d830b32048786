/*
 * Gathers receipts as cards are loaded and gives them back on destruction.
 */
#include "assets/CardPictures.h"

CardPictures::~CardPictures() {
    auto release = [](auto& manager, auto& receipts) {
        for (auto& receipt : receipts) {
            if (!manager.IsOutdated(receipt))
                manager.UnloadAsset(receipt);
        }
    };
    // The managers may already be gone here, and then nothing is released. Load() makes no such
    // test and needs them to exist.
    if (Ref<CardAssetManager> assets = CardAssetManager::Instance()) {
        release(*assets->CardImageManager, _images);
        release(*assets->CardPremiumMaterialManager, _premiumMaterials);
    }
}

void CardPictures::Load(const Card& card, bool isPremium) {
    Ref<CardAssetManager> assets = CardAssetManager::Instance();
    _images.push_back(assets->CardImageManager->LoadCardAssets(card));
    if (isPremium)
        _premiumMaterials.push_back(assets->CardPremiumMaterialManager->LoadCardAssets(card));
}
