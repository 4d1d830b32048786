/*
 * Looks in the player's collection for decks that still need attention, and deletes one by its id.
 * Both ways go through Collection, so until the collection is ready nothing is found and a
 * deletion fails.
 */
#include "ui/settings/UnfinishedDecks.h"

#include <algorithm>

#include "services/core/ServicesManager.h"
#include "services/features/collection/Inventory.h"

// None until the collection is here.
static Ref<Inventory> Collection() {
    auto services = ServicesManager::Instance();
    return services && services->Inventory && services->Inventory->IsReady() ? services->Inventory : nullptr;
}

UnfinishedDecks UnfinishedDecks::Find() {
    auto collection = Collection();
    if (!collection)
        return {};
    const Ptr<InventoryDeck>& active = collection->GetActiveDeck();
    // An empty active deck comes first: then the other decks are not searched and
    // HasUnsavedChanges is left unset. Locked decks count in neither search.
    if (active && !active->isLocked && active->TotalCardsWithGhosted() == 0)
        return {.EmptyDeckId = active->id, .EmptyDeckName = active->DisplayName()};
    return {.HasUnsavedChanges =
                std::ranges::any_of(collection->InventoryDescription()->decks,
                                    [](const Ptr<InventoryDeck>& deck) { return deck->isDirty && !deck->isLocked; })};
}

void UnfinishedDecks::Delete(int64_t deckId, std::function<void(bool success)> callback) {
    auto collection = Collection();
    Ptr<InventoryDeck> deck = collection ? collection->InventoryDescription()->FindDeck(deckId) : nullptr;
    // A missing collection and an unknown id end alike, and the callback runs before Delete
    // returns.
    if (!deck)
        return callback(false);
    collection->DeleteDeck(deck, std::move(callback));
}
