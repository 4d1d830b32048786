/*
 * Draws often enough to see both the limits and the spread of the random numbers, and checks the
 * form of the guids.
 */
#include "base/Random.h"

#include <gtest/gtest.h>

#include <regex>
#include <set>

namespace {

TEST(Random, StaysInItsRangeAndReachesAllOfIt) {
    std::set<int> seen;
    float lowest = 1, highest = -1;
    for (int i = 0; i < 1'000; i++) {
        seen.insert(Random::Below(6));
        float value = Random::Between(-1, 1);
        lowest = std::min(lowest, value);
        highest = std::max(highest, value);
    }
    EXPECT_EQ(seen, (std::set{0, 1, 2, 3, 4, 5}));
    EXPECT_GE(lowest, -1);
    // A single draw falls this low once in 20, so 1,000 draws practically can't all miss it.
    EXPECT_LT(lowest, -0.9f);
    EXPECT_LE(highest, 1);
    EXPECT_GT(highest, 0.9f);
    // Empty ranges give their start instead of dividing by 0.
    EXPECT_EQ(Random::Below(0), 0);
    EXPECT_EQ(Random::Between(3, 3), 3);
}

TEST(Random, GuidsHaveTheirFormAndDiffer) {
    // The fixed 4 is the version of random guids, and 8, 9, a or b carries the variant bits.
    std::regex form("[0-9a-f]{8}-[0-9a-f]{4}-4[0-9a-f]{3}-[89ab][0-9a-f]{3}-[0-9a-f]{12}");
    std::set<std::string> guids;
    for (int i = 0; i < 100; i++) {
        const std::string guid = Random::Guid();
        EXPECT_TRUE(std::regex_match(guid, form)) << guid;
        guids.insert(guid);
    }
    EXPECT_EQ(guids.size(), 100);
}

}  // namespace
