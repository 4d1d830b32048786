#pragma once

#include "match/input/BoardInput.h"
#include "match/input/gamepad/GamepadRecords.h"

namespace GamepadBoardInput {

// Carries commands out: moves the cursor, begins and steers choices, and answers the host.
class Executor {
public:
    explicit Executor(BoardInput& input) : _input(input) {}

    const SelectionState& Selected() const { return _selected; }
    const CursorMemory& Memory() const { return _memory; }

    void Execute(const Command& command);
    // Ends a choice whose list has gone, and begins the one that the held list leaves no way around.
    void FollowCommandList();

private:
    void MoveCursor(const Cursor& to, BoardInput::IdleOptions idle);
    void EndChoice();
    void Decide(const Command& command);

    void ForceMulligan();
    void FocusMulliganCard() const;
    void ForceChoice(const CcgRpc::CardCommandState& question);
    void BeginChoice(SelectionContext choice);
    void Board_ChooseTarget(CardNetUid card);
    void Support_Ability(CardNetUid card);
    void ExecuteCommand_PlayCard(const CcgRpc::CardCommandState& state, bool isForced);
    void PlayWithoutAim(const CcgRpc::CardCommandState& state);
    void ExecuteCommand_FullLaneDiscard(CardNetUid card, BoardLaneMask::Bit lane);
    void Action_Play_Lane(const ActionPayload& play);
    void HighlightValidCardsAndLanes() const;

    BoardInput& _input;
    SelectionState _selected;
    CursorMemory _memory;
    // The revision of the command list that the choice belongs to.
    uint32_t _listRevision = 0;
};

}  // namespace GamepadBoardInput
