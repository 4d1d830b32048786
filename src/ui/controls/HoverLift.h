#pragma once

#include "engine/ui/UiEvents.h"

// Lifts or enlarges a figure while the pointer or a gamepad is on its object.
class HoverLift : public Component,
                  public PointerEnterHandler,
                  public PointerExitHandler,
                  public SelectHandler,
                  public DeselectHandler {
    DESCRIBED(HoverLift, Component)

public:
    void OnPointerEnter(PointerEvent&) override { Move(true); }
    void OnPointerExit(PointerEvent&) override { Move(false); }
    void OnSelect(UiEvent&) override;
    void OnDeselect(UiEvent&) override;

private:
    void Created() override;
    void Disabled() override;
    void Move(bool isUp);

    Ref<Rectangle> _figure;
    Vector2 _rise;
    float _growth = 1;

    Vector2 _rest;
};
