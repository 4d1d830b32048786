#pragma once

#include "engine/Component.h"
#include "ui/options/OptionsController.h"

class Button;

// The first screen where a test needs no main menu. It leads to the welcome, the options and the exit.
class StartMenu : public Component {
    DESCRIBED(StartMenu, Component)

private:
    void Created() override;
    void FirstFrame() override;
    void ToggleOptions();

    Ref<Button> _welcomeButton;
    Ref<Button> _optionsButton;
    Ref<Button> _exitButton;

    OptionsController _optionsController;
};
