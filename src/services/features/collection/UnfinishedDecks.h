#pragma once

#include <cstdint>
#include <functional>
#include <string>

// What a player who quits in the deck editor would leave behind.
struct UnfinishedDecks {
    // The one that is open has no card and would be deleted; 0 = none.
    int64_t EmptyDeckId = 0;
    std::string EmptyDeckName;
    bool HasUnsavedChanges = false;

    static UnfinishedDecks Find();
    // Waits for no answer: what does not arrive stays on the device.
    static void SaveChanges();
    static void Delete(int64_t deckId, std::function<void(bool success)> callback);
};
