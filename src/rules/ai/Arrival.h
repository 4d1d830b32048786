#pragma once

#include <tuple>

#include "rules/state/ServerCardCatalog.h"

// The conditions of content ask a card itself where it is. As long as this lives, a creature that the computer only
// thinks of playing is where it would come to be.
class Arrival {
    using Place = std::tuple<GameZoneType, GameZoneName, int32_t, CardLaneType, CardLaneType>;

    static auto PlaceOf(ServerCard& card) {
        return std::tie(card.CurrentGameZoneType, card.CurrentGameZoneName, card.CurrentLaneIndex, card.CurrentLaneType,
                        card.CurrentExtraLaneType);
    }

public:
    Arrival(ServerCard& creature, const ServerCardCatalog& catalog, int32_t lane)
        : _creature(creature), _before(PlaceOf(creature)) {
        PlaceOf(creature) = Place(GameZoneType::Board, GameZoneName::CreatureBoard, lane,
                                  catalog.QueryCreatureBoardLaneType(creature.OwnerNetId, lane),
                                  catalog.QueryCreatureBoardExtraLaneType(creature.OwnerNetId, lane));
    }
    ~Arrival() { PlaceOf(_creature) = _before; }
    Arrival(const Arrival&) = delete;

private:
    ServerCard& _creature;
    const Place _before;
};
