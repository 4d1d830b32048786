#pragma once

#include <cstdint>

#include "base/DateTime.h"

// A player's level follows from the experience gathered in all.
namespace ProfileUtils {

constexpr int32_t MaxLevel = 50;

struct CalculatedXpData {
    int32_t Lvl = 1;
    // Gathered since the level began.
    int32_t RelativeXp = 0;
    // What the level needs in all; 0 once the last level is full.
    int32_t XpToLevel = 0;
};

int32_t GetXpNeededForLevelUp(int32_t currentLevel);
CalculatedXpData CalculateXpData(int32_t xpTotal);

// Answers local time.
DateTime UnixTimeStampToDateTime(double unixTimeStamp);

}  // namespace ProfileUtils
