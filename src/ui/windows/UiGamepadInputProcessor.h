#pragma once

#include "engine/Component.h"

// Base of what gives a window its own gamepad controls. It joins the window that it lies in as soon as that is in
// front.
class UiGamepadInputProcessor : public Component {
    DESCRIBED(UiGamepadInputProcessor, Component)

public:
    // Called in each frame in which the window is in front.
    virtual void ProcessInput() = 0;
    virtual void OnFocus() {}

protected:
    void Enabled() override;
    void Disabled() override;

private:
    Routine Register();

    bool _isRegistered = false;
};
