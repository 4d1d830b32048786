#include "localserver/matches/EventRuns.h"

#include <algorithm>

#include "localserver/Content.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/matches/EventStanding.h"

namespace LocalServer {

bool EventRuns::ChooseKind(LocalBackend& backend, std::string_view name) {
    auto kind = std::ranges::find(EventKinds, name, &EventKind::Name);
    if (kind == std::end(EventKinds))
        return false;
    backend.ChangeState("eventKind") = int64_t{kind - EventKinds};
    return true;
}

bool EventRuns::IsSolo(const LocalBackend& backend, const std::string& ouid) {
    return EventStanding::Find(backend, ouid).Event().Kind().HasOwnDecks;
}

JsonValue EventRuns::FindDeck(LocalBackend& backend, const std::string& ouid) {
    const EventStanding standing = EventStanding::Find(backend, ouid);
    const WeeklyEvent event = standing.Event();
    const bool isOn = event == WeeklyEvent::Current(backend) && event.SecondsUntil(event.Kind().Start) <= 0;
    if (!isOn || !standing.CountsMatches())
        return {};
    const JsonValue own = PlayerDecks(backend, ouid).Describe();
    for (const JsonValue& deck : own.Items()) {
        if (deck["id"] == standing.Record["builtDeckId"])
            return deck;
    }
    for (const Ptr<DeckInfo>& preset : Content().DeckInfo) {
        if (preset->TypeNameHash == standing.Record["deck"].AsInt())
            return PlayerDecks::DeckOf(*preset, 0).Set("isValid", true);
    }
    return {};
}

void EventRuns::AddMatch(LocalBackend& backend, const std::string& ouid, bool isWon) {
    EventStanding standing = EventStanding::Find(backend, ouid);
    // The event may have ended during the match.
    if (!standing.CountsMatches())
        return;
    standing.AddMatch(isWon);
    standing.Keep(backend, ouid);
}

}  // namespace LocalServer
