#pragma once

#include <cstdint>

#include "localserver/LocalBackend.h"
#include "localserver/matches/EventKinds.h"

namespace LocalServer {

// There is an event in each week. Its kind changes with the weeks, unless the backend was started with one.
struct WeeklyEvent {
    // In place of a kind.
    static constexpr int64_t InTurn = -1;

    // Tells the week and the kind.
    int64_t Id = 0;

    static WeeklyEvent Current(const LocalBackend& backend);
    // Also true for another kind that was offered earlier in this week, because players may be in the middle of a run.
    bool IsOn(const LocalBackend& backend) const;
    const EventKind& Kind() const;
    // From now until a day of `EventKind`, such as its `Start`; negative once that has come.
    int64_t SecondsUntil(int64_t day) const;

    bool operator==(const WeeklyEvent& other) const = default;
};

}  // namespace LocalServer
