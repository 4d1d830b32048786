/*
 * Keeps the solo and versus arena runs of players, from buying one through drafting and matches to
 * the reward. Each request or call builds a Run, which works on a copy of the stored run, changes
 * it and writes it back with Keep. The phase is not stored but derived from class, cards and wins,
 * so steps that change these then call OfferNextCards. Ranks, quests and rewards go to the backend
 * at once, outside that copy. Both kinds share the code and differ by their entry in Kinds.
 */
#include "localserver/matches/ArenaRuns.h"

#include <algorithm>

#include "base/Lists.h"
#include "base/MurmurHash3.h"
#include "config/modes/ArenaRanks.h"
#include "config/modes/VersusArenaRules.h"
#include "localserver/Content.h"
#include "localserver/collection/Possessions.h"
#include "localserver/matches/ArenaOffers.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/progress/Profiles.h"
#include "localserver/progress/QuestLog.h"
#include "localserver/shop/ShopOffers.h"

namespace LocalServer {

namespace {

using Source = PendingRewards::Source;

// Name is the key in the account's arenas and ranks and also the arenaType of requests, so
// changing it would lose stored runs. RewardSource links a run to its pending reward and tells
// solo from versus.
struct Kind {
    const char* Name;
    Source RewardSource;
    const char* RatingMode;
};
// Solo and Versus below refer to these by index, so the order matters.
constexpr Kind Kinds[] = {{"solo", Source::SoloArena, ArenaRanks::Solo},
                          {"versus", Source::VersusArena, ArenaRanks::Versus}};
constexpr const Kind& Solo = Kinds[0];
constexpr const Kind& Versus = Kinds[1];

struct Price {
    Currency Money;
    int64_t Amount;
};
constexpr Price InGold{Currency::gold, TicketPrice};
constexpr Price InTickets{Currency::tickets, 1};

// Versus runs use these too, for the number of cards at the start and the losses allowed.
const SoloArenaConstants& Rules() {
    return Content().SoloArenaData->Constants;
}

// The matches of a versus run. The first one takes all results; how many there are tells clients how many wins can be
// had. Each names somebody else, whom the computer plays when no other player is there.
std::vector<ArenaMatch> MakeRivals() {
    // The people come shuffled. With fewer of them than matches they repeat in turn: of 5 people,
    // the first is also in match 5.
    const std::vector<int32_t> people = ArenaOffers::People();
    std::vector<ArenaMatch> matches(MaxVersusArenaWins_);
    for (size_t index = 0; index < matches.size(); index++) {
        matches[index].orderIndex = static_cast<int64_t>(index);
        if (!people.empty())
            matches[index].avatarTypeHash = people[index % people.size()];
    }
    return matches;
}

// A player without a stored rank gets the lowest one, as a value that is not saved by asking for
// it.
ArenaRank FindRank(const LocalBackend& backend, const std::string& ouid, const Kind& kind) {
    return Lists::ValueAt(backend.AccountOf(ouid).arenaRanks, kind.Name,
                          {.rank = ArenaRanks::Lowest, .rankSeen = ArenaRanks::Lowest});
}

// --- One run ---

class Run {
public:
    Run(LocalBackend& backend, std::string ouid, const Kind& kind)
        : _backend(backend), _ouid(std::move(ouid)), _kind(kind) {
        // Earlier builds kept an empty run for a player who had tried to enter without a ticket.
        const auto& runs = backend.AccountOf(_ouid).arenas;
        if (const auto run = runs.find(kind.Name); run != runs.end() && !run->second.matches.empty())
            _run = run->second;
    }

    bool Exists() const { return _run.has_value(); }
    // Exists must be asked first, since Phase reads the run.
    bool IsReadyForMatch() const { return Exists() && !_run->isCompleted && Phase() == MatchSelection; }
    // A run that is over stays until its reward is claimed.
    bool IsShown() const { return Exists() && (!_run->isCompleted || HasRewards()); }

    // Without this call, changes to the run are lost. After Complete it is needed, or the account
    // would have the reward and still an open run.
    void Keep() {
        if (Exists())
            _backend.ChangeAccount(_ouid).arenas[_kind.Name] = *_run;
    }

    // Replaces the run as a whole, so cards, wins and losses of the one before go with it.
    void Begin() {
        _run = {.potentialClassTypeHashes = ArenaOffers::Classes(),
                .matches = IsSolo() ? ArenaOffers::Opponents() : MakeRivals()};
    }

    // Takes out the cards that the content no longer has. The player drafts others for them.
    void FitContent() {
        if (!Exists() || _run->isCompleted)
            return;
        auto isClass = [](int32_t id) { return bool(FindClass(id)); };
        auto isCard = [](int32_t id) { return bool(Content().FindCardById(id)); };
        // Cards and premium marks belong together by index, so both lists are rebuilt from a copy.
        // A list of marks that is too short counts as regular cards.
        const ArenaRun before = *_run;
        _run->cardTypeHashes.clear();
        _run->premiums.clear();
        for (size_t i = 0; i < before.cardTypeHashes.size(); i++) {
            if (isCard(before.cardTypeHashes[i]))
                AddCard(before.cardTypeHashes[i], i < before.premiums.size() && before.premiums[i]);
        }
        const std::vector<int32_t>& offer = _run->cardSelectionTypeHashes;
        // Phase already sees the shortened deck. If 30 cards are due and 28 are left, the run is
        // back in card selection with an empty offer, and two more are drafted.
        if (Phase() == ClassSelection && !std::ranges::all_of(_run->potentialClassTypeHashes, isClass))
            OfferClasses();
        else if (Phase() == CardSelection &&
                 (offer.empty() || !std::ranges::all_of(offer, isCard) || !isClass(_run->selectedClassTypeHash)))
            OfferNextCards();
    }

    bool SelectClass(int32_t id) {
        if (!Exists() || Phase() != ClassSelection || std::ranges::count(_run->potentialClassTypeHashes, id) == 0)
            return false;
        // Must be set before the offer is made, because Phase and the choice of cards both depend
        // on it.
        _run->selectedClassTypeHash = id;
        OfferNextCards();
        return true;
    }

    bool SelectCard(int32_t id) {
        if (!Exists() || Phase() != CardSelection || std::ranges::count(_run->cardSelectionTypeHashes, id) == 0)
            return false;
        // The premium copies are counted before the card joins the deck, so this one does not
        // count against itself.
        AddCard(id, HasPremiumLeft(id));
        OfferNextCards();
        return true;
    }

    void AddMatch(int64_t orderIndex, bool isWon) {
        // A result is dropped without notice when the run is over, still drafting, or has no such
        // place.
        if (!IsReadyForMatch() || orderIndex < 0 || orderIndex >= std::ssize(_run->matches))
            return;
        ArenaMatch& match = _run->matches[static_cast<size_t>(orderIndex)];
        (isWon ? match.wins : match.losses)++;
        // A solo match that is won is closed, a lost one can be tried again. A versus match stays
        // open, as the first one gathers the results of the whole run.
        match.completed = isWon && IsSolo();
        if (IsAllWon()) {
            ArenaRank rank = FindRank(_backend, _ouid, _kind);
            // Lower numbers are better, and 1 is the best: 5 becomes 4, and 1 stays. Complete
            // follows in the same call, so a run moves the rank once at most.
            rank.rank = std::max<int64_t>(1, rank.rank - 1);
            _backend.ChangeAccount(_ouid).arenaRanks[_kind.Name] = rank;
        }
        // Losses count over the whole run, not per match. Otherwise a solo win may make more cards
        // due, so an offer is prepared.
        if (IsAllWon() || Sum(&ArenaMatch::losses) >= Rules().LossesAllowed)
            Complete();
        else
            OfferNextCards();
    }

    // A run given up is paid for its wins like any other that ends. False means that there was
    // nothing to end.
    bool Resign() {
        const bool isRunning = Exists() && !_run->isCompleted;
        if (isRunning)
            Complete();
        return isRunning;
    }

    // The boss is told by its address, so the match must be a reference into this run's list and
    // not a copy. With 12 matches, the last one opens after 11 wins.
    bool CanPlay(const ArenaMatch& match) const {
        const bool isBossOpen = Wins() >= std::ssize(_run->matches) - 1;
        const bool isBoss = &match == &_run->matches.back();
        return !_run->isCompleted && !match.completed && (isBossOpen || !isBoss);
    }

    // Returns a copy, because the run it comes from may be a temporary.
    std::optional<ArenaMatch> FindMatch(int64_t orderIndex) const {
        const ArenaMatch* match = Exists() ? Lists::Find(_run->matches, orderIndex, &ArenaMatch::orderIndex) : nullptr;
        return match && CanPlay(*match) ? std::optional(*match) : std::nullopt;
    }

    // Wins and losses both lead on to the next person: after 4 wins and 1 loss it is index 5. The
    // remainder keeps the index valid when losses carry the count past the end. The list is not
    // empty, as the constructor takes no run without matches.
    int32_t NextRival() const {
        const auto played = static_cast<size_t>(Wins() + Sum(&ArenaMatch::losses));
        return _run->matches[played % _run->matches.size()].avatarTypeHash;
    }

    JsonValue Describe() const {
        JsonValue matches{JsonValue::List()};
        // Whether a match can be played depends on the wins so far, so it is worked out for each
        // answer and not stored.
        for (const ArenaMatch& match : _run->matches)
            matches.Append(StoredForm::ToJson(match).Set("canSelect", CanPlay(match)));
        return StoredForm::ToJson(*_run)
            .Set("arenaType", _kind.Name)
            .Set("phase", Phase())
            .Set("hasRewards", HasRewards())
            .Set("matches", matches);
    }

    StoredDeck MakeDeck() const {
        StoredDeck deck;
        for (size_t i = 0; i < _run->cardTypeHashes.size(); i++) {
            const bool isPremium = IsPremium(i);
            // Every drafted card becomes an entry of its own with exactly one copy, regular or
            // premium, even if its id is in the deck twice.
            deck.cards.push_back(
                {.typeHash = _run->cardTypeHashes[i], .numRegular = !isPremium, .numPremium = isPremium});
        }
        return deck;
    }

    int64_t Wins() const { return Sum(&ArenaMatch::wins); }

private:
    // Describe passes these on to clients as the phase, so keep their order.
    enum PhaseOfRun { ClassSelection, CardSelection, MatchSelection };

    bool IsSolo() const { return _kind.RewardSource == Source::SoloArena; }
    bool IsAllWon() const { return Wins() >= (IsSolo() ? Rules().TotalNumMatches : MaxVersusArenaWins_); }
    bool IsPremium(size_t place) const { return place < _run->premiums.size() && _run->premiums[place]; }

    // Needs a run. With 30 cards due at the start and 1 after each win, a solo run with 2 wins
    // needs 32, so a deck of 31 means card selection. Versus runs draft at the start only, and a
    // completed run asks for no more cards.
    PhaseOfRun Phase() const {
        if (_run->selectedClassTypeHash == 0)
            return ClassSelection;
        int64_t due = Rules().CardsToDraftAtStart;
        if (IsSolo())
            due += Wins() * Rules().CardsToDraftAfterWin;
        return std::ssize(_run->cardTypeHashes) < due && !_run->isCompleted ? CardSelection : MatchSelection;
    }

    int64_t Sum(int64_t ArenaMatch::* count) const {
        int64_t sum = 0;
        for (const ArenaMatch& match : _run->matches)
            sum += match.*count;
        return sum;
    }

    // As clients show it: each premium copy that the player owns may be drafted once.
    bool HasPremiumLeft(int32_t id) const {
        // With 2 premium copies owned and 1 in the deck, the next is premium as well and the third
        // is regular. Owning none does not prevent the draft.
        int64_t left = Possessions(_backend, _ouid).CopiesOf(id).Premium;
        for (size_t i = 0; i < _run->cardTypeHashes.size(); i++)
            left -= _run->cardTypeHashes[i] == id && IsPremium(i);
        return left > 0;
    }

    // Null when the content has no such class. Versus runs draft from the same classes.
    static Ptr<ArenaClass> FindClass(int32_t id) { return FindById(Content().SoloArenaData->ArenaClasses, id); }

    void OfferClasses() {
        // Class 0 is what sends Phase back to class selection. Cards drafted so far stay.
        _run->selectedClassTypeHash = 0;
        _run->potentialClassTypeHashes = ArenaOffers::Classes();
    }

    void AddCard(int32_t id, bool isPremium) {
        _run->cardTypeHashes.push_back(id);
        _run->premiums.push_back(isPremium);
    }

    void OfferNextCards() {
        // Cleared even if nothing is due, so that a finished draft leaves no old offer from which
        // SelectCard could take.
        _run->cardSelectionTypeHashes.clear();
        if (Phase() != CardSelection)
            return;
        // When the content no longer has the run's class, the draft goes on with another one.
        if (Ptr<ArenaClass> arenaClass = FindClass(_run->selectedClassTypeHash))
            _run->cardSelectionTypeHashes = ArenaOffers::Cards(*arenaClass, _run->cardTypeHashes);
        else
            OfferClasses();
    }

    // Callers make sure that the run is not completed yet, since a second call would add quest
    // progress and rewards again.
    void Complete() {
        constexpr int64_t GoldPerWin = 25;
        constexpr const char* Trophy = "cardback_clockwork";
        using enum RewardContainerType;
        _run->isCompleted = true;
        if (IsSolo())
            Profiles::AddOnboardingFlags(_backend, _ouid, BitOf(OnboardingProgressType::HasUnlockedVersusArena));
        QuestLog::Add(_backend, _ouid,
                      IsSolo() ? QuestGoalType::CompleteSoloArenas : QuestGoalType::CompleteVersusArenas);
        // Even a run without wins brings 25 gold and a card pack; 7 wins bring 200 gold. The
        // trophy comes on top when all is won and the player does not own it.
        std::vector<RewardPart> rewards{PendingRewards::Money(Currency::gold, GoldPerWin * (1 + Wins())),
                                        PendingRewards::Goods("cardpack_core", Box)};
        if (IsAllWon() && !Possessions(_backend, _ouid).HasItem("cardback", Trophy))
            rewards.push_back(PendingRewards::Goods(Trophy, Box));
        PendingRewards::Add(_backend, _ouid, _kind.RewardSource, rewards);
    }

    // Looks for a reward of this kind, whichever run it came from. While there is one, a completed
    // run stays shown and Purchase begins no other.
    bool HasRewards() const {
        return Lists::Find(_backend.AccountOf(_ouid).rewards, _kind.RewardSource, &PendingReward::source);
    }

    LocalBackend& _backend;
    const std::string _ouid;
    // Refers to an entry of Kinds, which lasts as long as the program.
    const Kind& _kind;
    std::optional<ArenaRun> _run;
};

// --- Actions ---

JsonValue DescribeAll(LocalBackend& backend, const std::string& ouid) {
    JsonValue runs{JsonValue::List()};
    for (const Kind& kind : Kinds) {
        if (Run run(backend, ouid, kind); run.IsShown())
            runs.Append(run.Describe());
    }
    // The prices are the same constants that Purchase charges, so what clients show and what is
    // paid agree.
    return JsonValue().Set(
        "clientData",
        JsonValue().Set("costGold", InGold.Amount).Set("costTickets", InTickets.Amount).Set("instances", runs));
}

bool Purchase(LocalBackend& backend, Run& run, const Action& action) {
    static constexpr Price Prices[] = {InGold, InTickets};
    const Price* price = Lists::Find(Prices, ParseEnum<Currency>(action.Body["currencyType"].AsText()), &Price::Money);
    // Comes before Spend, so that a refused request costs nothing. A run that is completed and
    // claimed is no longer shown and may be replaced.
    if (run.IsShown() || !price)
        return false;
    // A lack of tickets is no failure: when the answer has no run, the client offers some.
    if (!Possessions(backend, action.Ouid).Spend(price->Money, price->Amount))
        return price->Money == Currency::tickets;
    run.Begin();
    return true;
}

const BackendPart arenas([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Arena, "fetchActiveArenaInstances",
                       [&backend](const Action& action) { return DescribeAll(backend, action.Ouid); });
    using Step = bool (*)(LocalBackend& backend, Run& run, const Action& action);
    // Wraps a step so that all actions go the same way: find the kind, load the run, do the step,
    // keep it, and answer with both runs. When the step returns false, Keep is skipped and the
    // stored run stays as it was.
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
    add("selectClassType", [](LocalBackend&, Run& run, const Action& action) {
        return run.SelectClass(static_cast<int32_t>(action.Body["classTypeHash"].AsInt()));
    });
    add("selectCard", [](LocalBackend&, Run& run, const Action& action) {
        return run.SelectCard(static_cast<int32_t>(action.Body["cardTypeHash"].AsInt()));
    });
    add("resignArena", [](LocalBackend&, Run& run, const Action&) { return run.Resign(); });
});

}  // namespace

std::optional<StoredDeck> ArenaRuns::FindDeck(LocalBackend& backend, const std::string& ouid,
                                              const std::string& arenaType) {
    // The type must be one of the names in Kinds, since the result of the search is used
    // unchecked. No deck comes back while cards are still to be drafted or once the run is over.
    const Run run(backend, ouid, *std::ranges::find(Kinds, arenaType, &Kind::Name));
    return run.IsReadyForMatch() ? std::optional(run.MakeDeck()) : std::nullopt;
}

std::optional<ArenaMatch> ArenaRuns::FindMatch(LocalBackend& backend, const std::string& ouid, int64_t orderIndex) {
    return Run(backend, ouid, Solo).FindMatch(orderIndex);
}

int32_t ArenaRuns::FindRival(LocalBackend& backend, const std::string& ouid) {
    const Run run(backend, ouid, Versus);
    return run.Exists() ? run.NextRival() : 0;
}

void ArenaRuns::FitContent(LocalBackend& backend, const std::string& ouid) {
    for (const Kind& kind : Kinds) {
        Run run(backend, ouid, kind);
        run.FitContent();
        run.Keep();
    }
}

int64_t ArenaRuns::CountWins(LocalBackend& backend, const std::string& ouid, const std::string& arenaType) {
    const Run run(backend, ouid, *std::ranges::find(Kinds, arenaType, &Kind::Name));
    // Wins of a completed run still count until the next purchase replaces it.
    return run.Exists() ? run.Wins() : 0;
}

std::vector<std::string> ArenaRuns::FindLanes(const ArenaMatch& match) {
    // The match has only the hash, so the lanes are hashed again until one agrees. The list stays
    // empty when none does, as for a scenario's match if Default is not among the possible lanes.
    for (CardLaneType lane : Content().SoloArenaData->PossibleLanes) {
        if (match.laneTypeHash2 == MurmurHash3::Hash(ToString(lane)))
            return {"Default", std::string(ToString(lane))};
    }
    return {};
}

JsonValue ArenaRuns::WithRanks(LocalBackend& backend, const std::string& ouid, JsonValue ratings) {
    // Both kinds are appended even for a player who has never finished a run; FindRank then gives
    // the lowest rank.
    for (const Kind& kind : Kinds)
        ratings.Append(StoredForm::ToJson(FindRank(backend, ouid, kind)).Set("ratingMode", kind.RatingMode));
    return ratings;
}

void ArenaRuns::SetRanksSeen(LocalBackend& backend, const std::string& ouid) {
    for (const Kind& kind : Kinds) {
        ArenaRank rank = FindRank(backend, ouid, kind);
        // AddMatch raises the rank alone, so the two differ from a fully won run until this call.
        rank.rankSeen = rank.rank;
        backend.ChangeAccount(ouid).arenaRanks[kind.Name] = rank;
    }
}

void ArenaRuns::AddMatch(LocalBackend& backend, const std::string& ouid, const std::string& arenaType,
                         int64_t orderIndex, bool isWon) {
    auto kind = std::ranges::find(Kinds, arenaType, &Kind::Name);
    // An unknown type is ignored here, so results of matches outside the arena change nothing.
    if (kind == std::end(Kinds))
        return;
    Run run(backend, ouid, *kind);
    run.AddMatch(orderIndex, isWon);
    run.Keep();
}

}  // namespace LocalServer
