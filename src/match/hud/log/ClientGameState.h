#pragma once

#include <unordered_map>
#include <utility>

#include "cards/ClientCard.h"
#include "cards/ClientPlayerState.h"
#include "match/protocol/Messages.h"

// The match log's own picture of the match, which runs ahead of the board. What it has handed out never changes: each
// change stores a new card or player.
class ClientGameState {
public:
    struct Entry {
        // After and before the last item that touched the card; `Previous` is none until the second one.
        Ptr<ClientCard> Current;
        Ptr<ClientCard> Previous;
    };

    void Update(const CcgRpc::HistoryItem& item);
    // To be called before an older state is read. What is known now then only helps where the older history doesn't.
    void Rewind() { _laterCards = std::exchange(_clientCards, {}); }
    // Both answer none for what the history has not named yet.
    const Entry& FindEntry(int32_t cardNetUid) const;
    Ptr<ClientPlayerState> FindPlayer(int32_t playerUid) const;

private:
    void UpdateFromFullState(const CcgRpc::FullGameState& state);
    void UpdateCard(const CcgRpc::HistoryCard& card);
    ClientPlayerState& CloneEntryForUpdate(int32_t playerUid);

    std::unordered_map<int32_t, Entry> _clientCards;
    std::unordered_map<int32_t, Entry> _laterCards;
    std::unordered_map<int32_t, Ptr<ClientPlayerState>> _players;
    int32_t CurrentActivePlayerUid = 0;
};
