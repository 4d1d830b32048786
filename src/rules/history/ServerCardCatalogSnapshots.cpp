/*
 * Copies a player's zones, with their lanes and cards, into protocol records. The two GetNet
 * functions name a zone class and a record type for DescribeZones, which picks the owner's zones
 * of that class and has FillZone write each of them. FillZone describes the lanes and asks the
 * cards for their full state. GetBasicDynamicLaneInformation uses the lane description alone, so
 * its record holds no cards.
 */
#include "match/protocol/PlayerService.pb.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

namespace {

// The index is used unchecked, so callers must keep it within LaneList. FillZone does so by its
// loop and GetBasicDynamicLaneInformation by an explicit test.
void DescribeLane(CcgRpc::MessageStaticCardLane& record, const GameZone& zone, int32_t laneIndex) {
    const ICardLane& lane = *zone.LaneList[static_cast<size_t>(laneIndex)];
    record.set_lane_type(static_cast<int32_t>(lane.GetCardLaneType()));
    record.set_lane_size(lane.GetCapacity());
}

void DescribeLane(CcgRpc::MessageDynamicCardLane& record, const GameZone& zone, int32_t laneIndex) {
    const ICardLane& lane = *zone.LaneList[static_cast<size_t>(laneIndex)];
    record.set_lane_type(static_cast<int32_t>(lane.GetCardLaneType()));
    record.set_extra_lane_type(static_cast<int32_t>(lane.GetExtraCardLaneType()));
    record.set_lane_size(lane.GetCapacity());
    // Index and zone name let this record stand on its own, as it must when
    // GetBasicDynamicLaneInformation returns it without the zone around it.
    record.set_lane_index(laneIndex);
    record.set_zone_name(static_cast<int32_t>(zone.Name));
}

// Serves both kinds of zone record. The type of lane that add_lanes returns picks the DescribeLane
// overload at compile time. The record should be fresh, because lanes are appended and the card
// count is added to what is there.
template <class Zone>
void FillZone(Zone& record, const GameZone& zone, const ServerCardCatalog& catalog) {
    record.set_zone_name(static_cast<int32_t>(zone.Name));
    record.set_zone_type(static_cast<int32_t>(zone.ZoneType));
    for (int32_t laneIndex = 0; laneIndex < std::ssize(zone.LaneList); ++laneIndex) {
        const ICardLane& lane = *zone.LaneList[static_cast<size_t>(laneIndex)];
        auto& laneRecord = *record.add_lanes();
        DescribeLane(laneRecord, zone, laneIndex);
        // The clients read a card's place from its index, so an empty place is written, too.
        for (int32_t i = 0; i < lane.GetCurrentLength(); ++i) {
            // Null for a place without a card. A lane that holds a card, a gap and another card
            // gives three entries, and the last card keeps index 2.
            const ServerCard* card = catalog.FindServerCard(lane.GetCard(i));
            *laneRecord.add_cards() = card ? card->HistoryCreate_FullStateCard(catalog) : CcgRpc::HistoryCard();
        }
        // Counts places, including empty ones. Lanes of length 3 and 2 bring the total from 0 to 3
        // and then to 5.
        record.set_total_card_count(record.total_card_count() + lane.GetCurrentLength());
    }
}

// The zones of one kind that a player has.
template <class Kind, class Record, class ZonesPerPlayer>
std::vector<Record> DescribeZones(const ZonesPerPlayer& zonesPerPlayer, PlayerUniqueId owner,
                                  const ServerCardCatalog& catalog) {
    std::vector<Record> records;
    for (const auto& player : zonesPerPlayer) {
        if (player.Owner != owner)
            continue;
        for (const Ptr<GameZone>& zone : player.Zones) {
            // The class of the zone object decides, not its ZoneType. The record is created only
            // once the cast succeeds, so zones of the other kind leave no empty record behind.
            if (dynamic_cast<const Kind*>(zone.Get()))
                FillZone(records.emplace_back(), *zone, catalog);
        }
    }
    return records;
}

}  // namespace

std::vector<CcgRpc::NetStaticGameZone> ServerCardCatalog::GetNetStaticGameZones(const PlayerState& player) const {
    return DescribeZones<StaticGameZone, CcgRpc::NetStaticGameZone>(_zonesPerPlayer, player.NetId, *this);
}

std::vector<CcgRpc::NetDynamicGameZone> ServerCardCatalog::GetNetDynamicGameZones(const PlayerState& player) const {
    return DescribeZones<DynamicGameZone, CcgRpc::NetDynamicGameZone>(_zonesPerPlayer, player.NetId, *this);
}

// An unknown zone or an index out of range gives a record with no fields set instead of an error.
// With three lanes, 0 to 2 are described, while -1 and 3 give the empty record.
CcgRpc::MessageDynamicCardLane ServerCardCatalog::GetBasicDynamicLaneInformation(PlayerUniqueId ownerNetworkId,
                                                                                 GameZoneName zoneName,
                                                                                 int32_t laneIndex) const {
    CcgRpc::MessageDynamicCardLane record;
    const GameZone* zone = FindGameZone(ownerNetworkId, zoneName);
    if (zone && laneIndex >= 0 && laneIndex < std::ssize(zone->LaneList))
        DescribeLane(record, *zone, laneIndex);
    return record;
}
