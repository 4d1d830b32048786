/*
 * Answers the calls about a player's collection: it lists cards and decks, creates, saves and
 * deletes decks, and remembers which cards the player has seen. The rules for decks are in
 * PlayerDecks; the functions here pass it the fields of the call and turn its refusals into result
 * codes. The seen marks that SetSeens stores come back to the client with the next list.
 */
#include <algorithm>

#include "base/Lists.h"
#include "localserver/Content.h"
#include "localserver/collection/CardPrices.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/progress/QuestLog.h"

namespace LocalServer {

// The player's collection: all cards that can be collected, and how many of each the player owns.

namespace {

// "canCraft" covers melting as well as buying: a card that is not for sale still has it while the
// player owns a copy, even if only spare copies could be melted.
JsonValue Describe(const Card& card, CardCopies owned, const SeenKinds& seen) {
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
        .Set("regularSeen", seen.regular)
        .Set("premiumSeen", seen.premium)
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

JsonValue DescribeCards(const Possessions& owned, const std::map<int32_t, SeenKinds>& seen) {
    JsonValue::List cards;
    for (const Ptr<CardSet>& set : Content().CardCollection) {
        for (const Ptr<Card>& card : set->Cards) {
            // Clients sort their cards only once, so they also get those that are shown only when owned.
            const int32_t id = card->ResourceId.Id;
            if (Possessions::CanBeCollected(*card))
                cards.push_back(Describe(*card, owned.CopiesOf(id), Lists::ValueAt(seen, id)));
        }
    }
    // An alternate card names its base card, which the client must know first.
    auto isBase = [](const JsonValue& card) { return card["alternateOfCardTypeHash"].AsInt() == 0; };
    // Stable, so that both groups keep the order of the sets: an alternate A of B, followed by B
    // and C, becomes B, C, A.
    std::ranges::stable_partition(cards, isBase);
    return cards;
}

JsonValue List(LocalBackend& backend, const Action& action) {
    const JsonValue decks = PlayerDecks(backend, action.Ouid).DescribeWithLocked();
    // With two locked presets in the list, the limit sent is 52, which leaves room for 50 decks of
    // the player's own.
    const auto locked =
        std::ranges::count_if(decks.Items(), [](const JsonValue& deck) { return deck["isLocked"].AsBool(); });
    return JsonValue().Set("inventory", JsonValue()
                                            // Clients count locked decks, too.
                                            .Set("deckLimit", PlayerDecks::MostDecks + locked)
                                            .Set("decks", decks)
                                            .Set("cardTypes", DescribeCards({backend, action.Ouid},
                                                                            backend.AccountOf(action.Ouid).seenCards)));
}

JsonValue CreateDeck(LocalBackend& backend, const Action& action) {
    auto id = PlayerDecks(backend, action.Ouid).Add(action.Body["displayName"].AsText());
    return id ? JsonValue().Set("deckId", *id) : LocalBackend::Failure(ResultCode::InventorySaveDeckFailed);
}

// Looks the deck up anew on each call, since saving moves decks within their list and an earlier
// pointer would then show another deck. An unknown id counts as not playable.
bool CanBePlayed(const PlayerDecks& decks, int64_t id) {
    const StoredDeck* deck = decks.Find(id);
    return deck && decks.IsValid(*deck);
}

JsonValue SaveDeck(LocalBackend& backend, const Action& action) {
    PlayerDecks decks(backend, action.Ouid);
    const int64_t id = action.Body["id"].AsInt();
    // Has to be asked before Save, which overwrites the old cards.
    const bool isOld = CanBePlayed(decks, id);
    if (!decks.Save(action.Body))
        return LocalBackend::Failure(ResultCode::InventorySaveDeckFailed);
    // The quest counts the step from unplayable to playable: filling a new deck up to a valid size
    // counts, while saving a deck that was already playable does not.
    if (!isOld && CanBePlayed(decks, id))
        QuestLog::Add(backend, action.Ouid, QuestGoalType::BuildNewDecks);
    return JsonValue().Set("success", true);
}

JsonValue DeleteDeck(LocalBackend& backend, const Action& action) {
    if (!PlayerDecks(backend, action.Ouid).Remove(action.Body["deckId"].AsInt()))
        return LocalBackend::Failure(ResultCode::InventoryDeleteDeckFailed);
    return JsonValue();
}

JsonValue SetSeens(LocalBackend& backend, const Action& action) {
    auto& seen = backend.ChangeAccount(action.Ouid).seenCards;
    for (const JsonValue& entry : action.Body["entries"].Items()) {
        auto id = static_cast<int32_t>(entry["cardTypeHash"].AsInt());
        // Naming an id in `seen` creates an entry for it, so without this check the account would
        // collect whatever numbers a client sends.
        if (!Content().FindCardById(id))
            continue;
        // Marks are only ever set: an entry with just "isPremium" leaves an earlier regular mark
        // as it was.
        seen[id].regular |= entry["isRegular"].AsBool();
        seen[id].premium |= entry["isPremium"].AsBool();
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
