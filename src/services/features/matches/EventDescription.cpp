#include "services/features/matches/EventDescription.h"

#include "engine/GameTime.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/Inventory.h"

DESCRIBE(EventDescriptionStruct::LanguageText) {
    FIELD(languageCode);
    FIELD(title);
    FIELD(shortDescription);
    FIELD(longDescription);
}

DESCRIBE(EventDescriptionStruct::RewardTableEntry) {
    FIELD(cutoff);
    FIELD(bundleTypeHash);
    FIELD(numGold);
    FIELD(numGems);
    FIELD(numTickets);
    FIELD(rewardContents);
}

DESCRIBE(EventDescriptionStruct::UserRun) {
    FIELD(runIndex);
    FIELD(wins);
    FIELD(losses);
    FIELD(createTime);
    FIELD(completedTime);
    FIELD(readyToFinalize);
}

DESCRIBE(EventDescriptionStruct) {
    FIELD(eventId);
    FIELD(eventKey);
    FIELD(imageKey);
    FIELD(status);
    FIELD(requiresQualification);
    FIELD(isSolo);
    FIELD(allowDeckChanges);
    FIELD(allowUnownedCards);
    FIELD(allegianceDeckMode);
    FIELD(deckSelectionType);
    FIELD(costPerEntryTickets);
    FIELD(costPerRunTickets);
    FIELD(costPerEntryGold);
    FIELD(costPerRunGold);
    FIELD(maxAllowedRuns);
    FIELD(maxGames);
    FIELD(maxWins);
    FIELD(maxLosses);
    FIELD(minRunsForRanking);
    FIELD(minGamesForRanking);
    FIELD(maxRunsForRanking);
    FIELD(maxGamesForRanking);
    FIELD(scenarioTypeHash);
    FIELD(maxCardTypeCopiesAllowed);
    FIELD(minDeckSizeOverride);
    FIELD(minDeckSizeTriOverride);
    FIELD(maxManaCost);
    FIELD(explicitDecks);
    FIELD(deckRulesCardTypeWhitelists);
    FIELD(deckRulesCardTypeBlacklists);
    FIELD(deckRulesDisallowedAttributes);
    FIELD(deckRulesDisallowedCosts);
    FIELD(deckRulesAllowedCollections);
    FIELD(deckRulesAllowedRarities);
    FIELD(languages);
    FIELD(rewardTableWins);
    FIELD(rewardTableRanks);
    FIELD(secondsUntilRegistrationStartTime);
    FIELD(secondsUntilRegistrationEndTime);
    FIELD(secondsUntilStartTime);
    FIELD(secondsUntilEndTime);
    FIELD(isRegistered);
    FIELD(totalWins);
    FIELD(totalLosses);
    FIELD(totalRuns);
    FIELD(totalCompletedRuns);
    FIELD(ranking);
    FIELD(hasIncompleteRun);
    FIELD(readyToFinalizeRun);
    FIELD(readyToFinalize);
    FIELD(canChangeDeckNow);
    FIELD(explicitDeckTypeHashSelected);
    FIELD(builtDeckId);
    FIELD(allowedCardTypeHashes);
    FIELD(runs);
}

void EventDescriptionStruct::SetReceived() {
    _receiveTime = GameTime::RealSinceStart();
    _allowedCardTypeHashesLookup = {allowedCardTypeHashes.begin(), allowedCardTypeHashes.end()};
}

int32_t EventDescriptionStruct::SecondsUntil(int32_t secondsAtReceipt) const {
    return secondsAtReceipt - static_cast<int32_t>(GameTime::RealSinceStart() - _receiveTime);
}

bool EventDescriptionStruct::IsBuiltDeck(const InventoryDeck& deck) const {
    return builtDeckId != 0 && deck.id == builtDeckId && deck.eventId == eventId;
}

bool EventDescriptionStruct::HasValidDeckSelection() const {
    if (eventId == 0)
        return false;
    if (IsExplicitDeckSelectionType())
        return explicitDeckTypeHashSelected != 0;
    const auto& inventory = ServicesManager::Instance()->Inventory;
    return inventory && inventory->IsReady() &&
           std::ranges::any_of(inventory->InventoryDescription()->decks,
                               [this](const Ptr<InventoryDeck>& deck) { return IsBuiltDeck(*deck) && deck->isValid; });
}
