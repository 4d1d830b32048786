#pragma once

#include <vector>

class DrawList;
struct GuiNode;

// Draws what was arranged, above everything else.
void PaintGui(const std::vector<GuiNode*>& nodes, DrawList& list);
