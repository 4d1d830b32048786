#pragma once

#include <initializer_list>
#include <memory>

#include "engine/SceneObject.h"
#include "engine/input/Keyboard.h"
#include "engine/input/Mouse.h"
#include "ui/neighbours/MenuNavigation.h"

// Knows what lies in front of what, and who hears the player: what something covers hears nothing. Escape goes to what
// lies on top, and from there on to what lies behind it, until somebody wants it; what nobody wants opens the options.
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

    // Whether a window in front of the object keeps the pointer from it. What is not on the canvas, such as a board or
    // packs, lies behind all windows.
    static bool IsCovered(const SceneObject& object);
    static bool IsBehindLoadingScreen(const SceneObject& object);
    // Waits until nothing covers the object, and the last window in front of it has faded away.
    static RoutineWait UntilSeen(Ref<SceneObject> object);
    // What the player did in this frame. Nothing, for a listener that is out of sight. Enter counts as Return.
    static bool Hears(const Component& listener, Key key);
    // A finger counts as the left button.
    static bool HearsPress(const Component& listener, std::initializer_list<MouseButton> buttons = {MouseButton::Left});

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
