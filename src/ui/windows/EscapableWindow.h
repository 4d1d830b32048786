#pragma once

#include "engine/Component.h"
#include "ui/windows/UiInputController.h"

// A window that is asked about Escape while it is enabled. One that wants an answer stays, and the options open over
// it; others say how they close.
class EscapableWindow : public Component, public UiInputController::EscHandler {
    DESCRIBED(EscapableWindow, Component)

public:
    bool HandleEscape() override;

protected:
    // Those who override them call these.
    void Enabled() override;
    void Disabled() override;
};
