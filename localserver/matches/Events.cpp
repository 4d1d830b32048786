#include <algorithm>

#include "base/DateTime.h"
#include "base/MurmurHash3.h"
#include "config/modes/Goods.h"
#include "localserver/Content.h"
#include "localserver/accounts/Accounts.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/collection/Possessions.h"
#include "localserver/matches/EventDeckRules.h"
#include "localserver/matches/EventRuns.h"
#include "localserver/progress/PendingRewards.h"

namespace LocalServer {

// There is always an event, of the kind that the backend was started with. It lasts until the end of the week, and
// stays for each player until the reward for the rank is taken.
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
constexpr Words TableTexts[] = {
    {"en", "Kitchen Table Cup", "Take one of the decks on the table and win seven matches before you lose three."},
    {"de", "Küchentisch-Pokal", "Nimm eines der Decks vom Tisch und gewinne sieben Matches, bevor du drei verlierst."},
    {"es", "Copa de la Cocina", "Elige uno de los mazos de la mesa y gana siete partidas antes de perder tres."},
    {"fr", "Coupe de la Cuisine", "Prenez un des decks sur la table et gagnez sept matchs avant d'en perdre trois."},
    {"it", "Coppa della Cucina", "Prendi uno dei mazzi sul tavolo e vinci sette partite prima di perderne tre."},
    {"pl", "Puchar Kuchni", "Weź jedną z talii ze stołu i wygraj siedem meczów, zanim przegrasz trzy."},
    {"pt", "Copa da Cozinha", "Pegue um dos baralhos da mesa e vença sete partidas antes de perder três."},
    {"ru", "Кухонный кубок", "Возьмите одну из колод со стола и выиграйте семь матчей раньше, чем проиграете три."},
    {"tr", "Mutfak Kupası", "Masadaki destelerden birini al ve üç maç kaybetmeden yedi maç kazan."},
};

constexpr Words LanternTexts[] = {
    {"en", "Lantern Walk", "Build a small deck of cheap cards and find your way past seven opponents."},
    {"de", "Laternenlauf", "Baue ein kleines Deck aus billigen Karten und komm an sieben Gegnern vorbei."},
    {"es", "Paseo de Faroles", "Construye un mazo pequeño de cartas baratas y supera a siete rivales."},
    {"fr", "Marche aux Lanternes", "Bâtissez un petit deck de cartes bon marché et passez sept adversaires."},
    {"it", "Marcia delle Lanterne", "Crea un piccolo mazzo di carte economiche e supera sette avversari."},
    {"pl", "Marsz z Latarniami", "Zbuduj małą talię z tanich kart i miń siedmiu przeciwników."},
    {"pt", "Passeio das Lanternas", "Monte um baralho pequeno de cartas baratas e passe por sete adversários."},
    {"ru", "Шествие с фонарями", "Соберите небольшую колоду из дешёвых карт и пройдите мимо семи противников."},
    {"tr", "Fener Yürüyüşü", "Ucuz kartlardan küçük bir deste kur ve yedi rakibi geç."},
};

struct Kind {
    std::string_view Name;
    std::span<const Words> Texts;
    // Such an event is free, and played against the computer.
    bool HasOwnDecks = false;
    const char* Image = "";
    // In days after the beginning of Monday.
    int64_t RegistrationStart = 0;
    int64_t Start = 0;
    int64_t RegistrationEnd = 7;
};

constexpr Kind Kinds[] = {
    {.Name = "table", .Texts = TableTexts},
    {.Name = "lanterns", .Texts = LanternTexts, .HasOwnDecks = true, .Image = "lanterns"},
    {.Name = "weekend", .Texts = TableTexts, .RegistrationStart = 2, .Start = 4, .RegistrationEnd = 6},
};

struct Prize {
    int64_t Cutoff;
    int64_t Gold;
    int64_t Gems = 0;
    int64_t Packs = 0;
    int64_t Tickets = 0;
};

constexpr Prize PrizesForWins[] = {{7, 300, 100, 3, 1}, {5, 200, 50, 2}, {3, 100, 20, 1}, {1, 40}};
constexpr Prize PrizesForRanks[] = {{1, 1000, 400, 10, 5}, {10, 500, 200, 5, 2}, {25, 200, 50, 2, 1}, {100, 100, 0, 1}};

// Weeks are counted from the first Monday of 1970. The id of an event tells its week and its kind.
constexpr int64_t SecondsPerDay = 86'400;
constexpr int64_t FirstMonday = 4 * SecondsPerDay;

int64_t CurrentEvent(const LocalBackend& backend) {
    const int64_t week = (DateTime::UtcNow().ToUnixSeconds() - FirstMonday) / (7 * SecondsPerDay);
    return week * std::ssize(Kinds) + backend.State("eventKind").AsInt();
}

const Kind& KindOf(int64_t eventId) {
    return Kinds[eventId % std::ssize(Kinds)];
}

int64_t SecondsUntilDay(int64_t eventId, int64_t day) {
    return FirstMonday + (eventId / std::ssize(Kinds) * 7 + day) * SecondsPerDay - DateTime::UtcNow().ToUnixSeconds();
}

void Pay(LocalBackend& backend, const std::string& ouid, PendingRewards::Source source, const Prize& prize) {
    constexpr int Bag = 1, Box = 9;
    JsonValue::List passes;
    for (auto [currency, amount] : {std::pair("gold", prize.Gold), {"gems", prize.Gems}, {"tickets", prize.Tickets}}) {
        if (amount > 0)
            passes.push_back(JsonValue().Set(currency, amount).Set("rewardContainerType", Bag));
    }
    if (prize.Packs > 0)
        passes.push_back(JsonValue()
                             .Set("bundleKey", "cardpack_core")
                             .Set("bundleCount", prize.Packs)
                             .Set("rewardContainerType", Box));
    PendingRewards::Add(backend, ouid, source, passes);
}

// --- One player ---

bool IsOver(const JsonValue& run) {
    return run["wins"].AsInt() >= MaxWins || run["losses"].AsInt() >= MaxLosses;
}

bool IsOpen(const JsonValue& run) {
    return run["completedTime"].AsInt() == 0;
}

JsonValue StandingOf(const LocalBackend& backend, const std::string& ouid) {
    JsonValue standing = backend.State("accounts")[ouid]["event"];
    return standing["runs"].Size() > 0 ? standing : JsonValue().Set("eventId", CurrentEvent(backend));
}

bool HasEnded(const LocalBackend& backend, const JsonValue& standing) {
    return standing["eventId"].AsInt() != CurrentEvent(backend);
}

bool CountsMatches(const JsonValue& standing) {
    const JsonValue::List& runs = standing["runs"].Items();
    return !runs.empty() && IsOpen(runs.back()) && !IsOver(runs.back());
}

bool HasRun(const LocalBackend& backend, const JsonValue& standing) {
    return CountsMatches(standing) && !HasEnded(backend, standing);
}

void Keep(LocalBackend& backend, const std::string& ouid, JsonValue standing) {
    backend.ChangeState("accounts", ouid).Set("event", std::move(standing));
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
JsonValue::List Leaderboard(const LocalBackend& backend, int64_t eventId) {
    constexpr const char* First[] = {"Amber", "Bram", "Cinder", "Dorrit", "Ember", "Fennick", "Gilda", "Hob"};
    constexpr const char* Last[] = {"Wick", "Kettle", "Marsh", "Lantern", "Thimble"};
    JsonValue::List entries;
    int64_t strength = eventId;
    for (const char* first : First) {
        for (const char* last : Last) {
            strength = (strength * 37 + 11) % 101;
            entries.push_back(
                Entry(std::string(first) + " " + last, strength / 4, 3 + strength % 7, 1 + strength / 25));
        }
    }
    for (auto& [ouid, account] : backend.State("accounts").Members()) {
        // Who has taken the prizes keeps the place, until matches count anew in an event that has come back.
        for (const JsonValue& standing : {StandingOf(backend, ouid), account["lastEvent"]}) {
            const bool hasPlayed = Sum(standing, "wins") + Sum(standing, "losses") > 0;
            if (!hasPlayed || standing["eventId"].AsInt() != eventId)
                continue;
            entries.push_back(Entry(Accounts::ShownName(account), Sum(standing, "wins"), Sum(standing, "losses"),
                                    static_cast<int64_t>(standing["runs"].Size()))
                                  .Set("ouid", ouid));
            break;
        }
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
    JsonValue::List all = Leaderboard(backend, action.Body["eventId"].AsInt());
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
        .Set("eventId", action.Body["eventId"])
        .Set("totalPages", lastPage)
        .Set("userPage", rank == 0 ? -1 : (rank - 1) / size)
        .Set("list", list);
}

// --- The event ---

JsonValue DescribePrizes(std::span<const Prize> prizes) {
    using enum ContentEntryType;
    JsonValue table{JsonValue::List()};
    for (const Prize& prize : prizes) {
        JsonValue contents{JsonValue::List()};
        for (auto [type, count] : {std::pair(gold, prize.Gold),
                                   {gems, prize.Gems},
                                   {CardPack_Core, prize.Packs},
                                   {event_tickets, prize.Tickets}}) {
            if (count > 0)
                contents.Append(JsonValue().Set("ContentType", static_cast<int32_t>(type)).Set("Count", count));
        }
        table.Append(JsonValue()
                         .Set("cutoff", prize.Cutoff)
                         .Set("numGold", prize.Gold)
                         .Set("numGems", prize.Gems)
                         .Set("numTickets", prize.Tickets)
                         .Set("rewardContents", contents));
    }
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

JsonValue DescribeRules(int64_t eventId) {
    const Kind& kind = KindOf(eventId);
    const int64_t isPaid = kind.HasOwnDecks ? 0 : 1;
    JsonValue languages{JsonValue::List()};
    for (const Words& words : kind.Texts)
        languages.Append(JsonValue()
                             .Set("languageCode", words.Language)
                             .Set("title", words.Title)
                             .Set("shortDescription", words.Text)
                             .Set("longDescription", words.Text));
    return (kind.HasOwnDecks ? EventDeckRules::Describe() : JsonValue().Set("explicitDecks", DescribeDecks()))
        .Set("eventId", eventId)
        .Set("eventKey", std::string(kind.Name))
        .Set("imageKey", kind.Image)
        .Set("status", "active")
        .Set("isSolo", kind.HasOwnDecks)
        .Set("allowUnownedCards", true)
        .Set("deckSelectionType", kind.HasOwnDecks ? "built" : "explicit")
        .Set("secondsUntilRegistrationStartTime", SecondsUntilDay(eventId, kind.RegistrationStart))
        .Set("secondsUntilRegistrationEndTime", SecondsUntilDay(eventId, kind.RegistrationEnd))
        .Set("secondsUntilStartTime", SecondsUntilDay(eventId, kind.Start))
        .Set("secondsUntilEndTime", SecondsUntilDay(eventId, 7))
        .Set("costPerEntryTickets", isPaid * Prices[0].Entry)
        .Set("costPerRunTickets", isPaid * Prices[0].Run)
        .Set("costPerEntryGold", isPaid * Prices[1].Entry)
        .Set("costPerRunGold", isPaid * Prices[1].Run)
        .Set("maxAllowedRuns", MaxRuns)
        .Set("maxGames", MaxWins + MaxLosses - 1)
        .Set("maxWins", MaxWins)
        .Set("maxLosses", MaxLosses)
        .Set("minRunsForRanking", 1)
        .Set("minGamesForRanking", 1)
        .Set("scenarioTypeHash", MurmurHash3::Hash("kitchen_table"))
        .Set("maxCardTypeCopiesAllowed", 3)
        .Set("languages", languages)
        .Set("rewardTableWins", DescribePrizes(PrizesForWins))
        .Set("rewardTableRanks", DescribePrizes(PrizesForRanks));
}

JsonValue Describe(const LocalBackend& backend, const std::string& ouid) {
    JsonValue standing = StandingOf(backend, ouid);
    const int64_t eventId = standing["eventId"].AsInt();
    const JsonValue::List& runs = standing["runs"].Items();
    bool hasOpenRun = !runs.empty() && IsOpen(runs.back());
    int64_t completed = std::ranges::count_if(runs, [](const JsonValue& run) { return !IsOpen(run); });
    return DescribeRules(eventId)
        .Set("isRegistered", !runs.empty())
        .Set("totalWins", Sum(standing, "wins"))
        .Set("totalLosses", Sum(standing, "losses"))
        .Set("totalRuns", static_cast<int64_t>(runs.size()))
        .Set("totalCompletedRuns", completed)
        .Set("ranking", RankOf(Leaderboard(backend, eventId), ouid))
        .Set("hasIncompleteRun", HasRun(backend, standing))
        .Set("readyToFinalizeRun", hasOpenRun && !HasRun(backend, standing))
        .Set("readyToFinalize", HasEnded(backend, standing))
        .Set("builtDeckId", standing["builtDeckId"].AsInt())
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
    const int64_t eventId = standing["eventId"].AsInt();
    const Kind& kind = KindOf(eventId);
    const bool isInTime = !HasEnded(backend, standing) && SecondsUntilDay(eventId, kind.RegistrationStart) <= 0 &&
                          SecondsUntilDay(eventId, kind.RegistrationEnd) > 0;
    if (!isAllowed || !isInTime || price == std::end(Prices))
        return LocalBackend::Failure(ResultCode::BadParameters);
    if (!kind.HasOwnDecks &&
        !Possessions(backend, action.Ouid).Spend(price->Currency, isEntry ? price->Entry : price->Run))
        return LocalBackend::Failure(ResultCode::BadParameters);

    int64_t index = std::ssize(runs);
    standing.Member("runs").Append(
        JsonValue().Set("runIndex", index).Set("createTime", DateTime::UtcNow().ToUnixSeconds()));
    if (isEntry && kind.HasOwnDecks)
        standing.Set("builtDeckId", PlayerDecks(backend, action.Ouid).AddForEvent(eventId));
    Keep(backend, action.Ouid, standing);
    return JsonValue();
}

JsonValue FinalizeRun(LocalBackend& backend, const Action& action) {
    JsonValue standing = StandingOf(backend, action.Ouid);
    JsonValue::List runs = standing["runs"].Items();
    if (runs.empty() || !IsOpen(runs.back()))
        return LocalBackend::Failure(ResultCode::BadParameters);
    runs.back().Set("completedTime", DateTime::UtcNow().ToUnixSeconds());
    const int64_t wins = runs.back()["wins"].AsInt();
    auto prize = std::ranges::find_if(PrizesForWins, [wins](const Prize& row) { return wins >= row.Cutoff; });
    if (prize != std::end(PrizesForWins))
        Pay(backend, action.Ouid, PendingRewards::Source::EventWins, *prize);
    Keep(backend, action.Ouid, standing.Set("runs", runs));
    return JsonValue();
}

JsonValue FinalizeEvent(LocalBackend& backend, const Action& action) {
    const JsonValue standing = StandingOf(backend, action.Ouid);
    if (!HasEnded(backend, standing))
        return LocalBackend::Failure(ResultCode::BadParameters);
    FinalizeRun(backend, action);
    const int64_t rank = RankOf(Leaderboard(backend, standing["eventId"].AsInt()), action.Ouid);
    auto prize = std::ranges::find_if(PrizesForRanks, [rank](const Prize& row) { return rank <= row.Cutoff; });
    if (rank > 0 && prize != std::end(PrizesForRanks))
        Pay(backend, action.Ouid, PendingRewards::Source::EventRank, *prize);
    PlayerDecks(backend, action.Ouid).Remove(standing["builtDeckId"].AsInt());
    backend.ChangeState("accounts", action.Ouid).Set("lastEvent", StandingOf(backend, action.Ouid));
    Keep(backend, action.Ouid, {});
    return JsonValue();
}

JsonValue SelectDeck(LocalBackend& backend, const Action& action) {
    const JsonValue& deck = action.Body["deckTypeHash"];
    JsonValue::List offered = DescribeDecks().Items();
    if (std::ranges::find(offered, deck) == offered.end())
        return LocalBackend::Failure(ResultCode::BadParameters);
    Keep(backend, action.Ouid, StandingOf(backend, action.Ouid).Set("deck", deck));
    return JsonValue();
}

const BackendPart events([](LocalBackend& backend) {
    auto add = [&backend](std::string_view name, const LocalBackend::Handler& answer) {
        backend.ForPlayers(EndpointType::Events, name, [answer](LocalBackend& server, const Action& action) {
            if (action.Body["eventId"] != StandingOf(server, action.Ouid)["eventId"])
                return LocalBackend::Failure(ResultCode::BadParameters);
            return answer(server, action);
        });
    };
    backend.ForPlayers(EndpointType::Events, "fetch", [&backend](const Action& action) {
        return JsonValue().Set("eventDescription", Describe(backend, action.Ouid));
    });
    add("purchaseEvent", [](LocalBackend& server, const Action& action) { return Purchase(server, action, true); });
    add("purchaseEventRun", [](LocalBackend& server, const Action& action) { return Purchase(server, action, false); });
    add("finalizeEventRun", &FinalizeRun);
    add("finalizeEvent", &FinalizeEvent);
    add("selectExplicitDeck", &SelectDeck);
    add("getEventLeaderboard", [](LocalBackend& server, const Action& action) { return DescribePage(server, action); });
    add("getEventLeaderboardRank", [](LocalBackend& server, const Action& action) {
        const int64_t eventId = action.Body["eventId"].AsInt();
        return JsonValue().Set("eventId", eventId).Set("ranking", RankOf(Leaderboard(server, eventId), action.Ouid));
    });
});

}  // namespace

bool EventRuns::ChooseKind(LocalBackend& backend, std::string_view name) {
    auto kind = std::ranges::find(Kinds, name, &Kind::Name);
    if (kind != std::end(Kinds))
        backend.ChangeState("eventKind") = int64_t{kind - Kinds};
    return kind != std::end(Kinds);
}

bool EventRuns::IsSolo(const LocalBackend& backend, const std::string& ouid) {
    return KindOf(StandingOf(backend, ouid)["eventId"].AsInt()).HasOwnDecks;
}

JsonValue EventRuns::FindDeck(LocalBackend& backend, const std::string& ouid) {
    JsonValue standing = StandingOf(backend, ouid);
    const int64_t eventId = standing["eventId"].AsInt();
    if (!HasRun(backend, standing) || SecondsUntilDay(eventId, KindOf(eventId).Start) > 0)
        return {};
    const JsonValue own = PlayerDecks(backend, ouid).Describe();
    for (const JsonValue& deck : own.Items()) {
        if (deck["id"] == standing["builtDeckId"])
            return deck;
    }
    for (const Ptr<DeckInfo>& preset : Content().DeckInfo) {
        if (preset->TypeNameHash == standing["deck"].AsInt())
            return PlayerDecks::DeckOf(*preset, 0).Set("isValid", true);
    }
    return {};
}

void EventRuns::AddMatch(LocalBackend& backend, const std::string& ouid, bool isWon) {
    JsonValue standing = StandingOf(backend, ouid);
    // The event may have ended during the match.
    if (!CountsMatches(standing))
        return;
    JsonValue::List runs = standing["runs"].Items();
    const char* count = isWon ? "wins" : "losses";
    runs.back().Set(count, runs.back()[count].AsInt() + 1);
    runs.back().Set("readyToFinalize", IsOver(runs.back()));
    Keep(backend, ouid, standing.Set("runs", runs));
}

}  // namespace LocalServer
