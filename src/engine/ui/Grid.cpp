/*
 * Measures and places children in a grid of equal cells. Columns and Rows work out the table from
 * the child count, the constraint and, for a flexible grid, the present width. Height is measured
 * through them, so the width must have been arranged before MeasureVertically runs.
 * ArrangeVertically then computes both positions of each child.
 */
#include "engine/ui/Grid.h"

#include <algorithm>
#include <cmath>

DESCRIBE(Grid) {
    PROPERTIES(_cellSize, _spacing, _startCorner, _startAxis, _constraint, _constraintCount);
}

// Rounds up: 7 children by 3 give (7 + 2) / 3 = 3 lines, the last with one child.
static int DivideUp(int count, int by) {
    return (count + by - 1) / by;
}

// Spacing stands only between cells: 3 cells of 100 with spacing 10 need 3 * 110 - 10 = 320.
static float RoomFor(int cells, float size, float spacing) {
    return cells > 0 ? static_cast<float>(cells) * (size + spacing) - spacing : 0;
}

// At least one; as many as there are for cells without size.
static int CellsIn(float room, float size, float spacing, int count) {
    if (size + spacing <= 0)
        return std::max(count, 1);
    // Room that was made for whole cells must hold them in spite of rounding.
    return std::max(1, static_cast<int>((room + spacing + 0.001f) / (size + spacing)));
}

int Grid::Columns() const {
    int count = static_cast<int>(Children().size());
    switch (_constraint) {
        case GridConstraint::FixedColumnCount:
            return _constraintCount;
        case GridConstraint::FixedRowCount:
            return std::max(1, DivideUp(count, _constraintCount));
        default:
            float room = Rectangle().Width() - static_cast<float>(Padding().Along(Axis::Horizontal));
            return CellsIn(room, _cellSize.x, _spacing.x, count);
    }
}

int Grid::Rows() const {
    return _constraint == GridConstraint::FixedRowCount ? _constraintCount
                                                        : DivideUp(static_cast<int>(Children().size()), Columns());
}

void Grid::MeasureHorizontally() {
    LayoutGroup::MeasureHorizontally();
    int count = static_cast<int>(Children().size());
    bool isFlexible = _constraint == GridConstraint::Flexible;
    // A flexible grid would like to be about square: 10 children ask for 4 columns. Its minimum is
    // one column, because it can wrap to any width.
    int preferred = isFlexible ? static_cast<int>(std::ceil(std::sqrt(static_cast<float>(count)))) : Columns();
    float padding = static_cast<float>(Padding().Along(Axis::Horizontal));
    SetMeasure(Axis::Horizontal, padding + RoomFor(isFlexible ? 1 : preferred, _cellSize.x, _spacing.x),
               padding + RoomFor(preferred, _cellSize.x, _spacing.x));
}

void Grid::MeasureVertically() {
    float height = static_cast<float>(Padding().Along(Axis::Vertical)) + RoomFor(Rows(), _cellSize.y, _spacing.y);
    SetMeasure(Axis::Vertical, height, height);
}

// Only gives the cells their size. ArrangeVertically places them in both directions.
void Grid::ArrangeHorizontally() {
    for (const Ref<::Rectangle>& child : Children()) {
        PlaceChild(*child, Axis::Horizontal, 0, _cellSize.x);
        PlaceChild(*child, Axis::Vertical, 0, _cellSize.y);
    }
}

void Grid::ArrangeVertically() {
    // Rows() can be 0 without children, and filling columns would divide by it below.
    int count = static_cast<int>(Children().size());
    if (count == 0)
        return;
    int columns = Columns(), rows = Rows();
    bool fillsRows = _startAxis == Axis::Horizontal;
    // The number of children after which the next row or column begins.
    int lineLength = fillsRows ? columns : rows;
    // Only cells that are in use are aligned.
    int usedColumns = fillsRows ? std::min(columns, count) : DivideUp(count, rows);
    // With room for 4 columns but only 2 children, 2 columns are used, and the alignment centres
    // or shifts just those.
    int usedRows = fillsRows ? DivideUp(count, columns) : std::min(rows, count);
    float left = StartOffset(Axis::Horizontal, RoomFor(usedColumns, _cellSize.x, _spacing.x));
    float top = StartOffset(Axis::Vertical, RoomFor(usedRows, _cellSize.y, _spacing.y));
    bool fromRight = _startCorner == GridCorner::UpperRight || _startCorner == GridCorner::LowerRight;
    bool fromBelow = _startCorner == GridCorner::LowerLeft || _startCorner == GridCorner::LowerRight;

    for (int i = 0; i < count; i++) {
        // With rows of 3, child 4 gets column 4 % 3 = 1 and row 4 / 3 = 1. When columns are
        // filled, the two formulas change places.
        int column = fillsRows ? i % lineLength : i / lineLength, row = fillsRows ? i / lineLength : i % lineLength;
        // Mirrored within the used columns: child 3 of that example moves from column 0 to 3 - 1 -
        // 0 = 2.
        if (fromRight)
            column = usedColumns - 1 - column;
        if (fromBelow)
            row = usedRows - 1 - row;
        ::Rectangle& child = *Children()[static_cast<size_t>(i)];
        PlaceChild(child, Axis::Horizontal, left + static_cast<float>(column) * (_cellSize.x + _spacing.x),
                   _cellSize.x);
        PlaceChild(child, Axis::Vertical, top + static_cast<float>(row) * (_cellSize.y + _spacing.y), _cellSize.y);
    }
}
