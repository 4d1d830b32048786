#pragma once

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Enum.h"
#include "base/Math.h"

// The controls of the match's window. Those that edit answer the new value, when there is one. Where the
// caller drops it, the field only shows.
namespace DebugFields {

// The fields take their share of it.
inline constexpr float DisplayWidth = 300;

// Answers whether it is open now.
bool DrawFoldoutButton(std::string_view text, bool& isOpen);
std::optional<std::string> DrawTextField(std::string_view label, const std::string& value);
std::optional<bool> DrawBoolField(std::string_view label, bool value);
std::optional<int32_t> DrawIntField(std::string_view label, int32_t value);
std::optional<float> DrawFloatField(std::string_view label, float value);
// The arrows stop at 0; typing does not.
std::optional<int32_t> DrawIntArrowField(std::string_view label, int32_t value);
void DrawInfo(std::string_view description, std::string_view info);
// Red while it is on, else green.
bool DrawSwitchButton(bool isOn, std::string_view textWhileOn, std::string_view textWhileOff);
void DrawSplitter();

}  // namespace DebugFields

// A list that unfolds.
class DropdownButton {
public:
    NESTED_ENUM(Direction, int32_t, Horizontal, Vertical);

    std::optional<int32_t> Draw(std::string_view text, const std::vector<std::string>& list, int32_t selected,
                                Direction direction = Direction::Vertical);

private:
    std::optional<int32_t> SharedDraw(std::string_view text, const std::vector<std::string>& list, int32_t selected);

    bool _showList = false;
    Vector2 _scrollPos;
};
