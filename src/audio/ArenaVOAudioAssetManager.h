/*
 * Describes one announcer recording as a loadable asset: LoadAudio asks for it by its data, and
 * the asset built from that data carries the name and content pack that StartLoadingAsset reads.
 */
#pragma once

#include "assets/CatalogAssetManager.h"
#include "audio/SpokenLines.h"
#include "config/modes/ArenaVOData.h"

struct ArenaVOAudioAsset : Record {
    explicit ArenaVOAudioAsset(const Ptr<ArenaVOData>& voData)
        : UniqueName(voData->ResourceId.UniqueName), ContentPackIndex(voData->ContentPackIndex) {}

    AssetCatalog::LoadOperation Operation;
    Ref<SceneObject> AudioObject;
    std::string UniqueName;
    uint32_t ContentPackIndex;
    static constexpr AssetPart<ArenaVOAudioAsset> Parts[] = {
        {&ArenaVOAudioAsset::Operation, &ArenaVOAudioAsset::AudioObject}};
};

// Brings in what the arena announcer says, in the language of the player.
class ArenaVOAudioAssetManager final : public CatalogAssetManager<ArenaVOAudioAsset, Ptr<ArenaVOData>> {
    DESCRIBED(ArenaVOAudioAssetManager, Component)

public:
    Receipt LoadAudio(const Ptr<ArenaVOData>& voData, LoadCallback callback = nullptr);

private:
    void StartLoadingAsset(ArenaVOAudioAsset& asset) override;
    // Holds loads back while SpokenLines is itself loading, since StartLoadingAsset gets its
    // operation from there.
    bool IsReadyToStartLoading() const override { return !SpokenLines::IsLoading(); }
};
