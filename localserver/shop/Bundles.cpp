/*
 * Turns the key of a bundle into what it brings, mostly by how the key starts. Deliver hands it
 * all to the player and lists the items for clients: Summarize tells it the currencies, packs and
 * title, while GiveCards deals with cards and decks. RollCard picks random cards and prefers those
 * that the player can still use. GoldInPlaceOf changes nothing and only tells what a title or card
 * back that is already owned is worth.
 */
#include "localserver/shop/Bundles.h"

#include <map>

#include "base/MurmurHash3.h"
#include "base/Random.h"
#include "config/cards/DeckInfo.h"
#include "config/cards/FixedCollection.h"
#include "localserver/Content.h"
#include "localserver/collection/PlayerDecks.h"

namespace LocalServer {

namespace {

// Bundles whose content cannot be told from the key. Titles and packs need no line here, as
// Summarize knows them by their start.
const std::map<std::string_view, Bundles::Summary> Known = {
    {"quest_gold_50", {.Gold = 50}},
    {"quest_gems_100", {.Gems = 100}},
    {"quest_pack_1", {.Packs = 1, .PackType = "cardpack_core"}},
};

// Clients get the hash of the key and not the key itself. Cards do not come through here, since
// their id is used as it is.
RewardItem Item(const char* type, std::string_view key, int64_t count) {
    return {.type = type, .typeId = MurmurHash3::Hash(key), .count = count};
}

// One item for each copy, as clients count them.
void GiveCard(Possessions& owned, std::vector<RewardItem>& items, int32_t card, int64_t copies = 1,
              bool isPremium = false) {
    owned.AddCards(card, copies, isPremium);
    for (int64_t copy = 0; copy < copies; copy++)
        items.push_back({.type = "card", .typeId = card, .count = 1, .isPremium = isPremium});
}

// A name that no deck has brings nothing and lists no item.
void GiveDeck(Possessions& owned, std::vector<RewardItem>& items, std::string_view name) {
    for (const Ptr<DeckInfo>& deck : Content().DeckInfo) {
        if (deck->TypeName != name)
            continue;
        PlayerDecks(owned.Backend(), owned.Ouid()).AddPreset(*deck);
        items.push_back(Item("deck", name, 1));
    }
}

void GiveBookOfCards(Possessions& owned, std::vector<RewardItem>& items, std::string_view attribute) {
    // An attribute that is no CardSubtype leaves this none, and the cards then come in any colour.
    std::optional<CardSubtype> colour = ParseEnum<CardSubtype>(attribute);
    for (CardRarity rarity : {CardRarity::Common, CardRarity::Common, CardRarity::Rare})
        GiveCard(owned, items, Bundles::RollCard(owned, {.Rarity = rarity, .Colour = colour}));
}

// Fixed collections come first, so one whose key begins like a card's still brings its own list.
// The underscore in "card_" matters: it keeps out "cards_", "cardpack_" and "cardback_". A key
// that fits no branch brings no cards.
void GiveCards(Possessions& owned, std::vector<RewardItem>& items, std::string_view key) {
    auto after = [key](std::string_view start) { return key.starts_with(start) ? key.substr(start.size()) : ""; };
    if (const FixedCollection* collection = FixedCollection::Find(key)) {
        for (const FixedCollection::Line& line : collection->Cards)
            GiveCard(owned, items, MurmurHash3::Hash(line.CardName), line.Copies, collection->IsPremium);
    } else if (auto rarity = ParseEnum<CardRarity>(after("SingleCard"))) {
        GiveCard(owned, items, Bundles::RollCard(owned, {.Rarity = *rarity}));
    } else if (key.starts_with("premium_card_")) {
        GiveCard(owned, items, MurmurHash3::Hash(after("premium_card_")), 1, true);
    } else if (key.starts_with("card_")) {
        GiveCard(owned, items, MurmurHash3::Hash(after("card_")));
    } else if (key.starts_with("cards_")) {
        GiveBookOfCards(owned, items, after("cards_"));
    } else if (key.starts_with("deck_")) {
        GiveDeck(owned, items, after("deck_"));
    }
}

}  // namespace

// Gathers the cards that fit the roll, and apart from them those that the player has too few of.
// It draws from the latter, or from all once the player has everything, and answers 0 if no card
// fits.
int32_t Bundles::RollCard(const Possessions& owned, const Roll& roll) {
    std::vector<int32_t> all, useful;
    for (const Ptr<CardSet>& set : Content().CardCollection) {
        if (!roll.Set.empty() && set->Name != roll.Set)
            continue;
        for (const Ptr<Card>& card : set->Cards) {
            if (!card->Production || card->Source != CardSource::Normal || card->Rarity != roll.Rarity ||
                (roll.Colour && !card->HasSubtype(*roll.Colour)))
                continue;
            const int32_t id = card->ResourceId.Id;
            const CardCopies copies = owned.CopiesOf(id);
            all.push_back(id);
            // A premium roll counts premium copies alone. With MaxCopies 3, a total of 3 and 1 of
            // them premium, the card is full for a regular roll but still useful for a premium
            // one.
            if ((roll.IsPremium ? copies.Premium : copies.Total()) < card->MaxCopies)
                useful.push_back(id);
        }
    }
    const std::vector<int32_t>& cards = useful.empty() ? all : useful;
    return cards.empty() ? 0 : cards[Random::Below(static_cast<int32_t>(cards.size()))];
}

Bundles::Summary Bundles::Summarize(std::string_view key) {
    if (key.starts_with("title_"))
        return {.Title = std::string(key)};
    if (key.starts_with("cardpack_"))
        return {.Packs = 1, .PackType = std::string(key)};
    auto bundle = Known.find(key);
    // An unknown key gives an empty summary and no error, so Deliver adds no currency or packs for
    // it.
    return bundle == Known.end() ? Summary() : bundle->second;
}

// 0 means that there is nothing to replace: the player lacks the item, or the key is neither a
// title nor a card back.
int64_t Bundles::GoldInPlaceOf(const Possessions& owned, std::string_view key) {
    constexpr int64_t ForTitle = 100;
    if (key.starts_with("title_"))
        return owned.HasItem("title", key) ? ForTitle : 0;
    return key.starts_with("cardback_") && owned.HasItem("cardback", key) ? CardBackPrice : 0;
}

// The count multiplies currencies, packs and cards, but titles, card backs and acts are given
// once. Currencies are not among the items: "quest_gold_50" with a count of 3 adds 150 gold and
// answers an empty list. A count of 0 brings no gold, although RewardPart uses 0 for once, so
// callers have to turn it into 1 first.
std::vector<RewardItem> Bundles::Deliver(Possessions& owned, std::string_view key, int64_t count, ItemOrigin origin) {
    Summary content = Summarize(key);
    std::vector<RewardItem> items;
    owned.Add(Currency::gold, content.Gold * count);
    owned.Add(Currency::gems, content.Gems * count);
    if (content.Packs > 0) {
        // Gifts and other packs enter by different methods with the same parameters, so only the
        // method is chosen here.
        auto add = origin == ItemOrigin::Gift ? &Possessions::GivePackages : &Possessions::AddPackages;
        (owned.*add)(content.PackType, content.Packs * count);
        items.push_back(Item("bundle", content.PackType, content.Packs * count));
    }
    if (!content.Title.empty() || key.starts_with("cardback_")) {
        owned.AddItem(content.Title.empty() ? "cardback" : "title", key, origin);
        items.push_back(Item("inventory", key, 1));
    }
    // A story key needs "_act_" in it as well, while "puzzle_" is enough by itself.
    if (key.starts_with("puzzle_") || (key.starts_with("story_") && key.find("_act_") != key.npos)) {
        owned.AddItem("act", key);
        items.push_back(Item("campaignact", key, 1));
    }
    // Repeated instead of multiplied, so that each round rolls its own cards after those of the
    // round before were added.
    for (int64_t i = 0; i < count; i++)
        GiveCards(owned, items, key);
    return items;
}

}  // namespace LocalServer
