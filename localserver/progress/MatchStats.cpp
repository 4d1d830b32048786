/*
 * Counts an account's matches under text keys, keeps a short list of its latest games, and answers
 * the stats fetch from both. Add writes to the account after a game, while the fetch handler only
 * reads. The keys that Add builds from result and attribute have to match those in Categories,
 * since only these are sent.
 */
#include "localserver/progress/MatchStats.h"

#include <span>
#include <utility>

#include "base/Lists.h"
#include "base/Text.h"

namespace LocalServer {

namespace {

constexpr size_t LongestHistory = 20;
constexpr const char* Categories[] = {"matches",
                                      "wins",
                                      "losses",
                                      "wins_strength",
                                      "wins_intelligence",
                                      "wins_willpower",
                                      "wins_agility",
                                      "wins_endurance",
                                      "wins_neutral",
                                      "losses_strength",
                                      "losses_intelligence",
                                      "losses_willpower",
                                      "losses_agility",
                                      "losses_endurance",
                                      "losses_neutral"};

// "Strength,Agility"
std::string ListOf(const std::vector<CardSubtype>& colours) {
    std::vector<std::string> names;
    for (CardSubtype colour : colours)
        names.push_back(ToString(colour));
    return Text::Join(names, ",");
}

const BackendPart stats([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Stats, "fetch", [&backend](const Action& action) {
        const Account& account = backend.AccountOf(action.Ouid);
        JsonValue counts{JsonValue::List()};
        // An account without counts gets an empty list. With at least one count it gets all
        // categories, in the order of the array.
        for (const char* category : account.stats.empty() ? std::span<const char* const>() : std::span(Categories))
            counts.Append(JsonValue().Set("category", category).Set("value", Lists::ValueAt(account.stats, category)));
        return JsonValue().Set("stats", counts).Set("matchHistory", StoredForm::ToJson(account.matchHistory));
    });
});

}  // namespace

void MatchStats::Add(LocalBackend& backend, const std::string& ouid, PlayedGame game, const Colours& colours) {
    Account& account = backend.ChangeAccount(ouid);
    account.stats["matches"]++;
    // A draw raises only the matches. A win with a Strength and Agility deck raises matches, wins,
    // wins_strength and wins_agility by one each, so the wins by attribute can add up to more than
    // the wins.
    if (game.result != "draw") {
        // Whatever is neither a draw nor a win counts as a loss.
        const std::string category = game.result == "win" ? "wins" : "losses";
        account.stats[category]++;
        for (CardSubtype colour : colours.Own)
            account.stats[category + "_" + Text::ToLower(ToString(colour))]++;
    }

    game.deckColors = ListOf(colours.Own);
    game.opponentDeckColors = ListOf(colours.Opponent);
    // The newest game comes first, so the oldest is at the back. Each call adds one, so dropping
    // one is enough: 21 become 20 again.
    account.matchHistory.insert(account.matchHistory.begin(), std::move(game));
    if (account.matchHistory.size() > LongestHistory)
        account.matchHistory.pop_back();
}

void MatchStats::RenameOpponent(LocalBackend& backend, const std::string& from, const std::string& to) {
    for (const auto& [ouid, account] : backend.State().accounts) {
        // Accounts without such a game are passed over, so that ChangeAccount is called only where
        // a name changes.
        if (!Lists::Find(account.matchHistory, from, &PlayedGame::opponentNickname))
            continue;
        for (PlayedGame& game : backend.ChangeAccount(ouid).matchHistory) {
            if (game.opponentNickname == from)
                game.opponentNickname = to;
        }
    }
}

}  // namespace LocalServer
