/*
 * Defines the catalog's swaps of creature lanes and positions and its changes of lane types. The
 * bodies leave cards and lanes as they are: each gives its name to NotBuilt and returns the result
 * in the declared type.
 */
#include "rules/state/ServerCardCatalog.h"

#include "match/protocol/PlayerService.pb.h"
#include "rules/NotBuilt.h"

GameZoneOperationResult ServerCardCatalog::SwapCreatureCardLanes(const TriggerGameState& gameState,
                                                                 PlayerUniqueId playerId) {
    return NotBuilt<GameZoneOperationResult>("ServerCardCatalog.SwapCreatureCardLanes");
}

GameZoneOperationResult ServerCardCatalog::SwapCreatureCardPositions(const TriggerGameState& gameState,
                                                                     ServerCard& cardA, ServerCard& cardB) {
    return NotBuilt<GameZoneOperationResult>("ServerCardCatalog.SwapCreatureCardPositions");
}

// Selects lanes by their old type, while ChangeCreatureCardLaneType names one lane by index. Both
// return history lanes for the caller to use.
std::vector<CcgRpc::HistoryLane> ServerCardCatalog::ChangeCreatureCardLaneTypes(CardLaneType oldLaneType,
                                                                                CardLaneType newLaneType) {
    return NotBuilt<std::vector<CcgRpc::HistoryLane>>("ServerCardCatalog.ChangeCreatureCardLaneTypes");
}

std::vector<CcgRpc::HistoryLane> ServerCardCatalog::ChangeCreatureCardLaneType(int32_t laneIndex,
                                                                               CardLaneType newLaneType,
                                                                               bool clearExtraLaneType,
                                                                               bool dontOverrideShadow) {
    return NotBuilt<std::vector<CcgRpc::HistoryLane>>("ServerCardCatalog.ChangeCreatureCardLaneType");
}

// Has no result, so a caller gets no history lanes from it as it does from the two methods above.
void ServerCardCatalog::SetCreatureCardLaneTypes(int32_t laneIndex, CardLaneType laneType, CardLaneType extraLaneType) {
    NotBuilt("ServerCardCatalog.SetCreatureCardLaneTypes");
}
