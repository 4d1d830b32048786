/*
 * Answers the requests about card packs: which ones a player has, opening one by its id, and
 * opening many at once. All three work from the same fixed table of kinds, so an id from the list
 * leads to the same kind in a later request. Opening rolls the cards one by one, adds each to the
 * collection right away and takes the pack off at the end. Whoever opens a pack has to make sure
 * first that it is there and not locked.
 */
#include <algorithm>

#include "base/Random.h"
#include "config/modes/Goods.h"
#include "localserver/shop/Bundles.h"

namespace LocalServer {

// Card packs: which ones wait, and what is in them.

namespace {

struct PackKind {
    const CardSetGoods& Set;
    PackTier Tier = PackTier::Regular;
    // Locked packs wait for a release, and are kept apart from those of the same kind that may be opened.
    bool IsLocked = false;

    // Made from the two members above, so they have to stay declared before it.
    std::string BundleKey = Set.PackKey(Tier);
    // One card of each pack is at least that rare.
    CardRarity Best = Tier == PackTier::Regular ? CardRarity::Rare : CardRarity::Legendary;
    int Cards = Tier == PackTier::Premium ? 1 : 6;

    std::string KeptAs() const { return IsLocked ? BundleKey + "_locked" : BundleKey; }
};

// A package's id is its place here, counted from 1. The locked kind comes first: screens show packs of one key
// together, locked if the last of them is.
const std::vector<PackKind> Kinds = [] {
    // Each kind refers to its set in the list of sets, which has to outlive this table and cannot
    // be empty.
    std::vector<PackKind> kinds{{.Set = CardSetGoods::All().back(), .IsLocked = true}};
    for (const CardSetGoods& set : CardSetGoods::All()) {
        for (PackTier tier : PackTiers) {
            if (set.HasPacks())
                kinds.push_back({.Set = set, .Tier = tier});
        }
    }
    return kinds;
}();

constexpr int MassOpenMinCount = 2;

struct PackCard {
    int32_t Id;
    bool IsPremium;
};

CardRarity RollRarity() {
    // Of 100 rolls, 0 to 69 are common, 70 to 91 rare, 92 to 97 epic, and 98 and 99 legendary: 70,
    // 22, 6 and 2 percent.
    int32_t roll = Random::Below(100);
    if (roll < 70)
        return CardRarity::Common;
    if (roll < 92)
        return CardRarity::Rare;
    return roll < 98 ? CardRarity::Epic : CardRarity::Legendary;
}

std::vector<PackCard> Open(Possessions& owned, const PackKind& kind) {
    constexpr int OnePremiumIn = 20;
    std::vector<PackCard> cards;
    for (int i = 0; i < kind.Cards; i++) {
        // Only the first card is lifted to the kind's minimum. In a regular pack a roll of 12
        // makes it rare instead of common, while a roll of 95 stays epic.
        CardRarity rarity = i == 0 ? std::max(kind.Best, RollRarity()) : RollRarity();
        const bool isPremium = kind.Tier == PackTier::Premium || Random::Below(OnePremiumIn) == 0;
        const int32_t card = Bundles::RollCard(owned, {.Rarity = rarity, .IsPremium = isPremium, .Set = kind.Set.Name});
        // Added before the next roll, which looks at the copies owned and so takes this card into
        // account.
        owned.AddCards(card, 1, isPremium);
        cards.push_back({card, isPremium});
    }
    owned.AddPackages(kind.BundleKey, -1);
    return cards;
}

JsonValue List(Possessions owned) {
    JsonValue packages{JsonValue::List()};
    int id = 0;
    for (const PackKind& kind : Kinds) {
        // Counts kinds the player has none of as well, or the ids would not match the places that
        // Deliver looks up.
        id++;
        if (int64_t count = owned.Packages(kind.KeptAs()))
            packages.Append(JsonValue()
                                .Set("packageId", id)
                                .Set("bundleKey", kind.BundleKey)
                                .Set("numRemaining", count)
                                .Set("deliveryMode", kind.IsLocked ? "manual_locked" : "manual"));
    }
    return JsonValue().Set("massOpenMinCount", MassOpenMinCount).Set("packageInfos", packages);
}

JsonValue Deliver(Possessions owned, const JsonValue& request) {
    int64_t id = request["packageId"].AsInt();
    // The range comes first, because the checks after it use id - 1 as an index.
    if (id < 1 || id > std::ssize(Kinds) || Kinds[id - 1].IsLocked || owned.Packages(Kinds[id - 1].BundleKey) == 0)
        return LocalBackend::Failure(ResultCode::PackagesFailedDelivery);
    JsonValue items{JsonValue::List()};
    for (const PackCard& card : Open(owned, Kinds[id - 1]))
        items.Append(JsonValue().Set("type", "card").Set("typeHash", card.Id).Set("isPremium", card.IsPremium));
    return JsonValue().Set("delivered", JsonValue().Set("items", items));
}

// Opens packs of one kind, or of all kinds without a key.
JsonValue OpenMany(Possessions owned, const JsonValue& request) {
    constexpr int MostPerSecond = 20;
    std::string key = request["bundleKey"].AsText();
    // At least one second's worth: 0 gives 20 packs and 3 give 60. All kinds draw on this one
    // limit.
    int64_t mayOpen = std::max<int64_t>(1, request["maxTimeInSeconds"].AsInt()) * MostPerSecond;
    int64_t remaining = 0;
    JsonValue byCard;
    for (const PackKind& kind : Kinds) {
        if (kind.IsLocked || (!key.empty() && key != kind.BundleKey))
            continue;
        for (; mayOpen > 0 && owned.Packages(kind.BundleKey) > 0; mayOpen--) {
            for (const PackCard& card : Open(owned, kind)) {
                // Copies of a card share one entry: two regular and one premium become numRegular
                // 2 and numPremium 1.
                JsonValue& item = byCard.Member(std::to_string(card.Id)).Set("typeHash", card.Id);
                JsonValue& count = item.Member(card.IsPremium ? "numPremium" : "numRegular");
                count = count.AsInt() + 1;
            }
        }
        // Added even when the limit is used up, so that unopened packs of later kinds count too.
        remaining += owned.Packages(kind.BundleKey);
    }
    JsonValue delivered{JsonValue::List()};
    for (auto& [card, item] : byCard.Members())
        delivered.Append(item);
    return JsonValue().Set("remaining", remaining).Set("delivered", delivered);
}

const BackendPart packages([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Packages, "list",
                       [&backend](const Action& action) { return List({backend, action.Ouid}); });
    backend.ForPlayers(EndpointType::Packages, "deliver",
                       [&backend](const Action& action) { return Deliver({backend, action.Ouid}, action.Body); });
    backend.ForPlayers(EndpointType::Packages, "massPackOpening",
                       [&backend](const Action& action) { return OpenMany({backend, action.Ouid}, action.Body); });
});

}  // namespace

}  // namespace LocalServer
