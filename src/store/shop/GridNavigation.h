#pragma once

#include <span>

#include "engine/ui/Grid.h"
#include "ui/controls/UiSelectableUtils.h"

// The arrows lead from each control to its neighbours in a grid with a fixed number of columns, and nowhere else.
inline void LinkAsGrid(std::span<const Ref<Selectable>> controls, const Grid& grid) {
    const bool hasColumns = grid.Constraint() == GridConstraint::FixedColumnCount;
    const ptrdiff_t count = std::ssize(controls), columns = hasColumns ? grid.ConstraintCount() : count;
    auto at = [&](ptrdiff_t index) { return index >= 0 && index < count ? controls[index] : nullptr; };
    for (ptrdiff_t i = 0; i < count; i++)
        UiSelectableUtils::SetSelectableNavigation(*controls[i], at(i - columns), at(i + columns),
                                                   i % columns ? at(i - 1) : nullptr,
                                                   (i + 1) % columns ? at(i + 1) : nullptr);
}
