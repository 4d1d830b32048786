/*
 * Declares a layout group whose children all get the same cell size. The number of columns and
 * rows isn't stored but worked out on each call, so it follows the children and the settings.
 */
#pragma once

#include "engine/ui/LayoutGroup.h"

ENUM(GridCorner, int32_t, UpperLeft, UpperRight, LowerLeft, LowerRight);
// Flexible takes as many columns as the width holds; the others fix one direction and derive the
// other from the child count.
ENUM(GridConstraint, int32_t, Flexible, FixedColumnCount, FixedRowCount);

// Arranges its children in cells of one size.
class Grid : public LayoutGroup {
    DESCRIBED(Grid, LayoutGroup)

public:
    Vector2 CellSize() const { return _cellSize; }
    void SetCellSize(Vector2 size) { Set(_cellSize, size); }
    Vector2 Spacing() const { return _spacing; }
    void SetSpacing(Vector2 spacing) { Set(_spacing, spacing); }
    // Where the first child stands, and whether rows or columns are filled first.
    GridCorner StartCorner() const { return _startCorner; }
    void SetStartCorner(GridCorner corner) { Set(_startCorner, corner); }
    Axis StartAxis() const { return _startAxis; }
    void SetStartAxis(Axis axis) { Set(_startAxis, axis); }
    GridConstraint Constraint() const { return _constraint; }
    void SetConstraint(GridConstraint constraint) { Set(_constraint, constraint); }
    // At least 1.
    int ConstraintCount() const { return _constraintCount; }
    // The grid divides by this count to find the other direction, so 0 and negative counts become
    // 1.
    void SetConstraintCount(int count) { Set(_constraintCount, count < 1 ? 1 : count); }

protected:
    void MeasureHorizontally() override;
    void MeasureVertically() override;
    void ArrangeHorizontally() override;
    void ArrangeVertically() override;

    // How many there is room for.
    int Columns() const;
    // A fixed row count is returned even when fewer rows are filled.
    int Rows() const;

private:
    Vector2 _cellSize{100, 100};
    Vector2 _spacing;
    GridCorner _startCorner = GridCorner::UpperLeft;
    Axis _startAxis = Axis::Horizontal;
    GridConstraint _constraint = GridConstraint::Flexible;
    // Without effect while the constraint is Flexible.
    int _constraintCount = 2;
};
