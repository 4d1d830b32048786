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

// What the input devices are doing, for the functions that tell of each.
struct DeviceState {
    std::vector<InputEvent> Waiting;
    std::vector<InputEvent> OfFrame;

    Vector2 MousePosition;
    Vector2 Wheel;
    PressedState<8> Buttons;
    PressedState<static_cast<size_t>(Key::Count)> Keys;
    std::vector<Touch> Touches;
    bool AllowsSeveralTouches = false;
    bool TouchesAreMouse = false;
    bool HasFocus = true;

    static ClassWide<DeviceState> The;
};
