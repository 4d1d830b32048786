/*
 * Plays matches from the opening to their end by mouse, finger and gamepad, and once as a watcher
 * of both hands. The seeded tests share the range given by Seeds and stop at the first seed that
 * fails. In each, the seed sets both the match and the random input, so a failure can be repeated
 * by giving that seed as both ends of the range.
 */
#include <gtest/gtest.h>

#include "match/protocol/PlayerServiceClient.h"
#include "tests/match/input/WildPresses.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/TestTable.h"

using Device = BoardPlayer::Device;

namespace {

// SEEDS=5-40 plays more matches than one.
std::pair<int32_t, int32_t> Seeds() {
    // Both ends are played, so 5-40 means 36 matches; without the variable only seed 1 is.
    int32_t first = 1, last = 1;
    if (const char* range = std::getenv("SEEDS"))
        std::sscanf(range, "%d-%d", &first, &last);
    return {first, last};
}

void PlayMatchesByChance(const GameOptions& options, Device device) {
    TestTable table(options);
    // The failure check is needed because an EXPECT that fails elsewhere doesn't leave this loop.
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

TEST(WholeMatches, WhoWatchesBothHandsSeesAllChoicesAndMakesNone) {
    const char* deck =
        "moss_pup, tin_servant, night_post, hill_champion, sort_the_post, card_catalogue, dig_up, customs_officer, "
        "struck_from_the_ledger, moonlit_poacher, trick_of_the_reeds, kettle_ram, oracles_cat";
    // Counted over all seeds together, so a single match need not offer choices to both sides.
    PerPlayer<int> choices{};
    TestTable table;
    for (auto [seed, last] = Seeds(); seed <= last && !testing::Test::HasFailure(); seed++) {
        SCOPED_TRACE("seed " + std::to_string(seed));
        RandomIntegerGenerator chance(seed);
        ASSERT_TRUE(table.Begin(
            {.Seed = seed, .Deck = deck, .OpponentDeck = deck, .IsOpponentHuman = true, .IsWatched = true}));
        table.Host().SetDualSpectateTest(true);
        // The players decide only when the loop lets them, which keeps a choice open while the
        // watcher presses ten times.
        table.AreOthersPaused = true;
        ASSERT_TRUE(table.Watch());
        while (table.UntilShown() && !table.Host().IsGameOver()) {
            for (int i = 0; i < 10; i++)
                PressWildly(table, chance);
            if (table.Board().CurrentCustomUI)
                choices[BoardPlayer::Input().Offer().ShownSide()]++;
            table.LetOthersDecide();
        }
        // None of the wild presses may have left a decision waiting at the watcher's client.
        EXPECT_FALSE(table.Host().Connections.ObserverClients.front()->PopNextDecision());
        ASSERT_TRUE(table.UntilBackInMenu());
    }
    EXPECT_GT(choices[PlayerControllerType::Player], 0);
    EXPECT_GT(choices[PlayerControllerType::Opponent], 0);
}
