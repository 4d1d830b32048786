#pragma once

#include <SDL.h>
#include <gtest/gtest.h>

#include "tests/support/engine/TestClient.h"
#include "ui/PlatformUtils.h"
#include "ui/settings/SettingsManager.h"

// A gamepad in the player's hands, with the console test on. It leads through the menus, too.
class TestGamepad {
public:
    explicit TestGamepad(TestClient& client)
        : _client(client),
          _device(SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                            SDL_CONTROLLER_BUTTON_MAX, 0)),
          _joystick(SDL_JoystickOpen(_device)) {
        EXPECT_TRUE(_joystick) << SDL_GetError();
        // Also where pictures are drawn in memory, in no window that could have focus.
        SDL_SetHint(SDL_HINT_JOYSTICK_ALLOW_BACKGROUND_EVENTS, "1");
        if (auto settings = SettingsManager::Instance())
            settings->SetIsSwitchPrototypeTest(true);
        *PlatformUtils::IsSwitchPrototypeTest = *SettingsManager::LetsGamepadsLead = true;
    }
    TestGamepad(const TestGamepad&) = delete;
    ~TestGamepad() {
        SDL_JoystickClose(_joystick);
        SDL_JoystickDetachVirtual(_device);
    }

    // The first press only tells the client that a gamepad is in use.
    void Wake() { Press(SDL_CONTROLLER_BUTTON_Y); }

    // Without a frame.
    void Hold(SDL_GameControllerButton button) { SDL_JoystickSetVirtualButton(_joystick, button, 1); }
    void Release(SDL_GameControllerButton button) { SDL_JoystickSetVirtualButton(_joystick, button, 0); }
    // From -1 to 1.
    void Push(SDL_GameControllerAxis axis, float value) {
        SDL_JoystickSetVirtualAxis(_joystick, axis, static_cast<Sint16>(value * 32767));
    }

    // Down and up again, in two frames.
    void Press(SDL_GameControllerButton button) {
        Hold(button);
        _client.Step();
        Release(button);
        _client.Step();
    }

private:
    TestClient& _client;
    int _device;
    SDL_Joystick* _joystick;
};
