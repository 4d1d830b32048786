#pragma once

#include "app/State.h"

// The hub of the menus. For now it shows the first menu.
class MainMenu : public State {
    DESCRIBED(MainMenu, State)

private:
    void Enabled() override;
    void Disabled() override;

    Ref<SceneObject> _startMenu;
};
