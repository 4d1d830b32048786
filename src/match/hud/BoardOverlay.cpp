/*
 * Projects the board's origin and a point one unit along x through the main camera, then moves and
 * scales its rectangle to match, unless nothing has changed since the last time.
 */
#include "match/hud/BoardOverlay.h"

#include "engine/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Rectangle.h"

DESCRIBE(BoardOverlay) {}

void BoardOverlay::Follow() {
    Ref<Camera> camera = Camera::Main();
    Ref<Canvas> canvas = Canvas::Of(Object());
    if (!camera || !canvas)
        return;
    Vector3 origin = camera->WorldToScreen({});
    float pixelsPerUnit = camera->WorldToScreen({1, 0, 0}).x - origin.x;
    Vector3 seenAt = Vector3(origin.x, origin.y, pixelsPerUnit) / canvas->ScaleFactor();
    if (seenAt == _shownAt)
        return;
    _shownAt = seenAt;
    Rectangle& rectangle = Rectangle::Of(*this);
    rectangle.SetAnchors({}, {});
    rectangle.SetAnchoredPosition({seenAt.x, seenAt.y});
    // Children are laid out at 40 units per board unit, so a board unit that is 80 canvas units
    // long gives a scale of 2.
    float scale = seenAt.z / UnitsPerBoardUnit;
    rectangle.SetLocalScale({scale, scale, 1});
}
