/*
 * Declares a window that two buttons and the escape key close; the buttons are filled in by the
 * description.
 */
#pragma once

#include "engine/Component.h"
#include "ui/windows/UiInputController.h"

class Button;

// Tells new players what waits for them.
class WelcomeWin : public Component, public UiInputController::EscHandler {
    DESCRIBED(WelcomeWin, Component)

public:
    bool HandleEscape() override;

private:
    void Created() override;
    void Close();

    Ref<Button> _closeButton;
    Ref<Button> _okButton;
};
