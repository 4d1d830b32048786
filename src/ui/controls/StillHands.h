#pragma once

#include "ui/controls/FirstLook.h"

// On a button that costs something: also waits for a hand that rests where the player has just pressed something else.
// Its next press is meant for that.
class StillHands : public FirstLook, public PointerEnterHandler {
    DESCRIBED(StillHands, FirstLook)

public:
    bool AcceptsPress() const override;

private:
    void Disabled() override;
    void OnPointerEnter(PointerEvent& event) override;

    bool _liesAtLastPress = false;
    Vector2 _mouseAtEntry;
    bool _hasBeenTouched = false;
};
