#pragma once

#include <optional>

#include "config/cards/CardRarity.h"
#include "config/looks/CardVisuals.h"

// A gate grows more precious with its level.
namespace UmbrathGateUtils {

inline constexpr int32_t RarityLevelCap_ = 10;

CardRarity GetUmbrathGateRarity(int32_t level);
// What marks the step up to a rarity; none for the levels in between.
std::optional<CardVisualStatusType> UmbrathGateLevelFxLookup(int32_t level);

}  // namespace UmbrathGateUtils
