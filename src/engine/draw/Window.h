#pragma once

#include <chrono>
#include <functional>
#include <optional>
#include <string>

#include "base/ClassWide.h"
#include "base/Math.h"
#include "engine/Event.h"

struct Picture;
union SDL_Event;

struct WindowSettings {
    std::string Title = "Bellward";
    int Width = 1280;
    int Height = 720;
    // Draws in memory, without a display.
    bool IsHidden = false;
    bool IsFullScreen = false;
};

// The client's window with its graphics device. Without one everything but the picture works: sizes, measures, cameras.
class Window {
public:
    // False when no picture can be made here; the reason is in the log, and the client goes on without one.
    static bool Open(const WindowSettings& settings);
    static void Close();
    static bool IsOpen();
    // Why the last one could not open.
    static const std::string& Fault();

    // For its title bar, and where the desktop lists windows.
    static void SetIcon(const Picture& picture);

    // Hands each waiting event to `handle`.
    static void TakeEvents(const std::function<void(const SDL_Event&)>& handle);

    // In pixels, which may be smaller than the units of the desktop.
    static Vector2 Size();
    static float PixelsPerUnit();
    static float DotsPerInch();
    // Of the screen that it is on.
    static int Display();
    // The whole of it, in pixels; none where nobody sees the window.
    static std::optional<Vector2> ScreenSize();
    static bool IsFullScreen();
    static void SetResolution(int width, int height, bool fullScreen);
    // Until the window has the focus, the desktop marks it in its lists.
    static void AskForAttention();
    // The room that the desktop leaves for a window's picture; none where nothing limits it.
    static std::optional<Vector2> Room();

    static void Present();
    // How long `Present` lets each frame stay, so that this many appear a second. 0 when the screen doesn't set that
    // pace: it can't show so many equally long, isn't waited for, or doesn't tell its rate.
    static std::chrono::nanoseconds TimeOnScreen(int framesPerSecond);
    // After the graphics driver started anew, or the machine slept, everything on the device may be gone: opens it
    // again. False when that fails.
    static bool RestoreWhenLost();
    // What was drawn into a texture only once is to be drawn again.
    static ClassWide<Event<>> OnRestored;
};
