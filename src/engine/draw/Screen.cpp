/*
 * Answers questions about the screen from stored facts, which work without a window too. The facts
 * start from the engine's options and, while a window is open, take over its size and density once
 * a frame. Changes of resolution go to the window and into the facts at once, and `Fit` limits a
 * wanted resolution to what there is room for.
 */
#include "engine/draw/Screen.h"

#include <algorithm>

#include <SDL.h>

#include "base/ClassWide.h"
#include "engine/Engine.h"
#include "engine/FrameSystem.h"
#include "engine/draw/Window.h"

namespace {

struct Facts {
    int Width = 1280;
    int Height = 720;
    float DotsPerInch = 96;
    // Empty = the whole screen.
    Rect SafeArea;
    // For as long as there is no window.
    bool IsFullScreen = false;
};
ClassWide<Facts> screen;

// Replaces whatever an earlier run or test has set.
const FrameSystem takesOptions(FrameStep::Start, [] {
    screen->Width = Engine::Options().Width;
    screen->Height = Engine::Options().Height;
    screen->SafeArea = {};
});

// Once a frame, so that all who ask within it get the same answer.
const FrameSystem followsWindow(FrameStep::SceneChange, [] {
    // Without a window the size last set stays valid.
    if (!Window::IsOpen())
        return;
    Vector2 size = Window::Size();
    Screen::SetSize(static_cast<int>(size.x), static_cast<int>(size.y));
    screen->DotsPerInch = Window::DotsPerInch();
});

}  // namespace

int Screen::Width() {
    return screen->Width;
}

int Screen::Height() {
    return screen->Height;
}

float Screen::DotsPerInch() {
    return screen->DotsPerInch;
}

// Only the width tells whether an area was set.
Rect Screen::SafeArea() {
    if (screen->SafeArea.width > 0)
        return screen->SafeArea;
    return {0, 0, static_cast<float>(Width()), static_cast<float>(Height())};
}

bool Screen::IsFullScreen() {
    return Window::IsOpen() ? Window::IsFullScreen() : screen->IsFullScreen;
}

Screen::Resolution Screen::Own() {
    const std::optional<Vector2> size = Window::ScreenSize();
    // A hidden window is on none.
    return size ? Resolution{static_cast<int>(size->x), static_cast<int>(size->y), 0}
                : Resolution{Width(), Height(), 0};
}

// Without an open window, or when SDL names no mode, the list holds the current size, so it is
// never empty and `Fit` can take its last entry.
std::vector<Screen::Resolution> Screen::Resolutions() {
    std::vector<Resolution> resolutions;
    const int display = Window::Display();
    const int count = Window::IsOpen() ? SDL_GetNumDisplayModes(display) : 0;
    for (int i = 0; i < count; ++i) {
        SDL_DisplayMode mode;
        if (SDL_GetDisplayMode(display, i, &mode) == 0)
            resolutions.push_back({mode.w, mode.h, mode.refresh_rate});
    }
    if (resolutions.empty())
        resolutions.push_back({Width(), Height(), 60});
    // SDL lists the largest modes first.
    std::reverse(resolutions.begin(), resolutions.end());
    return resolutions;
}

void Screen::SetResolution(int width, int height, bool fullScreen) {
    if (width <= 0 || height <= 0)
        return;
    Window::SetResolution(width, height, fullScreen);
    screen->IsFullScreen = fullScreen;
    // Callers later in the same frame already see the new size. If the window came out different,
    // `followsWindow` corrects it.
    SetSize(width, height);
}

Screen::Resolution Screen::Fit(const Resolution& wanted, bool fullScreen) {
    const std::optional<Vector2> room = Window::Room();
    if (!room)
        return wanted;
    if (fullScreen) {
        // SDL shrinks the desktop when a screen changes its mode. The display refuses that while another screen shows a
        // part of the desktop.
        if (SDL_GetNumVideoDisplays() > 1)
            return Own();
        const Resolution largest = Resolutions().back();
        // Too large in one direction is enough to get the largest mode, whatever its shape.
        return wanted.Width > largest.Width || wanted.Height > largest.Height ? largest : wanted;
    }
    const auto width = static_cast<float>(wanted.Width), height = static_cast<float>(wanted.Height);
    // The same factor for both sides keeps the shape, and the 1 prevents enlarging. 1600 x 900 in
    // a room of 1000 x 700 gives 0.625, so 1000 x 562.
    const float part = std::min({1.f, room->x / width, room->y / height});
    return {static_cast<int>(width * part), static_cast<int>(height * part), wanted.Rate};
}

// At least one pixel each way, so that dividing by the size stays possible.
void Screen::SetSize(int width, int height) {
    screen->Width = std::max(1, width);
    screen->Height = std::max(1, height);
}

void Screen::SetSafeArea(const Rect& area) {
    screen->SafeArea = area;
}
