#pragma once

#include "config/match/AiWeights.h"
#include "match/protocol/Messages.h"
#include "rules/ai/AiAttention.h"
#include "rules/effects/ActionArguments.h"
#include "rules/triggers/TriggerGameState.h"

class Battle;
class RandomIntegerGenerator;

// One decision as the computer looks at it: from its own side of the table, with worth in points. One power or one
// health of a creature is worth about two.
struct AiView {
    const TriggerGameState& GameState;
    PlayerState& Me;
    PlayerState* Opponent;
    const CcgRpc::CardCommandList& Commands;
    AiAttention Attention;
    // For amounts that content leaves to chance.
    RandomIntegerGenerator& Guesses;
    // Built on the rest of the view, which must stay where it is.
    ::Battle* Battle = nullptr;

    ServerCard* Find(int32_t netUid) const;
    bool IsMine(const ServerCard& card) const;
    // What the card does for its owner.
    float Worth(const ServerCard& card) const;

    // What content says that aiming there is worth; the target may be none.
    float WeighTarget(const FullAiWeight& weight, ServerCard& source, ServerCard* target,
                      const LaneIdentifier& lane = LaneIdentifier::GetInvalid()) const;
    // Whether these selectors, which belong to an effect of the source, find the card when no card was aimed at. The
    // lane is the one that was chosen, if any.
    bool Finds(const std::vector<Ptr<ICardConditionalExpression>>& selectors, ServerCard& source, ServerCard& card,
               const LaneIdentifier& lane) const;
    // What a text of the source would be run with. Nothing is written to the history.
    ActionArguments MakeArguments(ServerCard& source, ServerCard* target, const LaneIdentifier& lane) const;
    // False when the target is on the side from which content keeps the effect away.
    bool IsAllowed(const AiTargetRules& rules, const ServerCard& target) const;
};
