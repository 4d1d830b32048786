#pragma once

#include "engine/ui/UiEvents.h"

class Button;

// Beside a button that counts: pressed once it counts one step, held it goes on.
class HoldToRepeat : public Component, public PointerDownHandler, public PointerUpHandler, public PointerExitHandler {
    DESCRIBED(HoldToRepeat, Component)

public:
    // Raised for each step; to be used in place of the button's OnClick.
    Event<> OnPress;

    void OnPointerDown(PointerEvent& event) override;
    void OnPointerUp(PointerEvent&) override { _repeating.Stop(); }
    void OnPointerExit(PointerEvent&) override { Disabled(); }

private:
    void Created() override;
    void Disabled() override;
    Routine Repeat();

    Ref<Button> _button;
    RoutineHandle _repeating;
    // The button was held long enough to go on by itself, so letting go is no further step.
    bool _hasRepeated = false;
};
