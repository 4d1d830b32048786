#include "rules/effects/DiscardUtilities.h"

#include "rules/NotBuilt.h"

namespace DiscardUtilities {

int32_t FindPlayerHandSize(const std::vector<PlayerAttribute>& playerAttributes) {
    return NotBuilt<int32_t>("DiscardUtilities.FindPlayerHandSize");
}

int32_t CalculateRequiredDiscardCount(const Simulation& simulation, const PlayerState& player) {
    return NotBuilt<int32_t>("DiscardUtilities.CalculateRequiredDiscardCount");
}

void DiscardCards(const TriggerGameState& gameState, CardSpan discards, int32_t assetHash, bool isFullHandDiscard) {
    NotBuilt("DiscardUtilities.DiscardCards");
}

}  // namespace DiscardUtilities
