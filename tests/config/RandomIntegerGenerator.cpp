/*
 * Pins the exact numbers that a seed yields, so that a change to the algorithm shows up, and
 * checks the edges of ranges and seeds.
 */
#include "config/match/RandomIntegerGenerator.h"

#include <gtest/gtest.h>

#include <limits>
#include <vector>

static std::vector<int> SixDraws(int seed) {
    RandomIntegerGenerator generator(seed);
    std::vector<int> draws(6);
    for (int& draw : draws)
        draw = generator.GenerateInRange(0, 99);
    return draws;
}

TEST(RandomIntegerGenerator, RepeatsTheSequenceOfASeed) {
    EXPECT_EQ(SixDraws(0), (std::vector{92, 25, 99, 15, 12, 62}));
    EXPECT_EQ(SixDraws(12345), (std::vector{61, 84, 72, 45, 16, 65}));
    EXPECT_EQ(SixDraws(1), (std::vector{36, 20, 95, 25, 90, 36}));
    // The sign of a seed does not matter.
    EXPECT_EQ(SixDraws(-1), SixDraws(1));
}

TEST(RandomIntegerGenerator, RangesWithoutAChoiceDrawNothing) {
    constexpr int Most = std::numeric_limits<int>::max();
    RandomIntegerGenerator generator(0);
    EXPECT_EQ(generator.GenerateInRange(5, 5), 5);
    // A reversed range gives its first argument back.
    EXPECT_EQ(generator.GenerateInRange(7, 3), 7);
    // The greatest number is no end to choose up to.
    EXPECT_EQ(generator.GenerateInRange(9, Most), 9);
    // The calls above must not have advanced the generator, so this is still the first draw of
    // seed 0, which is 92.
    EXPECT_EQ(generator.GenerateInRange(0, 99), SixDraws(0)[0]);
}

TEST(RandomIntegerGenerator, StaysInRangeForEverySeed) {
    // The last one leaves nothing of the number that seeds are taken from.
    for (int seed : {std::numeric_limits<int>::min(), std::numeric_limits<int>::max(), 161'803'398}) {
        RandomIntegerGenerator generator(seed);
        for (int i = 0; i < 1000; i++) {
            // The range spans four billion, more than an int can hold, so the width must be
            // computed in a wider type.
            int value = generator.GenerateInRange(-2'000'000'000, 2'000'000'000);
            ASSERT_GE(value, -2'000'000'000);
            ASSERT_LE(value, 2'000'000'000);
        }
    }
}
