#pragma once

#include "services/features/collection/InventoryDeck.h"
#include "services/features/matches/Arena.h"

struct ArenaClass;

// The deck of a run, and the class that it follows.
namespace ArenaDeck {

// So many cards are drafted before the first match.
inline constexpr int32_t InitialDeckSize_ = 30;

// None for a class that the content lacks.
Ptr<ArenaClass> FindClass(int32_t id);

// Counted, with the name and art of its class. Drafted cards need not be owned.
Ptr<InventoryDeck> Make(const ArenaClientInstance& run);

}  // namespace ArenaDeck
