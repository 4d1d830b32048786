#pragma once

#include "assets/CatalogAssetManager.h"
#include "engine/draw/Material.h"

struct CardBackMaterial : Record {
    explicit CardBackMaterial(std::string path) : filepath(std::move(path)) {}

    AssetCatalog::LoadOperation Material;
    std::string filepath;
    static constexpr AssetPart<CardBackMaterial> Parts[] = {{&CardBackMaterial::Material}};
};

// The backs of cards. They stay over scene changes.
class CardBackAssetManager final : public CatalogAssetManager<CardBackMaterial, std::string, Asset<Material>> {
    DESCRIBED(CardBackAssetManager, Component)

public:
    // `callback` gets none when there is no such material.
    Receipt LoadCardback(const std::string& assetIdentifier, LoadCallback callback);

private:
    void StartLoadingAsset(CardBackMaterial& asset) override;
    Asset<Material> ConvertAssetToCallbackType(const Ptr<CardBackMaterial>& asset) const override;
    bool DumpAssetsOnActiveSceneChanged() const override { return false; }
};
