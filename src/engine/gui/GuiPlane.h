#pragma once

#include "engine/gui/GuiNode.h"

// Leads between the screen, whose origin is its lower left corner, and the GUI, which counts from the upper left.
namespace GuiPlane {

Vector2 FromScreen(const GuiNode& node, Vector2 screen);
Rect ToScreen(const GuiNode& node, const Rect& place);
// Of the node's text, see TextLayout.
Matrix4 OfText(const GuiNode& node);
Vector2 InText(const GuiNode& node, Vector2 screen);

}  // namespace GuiPlane
