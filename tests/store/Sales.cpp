#include "base/Format.h"
#include "base/MurmurHash3.h"
#include "collection/cards/CardFactory.h"
#include "collection/cards/DeckCard.h"
#include "engine/ui/Image.h"
#include "engine/ui/Toggle.h"
#include "store/sales/RewardContentsPopup.h"
#include "tests/store/Shopper.h"
#include "tests/support/base/OtherZone.h"

namespace {

LocalServer::Account& AccountOf(TestGame& game) {
    return game.Backend.ChangeAccount(game.Ouid);
}

}  // namespace

// --- The personal offer ---

TEST(Sale, TheBannerOpensItAndAPurchaseEndsBoth) {
    Shopper game;
    game.Press("_targetedSaleWidget");
    ASSERT_TRUE(game.See("TargetedSaleWin/Entry/_image"));
    EXPECT_EQ(game.FindAll("Entry").size(), 9u);
    game.Look("Sale");
    if (!game.IsPhone()) {
        game.MoveMouse(game.FindAll("Entry").at(2));
        Ref<DeckCard> preview = CardFactory::Instance()->GetSharedHoverCard();
        EXPECT_TRUE(game.Until([&] { return preview->Object().IsActive() && preview->IsPremium(); }));
        game.Look("SaleHover");
    }

    game.Press("TargetedSaleWin/_goldBtn");
    EXPECT_TRUE(game.Lose("TargetedSaleWin"));
    EXPECT_TRUE(game.Lose("_targetedSaleWidget"));
    EXPECT_TRUE(game.HasGold(1000 - 900 + 50));
    EXPECT_TRUE(game.Owned().HasItem("cardback", "Oak"));
}

TEST(Sale, ItsLastMinuteIsRedAndThenTheWindowCloses) {
    Shopper game;
    Ptr<TargetedSale> sale = ShopAccess::Service()->ChannelCatalog()->activeTargetedSale;
    sale->SetTimeCreated();
    sale->secondsRemaining = 5;
    sale->imageUrl.clear();
    game.Press("_targetedSaleWidget");
    ASSERT_TRUE(game.Read("TargetedSaleWin/_saleTimer", "00:00:00"));
    EXPECT_EQ(game.Find("TargetedSaleWin/_saleTimer")->GetComponent<Label>()->Colour().g, 0);
    EXPECT_TRUE(game.Find("_purchasePickerElement/_wares"));
    for (const Ptr<CatalogItem>& item : ShopAccess::Items())
        EXPECT_NE(item->frontPageImageUrl, "");
    EXPECT_TRUE(game.Lose("TargetedSaleWin"));
    EXPECT_TRUE(game.Press("_storeBtn"));
}

TEST(Sale, QuickPressesNeitherBuyItNorGoThroughItWhileItShuts) {
    Shopper game;
    const TestClient::Place behind = game.Find("_storeBtn");
    game.Press("_targetedSaleWidget");
    ASSERT_TRUE(game.See("TargetedSaleWin/Entry"));
    for (int press = 0; press < 10; press++) {
        game.PressAt(game.Find("TargetedSaleWin/_goldBtn"));
        game.Run(0.1);
    }
    EXPECT_EQ(game.Owned().Amount(LocalServer::Currency::gold), 1000);

    game.Press("TargetedSaleWin/_closeButton");
    game.PressAt(behind);
    game.Run(1);
    EXPECT_FALSE(game.Find("TargetedSaleWin"));
    EXPECT_EQ(game.CurrentState(), "MainMenu");
}

TEST(Sale, EachKindOfContentHasItsRow) {
    using enum ContentEntryType;
    Shopper game;
    struct Row {
        ContentEntry Entry;
        std::string Header;
        std::string SubheaderKey;
        bool Glows = false;
    };
    const Row rows[] = {
        {{.ContentType = EventTicket, .Count = 1}, "x 1", "Rewards.ArenaTicket"},
        {{.ContentType = EventTicket, .Count = 2}, "x 2", "store.ArenaTickets"},
        {{.ContentType = cardpack_legendary_tolmere, .Count = 3},
         "x 3",
         "product.set5.legendary.pack.offer.scroll.title",
         true},
        {{.ContentType = Card, .CardTypeHash = MurmurHash3::Hash("queen_orla"), .Count = 1},
         "x 1",
         "card.queen_orla.name",
         true},
        {{.ContentType = GenericInventory,
          .GenericInventoryCategory = "cardback",
          .GenericInventoryItemKey = "cardback_oak"},
         Localized("loginReward.cardBack.description"),
         "cardback.oak.name"},
        {{.ContentType = Story_corvell_act_3},
         FormatLocalized(Localized("targetedSales.items.single_act"), 3),
         "corvell.short.title"},
        {{.ContentType = Collection_marsh}, Localized("store.offer.collection_marsh"), ""},
    };
    std::vector<ContentEntry> contents;
    for (const Row& row : rows)
        contents.push_back(row.Entry);
    contents.push_back({.ContentType = Card, .CardTypeHash = 1, .Count = 4});
    RewardContentsPopup::Create(contents);
    ASSERT_TRUE(game.Until([&] { return game.FindAll("Entry/_image").size() == std::size(rows); }));

    const auto shown = game.FindAll("Entry");
    auto text = [&](size_t row, const char* label) {
        return shown[row]->FindChild(label)->GetComponent<Label>()->Text();
    };
    for (size_t i = 0; i < std::size(rows); i++) {
        EXPECT_EQ(text(i, "_headerText"), rows[i].Header);
        EXPECT_TRUE(rows[i].SubheaderKey.empty() || text(i, "_subheaderText") == Localized(rows[i].SubheaderKey)) << i;
        EXPECT_EQ(shown[i]->FindChild("_image_Glow") != nullptr, rows[i].Glows) << i;
    }
    EXPECT_EQ(text(std::size(rows), "_headerText"), "x 4");
    EXPECT_EQ(game.TakeErrors().size(), 1u) << "the unknown card";
    game.Look("RewardContents");
    game.Press("RewardContentsPopup/_closeButton");
    EXPECT_TRUE(game.Lose("RewardContentsPopup"));
}

// --- The calendar ---

// On no day, but in this month.
static void SetDelivered(TestGame& game, int gifts) {
    const std::string lastDay = DateTime::UtcNow().ToIsoText().substr(0, sizeof("2031-05-") - 1) + "00";
    AccountOf(game).dailyRewards = {.lastDay = lastDay, .delivered = gifts};
}

TEST(Calendar, GreetsWithTodaysCardAndTheOfferFollows) {
    Shopper game({.IsGreeted = true, .Prepare = [](TestGame& game) { SetDelivered(game, 13); }});
    ASSERT_TRUE(game.See("_rewardPreviewCard"));
    EXPECT_EQ(game.FindAll("_claimedIndicator").size(), 13u);
    EXPECT_TRUE(game.Find("Day14/_activeIndicator"));
    EXPECT_GE(game.Owned().CopiesOf(game.Find("_rewardPreviewCard")->GetComponent<DeckCard>()->GetCardId()).Regular, 1);
    game.Run(2);
    game.Look("Calendar");

    // The second press must not leave the calendar without a chosen day.
    game.Press("Day21");
    game.Press("Day21");
    EXPECT_TRUE(game.Find("Day21")->GetComponent<Toggle>()->IsOn());
    EXPECT_EQ(game.TextOf("_claimButton/Caption"), Localized("loginReward.claimTodays"));
    EXPECT_EQ(game.TextOf("_rewardPreviewText"), Localized("loginReward.mystery.card.description"));
    game.Look("CalendarAhead");
    game.MoveMouse(game.Find("_claimButton"));
    EXPECT_TRUE(game.See("_rewardPreviewCard"));

    game.Press("_claimButton");
    EXPECT_TRUE(game.See("Day14/_claimedIndicator"));
    EXPECT_TRUE(game.Read("_claimStatusText", Localized("store.purchaseComplete")));
    ASSERT_TRUE(game.See("TargetedSaleWin/Entry"));
    EXPECT_TRUE(game.Until([&] { return AccountOf(game).sale.isSeen && !game.Find("DailyRewardsWin"); }));
    game.PressKey(Key::Escape);
    EXPECT_TRUE(game.Lose("TargetedSaleWin"));
    EXPECT_TRUE(game.Press("_storeBtn"));
    EXPECT_TRUE(game.Reach("StoreState"));
}

TEST(Calendar, NamesTheGoldForWhoHasTheCardBackOfTheDay) {
    Shopper game({.IsGreeted = true, .Prepare = [](TestGame& game) {
                      SetDelivered(game, 26);
                      LocalServer::Possessions(game.Backend, game.Ouid).AddItem("cardback", "cardback_tide");
                  }});
    EXPECT_TRUE(game.Read("_rewardPreviewText", Localized("loginReward.gold.description", 500)));
    game.Run(2);
    game.Look("CalendarInGold");
    EXPECT_EQ(game.Owned().Amount(LocalServer::Currency::gold), 1500);
}

TEST(Calendar, AClaimThatFailedIsTriedAgainByTheButton) {
    Shopper game({.IsGreeted = true,
                  .Prepare = [](TestGame& game) { game.AnswerOnce("/DailyRewards/acceptReward", {.Status = 500}); }});
    ASSERT_TRUE(game.See("Day1/_activeIndicator"));
    EXPECT_FALSE(game.TakeErrors().empty());
    game.Press("_buttonConfirm");
    game.Press("_claimButton");
    EXPECT_TRUE(game.Lose("DailyRewardsWin"));
    EXPECT_TRUE(game.HasGold(1025));
}

TEST(Calendar, BearsTheNameOfItsMonthWhereTheLastOneIsNotOver) {
    const OtherZone zone("EST5");
    Shopper game({.IsGreeted = true, .Begin = DateTime::FromDate(2027, 2, 1, 1)});
    EXPECT_TRUE(game.Read("DailyRewardsWin/Title/Text", Localized("loginReward.header.February")));
}
