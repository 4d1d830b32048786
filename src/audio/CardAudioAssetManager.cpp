/*
 * Starts two loads for each card, its spoken line and its SFX, both found by the card's unique
 * name and content pack.
 */
#include "audio/CardAudioAssetManager.h"

#include "assets/LoadingUtilities.h"

DESCRIBE(CardAudioAssetManager) {}

// The card must not be null: its name is read at once.
auto CardAudioAssetManager::LoadAudio(const Ptr<Card>& card, LoadCallback callback) -> Receipt {
    return LoadAsset(card->ResourceId.UniqueName, card, std::move(callback));
}

void CardAudioAssetManager::StartLoadingAsset(CardAudioAsset& asset) {
    asset.Generic = SpokenLines::GetAudio(asset.UniqueName, asset.ContentPackIndex);
    asset.Sfx = AssetCatalog::Instance()->LoadAssetFromPathAsync<ObjectTemplate>(
        LoadingUtilities::GetAudioCreatorPath("SFX", asset.UniqueName, asset.ContentPackIndex));
}
