/*
 * Turns a held left press into repeated steps, while a short one counts through the button's
 * click. The flag shared by both keeps the click after a hold from adding a step.
 */
#include "ui/controls/HoldToRepeat.h"

#include <utility>

#include "engine/ui/Button.h"

DESCRIBE(HoldToRepeat) {}

void HoldToRepeat::Created() {
    _button = GetComponent<Button>();
    _button->OnClick.Add(this, [this] {
        if (!std::exchange(_hasRepeated, false))
            OnPress();
    });
}

void HoldToRepeat::Disabled() {
    _repeating.Stop();
    _hasRepeated = false;
}

void HoldToRepeat::OnPointerDown(PointerEvent& event) {
    _hasRepeated = false;
    _repeating.Stop();
    if (event.Button == MouseButton::Left)
        _repeating = StartRoutine(Repeat());
}

Routine HoldToRepeat::Repeat() {
    constexpr float SecondsBefore = 0.4f, SecondsBetween = 0.08f;
    // The first wait is longer, so a short press does not repeat. Held for one second, it makes
    // about 8 steps.
    for (co_await WaitSeconds(SecondsBefore); _button->IsInteractable(); co_await WaitSeconds(SecondsBetween)) {
        _hasRepeated = true;
        OnPress();
    }
}
