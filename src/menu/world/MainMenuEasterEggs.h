#pragma once

#include <string>
#include <vector>

#include "engine/input/Collider.h"
#include "ui/windows/UiInputController.h"

// Something in the picture that answers a click, until the player turns to something else.
class MainMenuEasterEggs : public Component, public MouseHandler, public UiInputController::EscHandler {
    DESCRIBED(MainMenuEasterEggs, Component)

public:
    void OnMouseEnter() override { _isMouseOver = true; }
    void OnMouseExit() override { _isMouseOver = false; }
    void OnMouseClick() override;
    bool HandleEscape() override;

private:
    void Hide();
    Routine ListenForClicks();

    std::vector<Ref<SceneObject>> _showOnClick;
    std::vector<std::string> _playOnClick;

    RoutineHandle _listenForClicks;
    bool _isMouseOver = false;
};
