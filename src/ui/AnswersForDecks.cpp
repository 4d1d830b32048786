/*
 * Answers what other parts ask through LaterFloors about the collection and its decks. The
 * function pointers are filled while the static objects of the program are set up, and each answer
 * looks up the collection anew when it is asked. As long as there is none, the answer is an empty
 * or failed one.
 */
#include <algorithm>

#include "services/core/ServicesManager.h"
#include "services/features/Inventory.h"
#include "ui/LaterFloors.h"

// What settings and dialogs ask about the player's cards and decks.

namespace {

// None until the collection is here.
Ref<Inventory> Collection() {
    auto services = ServicesManager::Instance();
    return services && services->Inventory && services->Inventory->IsReady() ? services->Inventory : nullptr;
}

LaterFloors::Decks GetDecks() {
    auto collection = Collection();
    if (!collection)
        return {};
    // An empty active deck goes before unsaved changes: once it is found, no other deck is looked
    // at and HasUnsavedChanges keeps its default.
    const Ptr<InventoryDeck>& active = collection->GetActiveDeck();
    if (active && !active->isLocked && active->TotalCardsWithGhosted() == 0)
        return {.EmptyDeckId = active->id, .EmptyDeckName = active->DisplayName()};
    return {.HasUnsavedChanges =
                std::ranges::any_of(collection->InventoryDescription()->decks,
                                    [](const Ptr<InventoryDeck>& deck) { return deck->isDirty && !deck->isLocked; })};
}

void DeleteDeck(int64_t deckId, std::function<void(bool success)> callback) {
    auto collection = Collection();
    Ptr<InventoryDeck> deck = collection ? collection->InventoryDescription()->FindDeck(deckId) : nullptr;
    // Covers both a collection that is not ready and an id that it does not know. The callback
    // still runs, so the caller is not left waiting.
    if (!deck)
        return callback(false);
    collection->DeleteDeck(deck, std::move(callback));
}

// The value itself says nothing; its initialiser is there to run the assignments.
const bool answers = [] {
    LaterFloors::GetDecks = &GetDecks;
    LaterFloors::DeleteDeck = &DeleteDeck;
    LaterFloors::ExportCollectionToClipboard = [] {
        auto collection = Collection();
        return collection && collection->ExportCollectionToClipboard();
    };
    return true;
}();

}  // namespace
