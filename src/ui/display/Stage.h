#pragma once

#include "engine/ui/Layout.h"

// Holds a drawing in units of its own, and scales it until it covers the parent. What is placed on it stays where it
// was drawn, whatever the screen. A whole one is seen from edge to edge instead, and may leave room beside it.
class Stage : public Component, public LayoutController {
    DESCRIBED(Stage, Component)

public:
    void Arrange(Axis axis) override;
    bool SetsOwnSize() const override { return true; }

private:
    void Enabled() override;

    // Without a width it fills the parent, and shows as much of its width as there is room for.
    Vector2 _size{2340, 1080};
    bool _isWhole = false;
    // So much of the width is seen on any screen. On a squarer one the drawing then stands on the lower edge, and shows
    // what lies behind it above; one without a width becomes higher instead. 0 = it covers all.
    float _widthInView = 0;
};
