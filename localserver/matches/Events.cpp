#include <algorithm>
#include <vector>

#include "base/DateTime.h"
#include "base/MurmurHash3.h"
#include "localserver/Content.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/collection/Possessions.h"
#include "localserver/matches/EventRuns.h"
#include "localserver/progress/PendingRewards.h"

namespace LocalServer {

// There is always an event. It lasts from Monday to Sunday, and players bring one of the decks that it offers.

namespace {

constexpr int64_t MaxWins = 7;
constexpr int64_t MaxLosses = 3;
constexpr int64_t MaxRuns = 5;

struct Price {
    std::string_view Currency;
    int64_t Entry;
    int64_t Run;
};
constexpr Price Prices[] = {{"tickets", 1, 1}, {"gold", 150, 100}};

struct Words {
    const char* Language;
    const char* Title;
    const char* Text;
};
constexpr Words Texts[] = {
    {"en", "Kitchen Table Cup", "Take one of the decks on the table and win seven matches before you lose three."},
    {"de", "Küchentisch-Pokal", "Nimm eines der Decks vom Tisch und gewinne sieben Partien, bevor du drei verlierst."},
    {"es", "Copa de la Cocina", "Elige uno de los mazos de la mesa y gana siete partidas antes de perder tres."},
    {"fr", "Coupe de la Cuisine", "Prends un des decks sur la table et gagne sept parties avant d'en perdre trois."},
    {"it", "Coppa della Cucina", "Prendi uno dei mazzi sul tavolo e vinci sette partite prima di perderne tre."},
    {"pl", "Puchar Kuchennego Stołu", "Weź jedną z talii ze stołu i wygraj siedem gier, zanim przegrasz trzy."},
    {"pt", "Copa da Cozinha", "Pegue um dos baralhos da mesa e vença sete partidas antes de perder três."},
    {"ru", "Кубок кухонного стола",
     "Возьмите одну из колод со стола и выиграйте семь партий раньше, чем проиграете три."},
    {"tr", "Mutfak Masası Kupası", "Masadaki destelerden birini al ve üç maç kaybetmeden yedi maç kazan."},
};

struct Prize {
    int64_t Cutoff;
    int64_t Gold;
    int64_t Tickets;
};
constexpr Prize PrizesForWins[] = {{7, 300, 1}, {5, 200, 0}, {3, 100, 0}, {1, 40, 0}};
constexpr Prize PrizesForRanks[] = {{1, 1000, 5}, {10, 500, 2}, {50, 200, 0}};

// Weeks are counted from the first Monday of 1970.
constexpr int64_t SecondsPerWeek = 7 * 86'400;
constexpr int64_t FirstMonday = 4 * 86'400;

int64_t CurrentEvent() {
    return (DateTime::UtcNow().ToUnixSeconds() - FirstMonday) / SecondsPerWeek;
}

const Prize* PrizeFor(int64_t wins) {
    auto prize = std::ranges::find_if(PrizesForWins, [wins](const Prize& row) { return wins >= row.Cutoff; });
    return prize == std::end(PrizesForWins) ? nullptr : prize;
}

// --- One player ---

bool IsOver(const JsonValue& run) {
    return run["wins"].AsInt() >= MaxWins || run["losses"].AsInt() >= MaxLosses;
}

bool IsOpen(const JsonValue& run) {
    return run["completedTime"].AsInt() == 0;
}

// Nothing is left of an older event.
JsonValue StandingOf(const LocalBackend& backend, const std::string& ouid) {
    JsonValue standing = backend.State("accounts")[ouid]["event"];
    return standing["eventId"].AsInt() == CurrentEvent() ? standing : JsonValue().Set("eventId", CurrentEvent());
}

void Keep(LocalBackend& backend, const std::string& ouid, JsonValue standing) {
    backend.ChangeState("accounts").Member(ouid).Set("event", std::move(standing));
}

int64_t Sum(const JsonValue& standing, std::string_view count) {
    int64_t sum = 0;
    for (const JsonValue& run : standing["runs"].Items())
        sum += run[count].AsInt();
    return sum;
}

// --- All players ---

JsonValue Entry(std::string nickname, int64_t wins, int64_t losses, int64_t runs) {
    return JsonValue().Set("nickname", std::move(nickname)).Set("wins", wins).Set("losses", losses).Set("runs", runs);
}

// Everybody who has played, among a crowd that gives the ranks a meaning.
JsonValue::List Leaderboard(const LocalBackend& backend) {
    constexpr const char* First[] = {"Amber", "Bram", "Cinder", "Dorrit", "Ember", "Fennick", "Gilda", "Hob"};
    constexpr const char* Last[] = {"Wick", "Kettle", "Marsh", "Lantern", "Thimble"};
    JsonValue::List entries;
    int64_t strength = CurrentEvent();
    for (const char* first : First) {
        for (const char* last : Last) {
            strength = (strength * 37 + 11) % 101;
            entries.push_back(
                Entry(std::string(first) + " " + last, strength / 4, 3 + strength % 7, 1 + strength / 25));
        }
    }
    for (auto& [ouid, account] : backend.State("accounts").Members()) {
        JsonValue standing = StandingOf(backend, ouid);
        if (standing["runs"].Size() > 0)
            entries.push_back(Entry(account["nickname"].AsText(), Sum(standing, "wins"), Sum(standing, "losses"),
                                    static_cast<int64_t>(standing["runs"].Size()))
                                  .Set("ouid", ouid));
    }
    auto score = [](const JsonValue& entry) { return std::pair(-entry["wins"].AsInt(), entry["losses"].AsInt()); };
    std::ranges::sort(entries, {}, score);
    int64_t rank = 0;
    for (JsonValue& entry : entries)
        entry.Set("rank", ++rank);
    return entries;
}

// 0: not among them.
int64_t RankOf(const JsonValue::List& leaderboard, const std::string& ouid) {
    for (const JsonValue& entry : leaderboard) {
        if (entry["ouid"].AsText() == ouid)
            return entry["rank"].AsInt();
    }
    return 0;
}

JsonValue DescribePage(const LocalBackend& backend, const Action& action) {
    int64_t size = std::clamp<int64_t>(action.Body["pageSize"].AsInt(), 1, 100);
    JsonValue::List all = Leaderboard(backend);
    int64_t lastPage = (std::ssize(all) - 1) / size;
    int64_t page = std::clamp<int64_t>(action.Body["page"].AsInt(), 0, lastPage);
    int64_t rank = RankOf(all, action.Ouid);
    JsonValue list{JsonValue::List()};
    for (int64_t i = page * size; i < std::min(std::ssize(all), (page + 1) * size); i++) {
        JsonValue entry;
        for (const char* field : {"nickname", "rank", "wins", "losses", "runs"})
            entry.Set(field, all[static_cast<size_t>(i)][field]);
        list.Append(entry);
    }
    return JsonValue()
        .Set("eventId", CurrentEvent())
        .Set("totalPages", lastPage)
        .Set("userPage", rank == 0 ? -1 : (rank - 1) / size)
        .Set("list", list);
}

// --- The event ---

JsonValue DescribePrizes(std::span<const Prize> prizes) {
    JsonValue table{JsonValue::List()};
    for (const Prize& prize : prizes)
        table.Append(
            JsonValue().Set("cutoff", prize.Cutoff).Set("numGold", prize.Gold).Set("numTickets", prize.Tickets));
    return table;
}

JsonValue DescribeDecks() {
    JsonValue decks{JsonValue::List()};
    for (const Ptr<DeckInfo>& deck : Content().DeckInfo) {
        if (deck->IsProduction)
            decks.Append(deck->TypeNameHash);
    }
    return decks;
}

JsonValue DescribeRules() {
    JsonValue languages{JsonValue::List()};
    for (const Words& words : Texts)
        languages.Append(JsonValue()
                             .Set("languageCode", words.Language)
                             .Set("title", words.Title)
                             .Set("shortDescription", words.Text)
                             .Set("longDescription", words.Text));
    return JsonValue()
        .Set("eventId", CurrentEvent())
        .Set("eventKey", "kitchen_table_cup")
        .Set("imageKey", "")
        .Set("status", "active")
        .Set("allowUnownedCards", true)
        .Set("deckSelectionType", "explicit")
        .Set("costPerEntryTickets", Prices[0].Entry)
        .Set("costPerRunTickets", Prices[0].Run)
        .Set("costPerEntryGold", Prices[1].Entry)
        .Set("costPerRunGold", Prices[1].Run)
        .Set("maxAllowedRuns", MaxRuns)
        .Set("maxGames", MaxWins + MaxLosses - 1)
        .Set("maxWins", MaxWins)
        .Set("maxLosses", MaxLosses)
        .Set("minRunsForRanking", 1)
        .Set("minGamesForRanking", 1)
        .Set("scenarioTypeHash", MurmurHash3::Hash("kitchen_table"))
        .Set("maxCardTypeCopiesAllowed", 3)
        .Set("explicitDecks", DescribeDecks())
        .Set("languages", languages)
        .Set("rewardTableWins", DescribePrizes(PrizesForWins))
        .Set("rewardTableRanks", DescribePrizes(PrizesForRanks));
}

JsonValue Describe(const LocalBackend& backend, const std::string& ouid) {
    int64_t start = FirstMonday + CurrentEvent() * SecondsPerWeek - DateTime::UtcNow().ToUnixSeconds();
    JsonValue standing = StandingOf(backend, ouid);
    const JsonValue::List& runs = standing["runs"].Items();
    bool hasOpenRun = !runs.empty() && IsOpen(runs.back());
    int64_t completed = std::ranges::count_if(runs, [](const JsonValue& run) { return !IsOpen(run); });
    return DescribeRules()
        .Set("secondsUntilRegistrationStartTime", start)
        .Set("secondsUntilRegistrationEndTime", start + SecondsPerWeek)
        .Set("secondsUntilStartTime", start)
        .Set("secondsUntilEndTime", start + SecondsPerWeek)
        .Set("isRegistered", !runs.empty())
        .Set("totalWins", Sum(standing, "wins"))
        .Set("totalLosses", Sum(standing, "losses"))
        .Set("totalRuns", static_cast<int64_t>(runs.size()))
        .Set("totalCompletedRuns", completed)
        .Set("ranking", RankOf(Leaderboard(backend), ouid))
        .Set("hasIncompleteRun", hasOpenRun && !IsOver(runs.back()))
        .Set("readyToFinalizeRun", hasOpenRun && IsOver(runs.back()))
        .Set("canChangeDeckNow", !hasOpenRun || runs.back()["wins"].AsInt() + runs.back()["losses"].AsInt() == 0)
        .Set("explicitDeckTypeHashSelected", standing["deck"].AsInt())
        .Set("runs", runs);
}

// --- Actions ---

JsonValue Purchase(LocalBackend& backend, const Action& action, bool isEntry) {
    JsonValue standing = StandingOf(backend, action.Ouid);
    const JsonValue::List& runs = standing["runs"].Items();
    auto price = std::ranges::find(Prices, action.Body["purchaseType"].AsText(), &Price::Currency);
    bool isAllowed = isEntry == runs.empty() && std::ssize(runs) < MaxRuns && (isEntry || !IsOpen(runs.back()));
    if (!isAllowed || price == std::end(Prices) ||
        !Possessions(backend, action.Ouid).Spend(price->Currency, isEntry ? price->Entry : price->Run))
        return LocalBackend::Failure(ResultCode::BadParameters);
    int64_t index = std::ssize(runs);
    standing.Member("runs").Append(
        JsonValue().Set("runIndex", index).Set("createTime", DateTime::UtcNow().ToUnixSeconds()));
    Keep(backend, action.Ouid, standing);
    return JsonValue(JsonValue::Object());
}

JsonValue FinalizeRun(LocalBackend& backend, const Action& action) {
    JsonValue standing = StandingOf(backend, action.Ouid);
    JsonValue::List runs = standing["runs"].Items();
    if (runs.empty() || !IsOpen(runs.back()))
        return LocalBackend::Failure(ResultCode::BadParameters);
    runs.back().Set("completedTime", DateTime::UtcNow().ToUnixSeconds());
    if (const Prize* prize = PrizeFor(runs.back()["wins"].AsInt()))
        PendingRewards::Add(
            backend, action.Ouid, PendingRewards::Source::EventWins,
            JsonValue().Set("gold", prize->Gold).Set("tickets", prize->Tickets).Set("rewardContainerType", 1));
    Keep(backend, action.Ouid, standing.Set("runs", runs));
    return JsonValue(JsonValue::Object());
}

JsonValue SelectDeck(LocalBackend& backend, const Action& action) {
    const JsonValue& deck = action.Body["deckTypeHash"];
    JsonValue::List offered = DescribeDecks().Items();
    if (std::ranges::find(offered, deck) == offered.end())
        return LocalBackend::Failure(ResultCode::BadParameters);
    Keep(backend, action.Ouid, StandingOf(backend, action.Ouid).Set("deck", deck));
    return JsonValue(JsonValue::Object());
}

const BackendPart events([](LocalBackend& backend) {
    // An event that is over takes part in nothing.
    auto add = [&backend](std::string_view name, JsonValue (*answer)(LocalBackend& backend, const Action& action)) {
        backend.ForPlayers(EndpointType::Events, name, [&backend, answer](const Action& action) {
            if (action.Body["eventId"].AsInt() != CurrentEvent())
                return LocalBackend::Failure(ResultCode::BadParameters);
            return answer(backend, action);
        });
    };
    backend.ForPlayers(EndpointType::Events, "fetch", [&backend](const Action& action) {
        return JsonValue().Set("eventDescription", Describe(backend, action.Ouid));
    });
    add("purchaseEvent", [](LocalBackend& server, const Action& action) { return Purchase(server, action, true); });
    add("purchaseEventRun", [](LocalBackend& server, const Action& action) { return Purchase(server, action, false); });
    add("finalizeEventRun", &FinalizeRun);
    // Ranks are rewarded after the last day, when there is a new event already.
    add("finalizeEvent", [](LocalBackend&, const Action&) { return LocalBackend::Failure(ResultCode::BadParameters); });
    add("selectExplicitDeck", &SelectDeck);
    add("getEventLeaderboard", [](LocalBackend& server, const Action& action) { return DescribePage(server, action); });
    add("getEventLeaderboardRank", [](LocalBackend& server, const Action& action) {
        return JsonValue().Set("eventId", CurrentEvent()).Set("ranking", RankOf(Leaderboard(server), action.Ouid));
    });
});

}  // namespace

static bool HasRun(const JsonValue& standing) {
    const JsonValue::List& runs = standing["runs"].Items();
    return !runs.empty() && IsOpen(runs.back()) && !IsOver(runs.back());
}

JsonValue EventRuns::FindDeck(const LocalBackend& backend, const std::string& ouid) {
    JsonValue standing = StandingOf(backend, ouid);
    if (!HasRun(standing))
        return {};
    for (const Ptr<DeckInfo>& preset : Content().DeckInfo) {
        if (preset->TypeNameHash == standing["deck"].AsInt())
            return PlayerDecks::DeckOf(*preset, 0).Set("isValid", true);
    }
    return {};
}

void EventRuns::AddMatch(LocalBackend& backend, const std::string& ouid, bool isWon) {
    JsonValue standing = StandingOf(backend, ouid);
    if (!HasRun(standing))
        return;
    JsonValue::List runs = standing["runs"].Items();
    const char* count = isWon ? "wins" : "losses";
    runs.back().Set(count, runs.back()[count].AsInt() + 1);
    runs.back().Set("readyToFinalize", IsOver(runs.back()));
    Keep(backend, ouid, standing.Set("runs", runs));
}

}  // namespace LocalServer
