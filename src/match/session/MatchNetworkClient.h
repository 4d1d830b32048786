#pragma once

#include <memory>

#include "engine/Component.h"
#include "match/protocol/Messages.h"

// Where the screen of a match hears from the session, which finds this component by the name of its object,
// "MatchNetworkClient". Whoever listens joins when it wakes:
//
//     GetComponent<MatchNetworkClient>()->OnBoardHistory.Add(this, &BoardMessageTranslator::AddHistoryQueue);
//
class MatchNetworkClient : public Component {
    DESCRIBED(MatchNetworkClient, Component)

public:
    using History = std::shared_ptr<CcgRpc::HistoryQueue>;

    // Before any history, and again after each reconnection.
    Event<int32_t> OnScenarioId;
    // History waits until somebody listens here. The match log gets the same queue afterwards, as the board left it.
    Event<const History&> OnBoardHistory;
    Event<const History&> OnLogHistory;
    // The match is over and the device short of memory: cards that are kept for later may go.
    Event<> OnFlushCardPool;

    void AddHistoryQueue(const History& queue) const {
        OnBoardHistory(queue);
        OnLogHistory(queue);
    }
};
