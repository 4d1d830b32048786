#pragma once

#include <cstdint>
#include <functional>

#include "engine/draw/Picture.h"

class Camera;
class DrawList;

// What the last frame cost.
struct DrawStatistics {
    int DrawCalls = 0;
    int Quads = 0;
    int TextsLaidOut = 0;
    int TextsDrawn = 0;
    int64_t BytesUploaded = 0;
};

// Draws the scene onto the screen, once a frame. Without a window cameras still give their notice.
class Drawing {
public:
    // All cameras in their order.
    static void DrawCameras();
    // One, into its target. Without a target it only gives its notice.
    static void DrawCamera(Camera& camera);
    // Draws above everything else, in pixels of the screen from the lower left.
    static void SetOverlay(std::function<void(DrawList&)> draw);
    static void DrawOverlay();
    // Brings the finished picture to the screen.
    static void Present();

    // The present state of the scene; empty without a window.
    static Picture Screenshot();
    // Of the last frame that was presented.
    static const DrawStatistics& Statistics();
};
