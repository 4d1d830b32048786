/*
 * Plays as a signed-on client against the local backend and checks that both agree on what a new
 * player owns. The first test takes one deck through copying, renaming, saving, selling and
 * deleting, and its order matters: later steps use the decks and gems that earlier ones have left.
 * Answers come through callbacks while client.Run lets time pass, so a Run stands between a
 * request and the look at its result. The second test does the same for titles and avatars.
 */
#include <gtest/gtest.h>

#include "config/GameManager.h"
#include "engine/device/Clipboard.h"
#include "services/features/collection/Crafting.h"
#include "services/features/collection/GenericInventory.h"
#include "services/features/collection/Inventory.h"
#include "services/features/progress/Profile.h"
#include "tests/support/localserver/ClientWithBackend.h"

// A new player of the backend of this machine, with the cards that the client ships.
TEST(ShippedCollection, CanBePlayedWith) {
    ClientWithBackend client;
    GameManager::Instance().InitializeForSim();
    GameManager::Instance().Config->initialized = true;
    ServicesManager& services = client.SignOn();
    Ref<Inventory> inventory = services.Inventory;
    auto fetch = [&] {
        for (ServiceEnum service : {ServiceEnum::Inventory, ServiceEnum::Profile})
            services.RefreshService(service);
        client.Run(1);
        return inventory->InventoryDescription();
    };
    std::string heard;
    // Gathers the answers in the order they come, to be compared at the end: yes for the new deck,
    // yes for the saved twin, yes for the crafting, no for the impossible deck, yes for the
    // deletion.
    auto note = [&](bool success) { heard += success ? "yes " : "no "; };

    auto description = fetch();
    ASSERT_EQ(description->decks.size(), 4u);
    EXPECT_TRUE(description->decks.back()->isLocked);
    EXPECT_GT(description->cardTypes.size(), 200u);
    EXPECT_EQ(inventory->CodeToHashLookup().size(), description->cardTypes.size());
    // The last of the four decks is the locked one, so the check for validity stops at three.
    for (const auto& deck : std::span(description->decks).first(3)) {
        EXPECT_TRUE(deck->isValid) << deck->displayName;
        // Both sides follow the same rules.
        inventory->GetCardTypesForDeck(deck->id);
        EXPECT_TRUE(deck->isValid) << deck->displayName;
    }

    // A new deck from the code of another.
    EXPECT_TRUE(inventory->ExportDeckToClipboard(*description->decks[0]));
    inventory->CreateDeck("deck.defaultName", [&](bool success, int64_t id) {
        note(success);
        inventory->GetCardTypesForDeck(id);
    });
    client.Run(1);
    EXPECT_TRUE(inventory->ImportDeckFromClipboard());
    auto deck = inventory->GetActiveDeck();
    EXPECT_EQ(deck->TotalCardsOwned(), 50);
    inventory->RenameDeck(deck->id, "Twin");
    inventory->SaveDeck(deck, note);
    client.Run(1);
    description = fetch();
    EXPECT_EQ(description->decks[0]->DisplayName(), "Twin");
    EXPECT_TRUE(description->decks[0]->isValid);

    // One of its cards becomes gems, and the deck is too small.
    Ref<Crafting> crafting = services.Crafting;
    Ptr<Inventory::CardType> sold = inventory->FindCardType(description->decks[0]->cards[0].typeHash);
    // Gems and copies are noted before the loop, so the expected sum doesn't depend on what
    // selling does to the shared card type. Two copies at 5 gems would have to bring 10.
    const int32_t gems = services.Profile->ProfileDescription().gems;
    const int32_t copies = sold->numRegular;
    crafting->SetCardType(sold);
    while (crafting->CanSellCard())
        crafting->Sell();
    crafting->FinalizeCrafting(note);
    client.Run(1);
    EXPECT_EQ(services.Profile->ProfileDescription().gems, gems + copies * sold->SellPriceGems);
    EXPECT_FALSE(inventory->InventoryDescription()->decks[0]->isValid);

    // What no honest client asks for.
    deck = inventory->InventoryDescription()->decks[0];
    // The count is written straight into the deck, past the inventory's own methods, so the dirty
    // flag has to be set by hand too.
    deck->cards[0].numRegular = 99;
    deck->isDirty = true;
    inventory->SaveDeck(deck, note);
    client.Run(1);
    inventory->DeleteDeck(inventory->InventoryDescription()->decks[0], note);
    client.Run(1);
    // Four decks at first, one made from the code and one deleted: 4 + 1 - 1 = 4.
    EXPECT_EQ(fetch()->decks.size(), 4u);
    EXPECT_EQ(heard, "yes yes yes no yes ");
}

TEST(ShippedCollection, HasAvatarsToChooseFrom) {
    ClientWithBackend client;
    Ref<GenericInventory> looks = client.SignOn().GenericInventory;
    auto fetch = [&] {
        looks->Refresh();
        client.Run(1);
    };
    fetch();
    EXPECT_EQ(looks->GetSelected("title"), "title_newcomer");
    looks->SetSelected("avatar", "hillfolk_smith",
                       [&](const auto& answer) { EXPECT_EQ(answer.resultCode, ResultCode::Ok); });
    client.Run(1);
    // Fetched again, so that the choice is read after a round trip to the backend and not just
    // from what SetSelected left in the client.
    fetch();
    EXPECT_EQ(looks->GetSelected("avatar"), "hillfolk_smith");
}
