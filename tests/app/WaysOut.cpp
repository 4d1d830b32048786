/*
 * Plays the game through its widgets by name and checks that players find a way out of windows,
 * refusals, broken accounts and endless waits. A test walks to a place, makes something go wrong
 * through the server's account or the answers of the network, and then looks at what is left on
 * the screen and whether the menu can be used. Rows of a table get a game of their own, except in
 * the first test, where one game serves them all and has to return to the menu in between. What
 * breaks must be set up at the right moment, often only after the start has gone well.
 */
#include "engine/draw/Screen.h"
#include "engine/ui/Dropdown.h"
#include "localserver/matches/ArenaRuns.h"
#include "localserver/matches/RankStandings.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "modes/play/PlayRoutes.h"
#include "services/core/OnboardingProgress.h"
#include "services/core/ServerMessages.h"
#include "store/shop/PurchaseController.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/Town.h"
#include "tests/support/localserver/Outcome.h"

using namespace Journey;

// One Escape may close only the topmost thing: the drop list of the first row has to go, while the
// state stays DeckEditorState.
TEST(Escape, GoesToWhatLiesOnTopAndNothingBehindItMoves) {
    struct Case {
        std::vector<std::string_view> Way;
        // On top, and what it covers.
        std::string_view Top;
        std::string_view State;
    };
    const Case cases[] = {
        {{"_collectionBtn", "RarityFilter/_visibilityButton"}, "RarityFilter/_dropList", "DeckEditorState"},
        {{"_collectionBtn", "CardSetFilter/_visibilityButton"}, "CardSetFilter/_dropList", "DeckEditorState"},
        {{"_eventsBtn", "_friendsBtn"}, "_friendsPanel", "EventsState"},
        {{"_eventsBtn", "_optionsBtn", "Glossary"}, "GlossaryWin", "EventsState"},
        {{"_eventsBtn", "_optionsBtn", "Exit"}, "_buttonClose", "EventsState"},
    };
    Town game;
    game.AddFriend("Ada");
    for (const Case& each : cases) {
        // Phones are left by their own button.
        if (game.IsPhone() && each.Way.back() == "Exit")
            continue;
        SCOPED_TRACE(each.Top);
        // The ways begin at the menu, so a row that did not find its way back stops the test here
        // and not at some later press.
        ASSERT_TRUE(IsHome(game));
        for (std::string_view step : each.Way)
            ASSERT_TRUE(game.Press(step));
        ASSERT_TRUE(game.See(each.Top));
        Escape(game);
        EXPECT_TRUE(IsGone(game, each.Top));
        EXPECT_EQ(game.CurrentState(), each.State);
        // Looks for the menu before each press, so no Escape is sent once it is there. Three are
        // the limit, and a longer way back fails at the start of the next row.
        for (int step = 0; step < 3 && !game.Reach("MainMenu", 2); step++)
            Escape(game);
    }
}

TEST(DeadEnds, WhoeverIsRefusedForTheEndOfASeasonIsLedToIt) {
    // Without a match in the old season, there is no rank to show.
    for (const char* ladder : {"versusArenaV2", ""}) {
        SCOPED_TRACE(ladder);
        TestGame game;
        if (*ladder)
            LocalServer::RankStandings(game.Backend, game.Ouid).AddMatch(ladder, LocalServer::Outcome::Won);
        // Changed only after the game has started, so that the season ends while the player is in
        // it.
        game.Backend.ChangeAccount(game.Ouid).season = "2001-01";
        PressAll(game, {"_controls/_playBtn", "_quickplayItem", "PlayWins/_playBtn"});
        if (*ladder) {
            ASSERT_TRUE(game.See("TitleWin"));
            game.PressAt(game.Find("ClickAnywhereWin"));
        }
        // With or without a rank, both rows come to the rewards and must then get back to a play
        // button that can be pressed.
        TakeRewards(game);
        EXPECT_TRUE(PressOnUntil(game, "PlayWins/_playBtn"));
    }
}

// What a break in the wrong second, or another release, has left in an account.
TEST(DeadEnds, AnAccountWithABrokenStatePlaysEverything) {
    using LocalServer::Account;
    using Flag = OnboardingProgressType;
    // The functions are plain pointers, so a new case can't capture anything and has to do its
    // damage through the account alone.
    const std::pair<const char*, void (*)(Account&)> cases[] = {
        {"the arena was earned, not opened",
         [](Account& account) { account.onboardingProgressFlags &= ~BitOf(Flag::HasUnlockedSoloArena); }},
        {"a run that was none", [](Account& account) { account.arenas["solo"] = account.arenas["versus"] = {}; }},
        {"a class and cards that are gone",
         [](Account& account) {
             // One unknown hash goes into the chosen class, the fourth card and the first of the
             // selection, so all three lookups meet something that is gone.
             for (auto& [type, run] : account.arenas)
                 run.selectedClassTypeHash = run.cardTypeHashes[3] = run.cardSelectionTypeHashes[0] = 1;
         }},
        {"classes that are gone",
         [](Account& account) {
             // Builds the run anew with three unknown classes, and all but the matches falls back
             // to its default. The right side is complete before it is assigned, so the old
             // matches are still there to be copied.
             for (auto& [type, run] : account.arenas)
                 run = {.potentialClassTypeHashes = {1, 2, 3}, .matches = run.matches};
         }},
        {"quests that are gone", [](Account& account) { account.quests.daily = {1, 2, 3}; }},
    };
    for (const auto& [name, breakIt] : cases) {
        SCOPED_TRACE(name);
        // Drafts first, since three of the five breaks change or replace runs. The lambda uses the
        // game it is given, because the variable outside is still being constructed.
        TestGame game({.HasQuests = true, .Prepare = [&](TestGame& early) {
                           for (const char* type : {"solo", "versus"})
                               Draft(early, early.Ouid, type, 5);
                           breakIt(early.Backend.ChangeAccount(early.Ouid));
                       }});
        ASSERT_TRUE(game.Press("QuestChooseWin/First") && PressOnUntil(game, "_controls/_playBtn"));
        // Calls the routes directly, so it doesn't matter here which buttons the menu offers to
        // such an account.
        for (const auto& [enter, arena] :
             {std::pair(&PlayRoutes::HandleOnSoloArena, "SoloArena"), {&PlayRoutes::HandleOnVsArena, "VersusArena"}}) {
            enter();
            ASSERT_TRUE(game.Reach(arena));
            // Which page comes depends on the damage: the fee, the choice of a class or the choice
            // of a card. A player can go on from each of them.
            EXPECT_TRUE(game.Until([&] {
                return CanPress("_goldFeeButton") || CanPress("_arenaClassSelectWin/Left") ||
                       game.Find("_cardChoiceContainer/Face");
            })) << arena;
        }
        // Entering is not enough. A draft that ends with 30 cards shows that nothing of the broken
        // run stands in the way of a new deck.
        for (const char* type : {"solo", "versus"}) {
            Draft(game, game.Ouid, type);
            const auto deck = LocalServer::ArenaRuns::FindDeck(game.Backend, game.Ouid, type);
            EXPECT_TRUE(deck && deck->cards.size() == 30) << type;
        }
    }
}

TEST(DeadEnds, AChosenQuestWhoseListDoesNotComeLeavesAMenuThatWorks) {
    for (const char* failing : {"/Quests/fetch", "/Packages/list"}) {
        SCOPED_TRACE(failing);
        TestGame game({.HasQuests = true});
        ASSERT_TRUE(game.See("QuestChooseWin/First"));
        // Set only when the choice is on the screen, or a call during the start could use up the
        // single failure.
        game.AnswerOnce(failing, {.Status = 500});
        game.Press("QuestChooseWin/First");
        ASSERT_TRUE(IsGone(game, "QuestChooseWin"));
        Escape(game);
        EXPECT_TRUE(PressOnUntil(game, "_controls/_playBtn") && game.Press("_profileBtn") &&
                    game.Reach("PlayerProfileState"));
        game.TakeErrors();
    }
}

// The loading screen offers one after 20 seconds.
constexpr double UntilAWayOut = 25;

TEST(DeadEnds, WhoeverHasWaitedTooLongMayGoBack) {
    struct {
        std::initializer_list<std::string_view> Way;
        const char* Silent;
        // Where giving up leads differs: from the purchase to the menu, from the search for a
        // match one page back.
        const char* Back;
    } cases[] = {
        {{"_soloBtn", "SoloArena", "_goldFeeButton"}, "/Arena/purchaseArena", "MainMenu"},
        {{"_soloBtn", "Practice", "_difficultyItemNovice", "PlayWins/_playBtn"}, "/Matching/add", "SoloLandingState"}};
    for (const auto& [way, silent, back] : cases) {
        SCOPED_TRACE(silent);
        TestGame game;
        // A delay of 1e9 outlasts the whole test, so the call gets no answer at all, neither a
        // good one nor a failure.
        game.Http.Answer("POST", silent, {.Status = 0, .Delay = 1e9});
        PressAll(game, way);
        ASSERT_TRUE(game.See("_buttonCancel", UntilAWayOut));
        game.Press("_buttonCancel");
        EXPECT_TRUE(IsGone(game, "_buttonCancel") && game.Reach(back));
        // Waits as long again, since the call is still open and must not bring the loading screen
        // back after the player has left it.
        EXPECT_FALSE(game.See("_buttonCancel", UntilAWayOut));
        game.TakeErrors();
    }
}

TEST(DeadEnds, OneTextFollowsAWaitInVain) {
    TestGame game({.HasQuests = true});
    ASSERT_TRUE(game.See("QuestChooseWin/First"));
    // From here on no POST is answered, whatever its path. The start needs such answers, so this
    // has to come after the choice has appeared.
    game.Http.Answer("POST", "/*", {.Status = 0, .Delay = 1e9});
    game.Press("QuestChooseWin/First");
    ASSERT_TRUE(game.See("_buttonCancel", UntilAWayOut) && game.See("_buttonConfirm", 15));
    // Leaves time for a second dialog to come, as a count taken right after the first would prove
    // little.
    game.Run(2);
    EXPECT_EQ(WinManager::Instance()->PopupCount(), 1);
    game.TakeErrors();
}

TEST(DeadEnds, WhoeverIsRefusedForASeasonWithoutNewsOfItIsTold) {
    TestGame game;
    game.Backend.ChangeAccount(game.Ouid).season = "2001-01";
    PressAll(game, {"_controls/_playBtn", "_quickplayItem"});
    // The refusal still arrives, but the profile that would tell of the new season takes 300
    // seconds, far more than the 35 waited for below.
    game.Http.Answer("GET", "/Profile/fetch", {.Delay = 300});
    // A lost call is sent again for half a minute, and its answer may still come.
    ASSERT_TRUE(game.Press("PlayWins/_playBtn") && game.See("_buttonConfirm", 35));
    game.Press("_buttonConfirm");
    EXPECT_TRUE(IsGone(game, "_buttonConfirm") && game.Reach("MainMenu"));
}

// Presses a part of the window that is no button, which must leave it open, and then, where there
// is room, a spot beside it, which must close it.
TEST(WayOut, LeadsBesideAWindowAndNotThroughWhatLooksSolid) {
    const struct {
        std::vector<std::string_view> Way;
        std::string_view Solid;
        // Some pages fill the screen.
        bool HasPlaceBeside = false;
        // The one row with this repeats the way of the row before it on a phone and presses
        // another part of the same window.
        bool IsPhone = false;
    } cases[] = {
        {{"_newsBtn"}, "_newsWidget/Heading", true},
        {{"_friendsBtn", "_viewBtn"}, "GenericProfileWin/_avatarImage", true},
        {{"_controls/_playBtn", "_soloModeItem"}, "_soloLandingWin/Garland"},
        {{"_soloBtn", "Practice", "_difficultyItemAdept"}, "PlayWins/Title"},
        {{"_soloBtn", "Practice", "_difficultyItemAdept"}, "PlayWins/_modeText", false, true},
    };
    for (const auto& each : cases) {
        SCOPED_TRACE(each.Solid);
        Town game({.IsPhone = each.IsPhone});
        game.AddFriend("Ada");
        for (std::string_view step : each.Way)
            ASSERT_TRUE(game.Press(step));
        ASSERT_TRUE(game.See(each.Solid));
        // Lets the window settle before the press. The second pause, after it, gives a window that
        // wrongly closes the time to vanish before it is looked for.
        game.Run(1);
        game.PressAt(game.Find(each.Solid));
        game.Run(1);
        ASSERT_TRUE(game.Find(each.Solid));
        if (!each.HasPlaceBeside)
            continue;
        // Two units from the left edge at half height, where the windows of these rows do not
        // reach.
        game.PressAt(Vector2(2, Screen::Height() / 2.0f));
        EXPECT_TRUE(IsGone(game, each.Solid));
    }
}

// The choice of a mode was open on the way there, but going back must skip it and not open it
// again.
TEST(WayBack, LeadsFromAScreenBehindTheChoiceOfAModeToTheFirstPage) {
    for (const auto& [way, state] : {std::pair(std::vector{"_versusModeItem", "VersusArena"}, "VersusArena"),
                                     {std::vector{"_profileBtn"}, "PlayerProfileState"}}) {
        SCOPED_TRACE(state);
        TestGame game;
        ASSERT_TRUE(game.Press("_controls/_playBtn"));
        for (const char* step : way)
            ASSERT_TRUE(game.Press(step));
        ASSERT_TRUE(game.Reach(state) && game.Press("_backBtn"));
        EXPECT_TRUE(IsHome(game) && game.See("_gameName"));
        EXPECT_FALSE(game.Find("PlayFlowWin"));
    }
}

TEST(WayBack, LeadsFromTheShopToWhatIsReallyThere) {
    constexpr std::string_view Tickets = "Purse/_currencyWidget/_ticketsContainer";
    struct Case {
        // The last step opens the shop.
        std::vector<std::string_view> Way;
        // Seen once the shop has closed. Mostly it is where the shop was opened, as PlayFlowWin in
        // the second row, but the puzzle row ends at the menu.
        std::string_view Below;
    };
    const Case cases[] = {
        {{Tickets}, "_controls/_playBtn"},
        {{"_controls/_playBtn", Tickets}, "PlayFlowWin"},
        // Without a puzzle of their own, players have nothing to choose there.
        {{"_controls/_playBtn", "_soloModeItem", "_modeSelectContainer/Puzzle"}, "_controls/_playBtn"},
        {{"_eventsBtn", Tickets}, "EventsWin"},
    };
    // Asks for the instance at each call, so no pointer is kept from the game of one row to the
    // next.
    auto isShopOpen = [] { return PurchaseController::Instance()->IsPurchasePickerUp(); };
    for (const Case& each : cases) {
        SCOPED_TRACE(each.Way.back());
        TestGame game;
        ASSERT_TRUE(IsHome(game));
        for (std::string_view step : each.Way)
            ASSERT_TRUE(game.Press(step));
        ASSERT_TRUE(game.Until(isShopOpen));
        Escape(game);
        EXPECT_TRUE(game.Until([&] { return !isShopOpen(); }) && game.See(each.Below));
    }
}

TEST(WayBack, AButtonOfTheBarsAlsoLeadsOutOfTheShopOverItsScreen) {
    TestGame game;
    PressAll(game, {"_profileBtn", "Purse/_currencyWidget/_ticketsContainer"});
    ASSERT_TRUE(game.Until([] { return PurchaseController::Instance()->IsPurchasePickerUp(); }));
    // The button belongs to the screen that already lies beneath, so the state does not change and
    // the press itself has to close the shop.
    game.Press("_profileBtn");
    EXPECT_TRUE(game.Until([] { return !PurchaseController::Instance()->IsPurchasePickerUp(); }));
    EXPECT_EQ(game.CurrentState(), "PlayerProfileState");
}

TEST(DeadEnds, AMessageThatComesOnTheWayToTheMenuIsShownOnce) {
    TestGame game;
    game.Press("_eventsBtn");
    ASSERT_TRUE(game.Reach("EventsState"));
    game.Operator("message", JsonValue().Set("message", "The servers restart at noon."));
    // The message must have reached the client while it is still at the events, or it would not
    // meet the way back to the menu.
    ASSERT_TRUE(game.Until([&] { return !game.Services().ServerMessages->Messages().empty(); }));
    MainMenuNavManager::Instance()->HandleOnBackClicked();
    game.Press("_buttonConfirm");
    EXPECT_TRUE(IsHome(game));
    // The single confirmation above has to be enough. A dialog here would be the same message
    // again.
    EXPECT_FALSE(HasDialog());
}
