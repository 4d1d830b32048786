/*
 * Declares a layout component that sets the size of its own object, with a separate choice for
 * width and height.
 */
#pragma once

#include "engine/ui/Layout.h"

ENUM(ContentFit, uint8_t, Free, Minimum, Preferred);

// Makes its object as large as what it holds.
class ContentFitter : public LayoutComponent, public LayoutController {
    DESCRIBED(ContentFitter, Component)

public:
    ContentFit Horizontal() const { return _horizontal; }
    ContentFit Vertical() const { return _vertical; }
    void SetFit(ContentFit horizontal, ContentFit vertical);

    void Arrange(Axis axis) override;
    bool SetsOwnSize() const override { return true; }

private:
    // Both axes start Free, so a new component changes nothing until a fit is chosen.
    ContentFit _horizontal = ContentFit::Free;
    ContentFit _vertical = ContentFit::Free;
};
