/*
 * Loads card backs by their path and hands callers the material itself instead of the record
 * around it.
 */
#include "assets/CardBackAssetManager.h"

DESCRIBE(CardBackAssetManager) {}

CardBackAssetManager::Receipt CardBackAssetManager::LoadCardback(const std::string& assetIdentifier,
                                                                 LoadCallback callback) {
    return LoadAsset(assetIdentifier, assetIdentifier, std::move(callback));
}

void CardBackAssetManager::StartLoadingAsset(CardBackMaterial& asset) {
    asset.Material = AssetCatalog::Instance()->LoadAssetFromPathAsync(asset.filepath, Material::StaticClass(), "mat");
}

Asset<Material> CardBackAssetManager::ConvertAssetToCallbackType(const Ptr<CardBackMaterial>& asset) const {
    // The load is empty if it could not begin, and the callback then gets none.
    return asset->Material ? asset->Material->GetAsset<::Material>() : nullptr;
}
