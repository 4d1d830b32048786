/*
 * Drives the play screens through a simulated client and its local backend: from the main menu
 * over mode, difficulty and deck to the search for an opponent, into the match and back. Most
 * steps press objects found by name or path and then wait until the expected window, state or
 * scene turns up, because windows open and close over several frames. Calls, pushes and account
 * data are changed on the backend side, often before the press that sets off the request
 * concerned. The failure cases check that the player ends up at the menu or in the match and
 * doesn't stay stuck in the search.
 */
#include <set>

#include "collection/decks/DeckPickerWin.h"
#include "config/GameManager.h"
#include "engine/Scenes.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Pointer.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/progress/PendingRewards.h"
#include "match/session/GameNetworkManager.h"
#include "modes/play/MatchSeekingWin.h"
#include "modes/play/PlayRoutes.h"
#include "modes/play/PlayWin.h"
#include "modes/play/PlayWinModeSelect.h"
#include "modes/play/PlayWindows.h"
#include "services/features/collection/Inventory.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"
#include "tests/support/app/Journey.h"
#include "tests/support/ui/TestGamepad.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

using namespace Journey;
using Progress = Profile::OnboardingProgressType;

// Builds options whose Prepare hook clears one onboarding bit in the account and leaves the other
// bits as they are. The lambda takes progress by value because it runs after this function has
// returned.
static GameOptions Without(Progress progress) {
    return {.Prepare = [progress](TestGame& game) {
        game.Backend.ChangeAccount(game.Ouid).onboardingProgressFlags &= ~BitOf(progress);
    }};
}

TEST(Play, PracticeLeadsFromTheMenuIntoAMatchAndQuickPlayIntoTheNext) {
    TestGame game;
    game.Press("_controls/_playBtn");
    game.Run(1);
    game.Look("PlayFlow");
    game.Press("_soloModeItem");
    game.Look("SoloTiles");
    game.Press("Practice");
    game.Look("Difficulties");
    game.Press("_difficultyItemExpert");
    game.Look("PlayWin");
    EXPECT_EQ(game.TextOf("_modeText"), Localized("playDeckSelect.title.mode.solo.hard"));

    game.Press("PlayWins/_playBtn");
    ASSERT_TRUE(game.See("MatchSeekingWin"));
    // A practice match has no search that could be cancelled, in contrast to the ranked search
    // further down, where the button is there.
    EXPECT_FALSE(game.Find("_cancelSearchBtn"));
    game.Run(2.5);
    game.TakePicture("Reveal");
    const std::string opponent = GameNetworkManager::Instance()->OpponentMatchingAvatarName();
    // The pictures cycle before the reveal, so the sprite is compared only after the 2.5 seconds.
    // It must show the opponent that the network manager names, with "_cutout" appended.
    EXPECT_EQ(game.Find("_avatarCycleImage")->GetComponent<Image>()->Sprite()->Name(), opponent + "_cutout");
    EXPECT_FALSE(game.Find("MatchSeekingWin/Title")) << "Nobody is looked for any more.";
    ASSERT_TRUE(game.Reach("QRGameBoard"));
    // The stored request is what quick play continues with: Expert here is why its caption below
    // must be the one for solo hard.
    EXPECT_EQ(SettingsManager::Instance()->LastRetryMatchRequestData->Request.aiDifficulty, IAiDifficulty::Expert);
    GameNetworkManager::Instance()->PlayerExitGameRequested();

    // The menu brings the play window back.
    ASSERT_TRUE(PressOnUntil(game, "PlayWins/_backBtn"));
    game.Press("PlayWins/_backBtn");
    ASSERT_TRUE(game.Until([] { return CanPress("_quickplayItem"); }));
    EXPECT_EQ(game.TextOf("_quickplayItem/Caption"), Localized("landing.quickplay.continueSoloHard"));
    Escape(game);
    ASSERT_TRUE(IsHome(game));
    EXPECT_TRUE(game.Until([] { return TestGame::Find("_eventsWidget/Picture")->GetComponent<Image>()->IsEnabled(); }));
    PressAll(game, {"_controls/_playBtn", "_quickplayItem"});
    // The reservation is held back for 20 seconds and the look comes after 4, so no new opponent
    // can be known yet. An effect seen by then could only come from the match before.
    game.AnswerOnce("/Matching/reserve", {.Body = "{}", .Delay = 20});
    game.Press("PlayWins/_playBtn");
    game.Run(4);
    EXPECT_FALSE(game.Find("_avatarChangeFx")) << "The opponent of the last match was shown.";
}

TEST(Play, EscapeLeavesTheChoiceOfAModeWhileItStillAppears) {
    TestGame game;
    game.Press("_controls/_playBtn");
    // Stops in the middle of the fade: the window is active and more than half opaque, but nothing
    // waits for it to be complete. The lookup is tested first because the window may not exist in
    // the first frames.
    ASSERT_TRUE(game.Until([] {
        const Ref<SceneObject> window = WinManager::Instance()->GetWindow("PlayFlowWin");
        return window && window->IsActive() && window->GetComponent<CanvasGroup>()->Alpha() > 0.5f;
    }));
    game.PressKey(Key::Escape);
    EXPECT_TRUE(IsGone(game, "PlayFlowWin"));
}

TEST(Play, TabsLeadToThePlayWindowAndBack) {
    // With the flag cleared, the arena tile pressed near the end opens an explanation of how it is
    // unlocked.
    TestGame game(Without(Progress::HasUnlockedVersusArena));
    PressAll(game, {"_soloBtn", "Practice"});
    game.Look("PracticeTab");
    // The Back button of the play window must close that window alone. The tab beneath stays,
    // which is why BarBack is still needed to get home.
    PressAll(game, {"_difficultyItemNovice", "PlayWins/_backBtn"});
    EXPECT_TRUE(IsGone(game, "PlayWins/_playBtn"));
    game.Press("BarBack");
    ASSERT_TRUE(IsHome(game));
    PressAll(game, {"_soloBtn", "_modeSelectContainer/Story"});
    ASSERT_TRUE(game.See("_storyPanelsContainer"));
    Escape(game);
    ASSERT_TRUE(IsHome(game));

    PressAll(game, {"_versusBtn", "Casual", "PlayWins/_backBtn", "BarBack"});
    ASSERT_TRUE(IsHome(game));
    // Leads right to a casual match, so Back leads home from there.
    PlayRoutes::HandleOnVersusPlay();
    game.Press("PlayWins/_backBtn");
    ASSERT_TRUE(IsHome(game));
    // Nobody has pressed anything on the page for a challenge, so it isn't the place to go back to.
    game.Press("_versusBtn");
    ASSERT_TRUE(game.See("Casual"));
    PlayWindows::Instance()->GetPlayWin()->ShowForChallenge();
    Escape(game);
    ASSERT_TRUE(IsHome(game));
    PressAll(game, {"_controls/_playBtn", "_versusModeItem"});
    game.Look("VersusTiles");
    game.Press("_versusLandingWin/VersusArena");
    ASSERT_TRUE(game.See("_genericBodyText"));
    EXPECT_EQ(game.TextOf("_genericBodyText"), Localized("playModeSelect.unlock.versusArena"));
    // One Escape for each press that led here: the message, the versus tiles and the choice of
    // mode.
    Escape(game);
    Escape(game);
    Escape(game);
    EXPECT_TRUE(IsHome(game));
}

TEST(Play, AGamepadLeavesTheTilesOfATabByTheNextTabAndNotByCancel) {
    TestGame game;
    game.Press("_soloBtn");
    ASSERT_TRUE(game.See("Practice"));
    game.Run(1);
    TestGamepad gamepad(game);
    gamepad.Wake();
    gamepad.Press(SDL_CONTROLLER_BUTTON_B);
    // Leaves time for a wrong change of state to happen before the state is compared. Without it
    // the check could pass just because the change hadn't begun.
    game.Run(1.5);
    EXPECT_EQ(game.CurrentState(), "SoloLandingState");
    gamepad.Press(SDL_CONTROLLER_BUTTON_LEFTSHOULDER);
    EXPECT_TRUE(IsHome(game));
}

TEST(Play, TheWaitForARankedMatchCanBeCancelledUntilAnOpponentIsFound) {
    // The cleared flag makes a warning appear after the first press on Ranked, hence the
    // _buttonConfirm in the first list. The second list, after the cancel, has none, so the
    // warning must not come twice.
    TestGame game(Without(Progress::HasSeenEarlyVsWarning));
    const std::string tom = game.AddPlayer("Tom");
    PressAll(game, {"_controls/_playBtn", "_versusModeItem", "Ranked", "_buttonConfirm", "PlayWins/_playBtn"});
    // Find comes first so that the text is read only once the label exists.
    ASSERT_TRUE(game.Until([&] { return game.Find("Waited") && game.TextOf("Waited/Value") == "00:03"; }));
    EXPECT_EQ(game.TextOf("Expected/Value"), "00:30");
    // The next refresh changes the estimate: 75 seconds are 60 + 15 and must be shown as 01:15 in
    // place of 00:30.
    game.AnswerOnce("/Matching/refresh", {.Body = R"({"estimatedWaitSeconds": 75})"});
    EXPECT_TRUE(game.Until([&] { return game.Find("Expected") && game.TextOf("Expected/Value") == "01:15"; }));
    game.Look("Wait");
    const std::string tip = game.TextOf("_tipText");
    EXPECT_TRUE(game.Until([&] { return game.TextOf("_tipText") != tip; }));
    game.Press("_cancelSearchBtn");
    ASSERT_TRUE(IsHome(game));
    PressAll(game, {"_controls/_playBtn", "_versusModeItem", "Ranked", "PlayWins/_playBtn"});
    ASSERT_TRUE(game.Until([] { return CanPress("_cancelSearchBtn"); }));
    Join(game, tom, MatchMode::VersusBattle);
    // Waits until the client itself knows of the match. From then on Escape must no longer cancel,
    // and the board must still come.
    ASSERT_TRUE(game.Until([&] { return game.Services().Matching->CurrentMatchReady() != nullptr; }));
    Escape(game);
    EXPECT_FALSE(CanPress("_cancelSearchBtn"));
    EXPECT_TRUE(game.See("[GameBoard]"));
}

TEST(Play, WhoeverCancelsTooLateComesToTheMatch) {
    TestGame game;
    PressAll(game, {"_controls/_playBtn", "_quickplayItem", "PlayWins/_playBtn"});
    // The client hears of it in the next frame.
    ASSERT_TRUE(game.Until([&] { return game.Backend.HasFoundNobody(game.Ouid); }));
    // The wait above looks at the backend, not at the client, and no frame runs between it and
    // this call. So the cancel goes out while the client still has no match, which the next check
    // confirms. Running the game in between would turn this into an ordinary late press.
    SceneObject::FindAll<MatchSeekingWin>().at(0)->CancelSearch();
    EXPECT_FALSE(game.Services().Matching->CurrentMatchReady());
    EXPECT_TRUE(game.Reach(GameNetworkManager::MatchScene));
}

TEST(Play, AWinInARankedMatchMovesAStarAndLeadsBackToTheDecks) {
    TestGame game;
    const std::string tom = game.AddPlayer("Tom");
    PressAll(game, {"_controls/_playBtn", "_versusModeItem", "Ranked", "PlayWins/_playBtn"});
    Join(game, tom, MatchMode::VersusBattle);
    ASSERT_TRUE(game.See("[GameBoard]"));
    ComeAndConcede(game, tom);
    ASSERT_TRUE(PressOnUntil(game, "continueBtn"));
    // Stars count from 0 and the one that the player stands on is lit as well, so a first win,
    // from star 0 to star 1, lights two.
    EXPECT_TRUE(game.Until([&] { return game.FindAll("_enabledStar").size() == 2; }));
    game.Press("continueBtn");
    EXPECT_TRUE(PressOnUntil(game, "PlayWins/_playBtn"));
}

TEST(Play, TheChoiceOfADeckComesBackAfterAMatchThatCouldNotBeReachedUnlessItIsClosed) {
    TestGame game;
    // Wraps the backend's push. The capture copies the old function before the assignment, so the
    // wrapper calls that one and not itself. Only "matchready" messages are altered: their port
    // becomes 1, where the client finds no match. Other messages pass unchanged.
    game.Backend.Push = [toClient = game.Backend.Push](const auto& ouid, const auto& type, const auto& payload) {
        constexpr int Closed = 1;
        toClient(ouid, type, type == "matchready" ? JsonValue::Parse(payload).Set("port", Closed).Write() : payload);
    };
    PressAll(game, {"_controls/_playBtn", "_soloModeItem", "Practice", "_difficultyItemNovice", "PlayWins/_playBtn"});
    ASSERT_TRUE(game.Until([] { return Scenes::Active() == GameNetworkManager::MatchScene; }));
    // Jumps the clocks ahead instead of running the game for a minute while the client tries to
    // connect.
    game.SetClocksForward(60);
    ASSERT_TRUE(PressOnUntil(game, "PlayWins/_editDeckBtn"));

    game.Press("PlayWins/_editDeckBtn");
    ASSERT_TRUE(game.Reach("DeckEditorState"));
    // Goes to the versus page without passing through the menu. There the play window is opened
    // and closed by hand, and after that it must not return by itself when the menu appears.
    StateMachine::GoTo({"VersusLandingState"});
    PressAll(game, {"Casual", "PlayWins/_backBtn"});
    StateMachine::GoTo({"MainMenu"});
    ASSERT_TRUE(IsHome(game));
    // Gives a window that was still due to come back the time to do so before its absence is
    // checked.
    game.Run(1);
    EXPECT_FALSE(game.Find("PlayWins/_playBtn"));
}

TEST(Play, ARefusedRequestLeadsBackToTheMenu) {
    TestGame game;
    // The call itself succeeds; the refusal is in the resultCode of its body. That is a different
    // path from the calls below that fail with status 0.
    game.AnswerOnce("/Matching/add", {.Body = R"({"resultCode": 5})"});
    PressAll(game, {"_controls/_playBtn", "_quickplayItem", "PlayWins/_playBtn"});
    ASSERT_TRUE(game.Until(HasDialog));
    // The search window has to be gone within a second while the dialog is still open, before
    // anything is confirmed.
    EXPECT_TRUE(game.Until([] { return !MatchSeekingWin::IsAnyShown(); }, 1));
    game.Press("_buttonConfirm");
    EXPECT_TRUE(IsHome(game));
}

TEST(Play, ASecondPressFindsTheRequestOnItsWay) {
    TestGame game;
    PressAll(game, {"_controls/_playBtn", "_quickplayItem"});
    ASSERT_TRUE(game.Until([] { return CanPress("PlayWins/_playBtn"); }));
    // Holds on to the button and clicks it twice with no frame in between, so the second click
    // comes before any window could cover the button. It must neither raise an error nor spoil the
    // first request.
    const Ref<Button> play = game.Find("PlayWins/_playBtn")->GetComponent<Button>();
    play->OnClick();
    play->OnClick();
    EXPECT_FALSE(HasDialog());
    EXPECT_TRUE(game.Press("_cancelSearchBtn"));
}

TEST(Play, ASlowRequestCanBeCancelledAndSentAgain) {
    TestGame game;
    // The first reservation takes 8 seconds and is cancelled after 4, so it is still on its way
    // when the second request is made. The delay holds for one call only; the second is answered
    // as usual.
    game.AnswerOnce("/Matching/reserve", {.Body = "{}", .Delay = 8});
    PressAll(game, {"_controls/_playBtn", "_quickplayItem", "PlayWins/_playBtn"});
    game.Run(4);
    game.Press("_cancelSearchBtn");
    EXPECT_FALSE(HasDialog());
    PressAll(game, {"_controls/_playBtn", "_quickplayItem", "PlayWins/_playBtn"});
    EXPECT_TRUE(game.Until([] { return CanPress("_cancelSearchBtn"); }));
}

TEST(Play, ARequestThatTheBackendDropsLeadsBackToTheMenu) {
    TestGame game;
    PressAll(game, {"_controls/_playBtn", "_quickplayItem", "PlayWins/_playBtn"});
    ASSERT_TRUE(game.Until([] { return CanPress("_cancelSearchBtn"); }));
    // Cancels on the backend in the player's name, past the client's own button, so the client has
    // to find out that its request is gone.
    game.CallAs(game.Ouid, EndpointType::Matching, "cancel", {});
    EXPECT_TRUE(IsHome(game));
    EXPECT_FALSE(game.Find("_avatarChangeFx"));
}

TEST(Play, WithoutABackendEachFailureIsToldByItself) {
    TestGame game;
    // It is claimed on the way into a match.
    LocalServer::PendingRewards::AddDelivered(
        game.Backend, game.Ouid,
        {LocalServer::PendingRewards::Money(LocalServer::Currency::gold, 1, RewardContainerType::None)});
    game.Run(1);
    PressAll(game, {"_controls/_playBtn", "_quickplayItem"});
    ASSERT_TRUE(game.Until([] { return CanPress("PlayWins/_playBtn"); }));
    // Kept so that the working handlers can be put back at the end. They are replaced only now,
    // when the deck page has loaded and its play button can be pressed.
    const HttpHandlers good = game.Http.Handlers;
    for (const char* method : {"GET", "POST"})
        game.Http.Handlers.Add(method, "*", [](const ServerRequest&) { return ServerReply{.Status = 0}; });
    game.Press("PlayWins/_playBtn");
    // First the claim fails, then the request for the match, of which the menu tells, too.
    for (int dialogs : {1, 2}) {
        ASSERT_TRUE(game.Until(HasDialog, 60));
        // Lets any further dialog appear, so that the count is final: one for the claim in the
        // first round, two for the match in the second.
        game.Run(3);
        EXPECT_EQ(WinManager::Instance()->PopupCount(), dialogs);
        // Counts the loop variable down while confirming. It is a copy, so the next round still
        // begins with 2.
        for (; dialogs > 0; dialogs--) {
            game.Press("_buttonConfirm");
            game.Run(1);
        }
    }
    // A claim may be sent repeatedly, but each repetition has to carry the same callid. Three
    // tries under one id leave one entry in the set; a new id for a retry would leave two, and no
    // try at all none.
    std::set<std::string> claims;
    for (const ServerRequest& request : game.Http.RequestsTo("/Rewards/acceptReward"))
        claims.insert(request.Header("callid"));
    EXPECT_EQ(claims.size(), 1);
    game.Http.Handlers = good;
    EXPECT_TRUE(IsHome(game));
}

TEST(Play, AnUnfinishedDeckCanBeEditedButNotPlayed) {
    TestGame game({.Prepare = [](TestGame& early) {
        // Takes all decks away and adds one that gets nothing but a name, so the picker has no
        // playable deck to fall back on.
        early.Backend.ChangeAccount(early.Ouid).decks->clear();
        LocalServer::PlayerDecks(early.Backend, early.Ouid).Add("Half");
    }});
    PressAll(game, {"_controls/_playBtn", "_quickplayItem"});
    ASSERT_TRUE(game.Until([] { return CanPress("_editDeckBtn"); }));
    EXPECT_FALSE(CanPress("PlayWins/_playBtn"));
    game.Press("_editDeckBtn");
    ASSERT_TRUE(game.Reach("DeckEditorState"));
    EXPECT_EQ(game.TextOf("_activeDeckTile/DeckNameText"), "Half");
}

TEST(Play, TheDeckThatWasChosenStaysChosen) {
    TestGame game;
    auto isOpen = [&] { return game.Until([] { return CanPress("_editDeckBtn"); }); };
    // Reads the id from the picker's active tile. It takes the first picker found, so the window
    // must be open, which isOpen waits for beforehand.
    auto chosen = [] { return SceneObject::FindAll<DeckPickerWin>()[0]->GetActiveDeckTile()->GetDeckId(); };
    PressAll(game, {"_controls/_playBtn", "_quickplayItem"});
    ASSERT_TRUE(isOpen());
    const int64_t first = chosen();
    const auto tiles = SceneObject::FindAll<DeckTile>();
    // Presses the first tile with another id than the chosen one. This needs an account with at
    // least two decks.
    game.Press(&(*std::ranges::find_if(tiles, [=](const auto& tile) { return tile->GetDeckId() != first; }))->Object());
    const int64_t other = chosen();
    ASSERT_NE(other, first);

    game.Press("_editDeckBtn");
    ASSERT_TRUE(game.Reach("DeckEditorState"));
    PressAll(game, {"DeckBuilderDoneButton", "_backBtn"});
    ASSERT_TRUE(isOpen());
    EXPECT_EQ(chosen(), other);
}

TEST(Play, TheChosenDeckIsInSight) {
    TestGame game;
    LocalServer::PlayerDecks decks(game.Backend, game.Ouid);
    // Adds enough decks to make the list longer than the picker can show, so the chosen tile can
    // lie out of view.
    for (int deck = 0; deck < 20; deck++)
        decks.AddPreset(*GameManager::Instance().Config->DeckInfo[0]);
    // The decks were added on the backend while the client was already running, so it has to fetch
    // its inventory before the picker can list them.
    Answer<> fetched;
    game.Services().Inventory->Refresh(fetched);
    ASSERT_TRUE(game.Until([&] { return fetched.IsGiven(); }));
    PressAll(game, {"_controls/_playBtn", "_quickplayItem"});
    ASSERT_TRUE(game.Until([] { return CanPress("_editDeckBtn"); }));
    // The oldest one.
    for (const Ref<DeckTile>& tile : SceneObject::FindAll<DeckTile>()) {
        if (tile->GetDeckId() == 1)
            tile->SetToggleIsOn(true);
    }
    PressAll(game, {"_editDeckBtn", "DeckBuilderDoneButton", "_backBtn"});
    ASSERT_TRUE(game.Until([] { return CanPress("_editDeckBtn"); }));
    game.Run(1);
    SceneObject& tile = SceneObject::FindAll<DeckPickerWin>()[0]->GetActiveDeckTile()->Object();
    // Asks what a pointer would hit at the tile's place. A tile that is scrolled away or covered
    // yields another object or none; a part of the tile counts as the tile.
    const Ref<SceneObject> hit = Pointer::HitAt(TestClient::Place(&tile).Position).Object;
    EXPECT_TRUE(hit && hit->IsOrLiesUnder(tile));
}

TEST(Play, ALockedDeckTellsWhyWhileAFingerRestsOnIt) {
    TestGame game({.IsPhone = true});
    PressAll(game, {"_controls/_playBtn", "_quickplayItem"});
    ASSERT_TRUE(game.See("PlayWins/LockedIcon"));
    game.Run(1);
    // The touch begins and isn't ended, so the finger still rests there when the tooltip is looked
    // for.
    game.Touch(TestClient::Place(game.Find("PlayWins/LockedIcon")).Position, TouchPhase::Began);
    game.Run(1);
    game.Look("LockedDeck");
    EXPECT_TRUE(game.Find("UITooltip"));
}

TEST(Play, TipsSuitTheKindOfMatch) {
    using enum MatchType;
    constexpr int AboutStories = 42, AboutRankedWins = 16, Thanks = 98, WithoutText = 84;
    // Exactly one occurrence counts, so a tip listed twice fails where it is expected.
    auto has = [](MatchType type, int tip) { return std::ranges::count(MatchSeekingWin::TipsFor(type), tip) == 1; };
    EXPECT_TRUE(has(Solo, AboutStories) && !has(Multi, AboutStories) && !has(Challenge, AboutStories));
    EXPECT_TRUE(!has(Solo, AboutRankedWins) && has(Multi, AboutRankedWins));
    for (MatchType type : {Solo, Multi, Challenge})
        EXPECT_TRUE(has(type, Thanks) && !has(type, WithoutText));
}

TEST(Play, TheSinglePageOfModesKeepsLockedOnesShut) {
    TestGame game({.Prepare = [](TestGame& game) { Draft(game, game.Ouid, "solo"); }});
    std::string pressed;
    // The handlers are attached to the preloaded window before Show, so no press can be missed.
    // Each adds its word to pressed, which thus records both which events fired and in what order.
    WinManager::Instance()->PreloadWin("PlayWinModeSelect", [&](SceneObject& object) {
        auto window = object.GetComponent<PlayWinModeSelect>();
        window->OnTournamentsPressed.Add([&] { pressed += "tournaments "; });
        window->OnRankedPlayPressed.Add([&] { pressed += "ranked "; });
        window->Show();
    });
    PressAll(game, {"Tournament", "Practice", "_difficultyBackBtn", "RankedPlay"});
    game.Look("ModeSelect");
    // Tournament was pressed first but left no word, so the locked tile did not fire; Ranked fired
    // once.
    EXPECT_EQ(pressed, "ranked ");
    for (const char* part : {"SoloArena/_activeIndicator", "SoloArena/_currencyContainer", "RankedPlay/_rankText"})
        EXPECT_TRUE(game.Find(part)) << part;
    // Whoever asks for the page while it closes gets it back.
    game.PressKey(Key::Escape);
    // Show comes right after the key, while the window is still closing. A second later it must
    // still be there, so the closing may not run to its end and hide it.
    WinManager::Instance()->GetWindow("PlayWinModeSelect")->GetComponent<PlayWinModeSelect>()->Show();
    game.Run(1);
    EXPECT_TRUE(game.Find("PlayWinModeSelect"));
    Escape(game);
    EXPECT_TRUE(IsGone(game, "PlayWinModeSelect"));
}

TEST(Play, TestersStartAMatchOnTheDeviceFromThePlayWindow) {
    TestGame game({.IsTester = true});
    PressAll(game, {"_soloBtn", "Practice", "_difficultyItemAdept"});
    game.Run(1);
    // Being a tester isn't enough to see the panel; it opens with Ctrl+Q.
    EXPECT_FALSE(game.Find("DebugPlaySoloButton"));
    game.PressKey(Key::Q, {Key::LeftControl});
    ASSERT_TRUE(game.See("DebugPlaySoloButton"));
    game.TakePicture("DebugPanel");
    game.Press("DebugPlaySoloButton");
    EXPECT_TRUE(game.Reach("QRGameBoard"));
}
