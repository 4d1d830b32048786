/*
 * Brings matches to their end and follows the player from the result over levels and rewards to
 * the menu, into another match or back to an arena run. PlayOne starts a match, ends it with a
 * cheat and waits for the state of the result; the test then reads the texts there and goes on
 * with Dismiss. Other tests leave the match, watch one or let calls fail. Where calls are made to
 * fail, the errors are taken away at the end, as they were expected.
 */
#include <gtest/gtest.h>

#include "engine/sound/Music.h"
#include "engine/ui/Pointer.h"
#include "localserver/Today.h"
#include "match/protocol/PlayerServiceClient.h"
#include "match/session/GameNetworkManager.h"
#include "modes/ranked/BattleVictoriesWin.h"
#include "services/core/ServerMessages.h"
#include "services/features/progress/CampaignService.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Rewards.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/ScreenSizes.h"
#include "tests/support/app/TestTable.h"
#include "tests/support/localserver/BackendCalls.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

namespace {

void End(CcgCheat::CheatType outcome) {
    CcgCheat::CheatRequest cheat;
    cheat.set_type(outcome);
    // The cheat names the local player, so win and loss are meant from their side.
    cheat.set_player_unique_id(GameNetworkManager::Instance()->GetLocalPlayerNetId().Id);
    GameNetworkManager::Instance()->SendCheat(cheat);
}

// A match of the backend, decided by a cheat.
bool PlayOne(TestGame& game, CcgCheat::CheatType outcome, MatchType countsAs = MatchType::Solo) {
    // The cheat has to wait until the turn button shows that the match is under way.
    if (!game.StartMatch() || !game.See("_endTurn"))
        return false;
    // Changed after the start and before the end: the match begins as usual, and the remembered
    // request already has the other type when the result comes.
    SettingsManager::Instance()->LastRetryMatchRequestData->Request.matchType = countsAs;
    End(outcome);
    return game.Reach("EndGameState", 60);
}

// Waits for the words before pressing, since a press on something just come may not count. A
// missing label is reported, but the test goes on.
void Dismiss(TestGame& game) {
    EXPECT_TRUE(game.See("_clickAnywhereLbl"));
    game.Press("_clickAnywhereBtn");
}

}  // namespace

TEST(EndOfMatch, AWinAndALossBringTheSecondLevel) {
    TestGame game({.IsTester = true});
    ASSERT_TRUE(PlayOne(game, CcgCheat::FORCE_WIN, MatchType::Multi));
    game.TakeStrip("VictoryComes", 2.4);
    ASSERT_TRUE(game.See("_levelSection"));
    game.Run(3.5);
    game.Look("Victory");
    EXPECT_EQ(game.TextOf("_titleImage"), Localized("com.gorsefendigital.brisel.gameover.WinTitle"));
    // The win brings 20 of the 25 points needed. The loss below adds 10, and with 30 in all the
    // second level is reached.
    EXPECT_EQ(game.TextOf("_levelSection/Bar"), "20/25");
    EXPECT_EQ(game.TextOf("_battleVictoriesWin/_goldLbl"), "+" + Localized("loginReward.gold.description", 15));
    EXPECT_FALSE(game.Find("_goldSection"));
    Dismiss(game);
    ASSERT_TRUE(game.Reach("MainMenu"));

    ASSERT_TRUE(PlayOne(game, CcgCheat::FORCE_LOSE));
    // Looks for the label first, as it is not there until the result is; then waits for the number
    // to change.
    ASSERT_TRUE(game.Until([&] { return game.Find("_lvlLbl") && game.TextOf("_lvlLbl") == "2"; }));
    game.Look("Defeat");
    Dismiss(game);
    game.TakeStrip("LevelUpComes", 3);
    ASSERT_TRUE(game.See("NewLevel"));
    game.TakePicture("LevelUp");
    Dismiss(game);
    // The new level brings a reward, so its state comes between the result and the menu.
    ASSERT_TRUE(game.Reach("RewardsState") && game.See("RewardContainer_Book_Rarity_1"));
    game.PressAt(game.Find("RewardContainer_Book_Rarity_1"));
    game.Press("RewardsWin/_clickAnywhereBtn");
    EXPECT_TRUE(game.Reach("MainMenu"));
    constexpr int32_t Win = 20, Loss = 10;
    EXPECT_EQ(game.Services().Profile->ProfileDescription().xp, Win + Loss);
}

TEST(EndOfMatch, WhoPressesOnStillSeesTheResult) {
    TestGame game({.IsTester = true});
    ASSERT_TRUE(game.StartMatch() && game.See("_endTurn"));
    End(CcgCheat::FORCE_WIN);
    constexpr double Rhythm = 0.2, SecondsToComeAndGo = 0.6;
    // Presses at a fixed place, whatever is there, and tells whether the result can be found after
    // the pause.
    auto pressOn = [&] {
        game.PressAt(Vector2(640, 120));
        game.Run(Rhythm);
        return static_cast<bool>(game.Find("_titleImage"));
    };
    // The first presses fall before the result has come; the time is taken from when it is first
    // found.
    ASSERT_TRUE(game.Until(pressOn));
    const double began = Pointer::SecondsWatched();
    while (pressOn()) {
    }
    // Coming and going take 0.6 seconds, the look takes what Pointer asks for, and up to one beat
    // of 0.2 passes before the next press falls. A shorter stay would mean that a press meant for
    // the match had closed the result.
    EXPECT_GE(Pointer::SecondsWatched() - began, SecondsToComeAndGo + Pointer::SecondsToLook + Rhythm);
    EXPECT_TRUE(game.Reach("MainMenu"));
}

TEST(EndOfMatch, ADefeatCanBeReadOnTheLongestPhones) {
    // The size is taken by name from the list of screens, so the test follows if that entry
    // changes.
    TestGame game({.IsPhone = true, .IsTester = true, .Size = SizeNamed("Phone").Size});
    ASSERT_TRUE(PlayOne(game, CcgCheat::FORCE_LOSE) && game.See("_levelSection") && game.See("_clickAnywhereLbl"));
    game.Run(3.5);
    game.Look("DefeatOnLongPhone");
}

TEST(EndOfMatch, TheMenusMusicPlaysWhileAMessageIsReadBeforeTheResult) {
    TestGame game({.IsTester = true});
    ASSERT_TRUE(game.StartMatch() && game.See("_endTurn"));
    // The player reads it first.
    BackendCalls::AsOperator(game.Backend, "message",
                             JsonValue::Parse(R"({"messageType": "popup", "message": "Hello"})"));
    // Fetched while the match still runs, so that the message is waiting when the menu comes.
    game.Services().ServerMessages->Refresh();
    End(CcgCheat::FORCE_WIN);
    // The menu with its message comes first here, and the result only after the message is
    // confirmed.
    ASSERT_TRUE(game.Reach("MainMenu", 60) && game.See("_genericBodyText"));
    EXPECT_TRUE(game.Until([] { return Music::Volume() == 1; }));
    game.Press("_buttonConfirm");
    ASSERT_TRUE(game.See("_titleImage"));
    // The volume is checked with the clip, as the right music could still be playing too softly.
    EXPECT_TRUE(game.Until([] { return Music::CurrentClip() == "victory" && Music::Volume() == 1; }));
}

TEST(EndOfMatch, TheHighestLevelLeadsToNoOther) {
    // The 20 points of one win make 22260, enough for level 50.
    constexpr int32_t JustBelowIt = 22'240;
    TestGame game({.IsTester = true,
                   .Prepare = [](TestGame& game) { game.Backend.ChangeAccount(game.Ouid).owned.xp = JustBelowIt; }});
    ASSERT_TRUE(PlayOne(game, CcgCheat::FORCE_WIN));
    ASSERT_TRUE(game.Until([&] { return game.Find("_lvlLbl") && game.TextOf("_lvlLbl") == "50"; }));
    game.Run(2);
    // There is no next level to count towards, so the bar has no numbers.
    EXPECT_EQ(game.TextOf("_levelSection/Bar"), "");
    game.Look("HighestLevel");
}

TEST(EndOfMatch, TellsThatTheGoldOfTodayIsEarned) {
    // The whole gold of the day is booked before the match, so this win can add none and the line
    // says so instead of naming a sum.
    TestGame game({.IsTester = true, .Prepare = [](TestGame& game) {
                       game.Backend.ChangeAccount(game.Ouid).dailyGold[LocalServer::Today()] =
                           BattleVictoriesWin::MostDailyGold;
                   }});
    ASSERT_TRUE(PlayOne(game, CcgCheat::FORCE_WIN, MatchType::Multi));
    ASSERT_TRUE(game.See("_battleVictoriesWin"));
    EXPECT_EQ(game.TextOf("_battleVictoriesWin/_goldLbl"), Localized("endGameWin.goldEarned"));
    game.Run(3.5);
    game.Look("VictoryWithoutGold");
}

TEST(EndOfMatch, ARetryLeadsIntoTheMatchAgainOrTellsWhyNot) {
    TestGame game({.IsTester = true});
    ASSERT_TRUE(PlayOne(game, CcgCheat::FORCE_LOSE));
    // Set directly, in place of a press on a retry button. Dismiss then leads into a match and not
    // to the menu.
    SettingsManager::Instance()->LastRetryMatchRequestData->IsRetryRequested = true;
    Dismiss(game);
    ASSERT_TRUE(game.Reach(GameNetworkManager::MatchScene) && game.See("_endTurn"));

    GameNetworkManager::Instance()->PlayerExitGameRequested();
    ASSERT_TRUE(game.Reach("EndGameState", 60));
    SettingsManager::Instance()->LastRetryMatchRequestData->IsRetryRequested = true;
    // Only the next request for a match fails; the dialog it brings must lead back to the menu.
    game.AnswerOnce("/Matching/add", {.Status = 500});
    Dismiss(game);
    game.Press("_buttonConfirm");
    EXPECT_TRUE(game.Reach("MainMenu"));

    // Together with the 10 points of the first loss this win passes 25, so a new level and its
    // reward stand between the result and the match asked for.
    ASSERT_TRUE(PlayOne(game, CcgCheat::FORCE_WIN));
    SettingsManager::Instance()->LastRetryMatchRequestData->IsRetryRequested = true;
    // The request is taken, but no match comes of it.
    game.AnswerOnce("/Matching/add", {.Body = R"({"resultCode": 0, "refreshPeriodSeconds": 3})"});
    // From here on each question after the match fails, not just one.
    game.Http.Handlers.Add("POST", "/Matching/refresh",
                           [](const ServerRequest&) { return ServerReply{.Status = 500}; });
    Dismiss(game);
    ASSERT_TRUE(game.See("NewLevel"));
    game.Run(1.5);
    Dismiss(game);
    // The rewards must not wait for a match that never comes.
    EXPECT_TRUE(game.Reach("RewardsState", 60)) << "though nothing is heard of the match";
    game.TakeErrors();
}

TEST(EndOfMatch, WithoutRewardsAndWithAFailingBackendTheWayStillLeadsOn) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && table.PlayToTurn(1));
    GameNetworkManager::Instance()->PlayerExitGameRequested();
    ASSERT_TRUE(table.Reach("EndGameState", 60) && table.See("_loadingUi"));
    // Both calls fail once, and the result is still loading while they do.
    table.AnswerOnce("/Stats/fetch", {.Status = 500});
    table.AnswerOnce("/Profile/fetch", {.Status = 500});
    // Neither Escape nor a press may skip the loading: 2 seconds later the state is still the
    // same.
    table.PressKey(Key::Escape);
    table.Press("_clickAnywhereBtn");
    table.Run(2);
    EXPECT_EQ(table.CurrentState(), "EndGameState");

    // The result waits up to 5 seconds for what the failed calls would have told.
    table.SetClocksForward(6);
    // The clocks stand 6 seconds further, past the 5 of the wait, so the result can be dismissed
    // without waiting in the test.
    Dismiss(table);
    EXPECT_TRUE(table.Reach("MainMenu"));
    table.TakeErrors();
}

TEST(EndOfMatch, WithoutALineThePlayerSoonGoesOn) {
    TestGame game({.IsTester = true});
    ASSERT_TRUE(PlayOne(game, CcgCheat::FORCE_LOSE));
    // Cut off only after the result state is reached: nothing is pushed any more, and each GET or
    // POST gets an answer too late for any test to see.
    game.Backend.Push = [](auto&&...) {};
    for (const char* method : {"GET", "POST"})
        game.Http.Answer(method, "/*", {.Status = 0, .Delay = 1e9});
    ASSERT_TRUE(game.See("_clickAnywhereLbl", 15));
    game.Press("_clickAnywhereBtn");
    // The menu has to come without a single answer, within the limit given here.
    EXPECT_TRUE(game.Until([] { return TestGame::CurrentState() == "MainMenu"; }, 8));
    game.TakeErrors();
}

TEST(EndOfMatch, AWatcherReadsTheResultOfTheWatchedPlayerAndGoesOnToTheirOwnRun) {
    TestTable table({.Prepare = [](TestGame& game) { Journey::Draft(game, game.Ouid, "solo"); }});
    // Left over as if from a story played earlier; watching has to clear it, which is checked at
    // the end.
    SettingsManager::Instance()->LastMatchCampaignDesc =
        CampaignService::GetMatchCampaignDesc(UniqueResourceId::FromName("event_thief").Id, false);
    ASSERT_TRUE(table.Begin({.IsWatched = true}));
    // Set at the host before the watcher joins, so that the watcher learns of an arena match and
    // remembers its type.
    table.Host().Connections.PlayerServiceClients[0]->GetRetryInfo()->set_match_mode(
        static_cast<int32_t>(MatchMode::SoloArena));
    ASSERT_TRUE(table.Watch());
    EXPECT_EQ(SettingsManager::Instance()->LastArenaType, ArenaType::Solo);
    ASSERT_TRUE(table.See("_clickAnywhereBtn", 3000));
    // Pressed the moment it is found, without the wait for it to be seen, so this press must not
    // close the result.
    table.PressAt(table.Find("_clickAnywhereBtn"));
    table.Run(1);
    ASSERT_TRUE(table.Find("_titleImage")) << "Nobody had seen it when that press came.";
    // The match is played out, and either side may win, so the title is checked against the
    // outcome that was stored.
    const bool hasWon = SettingsManager::Instance()->GameCompletionType == SettingsData::EndGameType::SpectatorWin;
    EXPECT_EQ(table.TextOf("_titleImage"), Localized(hasWon ? "com.gorsefendigital.brisel.gameover.WinTitle"
                                                            : "com.gorsefendigital.brisel.gameover.LoseTitle"));
    // A watcher earns nothing, so there must be no waiting for rewards.
    EXPECT_FALSE(table.Find("_loadingUi") || table.Services().Rewards->WaitingOnMatchRewards());
    EXPECT_EQ(SettingsManager::Instance()->LastMatchCampaignDesc.CampaignId, 0) << "That story was not watched.";
    table.Press("_clickAnywhereBtn");
    // The run drafted in Prepare is the watcher's own, and the way on leads there and not to the
    // menu.
    EXPECT_TRUE(table.Reach("SoloArena"));
}
