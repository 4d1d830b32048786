/*
 * Builds the list of everything the shop sells, from the card sets, collections, campaigns, decks
 * and card backs of the game's content. Each helper appends its own group to one vector, which is
 * built on the first call and never changes afterwards. The rest of the shop finds offers by key
 * or walks the list, and tells them apart by their tags: Featured ones take turns by the week, the
 * one with TargetedSale is the personal offer, and MultiPurchase allows more than one at a time.
 * The order matters, since an offer's place is sent as its index and decides its week.
 */
#include "localserver/shop/ShopOffers.h"

#include <algorithm>
#include <utility>

#include "base/MurmurHash3.h"
#include "base/Text.h"
#include "config/cards/FixedCollection.h"
#include "config/modes/Goods.h"
#include "localserver/Content.h"
#include "localserver/shop/Bundles.h"

namespace LocalServer {

namespace {

using Kind = ShopOffer::Content::Kind;

// Read while the list is built, so the first call of ShopOffers has to come after this is
// initialized.
const std::string Rewards = "pictures/Common000/Rewards/";
constexpr const char* ManyPacks = "store.offer.packs";
constexpr const char* ManyTickets = "loginReward.eventTickets.description";

ShopOffer::Content Money(Currency currency, int64_t amount = 1) {
    return {.What = Kind::Currency, .Count = amount, .Money = currency};
}

// The wrapper of the first packs in it, or the picture that is named like it.
std::string FindPicture(const std::string& key, const ShopOffer::Content& first) {
    // Only the first content counts. A bundle of packs and tickets gets the wrapper of its packs,
    // while event_ticket ends up with pictures/UI/Store/Offers/event_ticket.png.
    for (const CardSetGoods& set : CardSetGoods::All()) {
        for (PackTier tier : PackTiers) {
            if (first.What == Kind::Packs && first.Key == set.PackKey(tier))
                return "pictures/" + set.PackPicture(tier) + ".jpg";
        }
    }
    return "pictures/UI/Store/Offers/" + key + ".png";
}

ShopOffer& Add(std::vector<ShopOffer>& offers, const std::string& key, int64_t price, std::vector<std::string> tags,
               ShopOffer::Label title, ShopOffer::Label description, std::vector<ShopOffer::Content> contents) {
    // Has to be found before the contents are moved away, and needs at least one of them. The
    // reference that Add returns holds only until the next offer is added, because the vector may
    // move its elements.
    std::string picture = FindPicture(key, contents.front());
    return offers.emplace_back(ShopOffer{key, price, std::move(tags), std::move(title), std::move(description),
                                         std::move(picture), std::move(contents)});
}

void AddPacks(std::vector<ShopOffer>& offers, const CardSetGoods& set) {
    const std::string key = "packs_" + Text::ToLower(set.Filter) + "_";
    // Shared by the single pack and the two rare kinds. The larger sizes below go without
    // MultiPurchase, so they are bought one at a time.
    const std::vector<std::string> tags{"Pack", set.Filter, "MultiPurchase"};
    auto packs = [&](PackTier tier, int64_t count) {
        return std::vector<ShopOffer::Content>{{Kind::Packs, set.PackKey(tier), count}};
    };
    using enum PackTier;
    Add(offers, key + "1", PackPrice, tags, {set.PackNameKey()}, {"store.offer.pack.text"}, packs(Regular, 1));
    // No discount for size: 15 packs cost 15 times the price of one. The number goes into the
    // title, and the set's name takes the place of the description.
    for (int count : {6, 15, 40})
        Add(offers, key + std::to_string(count), count * PackPrice, {"Pack", set.Filter}, {ManyPacks, count},
            {set.NameKey()}, packs(Regular, count));
    // The names of the kind and of the set, put together, are too long for the shelf.
    auto addRare = [&](PackTier tier, const std::string& kind, int64_t price) {
        ShopOffer& offer =
            Add(offers, key + kind, price, tags, {"store.offer." + kind + ".name"}, {set.NameKey()}, packs(tier, 1));
        // The shelf has the short name of the kind, and the purchase view the full name of the
        // pack.
        offer.DetailsTitle = {set.PackNameKey(tier)};
        offer.Details = {"store.offer." + kind + ".text"};
    };
    addRare(Legendary, "legendary", 600);
    addRare(Premium, "premium", 1500);
}

void AddMixedPacks(std::vector<ShopOffer>& offers) {
    // So many packs of each set, not in all. With four sets that have packs, 3 of each make
    // packs_multi_12 at the price of 12 packs.
    for (int each : {1, 3, 6}) {
        std::vector<ShopOffer::Content> contents;
        for (const CardSetGoods& set : CardSetGoods::All()) {
            if (set.HasPacks())
                contents.push_back({Kind::Packs, set.PackKey(), each});
        }
        const int64_t count = each * std::ssize(contents);
        // The key comes from the total, so it changes when a set with packs is added. At least one
        // set needs packs, because Add looks at the first content.
        Add(offers, "packs_multi_" + std::to_string(count), count * PackPrice, {"Pack", "Multi"}, {ManyPacks, count},
            {"store.offer.mixed.text", each}, contents);
    }
}

void AddTickets(std::vector<ShopOffer>& offers) {
    const ShopOffer::Label text{"store.offer.ticket.text"};
    // Only the single ticket can be bought in any number; the fives and twelves have a fixed
    // amount and cost as much per ticket.
    Add(offers, "event_ticket", TicketPrice, {"EventTicket", "MultiPurchase"}, {"store.TicketStore.SingleTicket"}, text,
        {Money(Currency::tickets)});
    for (int count : {5, 12})
        Add(offers, "event_tickets_" + std::to_string(count), count * TicketPrice, {"EventTicket"},
            {ManyTickets, count}, text, {Money(Currency::tickets, count)});
}

void AddBundles(std::vector<ShopOffer>& offers) {
    for (const CardSetGoods& set : CardSetGoods::All()) {
        // One for each set with packs, and these are all the featured offers there are, so each
        // comes round once in as many weeks as there are such sets.
        if (set.HasPacks())
            Add(offers, "bundle_" + Text::ToLower(set.Filter), 900, {"Special", "Featured", "HasPacks"},
                {"menu.promo.bundle"}, {"store.offer.bundle.text"},
                {{Kind::Packs, set.PackKey(), 10}, Money(Currency::tickets, 2)})
                .DetailsTitle = {set.NameKey()};
    }
    // Free, but only once: with the title the offer counts as owned.
    Add(offers, "gift_of_the_stall", 0, {"Special"}, {"store.offer.gift.name"}, {"store.offer.gift.text"},
        {{Kind::Title, "title_night_trader"}});
    // The catalog has room for one such offer, and the account keeps the end and the purchase of
    // just one. Contents without a number come once. The 50 gold arrive after the price is paid,
    // so the player needs the full 900 first.
    Add(offers, "sale_welcome", 900, {"TargetedSale"}, {"store.offer.welcome.name"}, {"store.offer.welcome.text"},
        {{Kind::Packs, "cardpack_core", 5},
         {Kind::Packs, "cardpack_legendary_core"},
         {Kind::PremiumCard, "tin_princes_wager"},
         {Kind::Deck, "preset_tin_and_brass"},
         {Kind::CardBack, "Oak"},
         {Kind::Title, "title_patient_one"},
         Money(Currency::tickets, 2),
         Money(Currency::gems, 200),
         Money(Currency::gold, 50)});
}

void AddCollections(std::vector<ShopOffer>& offers) {
    for (const FixedCollection& collection : FixedCollection::All()) {
        const std::string key(collection.Key);
        int64_t cards = 0;
        // Counts copies and not lines: lines of 3, 3 and 2 make 8 cards.
        for (const FixedCollection::Line& line : collection.Cards)
            cards += line.Copies;
        ShopOffer& offer =
            Add(offers, key, collection.IsPremium ? 3000 : 1000, {"Special", "Collection"}, {"store.offer." + key},
                {"store.offer.collection.text", cards}, {{Kind::Collection, key}});
        // The shelf shows the hint about the lock, while the text with the number of cards moves
        // to the details. The key in UnlockedBy has to belong to an offer of this list, as StateOf
        // looks it up without a check.
        if (key == "collection_workshop") {
            offer.UnlockedBy = "collection_marsh";
            offer.Details = std::exchange(offer.Description, {"store.offer.collection.locked"});
        }
    }
}

std::string FindDeckArt(const DeckInfo& deck) {
    Ptr<DeckArtData> art = FindById(Content().DeckArt, deck.ArtTypeHash);
    // A deck whose art is not found gets the mystery picture instead.
    return art ? art->LargeImagePath + ".png" : Rewards + "Mystery.png";
}

void AddDecks(std::vector<ShopOffer>& offers) {
    constexpr int64_t Price = 800;
    for (const Ptr<DeckInfo>& deck : Content().DeckInfo) {
        int64_t cards = 0;
        for (const DeckInfo::CardInfo& line : deck->Cards)
            cards += line.Count;
        // The offer's key has the prefix and its content has the bare name, by which the deck is
        // looked up again when ownership is checked. Such offers skip Add, since their picture
        // comes from the deck's art.
        if (deck->IsProduction)
            offers.push_back({.Key = "deck_" + deck->TypeName,
                              .PriceGold = Price,
                              .Tags = {"Deck", "Special"},
                              .Title = {deck->DisplayNameLocKey},
                              .Description = {"targetedSales.items.premade_deck", cards},
                              .Picture = FindDeckArt(*deck),
                              .Contents = {{Kind::Deck, deck->TypeName}},
                              .Details = {deck->DescriptionLocKey}});
    }
}

void AddCardBacks(std::vector<ShopOffer>& offers) {
    for (const Ptr<CardBackData>& back : Content().CardSharedGraphics->CardBackDataList) {
        std::string type = ToString(back->Type);
        // Sold are only the card backs whose unlock text says that they come from the shop.
        if (back->UnlockTextKey.RawKey == "cardback.unlock.shop")
            offers.push_back({.Key = "cardback_" + type,
                              .PriceGold = Bundles::CardBackPrice,
                              .Tags = {"Special"},
                              .Title = {back->NameTextKey.RawKey},
                              .Description = {"loginReward.cardBack.description"},
                              .Picture = "pictures/" + back->VisualAsset + ".jpg",
                              .Contents = {{Kind::CardBack, type}}});
    }
}

int64_t CountCards(const Act& act) {
    int64_t cards = 0;
    for (const Ptr<Chapter>& chapter : act.Chapters) {
        // Adds up the numbers that the events state for display; the rewards themselves are not
        // looked at.
        for (const Ptr<ChapterEvent>& event : chapter->ChapterEvents)
            cards += event->NormalCardRewardUiCount;
    }
    return cards;
}

// Each act by itself, named like it, and only after the one before it unless they are puzzles.
void AddStories(std::vector<ShopOffer>& offers) {
    // The stories that are sold, with the filters of the shop.
    constexpr std::pair<const char*, const char*> Filters[] = {
        {"Quellin", "Quellin"}, {"Brennach", "Brennach"}, {"ZVQ", "Corvell"}, {"Puzzles", "Puzzle"}};
    for (auto [name, filter] : Filters) {
        Ptr<Campaign> campaign = FindById(Content().Campaigns, MurmurHash3::Hash(name));
        // A story that is missing from the content or not in production is left out, and the
        // others still go on sale.
        if (!campaign || !campaign->Production)
            continue;
        // Starts empty for each campaign, so its first act is never locked by the last act of
        // another.
        std::string before;
        for (const Ptr<Act>& act : campaign->Acts) {
            const std::string& key = act->ResourceId.UniqueName;
            ShopOffer& offer = offers.emplace_back(ShopOffer{.Key = key,
                                                             .PriceGold = 200,
                                                             .Tags = {filter},
                                                             .Title = {act->DisplayNameKey.RawKey},
                                                             .Description = {campaign->DisplayNameKey.RawKey},
                                                             .Picture = act->DisplayIcon + ".png",
                                                             .Contents = {{Kind::Act, key}},
                                                             .Details = {campaign->DisplayDescriptionKey.RawKey}});
            // Puzzles keep the price of 200 and leave before the lock is set, so each can be
            // bought in any order.
            if (campaign->IsPuzzle) {
                offer.Details = {act->DisplayDescriptionUnownedKey.RawKey};
                // The act's own picture is too wide for an offer.
                offer.Picture = act->Chapters.front()->DisplayIcon + ".png";
                continue;
            }
            offer.PriceGold = 400;
            offer.Tags = {"Story", filter};
            // Takes the key of the act before and leaves this one for the next. Three acts A, B
            // and C get an empty key, A and B.
            offer.UnlockedBy = std::exchange(before, key);
            offer.Inside = {"store.offer.act.text", std::ssize(act->Chapters), CountCards(*act)};
        }
    }
}

}  // namespace

const std::vector<ShopOffer>& ShopOffers() {
    // Later calls return the same vector, so pointers and references to its offers stay valid for
    // as long as the program runs.
    static const std::vector<ShopOffer> offers = [] {
        std::vector<ShopOffer> all;
        for (const CardSetGoods& set : CardSetGoods::All()) {
            if (set.HasPacks())
                AddPacks(all, set);
        }
        AddMixedPacks(all);
        AddTickets(all);
        AddBundles(all);
        AddCollections(all);
        AddStories(all);
        AddDecks(all);
        AddCardBacks(all);
        return all;
    }();
    return offers;
}

// Null for an unknown key. The pointer leads into the list itself, so it suits the functions that
// work out an offer's place from its address.
const ShopOffer* FindOffer(std::string_view key) {
    auto offer = std::ranges::find(ShopOffers(), key, &ShopOffer::Key);
    return offer == ShopOffers().end() ? nullptr : &*offer;
}

}  // namespace LocalServer
