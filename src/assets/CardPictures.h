#pragma once

#include "assets/CardAssetManager.h"

// Holds the pictures of cards that are about to be shown, so that these show them at once.
class CardPictures {
public:
    CardPictures() = default;
    CardPictures(const CardPictures&) = delete;
    CardPictures& operator=(const CardPictures&) = delete;
    ~CardPictures();

    void Load(const Card& card, bool isPremium);

private:
    std::vector<CardImageAssetManager::Receipt> _images;
    std::vector<CardPremiumMaterialAssetManager::Receipt> _premiumMaterials;
};
