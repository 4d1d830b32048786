#pragma once

#include "engine/Component.h"

class Camera;

// Widens a camera's view on screens that are narrower than the board, so that none of it is cut off.
class BoardCameraFit : public Component {
    DESCRIBED(BoardCameraFit, Component)

private:
    void Created() override;
    void EachFrame() override;

    // Width by height of what must be seen.
    float _boardAspect = 16.f / 9;

    Ref<Camera> _camera;
    float _fieldOfView = 0;
    float _orthographicSize = 0;
};
