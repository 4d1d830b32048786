#pragma once

#include <set>

#include "engine/Routine.h"
#include "services/features/collection/InventoryDeck.h"

// Fills a deck up to its minimum size: first creatures of rising costs, then actions, items and supports in balance,
// then whatever fits.
namespace DeckFinisher {

using Colors = std::set<ColorSubType>;

bool CardContainsInvalidColorForDeck(const Colors& colorTypesToBuildWith, const InventoryCardType& cardType);
Colors ColorsToBuildWith(const InventoryDeck& deck);
// Whether the collection seems to have enough for the inventory's active deck.
bool CanFinish(const Ptr<InventoryDeck>& deck, const Colors& colorTypesToBuildWith);

// Adds one card a frame to the inventory's active deck, and saves nothing. `findDeck` is asked anew in each frame,
// because a fetch replaces the record. The callbacks get the playable count, and whether the deck is complete.
Routine FinishDeck(std::function<Ptr<InventoryDeck>()> findDeck, Colors colorTypesToBuildWith,
                   std::function<void(int32_t)> onUpdateCallback, std::function<void(bool)> onFinishedCallback);

}  // namespace DeckFinisher
