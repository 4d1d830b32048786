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
#include "tests/support/app/Journey.h"
#include "tests/support/app/RestlessPlayer.h"
#include "ui/settings/SettingsManager.h"

// Mia and Tom have accounts that are alike, and one device. SEEDS=1-500 sends her on as many ways, STEPS=50 on longer
// ones; TRACE=1 tells each press.

using namespace Journey;

namespace {

// Like Mia, he is greeted by nothing that a day brings.
void AddTom(TestGame& game) {
    LocalServer::Account& tom = game.Backend.ChangeAccount(game.AddPlayer("Tom"));
    tom.dailyRewards = {.lastDay = LocalServer::Today(), .delivered = 1};
    tom.sale.isSeen = true;
    tom.quests = {.day = LocalServer::Today()};
}

// From wherever the one before has stopped.
void LogIn(TestGame& game, const char* name) {
    // Mia may have chosen another language for the device.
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

void OpenPlay(TestGame& game) {
    EXPECT_TRUE(PressOnUntil(game, "_controls/_playBtn"));
    game.Press("_controls/_playBtn");
}

// Begins at the ways to play. Without a tile, the deck that was chosen before stays.
int64_t ChooseDeck(TestGame& game, std::optional<size_t> tile = {}) {
    PressAll(game, {"_soloModeItem", "Practice", "_difficultyItemNovice"});
    EXPECT_TRUE(game.Until([] { return CanPress("_editDeckBtn"); }));
    if (tile)
        game.Press(game.FindAll("PlayWins/DeckTileToggle").at(*tile));
    return SceneObject::FindAll<DeckPickerWin>().at(0)->GetActiveDeckTile()->GetDeckId();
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

    // Where he arrives, past what greets him, then the menu, Play, the collection, the page of the events, and the deck
    // that is chosen for him.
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
        OpenPlay(Game);
        pages.push_back(std::to_string(ChooseDeck(Game)));
        return pages;
    }

    static void Prepare(TestGame& game) {
        AddTom(game);
        Draft(game, game.Ouid, "versus");
    }

    TestGame Game{{.IsPhone = GetParam() % 4 == 3, .Prepare = &Prepare}};
    RestlessPlayer Player{Game, GetParam()};
};

}  // namespace

TEST_P(SharedDevice, KeepsWhatOnePlayerDoesFromTheOther) {
    const int steps = FromOutside("STEPS", 15);
    LogIn(Game, "tom");
    const std::vector<std::string> before = LookAround();
    LogIn(Game, "mia");
    OpenPlay(Game);
    ChooseDeck(Game, 1);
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

// An opponent is found while she looks at her own things, and may come between two of her presses.
TEST_P(SharedDevice, LeadsToEachMatchThatIsReady) {
    const std::string ben = Game.AddPlayer("Ben");
    auto matching = [&] { return Game.Services().Matching; };
    Draft(Game, ben, "versus");
    // More losses would end her run.
    for (int match = 0; match < 2; match++) {
        PressAll(Game,
                 {"_controls/_playBtn", "_versusModeItem", "VersusArena", "_playButton", "_friendsBtn", "OwnProfile"});
        Player.Stroll();
        // Unless she has cancelled.
        if (matching()->IsLocalPlayerMatching()) {
            Join(Game, ben, MatchMode::VersusArena);
            ASSERT_TRUE(Game.Until([&] { return matching()->CurrentMatchReady() != nullptr; })) << Player.LastMoves();
            Player.Stroll();
            ASSERT_TRUE(Game.Until([] { return Scenes::Active() == GameNetworkManager::MatchScene; }, 60))
                << Player.LastMoves();
        }
        ASSERT_TRUE(Player.FindWayHome()) << Player.LastMoves();
    }
    Game.TakeErrors();
}

TEST(SharedDeviceOfOnePlayer, KeepsWhatSheHasChosenAndLearnt) {
    TestGame game({.Prepare = &AddTom});
    auto lastPlayed = [&] {
        OpenPlay(game);
        return game.TextOf("_quickplayItem/Caption");
    };
    const std::string usual = lastPlayed();
    const int64_t usualDeck = ChooseDeck(game);
    SettingsManager::Instance()->SetQuickplayData(SettingsData::PlayMode::Practice, SettingsData::PracticeMode::Expert,
                                                  {}, {}, 0, 0);
    DoinkerManager::SetLearnt("any");
    LogIn(game, "tom");
    EXPECT_EQ(lastPlayed(), usual);
    EXPECT_FALSE(DoinkerManager::IsLearnt("any"));
    LogIn(game, "mia");
    EXPECT_NE(lastPlayed(), usual);
    EXPECT_TRUE(DoinkerManager::IsLearnt("any"));

    const int64_t chosen = ChooseDeck(game, 1);
    EXPECT_NE(chosen, usualDeck);
    // It would open again.
    game.Press("PlayWins/_backBtn");
    LogIn(game, "mia");
    OpenPlay(game);
    EXPECT_EQ(ChooseDeck(game), chosen);
}

INSTANTIATE_TEST_SUITE_P(Seeds, SharedDevice, SeedsFromOutside({1, 2, 3}), testing::PrintToStringParamName());
