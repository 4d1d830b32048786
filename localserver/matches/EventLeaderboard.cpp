#include "localserver/matches/EventLeaderboard.h"

#include <algorithm>
#include <vector>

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

// Invented players, who give the ranks a meaning where few people play.
std::vector<Entry> MakeCrowd(WeeklyEvent event) {
    constexpr const char* First[] = {"Amber", "Bram", "Cinder", "Dorrit", "Ember", "Fennick", "Gilda", "Hob"};
    constexpr const char* Last[] = {"Wick", "Kettle", "Marsh", "Lantern", "Thimble"};
    std::vector<Entry> crowd;
    int64_t strength = event.Id;
    for (const char* first : First) {
        for (const char* last : Last) {
            strength = (strength * 37 + 11) % 101;
            crowd.push_back({std::string(first) + " " + last, strength / 4, 3 + strength % 7, 1 + strength / 25});
        }
    }
    return crowd;
}

std::vector<Entry> FindAll(const LocalBackend& backend, WeeklyEvent event) {
    std::vector<Entry> entries = MakeCrowd(event);
    for (const auto& [ouid, account] : backend.State().accounts) {
        // A player who has taken the reward stays on the board with the earlier record, until matches in the same event
        // count anew.
        for (const EventStanding& standing : {EventStanding::Find(backend, ouid), EventStanding{account.lastEvent}}) {
            const int64_t wins = standing.Wins();
            const int64_t losses = standing.Losses();
            if (wins + losses == 0 || standing.Event() != event)
                continue;
            entries.push_back({Accounts::ShownName(account), wins, losses, std::ssize(standing.Runs()), ouid});
            break;
        }
    }
    std::ranges::sort(entries, {}, [](const Entry& entry) { return std::pair(-entry.Wins, entry.Losses); });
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
    const int64_t size = std::clamp<int64_t>(action.Body["pageSize"].AsInt(), 1, 100);
    const int64_t lastPage = (std::ssize(entries) - 1) / size;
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
    return JsonValue()
        .Set("eventId", event.Id)
        .Set("totalPages", lastPage)
        .Set("userPage", rank == 0 ? -1 : (rank - 1) / size)
        .Set("list", list);
}

}  // namespace LocalServer
