/*
 * Drives the client's event service against a backend that the test holds in its own hands. A test
 * signs on, asks the service for something and lets time pass with Run, because callbacks and
 * changed descriptions come while the client runs. Wins, lost decks and a change of the event's
 * kind are written straight into client.Backend, so the client learns of them by a Refresh or a
 * new sign-on. Two tests replace the backend's answers with fixed JSON to control ids, times and
 * the order of arrival.
 */
#include "services/features/matches/Events.h"

#include <gtest/gtest.h>

#include "config/GameManager.h"
#include "localserver/accounts/Accounts.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/matches/EventRuns.h"
#include "localserver/matches/EventStanding.h"
#include "services/features/collection/Inventory.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Rewards.h"
#include "tests/support/localserver/ClientWithBackend.h"
#include "tests/support/localserver/Outcome.h"

using Payment = Events::PurchaseType;
using Texts = std::vector<std::string>;

namespace {

// For the one players build a deck, and the other brings decks to choose from.
constexpr auto WithOwnDecks = "lanterns", WithGivenDecks = "table";

// The inventory waits for content.
struct ClientWithContent : ClientWithBackend {
    // The configuration belongs to the whole process, so each client puts in a fresh one and marks
    // it as loaded before the test signs on.
    ClientWithContent() {
        GameManager::Instance().Config = Make<GameConfiguration>();
        GameManager::Instance().Config->initialized = true;
    }
};

}  // namespace

TEST(Events, ARunLeadsFromTheEntryToItsReward) {
    ClientWithContent client;
    ServicesManager& services = client.SignOn();
    auto events = services.Events;
    client.Run(1);
    ASSERT_TRUE(events->IsReady());
    // Asks the service anew at each use, so the checks below also hold if an answer puts another
    // description in place of the old one.
    auto event = [&] { return events->EventDescription(); };
    int64_t id = event()->eventId;
    // Before the entry neither the registration nor a deck may be there, while the event itself is
    // already running: its start is not ahead and its end is.
    EXPECT_FALSE(event()->isRegistered || event()->HasValidDeckSelection());
    EXPECT_LE(event()->SecondsUntilStart(), 0);
    EXPECT_GT(event()->SecondsUntilEnd(), 0);

    // Everything shows the purchase when it is answered. A kind of payment that nobody knows means tickets.
    bool isEntered = false;
    // The state is checked inside the callback, so it has to be up to date at that moment and not
    // only after a later refresh. The flag also catches a callback that never comes.
    events->PurchaseEvent(id, static_cast<Payment>(5), [&](bool succeeded) {
        isEntered = succeeded && event()->isRegistered && services.Profile->ProfileDescription().tickets == 2;
    });
    client.Run(1);
    EXPECT_TRUE(isEntered);
    // Index 1 needs an event that offers at least two decks; at() throws otherwise.
    events->SelectExplicitDeck(id, event()->explicitDecks.at(1),
                               [&](bool succeeded) { EXPECT_TRUE(succeeded && event()->HasValidDeckSelection()); });
    client.Run(1);

    // MaxWins wins end the run. They go into the backend alone, so readyToFinalizeRun can turn
    // true on the client only after the Refresh below.
    for (int i = 0; i < LocalServer::EventStanding::MaxWins; i++)
        LocalServer::EventRuns::AddMatch(client.Backend, services.AuthData()->ouid, LocalServer::Outcome::Won);
    events->Refresh();
    client.Run(1);
    EXPECT_TRUE(event()->readyToFinalizeRun);
    // The reward must already be listed when the callback comes, although it belongs to another
    // service than the event.
    events->FinalizeEventRun(id, [&](bool succeeded) {
        EXPECT_TRUE(succeeded);
        EXPECT_EQ(services.Rewards->RewardDescriptions().at(0).source, RewardSource::EventWins);
    });
    client.Run(1);
    EXPECT_EQ(event()->totalCompletedRuns, 1);

    // Stays empty if no answer comes, and the ASSERT below then ends the test before the page is
    // read.
    std::optional<GetEventLeaderboardResponse> page;
    events->GetEventLeaderboard(id, 0, 10, [&](const auto& answer) { page = answer; });
    client.Run(1);
    ASSERT_TRUE(page);
    EXPECT_EQ(page->list.at(0).rank, 1);
    EXPECT_GE(page->userPage, 0);
}

// The player enters, wins, leaves the event for the other kind, comes back under the same id and
// wins again. The second visit must not give a second entry on the leaderboard.
TEST(Events, OneThatComesBackInItsWeekListsEachPlayerOnce) {
    ClientWithContent client;
    auto events = client.SignOn().Events;
    client.Run(1);
    const int64_t id = events->EventDescription()->eventId;
    const std::string& ouid = ServicesManager::Instance()->AuthData()->ouid;
    // The second of running between the entry and the wins lets the purchase reach the backend, so
    // that there is a run to which AddMatch can add.
    auto play = [&] {
        events->PurchaseEvent(id, Payment::Tickets, [](bool succeeded) { EXPECT_TRUE(succeeded); });
        client.Run(1);
        // Enough for the first page on each day of the week.
        for (int i = 0; i < LocalServer::EventStanding::MaxWins; i++)
            LocalServer::EventRuns::AddMatch(client.Backend, ouid, LocalServer::Outcome::Won);
    };
    play();
    // Another kind takes the place of the first event, which is then finalized by the id that was
    // kept from before.
    LocalServer::EventRuns::ChooseKind(client.Backend, WithOwnDecks);
    events->Refresh();
    client.Run(1);
    events->FinalizeEvent(id, [](bool succeeded) { EXPECT_TRUE(succeeded); });
    client.Run(1);
    LocalServer::EventRuns::ChooseKind(client.Backend, WithGivenDecks);
    events->Refresh();
    client.Run(1);
    play();

    std::optional<GetEventLeaderboardResponse> page;
    events->GetEventLeaderboard(id, 0, 100, [&](const auto& answer) { page = answer; });
    client.Run(1);
    ASSERT_TRUE(page);
    // Entries are found by the shown name, so the count of 1 relies on nobody else on the page
    // bearing that name.
    const std::string name = LocalServer::Accounts::ShownName(client.Backend.AccountOf(ouid));
    EXPECT_EQ(std::ranges::count(page->list, name, &GetEventLeaderboardResponse::Entry::nickname), 1);
}

TEST(Events, ALostDeckIsThereAgainAfterTheNextSignOn) {
    ClientWithContent client;
    LocalServer::EventRuns::ChooseKind(client.Backend, WithOwnDecks);
    // Looks into the backend rather than at the client, after a second for calls under way. The
    // deck's id is read anew each time, since a rebuilt deck may have another one.
    auto builtDeck = [&] {
        client.Run(1);
        const LocalServer::PlayerDecks decks(client.Backend, ServicesManager::Instance()->AuthData()->ouid);
        return decks.Find(ServicesManager::Instance()->Events->EventDescription()->builtDeckId);
    };
    auto events = client.SignOn().Events;
    client.Run(1);
    events->PurchaseEvent(events->EventDescription()->eventId, Payment::Gold,
                          [](bool succeeded) { EXPECT_TRUE(succeeded); });
    ASSERT_TRUE(builtDeck());
    // Takes the deck away behind the client's back. The restart and the new sign-on are then what
    // must bring it back.
    LocalServer::PlayerDecks(client.Backend, ServicesManager::Instance()->AuthData()->ouid).Remove(builtDeck()->id);
    ServicesManager::Instance()->OnRebootApplication();
    client.SignOn();
    EXPECT_TRUE(builtDeck());
}

TEST(Events, LetThePlayerChooseAnewWhenTheDeckIsNoMore) {
    ClientWithContent client;
    auto events = client.SignOn().Events;
    client.Run(1);
    // A copy, because the id is still needed after the restart, when the data of the first sign-on
    // may be gone.
    const std::string ouid = ServicesManager::Instance()->AuthData()->ouid;
    events->PurchaseEvent(events->EventDescription()->eventId, Payment::Gold,
                          [](bool succeeded) { EXPECT_TRUE(succeeded); });
    client.Run(1);
    events->SelectExplicitDeck(events->EventDescription()->eventId, events->EventDescription()->explicitDecks.at(0),
                               [](bool succeeded) { EXPECT_TRUE(succeeded); });
    client.Run(1);
    // One win with an allowed deck fixes the choice, so canChangeDeckNow is false until the deck
    // is spoiled below.
    LocalServer::EventRuns::AddMatch(client.Backend, ouid, LocalServer::Outcome::Won);
    events->Refresh();
    client.Run(1);
    EXPECT_FALSE(events->EventDescription()->canChangeDeckNow);

    constexpr int32_t NoDeckOfTheEvent = 1;
    // The account now points to a deck that the event does not offer. In spite of the win the
    // player must be free to choose, and the old choice must not count as valid.
    client.Backend.ChangeAccount(ouid).event.deck = NoDeckOfTheEvent;
    ServicesManager::Instance()->OnRebootApplication();
    client.SignOn();
    client.Run(1);
    EXPECT_TRUE(events->EventDescription()->canChangeDeckNow);
    EXPECT_FALSE(events->EventDescription()->HasValidDeckSelection());
}

// Here the deck that the player has to build is still empty.
TEST(Events, LetThePlayerMendADeckThatIsNotAllowed) {
    ClientWithContent client;
    LocalServer::EventRuns::ChooseKind(client.Backend, WithOwnDecks);
    auto events = client.SignOn().Events;
    client.Run(1);
    events->PurchaseEvent(events->EventDescription()->eventId, Payment::Gold,
                          [](bool succeeded) { EXPECT_TRUE(succeeded); });
    client.Run(1);
    LocalServer::EventRuns::AddMatch(client.Backend, ServicesManager::Instance()->AuthData()->ouid,
                                     LocalServer::Outcome::Won);
    events->Refresh();
    client.Run(1);
    // The win is counted and would normally fix the deck, as in the test before. The empty deck
    // breaks the rules, so it stays open to changes.
    EXPECT_EQ(events->EventDescription()->totalWins, 1);
    EXPECT_TRUE(events->EventDescription()->canChangeDeckNow);
}

TEST(Events, RefuseWhatCannotBeDoneNow) {
    ClientWithContent client;
    // Starts the services without signing on, for the first refusal below.
    auto events = client.StartServices().Events;
    Texts heard;
    // The callback outlives this call, so it holds its own copy of the name; the list is shared by
    // reference and shows the order of the answers.
    auto hear = [&](std::string name) {
        return [&heard, name](bool succeeded) { heard.push_back(name + (succeeded ? " done" : " refused")); };
    };
    events->FinalizeEvent(1, hear("signed out"));
    client.SignOn();
    client.Run(1);
    events->PurchaseEvent(events->EventDescription()->eventId, Payment::Gold, hear("entry"));
    // Sent while the entry is still under way. It is refused before the entry is answered, which
    // is why "second refused" stands ahead of "entry done" in the expected list.
    events->PurchaseEventRun(1, Payment::Gold, hear("second"));
    client.Run(1);
    events->FinalizeEvent(1, hear("over"));
    client.Run(1);
    EXPECT_EQ(heard, (Texts{"signed out refused", "second refused", "entry done", "over refused"}));
    EXPECT_EQ(client.Player.Seen.back(), "unavailable Events");
}

TEST(Events, TakeTurnsWeekByWeek) {
    using LocalServer::WeeklyEvent;
    ClientWithBackend client;
    // Makes the kind current and returns the event that this gives, so the list below holds one
    // event of each kind.
    auto offer = [&](const char* kind) {
        LocalServer::EventRuns::ChooseKind(client.Backend, kind);
        return WeeklyEvent::Current(client.Backend);
    };
    const WeeklyEvent before[] = {offer(WithOwnDecks), offer(WithGivenDecks)};
    auto isOn = [&](WeeklyEvent event) { return event.IsOn(client.Backend); };
    EXPECT_FALSE(std::ranges::all_of(before, isOn));
    const WeeklyEvent first = offer("");
    EXPECT_TRUE(std::ranges::all_of(before, isOn)) << "A run was broken off.";

    // That is 604,800 seconds. A whole week leads to the same weekday and hour, so the result does
    // not depend on when the test runs.
    constexpr double SecondsPerWeek = 7 * 86'400;
    client.SetClocksForward(SecondsPerWeek);
    EXPECT_TRUE(std::ranges::none_of(before, isOn));
    EXPECT_NE(WeeklyEvent::Current(client.Backend).Kind().Name, first.Kind().Name);
}

TEST(Events, AskForTheRankEveryTenSeconds) {
    ClientWithContent client;
    // The hash 3 is listed twice, so three entries give a lookup of two.
    client.Http.Answer("GET", "/Events/fetch", {.Body = R"({"eventDescription": {"eventId": 7, "ranking": 50,
                       "secondsUntilEndTime": 100, "allowedCardTypeHashes": [3, 3, 4]}})"});
    // The first answer is for event 6 while the player is in event 7, so its rank 1 must be
    // ignored and 50 stays. The second one fits and brings 40.
    client.Http.Answer("POST", "/Events/getEventLeaderboardRank",
                       {{.Body = R"({"eventId": 6, "ranking": 1})"}, {.Body = R"({"eventId": 7, "ranking": 40})"}});
    auto events = client.SignOn().Events;
    client.Run(1);
    auto event = events->EventDescription();
    EXPECT_EQ(event->AllowedCardTypeHashesLookup().size(), 2u);
    auto calls = [&] { return client.Calls(EndpointType::Events, "getEventLeaderboardRank").size(); };
    // Asked after 1 second, again after 4, and again after 11.5. The second comes too early and
    // sends nothing; the third is 10.5 seconds behind the first and goes out. At 12.5 seconds
    // about 88 of the 100 are left.
    events->UpdateEventLeaderboardRank();
    client.Run(3);
    events->UpdateEventLeaderboardRank();
    client.Run(6.5);
    EXPECT_EQ(calls(), 1u);
    EXPECT_EQ(event->ranking, 50);
    client.Run(1);
    events->UpdateEventLeaderboardRank();
    client.Run(1);
    EXPECT_EQ(calls(), 2u);
    EXPECT_EQ(event->ranking, 40);
    EXPECT_NEAR(event->SecondsUntilEnd(), 88, 1);
}

TEST(Events, TheirRulesHoldForTheDeckThatWasBuiltForThem) {
    // The rules come with the event and the deck with the inventory, so they must meet whichever
    // answer arrives first.
    for (bool isInventoryFirst : {true, false}) {
        ClientWithContent client;
        client.Http.Answer("GET", "/Inventory/list_v2", {.Body = R"({"inventory": {"decks": [{"id": 5},
                           {"id": 6, "eventId": 7, "isValid": true}]}})"});
        client.Http.Answer("GET", "/Events/fetch",
                           {.Body = R"({"eventDescription": {"eventId": 7, "builtDeckId": 6,
                           "allowedCardTypeHashes": [3], "maxCardTypeCopiesAllowed": 1, "minDeckSizeOverride": 30}})",
                            .Delay = isInventoryFirst ? 3.0 : 0});
        ServicesManager& services = client.SignOn();
        // After 0.1 seconds the event's answer, delayed by 3, is still on its way when the
        // inventory is refreshed. The 5 seconds afterwards are enough for both.
        client.Run(isInventoryFirst ? 0.1 : 1);
        services.Inventory->Refresh();
        client.Run(5);
        const auto& decks = services.Inventory->InventoryDescription()->decks;
        // Deck 5 belongs to no event and gets no rules; deck 6 names event 7 and takes over all
        // three.
        EXPECT_FALSE(decks.at(0)->eventDeckAllowedCardTypes);
        EXPECT_TRUE(decks.at(1)->eventDeckAllowedCardTypes->contains(3));
        EXPECT_EQ(decks.at(1)->maxCardTypeCopiesAllowed, 1);
        EXPECT_EQ(decks.at(1)->minDeckSizeOverride, 30);
        EXPECT_TRUE(services.Events->EventDescription()->HasValidDeckSelection());
        // The event keeps no verdict of its own: a change to the deck in the inventory shows at
        // once in HasValidDeckSelection.
        decks.at(1)->isValid = false;
        EXPECT_FALSE(services.Events->EventDescription()->HasValidDeckSelection());
    }
}
