/*
 * Lets plain settings on an object speak for its size. The setters go through Set, which marks the
 * layout dirty when a value really differs. LayoutSizes::Of then reads SizeAlong, and LayoutGroup
 * skips a child while IgnoresLayout is true.
 */
#pragma once

#include "engine/ui/Layout.h"
#include "engine/ui/LayoutSizes.h"

// Overrides how much room its object wants. -1 = not set.
class LayoutElement : public LayoutComponent, public LayoutSizes {
    DESCRIBED(LayoutElement, Component)

public:
    float PreferredWidth() const { return _preferredWidth; }
    float PreferredHeight() const { return _preferredHeight; }
    void SetMinimumWidth(float width) { Set(_minimumWidth, width); }
    void SetPreferredWidth(float width) { Set(_preferredWidth, width); }
    void SetPreferredHeight(float height) { Set(_preferredHeight, height); }
    void SetFlexibleWidth(float width) { Set(_flexibleWidth, width); }

    // The group above leaves this object alone.
    bool IgnoresLayout() const { return _ignoresLayout; }
    void SetIgnoresLayout(bool ignores) { Set(_ignoresLayout, ignores); }

    LayoutSize SizeAlong(Axis axis) override;
    // Above the default of 0, so a value set here wins over sources that keep the default, even a
    // larger one; -1 lets theirs through.
    int LayoutPriority() const override { return 1; }

private:
    float _minimumWidth = -1;
    float _minimumHeight = -1;
    float _preferredWidth = -1;
    float _preferredHeight = -1;
    float _flexibleWidth = -1;
    float _flexibleHeight = -1;
    bool _ignoresLayout = false;
};
