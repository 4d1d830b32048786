#include "localserver/shop/ShopOffers.h"

#include <algorithm>
#include <utility>

#include "base/MurmurHash3.h"
#include "config/cards/FixedCollection.h"
#include "localserver/Content.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/shop/Bundles.h"

namespace LocalServer {

namespace {

using Kind = ShopOffer::Content::Kind;

const std::string Rewards = "pictures/Common000/Rewards/";
constexpr const char* ManyPacks = "store.offer.packs";
constexpr const char* ManyTickets = "loginReward.eventTickets.description";

// With the picture that is named like it.
ShopOffer& Add(std::vector<ShopOffer>& offers, const std::string& key, int64_t price, std::vector<std::string> tags,
               ShopOffer::Label title, ShopOffer::Label description, std::vector<ShopOffer::Content> contents) {
    return offers.emplace_back(ShopOffer{key, price, std::move(tags), std::move(title), std::move(description),
                                         "pictures/UI/Store/Offers/" + key + ".jpg", std::move(contents)});
}

struct Family {
    std::string Name;
    std::string Filter;
    std::string Set;
    // The ends of the keys that name its better packs.
    const char* Legendary = ".legendary.booster";
    const char* Premium = ".legendary.premium.pack.offer.detail.title";
};

const Family Families[] = {
    {"core", "Core", "1"},
    {"varden", "Varden", "3"},
    {"tolmere", "Tolmere", "5", ".legendary.pack.offer.scroll.title", ".legendary.premium.pack.offer.scroll.title"},
    {"sorvane", "Sorvane", "7"},
    {"karsith", "Karsith", "8"},
    {"umbrath", "Umbrath", "9"},
};

void AddPacks(std::vector<ShopOffer>& offers, const Family& family) {
    const std::string key = "packs_" + family.Name + "_", product = "product.set" + family.Set;
    const std::vector<std::string> tags{"Pack", family.Filter, "MultiPurchase"};
    auto packs = [&](const std::string& tier, int64_t count) {
        return std::vector<ShopOffer::Content>{{Kind::Packs, "cardpack_" + tier + family.Name, count}};
    };
    Add(offers, key + "1", 100, tags, {product + ".booster"}, {"store.offer.pack.text"}, packs("", 1));
    for (auto [count, price] : {std::pair(6, 550), {15, 1300}, {40, 3200}})
        Add(offers, key + std::to_string(count), price, {"Pack", family.Filter}, {ManyPacks, count},
            {"set." + family.Set + ".name"}, packs("", count));
    Add(offers, key + "legendary", 600, tags, {product + family.Legendary}, {"store.offer.legendary.text"},
        packs("legendary_", 1));
    Add(offers, key + "premium", 1500, tags, {product + family.Premium}, {"store.offer.premium.text"},
        packs("premium_legendary_", 1));
}

void AddMixedPacks(std::vector<ShopOffer>& offers) {
    for (auto [each, price] : {std::pair(1, 550), {3, 1550}, {6, 2900}}) {
        std::vector<ShopOffer::Content> contents;
        for (const Family& family : Families)
            contents.push_back({Kind::Packs, "cardpack_" + family.Name, each});
        const int64_t count = each * std::ssize(Families);
        Add(offers, "packs_multi_" + std::to_string(count), price, {"Pack", "Multi"}, {ManyPacks, count},
            {"store.offer.mixed.text", each}, contents);
    }
}

void AddTickets(std::vector<ShopOffer>& offers) {
    const ShopOffer::Label text{"store.offer.ticket.text"};
    Add(offers, "event_ticket", 150, {"EventTicket", "MultiPurchase"}, {"store.TicketStore.SingleTicket"}, text,
        {{Kind::Currency, "tickets"}});
    for (auto [count, price] : {std::pair(5, 700), {12, 1500}})
        Add(offers, "event_tickets_" + std::to_string(count), price, {"EventTicket"}, {ManyTickets, count}, text,
            {{Kind::Currency, "tickets", count}});
}

void AddBundles(std::vector<ShopOffer>& offers) {
    Add(offers, "bundle_core", 900, {"Special", "Featured"}, {"menu.promo.bundle"}, {"store.offer.bundle.text"},
        {{Kind::Packs, "cardpack_core", 10}, {Kind::Currency, "tickets", 2}});
    Add(offers, "gift_of_the_stall", 0, {"Special"}, {"store.offer.gift.name"}, {"store.offer.gift.text"},
        {{Kind::Title, "title_night_trader"}});
    Add(offers, "sale_welcome", 900, {"TargetedSale"}, {"store.offer.welcome.name"}, {"store.offer.welcome.text"},
        {{Kind::Packs, "cardpack_core", 5},
         {Kind::Packs, "cardpack_legendary_core"},
         {Kind::PremiumCard, "tin_princes_wager"},
         {Kind::Deck, "preset_tin_and_brass"},
         {Kind::CardBack, "Oak"},
         {Kind::Title, "title_patient_one"},
         {Kind::Currency, "tickets", 2},
         {Kind::Currency, "gems", 200},
         {Kind::Currency, "gold", 50}});
}

void AddCollections(std::vector<ShopOffer>& offers) {
    for (const FixedCollection& collection : FixedCollection::All()) {
        const std::string key(collection.Key);
        int64_t cards = 0;
        for (const FixedCollection::Line& line : collection.Cards)
            cards += line.Copies;
        ShopOffer& offer =
            Add(offers, key, collection.IsPremium ? 3000 : 1000, {"Special", "Collection"}, {"store.offer." + key},
                {"store.offer.collection.text", cards}, {{Kind::Collection, key}});
        if (key == "collection_workshop") {
            offer.UnlockedBy = "collection_marsh";
            offer.Details = std::exchange(offer.Description, {"store.offer.collection.locked"});
        }
    }
}

std::string FindDeckArt(const DeckInfo& deck) {
    Ptr<DeckArtData> art = FindById(Content().DeckArt, deck.ArtTypeHash);
    return art ? art->LargeImagePath + ".png" : Rewards + "Mystery.png";
}

void AddDecks(std::vector<ShopOffer>& offers) {
    constexpr int64_t Price = 800;
    for (const Ptr<DeckInfo>& deck : Content().DeckInfo) {
        int64_t cards = 0;
        for (const DeckInfo::CardInfo& line : deck->Cards)
            cards += line.Count;
        if (deck->IsProduction)
            offers.push_back({"deck_" + deck->TypeName,
                              Price,
                              {"Deck", "Special"},
                              {deck->DisplayNameLocKey},
                              {"targetedSales.items.premade_deck", cards},
                              FindDeckArt(*deck),
                              {{Kind::Deck, deck->TypeName}},
                              {deck->DescriptionLocKey}});
    }
}

void AddCardBacks(std::vector<ShopOffer>& offers) {
    constexpr int64_t Price = 500;
    for (const Ptr<CardBackData>& back : Content().CardSharedGraphics->CardBackDataList) {
        std::string type = ToString(back->Type);
        if (back->UnlockTextKey.RawKey == "cardback.unlock.shop")
            offers.push_back({"cardback_" + type,
                              Price,
                              {"Special"},
                              {back->NameTextKey.RawKey},
                              {"loginReward.cardBack.description"},
                              "pictures/" + back->VisualAsset + ".jpg",
                              {{Kind::CardBack, type}}});
    }
}

// Each act by itself, named like it, and only after the one before it unless they are puzzles.
void AddStories(std::vector<ShopOffer>& offers) {
    // The stories that are sold, with the filters of the shop.
    constexpr std::pair<const char*, const char*> Filters[] = {
        {"Quellin", "Quellin"}, {"Brennach", "Brennach"}, {"ZVQ", "Corvell"}, {"Puzzles", "Puzzle"}};
    for (auto [name, filter] : Filters) {
        Ptr<Campaign> campaign = FindById(Content().Campaigns, MurmurHash3::Hash(name));
        if (!campaign || !campaign->Production)
            continue;
        std::string before;
        for (const Ptr<Act>& act : campaign->Acts) {
            const std::string& key = act->ResourceId.UniqueName;
            offers.push_back(
                {key,
                 campaign->IsPuzzle ? 200 : 400,
                 campaign->IsPuzzle ? std::vector<std::string>{filter} : std::vector<std::string>{"Story", filter},
                 {act->DisplayNameKey.RawKey},
                 {campaign->DisplayNameKey.RawKey},
                 act->DisplayIcon + ".png",
                 {{Kind::Act, key}},
                 {campaign->DisplayDescriptionKey.RawKey},
                 campaign->IsPuzzle ? "" : std::exchange(before, key)});
        }
    }
}

const DeckInfo& FindDeck(const std::string& name) {
    const std::vector<Ptr<DeckInfo>>& decks = Content().DeckInfo;
    return **std::ranges::find(decks, name, [](const Ptr<DeckInfo>& deck) { return deck->TypeName; });
}

bool IsOwned(const Possessions& owned, const ShopOffer::Content& content) {
    if (content.What == Kind::CardBack)
        return owned.HasItem("cardback", content.Key);
    if (content.What == Kind::Act)
        return owned.HasItem("act", content.Key);
    if (content.What == Kind::Title)
        return owned.HasItem("title", content.Key);
    if (content.What == Kind::Collection) {
        const FixedCollection& collection = *FixedCollection::Find(content.Key);
        return std::ranges::all_of(collection.Cards, [&](const FixedCollection::Line& line) {
            const Possessions::Copies copies = owned.CopiesOf(MurmurHash3::Hash(line.CardName));
            return (collection.IsPremium ? copies.Premium : copies.Regular) >= line.Copies;
        });
    }
    return content.What == Kind::Deck &&
           std::ranges::all_of(FindDeck(content.Key).Cards, [&](const DeckInfo::CardInfo& card) {
               return owned.CopiesOf(card.Id).Regular >= card.Count;
           });
}

}  // namespace

const std::vector<ShopOffer>& ShopOffers() {
    static const std::vector<ShopOffer> offers = [] {
        std::vector<ShopOffer> all;
        for (const Family& family : Families)
            AddPacks(all, family);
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

bool ShopOffer::HasTag(std::string_view tag) const {
    return std::ranges::find(Tags, tag) != Tags.end();
}

bool ShopOffer::IsOwned(const Possessions& owned) const {
    return std::ranges::all_of(Contents, [&](const Content& content) { return LocalServer::IsOwned(owned, content); });
}

void ShopOffer::Deliver(LocalBackend& backend, const std::string& ouid, int64_t count) const {
    Possessions owned(backend, ouid);
    for (const Content& content : Contents) {
        switch (content.What) {
            case Kind::Packs:
                owned.AddPackages(content.Key, content.Count * count);
                break;
            case Kind::Currency:
                owned.Add(content.Key, content.Count * count);
                break;
            case Kind::PremiumCard:
                owned.AddCards(MurmurHash3::Hash(content.Key), content.Count * count, true);
                break;
            case Kind::Collection:
            case Kind::Title:
            case Kind::Act:
                Bundles::Deliver(owned, content.Key, content.Count * count);
                break;
            case Kind::Deck:
                PlayerDecks(backend, ouid).AddPreset(FindDeck(content.Key));
                break;
            case Kind::CardBack:
                owned.AddItem("cardback", content.Key);
                break;
        }
    }
}

}  // namespace LocalServer
