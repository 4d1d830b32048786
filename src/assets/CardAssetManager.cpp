/*
 * Sets up the caches for card looks on one object that outlives scene changes.
 */
#include "assets/CardAssetManager.h"

#include <filesystem>

#include "base/Text.h"

DESCRIBE(CardAssetManager) {}

void CardAssetManager::OnRegistration() {
    Object().KeepOverSceneChanges();
    CardImageManager = Object().AddComponent<CardImageAssetManager>();
    CardPremiumMaterialManager = Object().AddComponent<CardPremiumMaterialAssetManager>();
    CardBackManager = Object().AddComponent<CardBackAssetManager>();
}

std::string CardAssetManager::GetPremiumCardDataPath(std::string_view cardImagePath) {
    // Backslashes go first, since parent_path() does not split at them everywhere.
    // "Cards\Art\Hero" gives "cards/art/Premium/".
    std::filesystem::path path = Text::Replace(std::string(cardImagePath), "\\", "/");
    return Text::ToLower(path.parent_path().native()) + "/Premium/";
}
