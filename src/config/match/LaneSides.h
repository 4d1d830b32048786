#pragma once

#include "config/match/GameZoneName.h"

// The board has room for two creature lanes, or one.
namespace LaneSides {

inline constexpr size_t MostLanes = 2;

constexpr ClientGameZonePosition PositionOf(int32_t laneIndex) {
    return laneIndex > 0 ? ClientGameZonePosition::Right : ClientGameZonePosition::Left;
}

constexpr int32_t Other(int32_t laneIndex) {
    return laneIndex == 0 ? 1 : 0;
}

}  // namespace LaneSides
