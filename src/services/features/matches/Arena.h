#pragma once

#include <functional>
#include <string>
#include <vector>

#include "services/core/BaseServicesFetch.h"
#include "services/core/ServiceAction.h"
#include "services/features/matches/ArenaType.h"

ENUM(ArenaPhase, int32_t, ClassSelection, CardSelection, MatchSelection);

// One match of a run. All hashes are ids of content.
struct ArenaClientMatch {
    DESCRIBED(ArenaClientMatch)

    int32_t orderIndex = 0;
    int32_t avatarTypeHash = 0;
    int32_t scenarioModifierTypeHash = 0;
    int32_t scenarioTypeHash = 0;
    int32_t laneTypeHash1 = 0;
    int32_t laneTypeHash2 = 0;
    int32_t featuredMatchTypeHash = 0;
    int32_t deckTypeHash = 0;
    int32_t losses = 0;
    int32_t wins = 0;
    bool completed = false;
    bool canSelect = false;
};

// A run: the player drafts a deck, and plays with it until the last win or loss.
struct ArenaClientInstance : Record {
    DESCRIBED(ArenaClientInstance, Record)

    ArenaPhase phase = ArenaPhase::ClassSelection;
    // "solo" or "versus".
    std::string arenaType;
    ArenaType arenaTypeEnum = ArenaType::Unknown;
    bool isCompleted = false;
    bool hasRewards = false;
    int32_t selectedClassTypeHash = 0;
    // What the player can choose from now.
    std::vector<int32_t> potentialClassTypeHashes;
    std::vector<int32_t> cardSelectionTypeHashes;
    // Drafted so far, with a mark for each premium one.
    std::vector<int32_t> cardTypeHashes;
    std::vector<uint8_t> premiums;
    std::vector<ArenaClientMatch> matches;
};

struct ArenaClientDataStruct : Record {
    DESCRIBED(ArenaClientDataStruct, Record)

    // The price of a new run.
    int32_t costGold = 0;
    int32_t costTickets = 0;
    std::vector<Ptr<ArenaClientInstance>> instances;
};

// The answer to all calls. That to a resignation has no data.
struct FetchArenaIntancesResult : HTTPUtils::BaseResult {
    DESCRIBED(FetchArenaIntancesResult, HTTPUtils::BaseResult)

    Ptr<ArenaClientDataStruct> clientData;
};

// The player's arena runs. `arenaType` is "solo" or "versus".
class Arena : public BaseServicesFetch<FetchArenaIntancesResult> {
    DESCRIBED(Arena, PolledService)

public:
    NESTED_ENUM(ArenaPurchaseCurrencyType, int32_t, Gold, Tickets);

    // None until it is loaded. A new record takes its place with each answer.
    const Ptr<ArenaClientDataStruct>& ArenaClientData() const { return _arenaClientData; }
    // None while the player has no run in that arena.
    Ptr<ArenaClientInstance> FindRun(ArenaType type) const;

    // The text for an arena that the actions take.
    static std::string TextOf(ArenaType type);

    // --- Actions: one at a time, another one fails at once ---

    using Completion = std::function<void(bool succeeded)>;
    void Purchase(const std::string& arenaType, ArenaPurchaseCurrencyType currencyType, Completion completed);
    void Resign(const std::string& arenaType, Completion completed);
    void SelectCard(const std::string& arenaType, int32_t cardTypeHash, Completion completed);
    void SelectClass(const std::string& arenaType, int32_t classTypeHash, Completion completed);

    bool ShouldAutoRefresh() const override { return !_arenaClientData; }
    void Abort() override;

private:
    std::string GetUrlPath() const override { return "fetchActiveArenaInstances"; }
    void OnDocument() override { Take(_document.clientData); }
    void Take(const Ptr<ArenaClientDataStruct>& clientData);
    bool CanAct() const;
    template <class Body>
    void Act(const std::string& path, const Body& body, Completion completed);

    Ptr<ArenaClientDataStruct> _arenaClientData;
    ServiceAction _postRequest;
};
