#pragma once

#include "engine/Singleton.h"

class ArenaVOAudioAssetManager;
class CardAudioAssetManager;
class FxSfxAssetManager;
class MusicAssetManager;

// Holds the sounds that are loaded when somebody needs them.
class AudioAssetManager final : public Singleton<AudioAssetManager> {
    DESCRIBED(AudioAssetManager, Component)

public:
    // Made when it is first asked for.
    static Ref<AudioAssetManager> Instance();

    Ref<CardAudioAssetManager> CardAudioManager;
    Ref<FxSfxAssetManager> FxSfxManager;
    Ref<ArenaVOAudioAssetManager> ArenaVOManager;
    Ref<MusicAssetManager> MusicManager;

private:
    void OnRegistration() override;
};
