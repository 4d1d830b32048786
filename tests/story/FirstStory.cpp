/*
 * Walks through the first story as a player would, from its opening films to its epilogue: it
 * presses named elements, skips films, answers dialogues and wins matches. A test that needs a
 * certain progress sets it with Forget and Complete before Enter, since Enter goes straight to the
 * film or chapter that this progress calls for. Without either of them the story opens at
 * cinematic_debt. Refusals, delays and lost answers are arranged through AnswerOnce or Http before
 * the press that they are meant for.
 */
#include <algorithm>

#include <gtest/gtest.h>

#include "base/Files.h"
#include "engine/sound/Music.h"
#include "engine/ui/Selectable.h"
#include "engine/ui/Selection.h"
#include "menu/hints/NewPlayer.h"
#include "tests/story/StoryGame.h"
#include "tests/support/app/Journey.h"
#include "tests/support/localserver/BackendCalls.h"
#include "tests/support/ui/TestGamepad.h"
#include "ui/localisation/LocalizationManager.h"

using namespace Journey;
using Story = StoryGame::Story;

// The backend takes the request for the match, but cannot start it.
static void AskForMatchInVain(StoryGame& game) {
    game.Forget();
    game.Complete({"event_lesson"});
    ASSERT_TRUE(game.Enter(Story::First) && game.Skip("cinematic_smiths_stakes"));
    // The request itself is accepted, so the press counts as successful, and the failure comes
    // only with the answer to the refresh. Both answers stay in place until a test puts the usual
    // handlers back.
    game.Http.Answer("POST", "/Matching/add", {.Body = R"({"resultCode":0,"refreshPeriodSeconds":3,"poolName":"a"})"});
    game.Http.Answer("POST", "/Matching/refresh", {.Body = R"({"resultCode":5})"});
    ASSERT_TRUE(game.Press("ChapterSelectWin/_playButton"));
}

// Returns void because ASSERT_TRUE leaves the function with a plain return.
static void EnterSecondAct(StoryGame& game) {
    // Complete marks the events as done but not the films as seen, which is why
    // cinematic_debt_paid still plays on entering. The ally window that follows it has to be
    // closed before cinematic_books can begin.
    game.Complete({"event_purse", "event_bridge", "event_gate"});
    // The ending that the player has not seen goes first.
    ASSERT_TRUE(game.Enter(Story::First) && game.Skip("cinematic_debt_paid") && game.Press("_bkdButton") &&
                game.Skip("cinematic_books"));
}

TEST(FirstStory, OpensWithTwoFilmsAndAMatchWithoutAChoiceOfDecks) {
    StoryGame game;
    game.Forget();
    ASSERT_TRUE(game.Enter(Story::First));
    ASSERT_TRUE(game.Skip("cinematic_starting_theatrics"));
    ASSERT_TRUE(game.Skip("cinematic_rain_and_soup"));
    game.Run(0.5);
    game.Look("StoryPrologue");
    EXPECT_EQ(game.TextOf("_activeChapterText"),
              Localized("story.chapter0") + " - " + Localized("story.chapter_kitchen.subtitle"));
    EXPECT_FALSE(CanPress("_nextActButton"));
    // Play leads straight to the board here. In a later match, such as that of smugglers_quay,
    // PlayWins/_playBtn has to be pressed in between.
    PressAll(game, {"_infoButton", "_buttonConfirm", "ChapterSelectWin/_playButton"});
    ASSERT_TRUE(game.Reach("QRGameBoard"));
    EXPECT_EQ(game.LastScenario(), "first_lesson");
}

TEST(FirstStory, TheTreasureTellsANewPlayerWhatAwaits) {
    StoryGame game;
    game.Forget();
    game.Complete({"event_lesson"});
    // Clears this one bit and keeps the other onboarding flags of the account. The change is made
    // in the backend, so the profile has to be refreshed, with a second to arrive, before the
    // story opens.
    game.Backend.ChangeAccount(game.Ouid).onboardingProgressFlags &= ~BitOf(NewPlayer::Flag::HasUnlockedMenu);
    game.Services().Profile->Refresh();
    game.Run(1);
    ASSERT_TRUE(game.Enter(Story::First) && game.Skip("cinematic_smiths_stakes"));
    // Either button has to close the window. The second round also shows that the treasure can be
    // opened again after the first.
    for (const char* end : {"_buttonConfirm", "_buttonClose"}) {
        ASSERT_TRUE(game.Press("_treasureButton") && game.See("ChapterSelectRewardsWin"));
        game.Run(0.5);
        game.Look("StoryTreasure");
        game.Press(end);
        EXPECT_TRUE(IsGone(game, "ChapterSelectRewardsWin"));
    }
}

TEST(FirstStory, AGamepadReachesTheChaptersAlsoAfterAFilm) {
    StoryGame game;
    game.Forget();
    game.Complete({"event_lesson"});
    ASSERT_TRUE(game.Enter(Story::First) && game.Skip("cinematic_smiths_stakes"));
    game.Run(1);
    TestGamepad gamepad(game);
    gamepad.Wake();
    // The steps depend on each other, as each starts where the last one ended. Down from Play
    // returns to the place that was left: to _toggleContainer at first, but to _bossContainer
    // after three steps to the right and one up.
    const std::pair<SDL_GameControllerButton, const char*> steps[] = {
        {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "_goldIcon"},       {SDL_CONTROLLER_BUTTON_DPAD_DOWN, "_toggleContainer"},
        {SDL_CONTROLLER_BUTTON_DPAD_UP, "_playButton"},        {SDL_CONTROLLER_BUTTON_DPAD_DOWN, "_toggleContainer"},
        {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "_treasureButton"}, {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "_lockedImage"},
        {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, "_bossContainer"},  {SDL_CONTROLLER_BUTTON_DPAD_UP, "_playButton"},
        {SDL_CONTROLLER_BUTTON_DPAD_DOWN, "_bossContainer"},
    };
    for (const auto& [button, expected] : steps) {
        gamepad.Press(button);
        EXPECT_EQ(Selection::Current()->Name(), expected);
    }
}

TEST(FirstStory, AGamepadPressesNothingBehindTheLoadingScreen) {
    for (auto [button, wouldPress] :
         {std::pair{SDL_CONTROLLER_BUTTON_A, "play"}, {SDL_CONTROLLER_BUTTON_Y, "replay"}}) {
        SCOPED_TRACE(wouldPress);
        StoryGame game;
        game.Complete({"event_purse"});
        // The refusal takes 3 seconds, and the loading screen stays up meanwhile. The 0.5 and 0.1
        // seconds that run before the press lie well within that time.
        game.AnswerOnce("/Campaigns/setChapterDialogStatus", {.Body = R"({"resultCode": 1})", .Delay = 3});
        TestGamepad gamepad(game);
        gamepad.Wake();
        ASSERT_TRUE(game.Enter(Story::First) && game.Skip("cinematic_debt_paid"));
        game.Run(0.5);
        gamepad.Wake();
        game.Run(0.1);
        // Play has to be selected at this moment, or the press would have nothing to set off and
        // the test would pass without showing anything.
        ASSERT_EQ(Selection::Current()->Name(), "_playButton");
        gamepad.Press(button);
        ASSERT_TRUE(game.Until(HasDialog));
        game.TakeErrors();
        Ref<SceneObject> play = game.Find("ChapterSelectWin/_playButton");
        // The chapter is still there after the refusal and Play can be used, so neither button has
        // started a match or a replay.
        EXPECT_TRUE(play && play->GetComponent<Selectable>()->IsInteractable());
    }
}

TEST(FirstStory, AVictoryLeadsThroughChoicesAndAnAllyToTheMatchForThem) {
    StoryGame game;
    game.Forget();
    game.Complete({"event_lesson"});
    // Counted before the story begins, because the account may own copies already. The ally has to
    // add exactly one.
    const int64_t cards = game.Copies("hill_champion");
    ASSERT_TRUE(game.Enter(Story::First) && game.Skip("cinematic_smiths_stakes") &&
                game.Press("ChapterSelectWin/_playButton"));
    ASSERT_TRUE(game.WinMatch());
    ASSERT_TRUE(game.Skip("cinematic_something_warm") && game.Answer());
    game.Look("StorySpokenChoice");
    EXPECT_TRUE(game.Find("ChapterSelectWin/_playButton")) << "the chapters stay in sight behind a dialogue";
    // The answer appears in the same _dialogueText as the question. Waiting until the choices are
    // gone keeps the next line from reading the question.
    ASSERT_TRUE(game.Answer("Second") && game.Until([&] { return !game.Find("Choices/Second"); }));
    EXPECT_EQ(game.TextOf("_dialogueText"), Localized("story.event_flame.choice2.answer"));
    game.Look("StoryAnswer");
    ASSERT_TRUE(game.Answer());

    ASSERT_TRUE(game.Skip("cinematic_debt") && game.See("_deckCard"));
    game.Run(0.9);
    // Meant for the film.
    game.PressAt(game.Find("First/Plate"));
    game.Look("StoryCardChoice");
    // Unlike a spoken dialogue, the choice of a card hides the chapters.
    EXPECT_FALSE(game.Find("ChapterSelectWin/_playButton"));
    // The copy is taken before the new handler is added. The handler passes the request on to this
    // copy, because the changed handlers could lead back to itself. The choice is therefore really
    // made, and just its answer comes a second late.
    const HttpHandlers usual = game.Http.Handlers;
    game.Http.Handlers.Add("POST", "/Campaigns/setChapterEventChoice", [usual](const ServerRequest& request) {
        ServerReply late = usual.Answer(request);
        late.Delay = 1;
        return late;
    });
    ASSERT_TRUE(game.Press("First/Plate"));
    game.Run(2);
    game.TakePicture("StoryCardChosen");
    // The volume is read again and again during the wait and the highest value is kept. A single
    // reading at the end could fall into the moment when the narration of the next film has begun.
    float loudest = 0;
    EXPECT_TRUE(game.Until([&] {
        loudest = std::max(loudest, Music::Volume());
        return game.HasLogged("narration_debt_paid");
    }));
    EXPECT_GT(loudest, 0.5f) << "the music comes back after the storyteller's words, until the film begins";
    ASSERT_TRUE(game.Skip("cinematic_debt_paid") && game.See("_newAllyWin"));
    game.Look("StoryAlly");
    EXPECT_EQ(game.Copies("hill_champion"), cards + 1);
    ASSERT_TRUE(game.Press("_bkdButton") && game.Skip("cinematic_maredd"));
    game.Look("StoryRoad");
    PressAll(game, {"ChapterSelectWin/_playButton", "PlayWins/_playBtn"});
    // From here on Escape does not lead back any more.
    ASSERT_TRUE(game.Until([&] { return game.CurrentState() == "ExitState"; }));
    // The key is pressed while the story is already being left, and the match has to start in
    // spite of it.
    game.PressKey(Key::Escape);
    ASSERT_TRUE(game.Reach("QRGameBoard"));
    EXPECT_EQ(game.LastScenario(), "smugglers_quay");
    ASSERT_TRUE(game.See("_speakerRibbon"));
    EXPECT_EQ(game.TextOf("_speakerRibbon/Text"), Localized("opponent.maredd.name"));
}

TEST(FirstStory, NobodyWalksAwayFromAMatchThatIsAskedFor) {
    StoryGame game;
    AskForMatchInVain(game);
    // Escape comes 0.5 seconds after Play, and the state is read another second later. These 1.5
    // seconds are half of the 3 that the backend gave as its refresh period, so the request is
    // still open.
    game.Run(0.5);
    game.PressKey(Key::Escape);
    game.Run(1);
    EXPECT_EQ(game.CurrentState(), "StoryState");
}

TEST(FirstStory, PlayComesBackWhenThereIsNoMatch) {
    StoryGame game;
    // Has to be copied before AskForMatchInVain replaces the answers for matching. Putting it back
    // later lets the second press on Play find a real match.
    const HttpHandlers usual = game.Http.Handlers;
    AskForMatchInVain(game);
    // The failure comes only after the refresh period of 3 seconds, hence the longer wait.
    ASSERT_TRUE(game.Until(HasDialog, 15));
    game.TakeErrors();
    ASSERT_TRUE(game.Press("_buttonConfirm") && game.Until([] { return CanPress("ChapterSelectWin/_playButton"); }));
    game.Http.Handlers = usual;
    EXPECT_TRUE(game.Press("ChapterSelectWin/_playButton") && game.Reach("QRGameBoard"));
}

TEST(FirstStory, AFilmThatIsSeenAgainIsFollowedByItsEnding) {
    StoryGame game;
    game.Complete({"event_purse"});
    // The player stays at the chapter.
    game.AnswerOnce("/Campaigns/setChapterDialogStatus", {.Body = R"({"resultCode": 1})", .Delay = 1});
    ASSERT_TRUE(game.Enter(Story::First) && game.Skip("cinematic_debt_paid"));
    // Half of the second by which the refusal is delayed, so the press below still meets the
    // loading screen.
    game.Run(0.5);
    EXPECT_TRUE(game.Find("ChapterSelectWin/_playButton")) << "the chapter comes back with the end of the film";
    // In vain: it still lies behind the loading screen.
    game.PressAt(game.Find("ChapterSelectWin/_playButton"));
    ASSERT_TRUE(game.Until(HasDialog));
    game.TakeErrors();
    game.Press("_buttonConfirm");
    // The replay starts with cinematic_debt, the film that opens the chapter, and
    // cinematic_debt_paid has to follow without another press.
    ASSERT_TRUE(game.Press("_replayVideoButton") && game.Skip("cinematic_debt"));
    EXPECT_TRUE(game.Plays("cinematic_debt_paid"));
}

TEST(FirstStory, AChoiceThatFailsIsOfferedAgain) {
    StoryGame game;
    const int64_t gold = game.Gold();
    ASSERT_TRUE(game.Enter(Story::First) && game.Skip("cinematic_debt"));
    // Only the first request is refused. The second press on the same gold reaches the backend and
    // brings the 150.
    game.AnswerOnce("/Campaigns/setChapterEventChoice", {.Body = R"({"resultCode": 1})"});
    ASSERT_TRUE(game.Press("_goldContainer"));
    ASSERT_TRUE(game.Until([&] { return game.HasLogged("OnIntroChoiceMade failure"); }));
    game.TakeErrors();
    ASSERT_TRUE(game.Until(HasDialog) && game.Press("_buttonConfirm") && game.Press("_goldContainer"));
    EXPECT_TRUE(game.Until([&] { return game.Gold() == gold + 150; }));
}

TEST(FirstStory, AChoiceWhoseAnswerIsLostIsMadeOnceAndNotOfferedAgain) {
    StoryGame game;
    const int64_t gold = game.Gold();
    ASSERT_TRUE(game.Enter(Story::First) && game.Skip("cinematic_debt"));
    // Two things fail in a row: the answer to the choice and the first list that is fetched after
    // it. The gold is pressed a single time, so the 150 can come from nothing but the choice whose
    // answer was lost.
    BackendCalls::LoseAnswerOnce(game.Http.Handlers, "/Campaigns/setChapterEventChoice");
    game.AnswerOnce("/Campaigns/list", {.Status = 0});
    ASSERT_TRUE(game.Press("_goldContainer"));
    EXPECT_TRUE(game.Until([&] { return game.Gold() == gold + 150; }));
    // Two seconds are given to a second offer, which must not appear.
    EXPECT_FALSE(HasDialog() || game.See("_goldContainer", 2));
    EXPECT_EQ(game.CurrentState(), "StoryState");
}

TEST(FirstStory, AChoiceThatCannotBeShownLeadsToTheMenuAndStaysOpen) {
    StoryGame game;
    game.Forget();
    game.Complete({"event_lesson", "event_thief"});
    ASSERT_TRUE(game.Enter(Story::First) && game.See("_videoContainerButton"));
    const std::string content = Files::ContentFolder();
    // The folder is changed while the film is already on the screen, so the film can go on and the
    // dialogue window after it cannot be loaded. It has to be set back before the main menu needs
    // its own content.
    Files::SetContentFolder(Files::Join(Files::CacheFolder(), "empty"));
    ASSERT_TRUE(game.Skip("cinematic_something_warm"));
    EXPECT_TRUE(game.Until([&] { return game.HasLogged("There is no window \"StoryMapModal\""); }));
    Files::SetContentFolder(content);
    game.TakeErrors();
    EXPECT_TRUE(game.Reach("MainMenu"));
    // The player has not answered, so the event has to be there for the next visit.
    EXPECT_FALSE(game.IsComplete("event_flame"));
}

TEST(FirstStory, TheDeckEditorLeadsBackToTheSameChapter) {
    StoryGame game;
    EnterSecondAct(game);
    game.Look("StorySecondAct");
    PressAll(game, {"_previousActButton", "Row/4/_toggleContainer"});
    // The chapter was picked by hand in the act before the current one. If the way back opened the
    // story at its newest chapter, the text would differ.
    const std::string chapter = game.TextOf("_activeChapterText");
    EXPECT_TRUE(chapter.starts_with(Localized("story.chapter2")));

    PressAll(game, {"ChapterSelectWin/_playButton", "PlayWins/_editDeckBtn"});
    ASSERT_TRUE(game.Reach("DeckEditorState"));
    ASSERT_TRUE(game.Press("DeckBuilderDoneButton"));
    // More than one screen can lie between the editor and the story. Escape is pressed again
    // whenever 3 seconds pass without StoryState.
    ASSERT_TRUE(game.Until([&] {
        Escape(game);
        return game.Until([&] { return game.CurrentState() == "StoryState"; }, 3);
    }));
    ASSERT_TRUE(game.Press("PlayWins/_backBtn"));
    EXPECT_EQ(game.TextOf("_activeChapterText"), chapter);
    EXPECT_TRUE(game.Until([] { return CanPress("ChapterSelectWin/_playButton"); }));
    ASSERT_TRUE(IsGone(game, "PlayWins/_backBtn"));
    Escape(game);
    EXPECT_TRUE(game.Until([&] { return game.CurrentState() != "StoryState" && !game.Find("ChapterSelectWin"); }));
}

// As the back button does, which stands above the film.
TEST(FirstStory, EscapeLeadsOutAlsoDuringAFilmWhichComesAgain) {
    StoryGame game;
    game.Complete({"event_purse", "event_bridge", "event_gate"});
    ASSERT_TRUE(game.Enter(Story::First) && game.Plays("cinematic_debt_paid"));
    EXPECT_FALSE(game.Find("Warmth")) << "shines through the film";
    // The film is left before its end and so does not count as seen. That is why the same film has
    // to be skipped after the story is opened again.
    Escape(game);
    ASSERT_TRUE(game.Reach("SoloLandingState") && game.Press("_modeSelectContainer/Story") &&
                game.See("_storyPanelsContainer") && game.Press(game.Find("_storyPanelsContainer")->Child(0)));
    ASSERT_TRUE(game.Skip("cinematic_debt_paid") && game.Press("_bkdButton") && game.Skip("cinematic_books") &&
                game.See("_replayVideoButton"));
    Escape(game);
    EXPECT_TRUE(game.Until([&] { return game.CurrentState() != "StoryState" && !game.Find("ChapterSelectWin"); }));
}

TEST(FirstStory, AMatchThatWasDeclinedIsOfferedAgainOnTheWayBack) {
    StoryGame game;
    EnterSecondAct(game);
    PressAll(game, {"_previousActButton", "Row/4/_toggleContainer", "ChapterSelectWin/_playButton", "PlayWins/_backBtn",
                    "_friendsBtn", "OwnProfile"});
    // On a phone the profile is a state of its own. On other screens one more press leads to the
    // avatar picker, which serves equally well as a place outside the story to come back from.
    if (!game.IsPhone())
        game.Press("_avatarBtn");
    ASSERT_TRUE(game.Reach(game.IsPhone() ? "PlayerProfileState" : "AvatarPickerState"));
    Escape(game);
    ASSERT_TRUE(game.Reach("StoryState"));
    EXPECT_TRUE(game.See("PlayWins/_playBtn"));
}

TEST(FirstStory, TheLastChoiceLeadsToItsEpilogueWhichDoesNotStaySelected) {
    StoryGame game;
    // What is left open is event_morning, the event with the last choice. The ending film of the
    // first act is still unseen and comes before it.
    game.Complete(
        {"event_purse", "event_bridge", "event_gate", "event_books", "event_dead", "event_allies", "event_hush"});
    ASSERT_TRUE(game.Enter(Story::First) && game.Skip("cinematic_debt_paid") && game.Press("_bkdButton"));
    ASSERT_TRUE(game.Skip("cinematic_first_sound") && game.Answer() && game.Answer("Second"));
    ASSERT_TRUE(game.Skip("cinematic_many_lamps"));
    EXPECT_TRUE(game.Until([&] {
        // The text may be missing while the film gives way to the chapters, so it is looked for
        // before it is read.
        return game.Find("_activeChapterText") &&
               game.TextOf("_activeChapterText").starts_with(Localized("story.chapter7"));
    }));
    game.Run(1);
    game.Look("StoryOver");

    // The last chapter can be played again.
    PressAll(game, {"ChapterSelectWin/_playButton", "PlayWins/_playBtn"});
    ASSERT_TRUE(game.Reach("QRGameBoard") && game.See("_speakerRibbon"));
    game.Run(1);
    game.Look("StoryRules");
    ASSERT_TRUE(game.WinMatch());
    EXPECT_TRUE(game.Skip("cinematic_no_sound") && game.See("ChapterSelectWin/_playButton"));
}

TEST(FirstStory, AnEndingThatOpensNoChapterIsFollowedByTheFilmOfItsOwn) {
    StoryGame game;
    game.Complete({"event_purse", "event_bridge", "event_gate"});
    // The last act is taken out of the configuration before the story opens, so this ending has no
    // new chapter to lead to. With the act in place cinematic_books would follow, as in
    // EnterSecondAct.
    StoryGame::PlaceOf("event_gate").FindCampaign()->Acts.pop_back();
    ASSERT_TRUE(game.Enter(Story::First) && game.Skip("cinematic_debt_paid") && game.Press("_bkdButton"));
    EXPECT_TRUE(game.Skip("cinematic_open") && game.Skip("cinematic_closed") &&
                game.See("ChapterSelectWin/_playButton"));
}

TEST(FirstStory, AnEndingWithoutItsFilmDoesNotComeAgainAndAgain) {
    StoryGame game;
    game.Complete({"event_purse", "event_bridge", "event_gate"});
    const StoryPlace gate = StoryGame::PlaceOf("event_gate");
    gate.FindCampaign()->Acts.pop_back();
    gate.FindChapter()->GatedEndingCinematics.front().Cinematic = {StoryGame::Id("cinematic_lost")};
    ASSERT_TRUE(game.Enter(Story::First) && game.Skip("cinematic_debt_paid") && game.Press("_bkdButton"));
    // If the ending started over and over, the chapter would not stay long enough for Play to lead
    // to the choice of a deck.
    EXPECT_TRUE(game.Press("ChapterSelectWin/_playButton") && game.See("PlayWins/_playBtn"));
}

TEST(FirstStory, ARewardIsChosenWithTheLeftButtonOnceItIsSeen) {
    StoryGame game;
    const int64_t cards = game.Copies("hill_champion");
    ASSERT_TRUE(game.Enter(Story::First) && game.Skip("cinematic_debt"));
    ASSERT_TRUE(game.Until([] { return TestGame::Find("_deckCard/Face") != nullptr; }));
    game.PressAt(game.Find("_deckCard/Face"));
    game.Run(1);
    for (MouseButton button : {MouseButton::Right, MouseButton::Middle, MouseButton::Fourth})
        game.Click(game.Find("_deckCard/Face"), button);
    // Five seconds give a wrongly accepted choice time to reach the backend and change the number
    // of copies.
    game.Run(5);
    EXPECT_EQ(game.Copies("hill_champion"), cards);
    EXPECT_TRUE(game.Press("_deckCard/Face") && game.Until([&] { return game.Copies("hill_champion") > cards; }));
}

TEST(FirstStory, ASecondPressOnContinueAnswersNoQuestion) {
    StoryGame game;
    game.Complete(
        {"event_purse", "event_bridge", "event_gate", "event_books", "event_dead", "event_allies", "event_hush"});
    ASSERT_TRUE(game.Enter(Story::First) && game.Skip("cinematic_debt_paid") && game.Press("_bkdButton"));
    ASSERT_TRUE(game.Skip("cinematic_first_sound") && game.See("Choices/First/Button"));
    game.Run(3);
    // Where the first answer will stand: the middle of Continue lies between the two.
    const Vector2 at = TestClient::Place(game.Find("Choices/First/Button")).Position + Vector2(0, 14);
    // The presses fall at 0, 0.3 and 1 second, which covers both a quick and a slow second press.
    // The last pause leaves time for an unwanted answer to be noted before the checks.
    for (double pause : {0.3, 0.7, 2.0}) {
        game.PressAt(at);
        game.Run(pause);
    }
    ASSERT_TRUE(game.Find("Choices/Second/Button"));
    EXPECT_FALSE(game.IsComplete("event_morning"));
    EXPECT_TRUE(game.Answer() && game.Until([&] { return game.IsComplete("event_morning"); }));
}
