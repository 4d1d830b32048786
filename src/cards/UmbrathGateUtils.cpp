/*
 * Derives a gate's rarity and its level-up effect from one table of steps.
 */
#include "cards/UmbrathGateUtils.h"

namespace {

struct Step {
    int32_t Level;
    CardRarity Rarity;
    CardVisualStatusType Status;
};

// Must stay sorted from the highest level down, because the rarity search takes the first step
// reached: level 8 passes over 10 and stops at 7, Epic.
constexpr Step Steps[] = {
    {UmbrathGateUtils::RarityLevelCap_, CardRarity::Legendary, CardVisualStatusType::UmbrathGateLevelLegendary},
    {7, CardRarity::Epic, CardVisualStatusType::UmbrathGateLevelEpic},
    {4, CardRarity::Rare, CardVisualStatusType::UmbrathGateLevelRare},
};

}  // namespace

CardRarity UmbrathGateUtils::GetUmbrathGateRarity(int32_t level) {
    auto step = std::ranges::find_if(Steps, [&](const Step& each) { return level >= each.Level; });
    return step == std::end(Steps) ? CardRarity::Common : step->Rarity;
}

std::optional<CardVisualStatusType> UmbrathGateUtils::UmbrathGateLevelFxLookup(int32_t level) {
    // Needs the exact level, so 7 has an effect and 8 has none.
    auto step = std::ranges::find(Steps, level, &Step::Level);
    return step == std::end(Steps) ? std::nullopt : std::optional(step->Status);
}
