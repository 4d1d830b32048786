#pragma once

#include "match/sequences/AnimationSequence.h"

// A sequence that only runs a routine which it shares with others. The routine's call may use `data` and `board`.
#define ONE_STEP_SEQUENCE(T, historyType, ...)                                   \
    SEQUENCE(T, historyType)                                                     \
    Routine T::Execute(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) { \
        return __VA_ARGS__;                                                      \
    }
