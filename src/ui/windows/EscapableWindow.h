#pragma once

#include "engine/Component.h"
#include "ui/windows/UiInputController.h"

// A window that is asked about Escape while it is enabled.
class EscapableWindow : public Component, public UiInputController::EscHandler {
    DESCRIBED(EscapableWindow, Component)

public:
    bool HandleEscape() override { return false; }

protected:
    // Those who override them call these.
    void Enabled() override;
    void Disabled() override;
};
