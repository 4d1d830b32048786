/*
 * Turns the name of an effect sound into a path and loads the asset from there.
 */
#include "audio/FxSfxAssetManager.h"

#include "assets/LoadingUtilities.h"

DESCRIBE(FxSfxAssetManager) {}

auto FxSfxAssetManager::LoadFxSfx(const std::string& eventName, uint32_t contentPackIndex, LoadCallback callback)
    -> Receipt {
    std::string path = eventName.find("Audio/FxSfx/Prefabs/") != std::string::npos
                           ? eventName
                           : LoadingUtilities::GetFxSfxAudioCreatorPath(eventName, contentPackIndex);
    // The path is also the key, so a name and a whole path that lead to the same place share one
    // asset.
    return LoadAsset(path, path, std::move(callback));
}

void FxSfxAssetManager::StartLoadingAsset(FxSfxAsset& asset) {
    asset.Sfx = AssetCatalog::Instance()->LoadAssetFromPathAsync<ObjectTemplate>(asset.Filepath);
}
