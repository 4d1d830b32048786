#pragma once

#include <string_view>

// The first game controller. Its parts have the numbers that such devices usually have; unknown names read as 0 and not
// held.
namespace Gamepad {

// -1 to 1. "axis_x" and "axis_y" are the left stick, "axis_4" and "axis_5" the right one, both below 0 when pushed up
// or left; "axis_6" and "axis_7" the cross, above 0 to the right and up; "axis_9" and "axis_10" the triggers.
float Axis(std::string_view name);
// "button_0" to "button_9": south, east, west, north, left and right shoulder, select, start, left and right stick.
bool IsButtonHeld(std::string_view name);
// Whether any button, stick or trigger is moved. False until somebody has asked for a certain one: before that,
// controllers are not listened to.
bool IsInUse();

}  // namespace Gamepad
