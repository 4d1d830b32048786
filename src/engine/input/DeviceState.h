#pragma once

#include <bitset>
#include <vector>

#include "base/ClassWide.h"
#include "engine/input/InputEvents.h"

// Something that can be pressed, by its number.
template <size_t Count>
struct PressedState {
    std::bitset<Count> Held, WentDown, WentUp;

    void Press(size_t which) {
        Held.set(which);
        WentDown.set(which);
    }
    void Release(size_t which) {
        if (Held[which])
            WentUp.set(which);
        Held.reset(which);
    }
    void BeginFrame() {
        WentDown.reset();
        WentUp.reset();
    }
};

// A wheel tells whole notches. A touchpad tells small parts of them, or under X11 whole ones that follow each other
// more quickly than those of a wheel: a whole swipe counts as one.
class WheelNotches {
public:
    // Those of a frame. Answers how many count.
    float Add(float notches);

private:
    float _sum = 0;
    double _begin = 0;
    double _lastMove = 0;
    bool _isSwipe = false;
    bool _isCounted = false;
};

// What the input devices are doing, for the functions that tell of each.
struct DeviceState {
    std::vector<InputEvent> Waiting;
    std::vector<InputEvent> OfFrame;

    Vector2 MousePosition;
    Vector2 Wheel;
    WheelNotches Notches;
    PressedState<8> Buttons;
    PressedState<static_cast<size_t>(Key::Count)> Keys;
    std::vector<Touch> Touches;
    bool AllowsSeveralTouches = false;
    bool TouchesAreMouse = false;
    bool HasFocus = true;

    static ClassWide<DeviceState> The;
};
