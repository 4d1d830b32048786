/*
 * Turns each fetched answer into a lookup from category to value, and empties that lookup again on
 * abort.
 */
#include "services/features/progress/Stats.h"

#include "services/core/ServicePlace.h"

static const ServicePlaceOf<Stats> statsPlace(ServiceEnum::Stats, &ServicesManager::Stats);

DESCRIBE(StatsEntry, category, value);
DESCRIBE(PlayedMatch, matchType, matchMode, aiDifficulty, opponentNickname, deckColors, opponentDeckColors, result);
DESCRIBE(FetchStatsResponse, stats, matchHistory);
DESCRIBE(Stats) {}

void Stats::OnDocument() {
    // Without this, categories that the new answer lacks would stay in the lookup.
    _statsLookup.clear();
    for (const StatsEntry& entry : _document.stats)
        _statsLookup[entry.category] = entry.value;
    _dataId++;
}

void Stats::Abort() {
    PolledService::Abort();
    _statsLookup.clear();
}
