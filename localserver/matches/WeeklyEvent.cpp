/*
 * Packs week and kind into one Id, week * number of kinds + kind, which division and remainder
 * take apart again; changing the length of EventKinds therefore changes what existing ids mean.
 */
#include "localserver/matches/WeeklyEvent.h"

#include <iterator>

#include "base/DateTime.h"

namespace LocalServer {

// Weeks are counted from the first Monday of 1970.
static constexpr int64_t SecondsPerDay = 86'400;
static constexpr int64_t DaysPerWeek = 7;
// 1970 began on a Thursday, so its first Monday is four days later.
static constexpr int64_t FirstMonday = 4 * SecondsPerDay;

WeeklyEvent WeeklyEvent::Current(const LocalBackend& backend) {
    const int64_t week = (DateTime::UtcNow().ToUnixSeconds() - FirstMonday) / (DaysPerWeek * SecondsPerDay);
    const int64_t chosen = backend.State().eventKind;
    return {week * std::ssize(EventKinds) + (chosen == InTurn ? week % KindsInTurn : chosen)};
}

bool WeeklyEvent::IsOn(const LocalBackend& backend) const {
    if (backend.State().eventKind != InTurn)
        return *this == Current(backend);
    // Compares the time alone, so the kind within the Id does not matter.
    return SecondsUntil(0) <= 0 && SecondsUntil(EventKind::End) > 0;
}

const EventKind& WeeklyEvent::Kind() const {
    return EventKinds[Id % std::ssize(EventKinds)];
}

int64_t WeeklyEvent::SecondsUntil(int64_t day) const {
    const int64_t week = Id / std::ssize(EventKinds);
    return FirstMonday + (week * DaysPerWeek + day) * SecondsPerDay - DateTime::UtcNow().ToUnixSeconds();
}

}  // namespace LocalServer
