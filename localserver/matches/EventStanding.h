#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "localserver/matches/WeeklyEvent.h"

namespace LocalServer {

class PlayerDecks;

// What a player has done in one event: runs of matches, one after the other.
struct EventStanding {
    static constexpr int64_t MaxWins = 7;
    static constexpr int64_t MaxLosses = 3;
    static constexpr int64_t MaxRuns = 5;

    EventRecord Record;

    // For the event that is on. An earlier one stays until the player has taken the reward for the rank.
    static EventStanding Find(const LocalBackend& backend, const std::string& ouid);
    void Keep(LocalBackend& backend, const std::string& ouid) const;

    WeeklyEvent Event() const { return {Record.eventId}; }
    const std::vector<EventRun>& Runs() const { return Record.runs; }
    // In all runs.
    int64_t Wins() const { return Sum(&EventRun::wins); }
    int64_t Losses() const { return Sum(&EventRun::losses); }

    // The one that the player builds for this event. None when it is gone; another deck may have got its number.
    const StoredDeck* FindBuiltDeck(const PlayerDecks& decks) const;

    // A run stays open until the player takes its reward.
    bool HasOpenRun() const;
    // The open run has room for more matches.
    bool CountsMatches() const;
    // Both are for the open run.
    void AddMatch(bool isWon);
    void CloseRun();

private:
    int64_t Sum(int64_t EventRun::* count) const;
};

}  // namespace LocalServer
