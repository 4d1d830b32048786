/*
 * Lays out children in columns of one width, in which each child keeps its own height, so rows
 * need not line up across columns. CellOf assigns a child to its column, and ColumnHeights adds up
 * what each column holds. Both the measured height and the final positions rest on these sums, so
 * they agree on where a child belongs.
 */
#include "ui/controls/FlexGridLayoutGroup.h"

#include <algorithm>
#include <cmath>

#include "engine/SceneObject.h"
#include "engine/ui/LayoutElement.h"

DESCRIBE(FlexGridLayoutGroup) {}

// A child without a layout element, or with a preferred height of zero or less, gets the height of
// a cell.
float FlexGridLayoutGroup::HeightOf(const ::Rectangle& child) const {
    auto element = child.GetComponent<LayoutElement>();
    return element && element->PreferredHeight() > 0 ? element->PreferredHeight() : CellSize().y;
}

// Child 4 lies in column 1, row 1 when rows are filled with 3 columns, but in column 2, row 0 when
// columns are filled with 2 rows.
FlexGridLayoutGroup::Cell FlexGridLayoutGroup::CellOf(int child) const {
    bool fillsRows = StartAxis() == Axis::Horizontal;
    return fillsRows ? Cell{child % Columns(), child / Columns()} : Cell{child / Rows(), child % Rows()};
}

// Each height has a spacing behind every child, also behind the last one.
std::vector<float> FlexGridLayoutGroup::ColumnHeights() const {
    std::vector<float> heights;
    for (int i = 0; i < static_cast<int>(Children().size()); i++) {
        auto column = static_cast<size_t>(CellOf(i).Column);
        // Grows the list when a new column is met. The maximum keeps it from shrinking when the
        // next row begins again at column 0.
        heights.resize(std::max(heights.size(), column + 1));
        heights[column] += HeightOf(*Children()[static_cast<size_t>(i)]) + Spacing().y;
    }
    return heights;
}

// An empty grid has no columns, unless their number is fixed.
void FlexGridLayoutGroup::MeasureHorizontally() {
    LayoutGroup::MeasureHorizontally();
    const auto count = static_cast<float>(Children().size()), fixed = static_cast<float>(ConstraintCount());
    auto widthOf = [this](float columns) {
        // One spacing too many is counted and taken off again: 3 columns of 100 with a spacing of
        // 10 give 330 - 10 = 320, plus padding.
        return static_cast<float>(Padding().Along(Axis::Horizontal)) + columns * (CellSize().x + Spacing().x) -
               Spacing().x;
    };
    // A flexible grid can do with one column but prefers to be about square: 10 children ask for 4
    // columns.
    if (Constraint() == GridConstraint::Flexible)
        return SetMeasure(Axis::Horizontal, widthOf(1), widthOf(std::ceil(std::sqrt(count))));
    // Both numbers are floats, so a column begun counts as a whole one: 7 children in 3 rows need
    // 3 columns.
    const float width = widthOf(Constraint() == GridConstraint::FixedRowCount ? std::ceil(count / fixed) : fixed);
    SetMeasure(Axis::Horizontal, width, width);
}

void FlexGridLayoutGroup::MeasureVertically() {
    // Starting with one cell keeps the height from falling below that, even when the grid is
    // empty.
    float tallest = CellSize().y + Spacing().y;
    for (float height : ColumnHeights())
        tallest = std::max(tallest, height);
    float height = static_cast<float>(Padding().Along(Axis::Vertical)) + tallest - Spacing().y;
    SetMeasure(Axis::Vertical, height, height);
}

void FlexGridLayoutGroup::ArrangeHorizontally() {
    for (const Ref<::Rectangle>& child : Children()) {
        // Sets the sizes only in effect, as ArrangeVertically places the same children again at
        // their real positions.
        PlaceChild(*child, Axis::Horizontal, 0, CellSize().x);
        PlaceChild(*child, Axis::Vertical, 0, HeightOf(*child));
    }
}

void FlexGridLayoutGroup::ArrangeVertically() {
    std::vector<float> heights = ColumnHeights();
    if (heights.empty())
        return;
    auto columns = static_cast<float>(heights.size());
    float tallest = *std::max_element(heights.begin(), heights.end());
    float left = StartOffset(Axis::Horizontal, columns * (CellSize().x + Spacing().x) - Spacing().x);
    float top = StartOffset(Axis::Vertical, tallest - Spacing().y);
    bool fromRight = StartCorner() == GridCorner::UpperRight || StartCorner() == GridCorner::LowerRight;
    bool fromBelow = StartCorner() == GridCorner::LowerLeft || StartCorner() == GridCorner::LowerRight;

    // What each column holds so far, with the spacing behind each child, which is where its next
    // child begins.
    std::vector<float> filled(heights.size());
    for (int i = 0; i < static_cast<int>(Children().size()); i++) {
        ::Rectangle& child = *Children()[static_cast<size_t>(i)];
        auto column = static_cast<size_t>(CellOf(i).Column);
        float height = HeightOf(child), before = filled[column];
        filled[column] += height + Spacing().y;
        // From below, the column is mirrored within the tallest one: with tallest 190, spacing 10
        // and nothing before it, a child of height 100 begins at 80 and ends at 180.
        float fromTop = fromBelow ? tallest - Spacing().y - before - height : before;
        auto across = static_cast<float>(fromRight ? heights.size() - 1 - column : column);
        PlaceChild(child, Axis::Horizontal, left + across * (CellSize().x + Spacing().x), CellSize().x);
        PlaceChild(child, Axis::Vertical, top + fromTop, height);
    }
}
