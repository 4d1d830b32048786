#pragma once

#include "engine/gui/GuiNode.h"

// Finds the places of all that one pass has asked for.
namespace GuiLayout {

// An area that covers the screen, with everything in it.
void Arrange(GuiNode& screen);

// Room for the bar of a scroll view.
inline constexpr float BarWidth = 10;
// The square of a toggle, left of its text.
inline constexpr float MarkSize = 14;

// A list that is longer than its view by less than this needs no bar.
inline constexpr float Tolerance = 0.5f;

// A place without its padding.
Rect Inside(const Rect& place, const GuiStyle& style);

}  // namespace GuiLayout
