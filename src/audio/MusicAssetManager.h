#pragma once

#include "assets/AssetManager.h"

struct MusicAsset : Record {
    std::string Filepath;
    AssetCatalog::LoadOperation LoadOp;
    Ref<SceneObject> GenericObject;
};

// Brings in playlists.
class MusicAssetManager final : public AssetManager<MusicAsset, std::string> {
    DESCRIBED(MusicAssetManager, Component)

public:
    using AssetManager::UnloadAsset;

    Receipt LoadAudio(const std::string& path, LoadCallback callback = nullptr) {
        return LoadAsset(path, path, std::move(callback));
    }

private:
    Ptr<MusicAsset> ConstructAsset(const std::string& path) override;
    void StartLoadingAsset(MusicAsset& asset) override;
    bool IsLoadingFinished(const MusicAsset& asset) const override { return IsDone(asset.LoadOp); }
    bool CameToNothing(const MusicAsset& asset) const override { return HasFailed(asset.LoadOp); }
    void PostLoadAsset(MusicAsset& asset) override;
    void UnloadAsset(MusicAsset& asset) override;
    bool IsReadyToStartLoading() const override;
};
