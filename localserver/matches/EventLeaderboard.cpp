/*
 * Builds the ranking of one event from the stored accounts and a crowd of invented players, and
 * answers with a rank or a page of the list. Nothing is cached: each request collects the entries,
 * simulates the crowd and sorts anew. The simulation is seeded from the event and the place of the
 * name, so a rival's earlier results stay the same and only new ones are added as time passes.
 * Ranks are places in the sorted list, so equal results still get different ranks.
 */
#include "localserver/matches/EventLeaderboard.h"

#include <algorithm>
#include <vector>

#include "base/Lists.h"
#include "config/match/RandomIntegerGenerator.h"
#include "localserver/accounts/Accounts.h"
#include "localserver/matches/EventStanding.h"

namespace LocalServer {

namespace {

struct Entry {
    std::string Nickname;
    int64_t Wins = 0;
    int64_t Losses = 0;
    int64_t Runs = 0;
    // Empty for invented players.
    std::string Ouid = {};
};

// Plays a match every few hours, from the event's start until now or its end, and with the same luck at each look.
EventStanding PlayAsRival(WeeklyEvent event, int64_t seed) {
    constexpr int64_t SecondsPerHour = 3600, HoursPerDay = 24;
    const int64_t start = event.Kind().Start;
    // Full hours since the start, at most as many as the event has. One that starts on day 4 stops
    // at (7 - 4) * 24 = 72. Before the start the number is zero or negative, so no match is
    // played.
    const int64_t hours = std::min(-event.SecondsUntil(start) / SecondsPerHour, (EventKind::End - start) * HoursPerDay);
    RandomIntegerGenerator luck(static_cast<int32_t>(seed));
    const int32_t winsInHundred = luck.GenerateInRange(30, 70);
    EventStanding standing;
    // The interval is drawn once, before the first match, and each match then takes one draw. More
    // hours therefore add matches at the end without changing the earlier ones. After 50 hours, an
    // interval of 12 gives 4 matches.
    for (int64_t matches = hours / luck.GenerateInRange(4, 24); matches > 0; matches--) {
        // Holds at the beginning and after a run's seventh win or third loss, when the next run
        // begins. Rivals never close a run; it is enough that `CountsMatches` turns false when the
        // run is over.
        if (!standing.CountsMatches()) {
            if (std::ssize(standing.Runs()) == EventStanding::MaxRuns)
                break;
            standing.Record.runs.emplace_back();
        }
        standing.AddMatch(luck.GenerateInRange(1, 100) <= winsInHundred);
    }
    return standing;
}

// Invented players, who give the ranks a meaning where few people play.
void AddCrowd(std::vector<Entry>& entries, WeeklyEvent event) {
    constexpr const char* First[] = {"Amber", "Bram", "Cinder", "Dorrit", "Ember", "Fennick",
                                     "Gilda", "Hob",  "Ivo",    "Jorry",  "Kit",   "Lorn"};
    constexpr const char* Last[] = {"Wick", "Kettle", "Marsh", "Lantern", "Thimble", "Reed",
                                    "Moth", "Cobble", "Brook", "Tinder",  "Bell",    "Ladle"};
    // Sets aside 12 * 12 = 144 seeds for each event: event 10 uses 1440 to 1583, and event 11 goes
    // on at 1584. Skipped names use up their seed too, so a name keeps its luck whoever else is on
    // the board.
    int64_t seed = event.Id * std::ssize(First) * std::ssize(Last);
    for (const char* first : First) {
        for (const char* last : Last) {
            const EventStanding standing = PlayAsRival(event, seed++);
            const std::string name = std::string(first) + last;
            // Gives way to a player of the same name.
            if (!standing.Runs().empty() && !Lists::Contains(entries, name, &Entry::Nickname))
                entries.push_back({name, standing.Wins(), standing.Losses(), std::ssize(standing.Runs())});
        }
    }
}

std::vector<Entry> FindAll(const LocalBackend& backend, WeeklyEvent event) {
    std::vector<Entry> entries;
    for (const auto& [ouid, account] : backend.State().accounts) {
        // A player who has taken the reward stays on the board with the earlier record, until matches in the same event
        // count anew.
        for (const EventStanding& standing : {EventStanding::Find(backend, ouid), EventStanding{account.lastEvent}}) {
            const int64_t wins = standing.Wins();
            const int64_t losses = standing.Losses();
            // Somebody who has bought a run but played no match is not ranked.
            if (wins + losses == 0 || standing.Event() != event)
                continue;
            entries.push_back({Accounts::ShownName(account), wins, losses, std::ssize(standing.Runs()), ouid});
            // Keeps an account to one entry, with the current record going before the earlier one.
            break;
        }
    }
    // Has to come after the accounts, because the crowd leaves out names that are already in the
    // list.
    AddCrowd(entries, event);
    // More wins come first, then fewer losses: 9 wins and 4 losses sort as (-9, 4), ahead of (-9,
    // 6). On a tie the stable sort keeps accounts ahead of invented players.
    std::ranges::stable_sort(entries, {}, [](const Entry& entry) { return std::pair(-entry.Wins, entry.Losses); });
    return entries;
}

int64_t RankIn(const std::vector<Entry>& entries, const std::string& ouid) {
    auto found = std::ranges::find(entries, ouid, &Entry::Ouid);
    return found == entries.end() ? 0 : found - entries.begin() + 1;
}

}  // namespace

int64_t EventLeaderboard::RankOf(const LocalBackend& backend, WeeklyEvent event, const std::string& ouid) {
    return RankIn(FindAll(backend, event), ouid);
}

JsonValue EventLeaderboard::DescribePage(const LocalBackend& backend, WeeklyEvent event, const Action& action) {
    const std::vector<Entry> entries = FindAll(backend, event);
    // A size of at least 1 also keeps the divisions below from dividing by zero.
    const int64_t size = std::clamp<int64_t>(action.Body["pageSize"].AsInt(), 1, 100);
    // With 120 entries and 50 to a page this is 119 / 50 = 2. An empty list gives 0.
    const int64_t lastPage = std::max<int64_t>(std::ssize(entries) - 1, 0) / size;
    const int64_t page = std::clamp<int64_t>(action.Body["page"].AsInt(), 0, lastPage);
    const int64_t rank = RankIn(entries, action.Ouid);
    JsonValue list{JsonValue::List()};
    for (int64_t i = page * size; i < std::min(std::ssize(entries), (page + 1) * size); i++) {
        const Entry& entry = entries[static_cast<size_t>(i)];
        list.Append(JsonValue()
                        .Set("nickname", entry.Nickname)
                        .Set("rank", i + 1)
                        .Set("wins", entry.Wins)
                        .Set("losses", entry.Losses)
                        .Set("runs", entry.Runs));
    }
    // The user's page counts from 0 as well: with 50 to a page, rank 50 is on page 0 and rank 51
    // on page 1. It is -1 for a player without a rank.
    return JsonValue()
        .Set("eventId", event.Id)
        // Clients take it for the number of the last page, counted from 0.
        .Set("totalPages", lastPage)
        .Set("userPage", rank == 0 ? -1 : (rank - 1) / size)
        .Set("list", list);
}

}  // namespace LocalServer
