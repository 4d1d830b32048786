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
    // Where no pointer brings the tooltip. Who has put the choice aside knows what the arrow does.
    Ref<Label> Caption;
    // Reminds of the choice while it is put aside.
    Ref<SceneObject> AttentionFx;
    // Where it waits on touch screens, which have something else in its place. 0 = it stays.
    Vector2 _placeAsideOnTouch;

    Vector2 _place;
};
