#include "localserver/matches/EventStanding.h"

#include "base/DateTime.h"

namespace LocalServer {

static bool IsOver(const JsonValue& run) {
    return run["wins"].AsInt() >= EventStanding::MaxWins || run["losses"].AsInt() >= EventStanding::MaxLosses;
}

EventStanding EventStanding::Find(const LocalBackend& backend, const std::string& ouid) {
    const JsonValue& kept = backend.State("accounts")[ouid]["event"];
    return {kept["runs"].Size() > 0 ? kept : JsonValue().Set("eventId", WeeklyEvent::Current(backend).Id)};
}

void EventStanding::Keep(LocalBackend& backend, const std::string& ouid) const {
    backend.ChangeState("accounts", ouid).Set("event", Record);
}

int64_t EventStanding::Sum(std::string_view count) const {
    int64_t sum = 0;
    for (const JsonValue& run : Runs())
        sum += run[count].AsInt();
    return sum;
}

bool EventStanding::HasOpenRun() const {
    return !Runs().empty() && Runs().back()["completedTime"].AsInt() == 0;
}

bool EventStanding::CountsMatches() const {
    return HasOpenRun() && !IsOver(Runs().back());
}

void EventStanding::AddMatch(bool isWon) {
    JsonValue::List runs = Runs();
    JsonValue& run = runs.back();
    const char* count = isWon ? "wins" : "losses";
    run.Set(count, run[count].AsInt() + 1);
    run.Set("readyToFinalize", IsOver(run));
    Record.Set("runs", runs);
}

void EventStanding::CloseRun() {
    JsonValue::List runs = Runs();
    runs.back().Set("completedTime", DateTime::UtcNow().ToUnixSeconds());
    Record.Set("runs", runs);
}

}  // namespace LocalServer
