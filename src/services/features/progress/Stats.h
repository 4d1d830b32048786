#pragma once

#include <string>
#include <vector>

#include "base/OrderedMap.h"
#include "services/core/BaseServicesFetch.h"

struct StatsEntry {
    DESCRIBED(StatsEntry)

    std::string category;
    int32_t value = 0;
};

// A match that the player has played.
struct PlayedMatch {
    DESCRIBED(PlayedMatch)

    std::string matchType;
    std::string matchMode;
    std::string aiDifficulty;
    std::string opponentNickname;
    std::string deckColors;
    std::string opponentDeckColors;
    std::string result;
};

struct FetchStatsResponse : HTTPUtils::BaseResult {
    DESCRIBED(FetchStatsResponse, HTTPUtils::BaseResult)

    std::vector<StatsEntry> stats;
    std::vector<PlayedMatch> matchHistory;
};

// What is counted of the player's matches. Screens ask for it with `Refresh`.
class Stats : public BaseServicesFetch<FetchStatsResponse> {
    DESCRIBED(Stats, PolledService)

public:
    // By category, in the backend's order.
    const OrderedMap<std::string, int32_t>& StatsLookup() const { return _statsLookup; }
    const std::vector<PlayedMatch>& MatchHistory() const { return _document.matchHistory; }
    // Another one after each fetch that succeeded; 0 before the first.
    int32_t DataId() const { return _dataId; }

    void Abort() override;

private:
    std::string GetUrlPath() const override { return "fetch"; }
    void OnDocument() override;

    OrderedMap<std::string, int32_t> _statsLookup;
    int32_t _dataId = 0;
};
