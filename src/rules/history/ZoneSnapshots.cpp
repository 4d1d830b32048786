/*
 * Three const queries of ServerCardCatalog about zones and lanes. Each one passes its result type
 * and its own name to NotBuilt and returns what comes back, so neither the arguments nor the state
 * of the catalog has any influence on the answer.
 */
#include "rules/state/ServerCardCatalog.h"

#include "match/protocol/PlayerService.pb.h"
#include "rules/NotBuilt.h"

std::vector<CcgRpc::NetStaticGameZone> ServerCardCatalog::GetNetStaticGameZones(const PlayerState& player) const {
    return NotBuilt<std::vector<CcgRpc::NetStaticGameZone>>("ServerCardCatalog.GetNetStaticGameZones");
}

std::vector<CcgRpc::NetDynamicGameZone> ServerCardCatalog::GetNetDynamicGameZones(const PlayerState& player) const {
    return NotBuilt<std::vector<CcgRpc::NetDynamicGameZone>>("ServerCardCatalog.GetNetDynamicGameZones");
}

CcgRpc::MessageDynamicCardLane ServerCardCatalog::GetBasicDynamicLaneInformation(PlayerUniqueId ownerNetworkId,
                                                                                 GameZoneName zoneName,
                                                                                 int32_t laneIndex) const {
    return NotBuilt<CcgRpc::MessageDynamicCardLane>("ServerCardCatalog.GetBasicDynamicLaneInformation");
}
