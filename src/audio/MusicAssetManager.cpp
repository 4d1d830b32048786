/*
 * Starts the load of a playlist's object from its path.
 */
#include "audio/MusicAssetManager.h"

DESCRIBE(MusicAssetManager) {}

void MusicAssetManager::StartLoadingAsset(MusicAsset& asset) {
    asset.LoadOp = AssetCatalog::Instance()->LoadAssetFromPathAsync<ObjectTemplate>(asset.Filepath);
}
