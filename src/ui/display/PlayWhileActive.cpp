/*
 * Ties a named sound to the time its object is enabled.
 */
#include "ui/display/PlayWhileActive.h"

#include "audio/AudioPlaybackManager.h"
#include "engine/sound/SoundGroup.h"

DESCRIBE(PlayWhileActive, _fxSfxName, _contentPackIndex);

void PlayWhileActive::Enabled() {
    if (_fxSfxName.empty())
        return;
    auto group = SoundGroup::Find(_fxSfxName);
    // A group that plays already is left alone, so a second object does not start the sound again.
    if (!group || !group->IsPlaying())
        AudioPlaybackManager::PlayFxSfxAudio(_fxSfxName, _contentPackIndex);
}

void PlayWhileActive::Disabled() {
    if (!_fxSfxName.empty())
        AudioPlaybackManager::StopEvent(_fxSfxName);
}
