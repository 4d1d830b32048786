/*
 * Plays whole matches, one for each seed, and compares the board with the host's state whenever
 * the player is asked for a decision. The seed settles the options of the match and, in the second
 * test, also the moment at which the connection is cut. Both tests share one comparison, which
 * reports each difference as a failure and tells its caller whether to go on.
 */
#include <gtest/gtest.h>

#include "config/GameManager.h"
#include "tests/support/app/FromOutside.h"
#include "tests/support/app/TestTable.h"
#include "ui/settings/SettingsManager.h"

// MATCHES=1000 plays so many in each test, FIRST_MATCH=17 begins with that seed.

namespace {

// One seed after another goes through all scenarios, and through the ordinary match against a person.
MatchOptions OptionsOf(int32_t seed) {
    const auto& scenarios = GameManager::Instance().Config->Scenarios;
    // Halving gives each even seed the next scenario: seed 2 takes index 1, seed 4 index 2, and
    // the remainder wraps round at the end of the list. Odd seeds alternate instead: 1 and 5 meet
    // a human opponent, 3 and 7 do not.
    const size_t round = static_cast<size_t>(seed) / 2;
    if (seed % 2 == 1)
        return {.Seed = seed, .Deck = "random", .OpponentDeck = "random", .IsOpponentHuman = round % 2 == 0};
    return {.Seed = seed, .Scenario = scenarios[round % scenarios.size()]->ResourceId.UniqueName, .Deck = "random"};
}

void EmptyAllEffects() {
    for (const auto& definition : GameManager::Instance().Config->CardFxDefinitions) {
        // The name has to be copied first, because the assignment below clears it together with
        // the rest.
        const std::string name = definition->Name;
        *definition = {};
        definition->Name = name;
    }
}

bool IsBoardRight(TestTable& table) {
    const std::vector<std::string> differences = table.Differences();
    // ADD_FAILURE does not leave the function, so the whole list of differences is reported before
    // the picture is taken.
    for (const std::string& difference : differences)
        ADD_FAILURE() << "Turn " << table.TurnCount() << ": " << difference;
    if (!differences.empty())
        table.TakePicture("WrongBoard");
    return differences.empty();
}

class WholeMatch : public testing::TestWithParam<int32_t> {};

}  // namespace

TEST_P(WholeMatch, BoardEqualsTheHostsStateWheneverThePlayerIsAsked) {
    TestTable table;
    // Seeds such as 3 and 6 play with emptied definitions: the board must come right even when no
    // effect has anything to show.
    if (GetParam() % 3 == 0)
        EmptyAllEffects();
    ASSERT_TRUE(table.Begin(OptionsOf(GetParam())));
    ASSERT_TRUE(table.PlayToEnd([&] { return IsBoardRight(table); }));

    const bool hasWon = table.Host().WinnerId.Id == table.UidOf(PlayerControllerType::Player);
    // Without a valid winner hasWon means nothing, so the result is then left unchecked.
    if (table.Host().WinnerId.IsValid())
        EXPECT_EQ(table.Result(), hasWon ? SettingsData::EndGameType::Win : SettingsData::EndGameType::Lose);
}

TEST_P(WholeMatch, BoardComesBackAfterTheConnectionIsCut) {
    TestTable table;
    ASSERT_TRUE(table.Begin(OptionsOf(GetParam())));
    // The generator starts from the seed, so a seed that fails is cut at the same point when it is
    // run again. A draw of 17 makes a pause of 1.7.
    RandomIntegerGenerator chance(GetParam());
    int decisionsBefore = chance.GenerateInRange(0, 20);
    const double pause = chance.GenerateInRange(0, 30) / 10.0;
    auto isOverBefore = [&] {
        for (int decisions = decisionsBefore; decisions > 0 && table.UntilAsked(); decisions--)
            table.DecideByChance();
        // The match can also end during this pause, so the host is asked only afterwards.
        table.Run(pause);
        return table.Host().IsGameOver();
    };
    // A short match is played again, and cut earlier.
    while (isOverBefore()) {
        // Integer halving goes 5, 2, 1, 0; at 0 the connection is cut after the pause alone.
        decisionsBefore /= 2;
        ASSERT_TRUE(table.UntilBackInMenu() && table.Begin(OptionsOf(GetParam())));
    }

    table.CutConnection();
    // What was on its way before is still shown; the player waits for nothing else.
    double waited = 0;
    ASSERT_TRUE(table.Until(
        [&] {
            // The condition does the counting too: a check adds one frame of waiting only if no
            // sequence is in progress. Time spent on showing earlier events therefore does not
            // count towards the limit of 2 below.
            waited += TestTable::Conductor().HasSequenceInProgress() ? 0 : TestTable::FrameTime;
            return table.IsAsked() || table.Host().IsGameOver();
        },
        240));
    EXPECT_LT(waited, 2);
    for (int decisions = 0; decisions < 8 && table.UntilAsked(); decisions++) {
        // During the mulligan there need not be an action on offer, so that phase is let through.
        EXPECT_TRUE(table.List().is_mulligan_phase() || TestTable::Board().CommandOffer.CanPlayerTakeAction());
        ASSERT_TRUE(IsBoardRight(table));
        table.DecideByChance();
    }
}

// The end of the range is exclusive: without settings from outside, seeds 1, 2 and 3 are played,
// which are a human opponent, a scenario, and a match with emptied effects. The seed becomes part
// of the test's name.
INSTANTIATE_TEST_SUITE_P(Seeds, WholeMatch,
                         testing::Range(FromOutside("FIRST_MATCH", 1),
                                        FromOutside("FIRST_MATCH", 1) + FromOutside("MATCHES", 3)),
                         testing::PrintToStringParamName());
