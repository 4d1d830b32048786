#include "engine/draw/Window.h"

#include <algorithm>
#include <cstdlib>
#include <string_view>
#include <thread>
#include <utility>

#include <SDL.h>
#include <epoxy/gl.h>

#include "base/Log.h"
#include "base/Stopwatch.h"
#include "engine/device/DisplayFaults.h"
#include "engine/draw/Atlas.h"
#include "engine/draw/DeviceTextures.h"
#include "engine/draw/DrawBatches.h"
#include "engine/draw/GraphicsDevice.h"
#include "engine/draw/PostEffects.h"
#include "engine/draw/ScreenBuffer.h"
#include "engine/draw/ShaderProgram.h"
#include "engine/draw/ShadowMap.h"
#include "engine/draw/SystemPicture.h"

namespace {

struct OpenedWindow {
    WindowSettings Settings;
    SDL_Window* Window = nullptr;
    SDL_GLContext Device = nullptr;
    // How many pictures of the screen a frame lasts at least; 0 = nothing waits for the screen, -1 = not known yet.
    int SwapInterval = -1;
    // What the machine had slept when the device was opened.
    std::chrono::nanoseconds SleptBefore{0};
    std::chrono::nanoseconds PresentedAt{0};
    // One after the other.
    int LongWaits = 0;
    // After too many: the earliest moment from which a window with the focus waits for the screen again.
    std::optional<std::chrono::nanoseconds> WaitsAgainAt;
    // How long `Present` itself lets a frame stay where the screen doesn't, and when it showed the last one.
    std::chrono::nanoseconds Hold{0};
    std::chrono::steady_clock::time_point ShownAt;
    // What Window::Room found when the window last was no full screen.
    std::optional<Vector2> Room;
    std::string Fault;
};

OpenedWindow& Opened() {
    static OpenedWindow state;
    return state;
}

void ChooseDevice() {
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_CORE);
    SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 24);
    SDL_GL_SetAttribute(SDL_GL_DOUBLEBUFFER, 1);
}

bool StartVideo(bool isHidden) {
    bool hasDisplay = std::getenv("DISPLAY") || std::getenv("WAYLAND_DISPLAY");
    // A display that refuses must not lead to a window that nobody sees.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, isHidden || !hasDisplay ? "offscreen" : "x11,wayland");
    // The screen goes dark as everywhere, until Device::SetSleepTimeout.
    SDL_SetHint(SDL_HINT_VIDEO_ALLOW_SCREENSAVER, "1");
    // The press that brings the window back is meant for what lies there, as in other programs.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    // Else a long text that an input method is composing comes in pieces.
    SDL_SetHint(SDL_HINT_IME_SUPPORT_EXTENDED_TEXT, "1");
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0)
        return false;
    // After SDL, whose own answer would end the client.
    DisplayFaults::Outlive();
    return true;
}

Uint32 FlagsFor(const WindowSettings& settings) {
    Uint32 flags = SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI;
    if (settings.IsHidden)
        flags |= SDL_WINDOW_HIDDEN;
    if (settings.IsFullScreen)
        flags |= SDL_WINDOW_FULLSCREEN_DESKTOP;
    return flags;
}

void SetSwapInterval(int pictures) {
    if (pictures != Opened().SwapInterval)
        Opened().SwapInterval = SDL_GL_SetSwapInterval(pictures) == 0 ? pictures : 0;
}

std::chrono::nanoseconds TimeSlept() {
    return MonotonicClock::NowWithSleep() - MonotonicClock::Now();
}

// NVIDIA's driver loses the pictures on the device while the machine sleeps, and doesn't tell.
bool WasLostInSleep() {
    return TimeSlept() - Opened().SleptBefore > std::chrono::seconds(1) &&
           std::string_view(reinterpret_cast<const char*>(glGetString(GL_VENDOR))).starts_with("NVIDIA");
}

bool OpenDevice() {
    OpenedWindow& state = Opened();
    // All that is drawn needs no more than 3.1, the newest that small graphics processors have.
    for (int minor : {3, 1}) {
        SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, minor);
        if (state.Window && !state.Device)
            state.Device = SDL_GL_CreateContext(state.Window);
    }
    if (!state.Device) {
        state.Fault = SDL_GetError();
        Log::Warning("No picture can be shown here: " + state.Fault);
        Window::Close();
        return false;
    }
    state.SleptBefore = TimeSlept();
    GraphicsDevice::Read();
    Atlas::Open();
    // Waiting for the screen would only slow down what nobody sees.
    SetSwapInterval(state.Settings.IsHidden ? 0 : 1);
    return true;
}

// With everything that lies on it.
void CloseDevice() {
    OpenedWindow& state = Opened();
    if (!state.Device)
        return;
    ScreenBuffer::Close();
    ShadowMap::Close();
    PostEffects::Close();
    DrawBatches::Close();
    ShaderProgram::Clear();
    Atlas::Close();
    DeviceTextures::DeviceWasLost();
    SDL_GL_DeleteContext(std::exchange(state.Device, nullptr));
    state.SwapInterval = -1;
}

void HoldLastFrame() {
    OpenedWindow& state = Opened();
    if (state.Hold.count() == 0)
        return;
    // The device draws the next one meanwhile.
    glFlush();
    state.ShownAt = std::max(state.ShownAt + state.Hold, std::chrono::steady_clock::now());
    std::this_thread::sleep_until(state.ShownAt);
}

// Many desktops show a window that is covered or behind a locked screen only once a second. A match that waited for
// that would fall behind its host.
void WaitOnlyWhileSeen() {
    using namespace std::chrono_literals;
    OpenedWindow& state = Opened();
    const bool hasFocus = SDL_GetWindowFlags(state.Window) & SDL_WINDOW_INPUT_FOCUS;
    const std::chrono::nanoseconds now = MonotonicClock::Now(), wait = now - std::exchange(state.PresentedAt, now);
    state.LongWaits = wait > (hasFocus ? 800ms : 100ms) ? state.LongWaits + 1 : 0;
    // Behind a lock, the window keeps the focus. A scene that loads takes as long, but not frame after frame.
    if (state.SwapInterval > 0 && state.LongWaits > (hasFocus ? 3 : 0)) {
        // Nothing tells when the lock is gone.
        state.WaitsAgainAt = hasFocus ? now + 10s : now;
        SetSwapInterval(0);
    } else if (hasFocus && state.WaitsAgainAt && now >= *state.WaitsAgainAt) {
        state.WaitsAgainAt.reset();
        SetSwapInterval(1);
    }
}

struct Borders {
    int Top = 0, Left = 0, Bottom = 0, Right = 0;

    explicit Borders(SDL_Window* window) { SDL_GetWindowBordersSize(window, &Top, &Left, &Bottom, &Right); }
};

void SetSizeInPixels(SDL_Window* window, int width, int height) {
    const float pixels = Window::PixelsPerUnit();
    SDL_SetWindowSize(window, RoundToInt(static_cast<float>(width) / pixels),
                      RoundToInt(static_cast<float>(height) / pixels));
}

// A window grows from its upper left corner, and would reach beyond the edge of the screen.
void PlaceOnScreen(SDL_Window* window, int display) {
    SDL_Rect room;
    if (SDL_GetDisplayUsableBounds(display, &room) != 0)
        return;
    int width = 0, height = 0;
    SDL_GetWindowSize(window, &width, &height);
    const Borders borders(window);
    // The title bar stays in reach of one that is too large.
    SDL_SetWindowPosition(window, room.x + std::max(borders.Left, (room.w - width) / 2),
                          room.y + std::max(borders.Top, (room.h - height) / 2));
}

}  // namespace

ClassWide<Event<>> Window::OnRestored;

bool Window::Open(const WindowSettings& settings) {
    Close();
    OpenedWindow& state = Opened();
    state.Settings = settings;
    if (StartVideo(settings.IsHidden)) {
        ChooseDevice();
        state.Window = SDL_CreateWindow(settings.Title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                                        settings.Width, settings.Height, FlagsFor(settings));
        if (PixelsPerUnit() != 1)
            SetSizeInPixels(state.Window, settings.Width, settings.Height);
    }
    return OpenDevice();
}

void Window::Close() {
    CloseDevice();
    if (SDL_Window* window = std::exchange(Opened().Window, nullptr))
        SDL_DestroyWindow(window);
}

bool Window::IsOpen() {
    return Opened().Device != nullptr;
}

const std::string& Window::Fault() {
    return Opened().Fault;
}

void Window::SetIcon(const Picture& picture) {
    if (IsOpen())
        SDL_SetWindowIcon(Opened().Window, SystemPicture(picture).Surface());
}

void Window::TakeEvents(const std::function<void(const SDL_Event&)>& handle) {
    SDL_Event event;
    while (IsOpen() && SDL_PollEvent(&event))
        handle(event);
}

Vector2 Window::Size() {
    int width = 0, height = 0;
    if (Opened().Window)
        SDL_GL_GetDrawableSize(Opened().Window, &width, &height);
    return {static_cast<float>(width), static_cast<float>(height)};
}

float Window::PixelsPerUnit() {
    int width = 0;
    if (Opened().Window)
        SDL_GetWindowSize(Opened().Window, &width, nullptr);
    return width > 0 ? Size().x / static_cast<float>(width) : 1;
}

int Window::Display() {
    return Opened().Window ? SDL_GetWindowDisplayIndex(Opened().Window) : -1;
}

std::optional<Vector2> Window::ScreenSize() {
    if (!Opened().Window || Opened().Settings.IsHidden)
        return std::nullopt;
    SDL_DisplayMode mode;
    // Wayland tells the desktop's size in units, but lists modes in pixels, the screen's own first.
    const bool isWayland = std::string_view(SDL_GetCurrentVideoDriver()) == "wayland";
    if ((isWayland ? SDL_GetDisplayMode(Display(), 0, &mode) : SDL_GetDesktopDisplayMode(Display(), &mode)) != 0)
        return std::nullopt;
    return Vector2(static_cast<float>(mode.w), static_cast<float>(mode.h));
}

float Window::DotsPerInch() {
    float dots = 0;
    constexpr float Usual = 96;
    return IsOpen() && SDL_GetDisplayDPI(Display(), &dots, nullptr, nullptr) == 0 && dots > 0 ? dots : Usual;
}

bool Window::IsFullScreen() {
    return Opened().Window && SDL_GetWindowFlags(Opened().Window) & SDL_WINDOW_FULLSCREEN;
}

void Window::SetResolution(int width, int height, bool fullScreen) {
    SDL_Window* window = Opened().Window;
    if (!window)
        return;
    // With its new size, the window may lie on the next screen.
    const int display = Display();
    const Vector2 size(static_cast<float>(width), static_cast<float>(height));
    SDL_DisplayMode wanted{0, width, height, 0, nullptr}, nearest;
    // A screen that has changed its mode shows no other window, so the game's hides as soon as it loses the focus.
    if (fullScreen && ScreenSize() == size) {
        SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN_DESKTOP);
        return;
    }
    SDL_SetWindowFullscreen(window, 0);
    // A maximised one keeps its size.
    SDL_RestoreWindow(window);
    SetSizeInPixels(window, width, height);
    if (!fullScreen)
        return PlaceOnScreen(window, display);
    if (SDL_GetClosestDisplayMode(display, &wanted, &nearest))
        SDL_SetWindowDisplayMode(window, &nearest);
    SDL_SetWindowFullscreen(window, SDL_WINDOW_FULLSCREEN);
}

void Window::AskForAttention() {
    if (IsOpen())
        SDL_FlashWindow(Opened().Window, SDL_FLASH_UNTIL_FOCUSED);
}

std::optional<Vector2> Window::Room() {
    OpenedWindow& state = Opened();
    SDL_Rect room;
    if (!state.Window || state.Settings.IsHidden || SDL_GetDisplayUsableBounds(Display(), &room) != 0)
        return std::nullopt;
    // A full screen has no borders, and one in another mode hides how large the desktop is.
    if (state.Room && IsFullScreen())
        return state.Room;
    const Borders borders(state.Window);
    state.Room = Vector2(static_cast<float>(room.w - borders.Left - borders.Right),
                         static_cast<float>(room.h - borders.Top - borders.Bottom)) *
                 PixelsPerUnit();
    return state.Room;
}

void Window::Present() {
    if (!IsOpen())
        return;
    HoldLastFrame();
    SDL_GL_SwapWindow(Opened().Window);
    WaitOnlyWhileSeen();
}

std::chrono::nanoseconds Window::TimeOnScreen(int framesPerSecond) {
    OpenedWindow& state = Opened();
    state.Hold = {};
    if (state.SwapInterval <= 0)
        return {};
    SDL_DisplayMode screen;
    if (SDL_GetCurrentDisplayMode(Display(), &screen) != 0 || screen.refresh_rate <= 0) {
        SetSwapInterval(1);
        return {};
    }
    // Screens tell whole numbers: 59 stands for 59.94.
    const int pictures = std::max((screen.refresh_rate + 1) / framesPerSecond, 1);
    // A screen of 144 pictures a second cannot show each of 60 frames equally long.
    if (screen.refresh_rate > pictures * framesPerSecond + 1) {
        SetSwapInterval(1);
        return {};
    }
    const auto time = std::chrono::nanoseconds(std::chrono::seconds(pictures)) / screen.refresh_rate;
    // Under Wayland, drivers wait for the next picture only, and Xwayland takes 17 ms for each further one.
    if (pictures > 1 && std::getenv("WAYLAND_DISPLAY"))
        state.Hold = time;
    SetSwapInterval(state.Hold.count() > 0 ? 1 : pictures);
    return time;
}

bool Window::RestoreWhenLost() {
    const bool canTell = epoxy_gl_version() >= 45 || epoxy_has_gl_extension("GL_KHR_robustness");
    const bool wasReset = canTell && glGetGraphicsResetStatus() != GL_NO_ERROR;
    if (!wasReset && !WasLostInSleep())
        return true;
    Log::Warning("The graphics device was lost; it is opened again.");
    CloseDevice();
    if (!OpenDevice())
        return false;
    (*OnRestored)();
    return true;
}
