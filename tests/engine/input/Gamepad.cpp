/*
 * Attaches a virtual SDL controller, sets its sticks and buttons, and checks what Gamepad answers
 * for axis and button names. Without a controller, before and after, an axis reads 0.
 */
#include "engine/input/Gamepad.h"

#include <SDL.h>
#include <gtest/gtest.h>

TEST(Gamepad, ReadsTheFirstControllerByName) {
    EXPECT_EQ(Gamepad::Axis("axis_x"), 0);
    int device = SDL_JoystickAttachVirtual(SDL_JOYSTICK_TYPE_GAMECONTROLLER, SDL_CONTROLLER_AXIS_MAX,
                                           SDL_CONTROLLER_BUTTON_MAX, 0);
    ASSERT_GE(device, 0) << SDL_GetError();
    SDL_Joystick* joystick = SDL_JoystickOpen(device);
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_LEFTY, -32767);
    // 3000 of 32767 is about 0.09, little enough to count as rest.
    SDL_JoystickSetVirtualAxis(joystick, SDL_CONTROLLER_AXIS_RIGHTX, 3000);
    SDL_JoystickSetVirtualButton(joystick, SDL_CONTROLLER_BUTTON_B, 1);
    SDL_JoystickSetVirtualButton(joystick, SDL_CONTROLLER_BUTTON_DPAD_UP, 1);

    EXPECT_EQ(Gamepad::Axis("axis_y"), -1);
    EXPECT_EQ(Gamepad::Axis("axis_4"), 0) << "a resting stick";
    // The pad's up button is read as a full axis.
    EXPECT_EQ(Gamepad::Axis("axis_7"), 1);
    EXPECT_TRUE(Gamepad::IsButtonHeld("button_1"));
    EXPECT_FALSE(Gamepad::IsButtonHeld("button_0"));
    // A number without a button reads as not held.
    EXPECT_FALSE(Gamepad::IsButtonHeld("button_99"));

    SDL_JoystickClose(joystick);
    SDL_JoystickDetachVirtual(device);
    EXPECT_EQ(Gamepad::Axis("axis_y"), 0);
}
