#include <gtest/gtest.h>

#include "cards/Card3D.h"
#include "cards/ClientCard.h"
#include "tests/story/StoryGame.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/ModeJourneys.h"
#include "tests/support/app/TestTable.h"

using namespace Journey;

namespace {

struct Solution {
    const char* Scenario;
    // A card, and what it is played at. Without a target it goes into the left lane.
    std::vector<std::pair<std::string, std::string>> Plays;
    std::string Attacker;
};

const Solution Solutions[] = {
    {"puzzle_ram", {{"kettle_ram", ""}, {"iron_ladle", "kettle_ram"}}, "kettle_ram"},
    {"puzzle_guard", {{"hammer_toss", "lamp_novice"}, {"kindle", "ridge_boar"}}, "ridge_boar"},
    {"puzzle_breath", {{"kettle_ram", ""}, {"iron_ladle", "kettle_ram"}, {"bulls_breath", "kettle_ram"}}, "kettle_ram"},
    {"puzzle_blot", {{"blot", "ferry_toad"}, {"kindle", "wind_up_knight"}}, "wind_up_knight"},
    {"puzzle_lane", {{"kindle", "pastry_golem"}, {"change_of_course", "pastry_golem"}}, "pastry_golem"},
    {"puzzle_swap", {{"topsy_turvy", "stubborn_goat"}, {"bulls_breath", "stubborn_goat"}}, "stubborn_goat"},
};

Ref<Card3D> FindCard(const std::string& name) {
    using enum GameZoneName;
    using Side = TestTable::Side;
    for (const auto& cards :
         {TestTable::Cards(Hand), TestTable::Cards(CreatureBoard), TestTable::Cards(CreatureBoard, Side::Player, 1),
          TestTable::Cards(CreatureBoard, Side::Opponent)}) {
        for (const Ref<Card3D>& card : cards) {
            if (card->ClientCard->CardId == StoryGame::Id(name))
                return card;
        }
    }
    throw std::runtime_error(name + " is not in the puzzle");
}

class Puzzle : public testing::TestWithParam<Solution> {};
INSTANTIATE_TEST_SUITE_P(Each, Puzzle, testing::ValuesIn(Solutions),
                         [](const auto& row) { return row.param.Scenario; });

}  // namespace

TEST_P(Puzzle, IsSolvedWithThePointerInOneTurn) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Scenario = GetParam().Scenario}));
    BoardPlayer player(table);
    for (const auto& [card, target] : GetParam().Plays) {
        ASSERT_TRUE(player.UntilAsked());
        if (target.empty())
            player.Play(FindCard(card));
        else
            player.Aim(FindCard(card), FindCard(target));
    }
    ASSERT_TRUE(player.UntilAsked());
    table.TakePicture(GetParam().Scenario);
    player.Aim(FindCard(GetParam().Attacker), table.Cards(GameZoneName::AvatarBoard, TestTable::Side::Opponent).at(0));
    ASSERT_TRUE(table.UntilBackInMenu());
    EXPECT_EQ(table.Result(), SettingsData::EndGameType::Win);
}

TEST(Puzzles, ThePickerCountsWhatIsSolved) {
    StoryGame game({"puzzle_kitchen_act_1"});
    PressAll(game, {"_soloBtn", "_modeSelectContainer/Puzzle"});
    game.Run(1);
    game.Look("PuzzlePicker");
    EXPECT_FLOAT_EQ(game.Find("_puzzlePickerWin")->Transform().LocalScale().x, 1);
    EXPECT_TRUE(game.TextOf("_puzzlePanelsContainer/_bottomText").ends_with("(0/3)"));
    ASSERT_TRUE(game.Press("_puzzlePanelsContainer/Puzzles") && game.Reach("StoryState"));
    game.Run(3);
    game.Look("PuzzleMap");
    ASSERT_TRUE(game.PressCoin("puzzle_ram") && game.Answer());
    ASSERT_TRUE(game.FinishMatch(true));
    game.Run(3);
    Escape(game);
    ASSERT_TRUE(IsHome(game));
    PressAll(game, {"_soloBtn", "_modeSelectContainer/Puzzle"});
    ASSERT_TRUE(game.See("_puzzlePanelsContainer"));
    EXPECT_TRUE(game.TextOf("_puzzlePanelsContainer/_bottomText").ends_with("(1/3)"));
}
