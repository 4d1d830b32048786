/*
 * Checks when Window waits for the screen and for how many refreshes a picture stays. Two SDL
 * functions are defined here in place of the library's, so that hasFocus and screenRate decide
 * what the window learns; the tests set these, call Window and read the outcome from
 * SDL_GL_GetSwapInterval. Both variables and WAYLAND_DISPLAY outlast a test, so each test has to
 * leave or set them as needed.
 */
#include <SDL.h>
#include <dlfcn.h>
#include <gtest/gtest.h>

#include "engine/draw/Window.h"
#include "tests/support/engine/TestClient.h"

static bool hasFocus = true;
// Pictures a second.
static int screenRate = 0;

// In place of the library's, where a window in memory never has the focus, or always in newer versions.
Uint32 SDL_GetWindowFlags(SDL_Window* window) {
    // RTLD_NEXT skips the definition in this program and finds the library's; a plain call would
    // end up here again.
    static auto* real = reinterpret_cast<decltype(&SDL_GetWindowFlags)>(dlsym(RTLD_NEXT, "SDL_GetWindowFlags"));
    constexpr Uint32 Focus = SDL_WINDOW_INPUT_FOCUS;
    return hasFocus ? real(window) | Focus : real(window) & ~Focus;
}

int SDL_GetCurrentDisplayMode(int display, SDL_DisplayMode* mode) {
    static auto* real =
        reinterpret_cast<decltype(&SDL_GetCurrentDisplayMode)>(dlsym(RTLD_NEXT, "SDL_GetCurrentDisplayMode"));
    const int fault = real(display, mode);
    mode->refresh_rate = screenRate;
    return fault;
}

TEST(Window, WaitsForTheScreenOnlyWhileThatDoesNotTakeLong) {
    TestClient client;
    ASSERT_TRUE(Window::Open({.Width = 32, .Height = 32}));
    // Moves the clock before presenting, so the picture seems to have taken that long. The checks
    // build on each other: without focus one slow picture ends the waiting, with focus one leaves
    // it on and four end it.
    auto waitsAfter = [&](double seconds) {
        client.SetClocksForward(seconds);
        Window::Present();
        return SDL_GL_GetSwapInterval() > 0;
    };
    // A scene that loads for long.
    EXPECT_TRUE(waitsAfter(1));
    hasFocus = false;
    EXPECT_TRUE(waitsAfter(0.016));
    // Covered, and seen again.
    EXPECT_FALSE(waitsAfter(1));
    EXPECT_FALSE(waitsAfter(0.016));
    hasFocus = true;
    EXPECT_TRUE(waitsAfter(0.016));
    // Behind a locked screen.
    for (int i = 0; i < 4; i++)
        waitsAfter(1);
    EXPECT_FALSE(waitsAfter(0.016));
    // Nothing tells when the lock is gone, so it tries again now and then.
    EXPECT_TRUE(waitsAfter(10));
    Window::Close();
}

TEST(Window, LeavesThePaceToScreensThatCanShowIt) {
    // A picture stays for whole refreshes close to the wanted rate: 240 / 60 is 4, and 2 at 119
    // make 16.8 ms. For 75, 144 and 165 no whole number comes close, and 0 gives no rate at all,
    // so the time is 0.
    constexpr struct {
        int Screen, Wanted, Pictures;
        double Milliseconds;
    } Cases[] = {
        {60, 60, 1, 16.7}, {240, 60, 4, 16.7}, {0, 60, 1, 0},   {59, 60, 1, 16.9}, {50, 60, 1, 20},
        {75, 60, 1, 0},    {119, 60, 2, 16.8}, {144, 60, 1, 0}, {165, 60, 1, 0},   {60, 10, 6, 100},
    };
    TestClient client;
    ASSERT_TRUE(Window::Open({.Width = 32, .Height = 32}));
    // Under Wayland the interval would be 1 even where 4 is expected, as the next test shows.
    unsetenv("WAYLAND_DISPLAY");
    for (const auto& example : Cases) {
        screenRate = example.Screen;
        const std::chrono::duration<double, std::milli> time = Window::TimeOnScreen(example.Wanted);
        EXPECT_NEAR(time.count(), example.Milliseconds, 0.1) << example.Screen;
        EXPECT_EQ(SDL_GL_GetSwapInterval(), example.Pictures) << example.Screen;
    }
    Window::Close();
}

TEST(Window, ItselfHoldsFramesUnderWayland) {
    TestClient client;
    ASSERT_TRUE(Window::Open({.Width = 32, .Height = 32}));
    setenv("WAYLAND_DISPLAY", "wayland-0", 1);
    screenRate = 120;
    const std::chrono::nanoseconds time = Window::TimeOnScreen(60);
    unsetenv("WAYLAND_DISPLAY");
    EXPECT_EQ(SDL_GL_GetSwapInterval(), 1);
    const auto start = std::chrono::steady_clock::now();
    for (int i = 0; i < 4; i++)
        Window::Present();
    // Four pictures have three gaps between them, as the first needn't wait.
    EXPECT_GE(std::chrono::steady_clock::now() - start, 3 * time);
    Window::Close();
}
