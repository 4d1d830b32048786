/*
 * Looks for deck work that would be lost on quitting, and passes saving and deleting on to the
 * inventory. All three calls get the inventory through Collection, so as long as it is not ready,
 * nothing is found and nothing is saved.
 */
#include "services/features/collection/UnfinishedDecks.h"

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
    const Ptr<InventoryDeck>& open = collection->GetActiveDeck();
    // A deck of an event stays even without cards, because the event could not be played without it.
    if (open && open->eventId == 0 && !open->isLocked && open->TotalCardsWithGhosted() == 0)
        return {.EmptyDeckId = open->id, .EmptyDeckName = open->DisplayName()};
    // Reached only when no empty deck was reported, so a result holds either an empty deck or this
    // flag, never both. Locked decks do not count, even when they are changed.
    return {.HasUnsavedChanges =
                std::ranges::any_of(collection->InventoryDescription()->decks,
                                    [](const Ptr<InventoryDeck>& deck) { return deck->isDirty && !deck->isLocked; })};
}

void UnfinishedDecks::SaveChanges() {
    if (auto collection = Collection())
        collection->SaveChangedDecks();
}

// Without a ready collection the callback runs before this returns, so callers must be prepared
// for an answer at once.
void UnfinishedDecks::Delete(int64_t deckId, std::function<void(bool success)> callback) {
    if (auto collection = Collection())
        collection->DiscardDeck(deckId, std::move(callback));
    else
        callback(false);
}
