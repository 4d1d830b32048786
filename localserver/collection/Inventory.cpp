#include <algorithm>

#include "localserver/Content.h"
#include "localserver/collection/CardPrices.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/progress/QuestLog.h"

namespace LocalServer {

// The player's collection: all cards that can be collected, and how many of each the player owns.

namespace {

JsonValue Describe(const Card& card, CardCopies owned, const JsonValue& seen) {
    const CardPrices& prices = CardPrices::Of(card);
    JsonValue colors{JsonValue::List()};
    for (CardSubtype subtype : card.Subtypes) {
        if (SubtypeUtils::IsColorSubtype(subtype))
            colors.Append(ToString(subtype));
    }
    return JsonValue()
        .Set("typeHash", card.ResourceId.Id)
        .Set("typeName", card.ResourceId.UniqueName)
        .Set("numRegular", owned.Regular)
        .Set("numPremium", owned.Premium)
        .Set("regularSeen", seen["regular"].AsBool())
        .Set("premiumSeen", seen["premium"].AsBool())
        .Set("canCraft", card.CanBuy() || (owned.Total() > 0 && CardPrices::CanBeMelted(card)))
        .Set("maxCopies", card.MaxCopies)
        .Set("rarity", ToString(card.Rarity))
        .Set("purchasePriceGems", prices.Purchase)
        .Set("sellPriceGems", prices.Sell)
        .Set("premiumPurchasePriceGems", prices.PremiumPurchase)
        .Set("premiumSellPriceGems", prices.PremiumSell)
        .Set("alternateOfCardTypeHash", card.AlternateOfCard.resourceId)
        .Set("exportCode", card.ExportCode)
        .Set("colorSubTypes", colors);
}

JsonValue DescribeCards(const Possessions& owned, const JsonValue& seen) {
    JsonValue::List cards;
    for (const Ptr<CardSet>& set : Content().CardCollection) {
        for (const Ptr<Card>& card : set->Cards) {
            // Also those that show only when owned: clients sort their cards once, and hide these themselves.
            const int32_t id = card->ResourceId.Id;
            if (card->Production && (card->AlwaysVisibleInCollection() || card->VisibleInCollectionWhenOwned()))
                cards.push_back(Describe(*card, owned.CopiesOf(id), seen[std::to_string(id)]));
        }
    }
    // Clients want to know a card before its alternates.
    auto isBase = [](const JsonValue& card) { return card["alternateOfCardTypeHash"].AsInt() == 0; };
    std::ranges::stable_partition(cards, isBase);
    return cards;
}

JsonValue List(LocalBackend& backend, const Action& action) {
    PlayerDecks decks(backend, action.Ouid);
    decks.GiveStart();
    const JsonValue& seen = backend.State("accounts")[action.Ouid]["seenCards"];
    return JsonValue().Set("inventory", JsonValue()
                                            .Set("deckLimit", PlayerDecks::MostDecks)
                                            .Set("decks", decks.DescribeWithLocked())
                                            .Set("cardTypes", DescribeCards({backend, action.Ouid}, seen)));
}

JsonValue CreateDeck(LocalBackend& backend, const Action& action) {
    auto id = PlayerDecks(backend, action.Ouid).Add(action.Body["displayName"].AsText());
    return id ? JsonValue().Set("deckId", *id) : LocalBackend::Failure(ResultCode::InventorySaveDeckFailed);
}

bool CanBePlayed(const PlayerDecks& decks, const JsonValue& id) {
    const JsonValue all = decks.Describe();
    return std::ranges::any_of(all.Items(),
                               [&](const JsonValue& deck) { return deck["id"] == id && deck["isValid"].AsBool(); });
}

JsonValue SaveDeck(LocalBackend& backend, const Action& action) {
    PlayerDecks decks(backend, action.Ouid);
    const bool isOld = CanBePlayed(decks, action.Body["id"]);
    if (!decks.Save(action.Body))
        return LocalBackend::Failure(ResultCode::InventorySaveDeckFailed);
    if (!isOld && CanBePlayed(decks, action.Body["id"]))
        QuestLog::Add(backend, action.Ouid, QuestGoalType::BuildNewDecks);
    return JsonValue().Set("success", true);
}

JsonValue DeleteDeck(LocalBackend& backend, const Action& action) {
    if (!PlayerDecks(backend, action.Ouid).Remove(action.Body["deckId"].AsInt()))
        return LocalBackend::Failure(ResultCode::InventoryDeleteDeckFailed);
    return JsonValue();
}

JsonValue SetSeens(LocalBackend& backend, const Action& action) {
    JsonValue& seen = backend.ChangeState("accounts", action.Ouid).Member("seenCards");
    for (const JsonValue& entry : action.Body["entries"].Items()) {
        auto id = static_cast<int32_t>(entry["cardTypeHash"].AsInt());
        if (!Content().FindCardById(id))
            continue;
        for (auto [flag, kind] : {std::pair("isRegular", "regular"), std::pair("isPremium", "premium")}) {
            if (entry[flag].AsBool())
                seen.Member(std::to_string(id)).Set(kind, true);
        }
    }
    return JsonValue().Set("success", true);
}

const BackendPart inventory([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Inventory, "list_v2", &List);
    backend.ForPlayers(EndpointType::Inventory, "createDeck", &CreateDeck);
    backend.ForPlayers(EndpointType::Inventory, "saveDeck_v2", &SaveDeck);
    backend.ForPlayers(EndpointType::Inventory, "deleteDeck", &DeleteDeck);
    backend.ForPlayers(EndpointType::Inventory, "setSeens", &SetSeens);
});

}  // namespace

}  // namespace LocalServer
