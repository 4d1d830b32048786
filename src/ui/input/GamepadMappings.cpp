/*
 * Holds the tables that lead from an action to a button and from a button to an engine axis or
 * button name, and reads the engine by them. Rows are found by position alone, so their order must
 * match the enums. GetHardwareMapping and GetSelectedActionMapping choose the tables;
 * GetStickVector and IsButtonDown read single entries.
 */
#include "ui/input/GamepadMappings.h"

#include "engine/input/Gamepad.h"

namespace GamepadInput {

using enum BrannicInputAccessorType;

// Buttons in the order of ButtonType, actions in that of ActionType.

const HardwareMapping Mappings::XboxOne{
    .StickToBrannicInput = {{{"axis_x", "axis_y"}, {"axis_4", "axis_5"}}},
    .ButtonToBrannicInput = {{
        {"axis_6", Axis_Negative},
        {"axis_6", Axis_Positive},
        {"axis_7", Axis_Negative},
        {"axis_7", Axis_Positive},
        {"axis_9", Axis_Positive},
        {"axis_10", Axis_Positive},
        {"button_4", Button},
        {"button_5", Button},
        {"button_8", Button},
        {"button_9", Button},
        {"button_7", Button},
        {"button_6", Button},
        {"button_3", Button},
        {"button_1", Button},
        {"button_0", Button},
        {"button_2", Button},
    }},
};

// Stands below XboxOne because it copies it, and objects in one file are initialized from top to
// bottom.
const HardwareMapping Mappings::Switch = XboxOne;

// South is button_1 here but button_0 on XboxOne, and the triggers are plain buttons instead of
// axes.
const HardwareMapping Mappings::PS4{
    .StickToBrannicInput = {{{"axis_x", "axis_y"}, {"axis_3", "axis_6"}}},
    .ButtonToBrannicInput = {{
        {"axis_7", Axis_Negative},
        {"axis_7", Axis_Positive},
        {"axis_8", Axis_Negative},
        {"axis_8", Axis_Positive},
        {"button_6", Button},
        {"button_7", Button},
        {"button_4", Button},
        {"button_5", Button},
        {"button_10", Button},
        {"button_11", Button},
        {"button_13", Button},
        {"button_9", Button},
        {"button_3", Button},
        {"button_2", Button},
        {"button_1", Button},
        {"button_0", Button},
    }},
};

using enum ButtonType;

// The eighth entry, LBumper, belongs to TabLeft, and the thirteenth, LBumper again, to MyCemetery.
const ActionMapping Mappings::Action_Default{{
    South,
    East,
    North,
    West,
    Start,
    Select,
    LStick_Click,
    LBumper,
    RBumper,
    LTrigger,
    RTrigger,
    RBumper,
    LBumper,
    LTrigger,
    RTrigger,
    RStick_Click,
}};

// Swaps the first two entries, so Confirm is on East and Cancel on South; the rest stays equal to
// Action_Default.
const ActionMapping Mappings::Action_Switch = [] {
    ActionMapping mapping = Action_Default;
    std::swap(mapping.ActionToButton[0], mapping.ActionToButton[1]);
    return mapping;
}();

const HardwareMapping& MappingUtils::GetHardwareMapping(HardwareType type) {
    if (type == HardwareType::PS4)
        return Mappings::PS4;
    // Any type other than PS4 and Switch gets the XboxOne table.
    return type == HardwareType::Switch ? Mappings::Switch : Mappings::XboxOne;
}

const ActionMapping& MappingUtils::GetSelectedActionMapping() {
    return Mappings::Action_Default;
}

Vector2 MappingUtils::GetStickVector(const BrannicStick& stick) {
    return {Gamepad::Axis(stick.X_Axis_BrannicName), Gamepad::Axis(stick.Y_Axis_BrannicName)};
}

bool MappingUtils::IsButtonDown(const BrannicButton& button) {
    // One axis can stand for two opposite buttons: at -0.5, axis_6 of XboxOne holds DPad_Left and
    // not DPad_Right, and at 0 neither.
    switch (button.Accessor) {
        case Axis_Positive:
            return Gamepad::Axis(button.BrannicName) > 0;
        case Axis_Negative:
            return Gamepad::Axis(button.BrannicName) < 0;
        case Button:
            return Gamepad::IsButtonHeld(button.BrannicName);
        default:
            return false;
    }
}

}  // namespace GamepadInput
