#pragma once

#include <memory>

#include "engine/SceneObject.h"
#include "ui/neighbours/MenuNavigation.h"

// Decides what Escape and Return do. Escape goes to what lies on top, and from there on to what lies behind it, until
// somebody wants it; what nobody wants opens the options.
class UiInputController : public Component {
    DESCRIBED(UiInputController, Component)

public:
    // A window, screen or state that is asked about Escape while it is active.
    class EscHandler {
    public:
        EscHandler();
        EscHandler(const EscHandler&) = delete;
        virtual ~EscHandler();
        // True when that was all that Escape shall do. False when there is nothing of it that the player would close.
        virtual bool HandleEscape() = 0;
        // What the player sees of it: who is drawn in front is asked first. What is not on the canvas, such as a state,
        // lies behind all that is; there the newest comes first. One whose face is hidden is not asked.
        virtual Ref<SceneObject> EscapeFace() const;
    };
    // Something that may want Escape lies in front of it.
    bool IsCovered(const SceneObject& object) const;

    Event<> OnOptions;
    Event<> OnGamepadOptions;
    // Return, while the player is not writing.
    Event<> OnEnter;

    // Events of a gamepad that no window used end at this object.
    void RegisterUiRoot(SceneObject& rootUi);

private:
    void EachFrame() override;
    void DeselectButton();
    struct Dialogs;
    bool AskEscHandlers();

    void HandleOnGamepadCancel(UiEvent& event);
    using Move = void (MenuNavigation::*)(int step);
    static void HandleOnGamepadMove(UiEvent& event, Move move, int step);

    std::unique_ptr<EscHandler> _dialogs;
    Ref<SceneObject> _lastSelectedGameObject;
};
