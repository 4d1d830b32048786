#pragma once

#include <cstdint>
#include <string>

#include "engine/Routine.h"

// What a player who quits in the deck editor would leave behind.
struct UnfinishedDecks {
    // The one that is open has no card and would be deleted; 0 = none.
    int64_t EmptyDeckId = 0;
    std::string EmptyDeckName;
    bool HasUnsavedChanges = false;

    static UnfinishedDecks Find();
    // Waits for no answer: what does not arrive stays on the device.
    static void SaveChanges();
    static Ptr<AsyncOperation> Delete(int64_t deckId);
};
