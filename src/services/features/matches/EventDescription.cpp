/*
 * Answers questions about an event from its record: how long until its moments, and whether the
 * player has a deck for it. SetReceived has to come first, because the countdowns start from the
 * time it notes and the lookup of allowed cards is empty until then. The question about the deck
 * is answered from the record alone for presets, and with the help of the inventory for built
 * decks.
 */
#include "services/features/matches/EventDescription.h"

#include "services/core/ServicesManager.h"
#include "services/features/collection/Inventory.h"

DESCRIBE(EventDescriptionStruct::LanguageText, languageCode, title, shortDescription, longDescription);
DESCRIBE(EventDescriptionStruct::RewardTableEntry, cutoff, bundleTypeHash, numGold, numGems, numTickets,
         rewardContents);
DESCRIBE(EventDescriptionStruct::UserRun, runIndex, wins, losses, createTime, completedTime, readyToFinalize);
DESCRIBE(EventDescriptionStruct, eventId, eventKey, imageKey, status, requiresQualification, isSolo, allowDeckChanges,
         allowUnownedCards, allegianceDeckMode, deckSelectionType, costPerEntryTickets, costPerRunTickets,
         costPerEntryGold, costPerRunGold, maxAllowedRuns, maxGames, maxWins, maxLosses, minRunsForRanking,
         minGamesForRanking, maxRunsForRanking, maxGamesForRanking, scenarioTypeHash, maxCardTypeCopiesAllowed,
         minDeckSizeOverride, minDeckSizeTriOverride, maxManaCost, explicitDecks, deckRulesCardTypeWhitelists,
         deckRulesCardTypeBlacklists, deckRulesDisallowedAttributes, deckRulesDisallowedCosts,
         deckRulesAllowedCollections, deckRulesAllowedRarities, languages, rewardTableWins, rewardTableRanks,
         secondsUntilRegistrationStartTime, secondsUntilRegistrationEndTime, secondsUntilStartTime, secondsUntilEndTime,
         isRegistered, totalWins, totalLosses, totalRuns, totalCompletedRuns, ranking, hasIncompleteRun,
         readyToFinalizeRun, readyToFinalize, canChangeDeckNow, explicitDeckTypeHashSelected, builtDeckId,
         allowedCardTypeHashes, runs);

// The set is a copy: a later change to allowedCardTypeHashes does not reach it until this is
// called again, which also starts the countdowns anew.
void EventDescriptionStruct::SetReceived() {
    _receiveTime = DateTime::SteadyUtcNow();
    _allowedCardTypeHashesLookup = {allowedCardTypeHashes.begin(), allowedCardTypeHashes.end()};
}

// With 90 seconds at receipt, the result is 60 after 30 seconds and -10 after 100.
int32_t EventDescriptionStruct::SecondsUntil(int32_t secondsAtReceipt) const {
    return secondsAtReceipt - static_cast<int32_t>((DateTime::SteadyUtcNow() - _receiveTime).TotalSeconds());
}

// An id of 0 means that no deck was built, so it must not match a deck whose own id is still 0.
// The deck has to belong to this event as well.
bool EventDescriptionStruct::IsBuiltDeck(const InventoryDeck& deck) const {
    return builtDeckId != 0 && deck.id == builtDeckId && deck.eventId == eventId;
}

bool EventDescriptionStruct::HasValidDeckSelection() const {
    if (eventId == 0)
        return false;
    // Presets are not in the inventory, so this is decided before it is needed.
    if (IsExplicitDeckSelectionType())
        return explicitDeckTypeHashSelected != 0;
    const auto& inventory = ServicesManager::Instance()->Inventory;
    // False can also mean that the inventory is not ready yet, so the answer may change once it
    // is. A deck that was built but is not valid does not count.
    return inventory && inventory->IsReady() &&
           std::ranges::any_of(inventory->InventoryDescription()->decks,
                               [this](const Ptr<InventoryDeck>& deck) { return IsBuiltDeck(*deck) && deck->isValid; });
}
