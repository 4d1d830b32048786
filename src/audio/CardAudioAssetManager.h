/*
 * Keeps the spoken line and the other sounds of a card together as one asset under one receipt,
 * with a load and an object for each.
 */
#pragma once

#include "assets/CatalogAssetManager.h"
#include "audio/SpokenLines.h"
#include "config/cards/Card.h"

struct CardAudioAsset : Record {
    // Name and pack are copied, so a load that starts later doesn't need the card.
    explicit CardAudioAsset(const Ptr<Card>& card)
        : UniqueName(card->ResourceId.UniqueName), ContentPackIndex(card->ContentPackIndex) {}

    AssetCatalog::LoadOperation Generic;
    AssetCatalog::LoadOperation Sfx;
    Ref<SceneObject> GenericObject;
    Ref<SceneObject> SfxObject;
    std::string UniqueName;
    uint32_t ContentPackIndex;
    static constexpr AssetPart<CardAudioAsset> Parts[] = {{&CardAudioAsset::Generic, &CardAudioAsset::GenericObject},
                                                          {&CardAudioAsset::Sfx, &CardAudioAsset::SfxObject}};
};

// Brings in what a card says, in the language of the player, and its other sounds.
class CardAudioAssetManager final : public CatalogAssetManager<CardAudioAsset, Ptr<Card>> {
    DESCRIBED(CardAudioAssetManager, Component)

public:
    Receipt LoadAudio(const Ptr<Card>& card, LoadCallback callback = nullptr);

private:
    void StartLoadingAsset(CardAudioAsset& asset) override;
    // Loads wait while the language changes, because the spoken line is chosen only when its load
    // starts.
    bool IsReadyToStartLoading() const override { return !SpokenLines::IsLoading(); }
};
