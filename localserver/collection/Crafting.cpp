/*
 * Trades gems for copies of cards and back, on the calls of signed-on players. A trade reads the
 * order from the body of the call, holds the amount against a limit drawn from the copies owned,
 * and then moves gems and copies through Possessions. Where copies are sold, PlayerDecks adjusts
 * the decks afterwards; that step has to come last, because it reads what the player still owns.
 * Purchases also count toward a quest goal.
 */
#include <algorithm>

#include "localserver/Content.h"
#include "localserver/collection/CardPrices.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/progress/QuestLog.h"

namespace LocalServer {

// Players make cards from gems, and melt cards into gems.

namespace {

struct Order {
    Ptr<::Card> Card;
    bool IsPremium;
    int64_t Amount;
};

Order OrderOf(const Action& action) {
    return {.Card = Content().FindCardById(static_cast<int32_t>(action.Body["typeHash"].AsInt())),
            .IsPremium = action.Body["isPremium"].AsBool(),
            .Amount = action.Body["amount"].AsInt()};
}

// The two finishes are counted apart: with 4 as MaxCopies, a player with 3 regular and 4 premium
// copies can still buy one regular. The result is zero or negative when the player has enough, and
// then callers refuse any amount, as they ask for at least 1.
int64_t MostToBuy(const Card& card, CardCopies owned, bool isPremium) {
    const bool isForSale = card.CanBuy() || (card.CanBuyOncePurchased() && owned.Total() > 0);
    return isForSale ? card.MaxCopies - owned.Of(isPremium) : 0;
}

// A card that sells only above the limit keeps MaxCopies of the same finish: with a limit of 4, 6
// copies leave 2 to sell, and 3 copies give -1, which refuses any amount.
int64_t MostToSell(const Card& card, CardCopies owned, bool isPremium) {
    const int64_t mustStay = card.CanSell() ? 0 : card.MaxCopies;
    return CardPrices::CanBeMelted(card) ? owned.Of(isPremium) - mustStay : 0;
}

JsonValue Describe(const Possessions& owned, int32_t card) {
    return JsonValue()
        .Set("cardTypeHash", card)
        .Set("gems", owned.Amount(Currency::gems))
        .Set("numRegular", owned.CopiesOf(card).Regular)
        .Set("numPremium", owned.CopiesOf(card).Premium)
        .Set("ghostedChange", PlayerDecks(owned.Backend(), owned.Ouid()).Hold(card));
}

JsonValue Purchase(LocalBackend& backend, const Action& action) {
    Possessions owned(backend, action.Ouid);
    const auto [card, isPremium, amount] = OrderOf(action);
    if (!card || amount < 1 || amount > MostToBuy(*card, owned.CopiesOf(card->ResourceId.Id), isPremium))
        return LocalBackend::Failure(ResultCode::BadParameters);
    // The last step that can refuse, so copies are added only once the gems are paid.
    if (!owned.Spend(Currency::gems, amount * CardPrices::Of(*card).ForPurchase(isPremium)))
        return LocalBackend::Failure(ResultCode::ShopFailedPurchase);
    owned.AddCards(card->ResourceId.Id, amount, isPremium);
    QuestLog::Add(backend, action.Ouid, QuestGoalType::SoulSummonCards, amount);
    return Describe(owned, card->ResourceId.Id);
}

JsonValue Sell(LocalBackend& backend, const Action& action) {
    Possessions owned(backend, action.Ouid);
    const auto [card, isPremium, amount] = OrderOf(action);
    if (!card || amount < 1 || amount > MostToSell(*card, owned.CopiesOf(card->ResourceId.Id), isPremium))
        return LocalBackend::Failure(ResultCode::BadParameters);
    owned.Add(Currency::gems, amount * CardPrices::Of(*card).ForSale(isPremium));
    owned.AddCards(card->ResourceId.Id, -amount, isPremium);
    PlayerDecks(backend, action.Ouid).ReplaceSold(card->ResourceId.Id);
    return Describe(owned, card->ResourceId.Id);
}

// What is left of one card when its extras are sold: up to `most` of each finish or, with a priority, of both together.
// The finish that the priority names is sold first.
CardCopies Kept(CardCopies owned, int64_t most, const std::string& priority) {
    // With `most` 4 and 3 copies of each finish, "nonPremiums" keeps 3 premium and 1 regular,
    // "premiums" the reverse, and without a priority all 6 stay. Neither count can turn negative,
    // since the other is already at most `most`.
    CardCopies kept{std::min(owned.Regular, most), std::min(owned.Premium, most)};
    if (priority == "nonPremiums")
        kept.Regular = std::min(kept.Regular, most - kept.Premium);
    else if (priority == "premiums")
        kept.Premium = std::min(kept.Premium, most - kept.Regular);
    return kept;
}

JsonValue SellExtras(LocalBackend& backend, const Action& action) {
    Possessions owned(backend, action.Ouid);
    const std::string priority = action.Body["priority"].AsText();
    PlayerDecks decks(backend, action.Ouid);
    int64_t gems = 0;
    for (const auto& [id, copies] : owned.Cards()) {
        Ptr<Card> card = Content().FindCardById(id);
        if (!card || !CardPrices::CanBeMelted(*card))
            continue;
        const CardCopies before = owned.CopiesOf(id);
        const CardCopies kept = Kept(before, card->MaxCopies, priority);
        // Neither finish ever grows in Kept, so equal totals mean that nothing is sold.
        if (kept.Total() == before.Total())
            continue;
        const CardPrices& prices = CardPrices::Of(*card);
        gems += (before.Regular - kept.Regular) * prices.Sell + (before.Premium - kept.Premium) * prices.PremiumSell;
        // The differences are zero or negative here, so these calls take copies away.
        owned.AddCards(id, kept.Regular - before.Regular);
        owned.AddCards(id, kept.Premium - before.Premium, true);
        decks.ReplaceSold(id);
    }
    owned.Add(Currency::gems, gems);
    return JsonValue().Set("numGems", gems);
}

const BackendPart crafting([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Crafting, "purchase", &Purchase);
    backend.ForPlayers(EndpointType::Crafting, "sell", &Sell);
    backend.ForPlayers(EndpointType::Crafting, "soulTrapExtras", &SellExtras);
});

}  // namespace

}  // namespace LocalServer
