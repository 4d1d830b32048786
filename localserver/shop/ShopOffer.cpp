/*
 * Tells whether a player owns an offer, what they would get for it, and hands it over. An offer's
 * contents have short keys of several forms, which are turned into the keys that Bundles
 * understands before anything is delivered. Money goes straight to the possessions instead. What
 * was delivered is gathered as reward parts, which are then queued as a reward window if the offer
 * has more in it than packs, money and acts.
 */
#include "localserver/shop/ShopOffer.h"

#include <algorithm>

#include "config/cards/FixedCollection.h"
#include "localserver/Content.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/shop/Bundles.h"

namespace LocalServer {

namespace {

using Kind = ShopOffer::Content::Kind;

const DeckInfo& FindDeck(const std::string& name) {
    const std::vector<Ptr<DeckInfo>>& decks = Content().DeckInfo;
    // The name has to be that of a known deck, since the result is used without a check.
    return **std::ranges::find(decks, name, [](const Ptr<DeckInfo>& deck) { return deck->TypeName; });
}

bool IsOwned(const Possessions& owned, const ShopOffer::Content& content) {
    if (content.What == Kind::CardBack)
        return owned.HasItem("cardback", content.Key);
    if (content.What == Kind::Act)
        return owned.HasItem("act", content.Key);
    if (content.What == Kind::Title)
        return owned.HasItem("title", content.Key);
    if (content.What == Kind::Collection)
        return owned.HasAllOf(*FixedCollection::Find(content.Key));
    // Packs, money and single premium cards never count as owned, so an offer with any of them can
    // be bought again. A deck is owned once no line lacks copies: with 2 of a card it lists 3
    // times, it is not.
    return content.What == Kind::Deck &&
           std::ranges::all_of(FindDeck(content.Key).Cards, [&](const DeckInfo::CardInfo& card) {
               return owned.CopiesOf(card.Id).Total() >= card.Count;
           });
}

std::string BundleKeyOf(const ShopOffer::Content& content) {
    switch (content.What) {
        case Kind::PremiumCard:
            return "premium_card_" + content.Key;
        case Kind::Deck:
            return "deck_" + content.Key;
        case Kind::CardBack:
            return Possessions::ItemKey("cardback", content.Key);
        default:
            // Titles, packs, collections and acts carry their full key already, as in
            // title_night_trader.
            return content.Key;
    }
}

// Answers what was delivered, as a part of a reward.
RewardPart Deliver(Possessions& owned, const ShopOffer::Content& content, int64_t count) {
    using enum RewardContainerType;
    if (content.What == Kind::Currency) {
        owned.Add(content.Money, count);
        return PendingRewards::Money(content.Money, count);
    }
    const std::string key = BundleKeyOf(content);
    const bool isBook = content.What == Kind::PremiumCard || content.What == Kind::Collection;
    const RewardContainerType container = isBook ? Book : content.What == Kind::Title ? Scroll : Box;
    RewardPart part = PendingRewards::Goods(key, container, count);
    part.items = Bundles::Deliver(owned, key, count, ItemOrigin::Bought);
    return part;
}

}  // namespace

bool ShopOffer::HasTag(std::string_view tag) const {
    return std::ranges::find(Tags, tag) != Tags.end();
}

bool ShopOffer::IsOwned(const Possessions& owned) const {
    // All contents have to be owned; a single missing one keeps the offer on sale.
    return std::ranges::all_of(Contents, [&](const Content& content) { return LocalServer::IsOwned(owned, content); });
}

std::vector<ShopOffer::Content> ShopOffer::ContentsFor(const Possessions& owned) const {
    std::vector<Content> contents = Contents;
    for (Content& content : contents) {
        // Zero means that the content stays as it is.
        if (int64_t gold = Bundles::GoldInPlaceOf(owned, BundleKeyOf(content)))
            content = {.What = Kind::Currency, .Count = gold, .Money = Currency::gold};
    }
    return contents;
}

void ShopOffer::Deliver(LocalBackend& backend, const std::string& ouid, int64_t count) const {
    Possessions owned(backend, ouid);
    std::vector<RewardPart> passes;
    // Worked out once, before anything is handed over, so what this purchase adds does not turn
    // into gold itself.
    for (const Content& content : ContentsFor(owned))
        passes.push_back(LocalServer::Deliver(owned, content, content.Count * count));
    // Packs, currencies and acts need no such window: the player finds them on the table, in the bars and on the map.
    if (std::ranges::any_of(Contents, [](const Content& content) {
            // Looks at the contents as listed, so a title that was replaced by gold still brings
            // up the window.
            return content.What != Kind::Packs && content.What != Kind::Currency && content.What != Kind::Act;
        }))
        PendingRewards::AddDelivered(backend, ouid, passes);
}

}  // namespace LocalServer
