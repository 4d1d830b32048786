#include "localserver/progress/MatchStats.h"

#include <span>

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

std::string Join(const JsonValue::List& texts) {
    std::string joined;
    for (const JsonValue& text : texts)
        joined += (joined.empty() ? "" : ",") + text.AsText();
    return joined;
}

void Count(JsonValue& stats, const std::string& category) {
    JsonValue& count = stats.Member(category);
    count = count.AsInt() + 1;
}

const BackendPart stats([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Stats, "fetch", [&backend](const Action& action) {
        const JsonValue& account = backend.State("accounts")[action.Ouid];
        JsonValue counts{JsonValue::List()};
        for (const char* category : account.Has("stats") ? std::span(Categories) : std::span<const char* const>())
            counts.Append(JsonValue().Set("category", category).Set("value", account["stats"][category].AsInt()));
        return JsonValue().Set("stats", counts).Set("matchHistory", account["matchHistory"].Items());
    });
});

}  // namespace

void MatchStats::Add(LocalBackend& backend, const std::string& ouid, const JsonValue& match) {
    JsonValue& account = backend.ChangeState("accounts", ouid);
    JsonValue& counts = account.Member("stats");
    Count(counts, "matches");
    if (std::string result = match["result"].AsText(); result != "draw") {
        const std::string category = result == "win" ? "wins" : "losses";
        Count(counts, category);
        for (const JsonValue& colour : match["deckColors"].Items())
            Count(counts, category + "_" + Text::ToLower(colour.AsText()));
    }

    JsonValue entry = match;
    entry.Set("deckColors", Join(match["deckColors"].Items()))
        .Set("opponentDeckColors", Join(match["opponentDeckColors"].Items()));
    JsonValue::List history = account["matchHistory"].Items();
    history.insert(history.begin(), entry);
    if (history.size() > LongestHistory)
        history.pop_back();
    account.Set("matchHistory", history);
}

void MatchStats::RenameOpponent(LocalBackend& backend, const std::string& from, const std::string& to) {
    for (const auto& [ouid, account] : backend.State("accounts").Members()) {
        JsonValue::List history = account["matchHistory"].Items();
        bool isKnown = false;
        for (JsonValue& match : history) {
            if (match["opponentNickname"].AsText() != from)
                continue;
            match.Set("opponentNickname", to);
            isKnown = true;
        }
        if (isKnown)
            backend.ChangeState("accounts", ouid).Set("matchHistory", history);
    }
}

}  // namespace LocalServer
