/*
 * Plays the stories that are told on maps with coins: choosing an episode, pressing a coin,
 * answering its dialogue, winning its match and seeing the ending. A test names the acts that the
 * player owns, marks events as complete and then opens a chapter, so it begins in the middle of a
 * story. Answers and endings that Complete cannot express are written to the backend with
 * StoryProgress, and RefreshProgress has to follow before the game knows of them. The later tests
 * cover failing answers, the purchase of acts and the ways into a story.
 */
#include <gtest/gtest.h>

#include <set>

#include "engine/draw/Material.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Texture.h"
#include "engine/motion/Animator.h"
#include "localserver/progress/StoryProgress.h"
#include "match/session/ChallengeFlow.h"
#include "modes/landing/MainMenuLandingWin.h"
#include "services/features/progress/Campaign.h"
#include "services/features/progress/CampaignService.h"
#include "store/shop/PurchaseController.h"
#include "story/map/StoryMap3dUI.h"
#include "story/map/StoryMapEventCoin.h"
#include "tests/story/StoryGame.h"
#include "tests/support/app/Journey.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

using namespace Journey;
using Story = StoryGame::Story;

namespace {

// Gives the player the first act of this story. The second remains for sale, which is why
// _purchaseButton can be seen.
const std::vector<std::string> Supper = {"story_ostrevane_act_1"};
// The numbers by which StoryProgress::Choose is told which answer was given.
constexpr int64_t FirstAnswer = 1, SecondAnswer = 2;

bool OpenFirstChapter(StoryGame& game) {
    return game.Enter(Story::Supper) && game.Press("Acts/1/Chapters/1");
}

// Not that of the first coin on the last map.
bool HasFirstCoinItsOwnPicture(StoryGame& game) {
    // Collects the pictures that the coin wears during its entry, until it comes to rest. One
    // picture is right. Two would mean that it changed in flight, and none that the entry was not
    // seen at all.
    std::set<const Texture*> pictures;
    auto coinIs = [&](const char* state) {
        Ref<SceneObject> coin = game.Find("_eventCoinContainer/Coin/_animator");
        return coin && coin->GetComponent<Animator>()->IsIn(state);
    };
    return game.Until([&] {
        if (coinIs("StoryCoin_Enter"))
            pictures.insert(game.Find("_eventCoinContainer/Coin/_coinImage")
                                ->GetComponent<MeshRenderer>()
                                ->OwnMaterial()
                                ->Texture(PropertyName("_MainTex"))
                                .Get());
        return coinIs("StoryCoin_Enter_Idle");
    }) && pictures.size() == 1;
}

void OpenPromotedStory() {
    // The main menu has to be open, since at(0) needs a landing window to be there.
    SceneObject::FindAll<MainMenuLandingWin>().at(0)->OnFeatureQuellin();
}

}  // namespace

TEST(MapStories, ADialogueBringsCardsAndAHiddenEventNewCoins) {
    StoryGame game(Supper);
    const int64_t gold = game.Gold();
    ASSERT_TRUE(game.Enter(Story::Supper) && game.See("_purchaseButton"));
    game.Look("StoryEpisodes");
    // The second chapter is not open yet. This press must change nothing, or the first chapter
    // could not be pressed right after it.
    game.Press("Acts/1/Chapters/2");
    ASSERT_TRUE(game.Press("Acts/1/Chapters/1") && game.Skip("cinematic_supper_foot_intro") && game.Answer());
    ASSERT_TRUE(game.PressCoin("supper_guest"));
    game.TakeStrip("StoryCoinFlight", 1.6);
    // The first line goes on by itself when it has been spoken.
    ASSERT_TRUE(game.See("Choices/Third"));
    // A press that was meant for the line before answers nothing.
    game.PressAt(game.Find("Choices/Third/Button"));
    game.Look("StoryDialogue");
    // The answer replaces the question in the same text, so the choices have to be gone before it
    // is read.
    ASSERT_TRUE(game.Answer("Third") && game.Until([&] { return !game.Find("Choices/Third"); }));
    EXPECT_EQ(game.TextOf("_dialogueText"), Localized("story.supper_guest.choice3.answer"));
    ASSERT_TRUE(game.Answer() && game.See("_rewardsWin"));
    game.Look("StoryEventRewards");
    // Also before all four cards were seen.
    EXPECT_TRUE(game.Find("_rewardsWin/_okButton"));
    // The arrow disappears on the last page, so its place is noted while it can still be found.
    // Later the same spot lies beside the cards.
    const Vector2 arrow = TestClient::Place(game.Find("_rewardsWin/_nextBtn")).Position;
    game.Press("_rewardsWin/_nextBtn");
    EXPECT_FALSE(game.Find("_rewardsWin/Second") || game.Find("_rewardsWin/_nextBtn"));
    EXPECT_FALSE(HasDialog());

    // A press beside the cards closes them.
    game.Run(1);
    game.PressAt(arrow);
    ASSERT_TRUE(game.See("_dialogueText"));
    // During a dialogue Escape must not open the options, whose window has another name on a
    // phone.
    Escape(game);
    EXPECT_FALSE(game.Find(game.IsPhone() ? "OptionsWinMobile" : "OptionsWin"));
    ASSERT_TRUE(game.Answer() && game.See("_goldRewardAmt") && game.Press("_rewardsWin/_okButton"));
    EXPECT_TRUE(game.PressCoin("supper_salt"));
    // The event pays 25 gold once, and no reward may be left waiting after the windows have been
    // closed.
    EXPECT_EQ(game.Gold(), gold + 25);
    EXPECT_EQ(game.PendingRewards(), 0);
}

TEST(MapStories, WhoeverHasLeftForSomethingElseChoosesAnEpisodeAgain) {
    StoryGame game(Supper);
    game.Complete({"supper_guest", "supper_whisper"});
    ASSERT_TRUE(OpenFirstChapter(game) && game.PressCoin("supper_salt") && game.Press("_buttonClose"));
    // Leaves the story from within, without its own buttons. On the way back the list of episodes
    // has to appear instead of the map, so the chapter is pressed again.
    StateMachine::GoTo({"AvatarPickerState"});
    ASSERT_TRUE(game.Reach("AvatarPickerState"));
    Escape(game);
    EXPECT_TRUE(game.Press("Acts/1/Chapters/1") && game.PressCoin("supper_salt") && game.See("_dialogueText"));
}

TEST(MapStories, ACoinAsksAgainForAPictureThatItDidNotGet) {
    StoryGame game(Supper);
    game.Complete({"supper_guest", "supper_whisper"});
    ASSERT_TRUE(OpenFirstChapter(game) && game.See("_eventCoinContainer/Coin"));
    // TakeErrors empties the list, so the errors of the second round belong to the second request.
    // If the coin remembered the failure and did not ask again, that round would find none.
    for (int visit : {1, 2}) {
        game.Find("_eventCoinContainer/Coin")->GetComponent<StoryMapEventCoin>()->UpdateImage("Common000/Nowhere");
        game.Run(0.5);
        EXPECT_FALSE(game.TakeErrors().empty()) << visit;
    }
}

TEST(MapStories, ACoinFloatsForTheMouseAndNotForAFinger) {
    StoryGame game(Supper);
    game.Complete({"supper_guest", "supper_whisper"});
    ASSERT_TRUE(OpenFirstChapter(game) && game.See("StoryMap3dUI"));
    auto map = game.Find("StoryMap3dUI")->GetComponent<StoryMap3dUI>();
    auto find = [&] { return map->GetSelectableEventCoin(game.Id("supper_salt")); };
    // The coin can be missing while the map loads, and it still moves during the opening. It is
    // taken once both are over.
    ASSERT_TRUE(game.Until([&] { return find() && !map->IsAnimating(); }));
    const Ref<Selectable> coin = find();
    auto floats = [&] { return bool(game.Find("StoryMap3dUI/_hoverFx")); };
    const Vector2 corner{1, 1};

    game.Touch(coin, TouchPhase::Began);
    EXPECT_FALSE(floats()) << "The mouse was in use until now.";
    game.Touch(corner, TouchPhase::Ended);
    // The click puts the mouse in use again after the touch, so that the movement to the coin
    // counts as one of the mouse.
    game.Click(corner);
    game.MoveMouse(coin);
    EXPECT_TRUE(floats());
    game.Touch(corner, TouchPhase::Began);
    EXPECT_FALSE(floats()) << "A finger has taken over elsewhere.";
}

TEST(MapStories, AMatchIsOfferedUntilItIsWonAndItsAnswerOpensAGate) {
    StoryGame game(Supper);
    game.Complete({"supper_guest", "supper_whisper"});
    ASSERT_TRUE(OpenFirstChapter(game) && game.PressCoin("supper_salt") && game.Answer("Second") &&
                game.See("PlayWins/_playBtn"));
    // Without a match the dialogue is where it was.
    Escape(game);
    ASSERT_TRUE(IsGone(game, "PlayWins/_playBtn"));
    game.Look("StoryBackFromDecks");
    ASSERT_TRUE(game.Answer("Second") && game.LoseMatch());
    EXPECT_EQ(game.LastScenario(), "supper_salt");
    // The line breaks while the progress after the victory is fetched.
    ASSERT_TRUE(game.Answer("Second"));
    // The list fails once, after 15 seconds. The closing words of the event have to appear all the
    // same, and a later request is answered as usual.
    game.AnswerOnce("/Campaigns/list", {.Status = 0, .Delay = 15});
    ASSERT_TRUE(game.WinMatch() && game.See("_dialogueText"));
    EXPECT_EQ(game.TextOf("_dialogueText"), Localized("story.supper_salt.end"));
    ASSERT_TRUE(game.Answer());
    game.Run(1.5);
    game.Look("StoryMapOpen");
    // The goose can be reached because the second answer was given about the salt. Tests further
    // down set up the same state with SecondAnswer.
    EXPECT_TRUE(game.PressCoin("supper_goose"));
}

TEST(MapStories, AMatchStillLeadsBackToItsMapAfterALookAtTheFirstStory) {
    StoryGame game(Supper);
    game.Complete({"supper_guest", "supper_whisper"});
    // Pretends that the last match was the one for supper_salt. The look at the first story must
    // not wipe this out, so the map story opens with that dialogue although no coin is pressed.
    SettingsManager::Instance()->LastMatchCampaignDesc =
        CampaignService::GetMatchCampaignDesc(game.Id("supper_salt"), false);
    ASSERT_TRUE(game.Enter(Story::First) && game.See("ChapterSelectWin"));
    StateMachine::GoTo({"MainMenu"});
    ASSERT_TRUE(IsHome(game) && game.Enter(Story::Supper) && game.See("_dialogueText"));
    EXPECT_EQ(game.TextOf("_dialogueText"), Localized("story.supper_salt.1"));
}

TEST(MapStories, AFilmThatIsAskedForRightAfterAMatchComesBeforeTheNextTry) {
    StoryGame game(Supper);
    game.Complete({"supper_guest", "supper_whisper"});
    ASSERT_TRUE(OpenFirstChapter(game) && game.PressCoin("supper_salt") && game.Answer("Second") && game.LoseMatch());
    // After a lost match the dialogue is about to be offered again. The film that was asked for
    // has to come first, and the first line of the dialogue after it.
    ASSERT_TRUE(game.Press("Replays/1") && game.Skip("cinematic_supper_foot_intro") && game.See("_dialogueText"));
    EXPECT_EQ(game.TextOf("_dialogueText"), Localized("story.supper_salt.1"));
}

TEST(MapStories, AFriendsChallengeComesBeforeTheMatchThatWasChosen) {
    StoryGame game(Supper);
    game.Complete({"supper_guest", "supper_whisper"});
    ASSERT_TRUE(OpenFirstChapter(game) && game.PressCoin("supper_salt") && game.Answer("Second") &&
                game.See("PlayWins/_playBtn"));
    ChallengeFlow& challenges = *ChallengeFlow::Instance();
    // The challenge arrives while the window for the match of the story is open. It takes over the
    // choice of a deck.
    challenges.ShowPlayWinForChallenge("ben", false);
    ASSERT_TRUE(game.Press("_editDeckBtn") && game.Reach("DeckEditorState") && game.See("DeckCardsPane"));
    ASSERT_TRUE(game.Press("DeckBuilderDoneButton") && game.See("DeckPane"));
    Escape(game);
    ASSERT_TRUE(game.Reach("StoryState"));
    game.Run(2);
    // Two seconds after the return from the editor the challenge still waits for a deck, so the
    // story has not put its own match in its place.
    EXPECT_EQ(challenges.CurrentPhase(), ChallengeFlow::Phase::Choosing);
}

TEST(MapStories, AnEndingThatWasMissedBringsItsGoldOnceAndLeadsOn) {
    StoryGame game(Supper);
    // The events of the chapter are complete but its ending was not seen, so opening the chapter
    // leads straight to the closing dialogue and film.
    game.Complete({"supper_guest", "supper_whisper", "supper_salt", "supper_carver"});
    ASSERT_TRUE(OpenFirstChapter(game) && game.Answer() && game.Plays("cinematic_supper_foot_ending"));
    // With this delay the list of rewards does not arrive during the test. The story has to be
    // left without it, and the gold stays behind as one pending reward.
    game.AnswerOnce("/Rewards/list", {.Status = 0, .Delay = 1e9});
    ASSERT_TRUE(game.Skip("cinematic_supper_foot_ending"));
    ASSERT_TRUE(game.Until([&] { return game.CurrentState() != "StoryState"; }));
    EXPECT_EQ(game.PendingRewards(), 1);
    ASSERT_TRUE(game.ComeBack() && game.Skip("cinematic_supper_kitchen_intro"));
    EXPECT_TRUE(HasFirstCoinItsOwnPicture(game));
    ASSERT_TRUE(game.PressCoin("supper_larder") && game.Press("_buttonClose"));
    game.Run(2);
    game.Look("StoryKitchenMap");
    Escape(game);
    ASSERT_TRUE(game.See("_eventProgressContainer"));
    EXPECT_EQ(game.TextOf("Chapters/1/_eventProgressContainer/Number"), "7/8");

    // Seeing the ending once more must not pay again, which the count of pending rewards at the
    // end confirms.
    ASSERT_TRUE(game.Press("Acts/1/Chapters/1") && game.Press("Replays/2") &&
                game.Skip("cinematic_supper_foot_ending"));
    ASSERT_TRUE(game.Press("Replays/1") && game.Skip("cinematic_supper_foot_intro"));
    EXPECT_TRUE(game.PressCoin("supper_salt"));
    EXPECT_EQ(game.PendingRewards(), 0);
}

TEST(MapStories, AnEndingWithoutAFilmLeavesHiddenEventsOpen) {
    // The first case has no ending film, the second names one that cannot be found. Both have to
    // leave the map usable.
    const std::pair<const char*, std::vector<GatedCinematic>> cases[] = {
        {"no film", {}}, {"a film that the configuration lacks", {{.Cinematic = {.resourceId = 1}}}}};
    for (const auto& [what, films] : cases) {
        SCOPED_TRACE(what);
        StoryGame game(Supper);
        // Leaves out supper_whisper, the hidden event. Its dialogue has to open by itself when the
        // chapter is entered.
        game.Complete({"supper_guest", "supper_salt", "supper_carver"});
        game.PlaceOf("supper_guest").FindChapter()->GatedEndingCinematics = films;
        ASSERT_TRUE(OpenFirstChapter(game) && game.See("_dialogueText"));
        EXPECT_EQ(game.TextOf("_dialogueText"), Localized("story.supper_whisper.1"));
    }
}

TEST(MapStories, AnEndingThatIsHeldBackLeavesTheMapOpen) {
    StoryGame game(Supper);
    game.Complete({"supper_guest", "supper_whisper", "supper_salt", "supper_carver"});
    // Writes the second answer straight to the backend, which opens the coin of the goose without
    // playing the salt again. The refresh below brings this to the game.
    LocalServer::StoryProgress(game.Backend, game.Ouid, false)
        .Choose(game.Id("supper_salt"), DialogueModalType::Intro, SecondAnswer);
    game.RefreshProgress();
    // Takes away the last ending of the chapter, so the victory over the goose has no film to
    // follow it and the map has to remain usable.
    game.PlaceOf("supper_guest").FindChapter()->GatedEndingCinematics.pop_back();
    ASSERT_TRUE(OpenFirstChapter(game) && game.PressCoin("supper_goose") && game.Answer() && game.WinMatch());
    ASSERT_TRUE(game.Answer());
    game.Run(2);
    Escape(game);
    ASSERT_TRUE(game.Press("Acts/1/Chapters/1") && game.PressCoin("supper_salt") && game.See("_dialogueText"));
    EXPECT_EQ(game.TextOf("_dialogueText"), Localized("story.supper_salt.1"));
}

TEST(MapStories, AFilmThatIsLeftFadesWithItsMapAndComesAgain) {
    StoryGame game(Supper);
    ASSERT_TRUE(OpenFirstChapter(game) && game.Plays("cinematic_supper_foot_intro"));
    Escape(game);
    // Right after Escape the player is still there, because it fades together with the map. The
    // next check waits until it is gone.
    EXPECT_TRUE(game.Find("StoryMapWin/_cinematicPlayer"));
    EXPECT_TRUE(IsGone(game, "StoryMapWin/_cinematicPlayer"));
    ASSERT_TRUE(game.Press("Acts/1/Chapters/1") && game.Skip("cinematic_supper_foot_intro"));
    EXPECT_TRUE(game.Answer() && game.PressCoin("supper_guest"));
}

TEST(MapStories, WhatFollowsAFilmWaitsForTheOptionsOverIt) {
    StoryGame game(Supper);
    game.Complete({"supper_guest", "supper_whisper", "supper_salt", "supper_carver"});
    ASSERT_TRUE(OpenFirstChapter(game) && game.Answer() && game.See("_videoContainerButton"));
    ASSERT_TRUE(game.Press("_optionsBtn") && game.See("OptionsWin"));
    // The film is not skipped. A minute runs with the options open over it, and the story may move
    // on to the rewards only after they are closed.
    game.Run(60);
    EXPECT_EQ(game.CurrentState(), "StoryState");
    Escape(game);
    EXPECT_TRUE(game.Until([&] { return game.CurrentState() == "RewardsState"; }));
    EXPECT_FALSE(game.Find("OptionsWin"));
}

TEST(MapStories, AnEndingThatASideMatchOpensWaitsForTheNextFinale) {
    StoryGame game(Supper);
    game.Complete({"supper_guest", "supper_whisper", "supper_salt", "supper_carver"});
    LocalServer::StoryProgress progress(game.Backend, game.Ouid, false);
    progress.Choose(game.Id("supper_salt"), DialogueModalType::Intro, SecondAnswer);
    // The usual ending counts as seen, so nothing holds the player up on entering. What remains is
    // the ending that the goose opens.
    progress.See(game.PlaceOf("supper_salt").ChapterId, DialogueModalType::Ending,
                 game.Id("cinematic_supper_foot_ending"), true);
    game.RefreshProgress();
    ASSERT_TRUE(OpenFirstChapter(game) && game.PressCoin("supper_goose") && game.Answer() && game.WinMatch());
    // After the side match the map stays open and the coin of the carver can be pressed. Only the
    // victory in this final match brings the ending of the goose.
    ASSERT_TRUE(game.Answer() && game.PressCoin("supper_carver") && game.Answer() && game.WinMatch());
    EXPECT_TRUE(game.Answer() && game.Skip("cinematic_supper_goose_ending"));
}

TEST(MapStories, AnotherAnswerAboutTheSaltLeadsToTheOtherEnding) {
    StoryGame game(Supper);
    game.Complete({"supper_guest", "supper_whisper", "supper_salt", "supper_goose", "supper_carver"});
    LocalServer::StoryProgress progress(game.Backend, game.Ouid, false);
    // Sets up a player who gave the second answer and has seen its ending. The first answer, given
    // in a new match for the same event, has to lead to the other film.
    progress.Choose(game.Id("supper_salt"), DialogueModalType::Intro, SecondAnswer);
    progress.See(game.PlaceOf("supper_salt").ChapterId, DialogueModalType::Ending,
                 game.Id("cinematic_supper_goose_ending"), true);
    game.RefreshProgress();
    ASSERT_TRUE(OpenFirstChapter(game) && game.PressCoin("supper_salt") && game.Answer("First") && game.WinMatch());
    EXPECT_TRUE(game.Answer() && game.Answer() && game.Skip("cinematic_supper_foot_ending"));
}

TEST(MapStories, MasterMatchesLeaveTheNormalProgressAlone) {
    StoryGame game({"story_brennach_act_1"});
    // Complete fills the normal progress here. The master progress starts empty, so the intro
    // plays and tower_stairs has to be won again.
    game.Complete({"tower_stairs", "tower_bell"});
    ASSERT_TRUE(game.Enter(Story::Tower) && game.Press("_masterDifficultyButton"));
    game.Look("StoryMaster");
    ASSERT_TRUE(game.Press("Acts/1/Chapters/1") && game.Skip("cinematic_tower_intro"));
    ASSERT_TRUE(game.PressCoin("tower_stairs") && game.Answer() && game.WinMatch());
    EXPECT_EQ(game.LastScenario(), "tower_stairs_master");
    game.Run(3);
    game.Look("StoryTowerMap");
    EXPECT_TRUE(game.PressCoin("tower_bell"));
    // The second argument asks for the master progress. There the stairs are done and the bell is
    // open, while the bell stays complete in the normal one.
    EXPECT_TRUE(game.IsComplete("tower_stairs", true) && !game.IsComplete("tower_bell", true) &&
                game.IsComplete("tower_bell"));
}

TEST(MapStories, NoLoadingScreenStaysAndNoRewardIsLostWhenTheBackendFails) {
    // The answer is refused, or it was taken and only the news of it fail.
    for (auto [failing, isTaken] : {std::pair("/Campaigns/setChapterEventChoice", false), {"/Campaigns/list", true}}) {
        SCOPED_TRACE(failing);
        StoryGame game(Supper);
        game.Complete({"supper_guest"});
        const int64_t gold = game.Gold();
        ASSERT_TRUE(OpenFirstChapter(game) && game.See("_dialogueText"));
        game.AnswerOnce(failing, {.Body = R"({"resultCode": 1})"});
        ASSERT_TRUE(game.Answer());
        ASSERT_TRUE(game.Until([&] { return game.CurrentState() != "StoryState"; }));
        EXPECT_FALSE(game.TakeErrors().empty());
        // The state may change once more while the story is being left. Each try asks for the
        // state of that moment and gives it a second, so the wait ends when one of them is really
        // reached.
        EXPECT_TRUE(game.Until([&] { return game.Reach(game.CurrentState(), 1); }));
        // A reward may still be waiting or may have been paid out already, and either counts as
        // granted. It has to exist exactly when the backend took the answer.
        const bool isGranted = game.PendingRewards() == 1 || game.Gold() == gold + 25;
        EXPECT_EQ(isGranted, isTaken);
    }
}

TEST(MapStories, AMapIsOpenThoughItsIntroWasNotNoted) {
    StoryGame game(Supper);
    ASSERT_TRUE(OpenFirstChapter(game) && game.Skip("cinematic_supper_foot_intro") && game.See("_dialogueText"));
    // The film was seen but the note of the dialogue after it is refused. Once the message is
    // confirmed, the map has to accept a press on a coin.
    game.AnswerOnce("/Campaigns/setChapterDialogStatus", {.Body = R"({"resultCode": 1})"});
    EXPECT_TRUE(game.Answer() && game.Press("_buttonConfirm") && game.PressCoin("supper_guest"));
    game.TakeErrors();
}

TEST(MapStories, ACardBackAmongTheRewardsOfAnEventHasAName) {
    StoryGame game({"story_ostrevane_act_1", "story_ostrevane_act_2"});
    game.Complete({"supper_guest", "supper_whisper", "supper_salt", "supper_carver", "supper_larder", "supper_cook",
                   "supper_host"});
    ASSERT_TRUE(game.Enter(Story::Supper) && game.Press("Acts/2/Chapters/1") && game.PressCoin("supper_pudding"));
    ASSERT_TRUE(game.Answer() && game.See("_rewardsWin/Second"));
    game.Look("StoryCardBack");
    EXPECT_EQ(game.TextOf("_rewardsWin/Second/Name"), Localized("cardback.hearth.name"));
    // Only the card back carries its name below it. The field of the first reward is there but
    // stays empty.
    EXPECT_EQ(game.TextOf("_rewardsWin/First/Name"), "");
    EXPECT_FALSE(game.Find("_rewardsWin/Second/DeckMessageHolder"));
}

TEST(MapStories, AListThatComesBeforeASlowAnswerDoesNotEndTheWait) {
    StoryGame game(Supper);
    game.Complete({"supper_guest"});
    ASSERT_TRUE(OpenFirstChapter(game) && game.See("_dialogueText"));
    // The choice is made in the backend beforehand, because the prepared answer below replaces the
    // usual one and would not make it. A list fetched during the 3 seconds of delay therefore
    // shows the event as done already.
    auto rewards = LocalServer::StoryProgress(game.Backend, game.Ouid, false)
                       .Choose(game.Id("supper_whisper"), DialogueModalType::Intro, FirstAnswer);
    const JsonValue answer = JsonValue().Set("resultCode", 0).Set("rewards", rewards.value());
    game.AnswerOnce("/Campaigns/setChapterEventChoice", {.Body = answer.Write(), .Delay = 3});
    ASSERT_TRUE(game.Answer());
    // The loading screen has to cover the story within a second and stay until the slow answer
    // brings the rewards. If the early list ended the wait, the 25 gold would not be shown.
    ASSERT_TRUE(IsGone(game, "_dialogueText") && game.Until([] { return LoadingScreenManager::Opacity() >= 1; }, 1));
    ASSERT_TRUE(game.See("_goldRewardAmt"));
    EXPECT_TRUE(game.HasLogged("calling manual refresh"));
    EXPECT_EQ(game.TextOf("_goldRewardAmt"), "25");
}

TEST(MapStories, ThePickerGivesUpOnABackendThatStaysBehind) {
    StoryGame game;
    const StoryPlace tower = game.PlaceOf("tower_stairs");
    // Describes a campaign whose act comes without any chapters. The answer stays in place for
    // later requests too, so asking again does not help the picker and it has to close by itself.
    JsonValue behind = JsonValue()
                           .Set("campaignId", tower.CampaignId)
                           .Set("actData", JsonValue::List{JsonValue().Set("actId", tower.ActId)});
    game.Http.Answer("GET", "/Campaigns/list",
                     {.Body = JsonValue().Set("resultCode", 0).Set("campaignDatas", JsonValue::List{behind}).Write()});
    game.RefreshProgress();
    PressAll(game, {"_soloBtn", "_modeSelectContainer/Story"});
    ASSERT_TRUE(game.Until([&] { return game.HasLogged("nothing came"); }));
    EXPECT_TRUE(IsGone(game, "_storyPickerWin") && game.Reach("SoloLandingState"));
    EXPECT_TRUE(game.Press("_modeSelectContainer/Story") && game.See("_storyPickerWin")) << "She may try again.";
}

TEST(MapStories, AStoryIsBoughtActByAct) {
    StoryGame game;
    PressAll(game, {"_soloBtn", "_modeSelectContainer/Story"});
    game.Look("StoryPicker");
    ASSERT_EQ(game.Find("_storyPanelsContainer")->ChildCount(), 4);
    game.Press(game.Find("_storyPanelsContainer")->Child(1));
    ASSERT_TRUE(game.Press("Offer"));
    game.Look("StoryStore");
    EXPECT_TRUE(game.TextOf("_heroElement/_descriptionLbl").ends_with(Localized("store.offer.act.text", 2, 12)));
    ASSERT_TRUE(game.Press("_heroElement/_goldBtn"));
    // Waits until the given number of acts is owned, checks that no message is open, and presses
    // Escape until the store is closed. Before the first purchase there may be no data for the
    // campaign, hence the test of owned.
    auto leaveStore = [&](size_t acts) {
        return game.Until([&] {
            Ptr<IUserCampaignData> owned = StoryGame::PlaceOf("supper_salt").UserCampaign();
            return owned && owned->ownedActs.size() == acts;
        }) && !HasDialog() &&
               game.Until([&] {
                   Escape(game);
                   return game.Until([&] { return !PurchaseController::Instance()->IsPurchasePickerUp(); }, 2);
               });
    };
    ASSERT_TRUE(leaveStore(1) && game.Press(game.Find("_storyPanelsContainer")->Child(1)));
    ASSERT_TRUE(game.Press("_purchaseButton") && game.See("Offer"));
    // The store opens over the story here, and the gold must not be shown twice.
    EXPECT_EQ(game.FindAll("_currencyWidget/_goldContainer").size(), 1);
    EXPECT_FALSE(game.Find("_questsBtn")) << "A story has no bars.";
    game.Look("StoreInStory");
    ASSERT_TRUE(game.Press(game.FindAll("Offer").back()) && game.Press("_heroElement/_goldBtn") && leaveStore(2) &&
                game.See("Acts/2"));
    // With both acts owned there is nothing left to buy in this story.
    EXPECT_TRUE(IsGone(game, "_purchaseButton"));
}

TEST(MapStories, TheMenuLeadsToThePromotedStory) {
    StoryGame game(Supper);
    ASSERT_TRUE(IsHome(game));
    OpenPromotedStory();
    ASSERT_TRUE(game.See("Acts/1") && game.Reach("StoryState"));
    Escape(game);
    EXPECT_TRUE(IsHome(game));
}

TEST(MapStories, NoStoryOpensWhileItsProgressIsUnknown) {
    StoryGame game(Supper);
    ASSERT_TRUE(IsHome(game));
    // Stops the service that fetches the progress, so the game does not know which chapters are
    // open. The promoted story must then leave the player in the menu.
    game.Services().Campaign->Abort();
    OpenPromotedStory();
    ASSERT_TRUE(IsHome(game));
    // The way through the picker ends in a message instead. After it is confirmed the picker
    // closes, and Practice can be pressed, so the menu is not blocked.
    ASSERT_TRUE(game.Press("_controls/_playBtn") && game.Press("_soloModeItem") &&
                game.Press("_modeSelectContainer/Story") && game.Press("_buttonConfirm"));
    EXPECT_TRUE(IsGone(game, "_storyPickerWin") && game.Press("_modeSelectContainer/Practice"));
}
