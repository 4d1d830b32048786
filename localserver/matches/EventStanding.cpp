/*
 * Keeps count of the runs, wins and losses of one player in one event. `Find` returns a copy of
 * the account's record, changes are made to that copy, and `Keep` writes it back. The last run
 * takes matches until it has enough wins or losses, then stays open without taking more, and is
 * closed by a completion time other than 0.
 */
#include "localserver/matches/EventStanding.h"

#include "base/DateTime.h"
#include "localserver/collection/PlayerDecks.h"

namespace LocalServer {

static bool IsOver(const EventRun& run) {
    return run.wins >= EventStanding::MaxWins || run.losses >= EventStanding::MaxLosses;
}

EventStanding EventStanding::Find(const LocalBackend& backend, const std::string& ouid) {
    const EventRecord& kept = backend.AccountOf(ouid).event;
    // A record without runs gives way to a fresh one for the current event. A single run ties the
    // player to its event until the record is cleared.
    return {kept.runs.empty() ? EventRecord{.eventId = WeeklyEvent::Current(backend).Id} : kept};
}

void EventStanding::Keep(LocalBackend& backend, const std::string& ouid) const {
    backend.ChangeAccount(ouid).event = Record;
}

int64_t EventStanding::Sum(int64_t EventRun::* count) const {
    int64_t sum = 0;
    for (const EventRun& run : Runs())
        sum += run.*count;
    return sum;
}

const StoredDeck* EventStanding::FindBuiltDeck(const PlayerDecks& decks) const {
    const StoredDeck* deck = decks.Find(Record.builtDeckId);
    return deck && deck->eventId == Record.eventId ? deck : nullptr;
}

bool EventStanding::HasOpenRun() const {
    return !Runs().empty() && Runs().back().completedTime == 0;
}

bool EventStanding::CountsMatches() const {
    return HasOpenRun() && !IsOver(Runs().back());
}

// Needs at least one run, so callers ask `CountsMatches` first.
void EventStanding::AddMatch(bool isWon) {
    EventRun& run = Record.runs.back();
    (isWon ? run.wins : run.losses)++;
    run.readyToFinalize = IsOver(run);
}

void EventStanding::CloseRun() {
    Record.runs.back().completedTime = DateTime::UtcNow().ToUnixSeconds();
}

}  // namespace LocalServer
