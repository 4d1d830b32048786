#pragma once

#include "engine/Component.h"

// Widens a camera's view on screens that are narrower than the board, so that none of it is cut off, and lets
// the hand have the room that wider ones leave.
class BoardCameraFit : public Component {
    DESCRIBED(BoardCameraFit, Component)

public:
    // The least that it shows.
    static constexpr float BoardAspect = 16.f / 9;
    // From a place that the board's camera shows to where the one that draws over the HUD shows the same.
    static constexpr float OrthoScale = 0.77f;

private:
    void Created() override;
    void EachFrame() override;
    void BringHandNearer(float widening);

    // Holds the player's hand, and grows sideways with the screen.
    Ref<::Transform> _wing;
    Vector3 _wingPosition;
    // The board keeps the layout that it was built with.
    bool _isPhone = false;

    Ref<Camera> _camera;
    float _fieldOfView = 0;
    float _orthographicSize = 0;
};
