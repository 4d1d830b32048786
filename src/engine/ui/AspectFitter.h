/*
 * Declares a layout component that sets the size of its own object from a mode and a ratio.
 */
#pragma once

#include "engine/ui/Layout.h"

ENUM(AspectMode, uint8_t, None, WidthControlsHeight, HeightControlsWidth, FitInParent, EnvelopeParent);

// Keeps the proportions of its object.
class AspectFitter : public LayoutComponent, public LayoutController {
    DESCRIBED(AspectFitter, Component)

public:
    AspectMode Mode() const { return _mode; }
    void SetMode(AspectMode mode) { Set(_mode, mode); }
    // Width by height.
    void SetRatio(float ratio) { Set(_ratio, ratio); }

    void Arrange(Axis axis) override;
    bool SetsOwnSize() const override { return true; }

private:
    // With None, Arrange returns at once, so a new component leaves the size alone until a mode is
    // chosen.
    AspectMode _mode = AspectMode::None;
    float _ratio = 1;
};
