#pragma once

#include "engine/ui/LayoutGroup.h"

// Rows of an open book: down the left page, then down the right one, and on below. All are equally high, so that whole
// pages fit.
class BookRows : public LayoutGroup {
    DESCRIBED(BookRows, LayoutGroup)

protected:
    void MeasureVertically() override;
    void ArrangeHorizontally() override;
    void ArrangeVertically() override;

private:
    float _rowHeight = 100;
    int _rowsOnPage = 4;
    // The room between the pages.
    float _fold = 0;
};
