#include <gtest/gtest.h>

#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/TestTable.h"

using Device = BoardPlayer::Device;

namespace {

// SEEDS=5-40 plays more matches than one.
std::pair<int32_t, int32_t> Seeds() {
    int32_t first = 1, last = 1;
    if (const char* range = std::getenv("SEEDS"))
        std::sscanf(range, "%d-%d", &first, &last);
    return {first, last};
}

void PlayMatchesByChance(const GameOptions& options, Device device) {
    TestTable table(options);
    for (auto [seed, last] = Seeds(); seed <= last && !testing::Test::HasFailure(); seed++) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        ASSERT_TRUE(table.Begin({.Seed = seed, .Deck = "random", .OpponentDeck = "random", .IsOpponentHuman = true}));
        BoardPlayer player(table, device, seed);
        ASSERT_TRUE(player.PlayToEnd());
    }
}

}  // namespace

TEST(WholeMatches, APracticeMatchIsPlayedWithTheMouseFromTheOpeningHandToItsResult) {
    TestGame game;
    ASSERT_TRUE(game.StartMatch());
    EXPECT_TRUE(BoardPlayer(game).PlayToEnd());
    EXPECT_TRUE(game.See("EndGameWin"));
}

TEST(WholeMatches, TheMouseCanDoAllThatIsOffered) {
    PlayMatchesByChance({}, Device::Pointer);
}

TEST(WholeMatches, AFingerCanDoAllThatIsOffered) {
    PlayMatchesByChance({.IsPhone = true}, Device::Pointer);
}

TEST(WholeMatches, AGamepadCanDoAllThatIsOffered) {
    PlayMatchesByChance({}, Device::Gamepad);
}
