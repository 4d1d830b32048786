#include "config/modes/ProfileUtils.h"

#include "base/Log.h"

namespace ProfileUtils {

int32_t GetXpNeededForLevelUp(int32_t currentLevel) {
    if (currentLevel <= 0) {
        Log::Warning("Invalid player level " + std::to_string(currentLevel));
        return 0;
    }
    // Each level needs more than the last, but the first of every ten is a little easier.
    return 5 + 20 * currentLevel - 25 * (currentLevel / 10);
}

CalculatedXpData CalculateXpData(int32_t xpTotal) {
    CalculatedXpData data{.RelativeXp = xpTotal};
    for (int32_t level = 1; level <= MaxLevel; level++) {
        data.Lvl = level;
        int32_t needed = GetXpNeededForLevelUp(level);
        if (data.RelativeXp < needed) {
            data.XpToLevel = needed;
            break;
        }
        data.RelativeXp -= needed;
    }
    return data;
}

DateTime UnixTimeStampToDateTime(double unixTimeStamp) {
    return (DateTime::FromUnixSeconds(0) + TimeSpan::FromSeconds(unixTimeStamp)).ToLocal();
}

}  // namespace ProfileUtils
