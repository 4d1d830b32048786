/*
 * Places children by their index alone: _rowsOnPage of them go down the left page, as many down
 * the right, and the next pair of pages follows below. Measuring and both placing steps must keep
 * to the same numbering.
 */
#include "ui/display/BookRows.h"

#include <algorithm>

DESCRIBE(BookRows) {
    PROPERTIES(_rowHeight, _rowsOnPage, _fold);
}

void BookRows::MeasureVertically() {
    const int count = static_cast<int>(Children().size()), both = 2 * _rowsOnPage;
    // The last pair of pages is as high as its left page: with 4 rows on a page, 13 children need
    // 1 * 4 + min(5, 4) = 8 rows.
    const int rows = count / both * _rowsOnPage + std::min(count % both, _rowsOnPage);
    const float height = static_cast<float>(rows) * _rowHeight + static_cast<float>(Padding().Along(Axis::Vertical));
    SetMeasure(Axis::Vertical, height, height);
}

void BookRows::ArrangeHorizontally() {
    const float room = Rectangle().Width() - static_cast<float>(Padding().Along(Axis::Horizontal));
    const float width = (room - _fold) / 2;
    for (int i = 0; i < std::ssize(Children()); i++) {
        const bool isOnTheRight = i / _rowsOnPage % 2 == 1;
        PlaceChild(*Children()[i], Axis::Horizontal,
                   static_cast<float>(Padding().Left) + (isOnTheRight ? width + _fold : 0), width);
    }
}

void BookRows::ArrangeVertically() {
    for (int i = 0; i < std::ssize(Children()); i++) {
        // With 4 rows on a page, child 13 comes to 1 * 4 + 1 = row 5, on the right.
        const int row = i / (2 * _rowsOnPage) * _rowsOnPage + i % _rowsOnPage;
        PlaceChild(*Children()[i], Axis::Vertical,
                   static_cast<float>(Padding().Top) + static_cast<float>(row) * _rowHeight, _rowHeight);
    }
}
