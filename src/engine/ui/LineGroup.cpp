/*
 * Stands children one behind another along Direction and aligns each by itself across it.
 * MeasureLine adds up along the line what Wanted returns, and takes the largest across it.
 * ArrangeLine asks Wanted again and shares out the room by those totals, so both passes depend on
 * getting the same answers.
 */
#include "engine/ui/LineGroup.h"

#include <algorithm>

DESCRIBE(LineGroup) {
    PROPERTIES(_spacing, _sizesWidth, _sizesHeight, _spreadsWidth, _spreadsHeight, _isReversed);
}

LayoutSize LineGroup::Wanted(const ::Rectangle& child, Axis axis) const {
    float own = child.Size(axis);
    bool spreads = Spreads(axis);
    // Minimum equals preferred here, so the slot of a child that keeps its size never shrinks; it
    // may still grow when spreading.
    if (!Sizes(axis))
        return {own, own, spreads ? 1.f : 0.f};
    LayoutSize wanted = LayoutSizes::Of(child.Object(), axis);
    bool wantsNothing = wanted.Minimum < 0 && wanted.Preferred < 0 && wanted.Flexible < 0;
    // A child that grows with the group has no size of its own to keep.
    if (wantsNothing && !spreads)
        return {own, own, 0};
    // Turns -1 into 0 and keeps preferred at or above minimum, because the sums and the shrinking
    // count on both.
    float minimum = std::max(wanted.Minimum, 0.f);
    return {minimum, std::max(wanted.Preferred, minimum), std::max(wanted.Flexible, spreads ? 1.f : 0.f)};
}

void LineGroup::MeasureLine(Axis axis) {
    bool isInLine = axis == Direction();
    LayoutSize sum{0, 0, 0};
    for (const Ref<::Rectangle>& child : Children()) {
        LayoutSize wanted = Wanted(*child, axis);
        for (auto value : {&LayoutSize::Minimum, &LayoutSize::Preferred, &LayoutSize::Flexible})
            sum.*value = isInLine ? sum.*value + wanted.*value : std::max(sum.*value, wanted.*value);
    }
    // The check for no children matters: size() is unsigned, and 0 - 1 would wrap around to a huge
    // count.
    float between = isInLine && !Children().empty() ? _spacing * static_cast<float>(Children().size() - 1) : 0;
    float around = between + static_cast<float>(Padding().Along(axis));
    SetMeasure(axis, sum.Minimum + around, sum.Preferred + around, sum.Flexible);
}

void LineGroup::ArrangeLine(Axis axis) {
    if (axis == Direction())
        ArrangeInLine(axis);
    else
        ArrangeAcross(axis);
}

void LineGroup::ArrangeInLine(Axis axis) {
    float room = Rectangle().Size(axis);
    LayoutSize whole = SizeAlong(axis);
    // Short of room, all come closer to their minimum alike; room that is left over goes to the flexible ones.
    float missing = std::max(whole.Preferred - room, 0.f), spare = std::max(room - whole.Preferred, 0.f);
    // Minimum 100, preferred 200 and room 150 give 50 / 100 = 0.5, so each child gives up half of
    // what it has above its minimum. At 1 the children stand at their minimum and run over the
    // end.
    float shrink =
        missing > 0 && whole.Preferred > whole.Minimum ? std::min(missing / (whole.Preferred - whole.Minimum), 1.f) : 0;
    float share = whole.Flexible > 0 ? spare / whole.Flexible : 0;
    float needed = whole.Preferred - static_cast<float>(Padding().Along(axis));
    // Alignment of the whole line counts only if the room fits exactly or nobody takes the spare
    // part; otherwise the line starts right after the padding.
    float position = share > 0 || missing > 0 ? static_cast<float>(Padding().Before(axis)) : StartOffset(axis, needed);

    for (size_t i = 0; i < Children().size(); i++) {
        const Ref<::Rectangle>& child = Children()[_isReversed ? Children().size() - 1 - i : i];
        LayoutSize wanted = Wanted(*child, axis);
        float slot = wanted.Preferred - shrink * (wanted.Preferred - wanted.Minimum) + share * wanted.Flexible;
        float size = Sizes(axis) ? slot : child->Size(axis);
        // A slot can be larger than a child that keeps its size: slot 100, child 60, centred,
        // gives an offset of 20.
        PlaceChild(*child, axis, position + (slot - size) * Alignment(axis), size);
        position += slot + _spacing;
    }
}

void LineGroup::ArrangeAcross(Axis axis) {
    float room = Rectangle().Size(axis) - static_cast<float>(Padding().Along(axis));
    for (const Ref<::Rectangle>& child : Children()) {
        LayoutSize wanted = Wanted(*child, axis);
        float most = wanted.Flexible > 0 ? room : wanted.Preferred;
        // The minimum has the last word: room 50 and minimum 80 give 80, which sticks out of the
        // group.
        float size = Sizes(axis) ? std::max(std::min(room, most), wanted.Minimum) : child->Size(axis);
        PlaceChild(*child, axis, StartOffset(axis, size), size);
    }
}
