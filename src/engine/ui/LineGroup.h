#pragma once

#include "engine/ui/LayoutGroup.h"

// Arranges its children one after another.
class LineGroup : public LayoutGroup {
    DESCRIBED(LineGroup, LayoutGroup)

public:
    float Spacing() const { return _spacing; }
    void SetSpacing(float spacing) { Set(_spacing, spacing); }
    // Gives children the sizes that they want; one that wants none keeps its own.
    void SetSizesHeight(bool sizes) { Set(_sizesHeight, sizes); }
    // Shares room that is left over among all children, also among those that are not flexible.
    void SetSpreadsWidth(bool spreads) { Set(_spreadsWidth, spreads); }
    // The last child stands first, so each lies in front of the next one.
    void SetReversed(bool isReversed) { Set(_isReversed, isReversed); }

protected:
    virtual Axis Direction() const = 0;

private:
    void MeasureHorizontally() final {
        LayoutGroup::MeasureHorizontally();
        MeasureLine(Axis::Horizontal);
    }
    void MeasureVertically() final { MeasureLine(Axis::Vertical); }
    void ArrangeHorizontally() final { ArrangeLine(Axis::Horizontal); }
    void ArrangeVertically() final { ArrangeLine(Axis::Vertical); }

    void MeasureLine(Axis axis);
    void ArrangeLine(Axis axis);
    void ArrangeInLine(Axis axis);
    void ArrangeAcross(Axis axis);
    LayoutSize Wanted(const ::Rectangle& child, Axis axis) const;
    bool Sizes(Axis axis) const { return axis == Axis::Horizontal ? _sizesWidth : _sizesHeight; }
    bool Spreads(Axis axis) const { return axis == Axis::Horizontal ? _spreadsWidth : _spreadsHeight; }

    float _spacing = 0;
    bool _sizesWidth = true;
    bool _sizesHeight = true;
    bool _spreadsWidth = false;
    bool _spreadsHeight = false;
    bool _isReversed = false;
};
