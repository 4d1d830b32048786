#pragma once

class DrawList;

// What MeshRenderer::DrawOnce asked for in this frame.
void DrawSingleMeshes(DrawList& list);
