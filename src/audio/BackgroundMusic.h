#pragma once

#include "engine/Component.h"

// Plays the sound source beside it, once in the life of the client.
class BackgroundMusic : public Component {
    DESCRIBED(BackgroundMusic, Component)

private:
    void Created() override;
};
