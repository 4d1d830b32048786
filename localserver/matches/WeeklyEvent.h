#pragma once

#include <cstdint>

#include "localserver/LocalBackend.h"
#include "localserver/matches/EventKinds.h"

namespace LocalServer {

// There is an event in each week, of the kind that the backend was started with.
struct WeeklyEvent {
    // Tells the week and the kind.
    int64_t Id = 0;

    static WeeklyEvent Current(const LocalBackend& backend);
    const EventKind& Kind() const;
    // From now until a day of `EventKind`, such as its `Start`; negative once that has come.
    int64_t SecondsUntil(int64_t day) const;

    bool operator==(const WeeklyEvent& other) const = default;
};

}  // namespace LocalServer
