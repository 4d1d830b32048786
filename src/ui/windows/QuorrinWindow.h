#pragma once

#include <functional>
#include <vector>

#include "ui/input/QuorrinEvents.h"

class UiGamepadInputProcessor;

// Makes an object a window: the window manager knows whether it is in front, a gamepad's selection stays inside, and
// cancel, submit and tab events of its controls arrive here.
class QuorrinWindow : public Component,
                      public CancelHandler,
                      public SubmitHandler,
                      public ITabLeftHandler,
                      public ITabRightHandler {
    DESCRIBED(QuorrinWindow, Component)

public:
    // What the window does with events. One that it does not use goes on to what lies above it, a submit excepted.
    using EventHandler = std::function<void(UiEvent&)>;
    EventHandler SubmitHandler;
    EventHandler CancelHandler;

    // Set by the window animations.
    NESTED_ENUM(AnimationState, int32_t, Idle, FadeIn, FadeOut);
    AnimationState AnimState() const { return _animState; }
    void SetAnimState(AnimationState state) { _animState = state; }

    // --- Selection; only a gamepad needs one ---

    Ref<SceneObject> DefaultSelectable() const { return _defaultSelectable; }
    void UpdateDefaultSelectable(Ref<SceneObject> selectable, bool selectNow = false);
    void SelectAsDefault(Ref<SceneObject> selectable) { UpdateDefaultSelectable(std::move(selectable), true); }
    void SelectDefault();
    void SetSelectedGameObject(const Ref<SceneObject>& selectable);
    // What lies below such a parent counts as part of the window.
    void AddAllowedSelectableParent(const Ref<SceneObject>& parent);
    bool IsGameobjectAllowedChild(const SceneObject& object) const;

    // --- Gamepad processors ---

    void RegisterUiGamepadInputProcessor(const Ref<UiGamepadInputProcessor>& processor);
    void UnregisterUiGamepadInputProcessor(const Ref<UiGamepadInputProcessor>& processor);
    // False for one outside the window.
    bool TryRegisterUiInputProcessor(const Ref<UiGamepadInputProcessor>& processor);
    bool TryUnRegisterUiInputProcessor(const Ref<UiGamepadInputProcessor>& processor);

    // What later floors give to their windows for gamepads, listed before the client starts. Each is called again and
    // again, and sees to it that no window gets anything twice.
    using AddCompanion = void (*)(SceneObject& window);
    static std::vector<AddCompanion>& GamepadCompanions();
    static bool DEBUG_addComponentsForGamepad();

    // --- For the window manager ---

    void OnWindowFocus();
    void UpdateAsFrontWindow();

    void OnCancel(UiEvent& event) override;
    void OnSubmit(UiEvent& event) override;
    void OnTabLeft(UiEvent& event) override;
    void OnTabRight(UiEvent& event) override;

private:
    void Enabled() override;
    void Disabled() override;

    static void Select(const Ref<SceneObject>& selectable);
    void SelectStopgap();
    bool HasStopgap() const;
    void AddGamepadCompanions();
    bool IsValidSelection(const Ref<SceneObject>& selectable) const;

    Ref<SceneObject> _defaultSelectable;
    std::vector<Ref<SceneObject>> _allowedSelectableParents;

    AnimationState _animState = AnimationState::Idle;
    Ref<SceneObject> _lastValidSelectable;
    // Selected for want of a default.
    Ref<SceneObject> _stopgap;
    std::vector<Ref<UiGamepadInputProcessor>> _gamepadInputProcessors;
};
