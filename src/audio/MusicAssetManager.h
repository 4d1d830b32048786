#pragma once

#include "assets/CatalogAssetManager.h"
#include "audio/SpokenLines.h"

struct MusicAsset : Record {
    explicit MusicAsset(std::string path) : Filepath(std::move(path)) {}

    std::string Filepath;
    AssetCatalog::LoadOperation LoadOp;
    Ref<SceneObject> GenericObject;
    static constexpr AssetPart<MusicAsset> Parts[] = {{&MusicAsset::LoadOp, &MusicAsset::GenericObject}};
};

// Loads playlists. While the object that a playlist came with is there, music can be chosen from it by name.
class MusicAssetManager final : public CatalogAssetManager<MusicAsset> {
    DESCRIBED(MusicAssetManager, Component)

public:
    Receipt LoadAudio(const std::string& path, LoadCallback callback = nullptr) {
        return LoadAsset(path, path, std::move(callback));
    }

private:
    void StartLoadingAsset(MusicAsset& asset) override;
    bool IsReadyToStartLoading() const override { return !SpokenLines::IsLoading(); }
};
