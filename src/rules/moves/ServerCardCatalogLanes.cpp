/*
 * Swaps creatures between lanes or with each other, and changes the types that lanes carry. A swap
 * takes three steps: one card waits in an extra lane at the end of the zone, the other takes its
 * place, and the first then goes where the other stood. MoveCardInternal does each step. A step
 * that fails is logged and the swap goes on, so the destructor of the extra lane has to find a
 * place for a card still waiting. The lane type methods go through the boards of all players; two
 * of them also refresh the copies that cards hold and return records for the history.
 */
#include <algorithm>
#include <utility>

#include "base/Format.h"
#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/TriggerGameState.h"

using enum GameZoneOperationResult;

// An extra lane in which one card waits while another takes its place. It never takes a card along when it goes.
class ServerCardCatalog::ParkingLane {
public:
    // Place is worked out before the body adds the lane, so the old lane count is the index of the
    // new one: with lanes 0 and 1 it is {2, 0}. The lane must stay the last one until the
    // destructor runs, which works on LaneList.back().
    ParkingLane(const TriggerGameState& gameState, GameZone& zone)
        : Place{static_cast<int32_t>(zone.LaneList.size()), 0}, _gameState(gameState), _zone(zone) {
        _zone.LaneList.push_back(Make<InfiniteCardLane>());
    }
    // Cards still waiting are moved out before the lane is removed; otherwise their ids would
    // vanish with it while the cards still name this zone.
    ~ParkingLane() {
        for (CardInstanceId id : _zone.LaneList.back()->GetCards())
            _gameState.CardCatalog->RescueParkedCard(_gameState, *_gameState.CardCatalog->FindServerCard(id), _zone);
        _zone.LaneList.pop_back();
    }
    // A copy would remove a lane in its own destructor too, and that would be one of the real
    // lanes.
    ParkingLane(const ParkingLane&) = delete;

    // Other cards hear only of where a card goes in the end.
    MoveOperationType FindMoveType(GameZone::Position to) const {
        return to == Place ? Unnoticed : MoveOperationType::Untyped;
    }

    const GameZone::Position Place;

private:
    const TriggerGameState& _gameState;
    GameZone& _zone;
};

// Triggers no effects of other cards: one of them may have failed just now.
void ServerCardCatalog::RescueParkedCard(const TriggerGameState& gameState, ServerCard& card, GameZone& zone) {
    Log::Error(card.GetCardName() + " found its new place taken");
    // The bound leaves out the last lane, which is the parking lane itself: with three lanes, only
    // 0 and 1 are tried.
    for (int32_t lane = 0; lane + 1 < std::ssize(zone.LaneList); lane++) {
        GameZone::Position place = zone.FindInsertionPosition(lane, CardInsertionType::Bottom, _randomGenerator);
        if (MoveCardInternal(gameState, card, &zone, card.OwnerNetId, place, Unnoticed) == Succeeded)
            return;
    }
    // No lane took the card, so it leaves as a dead card does: to the Deathrattle zone, with a
    // copy for the cemetery.
    DiscardCard(gameState, card, Unnoticed);
}

static void LogLanes(const ServerCardCatalog& catalog, const std::string& title, const CardList& cards) {
    std::string text = Format("{0}: {1} ", title, cards.size());
    for (const ServerCard* card : cards) {
        // Asked of the catalog on each call, so the same list logged before and after a swap shows
        // where the cards went. A default Position means that the card was not found; it is still
        // listed.
        GameZone::Position place = catalog.FindCardPosition(*card);
        if (place == GameZone::Position())
            Log::Error(Format("VIZOZIROV: Unable to find valid position for {0} {1} {2}", card->GetCardName(),
                              card->CurrentGameZoneName, card->CurrentLaneIndex));
        text += Format("{0} ({1} {2}) ", card->GetCardName(), card->CurrentLaneIndex, place.CardIndex);
    }
    Log::Info(text);
}

GameZoneOperationResult ServerCardCatalog::SwapCreatureCardLanes(const TriggerGameState& gameState,
                                                                 PlayerUniqueId playerId) {
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    GameZone* board = catalog.FindGameZone(playerId, GameZoneName::CreatureBoard);
    // Must come before the parking lane is added, which raises the count to three.
    if (!board || board->LaneList.size() != 2)
        return Failed;
    const CardList all = catalog.GatherCardsInZone(playerId, GameZoneName::CreatureBoard);
    // Each in the order of its lane.
    CardList left, right;
    std::ranges::partition_copy(all, std::back_inserter(left), std::back_inserter(right),
                                [](const ServerCard* card) { return card->CurrentLaneIndex == 0; });
    LogLanes(catalog, "SwapCreatureCardLanes", all);

    ParkingLane parking(gameState, *board);
    auto move = [&](const char* pattern, ServerCard& card, GameZone::Position place) {
        GameZoneOperationResult result =
            catalog.MoveCardInternal(gameState, card, board, playerId, place, parking.FindMoveType(place));
        Log::Warning(Format(pattern, result, card.GetCardName(), place.CardIndex, place.LaneIndex, left.size()));
    };
    // A default Position means that the lane has no place to offer; the card then stays where it
    // is.
    auto moveToEnd = [&](const char* pattern, ServerCard& card, int32_t lane) {
        GameZone::Position end = catalog.FindInsertionPosition(playerId, board->Name, lane, CardInsertionType::Bottom);
        if (end != GameZone::Position())
            move(pattern, card, end);
    };
    // With A0 and A1 on the left and B0 on the right, A0 and B0 trade places at index 0. A1 has no
    // card opposite and goes to the bottom of lane 1.
    for (ServerCard* card : left) {
        // Read anew for each card, because earlier moves and the effects they trigger may have
        // shifted it.
        const GameZone::Position place = catalog.FindCardPosition(*card);
        const GameZone::Position opposite{1, place.CardIndex};
        // Searches only right cards that have not crossed yet. A left card already standing in
        // lane 1 is not in this list, so it cannot be taken for a partner and sent back.
        auto facing = std::ranges::find(right, opposite,
                                        [&](const ServerCard* other) { return catalog.FindCardPosition(*other); });
        if (facing == right.end()) {
            moveToEnd("{0} to simple move {4} {1} to {2} {3}", *card, 1);
            continue;
        }
        move("{0} to move {4} {1} to {2} {3}", *card, parking.Place);
        move("{0} to opp move {4} {1} to {2} {3}", **facing, place);
        move("{0} to final move {4} {1} to {2} {3}", *card, opposite);
        // Comes last because facing is still needed above. If the card stayed in the list, the
        // loop below would move it again, to the end of lane 0.
        right.erase(facing);
    }
    for (ServerCard* card : right)
        moveToEnd("{0} to right move {1} to {2} {3}", *card, 0);
    // The parking lane still exists here, so a card stuck in it shows up with lane 2.
    if (!all.empty())
        LogLanes(catalog, "Post SwapCreatureCardLanes", all);
    // Says that the swap was carried through, not that each move worked; those results are only in
    // the log.
    return Succeeded;
}

GameZoneOperationResult ServerCardCatalog::SwapCreatureCardPositions(const TriggerGameState& gameState,
                                                                     ServerCard& cardA, ServerCard& cardB) {
    // The same name need not mean the same zone: the creatures of two players each stand in a
    // CreatureBoard. Such cards trade owners as well as places.
    if (cardA.CurrentGameZoneName != cardB.CurrentGameZoneName) {
        Log::Error(Format("Trying to swap cards that aren't in the same game zone {0} and {1}",
                          cardA.CurrentGameZoneName, cardB.CurrentGameZoneName));
        return Failed;
    }
    ServerCardCatalog& catalog = *gameState.CardCatalog;
    GameZone* zoneA = catalog.FindGameZoneThatContainsCardInstance(cardA);
    GameZone* zoneB = catalog.FindGameZoneThatContainsCardInstance(cardB);
    if (!zoneA || !zoneB)
        return Failed;
    // Read before the first move, because the moves change owners and positions.
    const PlayerUniqueId ownerA = cardA.OwnerNetId, ownerB = cardB.OwnerNetId;
    const GameZone::Position placeA = zoneA->FindCardPosition(cardA.InstanceId);
    const GameZone::Position placeB = zoneB->FindCardPosition(cardB.InstanceId);

    // The card waits in its own zone, so parking it is a mere change of lane: no owner changes, no
    // links break and nothing is shed.
    ParkingLane parking(gameState, *zoneA);
    auto move = [&](const char* pattern, ServerCard& card, GameZone* zone, PlayerUniqueId owner,
                    GameZone::Position place) {
        GameZoneOperationResult result =
            catalog.MoveCardInternal(gameState, card, zone, owner, place, parking.FindMoveType(place));
        Log::Warning(Format(pattern, result, card.GetCardName(), place.CardIndex, place.LaneIndex));
        return result;
    };
    move("{0} to move {1} to {2} {3} Swap", cardA, zoneA, ownerA, parking.Place);
    move("{0} to opp move {1} to {2} {3}", cardB, zoneA, ownerA, placeA);
    // Whether it changes lanes is judged by where it stood, not by where it waited.
    cardA.ChangeLane(*zoneA, placeA.LaneIndex);
    // Example: both cards stand in lane 0 of one board and cardA waited in lane 2. With lane 0
    // restored, this move compares 0 with 0 and raises no change of lane; with 2 it would. Only
    // this result is returned, and it is settled before the parking lane rescues anything.
    return move("{0} to final move {1} to {2} {3}", cardA, zoneB, ownerB, placeB);
}

// ---- Lane types ----

// A lane is made of both players' halves, so its new type holds for the cards of both.
void ServerCardCatalog::ReportChangedLane(const PlayerZones& player, int32_t laneIndex,
                                          std::vector<CcgRpc::HistoryLane>& changed) const {
    // Neither the zone nor the lane is checked: callers must have found this lane for the same
    // player first.
    const GameZone& board = *FindGameZone(player.Owner, GameZoneName::CreatureBoard);
    const ICardLane& lane = *board.LaneList[laneIndex];
    CcgRpc::HistoryLane& record = changed.emplace_back();
    record.set_player_instance_id(player.Owner.Id);
    record.set_zone_name(static_cast<int32_t>(board.Name));
    record.set_zone_type(static_cast<int32_t>(board.ZoneType));
    record.set_lane_index(laneIndex);
    record.set_lane_type(static_cast<int32_t>(lane.LaneType));
    record.set_extra_lane_type(static_cast<int32_t>(lane.ExtraLaneType));
    // Each card holds its own copy of its lane's types, which would go stale without this.
    for (ServerCard* card : GatherCardsInZone(
             [&](const ServerCard& card) { return card.CurrentLaneIndex == laneIndex; }, GameZoneName::CreatureBoard))
        card->UpdateLaneTypes(lane);
}

// Tells whether the value really changed: writing None over None gives false.
static bool Replace(CardLaneType& type, CardLaneType newType) {
    return std::exchange(type, newType) != newType;
}

std::vector<CcgRpc::HistoryLane> ServerCardCatalog::ChangeCreatureCardLaneTypes(CardLaneType oldLaneType,
                                                                                CardLaneType newLaneType) {
    std::vector<CcgRpc::HistoryLane> changed;
    for (const PlayerZones& player : _zonesPerPlayer) {
        // Ends at the first index without a lane. A lane that matches in either slot is reported
        // once, even when the old and new types are equal.
        for (int32_t i = 0; ICardLane* lane = FindCreatureLane(player.Owner, i); i++) {
            const bool isType = lane->LaneType == oldLaneType, isExtraType = lane->ExtraLaneType == oldLaneType;
            if (isType)
                lane->LaneType = newLaneType;
            if (isExtraType)
                lane->ExtraLaneType = newLaneType;
            if (isType || isExtraType)
                ReportChangedLane(player, i, changed);
        }
    }
    return changed;
}

std::vector<CcgRpc::HistoryLane> ServerCardCatalog::ChangeCreatureCardLaneType(int32_t laneIndex,
                                                                               CardLaneType newLaneType,
                                                                               bool clearExtraLaneType) {
    std::vector<CcgRpc::HistoryLane> changed;
    for (const PlayerZones& player : _zonesPerPlayer) {
        ICardLane* lane = FindCreatureLane(player.Owner, laneIndex);
        if (!lane)
            continue;
        // Stealth in the main slot is kept, and the new type is written to the extra slot instead.
        // Any other main type is overwritten.
        bool isChanged =
            Replace(lane->LaneType == CardLaneType::Stealth ? lane->ExtraLaneType : lane->LaneType, newLaneType);
        // With |= the extra slot is cleared even if the first Replace already changed something;
        // || would skip the call.
        if (clearExtraLaneType)
            isChanged |= Replace(lane->ExtraLaneType, CardLaneType::None);
        if (isChanged)
            ReportChangedLane(player, laneIndex, changed);
    }
    return changed;
}

// Writes both slots just as given, without the exception for Stealth. It makes no history records
// and leaves the cards' own copies of the lane types alone.
void ServerCardCatalog::SetCreatureCardLaneTypes(int32_t laneIndex, CardLaneType laneType, CardLaneType extraLaneType) {
    for (const PlayerZones& player : _zonesPerPlayer) {
        if (ICardLane* lane = FindCreatureLane(player.Owner, laneIndex)) {
            lane->LaneType = laneType;
            lane->ExtraLaneType = extraLaneType;
        }
    }
}
