/*
 * Converts between layout units, counted down from the upper left corner, and screen places,
 * counted up from the lower left one, using each node's own scale.
 */
#include "engine/gui/GuiPlane.h"

#include "engine/draw/Screen.h"
#include "engine/gui/GuiLayout.h"

// Lower left corner of the text's box, y upwards.
static Vector2 TextCorner(const GuiNode& node) {
    Rect inner = GuiLayout::Inside(node.Place, node.Style);
    Rect onScreen = GuiPlane::ToScreen(node, inner);
    return onScreen.Min() + node.Memory->Shift.ScaledBy(node.Scale);
}

Vector2 GuiPlane::FromScreen(const GuiNode& node, Vector2 screen) {
    return {screen.x / node.Scale.x, (static_cast<float>(Screen::Height()) - screen.y) / node.Scale.y};
}

// The result starts at the lower edge: y 10 and height 20 at scale 2, on a screen 1080 high, give
// 1080 - 30 * 2 = 1020.
Rect GuiPlane::ToScreen(const GuiNode& node, const Rect& place) {
    return {place.x * node.Scale.x, static_cast<float>(Screen::Height()) - place.Max().y * node.Scale.y,
            place.width * node.Scale.x, place.height * node.Scale.y};
}

Matrix4 GuiPlane::OfText(const GuiNode& node) {
    return Matrix4::FromPose(Vector3(TextCorner(node)), Quaternion::Identity, {node.Scale.x, node.Scale.y, 1});
}

Vector2 GuiPlane::InText(const GuiNode& node, Vector2 screen) {
    Vector2 offset = screen - TextCorner(node);
    return {offset.x / node.Scale.x, offset.y / node.Scale.y};
}
