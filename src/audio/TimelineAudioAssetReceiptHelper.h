#pragma once

#include <string>
#include <vector>

#include "audio/FxSfxAssetManager.h"

// The sounds that some timelines need, until `Unload` or the next scene.
class TimelineAudioAssetReceiptHelper : public Record {
public:
    // By the name of the sound, or by the whole path of its loader.
    void Load(const std::string& path);
    bool AreLoadsComplete() const;
    // All can be played; those that could not be loaded stay silent.
    bool AreSoundsReady() const { return AreLoadsComplete(); }
    void Unload();

private:
    std::vector<FxSfxAssetManager::Receipt> _assetLoadData;
};
