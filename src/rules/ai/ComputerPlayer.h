#pragma once

#include "rules/triggers/TriggerGameState.h"
#include "rules/triggers/TriggerQueues.h"

namespace CcgRpc {
class CardCommandList;
class Decision;
}  // namespace CcgRpc

enum class DeckDifficulty : int32_t;

// Chooses for a player who is no human. It gets the same lists as a human and knows no more than that player sees.
class ComputerPlayer {
public:
    explicit ComputerPlayer(DeckDifficulty difficulty) : _difficulty(difficulty) {}

    // Always answers the list. The context is that of an effect that asks for a choice, else none.
    CcgRpc::Decision Decide(const TriggerGameState& gameState, PlayerState& player,
                            const CcgRpc::CardCommandList& commandList, const TriggerContext* effectContext,
                            bool mayAttack);

private:
    [[maybe_unused]] DeckDifficulty _difficulty;
};
