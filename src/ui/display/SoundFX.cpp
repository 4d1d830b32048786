#include "ui/display/SoundFX.h"

#include "engine/SceneObject.h"
#include "engine/sound/SoundSource.h"

DESCRIBE(SoundFX) {
    OPERATION(DisableSoundFX);
}

void SoundFX::Created() {
    audioSource = GetComponent<SoundSource>();
}

void SoundFX::Play(const Asset<SoundClip>& clip, bool loop) {
    if (!clip)
        return;
    audioSource->SetClip(clip);
    audioSource->SetLoops(loop);
    audioSource->Play();
    // An earlier clip would switch the object off at its own end, in the middle of this one.
    _disabling.Stop();
    _disabling = StartRoutine(DisableAfter(clip->Length() + 0.1f));
}

Routine SoundFX::DisableAfter(float seconds) {
    co_await WaitSeconds(seconds);
    DisableSoundFX();
}

void SoundFX::DisableSoundFX() {
    Object().SetActive(false);
}
