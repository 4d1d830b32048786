#pragma once

#include <array>
#include <string_view>

#include "base/Enum.h"
#include "base/Math.h"

// Which axes and buttons of the engine stand for the parts of a gamepad, and which of these parts does what.
namespace GamepadInput {

ENUM(HardwareType, int32_t, Xbox, PS4, Switch);
ENUM(ButtonType, int32_t, DPad_Left, DPad_Right, DPad_Down, DPad_Up, LTrigger, RTrigger, LBumper, RBumper, LStick_Click,
     RStick_Click, Start, Select, North, East, South, West, Count, Invalid = Count);
ENUM(StickType, int32_t, Left, Right, Count, Invalid = Count);
// Actions of menus and of matches share buttons: the screen that asks knows which it means.
ENUM(ActionType, int32_t, Confirm, Cancel, Advance, Inspect, Options, Friends, TooltipMode, TabLeft, TabRight, PageLeft,
     PageRight, UseRing, MyCemetery, OtherCemetery, History, MuteEmotes, ActionCount);

ENUM(BrannicInputAccessorType, int32_t, None, Axis_Positive, Axis_Negative, Button);

struct BrannicStick {
    std::string_view X_Axis_BrannicName;
    std::string_view Y_Axis_BrannicName;
};

struct BrannicButton {
    std::string_view BrannicName;
    BrannicInputAccessorType Accessor = BrannicInputAccessorType::None;
};

template <class T, class Index>
using ArrayOf = std::array<T, static_cast<size_t>(Index::Count)>;

struct HardwareMapping {
    ArrayOf<BrannicStick, StickType> StickToBrannicInput;
    ArrayOf<BrannicButton, ButtonType> ButtonToBrannicInput;
};

struct ActionMapping {
    std::array<ButtonType, static_cast<size_t>(ActionType::ActionCount)> ActionToButton;
};

namespace Mappings {
extern const HardwareMapping XboxOne;
extern const HardwareMapping Switch;
extern const HardwareMapping PS4;
extern const ActionMapping Action_Default;
// Confirm and cancel have changed places.
extern const ActionMapping Action_Switch;
}  // namespace Mappings

namespace MappingUtils {

// All pads are read as this one; the engine gives them the same names.
constexpr HardwareType GetHardwareTypeForCurrentPlatform() {
    return HardwareType::Xbox;
}
const HardwareMapping& GetHardwareMapping(HardwareType type);
const ActionMapping& GetSelectedActionMapping();

Vector2 GetStickVector(const BrannicStick& stick);
// A trigger counts as soon as it moves.
bool IsButtonDown(const BrannicButton& button);

}  // namespace MappingUtils

}  // namespace GamepadInput
