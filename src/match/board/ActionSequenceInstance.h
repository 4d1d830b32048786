#pragma once

#include <memory>

#include "engine/Ref.h"
#include "match/protocol/PlayerService.pb.h"

class AnimationSequence;

// One item of the history, as a sequence gets it. The items are the history's own: the match log knows them by address.
struct MatchLogAnimationData : Record {
    using Item = std::shared_ptr<CcgRpc::HistoryItem>;

    MatchLogAnimationData() = default;
    explicit MatchLogAnimationData(Item header, Item action = nullptr)
        : HeaderContext(std::move(header)), ActionData(std::move(action)) {}

    // It plays after a short wait, in which the computer seems to think.
    bool AiDelay = false;
    // Damage of an attack, or of a fight that an effect orders: the blow shows where it comes from.
    bool FollowsBlow = false;
    // The event that the item belongs to. A header and a command list are their own; states of the match have none.
    Item HeaderContext;
    // None for a header.
    Item ActionData;
    // Both are there only for a full state.
    std::shared_ptr<const CcgRpc::FullGameState> FullGameState;
    std::shared_ptr<const CcgRpc::FloatingCards> FloatingCards;
};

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
