#pragma once

#include "engine/SceneObject.h"

// Does what the sliders beside it say: the bell is as loud as everything, and the sticks follow the music.
class SoundPicture : public Component {
    DESCRIBED(SoundPicture, Component)

private:
    void EachFrame() override;

    Ref<Image> _soundWaves;
    Ref<::Transform> _leftStick;
    Ref<::Transform> _rightStick;
};
