#pragma once

#include <vector>

class DrawList;
class Drawable;

// All that are shown now, in the order in which they appeared.
const std::vector<Drawable*>& ShownDrawables();
// Lets those draw that the list is for.
void CollectShown(DrawList& list);
// What MeshRenderer::DrawOnce asked for in this frame.
void CollectSingleMeshes(DrawList& list);
