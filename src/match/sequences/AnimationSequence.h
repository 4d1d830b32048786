#pragma once

#include "engine/Component.h"
#include "match/board/ActionSequenceInstance.h"

class BoardState;

// Shows every item of one history type. One object serves the whole match, so the state of a run lives in its routine.
// The translator finds all described classes below this one by itself.
class AnimationSequence : public Component {
    DESCRIBED(AnimationSequence, Component)

public:
    virtual CcgRpc::HistoryType GetHistoryType() const = 0;
    // False for an item that only changes state: it is applied right after the one before it and never executed.
    virtual bool RequiresCoroutine(const MatchLogAnimationData&) const { return true; }
    // Items that follow each other and differ only in their cards and players are then shown as one.
    virtual bool CanBeMerged() const { return false; }

    virtual Routine Execute(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) = 0;
    // The item's end state, without animation; after `Execute`.
    virtual void UpdateState(const MatchLogAnimationData&, BoardState&) {}
};

// Most sequences are no more than their `Execute`. Its body follows, and may use `data` and `board`:
//
//     SEQUENCE(SequenceFullCardRefresh, ACTION_FULL_CARD_REFRESH) {
//         FullCardRefresh(*data, *board);
//         co_await NextFrame();
//     }
//
#define SEQUENCE(T, historyType) SEQUENCE_CLASS(T, historyType, )
// A sequence that `CanBeMerged`.
#define MERGED_SEQUENCE(T, historyType) \
    SEQUENCE_CLASS(T, historyType, bool CanBeMerged() const override { return true; })
// A sequence that only runs a routine which it shares with others.
#define ONE_STEP_SEQUENCE(T, historyType, ...) \
    SEQUENCE(T, historyType) {                 \
        return __VA_ARGS__;                    \
    }

// clang-format off
#define SEQUENCE_CLASS(T, historyType, members) \
    class T : public AnimationSequence {        \
        SEQUENCE_MEMBERS(T, historyType)        \
        members                                 \
    };                                          \
    DESCRIBE(T) {}                              \
    Routine T::Execute([[maybe_unused]] Ptr<MatchLogAnimationData> data, [[maybe_unused]] Ref<BoardState> board)
// clang-format on

// For a class that has more to say.
#define SEQUENCE_MEMBERS(T, historyType)                  \
    DESCRIBED(T, AnimationSequence)                       \
    CcgRpc::HistoryType GetHistoryType() const override { \
        return CcgRpc::historyType;                       \
    }                                                     \
    Routine Execute(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) override;
