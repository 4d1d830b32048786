#pragma once

#include <memory>

#include "engine/Component.h"
#include "match/protocol/PlayerService.pb.h"

class BoardState;

// One item of the history, as a sequence gets it. The items are the history's own: the match log knows them by address.
struct MatchLogAnimationData : Record {
    using Item = std::shared_ptr<CcgRpc::HistoryItem>;

    MatchLogAnimationData() = default;
    explicit MatchLogAnimationData(Item header, Item action = nullptr)
        : HeaderContext(std::move(header)), ActionData(std::move(action)) {}

    // The computer seems to think before it.
    bool AiDelay = false;
    // The played card was shown before its turn came.
    bool IsShownAlready = false;
    // The event that the item belongs to. A header and a command list are their own; states of the match have none.
    Item HeaderContext;
    // None for a header.
    Item ActionData;
    // Only with a full state.
    std::shared_ptr<const CcgRpc::FullGameState> FullGameState;
    std::shared_ptr<const CcgRpc::FloatingCards> FloatingCards;
};

// Shows every item of one history type. One object serves the whole match, so the state of a run lives in its routine.
// The translator finds all described classes below this one by itself:
//
//     class SequenceCardHeal : public AnimationSequence {
//         SEQUENCE(SequenceCardHeal, ACTION_HEAL)
//     };
//     DESCRIBE(SequenceCardHeal) {}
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

#define SEQUENCE(T, historyType)                          \
    DESCRIBED(T, AnimationSequence)                       \
    CcgRpc::HistoryType GetHistoryType() const override { \
        return CcgRpc::historyType;                       \
    }                                                     \
    Routine Execute(Ptr<MatchLogAnimationData> data, Ref<BoardState> board) override;

// What the conductor plays as one step.
struct ActionSequenceInstance : Record {
    ActionSequenceInstance() = default;
    ActionSequenceInstance(Ref<AnimationSequence> sequenceTemplate, Ptr<MatchLogAnimationData> data)
        : SequenceTemplate(sequenceTemplate), MatchLogData(std::move(data)) {}

    // The first of a chain that only changes state, applied right after this one.
    Ptr<ActionSequenceInstance> LinkedStateUpdateSequence;
    Ref<AnimationSequence> SequenceTemplate;
    Ptr<MatchLogAnimationData> MatchLogData;
};
