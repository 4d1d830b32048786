/*
 * Creates one holder object on first use and puts the four sound managers on it, so that they
 * share its life and outlast a scene change.
 */
#include "audio/AudioAssetManager.h"

#include "audio/ArenaVOAudioAssetManager.h"
#include "audio/CardAudioAssetManager.h"
#include "audio/FxSfxAssetManager.h"
#include "audio/MusicAssetManager.h"

DESCRIBE(AudioAssetManager) {}

Ref<AudioAssetManager> AudioAssetManager::Instance() {
    if (!Singleton::Instance()) {
        auto holder = SceneObject::Make("AudioAssetManager");
        holder->KeepOverSceneChanges();
        holder->AddComponent<AudioAssetManager>();
    }
    // Asked afresh, because the component added above has only now become the instance.
    return Singleton::Instance();
}

void AudioAssetManager::OnRegistration() {
    CardAudioManager = Object().AddComponent<CardAudioAssetManager>();
    FxSfxManager = Object().AddComponent<FxSfxAssetManager>();
    ArenaVOManager = Object().AddComponent<ArenaVOAudioAssetManager>();
    MusicManager = Object().AddComponent<MusicAssetManager>();
}
