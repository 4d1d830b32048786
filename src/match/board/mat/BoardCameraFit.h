#pragma once

#include "engine/Component.h"

// Widens a camera's view on screens that are narrower than the board, so that none of it is cut off, and lets
// the hand have the room that wider ones leave.
class BoardCameraFit : public Component {
    DESCRIBED(BoardCameraFit, Component)

public:
    // The shape of the board, all of which is always in view.
    static constexpr float BoardAspect = 16.f / 9;
    // How large, and where, things have to be for the camera that draws over the HUD to show them like the others do.
    static float OrthoScale();
    static Vector3 OrthoPoint(const Vector3& boardPoint);

private:
    void Created() override;
    void EachFrame() override;
    void BringHandNearer(float widening);

    // 0 = the same.
    float _orthographicSizeOnPhone = 0;
    // Holds the player's hand, and grows sideways with the screen.
    Ref<::Transform> _wing;
    Vector3 _wingPosition;
    // The board keeps the layout that it was built with.
    bool _isPhone = false;

    Ref<Camera> _camera;
    float _fieldOfView = 0;
    float _orthographicSize = 0;
};
