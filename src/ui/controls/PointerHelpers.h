#pragma once

#include "engine/ui/Graphic.h"
#include "engine/ui/UiEvents.h"

// Waits for a press of any device, tells of it and switches itself off. Whoever waits for the next one enables it
// again.
class ClickOrTouchTrigger : public Component {
    DESCRIBED(ClickOrTouchTrigger, Component)

public:
    Event<> OnClickOrTouch;

private:
    void EachFrame() override;
};

// Knows whether the pointer is over its object.
class SimplePointerEnterExitHandler : public Component, public PointerEnterHandler, public PointerExitHandler {
    DESCRIBED(SimplePointerEnterExitHandler, Component)

public:
    bool IsPointerOverElement() const { return _isPointerOverElement; }
    void SetPointerOverElement(bool isOver) { _isPointerOverElement = isOver; }

    void OnPointerEnter(PointerEvent&) override { _isPointerOverElement = true; }
    void OnPointerExit(PointerEvent&) override { _isPointerOverElement = false; }

private:
    void Disabled() override { _isPointerOverElement = false; }

    bool _isPointerOverElement = false;
};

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

// Catches the pointer without showing anything.
class NonDrawingRaycastTarget : public Graphic {
    DESCRIBED(NonDrawingRaycastTarget, Graphic)
};
