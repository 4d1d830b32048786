#pragma once

#include "ui/input/GamepadMappings.h"

// Directions as menus need them: without trembling, and repeated while they are held.
namespace GamepadInput {

ENUM(Direction, int32_t, None, Left, Right, Up, Down, UpLeft, UpRight, DownLeft, DownRight);

struct HardwareState {
    struct StickState {
        // Below 0 when pushed up or left.
        ArrayOf<Vector2, StickType> Vector;
    };
    struct ButtonState {
        ArrayOf<bool, ButtonType> IsDown{};
        ArrayOf<bool, ButtonType> PressedThisFrame{};
    };
    StickState Sticks;
    ButtonState Buttons;

    void Update(const HardwareMapping& mapping);
};

// A direction counts when it was held for a moment, or when the stick was only flicked there and let go. What a stick
// touches on its way to another direction doesn't.
class DirectionFilter {
public:
    static constexpr float HoldTime_Seconds = 0.1f;

    struct State {
        Direction Held = Direction::None;
        // The direction that was pressed in this frame.
        Direction Pressed = Direction::None;
    };
    State Update(Direction direction);

private:
    struct Timer {
        // The direction has counted as pressed.
        bool Consumed = false;
        GamepadInput::Direction Direction = GamepadInput::Direction::None;
        double StartTime_UnscaledTime = 0;
    };
    Timer _previous;
    Timer _current;
};

struct RepeatState {
    static constexpr float InitialDelay_Seconds = 0.5f;
    static constexpr float RepeatDelay_Seconds = 0.15f;

    // Due in this frame; several after a long one.
    int RepeatCount = 0;
    double NextRepeatTime_UnscaledTime = 0;

    void Update(bool isDown, bool isDownThisFrame);
};

class DirectionState {
public:
    // The left stick or the cross, and the right stick; each with or without diagonals.
    NESTED_ENUM(Type, int32_t, Primary, Primary_FourWay, Secondary, Secondary_FourWay, Count);

    struct DirectionEvent {
        GamepadInput::Direction Direction = GamepadInput::Direction::None;
        int Count = 0;
    };

    void Update(const HardwareState& hardware);
    Direction GetDirection(Type type) const;
    DirectionEvent GetDirectionThisFrame(Type type, bool allowRepeat) const;

private:
    void WriteToDirectionState(Type type, Direction direction);

    ArrayOf<Direction, Type> _direction{};
    ArrayOf<Direction, Type> _directionThisFrame{};
    ArrayOf<RepeatState, Type> _repeats;
    ArrayOf<DirectionFilter, Type> _filters;
};

}  // namespace GamepadInput
