#pragma once

#include "engine/Component.h"

class Button;

// The first screen, as long as there is no larger one: leads to the windows that there are.
class StartMenu : public Component {
    DESCRIBED(StartMenu, Component)

private:
    void Created() override;
    static void AskWhetherToQuit();

    Ref<Button> _welcomeButton;
    Ref<Button> _exitButton;
};
