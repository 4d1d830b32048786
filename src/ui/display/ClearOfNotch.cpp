#include "ui/display/ClearOfNotch.h"

#include <algorithm>

#include "engine/SceneObject.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"

DESCRIBE(ClearOfNotch, _marginOfParent);

void ClearOfNotch::EachFrame() {
    const Rect safe = Screen::SafeArea();
    const auto width = static_cast<float>(Screen::Width());
    const Vector2 covered(safe.x / width, 1 - safe.Max().x / width);
    const Ref<Canvas> canvas = Canvas::Of(Object());
    if (covered == _covered || !canvas)
        return;
    _covered = covered;
    auto& own = Rectangle::Of(*this);
    const float place = own.AnchoredPosition().x, size = own.SizeDelta().x, pivot = own.Pivot().x;
    if (!_usualEdges)
        _usualEdges = Vector2(place - size * pivot, place + size * (1 - pivot));
    auto [left, right] = std::pair(_usualEdges->x, _usualEdges->y);
    const float unit = canvas->Rectangle().Width();
    if (own.AnchorMin().x == 0)
        left = std::max(left, covered.x * unit - _marginOfParent);
    if (own.AnchorMax().x == 1)
        right = std::min(right, _marginOfParent - covered.y * unit);
    own.SetSizeDelta({right - left, own.SizeDelta().y});
    own.SetAnchoredPosition({left + (right - left) * pivot, own.AnchoredPosition().y});
}
