#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "base/Math.h"

// What the immediate GUI shows, as it was arranged in the last frame.
namespace TestGui {

// In the order of drawing. Buttons stand in brackets, in round ones while they are disabled.
std::vector<std::string> Texts();
// The middle of the first control with this text, for TestClient::Click.
Vector2 PlaceOf(std::string_view text);

}  // namespace TestGui
