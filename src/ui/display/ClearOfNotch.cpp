/*
 * Checks each frame which parts of the screen's sides are covered, and shifts or narrows the
 * control when they change. It works from the stored usual edges, so repeated changes don't add
 * up.
 */
#include "ui/display/ClearOfNotch.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"

DESCRIBE(ClearOfNotch, _marginOfParent);

void ClearOfNotch::EachFrame() {
    const Rect safe = Screen::SafeArea();
    const auto width = static_cast<float>(Screen::Width());
    // A safe area from 100 to 1950 on a screen 2000 wide gives 0.05 and 0.025.
    const Vector2 covered(safe.x / width, 1 - safe.Max().x / width);
    const Ref<Canvas> canvas = Canvas::Of(Object());
    if (covered == _covered || !canvas)
        return;
    _covered = covered;
    auto& own = Rectangle::Of(*this);
    const float place = own.AnchoredPosition().x, size = own.SizeDelta().x, pivot = own.Pivot().x;
    // Must be read before the first shift, which overwrites the authored place and size.
    if (!_usualEdges)
        _usualEdges = Vector2(place - size * pivot, place + size * (1 - pivot));
    auto [left, right] = std::pair(_usualEdges->x, _usualEdges->y);
    const float unit = canvas->Rectangle().Width();
    // With 0.05 covered, a canvas 1000 wide, no parent margin and an edge at 20, it moves in by 50
    // - 20 = 30.
    const float inFromLeft = own.AnchorMin().x == 0 ? std::max(0.f, covered.x * unit - _marginOfParent - left) : 0;
    const float inFromRight = own.AnchorMax().x == 1 ? std::max(0.f, covered.y * unit - _marginOfParent + right) : 0;
    // A control that hangs on one edge only moves as a whole, and keeps its width.
    left += inFromLeft - (own.AnchorMin().x == 1 ? inFromRight : 0);
    right += (own.AnchorMax().x == 0 ? inFromLeft : 0) - inFromRight;
    own.SetSizeDelta({right - left, own.SizeDelta().y});
    own.SetAnchoredPosition({left + (right - left) * pivot, own.AnchoredPosition().y});
}
