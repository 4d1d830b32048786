/*
 * Plays each puzzle of PuzzleSolutions to a win on a test table, and follows the puzzle picker and
 * the puzzle map through the app's screens. The first test splits a written solution at its
 * semicolons and looks up each part among the moves that PuzzleSearch lists for the host. The
 * other two start from a StoryGame that owns one puzzle act, and check the solved count and which
 * way out of the map passes through black.
 */
#include <gtest/gtest.h>

#include "menu/StateMachine.h"
#include "tests/story/StoryGame.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/TestTable.h"
#include "tests/support/rules/PuzzleSearch.h"
#include "tests/support/rules/PuzzleSolutions.h"
#include "ui/loading/LoadingScreenManager.h"

using namespace Journey;

class PuzzlesOnTheBoard : public testing::TestWithParam<PuzzleSolution> {};
INSTANTIATE_TEST_SUITE_P(Each, PuzzlesOnTheBoard, testing::ValuesIn(PuzzleSolutions),
                         [](const auto& row) { return row.param.Scenario; });

TEST_P(PuzzlesOnTheBoard, AreSolvedWithThePointer) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Scenario = GetParam().Scenario}));
    BoardPlayer player(table);
    for (const std::string& words : Text::Split(GetParam().Moves, ';')) {
        // The moves are listed anew for each step and only once the player is asked, because each
        // decision changes what the host allows next.
        ASSERT_TRUE(player.UntilAsked());
        table.TakePicture(GetParam().Scenario);
        const std::vector<PuzzleSearch::Move> moves = PuzzleSearch::ListMoves(table.Host());
        const auto move = std::ranges::find(moves, Text::Trim(words), &PuzzleSearch::Move::Words);
        // Guards the dereference below. Words that match no listed move end this puzzle's test and
        // are printed.
        ASSERT_NE(move, moves.end()) << words;
        player.CarryOut(move->Decision);
    }
    ASSERT_TRUE(table.UntilBackInMenu());
    EXPECT_EQ(table.Result(), SettingsData::EndGameType::Win);
}

TEST(Puzzles, ThePickerCountsWhatIsSolved) {
    StoryGame game({"puzzle_kitchen_act_1"});
    PressAll(game, {"_soloBtn", "_modeSelectContainer/Puzzle"});
    game.Run(1);
    game.Look("PuzzlePicker");
    // One that was still growing when its tab came would stay too large.
    EXPECT_FLOAT_EQ(game.Find("_puzzlePickerWin")->Transform().LocalScale().x, 1);
    // Nothing is solved yet. The single win further down must turn this label's ending into (1/3).
    EXPECT_TRUE(game.TextOf("_puzzlePanelsContainer/_bottomText").ends_with("(0/3)"));
    ASSERT_TRUE(game.Press("_puzzlePanelsContainer/Puzzles") && game.Reach("StoryState"));
    game.Run(3);
    game.Look("PuzzleMap");
    ASSERT_TRUE(game.PressCoin("puzzle_ram") && game.Answer());
    ASSERT_TRUE(game.WinMatch());
    game.Run(3);
    Escape(game);
    ASSERT_TRUE(IsHome(game));
    PressAll(game, {"_soloBtn", "_modeSelectContainer/Puzzle"});
    ASSERT_TRUE(game.See("_puzzlePanelsContainer"));
    EXPECT_TRUE(game.TextOf("_puzzlePanelsContainer/_bottomText").ends_with("(1/3)"));
}

TEST(Puzzles, OnlyTheWayBackFromTheirMapLeadsThroughBlack) {
    StoryGame game({"puzzle_kitchen_act_1"});
    // A failed ASSERT_TRUE in here leaves only the lambda, so the test itself goes on after it.
    auto enter = [&] {
        PressAll(game, {"_modeSelectContainer/Puzzle", "_puzzlePanelsContainer/Puzzles"});
        ASSERT_TRUE(game.Reach("StoryState"));
        game.Run(3);
    };
    auto leavesThroughBlack = [&] {
        // Gathered over all polls, since the blackout may be active for only part of the way. A
        // single look after the state has changed could miss it.
        bool isDark = false;
        EXPECT_TRUE(game.Until([&] {
            isDark |= LoadingScreenManager::Instance()->Object().FindChild("_blackout")->IsActive();
            return TestGame::CurrentState() != "StoryState";
        }));
        return isDark;
    };
    game.Press("_soloBtn");
    enter();
    Escape(game);
    EXPECT_TRUE(leavesThroughBlack());
    enter();
    StateMachine::GoTo({"AvatarPickerState"});
    EXPECT_FALSE(leavesThroughBlack());
}
