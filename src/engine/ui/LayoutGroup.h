#pragma once

#include <vector>

#include "engine/draw/TextLayout.h"
#include "engine/ui/Layout.h"
#include "engine/ui/LayoutSizes.h"

struct Padding {
    DESCRIBED(Padding)

    int Left = 0;
    int Right = 0;
    int Top = 0;
    int Bottom = 0;

    friend bool operator==(const Padding&, const Padding&) = default;
    int Along(Axis axis) const { return axis == Axis::Horizontal ? Left + Right : Top + Bottom; }
    // On the side where the first child stands.
    int Before(Axis axis) const { return axis == Axis::Horizontal ? Left : Top; }
};

using ChildAlignment = TextAlignment;

// Base of all that arrange the children of their object, in the order that LayoutController tells.
class LayoutGroup : public LayoutComponent, public LayoutSizes, public LayoutController {
    DESCRIBED(LayoutGroup, Component)

public:
    const ::Padding& Padding() const { return _padding; }
    void SetPadding(const ::Padding& padding) { Set(_padding, padding); }
    ::ChildAlignment ChildAlignment() const { return _childAlignment; }
    void SetChildAlignment(::ChildAlignment alignment) { Set(_childAlignment, alignment); }

    LayoutSize SizeAlong(Axis axis) final { return _measures[static_cast<int>(axis)]; }
    void Measure(Axis axis) final;
    void Arrange(Axis axis) final;

protected:
    // This base collects the children that take part: active, and not ignoring the layout.
    virtual void MeasureHorizontally();
    virtual void MeasureVertically() = 0;
    virtual void ArrangeHorizontally() = 0;
    virtual void ArrangeVertically() = 0;

    const std::vector<Ref<::Rectangle>>& Children() const { return _children; }
    ::Rectangle& Rectangle() const;
    // The result of measuring, with padding.
    void SetMeasure(Axis axis, float minimum, float preferred, float flexible = -1);
    // 0 = left or top, 0.5 = in the middle, 1 = right or bottom.
    float Alignment(Axis axis) const;
    // Where the first child begins, from the left or top edge. `room` is what all children need, without padding.
    float StartOffset(Axis axis, float room) const;
    // From the left or top edge.
    void PlaceChild(::Rectangle& child, Axis axis, float position, float size) const;

private:
    ::Padding _padding;
    ::ChildAlignment _childAlignment = ::ChildAlignment::TopLeft;

    std::vector<Ref<::Rectangle>> _children;
    LayoutSize _measures[2];
};
