/*
 * Checks the hints, arrows and markers that lead a player through the menus: what brings them up,
 * what ends them and when their flag counts as seen. A case starts a TestGame or a Library whose
 * account lacks certain flags, presses its way to a screen and asks Reads, Confirms, Hints and Has
 * for the outcome. The PlacedHints suite repeats its cases for several layouts and languages,
 * handed over in the LOOK environment variable, which therefore has to be set before the game is
 * constructed. Where a case needs a certain history, it writes the records of the local server
 * directly, before the start or while the game runs.
 */
#include "menu/hints/MenuHints.h"
#include "base/MurmurHash3.h"
#include "cards/ScreenRects.h"
#include "cards/hangers/CardHangers.h"
#include "engine/sound/SoundGroup.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Pointer.h"
#include "localserver/Content.h"
#include "localserver/Today.h"
#include "localserver/matches/ArenaRuns.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/progress/QuestLog.h"
#include "menu/hints/DoinkerArrowManager.h"
#include "menu/hints/TutorialTextBoxManager.h"
#include "services/core/PubSub.h"
#include "services/features/progress/DailyRewards.h"
#include "social/ranks/RankedResultWin.h"
#include "store/rewards/RewardContainer.h"
#include "tests/collection/Library.h"
#include "tests/onboarding/Newcomer.h"
#include "tests/support/localserver/Outcome.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/settings/SettingsManager.h"

using namespace Journey;
using namespace Newcomer;

namespace {

// Boxes are placed by hand. On each layout, with the longest texts, none may lie over other words.
class PlacedHints : public testing::TestWithParam<const char*> {
protected:
    // Runs before the body of the test, and so before the game in it is constructed.
    void SetUp() override { setenv("LOOK", GetParam(), 1); }
    // Puts back what LOOK held before, so that later tests in the same process don't inherit this
    // layout. A variable that was set but empty ends up unset.
    void TearDown() override { _asked.empty() ? unsetenv("LOOK") : setenv("LOOK", _asked.c_str(), 1); }

private:
    // Read while the fixture is constructed, before SetUp overwrites the variable. It is copied
    // into a string because a later setenv may invalidate the pointer, and null is caught because
    // a string can't be made from it.
    std::string _asked = std::getenv("LOOK") ? std::getenv("LOOK") : "";
};

// A player who comes to the menu for the first time, with quests to look at.
GameOptions BeforeWelcome() {
    GameOptions options = Lacking({Flag::HasSeenMainMenu, Flag::IsDailyQuestTutorialComplete});
    options.HasQuests = true;
    return options;
}

void PickCard(TestGame& game) {
    // The two kinds of choice have different children, so the lower face is pressed where there is
    // one and the plain face otherwise.
    game.Press(game.Find("_cardChoiceContainer/LowerFace") ? "_cardChoiceContainer/LowerFace"
                                                           : "_cardChoiceContainer/Face");
}

// The fighters come into the ring one after the other.
testing::AssertionResult ReadsOnceAllAreThere(TestGame& game, const std::string& hint) {
    // The result of this wait isn't used: when the hint doesn't come, Reads reports it below. The
    // further time lets the screen come to rest, so that the hint is judged where it finally
    // stands.
    game.Until([&] { return std::ranges::count(Hints(), hint) > 0; });
    game.Run(2);
    return Reads(game, hint);
}

}  // namespace

// Cases are numbered by their place in this list, from 0 for 1280x720,ru_RU to 5 for
// phone,2048x1536,ru_RU, so a new entry in the middle renames those behind it.
INSTANTIATE_TEST_SUITE_P(, PlacedHints,
                         testing::Values("1280x720,ru_RU", "1024x768,fr_FR", "phone,pl_PL", "phone,1334x750,de_DE",
                                         "phone,1334x750,ru_RU", "phone,2048x1536,ru_RU"));

TEST_P(PlacedHints, WelcomeThenQuestsComeOnce) {
    TestGame game(BeforeWelcome());
    ASSERT_TRUE(game.See("MainMenuWelcomeModal"));
    game.Look("HouseIsOpen");
    ASSERT_TRUE(Reads(game, "DoinkerMenuMainMenuPlayBtn"));
    game.Press("_buttonConfirm");
    ASSERT_TRUE(Reads(game, "DoinkerMenuDailyQuests1"));
    Escape(game);
    // The options window has one name on the desktop and another on phones, and this suite runs on
    // both.
    ASSERT_TRUE(game.Until([&] { return game.Find("OptionsWin") || game.Find("OptionsWinMobile"); }));
    const auto layer = game.Find("TutorialLayer")->GetComponent<CanvasGroup>();
    // The layer of the hints fades out and isn't closed, so the same hint is there to be confirmed
    // after the window has gone.
    EXPECT_TRUE(game.Until([&] { return layer->Alpha() == 0; }));
    Escape(game);
    EXPECT_TRUE(game.Until([&] { return layer->Alpha() == 1; }));
    ASSERT_TRUE(Confirms(game, "DoinkerMenuDailyQuests1"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuDailyQuests2"));
    // Read together with the second hint the quests are not there yet; they follow by themselves,
    // without a press.
    EXPECT_FALSE(game.Find("QuestWin"));
    ASSERT_TRUE(game.See("QuestWin"));

    // The same account comes back, so this shows that the flags were kept and neither the welcome
    // nor the hints return.
    Restart(game);
    ASSERT_TRUE(game.Reach("MainMenu"));
    game.Run(3);
    EXPECT_EQ(Hints(), Names{});
    EXPECT_FALSE(HasDialog());
}

TEST(MenuHints, ALateAnswerToTheWelcomeOpensNoArena) {
    TestGame game(Lacking({Flag::HasSeenMainMenu}));
    // The flag is asked for without the welcome having been confirmed. Its answer then finds no
    // window it belongs to, and may not open a dialog of its own.
    NewPlayer::Request(Flag::HasSeenMainMenu);
    game.Run(3);
    EXPECT_FALSE(HasDialog());
}

TEST(MenuHints, WhoeverIsAlreadyLeavingIsWelcomedTheNextTime) {
    TestGame game(BeforeWelcome());
    StateMachine::GoTo({"StoreState"});
    ASSERT_TRUE(game.Reach("StoreState"));
    // Until the calendar has come, the menu is left through black, which takes a while.
    game.AnswerOnce("/DailyRewards/list", {.Status = 500, .Delay = 20});
    // Clearing the descriptions makes the menu ask for the calendar again. The slow answer has to
    // be in place before that, or the request would get the usual one.
    TestGame::Services().DailyRewards->ClearRewardDescriptions();
    game.Run(1);
    StateMachine::GoTo({"MainMenu"});
    ASSERT_TRUE(game.Until([] { return TestGame::CurrentState() == "MainMenu"; }));
    // Long enough to stand in the menu and too short for the welcome. The next line makes sure of
    // that, since the rest would prove nothing with the window already open.
    game.Run(0.85);
    ASSERT_FALSE(HasDialog());
    StateMachine::GoTo({"DeckEditorState"});
    ASSERT_TRUE(game.Reach("DeckEditorState"));
    EXPECT_FALSE(HasDialog());
    // The welcome wasn't seen, so its flag has to stay unset; that is what brings the window up on
    // the next visit.
    EXPECT_FALSE(Has(Flag::HasSeenMainMenu));
    StateMachine::GoTo({"MainMenu"});
    EXPECT_TRUE(game.See("MainMenuWelcomeModal"));
}

TEST(MenuHints, WhoeverFollowsTheOneToTheQuestsIsShownThemAllTheSame) {
    TestGame game(BeforeWelcome());
    ASSERT_TRUE(game.See("MainMenuWelcomeModal"));
    game.Press("_buttonConfirm");
    ASSERT_TRUE(Confirms(game, "DoinkerMenuDailyQuests1"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuDailyQuests2"));
    game.Press("_questsBtn");
    game.Press("QuestChooseWin/First");
    ASSERT_TRUE(game.See("QuestWin"));
    // Closes the window that the player opened. The one found afterwards is another, which the
    // menu shows at the end of its hints.
    Escape(game);
    game.Run(1);
    ASSERT_TRUE(game.Find("QuestWin")) << "It has come by itself.";
    game.PressAt(game.Find("QuestWin/_hint"));
    EXPECT_TRUE(Journey::IsGone(game, "QuestWin"));
}

TEST(MenuHints, APressThatEndsTheLastOneStillCounts) {
    TestGame game(BeforeWelcome());
    ASSERT_TRUE(game.See("MainMenuWelcomeModal"));
    game.Press("_buttonConfirm");
    ASSERT_TRUE(Confirms(game, "DoinkerMenuDailyQuests1"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuDailyQuests2"));
    // A new hint stays for a second, whatever is pressed.
    game.Run(1.2);
    const Ref<SceneObject> play = game.Find("_playBtn");
    // Press and release are made apart, so that the hint has time to vanish between them. The
    // button has to get its click although the hint that was up at the press is gone at the
    // release.
    game.MoveMouse(play);
    game.PressMouse(play);
    game.Run(0.1);
    game.ReleaseMouse(play);
    game.Press("QuestChooseWin/First");
    ASSERT_TRUE(game.See("QuestWin"));
    game.Press("QuestWin/_background");
    EXPECT_TRUE(Journey::IsGone(game, "QuestWin"));
    // The press on the play button isn't lost: the quests come first, and the window for playing
    // opens once they are closed.
    EXPECT_TRUE(game.See("PlayFlowWin"));
}

TEST(MenuHints, WhoeverIsAboutToPlayIsNotCalledBackToTheQuests) {
    TestGame game(BeforeWelcome());
    ASSERT_TRUE(game.See("MainMenuWelcomeModal"));
    game.Press("_buttonConfirm");
    ASSERT_TRUE(Confirms(game, "DoinkerMenuDailyQuests1"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuDailyQuests2"));
    // Here the window for playing is open before the hint has run out. The quests then have to
    // stay away and not cover it.
    ASSERT_TRUE(game.Press("_playBtn") && game.See("PlayFlowWin"));
    ASSERT_TRUE(game.Until([] { return Hints().empty(); }));
    game.Run(1);
    EXPECT_FALSE(game.Find("QuestWin"));
}

TEST(MenuHints, TheFirstQuestIsNotCountedAsPaidBeforeItIs) {
    GameOptions options = BeforeWelcome();
    // The capture copies the function that is there already, before the member is overwritten.
    // Calling it first keeps the missing flags; without it the account would have seen the welcome
    // long ago.
    options.Prepare = [prepare = options.Prepare](TestGame& early) {
        prepare(early);
        const int32_t quest = MurmurHash3::Hash("heal");
        auto& quests = early.Backend.ChangeAccount(early.Ouid).quests;
        // Replaces the whole record, so the progress has to be written after it and would be lost
        // before it.
        quests = {.daily = {quest}, .day = LocalServer::Today()};
        // Progress and what the player has seen of it start out equal. The 30 added below then are
        // the part that is still to be presented.
        quests.progress[quest] = {.achieved = 12, .seen = 12};
        // The last one of all is presented.
        for (const Ptr<Quest>& other : LocalServer::Content().Quests)
            quests.done[other->ResourceId.UniqueName] = other->ResourceId.Id != quest;
        // The quests other than this one are marked as done above, so it is the last that is left.
        // Adding through the log makes the progress arrive as it would after a match.
        LocalServer::QuestLog::Add(early.Backend, early.Ouid, quest, 30);
    };
    TestGame game(options);
    ASSERT_TRUE(game.See("MainMenuWelcomeModal"));
    game.Press("_buttonConfirm");
    ASSERT_TRUE(Confirms(game, "DoinkerMenuDailyQuests1"));
    ASSERT_TRUE(game.See("QuestWin/QuestEntryExpanded"));
    game.Run(1.2);
    // No total may show while the quest is still being presented; it takes the press below to
    // bring it.
    EXPECT_FALSE(game.Find("TotalCountUiLbl"));
    game.PressAt(Vector2(30, 300));
    EXPECT_TRUE(game.See("TotalCountUiLbl"));
}

TEST(MenuHints, AScreenShowsAHintOnceWithOneCall) {
    TestGame game;
    MenuHints::ShowOnce("DoinkerMenuDeckEditorTriColorDeck");
    ASSERT_TRUE(Reads(game, "DoinkerMenuDeckEditorTriColorDeck"));
    {
        // Both ends of the cover skip their fade, so half a second is enough to find the layer
        // fully hidden, and then fully back after the block.
        const LoadingScreenRequest cover("Test", {.IsImmediate = true, .EndsImmediately = true});
        game.Run(0.5);
        EXPECT_EQ(TutorialTextBoxManager::Instance()->GetComponent<CanvasGroup>()->Alpha(), 0);
    }
    game.Run(0.5);
    EXPECT_EQ(TutorialTextBoxManager::Instance()->GetComponent<CanvasGroup>()->Alpha(), 1);
    ASSERT_TRUE(game.Until([] { return Hints().empty(); }));
    // The first showing has ended by itself and without a press, and still counts: a second call
    // for the same hint does nothing.
    MenuHints::ShowOnce("DoinkerMenuDeckEditorTriColorDeck");
    game.Run(1);
    EXPECT_EQ(Hints(), Names{});
}

TEST(MenuHints, AnArrowWhoseDirectionIsUnknownIsStillPlaced) {
    TestGame game;
    DoinkerArrowManager& arrows = *DoinkerArrowManager::Instance();
    const Ref<SceneObject> target = SceneObject::Make("Target");
    // A number far outside the known directions. An enumeration with a fixed underlying type can
    // hold it, so ShowArrow has to cope with it.
    constexpr DoinkerArrowDirection Unknown{100'000'000};
    // One target belongs to the menu and one to a match. ShowArrow answers with a number for the
    // arrow, and 0 would mean that there is none.
    for (DoinkerArrowTargetType type : {DoinkerArrowTargetType::Menu_PlayBtn, DoinkerArrowTargetType::HandCard})
        EXPECT_NE(arrows.ShowArrow({type, &target->Transform()}, Unknown, false), 0);
    game.Run(0.1);
    // Both arrows point at the same object, yet the second doesn't take the place of the first.
    EXPECT_EQ(ArrowCount(), 2u);
}

TEST(MenuHints, AHintOfAScreenIsSpokenTheFirstTime) {
    TestGame game;
    MenuHints::ShowOnce("play_first_card");
    EXPECT_TRUE(game.Until([] {
        // The sound is found by the name of the hint behind "hint_". There may be no such group
        // until the hint speaks, so the result is tested before it is used.
        const auto voice = SoundGroup::Find("hint_play_first_card");
        return voice && voice->IsPlaying();
    }));
}

TEST_P(PlacedHints, ChangingADeckBeginsAnewAfterACancel) {
    Library game(Lacking({Flag::IsDeckBuilderNoviceTutorialComplete}));
    auto openDeck = [&] {
        ASSERT_TRUE(game.See("DeckPane"));
        // The deck is opened by its name in the current language, since the layouts of this suite
        // come in several.
        game.Open(Localized("deck.kettle_charge.name"));
        ASSERT_TRUE(Confirms(game, "DoinkerMenuDeckEditorModDeck1Split1"));
        ASSERT_TRUE(Confirms(game, "DoinkerMenuDeckEditorModDeck1Split2"));
        ASSERT_TRUE(Reads(game, "DoinkerMenuDeckEditorModDeck2"));
    };
    ASSERT_TRUE(Reads(game, "DoinkerMenuCollectionEditDeck"));
    game.Look("CollectionHint");
    openDeck();
    // Cancelling takes the hints away without completing the lesson. The second openDeck then has
    // to meet the same three again from the first on.
    game.Press("DeckBuilderCancelButton");
    ASSERT_TRUE(game.Until([] { return Hints().empty(); }));
    openDeck();
    // Each step waits for its own deed: a card pressed on the page brings the third hint, and its
    // row in the deck the fourth.
    game.Press(game.CardOnPage("tug_of_war"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuDeckEditorModDeck3"));
    game.Press(game.Row("tug_of_war"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuDeckEditorModDeck4"));
    EXPECT_EQ(Hints().size(), 1u);
    game.Press("DeckBuilderDoneButton");
    EXPECT_TRUE(game.Until([] { return Has(Flag::IsDeckBuilderNoviceTutorialComplete); }));
    game.Run(2);
    EXPECT_EQ(Hints(), Names{});
}

TEST(MenuHints, ADeckLessonStaysOverWhenItsFlagWasRefused) {
    Library game(Lacking({Flag::IsDeckBuilderNoviceTutorialComplete, Flag::IsDeckBuilderAdvancedTutorialComplete}));
    game.Open(game.KettleCharge());
    ASSERT_TRUE(Confirms(game, "DoinkerMenuDeckEditorModDeck1Split1"));
    ASSERT_TRUE(Confirms(game, "DoinkerMenuDeckEditorModDeck1Split2"));
    game.Press(game.CardOnPage("tug_of_war"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuDeckEditorModDeck3"));
    game.Press(game.Row("tug_of_war"));
    const std::string other = "DoinkerMenuDeckEditorSoulSummon";
    // A hint from elsewhere is put beside those of the lesson, to see that the end of the lesson
    // removes its own and leaves this one.
    MenuHints::ShowOnce(other);
    ASSERT_TRUE(game.Until([&] { return std::ranges::count(Hints(), other) > 0; }));
    // The server refuses the flag when the deck is saved. The lesson is over for this session all
    // the same, though the account still lacks the flag.
    game.AnswerOnce("/Profile/setOnboardingProgress", {.Body = R"({"resultCode": 5})"});
    game.Press("DeckBuilderDoneButton");
    ASSERT_TRUE(game.See("DeckPane"));
    EXPECT_EQ(Hints(), Names{other});
    Escape(game);
    ASSERT_TRUE(game.Reach("MainMenu"));
    // Entering the collection again is where the lesson would begin, going by the flag alone.
    game.Enter();
    game.Run(2);
    EXPECT_EQ(Hints(), Names{});

    // A new deck is another lesson. When it is saved too early, that one ends, and the flag is asked for again.
    game.NewDeck();
    game.Press(game.CardOnPage("coal_scrapper"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuDeckEditorNewDeck2"));
    game.Press("DeckBuilderDoneButton");
    game.Reply("_buttonCancel");
    game.Reply();
    ASSERT_TRUE(game.See("DeckPane"));
    // The second request is answered as usual, so the flag that was refused before arrives now,
    // through a lesson about another kind of deck.
    EXPECT_TRUE(game.Until([] { return Has(Flag::IsDeckBuilderNoviceTutorialComplete) && Hints().empty(); }));
}

TEST(MenuHints, TheTermsOfACardLieBehindTheWordsOfALesson) {
    Library game(Lacking({Flag::IsDeckBuilderNoviceTutorialComplete}));
    ASSERT_TRUE(Reads(game, "DoinkerMenuCollectionEditDeck"));
    const TestClient::Place card = game.CardOnPage("spark_piglet");
    // A finger has to stay on the card to bring up its terms, while a mouse only rests on it.
    if (game.IsPhone())
        game.Touch(card, TouchPhase::Began);
    else
        game.MoveMouse(card);
    game.Run(3);
    const Ref<CardHangers> terms = SceneObject::FindAll<CardHangers>().at(0);
    const SceneObject& lesson = TutorialTextBoxManager::Instance()->Object();
    // A covered area shows that the terms are really on the screen.
    EXPECT_TRUE(terms->CoveredArea());
    // Sibling indices can be compared under the same parent only, so that comes first. The lower
    // index is drawn earlier and therefore lies behind.
    EXPECT_EQ(terms->Object().Parent(), lesson.Parent());
    EXPECT_LT(terms->Object().SiblingIndex(), lesson.SiblingIndex());
}

TEST(MenuHints, OneTakesThePressesOnItAndLetsCardsThroughToTheDeck) {
    Library game(Lacking({Flag::IsDeckBuilderNoviceTutorialComplete}));
    game.Open(game.KettleCharge());
    ASSERT_TRUE(Confirms(game, "DoinkerMenuDeckEditorModDeck1Split1"));
    ASSERT_TRUE(Confirms(game, "DoinkerMenuDeckEditorModDeck1Split2"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuDeckEditorModDeck2"));
    // The middle of the hint's text, which lies over the deck. The same place serves for the press
    // and for the drop.
    const Vector2 words = TestClient::Place(game.Find("MenuHintBox/_bodyText")).Position;
    game.PressAt(words);
    game.Run(1);
    // A press that went through the hint would have changed the deck below it, so the count has to
    // stay at 50.
    EXPECT_EQ(game.TextOf("_cardCountText"), "50/50");
    Carry(game, TestClient::Place(game.CardOnPage("tug_of_war")).Position, words);
    Drop(game, words);
    game.Settle();
    // A dragged card does go through: dropped on the very same words, it makes 51 of the 50.
    EXPECT_EQ(game.TextOf("_cardCountText"), "51/50");
}

TEST(MenuHints, AnUnfinishedDeckTeachesLikeAnyOther) {
    Library game(Lacking({Flag::IsDeckBuilderNoviceTutorialComplete}));
    game.NewDeck();
    game.Press(game.CardOnPage("coal_scrapper"));
    game.Press("DeckBuilderDoneButton");
    // Declines to have the deck filled up, so that it is saved with a single card.
    game.Reply("_buttonCancel");
    game.Reply();
    ASSERT_TRUE(game.See("DeckPane"));
    game.Open(game.Decks().front()->DisplayName());
    // Opening a deck that exists brings the hints for changing one, even though this one is far
    // from finished and the lesson for new decks would seem closer.
    ASSERT_TRUE(Confirms(game, "DoinkerMenuDeckEditorModDeck1Split1"));
    ASSERT_TRUE(Confirms(game, "DoinkerMenuDeckEditorModDeck1Split2"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuDeckEditorModDeck2"));
    game.Press(game.CardOnPage("coal_scrapper"));
    EXPECT_TRUE(Reads(game, "DoinkerMenuDeckEditorModDeck3"));
}

TEST_P(PlacedHints, ANewDeckIsLedToItsMinimum) {
    Library game(Lacking({Flag::IsDeckBuilderAdvancedTutorialComplete}));
    game.NewDeck();
    int count = 0;
    for (const char* card : {"coal_scrapper", "reed_rat", "reed_rat"}) {
        // The counter is raised before it is used, so the hints 1, 2 and 3 are each read before
        // the card that answers them is pressed.
        ASSERT_TRUE(Reads(game, "DoinkerMenuDeckEditorNewDeck" + std::to_string(++count)));
        game.Press(game.CardOnPage(card));
    }
    // The third card ends this part. The fourth hint doesn't follow by itself but waits for the
    // button that finishes the deck.
    EXPECT_EQ(Hints(), Names{});
    game.Press("FinishButton");
    ASSERT_TRUE(Confirms(game, "DoinkerMenuDeckEditorNewDeck4"));
    ASSERT_TRUE(Confirms(game, "DoinkerMenuDeckEditorNewDeck5A"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuDeckEditorNewDeck5B"));
    // The flag is there while the last hint is still being read, so leaving at this point doesn't
    // bring the lesson back.
    EXPECT_TRUE(Has(Flag::IsDeckBuilderAdvancedTutorialComplete));
}

TEST(MenuHints, ADeckThatIsFilledUpAndSavedAtOnceIsNotExplained) {
    Library game(Lacking({Flag::IsDeckBuilderAdvancedTutorialComplete}));
    game.NewDeck();
    // Stops after two cards, so the lesson is still running when the deck is saved.
    for (const char* card : {"coal_scrapper", "reed_rat"})
        game.Press(game.CardOnPage(card));
    game.Press("DeckBuilderDoneButton");
    ASSERT_TRUE(game.IsAsked("deckbuilder.finishdeckprompt.header"));
    // Agreeing fills the deck up and closes it in one go. The hints about a finished deck would
    // then speak of something that is no longer on the screen.
    game.Reply("_buttonConfirm");
    ASSERT_TRUE(game.Until([&] { return !game.OpenDeck(); }));
    game.Run(3);
    EXPECT_EQ(Hints(), Names{});
}

TEST(MenuHints, TheFirstCardOfThreeAttributesIsExplained) {
    Library game(Lacking({Flag::HasMadeTriColorDeck}));
    // The card needed for this has to be in the collection before a page can offer it.
    game.Own("harvest_fair", 1);
    game.NewDeck();
    game.Press(game.CardOnPage("harvest_fair"));
    EXPECT_TRUE(Reads(game, "DoinkerMenuDeckEditorTriColorDeck"));
}

TEST_P(PlacedHints, CraftingIsExplainedWhenItIsWorthIt) {
    Library game(Lacking({Flag::HasSeenSoulSummon, Flag::HasSeenSoulTrapExtras}));
    // Three are no extras, and ten extras are worth a hint.
    game.Own("coal_scrapper", 12);
    // Twelve copies less the three that are no extras make nine, one short of the ten. Pressing
    // twice leaves the button as it was, so that the next press turns it on again.
    PressAll(game, {"SoulSightButton", "SoulSightButton"});
    EXPECT_EQ(Hints(), Names{});
    // One copy more makes 13 - 3 = 10 extras, which is enough.
    game.Own("coal_scrapper", 13);
    game.Press("SoulSightButton");
    ASSERT_TRUE(Reads(game, "DoinkerMenuDeckEditorSoulTrapExtras"));
    game.Run(1);
    game.Press(game.CardOnPage("queen_orla"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuDeckEditorSoulSummon"));
    // The hint about the card replaces the one about extras, and they don't pile up.
    EXPECT_EQ(Hints().size(), 1u);
}

TEST_P(PlacedHints, TheFirstDraftIsAccompanied) {
    TestGame game(
        Lacking({Flag::HasSeenSoloArenaIntro, Flag::HasSeenSoloArenaClassSelect, Flag::HasSeenSoloArenaDraftScreen,
                 Flag::HasSeenSoloArenaDraftSecondPick, Flag::HasSeenSoloArenaPlayScreen}));
    auto pick = [&] {
        PickCard(game);
        // The next three cards need a moment before one of them can be picked.
        game.Run(1.5);
    };
    PressAll(game, {"_soloBtn", "SoloArena"});
    ASSERT_TRUE(Reads(game, "DoinkerMenuArenaIntro"));
    Escape(game);
    // Leaving the arena has to take its hint along at once, which the short limit checks.
    EXPECT_TRUE(game.Until([] { return Hints().empty(); }, 0.5));
    // The introduction was seen on the first visit, so the way through the same buttons is free
    // now.
    PressAll(game, {"_soloBtn", "SoloArena", "_goldFeeButton", "_enterArenaButton"});
    ASSERT_TRUE(ReadsOnceAllAreThere(game, "DoinkerMenuArenaClassSelect"));
    PressAll(game, {"_arenaClassSelectWin/Middle", "_buttonConfirm"});
    ASSERT_TRUE(Reads(game, "DoinkerMenuArenaDraftFirstPick"));
    pick();
    ASSERT_TRUE(Reads(game, "DoinkerMenuArenaDraftSecondPick"));
    // One card is picked already, so counting from 1 makes 29 more and 30 in all, which completes
    // the deck.
    for (int picks = 1; picks < 30; picks++)
        pick();
    ASSERT_TRUE(ReadsOnceAllAreThere(game, "DoinkerMenuArenaPlayScreenIntro"));
    game.Press("_backBtn");
    EXPECT_TRUE(game.Until([] { return Hints().empty(); }, 2));
}

TEST(MenuHints, TheArenaExplainsThePrizeAWinAndALoss) {
    using enum SettingsData::EndGameType;
    TestGame game(Lacking({Flag::HasSeenSoloArenaDraftPrize, Flag::HasSeenSoloArenaPlayScreenAfterWin,
                           Flag::HasSeenSoloArenaPlayScreenAfterLoss},
                          [](TestGame& game) {
                              // The account starts with a finished draft and one match won, so the
                              // arena has a prize to hand out on the first visit.
                              Draft(game, game.Ouid, "solo");
                              LocalServer::ArenaRuns::AddMatch(game.Backend, game.Ouid, "solo", 0,
                                                               LocalServer::Outcome::Won);
                          }));
    auto returnAfter = [&](SettingsData::EndGameType outcome) {
        // No match is played here. These two settings are what a finished match leaves behind, and
        // they have to be set before the arena is entered, which reads them to choose its hint.
        SettingsManager::Instance()->LastArenaType = ArenaType::Solo;
        SettingsManager::Instance()->GameCompletionType = outcome;
        PressAll(game, {"_soloBtn", "SoloArena", "_enterArenaButton"});
    };
    returnAfter(Win);
    ASSERT_TRUE(Reads(game, "DoinkerMenuArenaDraftPrize"));
    // The prize has to be taken before the screen for playing appears with its word about the win.
    PickCard(game);
    ASSERT_TRUE(ReadsOnceAllAreThere(game, "DoinkerMenuArenaPlayScreenWin"));

    // The match won before had number 0, so this loss is number 1 of the same run.
    LocalServer::ArenaRuns::AddMatch(game.Backend, game.Ouid, "solo", 1, LocalServer::Outcome::Lost);
    // Cleared before the restart, so that the client doesn't start as if it had just come from the
    // match that was won.
    SettingsManager::Instance()->GameCompletionType = None;
    Restart(game);
    ASSERT_TRUE(PressOnUntil(game, "_controls/_playBtn"));
    returnAfter(Lose);
    EXPECT_TRUE(ReadsOnceAllAreThere(game, "DoinkerMenuArenaPlayScreenLose"));
}

TEST(MenuHints, TheVersusArenaIsAnnouncedOnce) {
    TestGame game(Lacking({Flag::HasSeenVersusArenaUnlockMsg}));
    ASSERT_TRUE(game.Until(&HasDialog));
    game.Look("VersusUnlocked");
    // Compared with the text in the current language, so the case holds whatever LOOK asks for.
    EXPECT_EQ(game.TextOf("_genericBodyText"), Localized("feature.unlockReward.description.versusArena"));
    game.Press("_buttonConfirm");
    EXPECT_TRUE(game.Until([] { return Has(Flag::HasSeenVersusArenaUnlockMsg); }));
}

TEST(MenuHints, EachRankedResultBringsOneAtMost) {
    // Stars count from 0; negative ones lie in the serpent.
    struct Result {
        const char* Hint;
        int RankBefore, StarsBefore, Rank, Stars;
        size_t Lit;
    };
    // Since stars count from 0, a result with Stars 1 lights two and one with 3 lights four; in
    // the last row, -2 in the serpent lights one. The second and the fourth row hold the same
    // result: hint 02 has been seen by then, so 05 gets its turn. The order of the rows therefore
    // matters.
    const Result results[] = {
        {"01", 12, 0, 12, 1, 2}, {"02", 7, 1, 7, 3, 4},      {"03", 1, 4, 0, 0, 1},
        {"05", 7, 1, 7, 3, 4},   {"04_01", 3, -1, 3, -2, 1},
    };
    TestGame game(Lacking({Flag::HasSeenRankedResult, Flag::HasSeenRankedLossEnabledStar, Flag::HasSeenRankedLegendary,
                           Flag::HasSeenRankedSerpent, Flag::HasSeenRankedBonus}));
    for (const Result& result : results) {
        // The seen values hold the state before the match and the others the one after it. The
        // difference is what the window presents.
        game.Backend.ChangeAccount(game.Ouid).ranks["rankedPvP"] = {.rank = result.Rank,
                                                                    .rankStars = result.Stars,
                                                                    .rankSeen = result.RankBefore,
                                                                    .rankStarsSeen = result.StarsBefore};
        // The client has to fetch the changed account before the window opens, or it would show
        // the ranks of the round before.
        Answer<> fetched;
        game.Services().Profile->Refresh(fetched);
        ASSERT_TRUE(game.Until([&] { return fetched.IsGiven(); }));
        WinManager::Instance()->ShowWindow("RankedResultWin", [](SceneObject& window) {
            window.GetComponent<RankedResultWin>()->ShowWindow(RankedResultWin::DisplayMode::END_GAME,
                                                               RankLadders::RankedLadder);
        });
        ASSERT_TRUE(Reads(game, std::string("DoinkerMenuTutorialRanked") + result.Hint));
        EXPECT_EQ(Hints().size(), 1u);
        game.Run(3);
        game.Look(std::string("RankedHint") + result.Hint);
        // The stars wait behind the hint: none is there while it can be read, and they come once
        // it has gone.
        EXPECT_FALSE(game.Find("_starParent"));
        ASSERT_TRUE(game.See("_starParent/_activeStar"));
        EXPECT_EQ(Hints(), Names{});
        EXPECT_TRUE(game.Until([&] { return game.FindAll("_enabledStar").size() == result.Lit; }));
        game.Press("continueBtn");
        ASSERT_TRUE(IsGone(game, "RankedResultWin"));
    }
    // Every condition that could call for a hint holds at once here, so a hint that wasn't marked
    // as seen above would show up.
    MenuHints::OnRankedResultWinShown({.CanLoseStars = true, .IsTopTier = true, .HasBonus = true, .IsSerpent = true});
    game.Run(1);
    EXPECT_EQ(Hints(), Names{}) << "Each comes once.";
}

TEST(MenuHints, StarsMakeNoWayForAHintBehindThem) {
    TestGame game(Lacking({Flag::HasSeenPlayerProfile}));
    game.Press("_profileBtn");
    ASSERT_TRUE(Confirms(game, "DoinkerMenuProfileTitleStats1"));
    game.Run(0.2);
    // A press so soon after the first confirmation meets a hint that has only just come. It may
    // not confirm it, and Confirms still has to find it.
    game.PressAt(game.Find("HintBoxConfirm/_continueBtn"));
    ASSERT_TRUE(Confirms(game, "DoinkerMenuProfileTitleStats2"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuProfileTitleStats3"));
    // The third hint wants no confirmation, so the press at this place has to reach the widget
    // below and open the window with the stars.
    game.PressAt(game.Find("_rankedPlayWidget"));
    EXPECT_TRUE(game.See("_starParent/_activeStar"));
}

TEST_P(PlacedHints, TheProfileHasThreeInARowAndTakesThemAlong) {
    TestGame game(Lacking({Flag::HasSeenPlayerProfile}));
    game.Press("_profileBtn");
    ASSERT_TRUE(Confirms(game, "DoinkerMenuProfileTitleStats1"));
    // Nobody has seen the next one yet.
    game.Run(0.2);
    game.PressAt(game.Find("HintBoxConfirm/_continueBtn"));
    ASSERT_TRUE(Confirms(game, "DoinkerMenuProfileTitleStats2"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuProfileTitleStats3"));
    Escape(game);
    // Leaving the profile ends the third hint although it wasn't waited out, and its arrow may not
    // stay behind in the menu.
    EXPECT_TRUE(game.Until([] { return Hints().empty() && ArrowCount() == 0; }, 2));
}

TEST(MenuHints, AConfirmedOneIsReportedAsHiddenOnce) {
    TestGame game(Lacking({Flag::HasSeenPlayerProfile}));
    game.Press("_profileBtn");
    ASSERT_TRUE(Confirms(game, "DoinkerMenuProfileTitleStats1"));
    ASSERT_TRUE(Reads(game, "DoinkerMenuProfileTitleStats2"));
    // Gives a second report of the same hint time to be sent. The hint after it is still up and
    // adds nothing to the count.
    game.Run(1);
    int hidden = 0;
    // A request can carry several events, so each body is taken apart and the hidden boxes are
    // counted over all of them.
    for (const ServerRequest& request : game.Http.RequestsTo("/Analytics/clientEvent")) {
        const JsonValue events = JsonValue::Parse(request.Body)["events"];
        for (size_t i = 0; i < events.Size(); i++)
            hidden += events[i]["eventType"].AsInt() == int32_t(Analytics::EventType::TutorialTextBoxHide);
    }
    EXPECT_EQ(hidden, 1);
}

TEST_P(PlacedHints, RewardsExplainGemsAndTicketsAndAnnounceTheNextQuest) {
    TestGame game(Lacking({Flag::HasSeenRewardSoulGem, Flag::HasSeenRewardTicket, Flag::HasSeenQuest_CompleteKVLAct2},
                          [](TestGame& game) {
                              using namespace LocalServer;
                              using enum Currency;
                              // One quest is done and another already waits in its place, so there
                              // is a next one to announce after the rewards.
                              QuestRecord& quests = game.Backend.ChangeAccount(game.Ouid).quests;
                              quests.done["quest_of_the_tall_wax_past_the_lost_ruin"] = true;
                              quests.daily.push_back(MurmurHash3::Hash("summon_creatures"));
                              std::vector<RewardPart> bags;
                              // Gold stands between the two that have something to explain; its
                              // bags bring no hint and may not disturb the order of the others.
                              for (Currency currency : {gold, gems, gold, tickets})
                                  bags.push_back(PendingRewards::Money(currency, 40));
                              // Kept as rewards that are still to be opened, so the client goes to
                              // them when it starts.
                              PendingRewards::Add(game.Backend, game.Ouid, PendingRewards::Source::Game, bags);
                          }));
    game.Press("_buttonConfirm");
    ASSERT_TRUE(game.Reach("RewardsState"));
    game.Run(5);
    for (const auto& bag : SceneObject::FindAll<RewardContainer>())
        game.PressAt(bag);
    // Both bags are open by now, yet the hints come one after the other, gems before tickets.
    ASSERT_TRUE(Reads(game, "DoinkerMenuRewardSoulGem") && Reads(game, "DoinkerMenuRewardTicket"));
    // As after a start of the client.
    SettingsManager::Instance()->HasShownQuests = false;
    game.Run(1);
    game.Press("_clickAnywhereBtn");
    ASSERT_TRUE(Reads(game, "DoinkerFirstQuestShown"));
    // One quest after the other is hung up.
    game.Run(2);
    // Read a second time after the quests have moved, since a hint placed at the first moment
    // could end up over the words of one that came later.
    EXPECT_TRUE(Reads(game, "DoinkerFirstQuestShown"));
    EXPECT_TRUE(game.Find("QuestWin") && Has(Flag::HasSeenQuest_CompleteKVLAct2));
    game.PressAt(game.Find("QuestWin/_hint"));
    ASSERT_TRUE(game.Reach("MainMenu"));
    EXPECT_TRUE(game.See("QuestWin")) << "The menu greets with the quests all the same.";
}

TEST_P(PlacedHints, TheStoryPickerPointsAtTheUnfinishedStory) {
    TestGame game(Lacking({Flag::HasSeenStoryPickerWin}));
    PressAll(game, {"_soloBtn", "Story"});
    // The hint belongs to the button of the story that isn't finished, so it can't be read before
    // the picker is open.
    EXPECT_TRUE(Reads(game, "DoinkerMenuStoryPickerWinButton"));
}

TEST(Markers, FollowTheFirstQuestThatThePlayerHas) {
    // Asks for the visible part of the marker and not for BreadCrumb itself, whose presence alone
    // doesn't show that anything is marked.
    auto isMarked = [](const std::string& button) { return bool(TestGame::Find(button + "/BreadCrumb/_visuals")); };
    TestGame game;
    game.Look("Markers");
    EXPECT_TRUE(isMarked("_playBtn"));
    EXPECT_FALSE(isMarked("_collectionBtn"));
    game.Press("_soloBtn");
    ASSERT_TRUE(game.See("SoloArena"));
    game.Look("MarkersSolo");
    EXPECT_TRUE(isMarked("Story"));
    // Only the way to the quest is marked. A marker at the arena as well would leave the player
    // with a choice instead of a direction.
    EXPECT_FALSE(isMarked("SoloArena"));
}

TEST(Markers, AskForThePlayersGroupOnce) {
    auto isMarked = [](const std::string& button) { return bool(TestGame::Find(button + "/BreadCrumb/_visuals")); };
    TestGame game;
    ASSERT_TRUE(game.Until([&] { return isMarked("_playBtn") && isMarked("_questsBtn"); }));
    // The group changes after the markers of the first page and the bar were made. Those made from
    // here on ask anew and find that they shouldn't show.
    JoinGroup("ShowOnboardingBreadcrumbs", "No");
    game.Press("_soloBtn");
    ASSERT_TRUE(game.See("SoloArena"));
    EXPECT_FALSE(isMarked("Story"));
    Escape(game);
    ASSERT_TRUE(IsHome(game));
    // The first page is made anew at each visit; the bar above it stays.
    EXPECT_FALSE(isMarked("_playBtn"));
    // The news makes the markers look at the quests again. The one on the bar is still the same
    // object, so it keeps the answer about the group that it got at first.
    PubSub::CreatePushNotification("quests_refreshed");
    game.Run(1);
    EXPECT_TRUE(isMarked("_questsBtn"));
}

TEST(Markers, ThatOfTheQuestsStaysWhileTheFirstIsUnfinished) {
    TestGame game;
    auto isMarked = [] { return bool(TestGame::Find("_questsBtn/BreadCrumb/_visuals")); };
    ASSERT_TRUE(game.Until(isMarked));
    game.Press("_questsBtn");
    // Looking at the quests doesn't take their marker away; it stands for the quest and not for
    // something unread.
    game.Run(2);
    EXPECT_TRUE(isMarked());
}

TEST(Markers, AFingerThatHoldsOneReadsWhichQuestItStandsFor) {
    TestGame game({.IsPhone = true});
    for (const char* button : {"_playBtn", "_questsBtn"}) {
        ASSERT_TRUE(game.See(std::string(button) + "/BreadCrumb/_visuals"));
        // Beside the small picture, as fingers press.
        const Rectangle& marker = Rectangle::Of(game.Find(std::string(button) + "/BreadCrumb")->Transform());
        const Rect picture = ScreenRects::Of(marker);
        // The centre less 0.8 of the width lies 0.3 of it beyond the left edge: for a marker 100
        // wide that is 30 outside. A finger there still has to count as holding the marker.
        const Vector2 place = picture.Centre() - Vector2(picture.width * 0.8f, 0);
        game.Touch(place, TouchPhase::Began);
        auto tells = [&] {
            return game.Find("UITooltip") && game.TextOf("UITooltip") == Localized("quest.newcomer_gate.title");
        };
        EXPECT_TRUE(game.Until(tells, 2)) << button;
        // Cancelled and not ended, so that lifting the finger doesn't press the button that
        // carries the marker.
        game.Touch(place, TouchPhase::Cancelled);
        game.Run(0.5);

        // The other direction has a limit: 0.9 of the height from the centre is 0.4 beyond the
        // edge, or 20 for a marker 50 high. A press there belongs to what is seen at that place
        // and may not go to the button.
        const Pointer::Hit above = Pointer::HitAt(picture.Centre() + Vector2(0, picture.height * 0.9f));
        EXPECT_NE(Pointer::TakerOf(above), game.Find(button)) << "what is seen above the marker";
    }
}
