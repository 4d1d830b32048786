#pragma once

#include "engine/ui/Grid.h"

// A grid whose cells may be higher or lower than the others: a child is as high as its layout element wants, and each
// column stands by itself.
class FlexGridLayoutGroup : public Grid {
    DESCRIBED(FlexGridLayoutGroup, Grid)

private:
    void MeasureHorizontally() override;
    void MeasureVertically() override;
    void ArrangeHorizontally() override;
    void ArrangeVertically() override;

    float HeightOf(const ::Rectangle& child) const;
    // Where a child lies. Both count in the order in which the grid is filled.
    struct Cell {
        int Column, Row;
    };
    Cell CellOf(int child) const;
    std::vector<float> ColumnHeights() const;
};
