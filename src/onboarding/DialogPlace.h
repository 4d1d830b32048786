#pragma once

#include "engine/SceneObject.h"

// On content of a dialog: where the dialog stands meanwhile, from the middle of the screen, and how much larger its
// title and buttons are. It keeps inside.
class DialogPlace : public Component {
    DESCRIBED(DialogPlace, Component)

    void LateFrame() override;
    void Disabled() override;

    Vector2 _offset;
    float _partScale = 1;
};
