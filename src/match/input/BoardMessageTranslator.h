#pragma once

#include <unordered_map>
#include <vector>

#include "match/protocol/HeaderStack.h"
#include "match/sequences/AnimationSequence.h"
#include "match/session/MatchNetworkClient.h"

class BoardInputController;

// Turns the history of a match into sequences. What needs no animation goes to the player's input at once.
class BoardMessageTranslator : public Component {
    DESCRIBED(BoardMessageTranslator, Component)

public:
    // Items that are shown as one are merged in the queue itself; the match log reads it afterwards.
    void AddHistoryQueue(const MatchNetworkClient::History& queue);
    // None for a type that shows nothing.
    Ref<AnimationSequence> FindSequence(CcgRpc::HistoryType type) const;

private:
    using Item = MatchLogAnimationData::Item;

    void Created() override;
    void FirstFrame() override;
    void AddSimpleSequence(const ClassInfo& sequenceClass);

    void Translate(const Item& item);
    void ReceiveCommandList(const Item& item);
    void UpdateTurnTimer(const CcgRpc::HistoryItem& item);
    void ReceiveState(const Item& item);
    void OpenEvent(const Item& header);
    void CloseEvent(const Item& footer);
    void ProcessActionHistoryItem(const Item& item, const char* kind);

    // `item` is none for the header's own sequence.
    void CollectSequenceData(const Item& item, const Item& header);
    bool FollowsBlow(const MatchLogAnimationData& data) const;
    bool TryMerge(const MatchLogAnimationData& data);
    void AddLinkedStateUpdate(Ptr<ActionSequenceInstance> update);
    void Flush();

    Ref<::BoardInputController> BoardInputController;

    std::unordered_map<int, Ref<AnimationSequence>> _animationSequences;
    HeaderStack _headerStack;
    // For each open event: its header has a sequence of its own.
    std::vector<bool> _headerMustBeClosed;
    // The last fight that an effect has ordered.
    Ptr<MatchLogAnimationData> _fight;
    // Not handed over yet, so that later items may still merge with them.
    std::vector<Ptr<ActionSequenceInstance>> _collected;
};
