#pragma once

#include "engine/Component.h"

// While it is active, the camera shows the whole width of a table also on narrower screens.
class WholeTable : public Component {
    DESCRIBED(WholeTable, Component)

private:
    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;

    // What a narrower screen sees besides lies below the table, not on both sides.
    bool _hangsFromTop = false;
    // Takes most of the height that a narrower screen sees besides, and moves into the width of a wider one.
    Ref<SceneObject> _growing;

    Ref<Camera> _camera;
    float _fieldOfView = 0;
    Vector3 _place;
};
