/*
 * Requests announcer audio under the unique name of its data, and starts the load through
 * SpokenLines with that name and the content pack.
 */
#include "audio/ArenaVOAudioAssetManager.h"

DESCRIBE(ArenaVOAudioAssetManager) {}

auto ArenaVOAudioAssetManager::LoadAudio(const Ptr<ArenaVOData>& voData, LoadCallback callback) -> Receipt {
    return LoadAsset(voData->ResourceId.UniqueName, voData, std::move(callback));
}

void ArenaVOAudioAssetManager::StartLoadingAsset(ArenaVOAudioAsset& asset) {
    asset.Operation = SpokenLines::GetArenaVOAudio(asset.UniqueName, asset.ContentPackIndex);
}
