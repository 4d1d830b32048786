#pragma once

#include <vector>

#include "engine/Component.h"

// While it is active, the camera shows the whole width of a table also on narrower screens.
class WholeTable : public Component {
    DESCRIBED(WholeTable, Component)

private:
    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;

    // A narrower screen sees more of the height. With this, all of it lies below the table.
    bool _hangsFromTop = false;
    // Grows into some of that height, and moves sideways with the width of the screen.
    Ref<SceneObject> _growing;
    // With a table that hangs from the top: fills the height, and stands at the lower edge of the picture.
    Ref<SceneObject> _scenery;
    std::vector<Ref<SceneObject>> _standing;

    Ref<Camera> _camera;
    // The camera's own, which it gets back.
    float _fieldOfView = 0;
    Vector3 _position;
};
