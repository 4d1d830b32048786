#pragma once

#include "assets/CatalogAssetManager.h"
#include "engine/draw/Sprite.h"

struct Card;

struct ImageAsset : Record {
    explicit ImageAsset(std::string path) : filepath(std::move(path)) {}

    AssetCatalog::LoadOperation CardImage;
    std::string filepath;
    static constexpr AssetPart<ImageAsset> Parts[] = {{&ImageAsset::CardImage}};
};

// The pictures of cards.
class CardImageAssetManager final : public CatalogAssetManager<ImageAsset> {
    DESCRIBED(CardImageAssetManager, Component)

public:
    // An empty receipt for a card without a picture.
    Receipt LoadCardAssets(const Card& card);
    // None until it is loaded.
    Asset<Sprite> GetCardSprite(const Receipt& receipt) const;

private:
    void StartLoadingAsset(ImageAsset& asset) override;
};
