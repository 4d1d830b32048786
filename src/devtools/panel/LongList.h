#pragma once

#include "base/FunctionRef.h"
#include "engine/gui/Gui.h"

// A scroll view for a long list of rows of about one height. Those out of sight become empty space.
class LongList {
public:
    // `drawRow` answers false to end the list for this frame, when it has changed it. What `drawAbove` draws scrolls
    // away with the rows.
    template <class Items, class IsListed, class DrawRow>
    void Draw(const Items& items, IsListed isListed, DrawRow drawRow, FunctionRef<void()> drawAbove = [] {}) {
        {
            Gui::Scroll scroll(_scrollPosition);
            {
                Gui::Column above;
                drawAbove();
            }
            float top = 0;
            for (const auto& item : items) {
                if (!isListed(item))
                    continue;
                if (IsOutOfSight(top))
                    Gui::Space(_rowHeight);
                else if (!DrawMeasured([&] { return drawRow(item); }))
                    break;
                top += _rowHeight + RowGap;
            }
        }
        _viewHeight = Gui::LastRectangle().height;
    }

    // To be called when the rows will have another height.
    void MeasureAnew() { _rowHeight = 0; }

private:
    // Between the controls of a group.
    static constexpr float RowGap = 3;

    bool IsOutOfSight(float top) const {
        // Rows differ a little, so there is a view's height to spare on both sides.
        return _rowHeight > 0 && _viewHeight > 0 &&
               (top + _rowHeight < _scrollPosition.y - _viewHeight || top > _scrollPosition.y + 2 * _viewHeight);
    }

    template <class DrawRow>
    bool DrawMeasured(DrawRow drawRow) {
        bool goesOn = false;
        {
            Gui::Column row;
            goesOn = drawRow();
        }
        if (_rowHeight == 0)
            _rowHeight = Gui::LastRectangle().height;
        return goesOn;
    }

    Vector2 _scrollPosition;
    float _rowHeight = 0;
    float _viewHeight = 0;
};
