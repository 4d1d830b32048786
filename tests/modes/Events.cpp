/*
 * Drives the event screens end to end through a simulated game and a local backend, from paying
 * the entry and choosing a deck to matches, rewards and the leaderboard. On fixes the weekday and
 * mostly the kind of event, and the helpers below bring a game to a known point: OpenEvent to the
 * landing page, EnterWithADeck to a paid entry, PlayARun to a finished run. The tests then press
 * buttons by name and wait for labels or states. Where time or failure matters, they move the
 * clock, write into the shared event description, or put a canned answer in place of the
 * backend's.
 */
#include "base/DateTime.h"
#include "collection/builder/EventDeckEditorOverlay.h"
#include "config/GameManager.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/Selection.h"
#include "localserver/collection/Possessions.h"
#include "localserver/matches/EventRuns.h"
#include "localserver/matches/RankStandings.h"
#include "match/session/GameNetworkManager.h"
#include "menu/StateMachine.h"
#include "modes/events/EventRewardPages.h"
#include "modes/events/EventUtils.h"
#include "modes/events/EventsLandingWin.h"
#include "modes/events/EventsState.h"
#include "services/features/collection/GenericInventory.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"
#include "social/friends/FriendsServiceUtilities.h"
#include "tests/support/app/Journey.h"
#include "tests/support/app/Town.h"
#include "tests/support/localserver/Outcome.h"
#include "tests/support/ui/TestGamepad.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/PlayerProfileUtilities.h"
#include "ui/windows/UiInputController.h"

using namespace Journey;
using namespace LocalServer::Outcome;

namespace {

// What the leaderboard can begin with.
constexpr int TopRanking = 0, OwnRanking = 1;
// The backend invents 144 rivals, and a page has ten.
constexpr const char *FirstPage = "1 / 15", *SecondPage = "2 / 15";

// Events last from Monday to Sunday. That of the weekend takes entries from Wednesday on, and begins on Friday.
enum Weekday { Monday, Tuesday, Saturday = 5, Sunday };

// At noon.
GameOptions On(Weekday day, const char* kind) {
    // January 4, 2027 is a Monday, so adding the enum's value gives the date: Saturday is 5, hence
    // January 9. Monday has to stay 0 for this to hold.
    constexpr int DateOfMonday = 4;
    // The lambda keeps the bare pointer, so the kind must outlive the options; the tests pass
    // string literals.
    return {.Begin = DateTime::FromDate(2027, 1, DateOfMonday + day, 12),
            .Prepare = [kind](TestGame& game) { LocalServer::EventRuns::ChooseKind(game.Backend, kind); }};
}

// Waits until the label both exists and reads as wanted, so a page that is still being built
// counts as not yet rather than as a failure. A text that appears only for a moment is enough,
// which is why some tests below read TextOf after a Run instead.
bool Shows(TestGame& game, const char* label, const std::string& text) {
    return game.Until([&] { return game.Find(label) && game.TextOf(label) == text; });
}

// Needs the home screen, where the widget lies. A failed ASSERT leaves only this helper and not
// the test that called it, and it compiles only in functions that return void.
void OpenEvent(TestGame& game) {
    game.Press("_eventsWidget/_mainBtn");
    ASSERT_TRUE(game.Reach("EventsState"));
}

// Goes home and comes back, so that the page is built again from what the backend or the language
// has become meanwhile.
void Reopen(TestGame& game) {
    Escape(game);
    ASSERT_TRUE(IsHome(game));
    OpenEvent(game);
}

// Enters with gold, wins three matches and loses one.
void PlayARun(TestGame& game) {
    OpenEvent(game);
    game.Press("_enterGoldBtn");
    ASSERT_TRUE(game.See("_emptyDeckTile"));
    // The matches are written straight into the backend and none is played. The client learns of
    // them through the Reopen that follows.
    for (bool isWon : {Won, Won, Won, Lost})
        LocalServer::EventRuns::AddMatch(game.Backend, game.Ouid, isWon);
    Reopen(game);
}

// Looks through all the name cells of the page at hand and turns no pages, so the caller has to
// choose the right page or filter first.
bool ShowsOnLeaderboard(TestGame& game, const std::string& name) {
    return game.Until([&] {
        return std::ranges::any_of(game.FindAll("_table/Name"), [&](const auto& cell) {
            return cell->template GetComponent<Label>()->Text() == name;
        });
    });
}

// Pays with tickets and leaves the gold alone, which the sum at the end of
// AnEventThatEndsStopsTheSearchAndPaysRunAndRank relies on. It ends on the landing page with the
// chosen deck on show.
void EnterWithADeck(TestGame& game) {
    OpenEvent(game);
    game.Look("EventEntry");
    EXPECT_FALSE(game.Find("_emptyDeckTile")) << "asks for a deck before the entry is paid";
    PressAll(game, {"_enterTicketsBtn", "_emptyDeckTile"});
    game.Look("EventDecks");
    // The play button must stay dead until a deck is toggled, which the next line does before it
    // presses the button.
    EXPECT_FALSE(CanPress("PlayWins/_playBtn"));
    PressAll(game, {"PlayWins/DeckTileToggle", "PlayWins/_playBtn"});
    ASSERT_TRUE(game.See("_landingWin/_deckTile"));
}

}  // namespace

// For this kind the action button leads straight to the board: no second player is added, and no
// search has to be answered.
TEST(EventScreens, TheComputerSitsDownAtTheTable) {
    TestGame game(On(Tuesday, "table"));
    EnterWithADeck(game);
    game.Press("_actionBtn");
    EXPECT_TRUE(game.Reach("QRGameBoard"));
}

TEST(EventScreens, ARunLeadsFromTheEntryIntoAMatch) {
    TestGame game(On(Saturday, "weekend"));
    EnterWithADeck(game);
    constexpr int TicketsOfNewcomers = 3, Fee = 1;
    // Three tickets less the fee of one leave two.
    EXPECT_EQ(game.Services().Profile->ProfileDescription().tickets, TicketsOfNewcomers - Fee);

    // The first search is refused, and the second one cancelled.
    game.AnswerOnce("/Matching/add", {.Body = R"({"resultCode": 5})"});
    // AnswerOnce covers the first press alone. The second press starts a real search, which is
    // cancelled, and the last starts the one in which Tom is to be found.
    PressAll(game, {"_actionBtn", "_actionBtn", "_cancelSearchBtn", "_actionBtn"});
    ASSERT_TRUE(game.See("_cancelSearchBtn"));
    const std::string tom = game.AddPlayer("Tom");
    const auto event = EventUtils::FindEvent();
    // One object serves both calls below: the purchase needs the way of paying, the choice of a
    // deck needs its hash, and both need the event.
    const JsonValue entry = JsonValue()
                                .Set("eventId", event->eventId)
                                .Set("purchaseType", "gold")
                                .Set("deckTypeHash", event->explicitDecks[0]);
    // Tom takes the same steps as the player, but by calls to the backend: he pays, picks a deck
    // and only then joins the queue of this very event.
    game.CallAs(tom, EndpointType::Events, "purchaseEvent", entry);
    game.CallAs(tom, EndpointType::Events, "selectExplicitDeck", entry);
    Join(game, tom, MatchMode::EventBattle, event->eventId);
    EXPECT_TRUE(game.See("[GameBoard]"));
}

TEST(EventScreens, WithoutAMatchTheFirstPageDoesNotLeadBackToThem) {
    TestGame game(On(Saturday, "weekend"));
    EnterWithADeck(game);
    game.AnswerOnce("/Matching/add", {.Body = R"({"resultCode": 5})"});
    game.Press("_actionBtn");
    // The button can be pressed again once the refusal has been dealt with; leaving earlier would
    // test a search that is still under way.
    ASSERT_TRUE(game.Until([] { return CanPress("_actionBtn"); }));
    StateMachine::GoTo({"MainMenu"});
    ASSERT_TRUE(IsHome(game));

    // The backend takes the next request, and then forgets it.
    OpenEvent(game);
    // With Push emptied, nothing that the backend sends of its own accord reaches the client, so
    // the search can end only through the refused refresh below.
    game.Backend.Push = [](auto&&...) {};
    game.Http.Answer("POST", "/Matching/refresh", {.Body = R"({"resultCode": 44})"});
    // The second button belongs to the message that reports the lost search. It has to be
    // confirmed before the page can be used again.
    PressAll(game, {"_actionBtn", "_buttonConfirm"});
    ASSERT_TRUE(game.Until([] { return CanPress("_actionBtn"); }));
    StateMachine::GoTo({"MainMenu"});
    EXPECT_TRUE(IsHome(game));
}

TEST(EventScreens, AMatchThatFailsWhileTheOpponentIsShownLeadsBackToThem) {
    TestGame game(On(Tuesday, "table"));
    EnterWithADeck(game);
    // The capture copies the old Push before the assignment replaces it; calling game.Backend.Push
    // inside would call this lambda without end. Only "matchready" is changed, its port becoming
    // 1, and all other messages pass through as they are.
    game.Backend.Push = [toClient = game.Backend.Push](const auto& ouid, const auto& type, const auto& payload) {
        constexpr int Closed = 1;
        toClient(ouid, type, type == "matchready" ? JsonValue::Parse(payload).Set("port", Closed).Write() : payload);
    };
    // The reference turns empty when the object of the menus is destroyed, and that is how the
    // test knows below that the menus have really been left before it expects them back.
    const Ref<SceneObject> menus = &StateMachine::Instance()->Object();
    game.Press("_actionBtn");
    ASSERT_TRUE(game.Until([&] { return bool(game.Services().Matching->CurrentMatchReady()); }));
    game.Step();
    // The clocks may jump only once the match is ready and one more step has run; before that
    // there would be no opponent on show whose time could pass.
    game.SetClocksForward(60);
    ASSERT_TRUE(game.Until([&] { return !menus; }));
    EXPECT_TRUE(game.Reach("EventsState"));
}

TEST(EventScreens, TheEndOfASeasonLeadsBackToThem) {
    TestGame game(On(Saturday, "weekend"));
    EnterWithADeck(game);
    // A ranked win gives the old season something to be rewarded for. The account is then put into
    // a season long past, and the single answer below tells the client that a rollover is due.
    LocalServer::RankStandings(game.Backend, game.Ouid).AddMatch("rankedPvP", Won);
    game.Backend.ChangeAccount(game.Ouid).season = "2001-01";
    game.AnswerOnce(
        "/Matching/add",
        {.Body = JsonValue().Set("resultCode", static_cast<int>(ResultCode::SeasonRolloverRequired)).Write()});
    game.Press("_actionBtn");
    ASSERT_TRUE(game.See("TitleWin"));
    // The title window waits for a press anywhere, and only then come the rewards. The way must
    // end at the event from which the search was started, not at the home screen.
    game.PressAt(game.Find("ClickAnywhereWin"));
    TakeRewards(game);
    EXPECT_TRUE(game.Reach("EventsState"));
}

TEST(EventScreens, AFailedEntryBlamesTheLineUnlessTheBackendHasRefusedIt) {
    TestGame game(On(Tuesday, "table"));
    OpenEvent(game);
    // The first answer is readable and carries a refusal, so the action itself is said to have
    // failed. The second is no JSON at all, as from a sign-in page of a network, so the player is
    // told to check the connection.
    for (auto [answer, told] : {std::pair(R"({"resultCode": 5})", Localized("social.errors.actionFailed")),
                                {"<html>Sign in</html>", Localized("error.generic.checkInternet", "")}}) {
        game.AnswerOnce("/Events/purchaseEvent", {.Body = answer});
        game.Press("_enterGoldBtn");
        ASSERT_TRUE(game.See("_genericBodyText"));
        EXPECT_EQ(game.TextOf("_genericBodyText"), told);
        // The dialog must be gone before the next round, or See would find the old text and the
        // second message would be compared with the first.
        ASSERT_TRUE(game.Press("_buttonConfirm") && IsGone(game, "_buttonConfirm"));
    }
}

TEST(EventScreens, TheEventComesBackAfterAFriendsChallengeOverIt) {
    Town game(On(Tuesday, "table"));
    const std::string friendOuid = game.AddFriend("Ben");
    // The client has to know Ben before his challenge comes, hence the wait for him in its own
    // list.
    FriendsServiceUtilities::RefreshLists();
    ASSERT_TRUE(game.Until([&] { return game.Services().Friends->Find(friendOuid); }));
    PressAll(game, {"_eventsWidget/_mainBtn", "_enterTicketsBtn", "_emptyDeckTile"});
    // The challenge is to arrive during the choice of a deck, a page deeper than the landing page
    // to which the player returns at the end.
    ASSERT_TRUE(game.See("PlayWins/DeckTileToggle"));
    game.RequestChallenge(friendOuid, game.Ouid);
    // Accepting leads to the page of the challenge, known by its button for editing the deck.
    // Escape gives the challenge up from there.
    ASSERT_TRUE(game.Answer("_buttonConfirm") && game.See("_editDeckBtn"));
    Escape(game);
    EXPECT_TRUE(game.See("_landingWin"));
}

TEST(EventScreens, TheLeaderboardIsTurnedPageByPage) {
    TestGame game(On(Tuesday, "table"));
    OpenEvent(game);
    PressAll(game, {"_rankBtn", "_arrows/_rightBtn"});
    // At ten to a page, 144 rivals fill 14 pages and leave four for the fifteenth.
    ASSERT_TRUE(Shows(game, "_pageText", FirstPage));
    // The request counts pages from 0 while the label counts from 1, so "page:0/" belongs to "1 /
    // 15".
    EXPECT_TRUE(game.HasLogged("FILTER IS TopRanking. page:0/"));
    // Without a rank of her own she stays on the first page.
    game.Find("_filterDropdown")->GetComponent<Dropdown>()->SetValue(OwnRanking);
    game.Press("_nextPageBtn");
    ASSERT_TRUE(Shows(game, "_pageText", SecondPage));
    // Changing the filter must also go back to the first page: the label stood at 2 and has to
    // read 1 again.
    game.Find("_filterDropdown")->GetComponent<Dropdown>()->SetValue(TopRanking);
    EXPECT_TRUE(Shows(game, "_pageText", FirstPage));
    // The second press comes while the page is on its way.
    for (int press = 0; press < 2; press++)
        game.Find("_nextPageBtn")->GetComponent<Button>()->Click();
    EXPECT_TRUE(Shows(game, "_pageText", SecondPage));
    // What is chosen while a page is on its way comes next.
    game.Press("_nextPageBtn");
    // Page 3 has been asked for when the filter changes twice. The last choice counts, so the list
    // ends on page 1 of the top ranking.
    game.Find("_filterDropdown")->GetComponent<Dropdown>()->SetValue(OwnRanking);
    game.Find("_filterDropdown")->GetComponent<Dropdown>()->SetValue(TopRanking);
    game.Run(1);
    // Read after a second rather than awaited with Shows, because a first page that page 3 then
    // replaced would satisfy Shows as well.
    EXPECT_EQ(game.TextOf("_pageText"), FirstPage);
    game.Press("_arrows/_rightBtn");
    EXPECT_TRUE(game.See("_enterGoldBtn")) << "The last page leads to the first.";
    // The service does one thing at a time.
    game.AnswerOnce("/Events/getEventLeaderboard", {.Body = R"({"resultCode": 0})", .Delay = 5});
    game.Run(1);
    ASSERT_TRUE(game.Press("_arrows/_leftBtn") && game.See("_pageText"));
    // The left arrow has led from the first page round to the leaderboard, whose answer takes 5
    // seconds. The player leaves and pays while it is still out, and her entry must go through all
    // the same.
    PressAll(game, {"_arrows/_rightBtn", "_enterGoldBtn"});
    EXPECT_TRUE(game.See("_emptyDeckTile"));
}

TEST(EventScreens, AGamepadFindsTheLeaderboardThatItLeftWhileItWasOnItsWay) {
    TestGame game(On(Tuesday, "table"));
    OpenEvent(game);
    game.AnswerOnce("/Events/getEventLeaderboard", {.Body = R"({"resultCode": 0})", .Delay = 5});
    TestGamepad gamepad(game);
    gamepad.Press(SDL_CONTROLLER_BUTTON_X);
    game.Run(0.7);
    // From the landing page the left trigger turns back to the leaderboard, the right one leaves
    // it, and the left one returns. Each turn takes 0.3 + 0.7 = 1 second, so all three are over
    // before the answer delayed by 5 seconds arrives.
    for (auto trigger :
         {SDL_CONTROLLER_AXIS_TRIGGERLEFT, SDL_CONTROLLER_AXIS_TRIGGERRIGHT, SDL_CONTROLLER_AXIS_TRIGGERLEFT}) {
        gamepad.Push(trigger, 1);
        game.Run(0.3);
        gamepad.Push(trigger, -1);
        game.Run(0.7);
    }
    // Together with the three seconds above this outlasts the delay, so the late answer has come
    // in before the label is read.
    game.Run(5);
    EXPECT_EQ(game.TextOf("_pageText"), FirstPage);
}

TEST(EventScreens, TheWaysToReadTheLeaderboardFollowTheLanguage) {
    TestGame game(On(Tuesday, "table"));
    OpenEvent(game);
    PressAll(game, {"_rankBtn", "_arrows/_rightBtn"});
    ASSERT_TRUE(game.See("_filterDropdown"));
    // The names of the filters are already on the screen in the first language. After the switch
    // the page has to build them anew, and Localized below returns the French text for comparison.
    LocalizationManager::SetLanguage(LocalizedLanguage::fr_FR);
    ASSERT_TRUE(game.Until([] { return !LocalizationManager::IsLoading(); }));
    Reopen(game);
    PressAll(game, {"_rankBtn", "_arrows/_rightBtn"});
    EXPECT_TRUE(Shows(game, "_filterDropdown", Localized("events.leaderboardWin.filterTopRanking")));
}

TEST(EventScreens, TablesTellWhatWinsAndRanksBring) {
    TestGame game(On(Tuesday, "table"));
    PlayARun(game);
    game.Press("_winsBtn");
    game.Look("EventWinRewards");
    // PlayARun won three of the seven possible matches and lost one, hence "3 / 7" and a single
    // mark.
    EXPECT_EQ(game.TextOf("_winRewardsWin/Cup/Value"), "3 / 7");
    EXPECT_EQ(game.FindAll("_winRewardsWin/Mark").size(), 1u);
    EXPECT_EQ(game.TextOf("_winRewardsWin/content/Gold"), "300") << "The first row is for all seven wins.";
    auto isZero = [](const auto& cell) { return cell->template GetComponentInChildren<Label>()->Text() == "0"; };
    // At least one row must write out a zero for gems instead of leaving the cell empty.
    EXPECT_TRUE(std::ranges::any_of(game.FindAll("_winRewardsWin/content/Gems"), isZero));
    game.MoveMouse(game.Find("_winRewardsWin/content/Packs/Pile"));
    EXPECT_TRUE(game.See("UITooltip", 1)) << "It tells from which set the packs are.";
    game.Press("_winRewardsWin/content/Packs");
    ASSERT_TRUE(game.See("RewardContentsPopup"));
    game.Look("EventCell");
    // The popup fits its height to its contents; a panel of fixed size would fail here.
    EXPECT_LT(Rectangle::Of(game.Find("RewardContentsPopup/Panel")->Transform()).Height(), 300) << "It has one row.";
    Escape(game);
    ASSERT_TRUE(IsGone(game, "RewardContentsPopup"));
    game.Press("_arrows/_rightBtn");
    game.Look("EventRankRewards");
}

TEST(EventScreens, AFingerThatHasLookedAtACardInATableDoesNotPressItsCell) {
    GameOptions options = On(Tuesday, "table");
    options.IsPhone = true;
    TestGame game(options);
    OpenEvent(game);
    ASSERT_TRUE(game.Press("_winsBtn") && game.See("_winRewardsWin/content/Extras"));
    ContentEntry card;
    card.ContentType = ContentEntryType::Card;
    card.CardTypeHash = GameManager::Instance().Config->FindCardByName("Coal Scrapper")->ResourceId.Id;
    card.Count = 1;
    // The table gets a single row of the test's own, so that its extra cell surely holds a card,
    // whatever the event gives. The second argument answers false for every cutoff.
    game.Find("_winRewardsWin/_rewardsTable")
        ->GetComponent<EventsWinRewardsTable>()
        ->SetData({{.cutoff = 1, .rewardContents = {card}}}, [](int32_t) { return false; });
    const char* sign = "_winRewardsWin/content/Extras/First";
    ASSERT_TRUE(game.See(sign));
    game.Run(1);

    // The finger stays down until the large card appears, which makes the touch a look and not a
    // press.
    game.Touch(game.Find(sign), TouchPhase::Began);
    EXPECT_TRUE(game.See("UIDeckCard", 2));
    game.Touch(game.Find(sign), TouchPhase::Ended);
    // Waits a full second for the popup, since one that opened late would be just as wrong.
    EXPECT_FALSE(game.See("RewardContentsPopup", 1));
    // The counterpart: a short press on the same sign does open the popup, so the silence above is
    // not that of a dead cell.
    game.Press(sign);
    EXPECT_TRUE(game.See("RewardContentsPopup", 1));
}

TEST(EventScreens, ThePlayerFindsHerselfOnTheLeaderboard) {
    TestGame game(On(Tuesday, "table"));
    PlayARun(game);
    PressAll(game, {"_rankBtn", "_arrows/_rightBtn"});
    // The page that tells where she stands now.
    game.Run(1);
    // The run has given her a rank, and this filter turns to the page that holds it, wherever in
    // the list that is.
    game.Find("_filterDropdown")->GetComponent<Dropdown>()->SetValue(OwnRanking);
    EXPECT_TRUE(ShowsOnLeaderboard(game, "Mia"));
    game.Look("EventLeaderboard");
}

TEST(EventScreens, AGamepadLooksAtEveryPageAndGoesHome) {
    TestGame game(On(Tuesday, "table"));
    OpenEvent(game);
    TestGamepad gamepad(game);
    auto press = [&](SDL_GameControllerButton button) {
        gamepad.Press(button);
        game.Run(0.7);
    };
    press(SDL_CONTROLLER_BUTTON_X);
    // The pages in the order in which the right trigger turns them. The fourth pull leads from the
    // leaderboard round to the landing page, where B is then pressed.
    for (const char* page : {"_landingWin", "_winRewardsWin", "_rankRewardsWin", "_leaderboardWin"}) {
        Ref<SceneObject> shown = game.Find(page);
        ASSERT_TRUE(shown) << page;
        // A gamepad can act only on what is selected, so each page must have taken the selection
        // by the time it is shown; one left on the former page would lie under another object.
        EXPECT_TRUE(Selection::Current() && Selection::Current()->IsOrLiesUnder(*shown)) << page;
        gamepad.Push(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 1);
        game.Run(0.3);
        // The trigger must be let go before the next pull, or the axis would stay at 1 and there
        // would be no new push to notice.
        gamepad.Push(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, -1);
        game.Run(0.7);
    }
    press(SDL_CONTROLLER_BUTTON_B);
    EXPECT_TRUE(IsHome(game));
}

TEST(EventScreens, AGuestStandsOnTheLeaderboardUnderTheNameOfTheFolk) {
    GameOptions options = On(Tuesday, "table");
    options.Prepare = [](TestGame& game) { game.Backend.ChangeAccount(game.Ouid).username.clear(); };
    TestGame game(options);
    PlayARun(game);
    PressAll(game, {"_rankBtn", "_arrows/_rightBtn"});
    ASSERT_TRUE(Shows(game, "_pageText", FirstPage));
    game.Find("_filterDropdown")->GetComponent<Dropdown>()->SetValue(OwnRanking);
    // An account without a name is shown under one derived from its avatar, so the expected name
    // is worked out from the avatar selected now.
    const std::string name =
        PlayerProfileUtilities::FindGuestUsername(game.Services().GenericInventory->GetSelected("avatar"));
    EXPECT_TRUE(ShowsOnLeaderboard(game, name));
}

TEST(EventScreens, AnEventThatEndsStopsTheSearchAndPaysRunAndRank) {
    TestGame game(On(Saturday, "weekend"));
    EnterWithADeck(game);
    for (bool isWon : {Won, Won, Won, Lost})
        LocalServer::EventRuns::AddMatch(game.Backend, game.Ouid, isWon);
    Escape(game);
    ASSERT_TRUE(IsHome(game));
    game.Look("EventTile");
    OpenEvent(game);
    game.Look("EventRun");
    game.Press("_actionBtn");
    ASSERT_TRUE(game.See("_cancelSearchBtn"));

    // Two days after Saturday noon is Monday noon, when the event of that week is over for the
    // backend.
    DateTime::AdvanceForTest(TimeSpan::FromDays(2));
    // FindEvent returns the description that the client itself uses, so writing to it changes what
    // the page shows. The countdown there has to be ended by hand.
    EventUtils::FindEvent()->secondsUntilEndTime = 0;
    ASSERT_TRUE(Shows(game, "_landingWin/_statusLbl", Localized("events.landingPage.eventConcluded.finalizeRun")));
    EXPECT_TRUE(IsGone(game, "MatchSeekingWin"));
    game.Look("EventOver");
    // Kept because FindEvent returns the next event once this one is settled, and the two are told
    // apart by this number at the end.
    const int64_t ended = EventUtils::FindEvent()->eventId;
    game.Press("_actionBtn");
    TakeRewards(game);
    // The run is settled first and the event second, each by its own press of the same button.
    ASSERT_TRUE(Shows(game, "_landingWin/_statusLbl", Localized("events.landingPage.eventConcluded.finalizeEvent")));
    const Ptr<EventDescriptionStruct> event = EventUtils::FindEvent();
    const int64_t last = event->rewardTableRanks.back().cutoff;
    // The last cutoff is still rewarded and the rank behind it is not: with a cutoff of 50, rank
    // 50 would be promised a prize and 51 a plain OK. The rewarded rank comes last, so that the
    // press below starts from that promise.
    for (auto [rank, promise] :
         {std::pair(last + 1, "common.dialog.ok"), {last, "events.landingPage.eventConcluded.finalizeEventAction"}}) {
        event->ranking = rank;
        game.Find("_landingWin")->GetComponent<EventsLandingWin>()->SetData(event);
        EXPECT_EQ(game.TextOf("_landingWin/_actionBtn/Caption"), Localized(promise));
    }
    game.Press("_actionBtn");
    TakeRewards(game);
    ASSERT_TRUE(Shows(game, "_landingWin/_statusLbl", Localized("events.landingPage.eventActive.comingSoon")));
    EXPECT_NE(EventUtils::FindEvent()->eventId, ended);
    constexpr int GoldOfNewcomers = 1000, ForThreeWins = 100, ForTheRank = 100;
    // 1000 + 100 + 100 = 1200. The entry was paid in tickets and takes nothing from the gold.
    EXPECT_EQ(LocalServer::Possessions(game.Backend, game.Ouid).Amount(LocalServer::Currency::gold),
              GoldOfNewcomers + ForThreeWins + ForTheRank);
}

TEST(EventScreens, AnEventThatEndsDuringTheChoiceOfADeckShowsItsResult) {
    TestGame game(On(Sunday, "table"));
    OpenEvent(game);
    PressAll(game, {"_enterTicketsBtn", "_emptyDeckTile"});
    ASSERT_TRUE(game.See("PlayWins/DeckTileToggle"));
    DateTime::AdvanceForTest(TimeSpan::FromDays(1));
    // The end falls one second ahead, within the three that run while the choice of a deck is
    // still open. Escape must then reveal the result and not the state from before.
    EventUtils::FindEvent()->secondsUntilEndTime = 1;
    game.Run(3);
    Escape(game);
    EXPECT_TRUE(Shows(game, "_landingWin/_statusLbl", Localized("events.landingPage.eventConcluded.finalizeRun")));
}

TEST(EventScreens, AnOwnDeckIsBuiltBesideTheRulesAndItsMatchLeadsBack) {
    TestGame game(On(Tuesday, "lanterns"));
    OpenEvent(game);
    // This kind is entered with the action button, without a choice between gold and tickets.
    game.Press("_actionBtn");
    ASSERT_TRUE(game.See("_emptyDeckTile"));
    game.Look("EventOwnDeck");
    game.Press("_emptyDeckTile");
    ASSERT_TRUE(game.Reach("DeckEditorState") && game.See("_deckRulesContainer"));
    game.Run(1);
    game.TakePicture("EventRules");
    // The event forbids endurance and cards that cost more than 6.
    EXPECT_TRUE(game.Find("_allowedAttributeIcons/Neutral") && game.Find("MagicaCost_7"));
    EXPECT_FALSE(game.Find("_allowedAttributeIcons/Endurance") || game.Find("MagicaCost_6"));
    EXPECT_TRUE(game.Find("_allowedSetIcons/Wicks and Weather"));
    EXPECT_FALSE(game.Find("_allowedSetIcons/Avatars") || game.Find("_allowedSetIcons/Made in Play"));
    EXPECT_TRUE(UiInputController::IsCovered(*game.Find("_optionsBtn"))) << "The rules lie in front of the bar, too.";
    Escape(game);
    // Asked right after the Escape, while the rules may still be moving: the overlay must already
    // let the key pass on, or a second Escape would be swallowed.
    EXPECT_FALSE(SceneObject::FindAll<EventDeckEditorOverlay>()[0]->HandleEscape()) << "They slide away.";
    ASSERT_TRUE(IsGone(game, "_deckRulesContainer"));
    EXPECT_FALSE(UiInputController::IsCovered(*game.Find("DeckBuilderDoneButton"))) << "Keys reach the editor again.";
    game.TakePicture("EventRulesAway");
    // The Escape has closed the rules alone and not the editor beneath them.
    EXPECT_EQ(game.CurrentState(), "DeckEditorState");

    PressAll(game, {"CollectionPane/CardHolder/Face", "DeckBuilderDoneButton", "_buttonConfirm"});
    ASSERT_TRUE(game.Reach("EventsState") && game.See("_landingWin/_deckTile"));
    game.Press("_actionBtn");
    ASSERT_TRUE(game.Reach("QRGameBoard"));
    // Leaving the board early counts as a defeat, which the single mark among the losses confirms.
    GameNetworkManager::Instance()->PlayerExitGameRequested();
    ASSERT_TRUE(PressOnUntil(game, "_actionBtn"));
    EXPECT_EQ(game.FindAll("_lossesWidget/Mark").size(), 1u);
    game.Look("EventAfterMatch");
    // The first page since the match, and its tabs lie below the notice board all the same.
    game.Press("Dock/_questsBtn");
    EXPECT_TRUE(game.See("MainMenuOverlayWidgetsHolder/_questList"));
    Escape(game);
    ASSERT_TRUE(IsGone(game, "_questList"));
    // The first Escape closed the list of quests; this one leaves the event.
    Escape(game);
    EXPECT_TRUE(IsHome(game));
}

TEST(EventScreens, OnlyTheWayFromTheMatchShowsTheBackgroundAtOnce) {
    TestGame game;
    ASSERT_TRUE(IsHome(game));
    auto isAppearing = [&] {
        // The alpha is read as soon as the background exists. Later a fade that had run its course
        // could not be told from none, as both end at 1.
        EXPECT_TRUE(game.Until([&] { return game.Find("EventsBackground") != nullptr; }));
        return game.Find("EventsBackground")->GetComponent<CanvasGroup>()->Alpha() < 1;
    };
    StateMachine& menus = *StateMachine::Instance();
    menus.ChangeState("EventsState", EventsState::AfterMatchSubState);
    EXPECT_FALSE(isAppearing());
    menus.ChangeState("DeckEditorState", "");
    ASSERT_TRUE(game.Reach("DeckEditorState"));
    // The same page, reached by going back from the editor, has to fade in; only the sub-state
    // after a match skips that.
    menus.GoBackToPreviousState("MainMenu");
    EXPECT_TRUE(isAppearing());
}

TEST(EventScreens, WithoutAnEventThePageSaysSo) {
    TestGame game({.Prepare = [](TestGame& early) {
        // Replaced before the game starts, so that the very first fetch already brings the event
        // number 0, which the client takes for no event.
        early.Backend.ForPlayers(EndpointType::Events, "fetch", [](const auto&) {
            return JsonValue().Set("eventDescription", JsonValue().Set("eventId", 0));
        });
    }});
    game.Look("LandingWithoutEvent");
    game.Press("_controls/_eventsBtn");
    EXPECT_TRUE(game.Reach("EventsState") && game.See("_inactiveEventWin"));
    EXPECT_FALSE(game.Find("Events_WinRewardsTab"));
    game.Look("NoEvent");
    Escape(game);
    EXPECT_TRUE(IsHome(game));
}

TEST(EventScreens, TheNextStepFollowsTheFirstConditionThatHolds) {
    using Description = EventDescriptionStruct;
    using enum EventsLandingWin::Status;
    // Each row changes a fresh description and names the status expected. Rows that set several
    // fields show which condition wins: the fees that give PURCHASE on their own give ENTER_RUN
    // once the player is registered, and a finished run comes before a finished event.
    const struct {
        const char* Case;
        void (*Change)(Description&);
        EventsLandingWin::Status Status;
    } cases[] = {
        {"one of the fees can be paid", [](Description& e) { e.costPerEntryTickets = 1; }, ENTER_EVENT},
        {"neither can", [](Description& e) { e.costPerEntryTickets = e.costPerEntryGold = 1; }, PURCHASE},
        {"the entry is paid, and runs are free",
         [](Description& e) {
             e.isRegistered = true;
             e.costPerEntryTickets = e.costPerEntryGold = 1;
         },
         ENTER_RUN},
        {"too early", [](Description& e) { e.secondsUntilRegistrationStartTime = 9; }, COMING_SOON},
        {"too late", [](Description& e) { e.secondsUntilRegistrationEndTime = 0; }, REGISTRATION_CLOSED},
        {"too often", [](Description& e) { e.totalRuns = e.maxAllowedRuns = 3; }, MAXED_OUT_RUNS},
        {"a run before the start",
         [](Description& e) {
             e.hasIncompleteRun = true;
             e.secondsUntilStartTime = 9;
         },
         STARTING_SOON},
        {"a run after the end", [](Description& e) { e.hasIncompleteRun = true; }, INVALID},
        {"the run before the event", [](Description& e) { e.readyToFinalizeRun = e.readyToFinalize = true; },
         FINALIZE_RUN},
    };
    TestClient client;
    for (const auto& row : cases) {
        Description event;
        // Entries are open unless a row says otherwise; the row "too late" sets this back to 0.
        event.secondsUntilRegistrationEndTime = 99;
        row.Change(event);
        // Comes after the change, so that the description is marked as received with the row's
        // values already in it.
        event.SetReceived();
        EXPECT_EQ(EventsLandingWin::GetStatus(event, {}), row.Status) << row.Case;
    }
}

TEST(EventScreens, TheTileCountsDownUntilEntriesOpen) {
    TestGame game(On(Tuesday, "weekend"));
    EXPECT_TRUE(Shows(game, "_timerTextLbl", Localized("events.widget.timerLabel.timeUntilRegisterStart")));
    // From Tuesday to Wednesday, the day on which the weekend's event begins to take entries.
    DateTime::AdvanceForTest(TimeSpan::FromDays(1));
    EventUtils::FindEvent()->secondsUntilRegistrationStartTime = 0;
    EXPECT_TRUE(Shows(game, "_timerTextLbl", Localized("events.widget.timerLabel.timeUntilRegisterEnd")));
    OpenEvent(game);
    EXPECT_TRUE(Shows(game, "_landingWin/_statusLblLong", Localized("events.landingPage.eventActive.enterEarlyLong")));
    EXPECT_TRUE(Shows(game, "_landingWin/_statusLbl", Localized("events.landingPage.eventActive.startingSoon")));
    const Ptr<EventDescriptionStruct> event = EventUtils::FindEvent();
    // Entries now close nine seconds before the start, so the nearer of the two moments has to be
    // announced.
    event->secondsUntilRegistrationEndTime = event->secondsUntilStartTime - 9;
    game.Find("_landingWin")->GetComponent<EventsLandingWin>()->SetData(event);
    EXPECT_TRUE(Shows(game, "_landingWin/_statusLbl", Localized("events.widget.timerLabel.timeUntilRegisterEnd")));
    game.Press("_enterGoldBtn");
    // Once she has entered, the end of the entries no longer concerns her, and the line returns to
    // the start, until which no match can be sought.
    EXPECT_TRUE(Shows(game, "_landingWin/_statusLbl", Localized("events.landingPage.eventActive.startingSoon")));
    EXPECT_FALSE(CanPress("_actionBtn"));
}

TEST(EventScreens, TheRulesOpenUnlessThereAreNoneInThePlayersLanguage) {
    TestGame game;
    OpenEvent(game);
    game.Press("_landingWin/_infoBtn");
    ASSERT_TRUE(game.See("_buttonConfirm") && game.Press("_buttonConfirm") && IsGone(game, "_buttonConfirm"));
    EventUtils::FindEvent()->languages.clear();
    game.Press("_landingWin/_infoBtn");
    // Gives a dialog time to appear, as Find looks only once and would miss one that came later.
    game.Run(1);
    EXPECT_FALSE(game.Find("_buttonConfirm"));
    EXPECT_EQ(game.TakeErrors().size(), 1);
}

TEST(EventScreens, WithoutTicketsAndGoldTheStoreIsOfferedAndLeadsBack) {
    TestGame game({.Prepare = [](TestGame& each) {
        LocalServer::Possessions owned(each.Backend, each.Ouid);
        // Spends exactly what is there, so the test holds whatever a newcomer is given.
        for (auto currency : {LocalServer::Currency::gold, LocalServer::Currency::tickets})
            owned.Spend(currency, owned.Amount(currency));
    }});
    OpenEvent(game);
    EXPECT_FALSE(CanPress("_enterGoldBtn") || CanPress("_enterTicketsBtn"));
    game.Press("_actionBtn");
    ASSERT_TRUE(IsGone(game, "EventsWin"));
    Escape(game);
    // Waits for the button itself, which can be pressed again only when the event's page is back
    // in front.
    EXPECT_TRUE(game.Until([] { return CanPress("_actionBtn"); }));
}
