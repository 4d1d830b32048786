/*
 * Keeps one flag that entering sets and leaving or disabling clears, and that callers may read or
 * overwrite.
 */
#pragma once

#include "engine/ui/UiEvents.h"

// Knows whether the pointer is over its object.
class SimplePointerEnterExitHandler : public Component, public PointerEnterHandler, public PointerExitHandler {
    DESCRIBED(SimplePointerEnterExitHandler, Component)

public:
    bool IsPointerOverElement() const { return _isPointerOverElement; }
    void SetPointerOverElement(bool isOver) { _isPointerOverElement = isOver; }

    void OnPointerEnter(PointerEvent&) override { _isPointerOverElement = true; }
    void OnPointerExit(PointerEvent&) override { _isPointerOverElement = false; }

private:
    // Without this the flag could still be true when the component comes back with the pointer
    // elsewhere.
    void Disabled() override { _isPointerOverElement = false; }

    bool _isPointerOverElement = false;
};
