#include "engine/device/ScreenSaver.h"

#include <cstdio>
#include <cstdlib>
#include <memory>
#include <string>

#include <gtest/gtest.h>

#include <SDL.h>

#include "tests/support/Eventually.h"

#include <X11/extensions/scrnsaver.h>

using namespace std::chrono_literals;

TEST(ScreenSaver, ComesAgainAfterItWasKeptOff) {
    // It ends with the last connection.
    std::unique_ptr<FILE, int (*)(FILE*)> server(
        popen("exec Xvfb -displayfd 1 -terminate -screen 0 64x64x24 2>/dev/null", "r"), &pclose);
    int number = 0;
    ASSERT_EQ(fscanf(server.get(), "%d", &number), 1) << "Xvfb does not start";
    setenv("DISPLAY", (":" + std::to_string(number)).c_str(), true);
    // A session bus would be asked in place of the display. Where there is none, D-Bus may start one that keeps the
    // display open for good.
    setenv("DBUS_SESSION_BUS_ADDRESS", "disabled:", true);
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "x11");
    ASSERT_EQ(SDL_InitSubSystem(SDL_INIT_VIDEO), 0) << SDL_GetError();
    SDL_Window* window = SDL_CreateWindow("", 0, 0, 64, 64, SDL_WINDOW_OPENGL);
    SDL_GLContext device = SDL_GL_CreateContext(window);

    Display* display = XOpenDisplay(nullptr);
    XSetScreenSaver(display, 1, 0, PreferBlanking, DontAllowExposures);
    auto isOn = [&] {
        XScreenSaverInfo info{};
        XScreenSaverQueryInfo(display, DefaultRootWindow(display), &info);
        return info.state == ScreenSaverOn;
    };
    ScreenSaver::Allow(false);
    EXPECT_FALSE(Eventually(isOn, 3s));
    ScreenSaver::Allow(true);
    SDL_PumpEvents();
    EXPECT_TRUE(Eventually(isOn, 10s));

    XCloseDisplay(display);
    SDL_GL_DeleteContext(device);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
    unsetenv("DISPLAY");
}
