#pragma once

#include "config/match/CardLaneType.h"
#include "config/match/GameZoneName.h"
#include "engine/Component.h"

namespace CcgRpc {
class MessageDynamicCardLane;
}
class BoardState;
class BoardStateLanevisuals;

ENUM(BoardLaneType, int32_t, Double, Single, SixAndTwo, FourAndTwo);
// The signs of a lane: that of its type, and that of its extra type.
ENUM(IconPositionType, int32_t, Default, Extra);
// When the weather of a new lane type comes: by itself, or with `PlayLanePersistentFx`.
enum class WeatherStart { AtOnce, OnDemand };

// The rules of the lanes, as their signs and weathers show them.
class BoardLaneTypes {
public:
    explicit BoardLaneTypes(BoardState& board);

    BoardLaneType GetLaneType() const;
    // A single lane lends its types to the other half, so that its weather covers the whole board.
    void SetCardLaneTypeIcon(CardLaneType type, CardLaneType extraType, ClientGameZonePosition position,
                             WeatherStart weather);
    void SetCardLaneTypeIcon(const CcgRpc::MessageDynamicCardLane& lane, WeatherStart weather);
    Vector3 FindLaneTypeIconPosition(ClientGameZonePosition position, CardLaneType type) const;
    // A single lane has signs on both halves of the board, so each half has an answer.
    Vector3 GetLaneIconPosition(ClientGameZonePosition position, IconPositionType icon) const;
    void PlayLanePersistentFx(ClientGameZonePosition position, IconPositionType icon);
    void PlayLaneCardPlaceFx(ClientGameZonePosition position);
    void ShowLaneRefusal(ClientGameZonePosition position);

private:
    BoardStateLanevisuals& VisualsOf(ClientGameZonePosition position) const;

    Ref<BoardState> _board;
};
