#pragma once

#include "engine/Component.h"

// The small button that puts a choice aside for a look at the board, and brings it back.
class MinimizeToggle : public Component {
    DESCRIBED(MinimizeToggle, Component)

public:
    Event<bool> OnMinimizeChange;

    bool IsMinimized() const;
    void SetInteractable(bool isInteractable);

private:
    void Created() override;
    void HandleOnMinimizeToggleValueChanged(bool isMinimized);
    void Arrange(bool isMinimized);

    Ref<::Transform> MinimizeArrow;
    // In degrees; the arrow turns the other way when the choice comes back.
    float MinimizedArrowAngle = 90;
    // Names the button on touch screens, which have no tooltips, until the choice is put aside.
    Ref<Label> Caption;
    // Reminds of the choice while it is put aside.
    Ref<SceneObject> AttentionFx;
    // Where the button waits on touch screens while the choice is aside; 0 = it stays in its place.
    Vector2 _placeAsideOnTouch;

    Vector2 _place;
};
