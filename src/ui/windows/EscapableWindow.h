#pragma once

#include "engine/Component.h"
#include "ui/windows/UiInputController.h"

// A window that wants an answer stays at an Escape, and the options open over it; others say how they close.
class EscapableWindow : public Component, public UiInputController::EscHandler {
    DESCRIBED(EscapableWindow, Component)

public:
    bool HandleEscape() override;
};
