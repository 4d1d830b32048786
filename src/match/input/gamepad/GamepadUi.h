#pragma once

#include "engine/SceneObject.h"
#include "match/input/gamepad/GamepadRecords.h"

// Marks the band of the board in which a gamepad's cursor stands.
class GamepadUi : public Component {
    DESCRIBED(GamepadUi, Component)

public:
    void SetInputZone(GamepadBoardInput::InputZone zone);

private:
    // Templates may leave out any of them.
    Ref<SceneObject> MyHand;
    Ref<SceneObject> MySupport;
    Ref<SceneObject> MyBoard;
    Ref<SceneObject> OtherBoard;
    Ref<SceneObject> OtherSupport;
};
