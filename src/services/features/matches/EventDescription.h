#pragma once

#include <cstdint>
#include <string>
#include <unordered_set>
#include <vector>

#include "base/DateTime.h"
#include "base/Fields.h"
#include "base/Ptr.h"
#include "services/features/shop/ContentEntry.h"

struct InventoryDeck;

// A competition of limited time with rules of its own, and where the player stands in it.
struct EventDescriptionStruct : Record {
    DESCRIBED(EventDescriptionStruct, Record)

    struct LanguageText {
        DESCRIBED(LanguageText)

        std::string languageCode;
        std::string title;
        std::string shortDescription;
        std::string longDescription;
    };
    struct RewardTableEntry {
        DESCRIBED(RewardTableEntry)

        // The number of wins, or the rank, from which it is given.
        int32_t cutoff = 0;
        int32_t bundleTypeHash = 0;
        int32_t numGold = 0;
        int32_t numGems = 0;
        int32_t numTickets = 0;
        std::vector<ContentEntry> rewardContents;
    };
    struct UserRun {
        DESCRIBED(UserRun)

        int32_t runIndex = 0;
        int32_t wins = 0;
        int32_t losses = 0;
        int64_t createTime = 0;
        int64_t completedTime = 0;
        bool readyToFinalize = false;
    };

    // 0 stands for no event.
    int64_t eventId = 0;
    std::string eventKey;
    std::string imageKey;
    std::string status;

    // --- Rules ---

    bool requiresQualification = false;
    bool isSolo = false;
    // Players may change their deck between two matches of a run.
    bool allowDeckChanges = false;
    bool allowUnownedCards = false;
    // Decks have one attribute, and neutral cards.
    bool allegianceDeckMode = false;
    std::string deckSelectionType;

    // --- Costs and limits ---

    int32_t costPerEntryTickets = 0;
    int32_t costPerRunTickets = 0;
    int32_t costPerEntryGold = 0;
    int32_t costPerRunGold = 0;
    int32_t maxAllowedRuns = 0;
    int32_t maxGames = 0;
    int32_t maxWins = 0;
    int32_t maxLosses = 0;
    int32_t minRunsForRanking = 0;
    int32_t minGamesForRanking = 0;
    int32_t maxRunsForRanking = 0;
    int32_t maxGamesForRanking = 0;
    int32_t scenarioTypeHash = 0;
    int32_t maxCardTypeCopiesAllowed = 0;
    int32_t minDeckSizeOverride = 0;
    // The smallest size of decks with three attributes.
    int32_t minDeckSizeTriOverride = 0;
    int32_t maxManaCost = 0;

    // --- Decks; ids are those of content ---

    // Presets to choose from, instead of building a deck.
    std::vector<int32_t> explicitDecks;
    std::vector<int32_t> deckRulesCardTypeWhitelists;
    std::vector<int32_t> deckRulesCardTypeBlacklists;
    std::vector<std::string> deckRulesDisallowedAttributes;
    std::vector<int32_t> deckRulesDisallowedCosts;
    std::vector<int32_t> deckRulesAllowedCollections;
    std::vector<std::string> deckRulesAllowedRarities;

    // --- Texts and rewards ---

    std::vector<LanguageText> languages;
    std::vector<RewardTableEntry> rewardTableWins;
    std::vector<RewardTableEntry> rewardTableRanks;

    // --- When; counted from the moment when the record came in ---

    int32_t secondsUntilRegistrationStartTime = 0;
    int32_t secondsUntilRegistrationEndTime = 0;
    int32_t secondsUntilStartTime = 0;
    int32_t secondsUntilEndTime = 0;

    // --- Where the player stands ---

    bool isRegistered = false;
    int32_t totalWins = 0;
    int32_t totalLosses = 0;
    int32_t totalRuns = 0;
    int32_t totalCompletedRuns = 0;
    int64_t ranking = 0;
    bool hasIncompleteRun = false;
    bool readyToFinalizeRun = false;
    bool readyToFinalize = false;
    bool canChangeDeckNow = false;
    int32_t explicitDeckTypeHashSelected = 0;
    // The player's own deck for this event.
    int64_t builtDeckId = 0;
    std::vector<int32_t> allowedCardTypeHashes;
    std::vector<UserRun> runs;

    // Called when the record comes in, before it is asked anything.
    void SetReceived();
    // These are negative once the moment has passed.
    int32_t SecondsUntilRegistrationStart() const { return SecondsUntil(secondsUntilRegistrationStartTime); }
    int32_t SecondsUntilRegistrationEnd() const { return SecondsUntil(secondsUntilRegistrationEndTime); }
    int32_t SecondsUntilStart() const { return SecondsUntil(secondsUntilStartTime); }
    int32_t SecondsUntilEnd() const { return SecondsUntil(secondsUntilEndTime); }
    // True when the event has ended since the answer came: the backend has more to tell.
    bool HasEndedSinceReceived() const { return secondsUntilEndTime > 0 && SecondsUntilEnd() < 0; }
    const std::unordered_set<int32_t>& AllowedCardTypeHashesLookup() const { return _allowedCardTypeHashesLookup; }
    bool IsExplicitDeckSelectionType() const { return deckSelectionType == "explicit"; }
    // It is the one that the player has built for this event.
    bool IsBuiltDeck(const InventoryDeck& deck) const;
    // The player has chosen or built a deck that may take part.
    bool HasValidDeckSelection() const;

private:
    int32_t SecondsUntil(int32_t secondsAtReceipt) const;

    std::unordered_set<int32_t> _allowedCardTypeHashesLookup;
    DateTime _receiveTime;
};
