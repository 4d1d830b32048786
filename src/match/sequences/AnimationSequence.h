#pragma once

#include "engine/Component.h"
#include "match/board/ActionSequenceInstance.h"

class BoardState;

// Shows every item of one history type. One object serves the whole match, so the state of a run lives in its routine.
// The translator finds all described classes below this one by itself:
//
//     SEQUENCE(SequenceCardHeal, ACTION_HEAL);
//     Routine SequenceCardHeal::Execute(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) { ... }
//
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

// clang-format off
#define SEQUENCE(T, historyType)           \
    class T : public AnimationSequence {   \
        SEQUENCE_MEMBERS(T, historyType)   \
    };                                     \
    DESCRIBE(T) {}
// clang-format on

// For a class that has more to say.
#define SEQUENCE_MEMBERS(T, historyType)                  \
    DESCRIBED(T, AnimationSequence)                       \
    CcgRpc::HistoryType GetHistoryType() const override { \
        return CcgRpc::historyType;                       \
    }                                                     \
    Routine Execute(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) override;
