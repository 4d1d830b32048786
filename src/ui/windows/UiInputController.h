#pragma once

#include <vector>

#include "engine/SceneObject.h"
#include "ui/neighbours/MenuNavigation.h"

class UiEvent;

// Decides what Escape and Return do. Escape goes to the control that is selected, then to the open dialogs, the
// tutorial's text and the screens that registered, newest first; what nobody wants opens the options.
class UiInputController : public Component {
    DESCRIBED(UiInputController, Component)

public:
    // A screen or state that may want Escape. It leaves the list at the latest when it ends.
    class EscHandler {
    public:
        EscHandler() = default;
        EscHandler(const EscHandler&) = delete;
        virtual ~EscHandler();
        // True when that was all that Escape shall do.
        virtual bool HandleEscape() = 0;
    };
    void AddEscHandler(EscHandler& handler) { _escHandlers.push_back(&handler); }
    void RemoveEscHandler(const EscHandler& handler) { std::erase(_escHandlers, &handler); }

    Event<> OnOptions;
    Event<> OnGamepadOptions;
    // Return, while the player is not writing.
    Event<> OnEnter;

    // Events of a gamepad that no window used end at this object.
    void RegisterUiRoot(SceneObject& rootUi);

private:
    void EachFrame() override;
    void DeselectButton();
    bool IsEscapeTaken();
    bool AskEscHandlers();

    void HandleOnGamepadCancel(UiEvent& event);
    using Move = void (MenuNavigation::*)(int step);
    static void HandleOnGamepadMove(UiEvent& event, Move move, int step);

    std::vector<EscHandler*> _escHandlers;
    Ref<SceneObject> _lastSelectedGameObject;
};
