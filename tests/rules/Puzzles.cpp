/*
 * Holds every puzzle of the campaigns against its written solution. One test compares the two sets
 * of names, and the other runs a search for each solution and expects exactly the written moves
 * and no use of chance.
 */
#include <gtest/gtest.h>

#include <set>

#include "base/Log.h"
#include "base/Text.h"
#include "tests/support/rules/PuzzleSearch.h"
#include "tests/support/rules/PuzzleSolutions.h"

class Puzzles : public testing::TestWithParam<PuzzleSolution> {};
// The scenario name becomes part of the test name, so it may hold only letters, digits and
// underscores.
INSTANTIATE_TEST_SUITE_P(Each, Puzzles, testing::ValuesIn(PuzzleSolutions),
                         [](const auto& row) { return row.param.Scenario; });

TEST(PuzzleSolutions, AreWrittenForEachPuzzle) {
    GameManager::Instance().InitializeForSim();
    std::set<std::string> puzzles, solved;
    for (const Ptr<Campaign>& campaign : GameManager::Instance().Config->Campaigns) {
        if (!campaign->IsPuzzle)
            continue;
        for (const Ptr<Act>& act : campaign->Acts) {
            for (const Ptr<Chapter>& chapter : act->Chapters) {
                for (const Ptr<ChapterEvent>& event : chapter->ChapterEvents)
                    puzzles.insert(event->ResourceId.UniqueName);
            }
        }
    }
    for (const PuzzleSolution& solution : PuzzleSolutions)
        solved.insert(solution.Scenario);
    // Equal sets catch both a puzzle without a solution and a solution whose puzzle is gone.
    EXPECT_EQ(solved, puzzles);
}

TEST_P(Puzzles, HaveOneWayToWinThatOwesNothingToChance) {
    GameManager::Instance().InitializeForSim();
    // Each of many thousand matches would write its lines.
    Log::SetConsole(false);
    const PuzzleSearch search(UniqueResourceId::FromName(GetParam().Scenario).Id);
    Log::SetConsole(true);
    std::vector<std::string> ways;
    for (const PuzzleSearch::Way& way : search.Ways())
        ways.push_back(Text::Join(way, "; "));
    // Comparing the whole list fails on a second way to win as well as on none.
    EXPECT_EQ(ways, std::vector<std::string>{GetParam().Moves});
    EXPECT_FALSE(search.AsksChance());
}
