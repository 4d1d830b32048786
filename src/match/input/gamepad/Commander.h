#pragma once

#include "match/input/BoardInput.h"
#include "match/input/gamepad/GamepadRecords.h"

namespace GamepadBoardInput {

// Tells what one press means where the cursor stands, or in the choice that is under way. Lives for that press.
class Commander {
public:
    Commander(const BoardInput& input, const SelectionState& selection, const CursorMemory& memory)
        : _input(input), _selection(selection), _memory(memory) {}

    Command Generate(ButtonPress button) const;

private:
    Command InChoice(ButtonPress button) const;
    Command Mulligan_GenerateCommand(ButtonPress button) const;
    Command Discard_GenerateCommand(ButtonPress button) const;
    Command Targeting_GenerateCommand(CommandType cardAction, CommandType laneAction, ButtonPress button) const;
    Command Zone_GenerateCommand(ButtonPress button) const;

    const BoardInput& _input;
    const SelectionState& _selection;
    const CursorMemory& _memory;
};

}  // namespace GamepadBoardInput
