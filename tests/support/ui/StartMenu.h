#pragma once

#include "engine/Component.h"
#include "ui/options/OptionsController.h"

class Button;

// The first screen, as long as there is no larger one: leads to the windows that there are.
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
