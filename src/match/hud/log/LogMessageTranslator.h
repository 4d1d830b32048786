#pragma once

#include "engine/Component.h"
#include "match/hud/log/LogEntryReader.h"
#include "match/session/MatchNetworkClient.h"

class GameHistoryLog;

// Stands beside the MatchNetworkClient and fills the strip of the match log from what arrives there.
class LogMessageTranslator : public Component {
    DESCRIBED(LogMessageTranslator, Component)

public:
    Ref<::GameHistoryLog> GameHistoryLog;

    void AddHistoryQueue(const MatchNetworkClient::History& queue);

private:
    void Created() override;
    void ShowEntries();

    LogEntryReader _reader;
};
