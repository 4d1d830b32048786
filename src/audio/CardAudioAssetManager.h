#pragma once

#include "assets/AssetManager.h"
#include "config/cards/Card.h"

struct CardAudioAsset : Record {
    AssetCatalog::LoadOperation Generic;
    AssetCatalog::LoadOperation Sfx;
    Ref<SceneObject> GenericObject;
    Ref<SceneObject> SfxObject;
    std::string UniqueName;
    uint32_t ContentPackIndex = 0;
};

// Brings in what a card says, in the language of the player, and its other sounds.
class CardAudioAssetManager final : public AssetManager<CardAudioAsset, Ptr<Card>> {
    DESCRIBED(CardAudioAssetManager, Component)

public:
    using AssetManager::UnloadAsset;

    Receipt LoadAudio(const Ptr<Card>& card, LoadCallback callback = nullptr);

private:
    Ptr<CardAudioAsset> ConstructAsset(const Ptr<Card>& card) override;
    void StartLoadingAsset(CardAudioAsset& asset) override;
    bool IsLoadingFinished(const CardAudioAsset& asset) const override {
        return IsDone(asset.Generic) && IsDone(asset.Sfx);
    }
    bool CameToNothing(const CardAudioAsset& asset) const override {
        return HasFailed(asset.Generic) || HasFailed(asset.Sfx);
    }
    void PostLoadAsset(CardAudioAsset& asset) override;
    void UnloadAsset(CardAudioAsset& asset) override;
    bool IsReadyToStartLoading() const override;
};
