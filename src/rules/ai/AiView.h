#pragma once

#include "config/match/AiWeights.h"
#include "rules/triggers/TriggerGameState.h"

namespace CcgRpc {
class CardCommandList;
enum BoardLaneTarget : int;
}  // namespace CcgRpc

class RandomIntegerGenerator;
enum class DeckDifficulty : int32_t;

// What a computer player pays attention to. Each level overlooks less than the one before.
struct AiAttention {
    // Knows when one more magica is worth a use of the ring.
    bool UsesRing = false;
    // Spends its magica on the cards that are worth most together, not one after the other.
    bool PlansTurn = false;
    // Plays all attacks through before the first one, so that several bring down what none can alone.
    bool PlansAttacks = false;
    // Defends when the next blow could be the last.
    bool SeesDanger = false;
    // Knows that a broken rune gives the opponent a card.
    bool MindsRunes = false;

    static AiAttention For(DeckDifficulty difficulty);
};

// One decision as the computer looks at it: from its own side of the table, with worth in points. A point is about what
// one power or one health of a creature is worth.
struct AiView {
    const TriggerGameState& GameState;
    PlayerState& Me;
    PlayerState* Opponent;
    const CcgRpc::CardCommandList& Commands;
    AiAttention Attention;
    // For amounts that content leaves to chance.
    RandomIntegerGenerator& Guesses;

    ServerCard* Find(int32_t netUid) const;
    bool IsMine(const ServerCard& card) const;
    int32_t HealthOf(const PlayerState* player) const;
    // What the card does for its owner.
    float Worth(const ServerCard& card) const;
    // The power of a player's creatures together.
    int32_t PowerOf(const PlayerState* player, int32_t lane = -1) const;

    // What content says that aiming there is worth; the target may be none.
    float WeighTarget(const FullAiWeight& weight, ServerCard& source, ServerCard* target,
                      const LaneIdentifier& lane = LaneIdentifier::GetInvalid()) const;
    // Content keeps effects away from the wrong side.
    bool IsAllowed(const AiTargetRules& rules, const ServerCard& target) const;
};
