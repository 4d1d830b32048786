#pragma once

#include "engine/Component.h"
#include "engine/sound/VolumeFade.h"

// Plays the sound source beside it, once in the life of the client, until the music of the game takes over.
class BackgroundMusic : public Component {
    DESCRIBED(BackgroundMusic, Component)

private:
    void Created() override;
    void EachFrame() override;

    VolumeFade _volume;
};
