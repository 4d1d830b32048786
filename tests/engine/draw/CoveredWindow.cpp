#include <SDL.h>
#include <dlfcn.h>
#include <gtest/gtest.h>

#include "engine/draw/Window.h"
#include "tests/support/engine/TestClient.h"

static bool hasFocus = true;

// In place of the library's, where a window in memory never has the focus, or always in newer versions.
Uint32 SDL_GetWindowFlags(SDL_Window* window) {
    static auto* real = reinterpret_cast<decltype(&SDL_GetWindowFlags)>(dlsym(RTLD_NEXT, "SDL_GetWindowFlags"));
    constexpr Uint32 Focus = SDL_WINDOW_INPUT_FOCUS;
    return hasFocus ? real(window) | Focus : real(window) & ~Focus;
}

TEST(Window, WaitsForTheScreenOnlyWhileThatDoesNotTakeLong) {
    TestClient client;
    ASSERT_TRUE(Window::Open({.Width = 32, .Height = 32}));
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
    Window::Close();
    hasFocus = false;
}
