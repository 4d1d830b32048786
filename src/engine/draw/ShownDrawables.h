#pragma once

#include <vector>

class DrawList;
class Drawable;

// All that are shown now, in the order in which they appeared.
const std::vector<Drawable*>& ShownDrawables();
// Lets each draw what the camera of the list sees of it.
void CollectShown(DrawList& list);
// What MeshRenderer::DrawOnce asked for in this frame.
void CollectSingleMeshes(DrawList& list);
