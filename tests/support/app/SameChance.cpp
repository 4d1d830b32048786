#include <gtest/gtest.h>

#include "base/Random.h"

namespace {

// Shuffles, packs and opponents are the same in each run of a test of the whole game, whichever tests came before it.
class SameChance : public testing::EmptyTestEventListener {
    void OnTestStart(const testing::TestInfo&) override { Random::SeedForTest(1); }
};

[[maybe_unused]] const bool isListening = (testing::UnitTest::GetInstance()->listeners().Append(new SameChance), true);

}  // namespace
