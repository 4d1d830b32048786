/*
 * Answers requests about events: describing the player's event, buying runs, choosing a deck,
 * collecting rewards and reading the leaderboard. A player buys the entry, which includes the
 * first run, finalizes that run for its prize and may then buy the next. Once the event has ended,
 * finalizing it pays for the rank and clears the record, which lets the player join the event that
 * is on by then. Handlers change a copy of the standing, so nothing they do to it lasts until it
 * is kept.
 */
#include <algorithm>
#include <span>

#include "base/DateTime.h"
#include "base/Format.h"
#include "base/Lists.h"
#include "base/MurmurHash3.h"
#include "config/modes/Goods.h"
#include "localserver/Content.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/collection/Possessions.h"
#include "localserver/matches/EventDeckRules.h"
#include "localserver/matches/EventLeaderboard.h"
#include "localserver/matches/EventStanding.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/shop/ShopOffers.h"

namespace LocalServer {

namespace {

// A price in one currency. A run is paid for with either `RunInTickets` or `RunInGold`, as the
// buyer asks.
struct EventPrice {
    Currency Money;
    int64_t Amount;
};
// What each run costs.
constexpr EventPrice RunInTickets{Currency::tickets, 1};
constexpr EventPrice RunInGold{Currency::gold, TicketPrice};

// A row of a prize table. `Cutoff` is the least number of wins in `PrizesForWins`, but the last
// rank that gets the prize in `PrizesForRanks`. Amounts left out are 0 and are not paid.
struct Prize {
    int64_t Cutoff;
    int64_t Gold;
    int64_t Gems = 0;
    int64_t Packs = 0;
    int64_t Tickets = 0;
};

// Both tables are searched from the top for the first row that fits, so wins must go down and
// ranks must go up. With the row for 1 win on top, seven wins would bring only 40 gold.
constexpr Prize PrizesForWins[] = {{7, 300, 100, 3, 1}, {5, 200, 50, 2}, {3, 100, 20, 1}, {1, 40}};
constexpr Prize PrizesForRanks[] = {{1, 1000, 400, 10, 5}, {10, 500, 200, 5, 2}, {25, 200, 50, 2, 1}, {100, 100, 0, 1}};

// Gathers the parts of the prize and hands them to the pending rewards in one call, instead of
// adding them to the player's possessions here.
void Pay(LocalBackend& backend, const std::string& ouid, PendingRewards::Source source, const Prize& prize) {
    std::vector<RewardPart> parts;
    for (auto [currency, amount] :
         {std::pair(Currency::gold, prize.Gold), {Currency::gems, prize.Gems}, {Currency::tickets, prize.Tickets}}) {
        if (amount > 0)
            parts.push_back(PendingRewards::Money(currency, amount));
    }
    if (prize.Packs > 0)
        parts.push_back(PendingRewards::Goods("cardpack_core", RewardContainerType::Box, prize.Packs));
    PendingRewards::Add(backend, ouid, source, parts);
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
            // Leaves out what the row does not give, while the fields below state zero amounts
            // too.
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

// The decks offered where players do not build their own. `SelectDeck` checks against this same
// list, so what is described and what is accepted cannot differ.
JsonValue DescribeDecks() {
    JsonValue decks{JsonValue::List()};
    for (const Ptr<DeckInfo>& deck : Content().DeckInfo) {
        if (deck->IsProduction)
            decks.Append(deck->TypeNameHash);
    }
    return decks;
}

JsonValue DescribeRules(WeeklyEvent event) {
    const EventKind& kind = event.Kind();
    // A factor for the prices below: 0 makes them free for events with own decks, 1 leaves them as
    // they are.
    const int64_t isPaid = kind.HasOwnDecks ? 0 : 1;
    JsonValue languages{JsonValue::List()};
    for (size_t i = 0; i < kind.Texts.size(); i++) {
        const EventKind::Words& words = kind.Texts[i];
        languages.Append(JsonValue()
                             .Set("languageCode", words.Language)
                             .Set("title", words.Title)
                             .Set("shortDescription", words.Text)
                             .Set("longDescription", Format("{0}\n\n{1}", words.Text, RunRules[i])));
    }
    // The two sorts of event begin with different fields: the rules for building a deck, or the
    // decks to choose from. The maxGames are 7 + 3 - 1 = 9, since a run with 6 wins and 2 losses
    // is decided by its ninth match.
    return (kind.HasOwnDecks ? EventDeckRules::Describe() : JsonValue().Set("explicitDecks", DescribeDecks()))
        .Set("eventId", event.Id)
        .Set("eventKey", std::string(kind.Name))
        .Set("imageKey", kind.Image)
        .Set("status", "active")
        .Set("isSolo", kind.IsSolo)
        .Set("allowUnownedCards", true)
        .Set("deckSelectionType", kind.HasOwnDecks ? "built" : "explicit")
        .Set("secondsUntilRegistrationStartTime", event.SecondsUntil(kind.RegistrationStart))
        .Set("secondsUntilRegistrationEndTime", event.SecondsUntil(kind.RegistrationEnd))
        .Set("secondsUntilStartTime", event.SecondsUntil(kind.Start))
        .Set("secondsUntilEndTime", event.SecondsUntil(EventKind::End))
        .Set("costPerEntryTickets", isPaid * RunInTickets.Amount)
        .Set("costPerRunTickets", isPaid * RunInTickets.Amount)
        .Set("costPerEntryGold", isPaid * RunInGold.Amount)
        .Set("costPerRunGold", isPaid * RunInGold.Amount)
        .Set("maxAllowedRuns", EventStanding::MaxRuns)
        .Set("maxGames", EventStanding::MaxWins + EventStanding::MaxLosses - 1)
        .Set("maxWins", EventStanding::MaxWins)
        .Set("maxLosses", EventStanding::MaxLosses)
        .Set("minRunsForRanking", 1)
        .Set("minGamesForRanking", 1)
        .Set("scenarioTypeHash", MurmurHash3::Hash("kitchen_table"))
        .Set("maxCardTypeCopiesAllowed", 3)
        .Set("languages", languages)
        .Set("rewardTableWins", DescribePrizes(PrizesForWins))
        .Set("rewardTableRanks", DescribePrizes(PrizesForRanks));
}

JsonValue Describe(LocalBackend& backend, const std::string& ouid) {
    const EventStanding standing = EventStanding::Find(backend, ouid);
    const WeeklyEvent event = standing.Event();
    const std::vector<EventRun>& runs = standing.Runs();
    const bool hasOpenRun = standing.HasOpenRun();
    // The standing may be for an earlier event, as it stays until the player finalizes that event.
    const bool hasEnded = !event.IsOn(backend);
    // After the end an unfinished run cannot go on, so it is reported as ready to finalize
    // instead.
    const bool canPlay = standing.CountsMatches() && !hasEnded;
    const PlayerDecks decks(backend, ouid);
    const StoredDeck* built = standing.FindBuiltDeck(decks);
    // An update may leave too few cards in the deck in the middle of a run.
    const bool hasDeck = standing.Record.deck != 0 || (built && decks.IsValid(*built));
    // An open run is subtracted as 1 to get the completed ones. The deck can be changed without a
    // usable deck, without an open run, or before the first match of the open run. `hasOpenRun` is
    // tested before `runs.back()`, which needs a run to be there.
    return DescribeRules(event)
        .Set("isRegistered", !runs.empty())
        .Set("totalWins", standing.Wins())
        .Set("totalLosses", standing.Losses())
        .Set("totalRuns", std::ssize(runs))
        .Set("totalCompletedRuns", std::ssize(runs) - hasOpenRun)
        .Set("ranking", EventLeaderboard::RankOf(backend, event, ouid))
        .Set("hasIncompleteRun", canPlay)
        .Set("readyToFinalizeRun", hasOpenRun && !canPlay)
        .Set("readyToFinalize", hasEnded)
        .Set("builtDeckId", standing.Record.builtDeckId)
        .Set("canChangeDeckNow", !hasDeck || !hasOpenRun || runs.back().wins + runs.back().losses == 0)
        .Set("explicitDeckTypeHashSelected", standing.Record.deck)
        .Set("runs", StoredForm::ToJson(runs));
}

// --- Actions ---

enum class Bought { Entry, NextRun };

// The entry is for players without runs, a further run for those who have some. In both cases no
// run may be open, and there must be fewer than five.
bool CanBuy(const LocalBackend& backend, const EventStanding& standing, Bought bought) {
    const WeeklyEvent event = standing.Event();
    // Further runs keep to the registration times as well: in the weekend event none can be bought
    // on Sunday, though matches go on.
    const bool isInTime = event.IsOn(backend) && event.SecondsUntil(event.Kind().RegistrationStart) <= 0 &&
                          event.SecondsUntil(event.Kind().RegistrationEnd) > 0;
    const bool isEntered = !standing.Runs().empty();
    return isInTime && isEntered == (bought == Bought::NextRun) && !standing.HasOpenRun() &&
           std::ssize(standing.Runs()) < EventStanding::MaxRuns;
}

// The entry to the event already contains the first run.
JsonValue Purchase(LocalBackend& backend, const Action& action, Bought bought) {
    EventStanding standing = EventStanding::Find(backend, action.Ouid);
    static constexpr EventPrice EventPrices[] = {RunInTickets, RunInGold};
    // Null for a currency other than tickets and gold. Even a free event needs one of the two in
    // the request.
    const EventPrice* price =
        Lists::Find(EventPrices, ParseEnum<Currency>(action.Body["purchaseType"].AsText()), &EventPrice::Money);
    if (!CanBuy(backend, standing, bought) || !price)
        return LocalBackend::Failure(ResultCode::BadParameters);
    const bool hasOwnDecks = standing.Event().Kind().HasOwnDecks;
    // Spending comes after the other checks, so a purchase refused by them costs nothing. It is
    // skipped for events with own decks.
    if (!hasOwnDecks && !Possessions(backend, action.Ouid).Spend(price->Money, price->Amount))
        return LocalBackend::Failure(ResultCode::BadParameters);

    // The index is taken before the run is added, so the first run gets 0.
    standing.Record.runs.push_back(
        {.runIndex = std::ssize(standing.Runs()), .createTime = DateTime::UtcNow().ToUnixSeconds()});
    // The deck is made once, at the entry, and later runs go on with it.
    if (bought == Bought::Entry && hasOwnDecks)
        standing.Record.builtDeckId = PlayerDecks(backend, action.Ouid).AddForEvent(standing.Event().Id);
    standing.Keep(backend, action.Ouid);
    return JsonValue();
}

// Needs an open run. It alters the caller's `standing` as well as storing it, so the caller can go
// on working with the closed run.
void FinishRun(LocalBackend& backend, const std::string& ouid, EventStanding& standing) {
    const int64_t wins = standing.Runs().back().wins;
    // With 6 wins the row for 7 does not fit and the one for 5 does. Without a win no row fits,
    // and the run is closed with no prize.
    auto prize = std::ranges::find_if(PrizesForWins, [wins](const Prize& row) { return wins >= row.Cutoff; });
    if (prize != std::end(PrizesForWins))
        Pay(backend, ouid, PendingRewards::Source::EventWins, *prize);
    standing.CloseRun();
    standing.Keep(backend, ouid);
}

JsonValue FinalizeRun(LocalBackend& backend, const Action& action) {
    EventStanding standing = EventStanding::Find(backend, action.Ouid);
    // Does not ask whether the run is over, so a player can end it early and get the prize for the
    // wins so far.
    if (!standing.HasOpenRun())
        return LocalBackend::Failure(ResultCode::BadParameters);
    FinishRun(backend, action.Ouid, standing);
    return JsonValue();
}

JsonValue FinalizeEvent(LocalBackend& backend, const Action& action) {
    EventStanding standing = EventStanding::Find(backend, action.Ouid);
    if (standing.Event().IsOn(backend))
        return LocalBackend::Failure(ResultCode::BadParameters);
    // A run still open at the end of the event earns its prize for wins too, and is closed before
    // the record is put away below.
    if (standing.HasOpenRun())
        FinishRun(backend, action.Ouid, standing);
    const int64_t rank = EventLeaderboard::RankOf(backend, standing.Event(), action.Ouid);
    // Rank 12 is past the rows for 1 and 10 and gets the one for 25; beyond 100 there is no prize.
    // Rank 0 stands for a player who is not on the board and would fit the first row, so it is
    // ruled out below.
    auto prize = std::ranges::find_if(PrizesForRanks, [rank](const Prize& row) { return rank <= row.Cutoff; });
    if (rank > 0 && prize != std::end(PrizesForRanks))
        Pay(backend, action.Ouid, PendingRewards::Source::EventRank, *prize);
    PlayerDecks decks(backend, action.Ouid);
    // Asks for the deck first, because its number may by now belong to a deck that is not for this
    // event.
    if (standing.FindBuiltDeck(decks))
        decks.Remove(standing.Record.builtDeckId);
    Account& account = backend.ChangeAccount(action.Ouid);
    // The leaderboard falls back on this record when the current one has no matches, so the player
    // stays listed. Clearing the current one makes `EventStanding::Find` start afresh with the
    // event that is on.
    account.lastEvent = standing.Record;
    account.event = {};
    return JsonValue();
}

JsonValue SelectDeck(LocalBackend& backend, const Action& action) {
    const JsonValue& deck = action.Body["deckTypeHash"];
    JsonValue::List offered = DescribeDecks().Items();
    // Compares JSON values before the number is read, so anything that is not in the list is
    // turned away.
    if (std::ranges::find(offered, deck) == offered.end())
        return LocalBackend::Failure(ResultCode::BadParameters);
    EventStanding standing = EventStanding::Find(backend, action.Ouid);
    standing.Record.deck = static_cast<int32_t>(deck.AsInt());
    standing.Keep(backend, action.Ouid);
    return JsonValue();
}

const BackendPart events([](LocalBackend& backend) {
    // Goes without the eventId check of the others, since its answer is what names the player's
    // event.
    backend.ForPlayers(EndpointType::Events, "fetch", [&backend](const Action& action) {
        return JsonValue().Set("eventDescription", Describe(backend, action.Ouid));
    });
    // All others are for the event that the player is in.
    auto add = [&backend](std::string_view name, const LocalBackend::Handler& answer) {
        // Captures the handler by value: `answer` may refer to a temporary that is gone by the
        // time a request arrives.
        backend.ForPlayers(EndpointType::Events, name, [answer](LocalBackend& server, const Action& action) {
            // A request that names another event, such as one already finalized and replaced,
            // fails before its handler runs.
            if (action.Body["eventId"] != JsonValue(EventStanding::Find(server, action.Ouid).Record.eventId))
                return LocalBackend::Failure(ResultCode::BadParameters);
            return answer(server, action);
        });
    };
    add("purchaseEvent",
        [](LocalBackend& server, const Action& action) { return Purchase(server, action, Bought::Entry); });
    add("purchaseEventRun",
        [](LocalBackend& server, const Action& action) { return Purchase(server, action, Bought::NextRun); });
    add("finalizeEventRun", &FinalizeRun);
    add("finalizeEvent", &FinalizeEvent);
    add("selectExplicitDeck", &SelectDeck);
    // The id has been compared with the player's own event by now, so this shows the board of that
    // event only.
    add("getEventLeaderboard", [](LocalBackend& server, const Action& action) {
        return EventLeaderboard::DescribePage(server, {action.Body["eventId"].AsInt()}, action);
    });
    add("getEventLeaderboardRank", [](LocalBackend& server, const Action& action) {
        const WeeklyEvent event{action.Body["eventId"].AsInt()};
        return JsonValue()
            .Set("eventId", event.Id)
            .Set("ranking", EventLeaderboard::RankOf(server, event, action.Ouid));
    });
});

}  // namespace

}  // namespace LocalServer
