/*
 * Both aura functions pass their own qualified name to `NotBuilt` and do nothing else: they read
 * no argument and enter nothing in `changes`.
 */
#include "rules/state/EnchantmentUtilities.h"

#include "rules/NotBuilt.h"

namespace EnchantmentUtilities {

void TestLaneAuras(const TriggerGameState& triggerGameState, CardLaneType laneType, int32_t laneIndex,
                   PlayerState& player, const TriggerConditionalArguments& triggerArguments, AuraChanges& changes) {
    NotBuilt("EnchantmentUtilities.TestLaneAuras");
}

void RecalculateAuras(const TriggerGameState& triggerGameState, PlayerState* currentPlayer) {
    NotBuilt("EnchantmentUtilities.RecalculateAuras");
}

}  // namespace EnchantmentUtilities
