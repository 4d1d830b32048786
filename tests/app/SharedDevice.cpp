#include <regex>

#include "base/Random.h"
#include "collection/decks/DeckPickerWin.h"
#include "engine/Scenes.h"
#include "engine/ui/Label.h"
#include "localserver/Today.h"
#include "match/session/GameNetworkManager.h"
#include "menu/hints/DoinkerManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Matching.h"
#include "tests/support/app/FromOutside.h"
#include "tests/support/app/ModeJourneys.h"
#include "tests/support/app/RestlessPlayer.h"
#include "ui/settings/SettingsManager.h"

// Mia and Tom have accounts that are alike, and one device. SEEDS=1-500 sends her on as many ways, STEPS=50 on longer
// ones; TRACE=1 tells each press.

using namespace Journey;

namespace {

// His day brings no greeting, either.
void AddTom(TestGame& game) {
    LocalServer::Account& tom = game.Backend.ChangeAccount(game.AddPlayer("Tom"));
    tom.dailyRewards = {.lastDay = LocalServer::Today(), .delivered = 1};
    tom.sale.isSeen = true;
    tom.quests = {.day = LocalServer::Today()};
}

// From wherever the one before has stopped.
void LogIn(TestGame& game, const char* name) {
    // She may have chosen another one for the device.
    SettingsManager::Instance()->RestoreCurrentLanguage(LocalizedLanguage::en_US);
    ServicesManager::LogOutOfApplication();
    ASSERT_TRUE(game.See("_firstTimeSignOnWin/_option1Button", 60));
    PressAll(game, {"_firstTimeSignOnWin/_option1Button"});
    ASSERT_TRUE(game.See("_loginWin"));
    game.Run(0.5);
    game.Type(name);
    game.PressKey(Key::Tab);
    game.Type("Secret12");
    game.PressKey(Key::Return);
    auto isPastStart = [] {
        return !TestGame::CurrentState().empty() && TestGame::CurrentState() != "InitializationState";
    };
    ASSERT_TRUE(game.Until([&] { return HasDialog() || isPastStart(); }, 120));
}

class SharedDevice : public testing::TestWithParam<unsigned> {
protected:
    SharedDevice() { Random::SeedForTest(GetParam()); }

    // All texts of the screen, without what a clock has changed.
    static std::string Read() {
        std::string page = TestGame::CurrentState() + "\n";
        for (const Ref<Label>& label : SceneObject::FindAll<Label>()) {
            if (label->IsActiveAndEnabled())
                page += label->Name() + ": " + std::regex_replace(label->Text(), std::regex("[0-9]+"), "#") + "\n";
        }
        return page;
    }

    // Where he arrives, past what greets him, then the menu, Play, the collection and the page of the events.
    std::vector<std::string> LookAround() {
        constexpr std::string_view Doors[] = {"_controls/_playBtn", "_collectionBtn", "_controls/_eventsBtn"};
        Game.Run(3);
        std::vector<std::string> pages{HasDialog() ? Game.TextOf("_genericTopBodyText") : TestGame::CurrentState()};
        EXPECT_TRUE(PressOnUntil(Game, Doors[0]));
        Game.Run(1);
        pages.push_back(Read());
        for (std::string_view door : Doors) {
            Game.Press(door);
            Game.Run(3);
            pages.push_back(Read());
            Escape(Game);
            EXPECT_TRUE(IsHome(Game));
        }
        return pages;
    }

    TestGame Game{{.IsPhone = GetParam() % 4 == 3, .Prepare = &AddTom}};
    RestlessPlayer Player{Game, GetParam()};
};

}  // namespace

TEST_P(SharedDevice, KeepsWhatOnePlayerDoesFromTheOther) {
    const int steps = FromOutside("STEPS", 15);
    LogIn(Game, "tom");
    const std::vector<std::string> before = LookAround();
    LogIn(Game, "mia");
    for (int step = 0; step < steps; step++)
        Player.Stroll();
    if (GetParam() % 3 == 0)
        Game.StartMatch();
    LogIn(Game, "tom");
    const std::vector<std::string> after = LookAround();
    for (size_t page = 0; page < before.size(); page++)
        EXPECT_EQ(after[page], before[page]) << Player.LastMoves();
    Game.TakeErrors();
}

TEST_P(SharedDevice, LeadsToEachMatchThatIsReady) {
    const int steps = FromOutside("STEPS", 2);
    for (int step = 0; step < steps; step++) {
        Player.Stroll();
        Matching& matching = *Game.Services().Matching;
        matching.MatchRequestCancel();
        Game.Until([&] { return !matching.IsSeeking(); });
        if (!matching.CurrentMatchReady())
            matching.MatchRequestAdd({.deckId = 1, .matchMode = MatchMode::PracticeBattle}, [](auto&&) {});
        ASSERT_TRUE(Game.Until([&] { return matching.CurrentMatchReady() != nullptr; })) << Player.LastMoves();
        // There is time for another press.
        Player.Stroll();
        ASSERT_TRUE(Game.Until([] { return Scenes::Active() == GameNetworkManager::MatchScene; }, 60))
            << Player.LastMoves();
        ASSERT_TRUE(Player.FindWayHome()) << Player.LastMoves();
    }
    Game.TakeErrors();
}

TEST(SharedDeviceOfOnePlayer, KeepsWhatSheHasChosenAndLearnt) {
    TestGame game({.Prepare = &AddTom});
    auto playAgain = [&] {
        EXPECT_TRUE(PressOnUntil(game, "_controls/_playBtn"));
        game.Press("_controls/_playBtn");
        return game.TextOf("_quickplayItem/Caption");
    };
    auto chooseDeck = [&](std::optional<size_t> tile) {
        PressAll(game, {"_soloModeItem", "Practice", "_difficultyItemNovice"});
        EXPECT_TRUE(game.Until([] { return CanPress("_editDeckBtn"); }));
        if (tile)
            game.Press(game.FindAll("PlayWins/DeckTileToggle").at(*tile));
        return SceneObject::FindAll<DeckPickerWin>().at(0)->GetActiveDeckTile()->GetDeckId();
    };
    const std::string usual = playAgain();
    const int64_t usualDeck = chooseDeck({});
    SettingsManager::Instance()->SetQuickplayData(SettingsData::PlayMode::Practice, SettingsData::PracticeMode::Expert,
                                                  {}, {}, 0, 0);
    DoinkerManager::SetLearnt("any");
    LogIn(game, "tom");
    EXPECT_EQ(playAgain(), usual);
    EXPECT_FALSE(DoinkerManager::IsLearnt("any"));
    LogIn(game, "mia");
    EXPECT_NE(playAgain(), usual);
    EXPECT_TRUE(DoinkerManager::IsLearnt("any"));

    const int64_t chosen = chooseDeck(1);
    EXPECT_NE(chosen, usualDeck);
    LogIn(game, "mia");
    playAgain();
    EXPECT_EQ(chooseDeck({}), chosen);
}

INSTANTIATE_TEST_SUITE_P(Seeds, SharedDevice, SeedsFromOutside({1, 2, 3}), testing::PrintToStringParamName());
