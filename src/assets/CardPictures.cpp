#include "assets/CardPictures.h"

#include <algorithm>

CardPictures::~CardPictures() {
    Ref<CardAssetManager> assets = CardAssetManager::Instance();
    if (!assets)
        return;
    for (auto& image : _images)
        assets->CardImageManager->UnloadAsset(image);
    for (auto& material : _premiumMaterials)
        assets->CardPremiumMaterialManager->UnloadAsset(material);
}

void CardPictures::Load(const Card& card, bool isPremium) {
    Ref<CardAssetManager> assets = CardAssetManager::Instance();
    _images.push_back(assets->CardImageManager->LoadCardAssets(card));
    if (isPremium)
        _premiumMaterials.push_back(assets->CardPremiumMaterialManager->LoadCardAssets(card));
}

bool CardPictures::AreLoaded() const {
    Ref<CardAssetManager> assets = CardAssetManager::Instance();
    auto isLoaded = [](const auto& manager) {
        return [&manager](const auto& receipt) { return manager->IsFinishedLoading(receipt); };
    };
    return !assets || (std::ranges::all_of(_images, isLoaded(assets->CardImageManager)) &&
                       std::ranges::all_of(_premiumMaterials, isLoaded(assets->CardPremiumMaterialManager)));
}
