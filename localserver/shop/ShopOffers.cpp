#include "localserver/shop/ShopOffers.h"

#include <algorithm>

#include "localserver/Content.h"
#include "localserver/collection/PlayerDecks.h"

namespace LocalServer {

namespace {

using Kind = ShopOffer::Content::Kind;

const std::string Rewards = "pictures/Common000/Rewards/";
constexpr const char* ManyPacks = "loginReward.corePack.description";
constexpr const char* ManyTickets = "loginReward.eventTickets.description";

// What is the same for everybody, and never sold out.
std::vector<ShopOffer> ListSupplies() {
    constexpr int64_t PackPrice = 100;
    constexpr int64_t TicketPrice = 150;
    return {
        {"cardpack_core",
         PackPrice,
         {"Pack", "Core", "MultiPurchase"},
         {"product.set1.booster"},
         {"set.core"},
         Rewards + "CoreCardPack.png",
         {{Kind::Packs, "cardpack_core"}}},
        {"cardpack_legendary_core",
         6 * PackPrice,
         {"Pack", "Core", "MultiPurchase"},
         {"product.set1.legendary.booster"},
         {"set.core"},
         Rewards + "CoreCardPack.png",
         {{Kind::Packs, "cardpack_legendary_core"}}},
        {"cardpack_premium_legendary_core",
         15 * PackPrice,
         {"Pack", "Core", "MultiPurchase"},
         {"product.set1.legendary.premium.pack.offer.detail.title"},
         {"set.core"},
         Rewards + "CoreCardPack.png",
         {{Kind::Packs, "cardpack_premium_legendary_core"}}},
        {"event_ticket",
         TicketPrice,
         {"EventTicket", "MultiPurchase"},
         {"store.TicketStore.SingleTicket"},
         {"hint.DoinkerMenuRewardTicket"},
         Rewards + "Tickets.png",
         {{Kind::Tickets, ""}}},
        {"bundle_core",
         9 * PackPrice,
         {"Special", "Featured"},
         {ManyPacks, 10},
         {ManyTickets, 2},
         Rewards + "CoreCardPack.png",
         {{Kind::Packs, "cardpack_core", 10}, {Kind::Tickets, "", 2}}},
        {"sale_welcome",
         3 * PackPrice,
         {"TargetedSale"},
         {ManyPacks, 5},
         {ManyTickets, 2},
         Rewards + "Mystery.png",
         {{Kind::Packs, "cardpack_core", 5}, {Kind::Tickets, "", 2}}},
    };
}

std::string FindDeckArt(const DeckInfo& deck) {
    Ptr<DeckArtData> art = FindById(Content().DeckArt, deck.ArtTypeHash);
    return art ? art->LargeImagePath + ".png" : Rewards + "Mystery.png";
}

void AddDecks(std::vector<ShopOffer>& offers) {
    constexpr int64_t Price = 1500;
    for (const Ptr<DeckInfo>& deck : Content().DeckInfo) {
        if (deck->IsProduction)
            offers.push_back({"deck_" + deck->TypeName,
                              Price,
                              {"Deck", "Special"},
                              {deck->DisplayNameLocKey},
                              {deck->DescriptionLocKey},
                              FindDeckArt(*deck),
                              {{Kind::Deck, deck->TypeName}}});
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

const DeckInfo& FindDeck(const std::string& name) {
    const std::vector<Ptr<DeckInfo>>& decks = Content().DeckInfo;
    return **std::ranges::find(decks, name, [](const Ptr<DeckInfo>& deck) { return deck->TypeName; });
}

bool IsOwned(const Possessions& owned, const ShopOffer::Content& content) {
    if (content.What == Kind::CardBack)
        return owned.HasItem("cardback", content.Key);
    return content.What == Kind::Deck &&
           std::ranges::all_of(FindDeck(content.Key).Cards, [&](const DeckInfo::CardInfo& card) {
               return owned.CopiesOf(card.Id).Regular >= card.Count;
           });
}

}  // namespace

const std::vector<ShopOffer>& ShopOffers() {
    static const std::vector<ShopOffer> offers = [] {
        std::vector<ShopOffer> all = ListSupplies();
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
            case Kind::Tickets:
                owned.Add("tickets", content.Count * count);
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
