#pragma once

#include "match/board/BoardState.h"
#include "match/board/CommandStates.h"
#include "match/board/targeting/TargetingInputController.h"
#include "match/input/InputCommand.h"
#include "match/input/pointer/RawInput.h"

// What follows when a card is let go, or a target is pressed.

// Where the pointer is.
struct DropPlace {
    BoardContext Board = {};
    CardNetUid Card = {};
};

// `ClearState` when the card goes back.
InputCommandType QueryEndOfDragInputCommandType(const CcgRpc::CardCommandState& state, const DropPlace& place,
                                                bool isAnimating);
// `None` when the aiming goes on.
InputCommandType QueryEndOfTargetingInputCommandType(const CcgRpc::CardCommandState& state, const DropPlace& place);
TargetingContext DecideTargetingContextForInputCommandType(InputCommandType command);

CcgRpc::BoardLaneTarget GetCurrentLaneTarget(const BoardContext& board);

// A place in one of the player's own lanes.
struct LaneSlot {
    int32_t LaneIndex;
    int32_t PositionIndex;
};
// Pointing at the opponent's half of a lane means the own half.
LaneSlot SlotUnderPointer(const BoardContext& board);

// True when the press began on another card: a target counts only when it began there, or on no card at all.
bool TargetingInput_ShouldDropInputToPreventUserMistakes(const RawInput& raw);

// The card itself follows the pointer; others stay and aim with the arc.
bool IsCarried(const CcgRpc::CardCommandState& state);
