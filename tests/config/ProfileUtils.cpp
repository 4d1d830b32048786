/*
 * Checks the split of total experience into a level and its remainder, and the conversion of Unix
 * time to local time.
 */
#include "config/modes/ProfileUtils.h"

#include <gtest/gtest.h>

TEST(ProfileUtils, SplitsExperienceIntoLevels) {
    struct {
        int Total, Level, Relative, Needed;
    } cases[] = {
        {-3, 1, -3, 25},      {0, 1, 0, 25},          {24, 1, 24, 25},    {25, 2, 0, 45},         {945, 10, 0, 180},
        {22'245, 50, 0, 880}, {23'124, 50, 879, 880}, {23'125, 50, 0, 0}, {30'000, 50, 6'875, 0},
    };
    // At 25 the first level is used up: level 2, remainder 0, 45 to go. Level 50 is the last;
    // beyond 23,125 the surplus just grows, so 30,000 leaves 6,875.
    for (auto& [total, level, relative, needed] : cases) {
        auto data = ProfileUtils::CalculateXpData(total);
        EXPECT_EQ(data.Lvl, level) << total;
        EXPECT_EQ(data.RelativeXp, relative) << total;
        EXPECT_EQ(data.XpToLevel, needed) << total;
    }
    EXPECT_EQ(ProfileUtils::GetXpNeededForLevelUp(0), 0);
}

TEST(ProfileUtils, KeepsFractionsOfATimestamp) {
    DateTime start = DateTime::FromUnixSeconds(0).ToLocal();
    EXPECT_EQ(ProfileUtils::UnixTimeStampToDateTime(1.5) - start, TimeSpan::FromSeconds(1.5));
}
