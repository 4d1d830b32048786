#pragma once

#include "assets/AssetManager.h"
#include "engine/draw/Sprite.h"

struct Card;

struct ImageAsset : Record {
    AssetCatalog::LoadOperation CardImage;
    std::string filepath;
};

// The pictures of cards.
class CardImageAssetManager final : public AssetManager<ImageAsset, std::string> {
    DESCRIBED(CardImageAssetManager, Component)

public:
    using AssetManager::UnloadAsset;

    // An empty receipt for a card without a picture.
    Receipt LoadCardAssets(const Card& card);
    // None until it is loaded.
    Asset<Sprite> GetCardSprite(const Receipt& receipt) const;

private:
    Ptr<ImageAsset> ConstructAsset(const std::string& pathId) override;
    void StartLoadingAsset(ImageAsset& asset) override;
    bool IsLoadingFinished(const ImageAsset& asset) const override { return IsDone(asset.CardImage); }
    bool CameToNothing(const ImageAsset& asset) const override { return HasFailed(asset.CardImage); }
    void UnloadAsset(ImageAsset& asset) override { AssetBundleLoadAssetOperation::Unload(asset.CardImage); }
};
