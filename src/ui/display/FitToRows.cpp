/*
 * Sizes the panel each late frame so that its list's view just holds the content.
 */
#include "ui/display/FitToRows.h"

#include <algorithm>

#include "engine/ui/ScrollView.h"

DESCRIBE(FitToRows, _list, _leastHeight);

void FitToRows::Created() {
    _authoredDelta = Rectangle::Of(*this).SizeDelta().y;
}

void FitToRows::LateFrame() {
    Rectangle& panel = Rectangle::Of(*this);
    const Vector2 delta = panel.SizeDelta();
    const float taken = _authoredDelta - delta.y, greatest = panel.Height() + taken;
    // Reckoned at the authored height: with 500 for the panel, 400 for the view and 250 of
    // content, 150 is spare and 350 remains.
    const float spare = _list->Viewport().Height() + taken - _list->Content()->Height();
    const float height = std::min(greatest, std::max(greatest - spare, _leastHeight));
    panel.SetSizeDelta({delta.x, _authoredDelta - (greatest - height)});
}
