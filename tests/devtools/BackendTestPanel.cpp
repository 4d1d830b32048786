/*
 * Works the testers' panel as a person would, by chords, labels and clicks, and checks both what
 * it shows and what the services behind it then hold. PanelTest signs in a tester, and Open brings
 * the panel up and chooses a tab. Where an answer has to be a certain one, the test scripts it
 * through game.Http before the press that asks for it. Services answer with some delay, so their
 * results are awaited with Until rather than read at once.
 */
#include <span>

#include <gtest/gtest.h>

#include "engine/GameTime.h"
#include "services/core/social/Friends.h"
#include "services/features/collection/Inventory.h"
#include "services/features/matches/Arena.h"
#include "services/features/matches/Events.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"
#include "services/features/shop/Packages.h"
#include "tests/support/app/TestTools.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/WinManager.h"

namespace {

class PanelTest : public testing::Test {
protected:
    // The chord opens and closes the panel in turn, so it is sent only while the panel is down.
    // The label of one tab tells whether it is up.
    void Open(const char* tab) {
        if (!tools.Shows("Generic Inventory"))
            tools.Chord(Key::W);
        tools.Press(tab);
    }
    // Asks the service anew at each call, so a condition that is polled sees the current gems.
    static const ProfileStruct& Purse() { return TestGame::Services().Profile->ProfileDescription(); }

    TestGame game{{.IsTester = true}};
    // Must stay below game, which it refers to: members are built in this order and destroyed in
    // reverse.
    TestTools tools{game};
};

}  // namespace

// The default game has no tester. Neither chord may draw a text or move the language away from
// en_US.
TEST(DeveloperTools, AnswerNobodyButTesters) {
    TestGame game;
    TestTools tools(game);
    tools.Chord(Key::W);
    tools.Chord(Key::Number2, Key::LeftAlt);
    EXPECT_EQ(TestGui::Texts(), std::vector<std::string>());
    EXPECT_EQ(LocalizationManager::CurrentLanguage(), LocalizedLanguage::en_US);
}

TEST_F(PanelTest, StaysClosedInADemonstration) {
    SettingsManager::Instance()->SetDemoMode(true);
    tools.Chord(Key::W);
    EXPECT_FALSE(tools.Shows("Generic Inventory"));
    // The same chord has to work once the mode is off, which shows that the mode kept the panel
    // closed and not a dead chord. The settings are shared, so the mode must not stay on.
    SettingsManager::Instance()->SetDemoMode(false);
    tools.Chord(Key::W);
    EXPECT_TRUE(tools.Shows("Generic Inventory"));
}

TEST_F(PanelTest, ChordsAnswerAlsoWhileTimeStandsStill) {
    GameTime::SetScale(0);
    // The first chord opens the panel and the second closes it, both at scale 0.
    for (bool isShown : {true, false}) {
        tools.Chord(Key::W);
        EXPECT_EQ(tools.Shows("Generic Inventory"), isShown);
    }
    // The scale is global and has to be put back before other tests run.
    GameTime::SetScale(1);
    EXPECT_TRUE(tools.See("fps"));
    tools.Chord(Key::F);
    EXPECT_FALSE(tools.Shows("fps"));
}

TEST_F(PanelTest, ASwipeOfThreeFingersOpensIt) {
    // The fingers go down at x 600, 630 and 660, all at y 500. The moves then lead over 460 to
    // 300, 200 in all.
    for (int finger = 0; finger < 3; finger++)
        game.Touch(Vector2{600 + 30.f * static_cast<float>(finger), 500}, TouchPhase::Began, finger);
    game.Touch(Vector2{600, 460}, TouchPhase::Moved);
    game.Touch(Vector2{600, 300}, TouchPhase::Moved);
    EXPECT_TRUE(tools.See("Generic Inventory"));
}

TEST_F(PanelTest, NobodyIsToldThatTheOpenPanelLoadsTooLong) {
    Open("Basics");
    game.Run(25);
    EXPECT_EQ(WinManager::Instance()->PopupCount(), 0);
}

TEST_F(PanelTest, EveryTabShowsItsServiceAndNoSecret) {
    // Each tab is paired with a text from its contents, so a tab that opens but stays empty fails.
    const std::pair<const char*, const char*> tabs[] = {
        {"Basics", "***Endpoints***"},
        {"Profile", "Name: Mia"},
        {"Analytics", "VideoPrepareTimeout"},
        {"Generic Inventory", " avatar  ("},
        {"ORVO Account", "[Handle Legal Documents]"},
        {"Packages", "***By Package Id***"},
        {"Inventory", "[Create Deck]"},
        {"Matching", "(Request Match)"},
        {"Shop", "***Catalog (platform"},
        {"Campaigns", " Act: "},
        {"Rewards", "[Claim All]"},
        {"Daily Rewards", "AMT: "},
        {"Stats", "Match History"},
        {"Quests", "[Set Seen]"},
        {"Crafting", "None Selected"},
        {"Arena", "***versus***"},
        {"Server Messages", "[Refresh]"},
        {"Friends", "[Search for Users]"},
        {"Presence", "[Post Presence]"},
        {"Settings", "[Reboot]"},
        {"Events", "Not yet registered!"},
    };
    const AuthData& session = *TestGame::Services().AuthData();
    for (const auto& [tab, text] : tabs) {
        Open(tab);
        EXPECT_TRUE(tools.See(text)) << tab;
        // Neither token of the session may be on view in any tab. A failure names the tab and does
        // not print the token.
        EXPECT_FALSE(tools.Shows(session.token) || tools.Shows(session.sessionToken)) << tab;
        game.TakePicture(std::string("Panel ") + tab);
    }
}

TEST_F(PanelTest, DeckIsCreatedEditedAndSaved) {
    Open("Inventory");
    tools.Press("Create Deck");
    ASSERT_TRUE(tools.See("New Deck"));
    // The new deck is the last in the list. Its id is kept instead of a pointer, and the function
    // below finds the deck afresh each time, so nothing depends on the same object outliving a
    // commit or a cancel.
    int64_t id = TestGame::Services().Inventory->InventoryDescription()->decks.back()->id;
    auto deck = [id] { return TestGame::Services().Inventory->InventoryDescription()->FindDeck(id); };
    game.Step();
    // The label Edit alone doesn't tell which deck it belongs to, so the click takes its x from
    // the button and its y from the row of the new deck.
    game.Click(Vector2{TestGui::PlaceOf("Edit").x, TestGui::PlaceOf("New Deck").y});
    // Two added and one removed leave 1, so the count below covers both buttons.
    for (const char* button : {"Add", "Add", "Remove", "Show Deck Stats"})
        tools.Press(button);
    EXPECT_TRUE(tools.See("Card Count: 1"));
    game.TakePicture("Panel Deck");
    tools.Press("Commit");
    ASSERT_TRUE(tools.See("[Create Deck]"));
    EXPECT_FALSE(deck()->isDirty);
    EXPECT_EQ(deck()->TotalCardsOwned(), 1);

    // What is cancelled must not be sent with the next change.
    game.Step();
    game.Click(Vector2{TestGui::PlaceOf("Edit").x, TestGui::PlaceOf("New Deck").y});
    tools.Press("Add");
    // An edit changes the client's deck at once, from 1 to 2. Cancel has to take that back and
    // clear the dirty mark as well.
    EXPECT_EQ(deck()->TotalCardsOwned(), 2);
    tools.Press("Cancel");
    ASSERT_TRUE(tools.See("[Create Deck]"));
    EXPECT_FALSE(deck()->isDirty);
    EXPECT_EQ(deck()->TotalCardsOwned(), 1);
}

TEST_F(PanelTest, KeyOfAMatchIsNotShownWhole) {
    Open("Matching");
    const Matching& matching = *TestGame::Services().Matching;
    TestGame::Services().Matching->MatchRequestAdd({.deckId = 1, .matchMode = MatchMode::VersusBattle}, [](auto&&) {});
    // The id is there only after the request was answered, and an empty one would make the checks
    // below meaningless.
    ASSERT_TRUE(game.Until([&] { return !matching.CurrentMatchRequestId().empty(); }));
    const std::string key = matching.CurrentMatchRequestId();
    // The first 8 characters are shown and the whole is not. Both checks can hold only for an id
    // longer than 8 characters.
    EXPECT_TRUE(tools.See("Current Match Request ID: " + key.substr(0, 8)));
    EXPECT_FALSE(tools.Shows(key));
}

TEST_F(PanelTest, AllPacksAreOpened) {
    Open("Packages");
    tools.Press("Start Opening");
    EXPECT_TRUE(tools.See(" regular, "));
    EXPECT_TRUE(game.Until([] { return TestGame::Services().Packages->TotalPackagesRemaining() == 0; }));
}

TEST_F(PanelTest, ADeliveryOfNothingIsToldApartFromOneWithoutContents) {
    Open("Packages");
    // The first answer has no delivery at all, the second has one with an empty list. Both count
    // as Ok, but only the second shows amounts, here 0.
    for (auto [answer, showsItems] : {std::pair("{}", false), {R"({"delivered": {"items": []}})", true}}) {
        game.Http.Answer("POST", "/Packages/deliver", {.Body = answer});
        tools.Press("Deliver");
        EXPECT_TRUE(tools.See("ResultCode: Ok"));
        // Gives the amounts time to appear. Without the wait, one that is merely late would pass
        // as absent.
        game.Run(1);
        EXPECT_EQ(tools.Shows("Soft Currency: 0"), showsItems) << answer;
    }
}

TEST_F(PanelTest, ACardIsCrafted) {
    Open("Crafting");
    EXPECT_TRUE(tools.See("(Purchase)"));
    int32_t gems = Purse().gems;
    tools.Fill("Filter", "kettle_ram", 150);
    // The purchase is undone and made again, so Finalize also shows that undoing leaves the panel
    // usable.
    for (const char* button : {"Premium", "Purchase", "Undo Last Action", "Purchase", "Finalize"})
        tools.Press(button);
    EXPECT_TRUE(game.Until([&] { return Purse().gems < gems; }));
}

TEST_F(PanelTest, FailingLeaderboardIsAskedWithPauses) {
    Open("Events");
    tools.Press("Landing Page");
    game.Http.Answer("POST", "/Events/getEventLeaderboard", {.Body = R"({"resultCode": 1})"});
    // Requests sent before the press are left out of the count.
    size_t before = game.Http.Requests.size();
    tools.Press("Leaderboard");
    // It is tried every 5 seconds.
    game.Run(7);
    auto isForAPage = [](const ServerRequest& request) { return request.Path == "/Events/getEventLeaderboard"; };
    // With a pause of 5 seconds, 7 seconds hold the first try and one more; the third would come
    // at 10. Asking again without a pause would give far more than 2.
    EXPECT_EQ(std::ranges::count_if(std::span(game.Http.Requests).subspan(before), isForAPage), 2);
}

TEST_F(PanelTest, LeaderboardFollowsTheEvent) {
    Open("Events");
    for (const char* button : {"Landing Page", "Leaderboard"})
        tools.Press(button);
    ASSERT_TRUE(tools.See("totalPages: "));
    // The answer has to be in place before the event changes, because the change is what makes the
    // panel ask again.
    game.Http.Answer("POST", "/Events/getEventLeaderboard", {.Body = R"({"eventId": 77})"});
    TestGame::Services().Events->EventDescription()->eventId = 77;
    EXPECT_TRUE(game.Until([&] { return tools.Shows("eventId: 77"); }, 1));
}

TEST_F(PanelTest, ArenaRunIsBoughtAndGivenUp) {
    Open("Arena");
    ASSERT_TRUE(tools.See("***solo***"));
    const Arena& arena = *TestGame::Services().Arena;
    // The button is labelled with its price, so a cost of 150 is pressed as "150 Gold".
    tools.Press(Format("{0} Gold", arena.ArenaClientData()->costGold));
    EXPECT_TRUE(tools.See("Phase: ClassSelection"));
    // Classes are offered by their hashes, and the first one on offer is taken.
    tools.Press(std::to_string(arena.FindRun(ArenaType::Solo)->potentialClassTypeHashes.front()));
    EXPECT_TRUE(tools.See("Phase: CardSelection"));
    // Has to be on view before Resign, or the wait for its disappearance would be over at once.
    EXPECT_TRUE(tools.Shows("IsCompleted: False"));
    tools.Press("Resign");
    EXPECT_TRUE(game.Until([&] { return !tools.Shows("IsCompleted: False"); }));
}

TEST_F(PanelTest, OtherPlayerIsFoundAndAsked) {
    game.AddPlayer("Ben");
    Open("Friends");
    tools.Fill("Search for Users", "Ben", -200);
    for (const char* button : {"Search for Users", "Add Friend", "Get Sent Friends Requests"})
        tools.Press(button);
    EXPECT_TRUE(game.Until([] { return TestGame::Services().Friends->SentRequests().size() == 1; }));
}

TEST(DeveloperTools, GuestBecomesAFullAccountUnlessTheNameIsTaken) {
    for (bool isTaken : {false, true}) {
        // Without a username the account is a guest's. In the second round another player already
        // holds the name, so the filled form is refused.
        TestGame game({.IsTester = true, .Prepare = [&](TestGame& game) {
                           game.Backend.ChangeAccount(game.Ouid).username.clear();
                           if (isTaken)
                               game.AddPlayer("lampwick");
                       }});
        TestTools tools(game);
        tools.Chord(Key::W);
        tools.Press("ORVO Account");
        tools.Press("Create");
        // Round brackets mark a button that can't be pressed yet, square ones a button that can.
        EXPECT_TRUE(tools.See("(Next)"));
        tools.Press("Fill with Valid (test iteration)");
        EXPECT_TRUE(tools.See(isTaken ? "Username Taken" : "[Next]"));
        // Has to be the same password that the fill button enters, or its absence from the screen
        // proves nothing.
        constexpr const char* Password = "Kettleon7";
        EXPECT_FALSE(tools.Shows(Password));
        game.TakePicture("Panel Create");
        if (isTaken)
            continue;
        tools.Press("Next");
        EXPECT_TRUE(game.Until([] {
            const auto& session = TestGame::Services().AuthData();
            // There may be no session for a moment while the account changes, so it is tested
            // before use.
            return session && !session->isAnonymousAccount;
        }));
    }
}
