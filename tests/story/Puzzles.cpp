#include <gtest/gtest.h>

#include "match/board/cards/Card3D.h"
#include "match/board/cards/ClientCard.h"
#include "tests/story/StoryGame.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/ModeJourneys.h"
#include "tests/support/app/TestTable.h"

using namespace Journey;

TEST(Puzzles, ThePickerCountsWhatIsSolved) {
    StoryGame game({"puzzle_kitchen_act_1"});
    PressAll(game, {"_soloBtn", "_modeSelectContainer/Puzzle"});
    game.Look("PuzzlePicker");
    EXPECT_EQ(game.TextOf("_puzzlePanelsContainer/_bottomText"), "Play (0/3)");
    ASSERT_TRUE(game.Press("_puzzlePanelsContainer/Puzzles") && game.Reach("StoryState"));
    game.Run(3);
    game.Look("PuzzleMap");
    ASSERT_TRUE(game.PressCoin("puzzle_ram") && game.Answer() && game.FinishMatch(true));
    game.Run(3);
    Escape(game);
    ASSERT_TRUE(IsHome(game));
    PressAll(game, {"_soloBtn", "_modeSelectContainer/Puzzle"});
    ASSERT_TRUE(game.See("_puzzlePanelsContainer"));
    EXPECT_EQ(game.TextOf("_puzzlePanelsContainer/_bottomText"), "Play (1/3)");
}
