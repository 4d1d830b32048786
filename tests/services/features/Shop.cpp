/*
 * Checks how the client's shop fetches its catalog, keeps it up to date, finds offers in it and
 * buys them. Most tests use OwnShop, which answers the catalog request with JSON of the test's
 * choosing, so that expiry, duplicates and refusals can be set up exactly. The later ones buy
 * through the local backend with the shipped content and compare gold, packages and decks before
 * and after. Requests are answered while Run lets time pass, so whatever a test expects before the
 * next Run must have happened at once.
 */
#include "services/features/shop/Shop.h"

#include <gtest/gtest.h>

#include "base/DeviceSleep.h"
#include "base/MurmurHash3.h"
#include "base/Text.h"
#include "config/GameManager.h"
#include "localserver/collection/Possessions.h"
#include "services/core/PubSub.h"
#include "services/features/collection/Inventory.h"
#include "services/features/progress/Profile.h"
#include "services/features/shop/Packages.h"
#include "tests/support/localserver/ClientWithBackend.h"

namespace {

// Names the bare bool argument of PurchaseItem; !UseGold asks for a purchase by other means than
// gold.
constexpr bool UseGold = true;

// A shop whose catalog the test decides.
class OwnShop : public ClientWithBackend {
public:
    // The catalog answer is set before SignOn, so that the first fetch already finds it. With the
    // default of no items the shop starts out with nothing to sell.
    explicit OwnShop(const std::string& items = "") {
        SetItems(items);
        Shop = SignOn().Shop;
        Run(1);
    }

    // The items are JSON objects separated by commas, without the brackets of their array. The
    // sale is a whole JSON value, where null means that there is none. A later call changes what
    // the next fetch is told, but the client learns of it when it fetches again.
    void SetItems(const std::string& items, const std::string& sale = "null") {
        Http.Answer("POST", "/Shop/fetchCatalog",
                    {.Body = R"({"catalog": {"items": [)" + items + R"(], "activeTargetedSale": )" + sale + "}}"});
    }
    void Refresh() {
        Shop->Refresh();
        Run(1);
    }
    size_t Fetches() const { return Calls(EndpointType::Shop, "fetchCatalog").size(); }
    // Strings the keys together without a separator. With keys of one letter, "ba" tells both
    // which items are there and in which order.
    std::string Keys(const std::vector<Ptr<CatalogItem>>& items) const {
        std::string keys;
        for (const Ptr<CatalogItem>& item : items)
            keys += item->itemKey;
        return keys;
    }

    Ref<::Shop> Shop;
};

}  // namespace

TEST(Shop, ContentTypesAreTheHashesOfTheirNames) {
    for (const EnumInfo::Member& type : DescribeEnum(ContentEntryType()).Members()) {
        // The values 0 to 4 are plain numbers and exempt. A hash may come out negative as well as
        // large, hence the test at both ends.
        if (type.Value < 0 || type.Value > 4)
            EXPECT_EQ(type.Value, MurmurHash3::Hash(Text::ToLower(type.Name))) << type.Name;
    }
}

TEST(Shop, AsksUntilThereIsSomethingToSell) {
    OwnShop client;
    client.Run(3);
    // One fetch at sign-on and one more within the next seconds: an empty catalog doesn't count as
    // ready, so the shop asks again, but at intervals and not at each step.
    EXPECT_EQ(client.Fetches(), 2u);
    EXPECT_FALSE(client.Shop->IsReady());
    EXPECT_FALSE(client.Shop->ChannelCatalog());
    EXPECT_EQ(client.Http.Requests.back().Parameter("lang"), "en");

    client.SetItems(R"({"itemKey": "a"})");
    client.Run(10);
    EXPECT_TRUE(client.Shop->IsReady());
    // The third fetch brings an item, and the rest of the ten seconds adds no fetch.
    EXPECT_EQ(client.Fetches(), 3u);
}

TEST(Shop, LaterAnswersChangeTheCatalogInPlace) {
    OwnShop client(R"({"itemKey": "a", "index": 2, "priceGold": 5}, {"itemKey": "b", "index": 1})");
    // Sorted by index and not by place in the answer: b has 1 and a has 2.
    EXPECT_EQ(client.Keys(client.Shop->ChannelCatalog()->items), "ba");
    Ptr<CatalogItem> a = client.Shop->ChannelCatalog()->items[1];
    // A texture given by hand marks this object. If the next answer replaced the item instead of
    // changing it, the texture and the pointer compared below would differ.
    a->texture = Texture::White();
    int refreshes = 0;
    PubSub::AddPushHandler("shop_refresh", [&](auto&, auto&) { refreshes++; });

    // The key c comes twice. The first entry wins: with index 1 it stands before a, which gives
    // "ca", while index 9 would have put it last. The item b is missing and has to vanish.
    client.SetItems(R"({"itemKey": "a", "index": 2, "priceGold": 4, "itemState": 2, "imageUrl": "new"},
                       {"itemKey": "c", "index": 1}, {"itemKey": "c", "index": 9})");
    const int32_t counter = client.Shop->ShopUpdateCounter();
    client.Refresh();
    EXPECT_EQ(client.Keys(client.Shop->ChannelCatalog()->items), "ca");
    EXPECT_EQ(client.TakeErrors().size(), 2u);
    EXPECT_EQ(client.Shop->ChannelCatalog()->items[1], a);
    EXPECT_EQ(a->texture, Texture::White());
    // The price and the state of a known item follow the new answer, but its picture stays:
    // neither the texture nor the image URL is touched.
    EXPECT_EQ(a->imageUrl, "");
    EXPECT_EQ(a->priceGold, 4);
    EXPECT_TRUE(client.Shop->OwnsShopItem("a"));
    EXPECT_FALSE(client.Shop->HasShopItem("b"));
    EXPECT_EQ(client.Shop->ShopUpdateCounter(), counter + 1);
    EXPECT_EQ(refreshes, 1);

    // An answer that reports a failure must leave the catalog as it was, not empty it.
    client.AnswerOnce("/Shop/fetchCatalog", {.Body = R"({"resultCode": 3})"});
    client.Refresh();
    EXPECT_EQ(client.Keys(client.Shop->ChannelCatalog()->items), "ca");
}

// Each row is an offer that the backend repeats unchanged at each fetch. An end time of 0 means
// that the offer doesn't run out, whatever the seconds say. Otherwise the seconds remaining decide
// and not the end time: 9 is long past, yet with 1000 seconds nothing is fetched. An offer of 0
// seconds has run out on arrival, and the 4 fetches in 20 seconds show that the shop still waits
// between tries.
TEST(Shop, FetchesAnewWhenAnOfferRunsOut) {
    struct Case {
        const char* Times;
        size_t FetchesAfter20Seconds;
    };
    const Case cases[] = {
        {R"("endTimeUnixUTC": 0, "secondsRemaining": 10)", 0},
        {R"("endTimeUnixUTC": 9, "secondsRemaining": 1000)", 0},
        // Once, and then the offer is good for another 12 seconds.
        {R"("endTimeUnixUTC": 9, "secondsRemaining": 12)", 1},
        {R"("endTimeUnixUTC": 9, "secondsRemaining": 0)", 4},
    };
    for (const Case& row : cases) {
        OwnShop client(std::string(R"({"itemKey": "a", )") + row.Times + "}");
        // Taken after the constructor, so that the fetch at sign-on isn't counted.
        const size_t before = client.Fetches();
        client.Run(20);
        EXPECT_EQ(client.Fetches() - before, row.FetchesAfter20Seconds) << row.Times;
    }
}

TEST(Shop, FindsOffersByTheirTags) {
    OwnShop client(R"({"itemKey": "a", "tags": ["Pack", "Core"], "index": 1}, {"itemKey": "b", "index": 2},
                      {"itemKey": "c", "tags": ["Story"], "index": 3},
                      {"itemKey": "d", "tags": ["Pack", "TargetedSale"], "index": 4})");
    auto find = [&](const std::vector<std::string>& tags) {
        return client.Keys(client.Shop->GetFilteredCatalogItems(tags));
    };
    // One matching tag is enough, so a comes for Pack and c for Story. The item d has Pack too,
    // but an offer tagged TargetedSale is left out, even when that tag is asked for. No tags find
    // nothing, not everything.
    EXPECT_EQ(find({"Pack", "Story"}), "ac");
    EXPECT_EQ(find({"TargetedSale"}), "");
    EXPECT_EQ(find({}), "");
}

// The callback must run once for each purchase, however it ends, since a caller may be waiting for
// it. The counter ended grows by one with each call below.
TEST(Shop, EveryPurchaseEnds) {
    OwnShop client(R"({"itemKey": "a"})");
    int ended = 0;
    auto end = [&] { ended++; };
    Shop& shop = *client.Shop;
    auto purchases = [&] { return client.Calls(EndpointType::Shop, "purchaseWithGold"); };

    shop.PurchaseItem("b", 1, UseGold, end);
    EXPECT_TRUE(client.HasLogged("Called PurchaseItem with an invalid itemKey"));
    shop.PurchaseItem("a", 2, !UseGold, end);
    EXPECT_TRUE(client.HasLogged("Purchasing multiple of non gold items is not implemented"));
    shop.PurchaseItem("a", "anywhere", !UseGold, end);
    EXPECT_TRUE(client.HasLogged("no store \"\""));
    // No Run has happened since the first call, so the three refusals must have ended at once.
    EXPECT_EQ(ended, 3);

    shop.PurchaseItem("a", 3, UseGold, end);
    // The purchase of three is still under way, so this one is refused at once and ended goes to
    // 4. The first one ends during the next Run and makes it 5, and a single request has reached
    // the backend.
    shop.PurchaseItem("a", 1, UseGold, end);
    EXPECT_TRUE(client.HasLogged("Calling PurchaseItem when purchase is in flight"));
    EXPECT_EQ(ended, 4);
    client.Run(1);
    EXPECT_EQ(ended, 5);
    ASSERT_EQ(purchases().size(), 1u);
    EXPECT_EQ(purchases()[0].Write(), R"({"offerId":"a","count":3})");
    // The backend does not know this offer.
    EXPECT_EQ(client.Player.Seen.back(), "unavailable Shop");

    shop.PurchaseItem("a", 1, UseGold, end);
    // The reboot takes the catalog away while a purchase is under way. That purchase and the one
    // that follows without a catalog must both still end: 5 + 2 = 7.
    ServicesManager::Instance()->OnRebootApplication();
    shop.PurchaseItem("a", 1, UseGold, end);
    EXPECT_TRUE(client.HasLogged("Calling PurchaseItem but not ChannelCatalog"));
    client.Run(1);
    EXPECT_EQ(ended, 7);
}

TEST(Shop, ThePersonalOfferCountsDown) {
    OwnShop client(R"({"itemKey": "a"})");
    int ended = 0;
    // Without a personal offer there is nothing to mark as seen, and the callback runs at once.
    client.Shop->SetTargetedSaleSeen([&] { ended++; });
    EXPECT_EQ(ended, 1);

    client.SetItems(R"({"itemKey": "a"})", R"({"itemKey": "a", "secondsRemaining": 120,
                    "catalogContents": [{"ContentType": 370048465, "ContentTypeModifier": 2, "Count": 7}]})");
    client.Refresh();
    Ptr<TargetedSale> sale = client.Shop->ChannelCatalog()->activeTargetedSale;
    EXPECT_EQ(sale->catalogContents.at(0).ContentType, ContentEntryType::gold);
    client.Run(29);
    // The countdown has to go on while the device sleeps. Refresh has used 1 second, Run 29 and
    // the sleep 30, which leaves 120 - 60 = 60. Another 65 seconds bring it below zero.
    MonotonicClock::SleepForTest(std::chrono::seconds(30));
    EXPECT_NEAR(sale->CurrentSecondsRemaining(), 60, 1);
    client.Run(65);
    EXPECT_LT(sale->CurrentSecondsRemaining(), 0);

    client.Shop->SetTargetedSaleSeen([&] { ended++; });
    EXPECT_TRUE(sale->isSeen);
    client.Run(1);
    EXPECT_EQ(ended, 2);

    client.SetItems(R"({"itemKey": "a"})");
    client.Refresh();
    EXPECT_FALSE(client.Shop->ChannelCatalog()->activeTargetedSale);
    client.Shop->AddTestTargetedSale();
    EXPECT_EQ(client.Shop->ChannelCatalog()->activeTargetedSale->CurrentSecondsRemaining(), 120);
}

// Through the backend of this machine, with what the client ships.
TEST(Shop, SellsTheContentOfTheGameForGold) {
    ClientWithBackend client;
    GameManager::Instance().InitializeForSim();
    GameManager::Instance().Config->initialized = true;
    ServicesManager& root = client.SignOn();
    Shop& shop = *root.Shop;
    auto refresh = [&] {
        root.Packages->Refresh();
        client.Run(2);
    };
    refresh();
    auto gold = [&] { return root.Profile->ProfileDescription().gold; };
    // Returns by how much the player's gold has shrunk: the price if the purchase went through, 0
    // if it was refused. Gold inside the goods counts against the price.
    auto buy = [&](const std::string& key, int32_t count = 1) {
        const int64_t before = gold();
        bool isOver = false;
        shop.PurchaseItem(key, count, UseGold, [&] { isOver = true; });
        client.Run(3);
        EXPECT_TRUE(isOver);
        return before - gold();
    };
    root.Profile->Refresh();
    client.Run(1);

    const auto packs = shop.GetFilteredCatalogItems({"Pack"});
    ASSERT_FALSE(packs.empty());
    EXPECT_EQ(packs[0]->summaryTitle, "Wicks and Weather Pack");
    const int32_t packsBefore = root.Packages->TotalPackagesRemaining();
    EXPECT_EQ(buy(packs[0]->itemKey, 2), 2 * packs[0]->priceGold);
    EXPECT_EQ(root.Packages->TotalPackagesRemaining(), packsBefore + 2);

    // Bought once, and never without the money.
    EXPECT_EQ(buy("cardback_Hearth"), 500);
    EXPECT_TRUE(shop.OwnsShopItem("cardback_Hearth"));
    // What is already owned costs nothing the second time, since it isn't sold again. The deck
    // after it fails for want of gold.
    EXPECT_EQ(buy("cardback_Hearth"), 0);
    EXPECT_EQ(buy("deck_preset_tin_and_brass"), 0);
    EXPECT_EQ(client.Player.Seen.back(), "unavailable Shop");

    // This gold is added in the backend, without the client's doing. The client has to learn of it
    // before the next purchase, or buy() would count it as well: 800 - 5000 would give -4200
    // instead of 800.
    LocalServer::Possessions(client.Backend, root.AuthData()->ouid).Add(LocalServer::Currency::gold, 5000);
    refresh();
    const size_t decks = root.Inventory->InventoryDescription()->decks.size();
    EXPECT_EQ(buy("deck_preset_tin_and_brass"), 800);
    EXPECT_TRUE(shop.OwnsShopItem("deck_preset_tin_and_brass"));
    EXPECT_EQ(root.Inventory->InventoryDescription()->decks.size(), decks + 1);

    const Ptr<TargetedSale> sale = shop.ChannelCatalog()->activeTargetedSale;
    ASSERT_TRUE(sale);
    constexpr int GoldInside = 50;
    // The offer itself contains 50 gold, so the balance falls by the price less 50. Once bought,
    // the offer is gone from the catalog.
    EXPECT_EQ(buy(sale->itemKey), sale->goldPriced - GoldInside);
    EXPECT_FALSE(shop.ChannelCatalog()->activeTargetedSale);
}

TEST(Shop, FetchesWhatTheAccountIsGivenElsewhere) {
    ClientWithBackend client;
    GameManager::Instance().InitializeForSim();
    GameManager::Instance().Config->initialized = true;
    ServicesManager& root = client.SignOn();
    root.Profile->Refresh();
    client.Run(2);
    const int gold = root.Profile->ProfileDescription().gold;
    LocalServer::Possessions(client.Backend, root.AuthData()->ouid).Add(LocalServer::Currency::gold, 5);
    // The test doesn't refresh the profile after this. The push alone must make the client fetch
    // the gold that was added in the backend.
    PubSub::CallHandlers("entitlements", "{}");
    client.Run(2);
    EXPECT_EQ(root.Profile->ProfileDescription().gold, gold + 5);
}

// The push about a finished purchase and the answer to its request may come in either order, and
// the push may be missing. Whichever comes, the rest of the client must be told exactly once.
TEST(Shop, TellsOfEachPurchaseOnceWhateverBecomesOfThePush) {
    ClientWithBackend client;
    GameManager::Instance().InitializeForSim();
    GameManager::Instance().Config->initialized = true;
    ServicesManager& root = client.SignOn();
    client.Run(2);
    int told = 0;
    PubSub::AddPushHandler("purchasecompleted_rewardschecked", [&](auto&&...) { told++; });
    std::string late;
    for (const std::string_view push : {"lost", "before the answer", "after the answer"}) {
        // Stands in for the way from the backend to the client. The push is passed on at once in
        // one case and otherwise just kept in late, to be delivered after the answer or not at
        // all.
        client.Backend.Push = [&](auto&, const std::string& type, const std::string& payload) {
            if (type == "purchasecompleted" && push == "before the answer")
                PubSub::CallHandlers(type, payload);
            late = payload;
        };
        told = 0;
        root.Shop->PurchaseItem("packs_core_1", 1, UseGold, [] {});
        client.Run(2);
        if (push == "after the answer")
            PubSub::CallHandlers("purchasecompleted", late);
        client.Run(2);
        EXPECT_EQ(told, 1) << push;
    }

    // That of the last purchase says nothing about this one.
    for (const std::string& push : {late, std::string("{}")}) {
        // An empty payload names no purchase and is taken for the one under way, so it makes up
        // for the lost answer. The kept payload belongs to an earlier purchase, so the failure
        // must reach the player, who then sees a message.
        const bool isOwn = push != late;
        told = 0;
        client.Player.Seen.clear();
        client.AnswerOnce("/Shop/purchaseWithGold", {.Status = 500});
        root.Shop->PurchaseItem("packs_core_1", 1, UseGold, [] {});
        PubSub::CallHandlers("purchasecompleted", push);
        client.Run(2);
        EXPECT_EQ(told, isOwn) << "the answer is lost";
        EXPECT_EQ(client.Player.Seen.empty(), isOwn);
    }
}
