#pragma once

#include "engine/Asset.h"
#include "engine/Component.h"

class SoundClip;

// Plays one clip, also a looping one, and then switches its object off. In reserve.
class SoundFX : public Component {
    DESCRIBED(SoundFX, Component)

public:
    void Play(const Asset<SoundClip>& clip, bool loop);
    void DisableSoundFX();

private:
    void Created() override;
    Routine DisableAfter(float seconds);

    Ref<SoundSource> audioSource;
    RoutineHandle _disabling;
};
