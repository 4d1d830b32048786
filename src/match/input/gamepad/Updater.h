#pragma once

#include "match/input/gamepad/Executor.h"

class GameHistoryLogItem;
class GamepadUi;

namespace GamepadBoardInput {

// Playing with a gamepad: reads the buttons once a frame and leads them to the board, the emotes or the match's log.
class Updater {
public:
    // The marks may be missing.
    Updater(BoardInput& input, Ref<GamepadUi> marks) : _input(input), _marks(marks), _executor(input) {}

    // The press that woke the gamepad does nothing.
    void Update(bool switchedToGamepad);
    const SelectionState& Selected() const { return _executor.Selected(); }

private:
    using Presses = std::vector<ButtonPress>;

    struct HistoryState {
        Ref<GameHistoryLogItem> Item;
        int32_t Index = 0;
        bool IsShowing = false;
    };

    void PlayOnBoard(const Presses& presses);
    void Inspect() const;
    void UpdateHistory(bool isShown, const Presses& presses);
    InputZone MarkedZone() const;

    BoardInput& _input;
    Ref<GamepadUi> _marks;
    Executor _executor;
    HistoryState _history;
};

}  // namespace GamepadBoardInput
