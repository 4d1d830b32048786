#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "localserver/matches/WeeklyEvent.h"

namespace LocalServer {

// What a player has done in one event: runs of matches, one after the other.
struct EventStanding {
    static constexpr int64_t MaxWins = 7;
    static constexpr int64_t MaxLosses = 3;

    // {"eventId", "runs": [as clients get them], "deck": the chosen one of ours, "builtDeckId": the player's own}.
    JsonValue Record;

    // In the event that is on. An earlier one stays until the player has taken the reward for the rank.
    static EventStanding Find(const LocalBackend& backend, const std::string& ouid);
    void Keep(LocalBackend& backend, const std::string& ouid) const;

    WeeklyEvent Event() const { return {Record["eventId"].AsInt()}; }
    const JsonValue::List& Runs() const { return Record["runs"].Items(); }
    // "wins" or "losses" in all runs.
    int64_t Sum(std::string_view count) const;

    // Until the player takes its reward.
    bool HasOpenRun() const;
    // The open run has room for more matches.
    bool CountsMatches() const;
    // Both are for the open run.
    void AddMatch(bool isWon);
    void CloseRun();
};

}  // namespace LocalServer
