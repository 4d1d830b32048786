/*
 * Plays through the quest windows in a running game against a local backend: an offer is chosen,
 * new, changed or completed quests are shown page by page, and the menu's list lets one be
 * swapped. A test seeds the account's record, often in the Prepare hook, waits for the window,
 * presses, and compares the screen with what the backend holds. The client works on fetched
 * descriptions, so a test that alters the record later has to refresh before it opens the window.
 * GoOn leads from page to page, and IsFree proves at the end that the menu can be used again.
 */
#include <gtest/gtest.h>

#include "base/MurmurHash3.h"
#include "cards/ScreenRects.h"
#include "config/GameManager.h"
#include "engine/Answer.h"
#include "engine/content/AssetCache.h"
#include "engine/content/ObjectTemplate.h"
#include "engine/draw/Screen.h"
#include "engine/sound/SoundGroup.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Image.h"
#include "engine/ui/Label.h"
#include "engine/ui/Selection.h"
#include "localserver/Today.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/collection/Possessions.h"
#include "localserver/progress/QuestLog.h"
#include "match/session/GameNetworkManager.h"
#include "services/features/progress/Profile.h"
#include "social/quests/QuestChooseWin.h"
#include "social/quests/QuestEntry.h"
#include "social/quests/QuestList.h"
#include "social/quests/QuestWin.h"
#include "tests/support/app/TestTable.h"
#include "tests/support/ui/TestGamepad.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/WinManager.h"

namespace {

// Hands out a reference into the backend's account, so the tests write through it as well as read.
// They ask for it again at each use instead of keeping it across steps of the game.
LocalServer::QuestRecord& QuestsOf(TestGame& game) {
    return game.Backend.ChangeAccount(game.Ouid).quests;
}

// Sets seen equal to achieved, so the quest counts as known and unchanged. Progress added
// afterwards through QuestLog is what makes it differ from what the player last saw. A second call
// for the same quest would list it twice in daily but overwrite its single progress entry.
void Give(TestGame& game, const char* quest, int achieved) {
    const int32_t id = MurmurHash3::Hash(quest);
    QuestsOf(game).daily.push_back(id);
    QuestsOf(game).progress[id] = {.achieved = achieved, .seen = achieved};
}

void GiveThreeKnown(TestGame& game) {
    Give(game, "win_with_intelligence", 1);
    Give(game, "pilfer", 5);
    Give(game, "win_with_endurance", 1);
}

// While the player was away.
void CompleteHealing(TestGame& game) {
    // Twelve were seen and thirty more are added, which passes the goal. The window is still
    // expected to read "30 / 30", not "42 / 30".
    Give(game, "heal", 12);
    LocalServer::QuestLog::Add(game.Backend, game.Ouid, MurmurHash3::Hash("heal"), 30);
}

int64_t GoldOf(TestGame& game) {
    return LocalServer::Possessions(game.Backend, game.Ouid).Amount(LocalServer::Currency::gold);
}

// Answers how many have been heard.
size_t ListenToNewQuests(std::set<double>& heard) {
    // The start time serves as the identity of a voice. One that plays through many polls is
    // counted once, and one that has ended stays counted because the caller keeps the set between
    // calls. Two that start at the same instant would count as one.
    for (const Ptr<SoundVoice>& voice : SoundGroup::PlayingVoices()) {
        if (voice->GroupName() == "ui-questtoast")
            heard.insert(voice->LastPlayed());
    }
    return heard.size();
}

void GoOn(TestGame& game) {
    constexpr Vector2 BesideAllNotes(30, 300);
    // A press that comes too soon after a window opens is ignored, as
    // APressForWhatLayThereBeforeDoesNotCloseThem expects, so time has to pass before the press
    // can lead on.
    game.Run(1.2);
    game.PressAt(BesideAllNotes);
}

// The steps depend on their order: the window must be gone before the menu is reached, and the
// menu reached before its button is pressed. On success the quest list is left open, which callers
// use to go on working in it.
bool IsFree(TestGame& game) {
    return game.Until([&] { return !game.Find("QuestWin"); }) && game.Reach("MainMenu") && game.Press("_questsBtn") &&
           game.See("_questList/QuestEntry");
}

}  // namespace

TEST(QuestWindows, TheModeDecidesWhatIsListed) {
    using Mode = QuestWin::QuestDisplayMode;
    using enum Mode;
    // Minus one is kept apart from zero, which means seen without progress. From -1 to 0 is no
    // change, so "new" is listed among all quests alone, while from -1 to 1 is one.
    constexpr int32_t Unseen = -1, Required = 5;
    const struct {
        const char* Case;
        int32_t Seen, Achieved;
        std::set<Mode> ListedIn;
        const char* Type = "Daily";
    } rows[] = {{"new", Unseen, 0, {AllQuests}},
                {"new and begun", Unseen, 1, {AllQuests, OnlyQuestsThatHaveChanged}},
                {"further", 2, 3, {AllQuests, OnlyQuestsThatHaveChanged}},
                {"as it was", 3, 3, {AllQuests}},
                {"completed", 4, Required, {OnlyQuestsThatHaveChanged, OnlyQuestsThatHaveCompleted}},
                {"completed for a title", 4, Required, {}, "Title"}};
    for (const auto& row : rows) {
        QuestDescription quest;
        quest.questType = row.Type;
        quest.numRequired = Required;
        quest.numAchievedSeen = row.Seen;
        quest.numAchieved = row.Achieved;
        // Runs through the modes a row does not name as well, so a quest that is listed too often
        // fails like one that is missing. The completed title has an empty set and must stay out
        // of all three, although the same numbers list a daily quest in two.
        for (Mode mode : {AllQuests, OnlyQuestsThatHaveChanged, OnlyQuestsThatHaveCompleted})
            EXPECT_EQ(QuestList::IsListed(quest, mode), row.ListedIn.contains(mode))
                << row.Case << " in " << ToString(mode);
    }
}

TEST(QuestWindows, OneIsChosenAndJoinsTheOthers) {
    TestGame game({.HasQuests = true});
    ASSERT_TRUE(game.See("QuestChooseWin/Second"));
    // Has to be looked at before the game runs on, because the divider becomes visible within the
    // next second.
    EXPECT_EQ(game.Find("_orDivider")->GetComponent<CanvasGroup>()->Alpha(), 0) << "it fades in between the two";
    game.Run(1);
    game.Look("QuestChoice");
    // Noted before the press, since the choice window and its entries give way to the quest
    // window.
    const int32_t chosen = game.Find("Second")->GetComponent<QuestEntry>()->TypeNameHash();
    game.Press("Second");
    ASSERT_TRUE(game.See("QuestWin/QuestEntryExpanded"));
    game.Run(2.5);
    game.Look("NewQuests");
    // The chosen quest is stored behind the daily one that was there already, hence index 1.
    EXPECT_EQ(QuestsOf(game).daily.at(1), chosen);
    // A daily one, the chosen one, the first lesson, and only the first of those that follow each other.
    EXPECT_EQ(game.FindAll("QuestWin/QuestEntryExpanded").size(), 4u);
    GoOn(game);
    ASSERT_TRUE(IsFree(game));
    game.Look("QuestList");
}

TEST(QuestWindows, OneGrowsWhenItIsLookedAtUntilTheArrowReplacesIt) {
    TestGame game({.HasQuests = true});
    ASSERT_TRUE(game.Press("QuestChooseWin/Second") && game.See("QuestWin/QuestEntryExpanded"));
    game.Run(3);
    GoOn(game);
    ASSERT_TRUE(IsFree(game));
    game.Run(0.7);
    const Ref<SceneObject> arrow = game.Find("QuestEntry/_removeButton");
    // The game is created without fixing the platform, so the test covers whichever it runs as:
    // resting the mouse makes an entry grow, and on a phone a press does.
    if (!game.IsPhone()) {
        game.MoveMouse(game.Find("QuestEntry"));
        // Stops short of the time the mouse must rest before the entry grows. The refill that
        // follows must not start that wait again: the entry is still small after 0.6 seconds but
        // has to be large within the next 0.3.
        game.Run(0.6);
        // The list may be fetched meanwhile.
        SceneObject::FindAll<QuestList>().at(0)->UpdateUi(game.Services().Quests->QuestDescriptions(),
                                                          QuestWin::QuestDisplayMode::AllQuests);
        EXPECT_FALSE(game.Find("QuestEntryExpanded"));
    } else {
        game.Press("QuestEntry");
    }
    ASSERT_TRUE(game.See("QuestEntryExpanded", 0.3));
    game.Look("QuestGrown");
    // On a phone the large one stays until the next press, so it has to be put back before the
    // arrow can be used.
    if (game.IsPhone())
        game.PressAt(game.Find("QuestEntry"));

    // Kept for comparison, because the swap puts the new quest into the same position of daily.
    const int32_t first = QuestsOf(game).daily.at(0);
    game.MoveMouse(arrow);
    game.Run(1);
    game.Press("QuestEntry/_removeButton");
    game.Press("_buttonConfirm");
    // The arrow's disappearance marks the end of the swap. Only then are the stored quest and the
    // one on screen compared, first with the old one and then with each other.
    EXPECT_TRUE(game.Until([&] { return !game.Find("_removeButton"); }));
    EXPECT_NE(QuestsOf(game).daily.at(0), first);
    EXPECT_EQ(game.Find("QuestEntry")->GetComponent<QuestEntry>()->TypeNameHash(), QuestsOf(game).daily.at(0));
}

TEST(QuestWindows, APressForWhatLayThereBeforeDoesNotCloseThem) {
    TestGame game;
    SettingsManager::Instance()->HasShownQuests = false;
    QuestWin::ShowQuestWin(false, {});
    ASSERT_TRUE(game.See("QuestWin"));
    // The window already covers the button, so this stands for a press that was meant for the menu
    // and came a moment late.
    game.PressAt(game.Find("_optionsBtn"));
    game.Run(1);
    EXPECT_TRUE(game.Find("QuestWin"));
    GoOn(game);
    EXPECT_TRUE(game.Until([&] { return !game.Find("QuestWin"); }));
}

TEST(QuestWindows, WhoeverPressesOnAndOnGetsPastThem) {
    // Within 1.5 seconds a rhythm of 0.2 makes eight presses and one of 0.5 makes three. Ignoring
    // early presses must therefore not start afresh with each press, or a quick player would be
    // held up for as long as he goes on.
    for (double rhythm : {0.2, 0.3, 0.42, 0.5}) {
        TestGame game;
        SettingsManager::Instance()->HasShownQuests = false;
        // Taken before the window opens, so that the presses go to a fixed spot and not to an
        // object that has to be found again.
        const TestClient::Place place = game.Find("_optionsBtn");
        QuestWin::ShowQuestWin(false, {});
        ASSERT_TRUE(game.See("QuestWin"));
        for (double seconds = 0; seconds < 1.5; seconds += rhythm) {
            game.PressAt(place);
            game.Run(rhythm);
        }
        EXPECT_FALSE(game.Find("QuestWin")) << rhythm;
    }
}

TEST(QuestWindows, APressBesideTheOnlyOneOnOfferTakesIt) {
    const int32_t heal = MurmurHash3::Hash("heal");
    TestGame game({.HasQuests = true, .Prepare = [&](TestGame& early) {
                       // Replaces the whole record, which leaves daily empty and a single quest on
                       // offer. Whatever turns up in daily afterwards can only have come from
                       // taking it.
                       QuestsOf(early) = {.choice = {heal}, .day = LocalServer::Today()};
                   }});
    ASSERT_TRUE(game.See("QuestChooseWin/First"));
    EXPECT_FALSE(game.Find("QuestChooseWin/Second"));
    GoOn(game);
    EXPECT_TRUE(game.Until([&] { return QuestsOf(game).daily.at(0) == heal; }));
}

TEST(QuestWindows, AGamepadsCancelTakesTheOnlyOneOnOfferAlsoWhenTheBackgroundIsSelected) {
    const int32_t heal = MurmurHash3::Hash("heal");
    TestGame game({.HasQuests = true, .Prepare = [&](TestGame& early) {
                       QuestsOf(early) = {.choice = {heal}, .day = LocalServer::Today()};
                   }});
    ASSERT_TRUE(game.See("QuestChooseWin/First"));
    TestGamepad gamepad(game);
    gamepad.Wake();
    // With the selection on the background, the cancel does not arrive at the quest itself and
    // must still take it.
    Selection::Set(game.Find("QuestChooseWin/_bkdButton"));
    gamepad.Press(SDL_CONTROLLER_BUTTON_B);
    // Comparing the whole list works while it is still empty and also demands that nothing else
    // was added.
    EXPECT_TRUE(game.Until([&] { return QuestsOf(game).daily == std::vector{heal}; }));
}

TEST(QuestWindows, AnOfferThatComesWhileOneIsTakenIsSeenWhole) {
    TestGame game({.HasQuests = true});
    ASSERT_TRUE(game.Press("QuestChooseWin/First"));
    // Delivers the offers while the press on the first is still being handled. The second may be
    // fading at that moment and must end fully opaque, not stuck in between.
    game.Find("QuestChooseWin")->GetComponent<QuestChooseWin>()->UpdateUi(TestGame::Services().Quests->QuestChoices());
    game.Run(1);
    EXPECT_EQ(game.Find("QuestChooseWin/Second")->GetComponent<CanvasGroup>()->Alpha(), 1);
}

TEST(QuestWindows, ACardBackThatOnePaysIsShown) {
    TestGame game({.HasQuests = true});
    ASSERT_TRUE(game.See("QuestChooseWin/First"));
    const Ref<SceneObject> entry = game.Find("QuestChooseWin/First");
    const Ref<Image> picture = entry->FindChild("Reward/_rewardCardBackImage")->GetComponent<Image>();
    // Starts empty, so the first round asks for some picture and the second for a different one.
    // Without it the picture left over from the first quest would pass for the second.
    Asset<Sprite> last;
    for (const char* quest : {"Orlam_3", "GrendakIntro_2"}) {
        entry->GetComponent<QuestEntry>()->SetDataForChoice({.questTypeHash = MurmurHash3::Hash(quest)});
        EXPECT_TRUE(picture->Object().IsActive());
        EXPECT_TRUE(game.Until([&] { return picture->Sprite() && picture->Sprite() != last; }));
        last = picture->Sprite();
    }
}

TEST(QuestWindows, OneShownLargeGrowsOnlyOnce) {
    TestGame game({.IsPhone = false, .HasQuests = true, .Prepare = GiveThreeKnown});
    ASSERT_TRUE(game.See("QuestWin/QuestEntry"));
    game.Run(3);
    game.MoveMouse(game.Find("QuestWin/QuestEntry"));
    game.Run(2);
    const Ref<SceneObject> large = game.FindAll("QuestWin/QuestEntryExpanded").back();
    ASSERT_EQ(large->Transform().LocalScale().x, 1);
    // A refresh replaces the description objects, so a different one at the same index shows that
    // the new data has arrived.
    const Ptr<QuestDescription> before = TestGame::Services().Quests->QuestDescriptions().at(0);
    TestGame::Services().Quests->Refresh();
    ASSERT_TRUE(game.Until([&] { return TestGame::Services().Quests->QuestDescriptions().at(0) != before; }));
    // Watches for half a second in which the scale must stay at 1. A single look could miss an
    // entry that shrinks and grows again.
    EXPECT_FALSE(game.Until([&] { return large->Transform().LocalScale().x != 1; }, 0.5));
}

TEST(QuestWindows, OneShownLargeExplainsItsKeyword) {
    for (bool isPhone : {false, true}) {
        TestGame game({.IsPhone = isPhone, .HasQuests = true, .Prepare = GiveThreeKnown});
        ASSERT_TRUE(game.See("QuestWin/QuestEntry"));
        game.Run(3);
        // Collected while the entries are small, so that the later comparison covers the numbers
        // in the list and not those of the enlarged copy.
        const auto progress = game.FindAll("QuestEntry/_progress");
        ASSERT_GE(progress.size(), 3u);
        // Index 1 is "pilfer", given second by GiveThreeKnown, and its keyword is the one looked
        // for in the tooltip.
        if (game.IsPhone())
            game.Press(game.FindAll("QuestEntry")[1]);
        else
            game.MoveMouse(game.FindAll("QuestEntry")[1]);
        ASSERT_TRUE(game.See("QuestEntryExpanded"));
        game.Run(0.5);
        game.Look("QuestKeyword");
        EXPECT_NE(game.TextOf("UITooltip").find(Localized("gameterm.Pilfer")), std::string::npos);
        const Ref<SceneObject> large = game.FindAll("QuestEntryExpanded").back();
        const Rect copy = ScreenRects::Of(Rectangle::Of(large->FindChild("Note")->Transform()));
        // A phone shows the large one in the middle of the screen, within two pixels, where it may
        // cover the numbers. Elsewhere its note must end to the left of each progress bar.
        if (game.IsPhone()) {
            const Rect whole = ScreenRects::Of(Rectangle::Of(large->Transform()));
            EXPECT_NEAR(whole.x + whole.width / 2, Screen::Width() / 2.0, 2);
            EXPECT_NEAR(whole.y + whole.height / 2, Screen::Height() / 2.0, 2);
            continue;
        }
        for (const Ref<SceneObject>& numbers : progress)
            EXPECT_LE(copy.x + copy.width, ScreenRects::Of(Rectangle::Of(numbers->FindChild("Bar")->Transform())).x);
    }
}

TEST(QuestWindows, TheHintIsAwayWhileAKeywordsExplanationReachesIt) {
    TestGame game({.IsPhone = true, .HasQuests = true, .Prepare = [](TestGame& early) {
                       for (const char* quest : {"win_with_intelligence", "use_prophecies", "win_with_endurance"})
                           Give(early, quest, 1);
                   }});
    ASSERT_TRUE(game.See("QuestWin/QuestEntry"));
    game.Run(3);
    // Finds the hint anew at each call, so it can be polled while the window changes.
    auto opacity = [&] { return game.Find("QuestWin/_hint")->GetComponent<CanvasGroup>()->Alpha(); };
    EXPECT_EQ(opacity(), 1);
    // The second entry is "use_prophecies", whose explanation is long enough to reach the hint.
    // The hint has to fade out completely and come back once the shade is pressed.
    game.Press(game.FindAll("QuestEntry")[1]);
    EXPECT_TRUE(game.Until([&] { return opacity() == 0; }, 3));
    game.Run(0.5);
    game.TakePicture("QuestLongKeyword");
    game.Press("QuestEntryExpanded/Shade");
    EXPECT_TRUE(game.Until([&] { return opacity() == 1; }, 3));
}

TEST(QuestWindows, ACompletedOneCountsUpToTheNewBalance) {
    TestGame game({.Prepare = CompleteHealing});
    // Read before the first page is left, when the reward is still unclaimed. The counter has to
    // start from this amount and end 50 higher, and the backend must agree.
    const int64_t gold = GoldOf(game);
    ASSERT_TRUE(game.See("QuestWin/QuestEntry"));
    EXPECT_TRUE(game.Until([&] { return game.TextOf("QuestEntry/_progress") == "30 / 30"; }, 1.1));
    EXPECT_EQ(game.TextOf("QuestEntry/_descriptionText"), Localized("quest.giver.Companions.completed"));
    GoOn(game);
    ASSERT_TRUE(game.See("TotalCountUiLbl"));
    EXPECT_EQ(game.TextOf("TotalCountUiLbl"), std::to_string(gold));
    game.Run(1);
    game.TakePicture("QuestCounting");
    ASSERT_TRUE(game.See("Seal", 1.1));
    game.Look("QuestDone");
    EXPECT_EQ(game.TextOf("TotalCountUiLbl"), std::to_string(gold + 50));
    EXPECT_EQ(GoldOf(game), gold + 50);

    game.Press("QuestWin/QuestEntryExpanded");
    game.Run(1);
    EXPECT_FALSE(game.Find("_headerContainer")) << "only a press beside the quest leads on";
    GoOn(game);
    ASSERT_TRUE(game.See("_headerContainer") && game.See("QuestWin/QuestEntryExpanded") && game.Reach("MainMenu"));
    // The completed quest has left the record by the time the next page is shown.
    EXPECT_EQ(QuestsOf(game).daily.size(), 0u);
    GoOn(game);
    EXPECT_TRUE(IsFree(game));
}

TEST(QuestWindows, EscapeDoesNotLeaveThemWhileTheyTurnAPage) {
    TestGame game;
    CompleteHealing(game);
    // The quest was completed after the game had started, so the client has to fetch it before the
    // window is opened by hand. Waiting for the answer keeps the window from opening on the old
    // state.
    Answer<> fetched;
    TestGame::Services().Quests->Refresh(fetched);
    ASSERT_TRUE(game.Until([&] { return fetched.IsGiven(); }));
    QuestWin::ShowQuestWin(false, {});
    ASSERT_TRUE(game.See("QuestWin/QuestEntry"));
    GoOn(game);
    // Comes right after the press that turns the page and must be without effect: the seal still
    // appears. The second Escape, on the finished page, closes the window.
    game.PressKey(Key::Escape);
    ASSERT_TRUE(game.See("Seal"));
    game.PressKey(Key::Escape);
    EXPECT_TRUE(game.Until([&] { return !game.Find("QuestWin"); }));
}

TEST(QuestWindows, AGamepadsCancelLeadsOnAlsoWhenNoQuestIsListed) {
    TestGame game;
    // The only one is complete.
    game.Http.Answer("GET", "/Quests/fetch", {.Body = R"({"quests": [{"questType": "Daily"}]})"});
    Answer<> fetched;
    TestGame::Services().Quests->Refresh(fetched);
    ASSERT_TRUE(game.Until([&] { return fetched.IsGiven(); }));
    TestGamepad gamepad(game);
    gamepad.Wake();
    SettingsManager::Instance()->HasShownQuests = false;
    bool isOver = false;
    QuestWin::ShowQuestWin(false, [&] { isOver = true; });
    ASSERT_TRUE(game.See("QuestWin"));
    // The same wait as in GoOn, but the page is then left with the gamepad's button instead of a
    // press beside the notes.
    game.Run(1.2);
    gamepad.Press(SDL_CONTROLLER_BUTTON_B);
    EXPECT_TRUE(game.Until([&] { return isOver; }));
}

TEST(QuestWindows, TheNarrowestNoteHoldsEachGoalInEveryLanguage) {
    TestGame game;
    // One entry serves for all quests and languages, since filling it again replaces its texts.
    const Ref<SceneObject> entry = SceneObject::Copy(AssetCache::Load<ObjectTemplate>("NarrowQuestEntry"),
                                                     WinManager::Instance()->GetCanvasTransform().Get());
    for (const LanguageRow& row : LanguageRows) {
        LocalizationManager::SetLanguage(row.Language);
        // The texts of a language are loaded in the background, and filling the entry earlier
        // would measure the wrong ones.
        ASSERT_TRUE(game.Until([] { return !LocalizationManager::IsLoading(); }));
        for (const Ptr<Quest>& quest : GameManager::Instance().Config->Quests) {
            entry->GetComponent<QuestEntry>()->UpdateUiExpanded(quest->ResourceId.Id, {});
            // Gives the layout a frame to break the new text into lines before they are counted.
            game.Step();
            Label& goal = *entry->FindChild("Note/Words/_gameText")->GetComponent<Label>();
            EXPECT_LE(goal.LineCount(), 2) << ToString(row.Language) << ": " << goal.Text();
        }
    }
}

TEST(QuestWindows, AMatchWithANewDeckCountsAndTheNextQuestFollows) {
    const char* buildDeck = "quest_of_the_dusty_harbour_between_the_high_bell";
    const char* playWithNewDeck = "quest_past_the_hidden_sand_under_the_eldest_mine";
    // Marking the first quest as done lets the one that follows it be under way when the match
    // begins.
    TestGame game({.IsTester = true, .Prepare = [=](TestGame& game) { QuestsOf(game).done[buildDeck] = true; }});
    // The deck must have been changed since the quest began.
    game.SetClocksForward(2);
    LocalServer::PlayerDecks decks(game.Backend, game.Ouid);
    // The deck is saved just as it was described. The saving itself is what has to count as a
    // change.
    ASSERT_TRUE(decks.Save(decks.Describe()[0]));
    ASSERT_TRUE(game.StartMatch() && game.See("_endTurn"));
    CcgCheat::CheatRequest cheat;
    cheat.set_type(CcgCheat::FORCE_WIN);
    cheat.set_player_unique_id(GameNetworkManager::Instance()->GetLocalPlayerNetId().Id);
    GameNetworkManager::Instance()->SendCheat(cheat);
    ASSERT_TRUE(game.Reach("EndGameState", 60) && game.See("_clickAnywhereLbl"));
    game.Press("_clickAnywhereBtn");

    ASSERT_TRUE(game.See("QuestWin/QuestEntry"));
    // Read before the page is left, while the entry still shows the quest that the match advanced.
    EXPECT_EQ(game.Find("QuestEntry")->GetComponent<QuestEntry>()->TypeNameHash(), MurmurHash3::Hash(playWithNewDeck));
    game.Run(1.5);
    game.Look("QuestProgress");
    GoOn(game);
    ASSERT_TRUE(game.See("Seal"));
    GoOn(game);
    ASSERT_TRUE(game.See("QuestWin/_rewardCardBackImage") && game.Reach("EndGameState"));
    GoOn(game);
    EXPECT_TRUE(game.Reach("MainMenu"));
}

TEST(QuestWindows, WhateverFailsTheMenuIsReached) {
    // The two rows fail at different stages. Without a claim the gold stays as it was and one
    // reward is left waiting; when the later fetch fails, the 50 gold are already paid and no
    // reward remains.
    const struct {
        const char* Path;
        // It fails only after the reward was claimed.
        bool IsPaid;
    } failures[] = {{"/Rewards/acceptReward", false}, {"/Quests/fetch", true}};
    for (const auto& failure : failures) {
        SCOPED_TRACE(failure.Path);
        TestGame game({.Prepare = CompleteHealing});
        const int64_t gold = GoldOf(game);
        ASSERT_TRUE(game.See("QuestWin/QuestEntry"));
        // Leads on to the seal, by which time the reward has been claimed, so that the failure set
        // up below hits the fetch that follows.
        if (failure.IsPaid) {
            GoOn(game);
            ASSERT_TRUE(game.See("Seal"));
        }
        // A copy of the working handlers. They are put back once the message is up, so that the
        // way to the menu is not blocked by the same failure.
        const HttpHandlers usual = game.Http.Handlers;
        for (const char* method : {"GET", "POST"})
            game.Http.Answer(method, failure.Path, {.Status = 500});
        GoOn(game);
        ASSERT_TRUE(game.See("_buttonConfirm"));
        // The message must not be left under a loading screen that still waits for the failed
        // request.
        EXPECT_TRUE(LoadingScreenManager::Instance()->Requesters().empty());
        game.Http.Handlers = usual;
        EXPECT_EQ(game.Find("TotalCountUi") != nullptr, failure.IsPaid);
        // One failure may bring a second message. The loop confirms up to two and ends early if no
        // other appears within a second.
        for (int i = 0; i < 2 && game.See("_buttonConfirm", 1); i++) {
            game.Press("_buttonConfirm");
            game.Run(0.5);
        }
        EXPECT_TRUE(IsFree(game));
        game.TakeErrors();
        EXPECT_EQ(GoldOf(game), gold + (failure.IsPaid ? 50 : 0));
        EXPECT_EQ(game.Backend.AccountOf(game.Ouid).rewards.size(), failure.IsPaid ? 0u : 1u);
    }
}

TEST(QuestWindows, AChoiceThatIsOnItsWayIsNotOfferedAgain) {
    TestGame game({.HasQuests = true});
    ASSERT_TRUE(game.See("QuestChooseWin/Second"));
    // Has to be copied before the delays are added: they pass requests on to this copy, and would
    // otherwise end up calling themselves.
    const HttpHandlers usual = game.Http.Handlers;
    auto delay = [&](const char* method, const char* path, double seconds) {
        game.Http.Handlers.Add(method, path, [=](const ServerRequest& request) {
            ServerReply reply = usual.Answer(request);
            reply.Delay = seconds;
            return reply;
        });
    };
    delay("GET", "/Quests/fetch", 4);
    delay("POST", "/Quests/select", 6);
    // Asked for before the choice is made, so its reply still contains the offer. It arrives after
    // 4 seconds, while the choice is confirmed after 6, and in between the old offer must not open
    // the window again.
    game.Services().Quests->Refresh();
    game.Press("QuestChooseWin/First");
    ASSERT_TRUE(game.Until([&] { return !game.Find("QuestChooseWin"); }));
    // Twelve seconds outlast both delayed replies, so the window is also watched after the choice
    // has been confirmed.
    EXPECT_FALSE(game.See("QuestChooseWin", 12));
    EXPECT_TRUE(game.See("QuestWin/QuestEntryExpanded"));
}

TEST(QuestWindows, EachNewOneIsHeardToDropIn) {
    TestGame game({.HasQuests = true});
    ASSERT_TRUE(game.Press("QuestChooseWin/Second"));
    std::set<double> heard;
    // Polls while the game runs, because a short voice may be over before the last note drops. The
    // four heard have to match the four notes counted below.
    EXPECT_TRUE(game.Until([&] { return ListenToNewQuests(heard) == 4; }));
    EXPECT_EQ(game.FindAll("QuestWin/QuestEntryExpanded").size(), 4u);
}

TEST(QuestWindows, TwoThatAreCompleteAreNoLouderThanOne) {
    TestGame game({.Prepare = [](TestGame& game) {
        CompleteHealing(game);
        Give(game, "pilfer", 7);
        LocalServer::QuestLog::Add(game.Backend, game.Ouid, MurmurHash3::Hash("pilfer"), 1);
    }});
    ASSERT_TRUE(game.See("QuestWin/QuestEntry"));
    GoOn(game);
    auto countVoices = [] {
        return std::ranges::count(SoundGroup::PlayingVoices(), std::string("ui_questreward_gem"),
                                  &SoundVoice::GroupName);
    };
    ASSERT_TRUE(game.Until([&] { return countVoices() > 0; }));
    // Both completed notes are on the page, so a voice for each would make this two.
    EXPECT_EQ(countVoices(), 1);
    EXPECT_EQ(game.FindAll("QuestWin/QuestEntryExpanded").size(), 2u);
}

TEST(QuestWindows, ARefusedChoiceLiftsTheLoadingScreen) {
    TestGame game({.HasQuests = true});
    // Holds for a single request, which is why the second round below has to set it up again.
    game.AnswerOnce("/Quests/select", {.Status = 500});
    game.Press("QuestChooseWin/First");
    game.Press("_buttonConfirm");
    EXPECT_TRUE(game.Until([&] { return !game.Find("QuestWin"); }) && game.Reach("MainMenu"));

    // The same from the menu's list.
    game.AnswerOnce("/Quests/select", {.Status = 500});
    game.Press("_questsBtn");
    game.Press("QuestChooseWin/First");
    game.Press("_buttonConfirm");
    // Opening the profile proves more than reaching the menu: a loading screen left behind would
    // catch the press.
    EXPECT_TRUE(game.Reach("MainMenu") && game.Press("_profileBtn"));
    game.TakeErrors();
}

TEST(QuestWindows, AClickedOneStaysLargeUntilTheNextPressWhichDoesNothingElse) {
    TestGame game({.Prepare = [](TestGame& game) {
        Give(game, "heal", 1);
        LocalServer::QuestLog::Add(game.Backend, game.Ouid, MurmurHash3::Hash("heal"), 1);
    }});
    ASSERT_TRUE(game.See("QuestWin/QuestEntry"));
    game.Run(1);
    game.Click(game.Find("QuestEntry"));
    // A click works at once. Resting the mouse would need more than the 0.6 seconds seen in the
    // test with the arrow.
    ASSERT_TRUE(game.See("QuestEntryExpanded", 0.3));
    const Ref<SceneObject> hint = game.Find("QuestWin/_hint");
    game.MoveMouse(hint);
    game.Run(2);
    EXPECT_TRUE(game.Find("QuestEntryExpanded"));
    // Press and release are sent apart so that the list can be refilled in between. The release
    // then meets new entries, and must still belong to the press that puts the large one back, not
    // close the window as well.
    game.PressMouse(hint);
    game.Run(0.1);
    game.Find("QuestWin")
        ->GetComponentInChildren<QuestList>()
        ->UpdateUi(game.Services().Quests->QuestDescriptions(), QuestWin::QuestDisplayMode::OnlyQuestsThatHaveChanged);
    game.ReleaseMouse(hint);
    game.Run(2);
    EXPECT_FALSE(game.Find("QuestEntryExpanded"));
    ASSERT_TRUE(game.Find("QuestWin")) << "Also when the list is filled anew meanwhile.";
    game.Click(hint);
    EXPECT_TRUE(game.Until([&] { return !game.Find("QuestWin"); }, 2));
}

TEST(QuestWindows, OnAPhoneTheTapThatPutsALargeOneBackReachesNothingBehindIt) {
    TestGame game({.IsPhone = true, .Prepare = [](TestGame& game) {
                       Give(game, "heal", 1);
                       Give(game, "pilfer", 1);
                   }});
    game.Press("_questsBtn");
    // Both lie behind the large one. A tap that came through to the arrow would bring up a
    // question, so no popup may be open afterwards, and the list itself must remain.
    for (const char* hidden : {"_questList/QuestEntry/_removeButton", "_questList/Title"}) {
        SCOPED_TRACE(hidden);
        game.Press("_questList/QuestEntry");
        ASSERT_TRUE(game.See("QuestEntryExpanded"));
        game.Run(1);
        game.PressAt(game.Find(hidden));
        game.Run(1);
        EXPECT_FALSE(game.Find("QuestEntryExpanded"));
        EXPECT_EQ(WinManager::Instance()->PopupCount(), 0);
        ASSERT_TRUE(game.Find("_questList/QuestEntry"));
    }
}

TEST(QuestWindows, AFingerThatComesDownEarlyAlsoPutsALargeOneBack) {
    TestGame game({.IsPhone = true, .Prepare = [](TestGame& game) { Give(game, "heal", 1); }});
    game.Press("_questsBtn");
    game.Press("_questList/QuestEntry");
    // Short enough that the entry may still be growing when the finger comes down.
    game.Run(0.1);
    const Ref<SceneObject> title = game.Find("_questList/Title");
    // The finger stays down for the whole second, so the large one has to go back on the touch
    // itself and not on its release.
    game.Touch(title, TouchPhase::Began);
    game.Run(1);
    EXPECT_FALSE(game.Find("QuestEntryExpanded"));
    game.Touch(title, TouchPhase::Ended);
}
