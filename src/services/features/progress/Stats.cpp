#include "services/features/progress/Stats.h"

#include "services/core/ServicePlace.h"

static const ServicePlaceOf<Stats> place(ServiceEnum::Stats, &ServicesManager::Stats);

DESCRIBE(StatsEntry, category, value);
DESCRIBE(PlayedMatch, matchType, matchMode, aiDifficulty, opponentNickname, deckColors, opponentDeckColors, result);
DESCRIBE(FetchStatsResponse, stats, matchHistory);
DESCRIBE(Stats) {}

void Stats::OnResponse(const FetchStatsResponse& answer) {
    if (answer.resultCode == ResultCode::Ok) {
        _statsLookup.clear();
        for (const StatsEntry& entry : answer.stats)
            _statsLookup[entry.category] = entry.value;
        _matchHistory = answer.matchHistory;
        _dataId++;
    }
}

void Stats::Abort() {
    PolledService::Abort();
    _statsLookup.clear();
    _matchHistory.clear();
}
