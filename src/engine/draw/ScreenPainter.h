#pragma once

#include <deque>

#include "engine/draw/CameraSight.h"

// Brings what the cameras see onto the screen. A processor paints slowly, and most of a picture looks like the one
// before: then only what changes is painted anew, between pictures of what rests below and above it.
class ScreenPainter {
public:
    // Draws the sights from `first` on, which hides all before it.
    static void Paint(const std::deque<CameraSight>& sights, size_t first);
    // Draws over all that, until the next frame.
    static void PaintOver(const DrawView& view, DrawList& list);
    // Brings the picture into the window.
    static void Finish();
    // For a frame in which no camera draws.
    static void PaintNothing();
    // The screen's framebuffer.
    static void Bind();
};
