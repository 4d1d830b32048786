#pragma once

#include "ui/input/DirectionState.h"

// What the player does with a gamepad, in the words of the game. The first question of a frame reads the device, so all
// of that frame get the same answers. Where gamepads are not allowed nothing is ever pressed.
class GamepadInputManager {
public:
    using ActionType = GamepadInput::ActionType;
    using ButtonType = GamepadInput::ButtonType;
    using Direction = GamepadInput::Direction;
    using DirectionEvent = GamepadInput::DirectionState::DirectionEvent;

    static GamepadInputManager& Instance();

    void Update();

    GamepadInput::HardwareType GetHardwareType() const { return _hardwareType; }
    static ButtonType GetButtonTypeMappedToAction(ActionType action);

    // Held, and pressed in this frame.
    bool GetAction(ActionType action);
    bool GetActionThisFrame(ActionType action);
    bool GetAnyAction();
    bool GetAnyActionThisFrame();

    // The sticks; below 0 when pushed up or left.
    Vector2 GetStick();
    Vector2 GetSecondaryStick();

    // Of the left stick or the cross, then of the right stick. A direction that is held comes again and again where
    // repeats are allowed.
    Direction GetDirection();
    Direction GetDirectionThisFrame(bool allowRepeatDelay = false);
    Direction GetDirectionOrRepeat() { return GetDirectionThisFrame(true); }
    DirectionEvent GetDirectionEvent_AllowDiagonals(bool allowRepeatDelay);
    Direction GetSecondaryDirection();
    Direction GetSecondaryDirectionThisFrame();

private:
    struct ActionState {
        std::array<bool, static_cast<size_t>(ActionType::ActionCount)> IsDown{};
        std::array<bool, static_cast<size_t>(ActionType::ActionCount)> PressedThisFrame{};

        void Update(const GamepadInput::HardwareState& hardware, const GamepadInput::ActionMapping& mapping);
    };
    const GamepadInput::DirectionState& Directions();

    GamepadInput::HardwareState _hardware;
    ActionState _actions;
    GamepadInput::DirectionState _directions;
    GamepadInput::HardwareType _hardwareType = GamepadInput::HardwareType::Xbox;
    int64_t _frameCount = 0;
};
