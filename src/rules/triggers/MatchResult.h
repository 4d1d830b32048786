#pragma once

#include "config/effects/Requirements.h"
#include "rules/triggers/TriggerGameState.h"

// Whoever has no health left has lost at once: after the last blow, no effect begins any more.
namespace MatchResult {

bool DidPlayerLose(const std::vector<Ptr<IPlayerRequirement>>& lossConditions, PlayerState& potentialLoser,
                   PlayerState* otherPlayer, ServerCardCatalog& cardCatalog);
bool HasLost(const TriggerGameState& gameState, PlayerState& player);
bool IsDecided(const TriggerGameState& gameState);

}  // namespace MatchResult
