#pragma once

#include "match/input/BoardInput.h"
#include "match/input/InputCommand.h"
#include "match/input/pointer/GestureEnds.h"
#include "match/input/pointer/InputState.h"
#include "match/input/pointer/RawInput.h"

// Tells what one frame of the pointer means in the state that the input is in. Lives for that frame.
class Gestures {
public:
    Gestures(const BoardInput& input, const RawInput& raw, const InputState& state)
        : _input(input), _raw(raw), _state(state) {}

    InputCommand DuringMulligan() const;
    // Spectators may act, too: they are shown the questions, and answer none.
    InputCommand DuringPlay(bool mayAct, float castDepth) const;

    // What would follow if the gesture ended here.
    InputCommandType EndOfDrag() const;
    InputCommandType EndOfTargeting() const;
    // The pointer has rested long enough on the focused card, which is not shown large yet.
    bool IsPreviewDue(const Ref<Card3D>& card) const;

private:
    InputCommand Mulligan_GenerateInputCommand() const;
    InputCommand WithoutGesture(bool mayAct, bool isPlaying, float castDepth) const;
    InputCommand Default_TestForForcedStates() const;
    InputCommand Default_GenerateInputCommand_Focus() const;

    // A finger that looks through the hand takes no card.
    bool SlidesAlongHand(const Ref<Card3D>& card) const;
    InputCommand HandFocus_GenerateInputCommand_Drag() const;
    InputCommand HandFocus_GenerateCommand_FocusChange() const;
    InputCommand BoardFocus_GenerateInputCommand_Action() const;
    InputCommand BoardFocus_GenerateInputCommand_Preview() const;
    InputCommand AvatarFocus_GenerateInputCommand() const;

    InputCommand Dragging_GenerateInputCommand() const;
    InputCommand TargetSelection_GenerateInputCommand() const;
    InputCommand Betraying_GenerateInputCommand() const;
    InputCommand Discarding_GenerateInputCommand() const;

    CardNetUid Focus() const { return _state.FocusContext.FocusCardId; }
    CardNetUid Source() const { return _state.CommandContext.SourceCardId; }
    bool IsDragEnding() const;
    bool IsSlidBackIntoHand(const Ref<Card3D>& card) const;
    // Why the gesture with that card comes to nothing.
    InputErrorType GuessError(const Ref<Card3D>& card) const;

    const BoardInput& _input;
    const RawInput& _raw;
    const InputState& _state;
};
