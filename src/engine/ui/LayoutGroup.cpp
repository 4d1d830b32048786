/*
 * Holds what groups have in common: collecting children, keeping the measured sizes and turning an
 * alignment into an offset. Measuring widths renews the list of children, and the later steps go
 * by that list, so widths have to be measured first.
 */
#include "engine/ui/LayoutGroup.h"

#include "engine/SceneObject.h"
#include "engine/ui/LayoutElement.h"

DESCRIBE(Padding) {
    PROPERTIES(Left, Right, Top, Bottom);
}

DESCRIBE(LayoutGroup) {
    PROPERTIES(_padding, _childAlignment);
}

static bool IgnoresLayout(const SceneObject& object) {
    bool ignores = false;
    // One enabled element that says so is enough, whatever the others say.
    object.ForEachEnabled<LayoutElement>([&](LayoutElement& element) { ignores |= element.IgnoresLayout(); });
    return ignores;
}

Rectangle& LayoutGroup::Rectangle() const {
    return ::Rectangle::Of(*this);
}

void LayoutGroup::MeasureHorizontally() {
    _children.clear();
    for (int i = 0; i < Object().ChildCount(); i++) {
        Ref<SceneObject> child = Object().Child(i);
        // A child whose transform is no Rectangle has no size to set, so it takes no part.
        auto* rectangle = dynamic_cast<::Rectangle*>(&child->Transform());
        if (rectangle && child->IsActiveSelf() && !IgnoresLayout(*child))
            _children.emplace_back(rectangle);
    }
}

void LayoutGroup::Measure(Axis axis) {
    if (axis == Axis::Horizontal)
        MeasureHorizontally();
    else
        MeasureVertically();
}

void LayoutGroup::Arrange(Axis axis) {
    if (axis == Axis::Horizontal)
        ArrangeHorizontally();
    else
        ArrangeVertically();
}

void LayoutGroup::SetMeasure(Axis axis, float minimum, float preferred, float flexible) {
    _measures[static_cast<int>(axis)] = {minimum, preferred, flexible};
}

float LayoutGroup::Alignment(Axis axis) const {
    // The nine alignments stand in rows of three.
    int index = static_cast<int>(_childAlignment);
    // Index 5 gives 5 % 3 = 2, so 1 across, and 5 / 3 = 1, so 0.5 down.
    return static_cast<float>(axis == Axis::Horizontal ? index % 3 : index / 3) / 2;
}

float LayoutGroup::StartOffset(Axis axis, float room) const {
    // Falls below 0 when the children need too much: size 100, padding 10 + 10 and room 100 leave
    // -20, so centred children start at 10 - 10 = 0.
    float spare = Rectangle().Size(axis) - static_cast<float>(_padding.Along(axis)) - room;
    return static_cast<float>(_padding.Before(axis)) + spare * Alignment(axis);
}

void LayoutGroup::PlaceChild(::Rectangle& child, Axis axis, float position, float size) const {
    child.SetInsetAndSize(axis == Axis::Horizontal ? RectangleEdge::Left : RectangleEdge::Top, position, size);
}
