#pragma once

#include "assets/CatalogAssetManager.h"

struct FxSfxAsset : Record {
    explicit FxSfxAsset(std::string path) : Filepath(std::move(path)) {}

    AssetCatalog::LoadOperation Sfx;
    Ref<SceneObject> SfxObject;
    std::string Filepath;
    static constexpr AssetPart<FxSfxAsset> Parts[] = {{&FxSfxAsset::Sfx, &FxSfxAsset::SfxObject}};
};

// Brings in the sounds of effects.
class FxSfxAssetManager final : public CatalogAssetManager<FxSfxAsset> {
    DESCRIBED(FxSfxAssetManager, Component)

public:
    // By the name of the sound, or by the whole path of its loader.
    Receipt LoadFxSfx(const std::string& eventName, uint32_t contentPackIndex, LoadCallback callback = nullptr);

private:
    void StartLoadingAsset(FxSfxAsset& asset) override;
};
