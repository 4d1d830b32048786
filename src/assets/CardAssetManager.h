#pragma once

#include "assets/CardBackAssetManager.h"
#include "assets/CardImageAssetManager.h"
#include "assets/CardPremiumMaterialAssetManager.h"
#include "engine/Singleton.h"

// Holds the caches for what cards look like.
class CardAssetManager final : public Singleton<CardAssetManager> {
    DESCRIBED(CardAssetManager, Component)

public:
    Ref<CardImageAssetManager> CardImageManager;
    Ref<CardPremiumMaterialAssetManager> CardPremiumMaterialManager;
    Ref<CardBackAssetManager> CardBackManager;

    // The folder with the premium material of that picture.
    static std::string GetPremiumCardDataPath(std::string_view cardImagePath);

private:
    void OnRegistration() override;
};
