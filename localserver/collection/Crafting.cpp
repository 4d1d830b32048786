#include <algorithm>

#include "base/Text.h"
#include "localserver/Content.h"
#include "localserver/collection/CardPrices.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/progress/QuestLog.h"

namespace LocalServer {

// Cards for gems, and gems for cards.

namespace {

JsonValue Trade(LocalBackend& backend, const Action& action, bool isSale) {
    Possessions owned(backend, action.Ouid);
    Ptr<Card> card = Content().FindCardById(static_cast<int32_t>(action.Body["typeHash"].AsInt()));
    const int64_t amount = action.Body["amount"].AsInt();
    const bool isPremium = action.Body["isPremium"].AsBool();
    if (!card || amount < 1)
        return LocalBackend::Failure(ResultCode::BadParameters);
    const int32_t id = card->ResourceId.Id;
    const int64_t copies = isPremium ? owned.CopiesOf(id).Premium : owned.CopiesOf(id).Regular;
    const CardPrices& prices = CardPrices::Of(*card);
    const bool isKnown = owned.CopiesOf(id).Regular + owned.CopiesOf(id).Premium > 0;
    const bool isForSale = card->CanBuy() || (card->CanBuyOncePurchased() && isKnown);
    const int64_t mustStay = card->CanSell() ? 0 : card->MaxCopies;
    if (isSale ? !CardPrices::CanBeMelted(*card) || amount > copies - mustStay
               : !isForSale || amount > card->MaxCopies - copies)
        return LocalBackend::Failure(ResultCode::BadParameters);
    if (isSale)
        owned.Add("gems", amount * prices.ForSale(isPremium));
    else if (!owned.Spend("gems", amount * prices.ForPurchase(isPremium)))
        return LocalBackend::Failure(ResultCode::ShopFailedPurchase);
    owned.AddCards(id, isSale ? -amount : amount, isPremium);
    if (!isSale)
        QuestLog::Add(backend, action.Ouid, QuestGoalType::SoulSummonCards, amount);
    return JsonValue()
        .Set("cardTypeHash", id)
        .Set("gems", owned.Amount("gems"))
        .Set("numRegular", owned.CopiesOf(id).Regular)
        .Set("numPremium", owned.CopiesOf(id).Premium)
        .Set("ghostedChange", PlayerDecks(backend, action.Ouid).Hold(id));
}

// What stays of one card. The kind that is not to be sold fills the deck first.
Possessions::Copies Kept(Possessions::Copies owned, int64_t most, const std::string& priority) {
    Possessions::Copies kept{std::min(owned.Regular, most), std::min(owned.Premium, most)};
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
    const JsonValue cards = owned.Cards();
    for (auto& [key, copies] : cards.Members()) {
        Ptr<Card> card = Content().FindCardById(Text::ToInt(key).value_or(0));
        if (!card || !CardPrices::CanBeMelted(*card))
            continue;
        auto before = owned.CopiesOf(card->ResourceId.Id);
        auto kept = Kept(before, card->MaxCopies, priority);
        const CardPrices& prices = CardPrices::Of(*card);
        gems += (before.Regular - kept.Regular) * prices.Sell + (before.Premium - kept.Premium) * prices.PremiumSell;
        owned.AddCards(card->ResourceId.Id, kept.Regular - before.Regular, false);
        owned.AddCards(card->ResourceId.Id, kept.Premium - before.Premium, true);
        if (kept.Regular < before.Regular || kept.Premium < before.Premium)
            decks.ReplaceSold(card->ResourceId.Id);
    }
    owned.Add("gems", gems);
    return JsonValue().Set("numGems", gems);
}

const BackendPart crafting([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Crafting, "purchase",
                       [&backend](const Action& action) { return Trade(backend, action, false); });
    backend.ForPlayers(EndpointType::Crafting, "sell",
                       [&backend](const Action& action) { return Trade(backend, action, true); });
    backend.ForPlayers(EndpointType::Crafting, "soulTrapExtras", &SellExtras);
});

}  // namespace

}  // namespace LocalServer
