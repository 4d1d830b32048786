#pragma once

#include "engine/ui/ScrollView.h"

// A scroll view in another one: it hands drags along an axis on which it does not move to those around it. In reserve.
class ScrollRectExtended : public ScrollView {
    DESCRIBED(ScrollRectExtended, ScrollView)

public:
    void OnPrepareDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;

private:
    // The current drag belongs to the parents.
    bool routeToParent = false;
};
