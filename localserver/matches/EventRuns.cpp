/*
 * Connects matches with the event that a player is in: it supplies the deck for a match, adds the
 * result to the open run and replaces decks that have gone missing. The functions for a player
 * load a copy of the standing, and those that alter it must write it back with `Keep`, or the
 * change is lost. `EventStanding::CountsMatches` is asked both when a deck is handed out and when
 * the result comes in.
 */
#include "localserver/matches/EventRuns.h"

#include <algorithm>

#include "base/Lists.h"
#include "localserver/Content.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/matches/EventStanding.h"

namespace LocalServer {

static Ptr<DeckInfo> FindPreset(int32_t id) {
    return Lists::Find(Content().DeckInfo, id, [](const Ptr<DeckInfo>& each) { return each->TypeNameHash; });
}

bool EventRuns::ChooseKind(LocalBackend& backend, std::string_view name) {
    auto kind = std::ranges::find(EventKinds, name, &EventKind::Name);
    if (kind == std::end(EventKinds) && !name.empty())
        return false;
    // Stores the place in `EventKinds`, so "lanterns" becomes 1. An empty name goes back to taking
    // turns.
    backend.Change(&StoredState::eventKind) = name.empty() ? WeeklyEvent::InTurn : kind - EventKinds;
    return true;
}

bool EventRuns::IsSolo(const LocalBackend& backend, const std::string& ouid) {
    return EventStanding::Find(backend, ouid).Event().Kind().IsSolo;
}

std::optional<StoredDeck> EventRuns::FindDeck(LocalBackend& backend, const std::string& ouid) {
    const EventStanding standing = EventStanding::Find(backend, ouid);
    const WeeklyEvent event = standing.Event();
    // Registration may open before the start, so a player can hold a run that has no matches yet.
    const bool isOn = event.IsOn(backend) && event.SecondsUntil(event.Kind().Start) <= 0;
    if (!isOn || !standing.CountsMatches())
        return std::nullopt;
    const PlayerDecks decks(backend, ouid);
    // A deck built for the event goes before a chosen preset.
    if (const StoredDeck* own = standing.FindBuiltDeck(decks))
        return decks.PlayablePartOf(*own);
    const auto preset = FindPreset(standing.Record.deck);
    return preset ? std::optional(PlayerDecks::DeckOf(*preset, 0)) : std::nullopt;
}

int64_t EventRuns::CountWins(const LocalBackend& backend, const std::string& ouid) {
    const EventStanding standing = EventStanding::Find(backend, ouid);
    // Still counts a run that is over, until it is closed.
    return standing.HasOpenRun() ? standing.Runs().back().wins : 0;
}

void EventRuns::ReplaceLostDeck(LocalBackend& backend, const std::string& ouid) {
    EventStanding standing = EventStanding::Find(backend, ouid);
    // The content no longer has the chosen deck, so the player may choose another one.
    if (standing.Record.deck != 0 && !FindPreset(standing.Record.deck)) {
        standing.Record.deck = 0;
        standing.Keep(backend, ouid);
    }
    PlayerDecks decks(backend, ouid);
    // An id of 0 means that the player has no built deck to lose, so none is added.
    if (standing.Record.builtDeckId == 0 || standing.FindBuiltDeck(decks))
        return;
    // The new id has to be kept, or the next call would miss the deck again and add another.
    standing.Record.builtDeckId = decks.AddForEvent(standing.Record.eventId);
    standing.Keep(backend, ouid);
}

void EventRuns::AddMatch(LocalBackend& backend, const std::string& ouid, bool isWon) {
    EventStanding standing = EventStanding::Find(backend, ouid);
    // The run may have been closed during the match, which does not count then.
    if (!standing.CountsMatches())
        return;
    standing.AddMatch(isWon);
    standing.Keep(backend, ouid);
}

}  // namespace LocalServer
