/*
 * Plays fetches, saves, creations, deletions and a log-out against scripted backend replies, and
 * checks that the decks in memory survive failures and overlaps. Most tests set up a
 * `TestCollection`, queue the replies of an endpoint, call the inventory, and let time pass with
 * `Run` before they look at decks or recorded calls. Replies given as a list are used up in order,
 * so their order decides which attempt fails. A fetch replaces the deck objects, but changes that
 * the backend hasn't accepted must carry over to the new ones.
 */
#include "services/features/collection/Inventory.h"

#include <gtest/gtest.h>

#include "services/core/PubSub.h"
#include "tests/support/services/core/TestStartUp.h"
#include "tests/support/services/features/TestCollection.h"

namespace {

// The base card has to stand before its alternate: the same two in reverse order are one of the
// bad answers below.
const std::vector<TestCollection::Kind> Cards = {{.Name = "wolf"}, {.Name = "wolf in winter", .AlternateOf = "wolf"}};

}  // namespace

TEST(Inventory, IsFetchedDuringTheStartOnceContentIsThere) {
    ClientWithBackend client;
    TestStartUp start;
    client.Http.Answer("GET", "/Inventory/list_v2",
                       {{.Status = 500}, {.Body = TestCollection::Describe(Cards, {{"wolf"}})}});
    auto inventory = client.SignOn().Inventory;
    client.Run(10);
    EXPECT_FALSE(inventory->IsReady());
    // Ten seconds weren't enough without the configuration. The inventory becomes ready only once
    // this object exists and is marked as initialized.
    auto config = GameManager::Instance().Config = Make<GameConfiguration>();
    config->initialized = true;
    client.Run(1);
    EXPECT_TRUE(inventory->IsReady());
    client.Run(10);
    // The failed call and the one that succeeded: a 500 is tried again, but a good answer ends the
    // asking.
    EXPECT_EQ(client.Calls(EndpointType::Inventory, "list_v2").size(), 2u);
}

TEST(Inventory, IsReplacedByEachGoodAnswerOnly) {
    TestCollection player({Cards[0], Cards[1], {.Name = "bear"}});
    player.Load(Cards, {{"wolf", 2}});
    Ref<Inventory> inventory = player.Inventory;
    int refreshes = 0;
    // Registered after the first `Load`, so the counter starts with the answers that follow.
    PubSub::AddPushHandler("inventory_refresh", [&](auto&&...) { refreshes++; });
    EXPECT_EQ(inventory->InventoryDescription()->deckLimit, 3);
    EXPECT_EQ(player["wolf"].alternates.at(0), inventory->FindCardType(player.Id("wolf in winter")));
    // `Deck()` also opens the deck for editing, which the checks of the active deck after the last
    // `Load` build on.
    EXPECT_EQ(player.Deck().TotalCardsOwned(), 2);

    struct Case {
        ServerReply Answer;
        std::string Error;
    };
    // Two answers fail as a whole, by status or by `resultCode`, and log nothing. The other two
    // arrive well but describe cards that can't be used, which is logged. An empty `Error` stands
    // for the silent kind.
    const Case bad[] = {
        {{.Status = 500}, ""},
        {{.Body = R"({"resultCode": 3})"}, ""},
        {{.Body = TestCollection::Describe({Cards[1], Cards[0]})}, "Alternate card base type not found"},
        {{.Body = TestCollection::Describe({{.Name = "wolf", .Rarity = "common"}})}, "Unknown CardRarity: common"},
    };
    // Compared again after each bad answer: the description must be the very same object, not one
    // built anew.
    auto description = inventory->InventoryDescription();
    for (const Case& row : bad) {
        player.Http.Answer("GET", "/Inventory/list_v2", row.Answer);
        bool isAnswered = false;
        // The callback runs for bad answers too, so a caller that waits for it isn't left hanging.
        inventory->Refresh([&] { isAnswered = true; });
        player.Run(1);
        EXPECT_TRUE(isAnswered);
        EXPECT_EQ(inventory->InventoryDescription(), description);
        std::vector<std::string> errors = player.TakeErrors();
        EXPECT_EQ(errors.empty(), row.Error.empty());
        if (!errors.empty())
            EXPECT_NE(errors.back().find(row.Error), std::string::npos) << errors.back();
    }
    EXPECT_EQ(refreshes, 0);

    // The deck being edited is there again, and new cards are found.
    player.Load({Cards[0], {.Name = "bear"}}, {{"wolf"}, {"bear"}});
    EXPECT_EQ(refreshes, 1);
    // The active deck must be the object in the new description. If it were still the old one,
    // edits would go to a deck that the inventory no longer lists.
    EXPECT_EQ(inventory->GetActiveDeck(), inventory->InventoryDescription()->decks[0]);
    EXPECT_EQ(inventory->GetActiveDeck()->TotalCardsOwned(), 2);
    EXPECT_EQ(player["bear"].numRegularUsedInDeck, 1);
    EXPECT_FALSE(inventory->FindCardType(player.Id("wolf in winter")));
}

TEST(Inventory, ChangedDecksAreSaved) {
    TestCollection player(Cards);
    Ref<Inventory> inventory = player.Inventory;
    Ptr<Inventory::Deck> deck = inventory->InventoryDescription()->decks[1];
    std::vector<bool> answers;
    auto note = [&](bool success) { answers.push_back(success); };
    player.Http.Answer("POST", "/Inventory/saveDeck_v2", {{.Body = "{}"}, {.Body = "{}"}, {.Status = 500}});

    // This rename changes nothing, so the save below answers true at once, before any `Run`, and
    // sends no request.
    inventory->RenameDeck(8, "Other");
    inventory->SaveDeck(deck, note);
    EXPECT_EQ(answers, std::vector{true});
    EXPECT_TRUE(player.Calls(EndpointType::Inventory, "saveDeck_v2").empty());

    inventory->RenameDeck(8, "Pack");
    inventory->AddCardToDeck(8, player["wolf"], {.isPremium = true});
    inventory->SaveDeck(deck, note);
    // Too late for this save.
    inventory->SetArtTypeHash(8, 5);
    player.Run(0.5);
    EXPECT_EQ(player.Calls(EndpointType::Inventory, "saveDeck_v2").at(0)["cards"][0]["numPremium"], JsonValue(1));
    // The saved deck moved from the second place to the first. It is still dirty, because the art
    // was changed after the request had been put together; a second save is needed to send that.
    EXPECT_EQ(inventory->InventoryDescription()->decks[0], deck);
    EXPECT_TRUE(deck->isDirty);
    inventory->SaveDeck(deck, note);
    player.Run(0.5);
    EXPECT_FALSE(deck->isDirty);

    // What the backend refuses outlasts the next fetch, until the player undoes it.
    inventory->RenameDeckLocKey(8, "deck.defaultName");
    inventory->SaveDeck(deck, note);
    player.Run(0.5);
    EXPECT_EQ(answers, (std::vector{true, true, true, false}));
    // The active deck is now another object that carries the unsaved name. Pointers from before a
    // fetch shouldn't be used to reach the current deck.
    EXPECT_NE(inventory->GetActiveDeck(), deck);
    EXPECT_EQ(inventory->GetActiveDeck()->displayName, "deck.defaultName");
    // Undoing goes back to the last save that the backend accepted, so the name is Pack again.
    inventory->UndoChanges(8);
    EXPECT_EQ(inventory->GetActiveDeck()->displayName, "Pack");
}

TEST(Inventory, AFetchDuringASaveDoesNotBringTheOldDeckBack) {
    TestCollection player(Cards);
    Ref<Inventory> inventory = player.Inventory;
    // The delay keeps the save under way while `Load` fetches a deck that doesn't have the added
    // wolf yet.
    player.Http.Answer("POST", "/Inventory/saveDeck_v2", {.Body = "{}", .Delay = 2});
    player.Add("wolf");
    inventory->SaveDeck(inventory->GetActiveDeck(), [](bool) {});
    player.Load(Cards);
    player.Run(2);
    EXPECT_EQ(inventory->GetActiveDeck(), inventory->InventoryDescription()->FindDeck(7));
    EXPECT_EQ(player.Deck().TotalCardsOwned(), 1);
}

TEST(Inventory, SendsWhatAClosedDeckLacksUntilItArrives) {
    TestCollection player(Cards);
    player.Http.Answer("POST", "/Inventory/saveDeck_v2", {{.Status = 500}, {.Status = 500}, {.Body = "{}"}});
    // The fetch that succeeds describes the deck without the wolf. The card must outlast that
    // answer, or the retries would send an empty deck.
    player.Http.Answer("GET", "/Inventory/list_v2", {{.Status = 500}, {.Body = TestCollection::Describe(Cards)}});
    player.Add("wolf");
    player.Run(10);
    EXPECT_TRUE(player.Calls(EndpointType::Inventory, "saveDeck_v2").empty()) << "The player may still undo it.";
    // Closing is what allows sending without a call to `SaveDeck`. The first attempt follows
    // within a second, and the two failures are repeated until the third attempt is accepted,
    // which clears `isDirty`.
    player.Inventory->CloseDeck();
    player.Run(1);
    EXPECT_EQ(player.Calls(EndpointType::Inventory, "saveDeck_v2").size(), 1u);
    player.Run(20);
    EXPECT_EQ(player.Calls(EndpointType::Inventory, "saveDeck_v2").size(), 3u);
    EXPECT_FALSE(player.Deck().isDirty);
    EXPECT_EQ(player.Deck().TotalCardsOwned(), 1);
}

TEST(Inventory, DecksAreMadeAndDeleted) {
    TestCollection player(Cards);
    Ref<Inventory> inventory = player.Inventory;
    auto description = inventory->InventoryDescription();
    // Refers to the list inside the description held above, so the checks below see decks that are
    // added to and removed from it in place.
    auto& decks = description->decks;
    std::string heard;
    auto note = [&](bool success) { heard += success ? "yes " : "no "; };
    player.Http.Answer("POST", "/Inventory/createDeck", {.Body = R"({"deckId": 9})"});
    player.Http.Answer("POST", "/Inventory/deleteDeck", {{.Body = "{}"}, {.Status = 500}});

    inventory->CreateDeck("deck.defaultName", [&](bool success, int64_t id) {
        note(success);
        // The new deck must already be in the list, at its end, when the callback runs.
        EXPECT_EQ(decks.back()->id, id);
    });
    player.Run(0.5);
    inventory->DeleteDeck(decks.back(), note);
    player.Run(0.5);
    EXPECT_EQ(decks.size(), 2u);
    // The backend refuses this one, so the deck has to stay and the count remains two.
    inventory->DeleteDeck(decks.back(), note);
    player.Run(0.5);
    EXPECT_EQ(decks.size(), 2u);
    EXPECT_EQ(heard, "yes yes no ");
}

TEST(Inventory, ACopyHasTheCardsOfItsDeck) {
    TestCollection player(Cards, {{"wolf", 2}});
    Ref<Inventory> inventory = player.Inventory;
    const Ptr<Inventory::Deck> deck = inventory->InventoryDescription()->decks[0];
    std::string heard;
    auto note = [&](bool success) { heard += success ? "yes " : "no "; };
    player.Http.Answer("POST", "/Inventory/createDeck", {{.Body = R"({"deckId": 10})"}, {.Status = 500}});
    player.Http.Answer("POST", "/Inventory/saveDeck_v2", {.Body = "{}"});

    // A copy takes two requests: `createDeck` provides the id, here 10, and `saveDeck_v2` then
    // sends the cards under it. When the first is refused, as in the second copy below, the whole
    // copy is reported as failed.
    inventory->CopyDeck(deck, "Twin", note);
    player.Run(0.5);
    JsonValue saved = player.Calls(EndpointType::Inventory, "saveDeck_v2").at(0);
    EXPECT_EQ(saved["id"], JsonValue(10));
    EXPECT_EQ(saved["cards"][0]["numRegular"], JsonValue(2));
    inventory->CopyDeck(deck, "Twin", note);
    player.Run(0.5);
    EXPECT_EQ(heard, "yes no ");
}

TEST(Inventory, AFetchDuringACopyDoesNotEmptyIt) {
    TestCollection player(Cards, {{"wolf", 2}});
    Ref<Inventory> inventory = player.Inventory;
    player.Http.Answer("POST", "/Inventory/createDeck", {.Body = R"({"deckId": 8})"});
    player.Http.Answer("POST", "/Inventory/saveDeck_v2", {{.Status = 0}, {.Body = "{}"}});
    // The backend will give the copy the id 8, so the deck that has it now makes room. The later
    // `Load` describes a deck 8 again, which then stands for the copy as the backend knows it.
    inventory->InventoryDescription()->RemoveDeck(8);
    inventory->CopyDeck(inventory->InventoryDescription()->decks[0], "Twin", [](bool) {});
    player.Run(0.5);
    // The backend has the new deck without its cards.
    player.Load(Cards, {{"wolf", 2}});
    player.Run(2);
    // Each attempt is checked, not just the last: a repeat built from the fetched, empty deck
    // would wipe out the copy's cards.
    const std::vector<JsonValue> saves = player.Calls(EndpointType::Inventory, "saveDeck_v2");
    EXPECT_GT(saves.size(), 1u) << "The first was lost.";
    for (const JsonValue& saved : saves)
        EXPECT_EQ(saved["cards"][0]["numRegular"], JsonValue(2));
}

TEST(Inventory, DiscardedChangesAreGoneAlsoWhenTheyHadArrived) {
    TestCollection player(Cards, {{"wolf", 2}});
    Ref<Inventory> inventory = player.Inventory;
    // The client gets a 500 although the change was stored, as the fetch with three wolves shows.
    player.Http.Answer("POST", "/Inventory/saveDeck_v2", {{.Status = 500}, {.Body = "{}"}});
    player.Add("wolf");
    inventory->SaveDeck(inventory->GetActiveDeck(), [](bool) {});
    player.Run(0.5);
    player.Load(Cards, {{"wolf", 3}});
    // The edit started from two wolves, so undoing leads back to two and not to the three that
    // were fetched. The backend still has three, so closing the deck must send the two.
    inventory->UndoChanges(7);
    EXPECT_EQ(player.Deck().TotalCardsOwned(), 2);
    inventory->CloseDeck();
    player.Run(5);
    EXPECT_EQ(player.Calls(EndpointType::Inventory, "saveDeck_v2").back()["cards"][0]["numRegular"], JsonValue(2));
}

TEST(Inventory, TellsTheBackendWhichCardsWereSeen) {
    std::vector<TestCollection::Kind> cards;
    for (int i = 0; i < 25; i++)
        cards.push_back({.Name = "card " + std::to_string(i)});
    TestCollection player(cards);
    player.Http.Answer("POST", "/Inventory/setSeens", {.Body = "{}"});
    for (const auto& card : cards) {
        player[card.Name].MarkSeen(true);
        // Marking the same card twice must not make a second entry: 50 marks lead to 25 entries.
        player[card.Name].MarkSeen(true);
    }
    // A fetch in between forgets none.
    player.Load(cards);
    // The fetched answer doesn't have the mark yet, so it has to be carried over from before.
    EXPECT_TRUE(player["card 0"].premiumSeen);
    player.Run(5);
    // Entries go out in batches of at most ten with a pause between them: one batch within five
    // seconds, and all 25 as 10, 10 and 5 after the longer wait.
    EXPECT_EQ(player.Calls(EndpointType::Inventory, "setSeens").size(), 1u);
    player.Run(30);
    std::vector<size_t> sizes;
    for (const JsonValue& call : player.Calls(EndpointType::Inventory, "setSeens"))
        sizes.push_back(call["entries"].Size());
    EXPECT_EQ(sizes, (std::vector<size_t>{10, 10, 5}));
    EXPECT_EQ(player.Calls(EndpointType::Inventory, "setSeens")[0]["entries"][0],
              JsonValue::Parse(R"({"cardTypeHash": )" + std::to_string(player.Id("card 0")) +
                               R"(, "isPremium": true, "isRegular": false})"));
}

TEST(Inventory, IsGoneAfterALogOut) {
    TestCollection player(Cards, {{"wolf"}});
    player.Deck();
    player.Http.Answer("POST", "/Inventory/createDeck", {.Body = R"({"deckId": 9})"});
    int answers = 0;
    // Still unanswered when the log-out comes. Its callback must run exactly once, and the late
    // answer must not bring the inventory back.
    player.Inventory->CreateDeck("Late", [&](bool, int64_t) { answers++; });
    ServicesManager::Instance()->OnRebootApplication();
    EXPECT_FALSE(player.Inventory->IsReady());
    EXPECT_FALSE(player.Inventory->GetActiveDeck());
    player.Run(5);
    EXPECT_EQ(answers, 1);
    EXPECT_FALSE(player.Inventory->IsReady());
}
