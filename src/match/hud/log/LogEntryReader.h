#pragma once

#include "config/match/MatchIds.h"
#include "match/hud/log/ClientGameState.h"
#include "match/hud/log/GameHistoryLogData.h"

// Makes entries of the match log out of the history: one of each event that is worth telling, with the cards that it
// changed.
class LogEntryReader {
public:
    using Entries = std::vector<Ptr<GameHistoryLogData>>;

    // `localPlayer` tells the sides apart.
    void Read(const std::shared_ptr<const CcgRpc::HistoryItem>& item, PlayerUniqueId localPlayer);
    // The finished entries, tidied up. None while an event is open; a choice keeps one open over several messages.
    Entries TakeEntries();
    // To be called before the history is told anew. What is known of cards and players stays.
    void Forget();
    // The same, for a history that begins with an older state of the match.
    void Rewind();

private:
    Ptr<GameHistoryLogData> ParseHeader(const std::shared_ptr<const CcgRpc::HistoryItem>& header);
    void ParseAction(GameHistoryLogData& entry, const CcgRpc::HistoryItem& action, PlayerUniqueId localPlayer);
    void SetSourceCard(GameHistoryLogData& entry, int32_t cardNetUid);
    void UpdateLogDetailCard(GameHistoryLogData& entry, CcgRpc::HistoryType action, int32_t cardNetUid);
    void Remember(const Ptr<ClientCard>& card);

    ClientGameState _gameState;
    // One for each open event, the innermost last; none for an event without an entry.
    Entries _headerStack;
    Entries _logQueue;
    // The first sight of each card since the last entries were taken; it names a source that was hidden when it acted.
    std::unordered_map<CardNetUid, Ptr<ClientCard>> _accumulatedCards;
};
