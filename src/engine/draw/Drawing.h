#pragma once

#include <cstdint>
#include <functional>
#include <string>

#include "engine/draw/Picture.h"

class DrawList;
union SDL_Event;

struct WindowSettings {
    std::string Title;
    int Width = 1280;
    int Height = 720;
    // Draws in memory, without a display.
    bool IsHidden = false;
    bool IsFullScreen = false;
};

// What the last frame cost.
struct DrawStatistics {
    int DrawCalls = 0;
    int Quads = 0;
    int TextsLaidOut = 0;
    int TextsDrawn = 0;
    int64_t BytesUploaded = 0;
};

// The client's window and graphics device. Without them everything but the picture works: sizes, measures, cameras.
class Drawing {
public:
    // False when no picture can be made here; the reason is in the log, and the client goes on without one.
    static bool Open(const WindowSettings& settings);
    static void Close();
    static bool IsOpen();

    // Hands each waiting event of the window to `handle`; answers false once the window was closed.
    static bool TakeEvents(const std::function<void(const SDL_Event&)>& handle);

    // All cameras in their order, then what lies over them, then shows the picture.
    static void DrawFrame();
    // Draws above all cameras, in pixels of the screen from the lower left.
    static void SetOverlay(std::function<void(DrawList&)> draw);

    // The last frame; empty without a window.
    static Picture Screenshot();
    static const DrawStatistics& Statistics();

    // Facts about the graphics device; 0 and empty without one.
    struct DeviceFacts {
        std::string Name;
        std::string Vendor;
        int VendorId = 0;
        int DeviceId = 0;
        int MemoryInMegabytes = 0;
    };
    static const DeviceFacts& Device();
};
