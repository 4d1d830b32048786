#include "localserver/matches/ArenaRuns.h"

#include <algorithm>

#include "base/MurmurHash3.h"
#include "config/modes/VersusArenaRules.h"
#include "localserver/Content.h"
#include "localserver/collection/Possessions.h"
#include "localserver/matches/ArenaOffers.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/progress/Profiles.h"
#include "localserver/progress/QuestLog.h"

namespace LocalServer {

namespace {

using Source = PendingRewards::Source;

struct Kind {
    std::string_view Name;
    Source RewardSource;
};
constexpr Kind Kinds[] = {{"solo", Source::SoloArena}, {"versus", Source::VersusArena}};

struct Price {
    std::string_view Currency;
    int64_t Amount;
};
constexpr Price Prices[] = {{"gold", 150}, {"tickets", 1}};

constexpr int64_t LowestRank = 9;

const SoloArenaConstants& Rules() {
    return Content().SoloArenaData->Constants;
}

// The first one takes all results. Clients tell by their number how many wins there are to be had.
JsonValue::List MakeRivals() {
    JsonValue::List matches;
    for (int i = 0; i < MaxVersusArenaWins_; i++)
        matches.push_back(JsonValue().Set("orderIndex", i));
    return matches;
}

JsonValue FindRank(LocalBackend& backend, const std::string& ouid, const Kind& kind) {
    JsonValue rank = backend.State("accounts")[ouid]["arenaRanks"][kind.Name];
    if (rank.IsNull())
        rank.Set("rank", LowestRank).Set("rankSeen", LowestRank);
    return rank;
}

void KeepRank(LocalBackend& backend, const std::string& ouid, const Kind& kind, const JsonValue& rank) {
    backend.ChangeState("accounts", ouid).Member("arenaRanks").Set(kind.Name, rank);
}

// --- One run ---

// Kept as clients get it, but for the fields that `Describe` works out.
class Run {
public:
    Run(LocalBackend& backend, std::string ouid, const Kind& kind)
        : _backend(backend),
          _ouid(std::move(ouid)),
          _kind(kind),
          _run(backend.State("accounts")[_ouid]["arenas"][kind.Name]) {}

    bool Exists() const { return _run.IsObject(); }
    bool IsReadyForMatch() const { return Exists() && !IsCompleted() && Phase() == MatchSelection; }
    bool IsCompleted() const { return _run["isCompleted"].AsBool(); }
    // A run that is over stays until its reward is claimed.
    bool IsShown() const { return Exists() && (!IsCompleted() || HasRewards()); }

    void Keep() { _backend.ChangeState("accounts", _ouid).Member("arenas").Set(_kind.Name, _run); }

    void Begin() {
        _run = JsonValue()
                   .Set("arenaType", std::string(_kind.Name))
                   .Set("potentialClassTypeHashes", ArenaOffers::Classes())
                   .Set("matches", IsSolo() ? ArenaOffers::Opponents() : MakeRivals());
    }

    bool SelectClass(const JsonValue& id) {
        if (Phase() != ClassSelection || !IsOffered("potentialClassTypeHashes", id))
            return false;
        _run.Set("selectedClassTypeHash", id);
        OfferNextCards();
        return true;
    }

    bool SelectCard(const JsonValue& id) {
        if (Phase() != CardSelection || !IsOffered("cardSelectionTypeHashes", id))
            return false;
        const bool isPremium = HasPremiumLeft(id);
        _run.Member("cardTypeHashes").Append(id);
        _run.Member("premiums").Append(isPremium);
        OfferNextCards();
        return true;
    }

    void AddMatch(int64_t orderIndex, bool isWon) {
        JsonValue::List matches = _run["matches"].Items();
        if (!IsReadyForMatch() || orderIndex < 0 || orderIndex >= std::ssize(matches))
            return;
        JsonValue& match = matches[static_cast<size_t>(orderIndex)];
        const char* count = isWon ? "wins" : "losses";
        match.Set(count, match[count].AsInt() + 1);
        match.Set("completed", isWon && IsSolo());
        _run.Set("matches", matches);
        if (IsAllWon()) {
            JsonValue rank = FindRank(_backend, _ouid, _kind);
            KeepRank(_backend, _ouid, _kind, rank.Set("rank", std::max<int64_t>(1, rank["rank"].AsInt() - 1)));
        }
        if (IsAllWon() || Sum("losses") >= Rules().LossesAllowed)
            Complete();
        else
            OfferNextCards();
    }

    void Complete() {
        constexpr int64_t GoldPerWin = 25;
        _run.Set("isCompleted", true);
        if (IsSolo())
            Profiles::AddOnboardingFlags(_backend, _ouid, BitOf(OnboardingProgressType::HasUnlockedVersusArena));
        QuestLog::Add(_backend, _ouid,
                      IsSolo() ? QuestGoalType::CompleteSoloArenas : QuestGoalType::CompleteVersusArenas);
        auto box = [](const char* bundle) {
            return PendingRewards::Goods(bundle, RewardContainerType::Box).Set("bundleCount", 1);
        };
        JsonValue::List rewards{PendingRewards::Money("gold", GoldPerWin * (1 + Sum("wins"))), box("cardpack_core")};
        constexpr const char* Trophy = "cardback_clockwork";
        if (IsAllWon() && !Possessions(_backend, _ouid).HasItem("cardback", Trophy))
            rewards.push_back(box(Trophy));
        PendingRewards::Add(_backend, _ouid, _kind.RewardSource, rewards);
    }

    JsonValue Describe() const {
        JsonValue described = _run;
        JsonValue::List matches = _run["matches"].Items();
        bool isBossOpen = Sum("wins") >= std::ssize(matches) - 1;
        for (JsonValue& match : matches) {
            bool isBoss = matches.size() > 1 && &match == &matches.back();
            match.Set("canSelect", !IsCompleted() && !match["completed"].AsBool() && (isBossOpen || !isBoss));
        }
        return described.Set("phase", Phase()).Set("hasRewards", HasRewards()).Set("matches", matches);
    }

    JsonValue DescribeDeck() const {
        JsonValue lines{JsonValue::List()};
        for (size_t i = 0; i < _run["cardTypeHashes"].Size(); i++)
            lines.Append(JsonValue()
                             .Set("typeHash", _run["cardTypeHashes"][i])
                             .Set(_run["premiums"][i].AsBool() ? "numPremium" : "numRegular", 1));
        return JsonValue().Set("cards", lines).Set("isValid", true);
    }

private:
    enum PhaseOfRun { ClassSelection, CardSelection, MatchSelection };

    bool IsSolo() const { return _kind.RewardSource == Source::SoloArena; }
    bool IsAllWon() const { return Sum("wins") >= (IsSolo() ? Rules().TotalNumMatches : MaxVersusArenaWins_); }

    PhaseOfRun Phase() const {
        if (_run["selectedClassTypeHash"].AsInt() == 0)
            return ClassSelection;
        int64_t due = Rules().CardsToDraftAtStart;
        if (IsSolo())
            due += Sum("wins") * Rules().CardsToDraftAfterWin;
        return std::ssize(_run["cardTypeHashes"].Items()) < due && !IsCompleted() ? CardSelection : MatchSelection;
    }

    int64_t Sum(const char* count) const {
        int64_t sum = 0;
        for (const JsonValue& match : _run["matches"].Items())
            sum += match[count].AsInt();
        return sum;
    }

    bool IsOffered(const char* list, const JsonValue& id) const {
        const JsonValue::List& offered = _run[list].Items();
        return std::ranges::find(offered, id) != offered.end();
    }

    // As clients show it: each premium copy that the player owns may be drafted once.
    bool HasPremiumLeft(const JsonValue& id) const {
        int64_t left = Possessions(_backend, _ouid).CopiesOf(static_cast<int32_t>(id.AsInt())).Premium;
        for (size_t i = 0; i < _run["cardTypeHashes"].Size(); i++)
            left -= _run["cardTypeHashes"][i] == id && _run["premiums"][i].AsBool();
        return left > 0;
    }

    void OfferNextCards() {
        auto chosen = static_cast<int32_t>(_run["selectedClassTypeHash"].AsInt());
        Ptr<ArenaClass> arenaClass = FindById(Content().SoloArenaData->ArenaClasses, chosen);
        bool isDue = Phase() == CardSelection && arenaClass;
        _run.Set("cardSelectionTypeHashes",
                 isDue ? ArenaOffers::Cards(*arenaClass, _run["cardTypeHashes"].Items()) : JsonValue::List());
    }

    bool HasRewards() const {
        const JsonValue::List& rewards = _backend.State("accounts")[_ouid]["rewards"].Items();
        return std::ranges::any_of(rewards, [this](const JsonValue& reward) {
            return reward["source"].AsInt() == static_cast<int>(_kind.RewardSource);
        });
    }

    LocalBackend& _backend;
    const std::string _ouid;
    const Kind& _kind;
    JsonValue _run;
};

// --- Actions ---

JsonValue DescribeAll(LocalBackend& backend, const std::string& ouid) {
    JsonValue runs{JsonValue::List()};
    for (const Kind& kind : Kinds) {
        if (Run run(backend, ouid, kind); run.IsShown())
            runs.Append(run.Describe());
    }
    return JsonValue().Set(
        "clientData",
        JsonValue().Set("costGold", Prices[0].Amount).Set("costTickets", Prices[1].Amount).Set("instances", runs));
}

bool Purchase(LocalBackend& backend, Run& run, const Action& action) {
    auto price = std::ranges::find(Prices, action.Body["currencyType"].AsText(), &Price::Currency);
    if (run.IsShown() || price == std::end(Prices))
        return false;
    // An answer without a run makes the client offer tickets.
    if (!Possessions(backend, action.Ouid).Spend(price->Currency, price->Amount))
        return price->Currency == "tickets";
    run.Begin();
    return true;
}

const BackendPart arenas([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Arena, "fetchActiveArenaInstances",
                       [&backend](const Action& action) { return DescribeAll(backend, action.Ouid); });
    using Step = bool (*)(LocalBackend& backend, Run& run, const Action& action);
    auto add = [&backend](std::string_view name, Step step) {
        backend.ForPlayers(EndpointType::Arena, name, [&backend, step](const Action& action) {
            auto kind = std::ranges::find(Kinds, action.Body["arenaType"].AsText(), &Kind::Name);
            if (kind == std::end(Kinds))
                return LocalBackend::Failure(ResultCode::BadParameters);
            Run run(backend, action.Ouid, *kind);
            if (!step(backend, run, action))
                return LocalBackend::Failure(ResultCode::BadParameters);
            run.Keep();
            return DescribeAll(backend, action.Ouid);
        });
    };
    add("purchaseArena", &Purchase);
    add("selectClassType",
        [](LocalBackend&, Run& run, const Action& action) { return run.SelectClass(action.Body["classTypeHash"]); });
    add("selectCard",
        [](LocalBackend&, Run& run, const Action& action) { return run.SelectCard(action.Body["cardTypeHash"]); });
    add("resignArena", [](LocalBackend&, Run& run, const Action&) {
        bool isRunning = run.Exists() && !run.IsCompleted();
        if (isRunning)
            run.Complete();
        return isRunning;
    });
});

}  // namespace

JsonValue ArenaRuns::FindDeck(LocalBackend& backend, const std::string& ouid, const std::string& arenaType) {
    Run run(backend, ouid, *std::ranges::find(Kinds, arenaType, &Kind::Name));
    return run.IsReadyForMatch() ? run.DescribeDeck() : JsonValue();
}

JsonValue ArenaRuns::FindOpponent(LocalBackend& backend, const std::string& ouid, int64_t orderIndex) {
    const JsonValue run = Run(backend, ouid, Kinds[0]).Describe();
    const JsonValue& match = run["matches"][static_cast<size_t>(orderIndex)];
    return match["canSelect"].AsBool() ? match : JsonValue();
}

std::vector<std::string> ArenaRuns::FindLanes(const JsonValue& opponent) {
    for (CardLaneType lane : Content().SoloArenaData->PossibleLanes) {
        if (opponent["laneTypeHash2"] == JsonValue(MurmurHash3::Hash(ToString(lane))))
            return {"Default", std::string(ToString(lane))};
    }
    return {};
}

JsonValue ArenaRuns::WithRanks(LocalBackend& backend, const std::string& ouid, JsonValue ratings) {
    for (const Kind& kind : Kinds)
        ratings.Append(FindRank(backend, ouid, kind).Set("ratingMode", std::string(kind.Name) + "Arena"));
    return ratings;
}

void ArenaRuns::SetRanksSeen(LocalBackend& backend, const std::string& ouid) {
    for (const Kind& kind : Kinds) {
        JsonValue rank = FindRank(backend, ouid, kind);
        KeepRank(backend, ouid, kind, rank.Set("rankSeen", JsonValue(rank["rank"])));
    }
}

void ArenaRuns::AddMatch(LocalBackend& backend, const std::string& ouid, const std::string& arenaType,
                         int64_t orderIndex, bool isWon) {
    auto kind = std::ranges::find(Kinds, arenaType, &Kind::Name);
    if (kind == std::end(Kinds))
        return;
    Run run(backend, ouid, *kind);
    run.AddMatch(orderIndex, isWon);
    run.Keep();
}

}  // namespace LocalServer
