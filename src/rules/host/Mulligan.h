#pragma once

#include <map>
#include <vector>

#include "base/Enum.h"
#include "rules/state/MatchLists.h"

class ServerCardCatalog;
struct TriggerGameState;

ENUM(MulliganAction, int32_t, None, Mulligan, Timeout, Commit);

// The hand cards that a player gives back.
struct MulliganResponse {
    MulliganAction Action = MulliganAction::None;
    std::vector<int32_t> MulliganCardNetworkUids;
};

// What the players answer when they may change their opening hands.
class Mulligan {
public:
    // Also after a reconnection, when the choice is shown again. Until the player answers anew, what they had committed
    // counts.
    void Ask(const PlayerState& player);
    // Notes the player's answer. Once committed, it can't be changed.
    void Report(const PlayerState& player, MulliganResponse response);
    // Commits in the player's place. Only a computer changes cards that way; people keep theirs.
    void DecideFor(const PlayerState& player, const ServerCardCatalog& catalog);
    // Ends the mulligan for everybody, with the cards that were marked last.
    void TimeOut();

    bool HasCommitted(const PlayerState& player) const;
    bool AreAllDecisionsMade(PlayerSpan players) const;
    // Changes the player's hand.
    void Execute(const TriggerGameState& gameState, PlayerState& player) const;

private:
    // By the player's id.
    using MulliganPlayerResponses = std::map<int32_t, MulliganResponse>;

    MulliganAction ActionOf(const PlayerState& player) const;

    MulliganPlayerResponses _responses;
};
