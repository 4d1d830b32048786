/*
 * Plays the targeted sale as a player would, in a game that each test starts for itself through a
 * Shopper. The usual path leads from the banner in the main menu to the sale's window, then to a
 * purchase, a refusal or the end of the countdown. Tests change the sale in the shared catalog or
 * the account on the local server first, then read the result from the scene. The last two tests
 * create the popup of contents directly, because its rows are what they are about. Most effects
 * take several frames, so they are waited for rather than read at once.
 */
#include "base/Format.h"
#include "base/MurmurHash3.h"
#include "collection/cards/CardFactory.h"
#include "collection/cards/DeckCard.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "modes/landing/MainMenuLandingWin.h"
#include "services/core/PubSub.h"
#include "services/core/ServicesManager.h"
#include "store/sales/RewardContentsPopup.h"
#include "store/sales/TargetedSaleEntry.h"
#include "tests/store/Shopper.h"

TEST(Sale, TheBannerOpensItAndAPurchaseEndsBoth) {
    Shopper game;
    game.Press("_targetedSaleWidget");
    ASSERT_TRUE(game.See("TargetedSaleWin/Entry/_image"));
    EXPECT_EQ(game.FindAll("Entry").size(), 9u);
    game.Look("Sale");
    // On phones this part is left out, because it hovers with the mouse.
    if (!game.IsPhone()) {
        game.MoveMouse(game.FindAll("Entry").at(2));
        Ref<DeckCard> preview = CardFactory::Instance()->GetSharedHoverCard();
        // One preview card serves all hovers, so being active is not enough: it must also have
        // taken on the premium look of this row's card.
        EXPECT_TRUE(game.Until([&] { return preview->Object().IsActive() && preview->IsPremium(); }));
        game.Look("SaleHover");
    }

    game.Press("TargetedSaleWin/_goldBtn");
    EXPECT_TRUE(game.Lose("TargetedSaleWin"));
    EXPECT_TRUE(game.Lose("_targetedSaleWidget"));
    EXPECT_TRUE(game.HasGold(1000 - 900 + 50)) << "It costs 900 and brings 50.";
    EXPECT_TRUE(game.Owned().HasItem("cardback", "Oak"));
}

TEST(Sale, ItsLastMinuteIsRedAndThenTheWindowCloses) {
    Shopper game;
    Ptr<TargetedSale> sale = ShopAccess::Service()->ChannelCatalog()->activeTargetedSale;
    // Starts the countdown anew, so that the five seconds run from here and not from the arrival
    // of the catalog.
    sale->SetTimeCreated();
    sale->secondsRemaining = 5;
    game.Press("_targetedSaleWidget");
    ASSERT_TRUE(game.Read("TargetedSaleWin/_saleTimer", "00:00:00"));
    // Pure red has no green in it, whereas white or yellow would.
    EXPECT_EQ(game.Find("TargetedSaleWin/_saleTimer")->GetComponent<Label>()->Colour().g, 0);
    EXPECT_TRUE(game.Lose("TargetedSaleWin"));
    EXPECT_TRUE(game.Press("_storeBtn"));
}

// Puts a copy of the current sale in its place, so that whoever holds the earlier one keeps that
// one's own time. The time is set before the handlers are called, so they find a sale that is
// ready.
static Ptr<TargetedSale> Offer(int32_t seconds) {
    const Ptr<ShopCatalog> catalog = ShopAccess::Service()->ChannelCatalog();
    catalog->activeTargetedSale = Make<TargetedSale>(*catalog->activeTargetedSale);
    catalog->activeTargetedSale->secondsRemaining = seconds;
    catalog->activeTargetedSale->SetTimeCreated();
    PubSub::CallHandlers("shop_refresh", "");
    return catalog->activeTargetedSale;
}

TEST(Sale, TheNextOneHasItsOwnTimeAlsoWhereTheLastHasJustRunOut) {
    Shopper game;
    const Ptr<TargetedSale> last = Offer(2);
    ASSERT_TRUE(game.Until([&] { return last->CurrentSecondsRemaining() < 0; }));
    // Its banner shakes.
    game.Run(1);
    // An hour is 3600 seconds, so a moment later the label begins with 00:59:. The sale before it
    // had two seconds and could never show that.
    Offer(3600);
    EXPECT_TRUE(game.Until([&] { return game.TextOf("_targetedSaleWidget/_saleTimer").starts_with("00:59:"); }));
}

TEST(Sale, ShowsNoTimeLeftWhereItHasRunOutUnseen) {
    Shopper game;
    Offer(10);
    Ref<SceneObject> page = game.Find("_targetedSaleWidget")->Parent();
    page->SetActive(false);
    // Twelve seconds pass on a sale of ten while its page is inactive. About minus two are left
    // when the page comes back, and the label must show zeros instead of a negative time.
    game.Run(12);
    page->SetActive(true);
    game.Run(0.1);
    EXPECT_EQ(game.TextOf("_targetedSaleWidget/_saleTimer"), "00:00:00");
    EXPECT_TRUE(game.Lose("_targetedSaleWidget"));
}

TEST(Sale, ShowsItsWaresWhereItHasNoPictureAndLeavesThoseOfOthersAlone) {
    Shopper game;
    ShopAccess::Service()->ChannelCatalog()->activeTargetedSale->imageUrl.clear();
    game.Press("_targetedSaleWidget");
    EXPECT_TRUE(game.See("_purchasePickerElement/_wares"));
    // The picture missing from the sale must not be made up for by changing the items of the
    // catalog, which other offers use too.
    for (const Ptr<CatalogItem>& item : ShopAccess::Items())
        EXPECT_NE(item->frontPageImageUrl, "");
}

TEST(Sale, ShowsNoPictureWhereTheAddressOfItsOfferIsEmpty) {
    Shopper game;
    // The address is the key of an offer here, so the picture has to come from that offer, whose
    // own address is emptied next.
    ShopAccess::Service()->ChannelCatalog()->activeTargetedSale->imageUrl = "packs_core_1";
    for (const Ptr<CatalogItem>& item : ShopAccess::Items())
        item->frontPageImageUrl = "";
    game.Press("_targetedSaleWidget");
    ASSERT_TRUE(game.See("TargetedSaleWin/_goldBtn"));
    // Gives a picture time to appear. Without this wait the check would pass merely because
    // nothing had been loaded yet.
    game.Run(1);
    EXPECT_FALSE(game.Find("_purchasePickerElement/_wares"));
}

TEST(Sale, QuickPressesNeitherBuyItNorGoThroughItWhileItShuts) {
    Shopper game;
    // Taken while the button is in the open, so that the same spot can be pressed later with the
    // window above it.
    const TestClient::Place behind = game.Find("_storeBtn");
    std::string told;
    const Ref<MainMenuLandingWin> page = SceneObject::FindAll<MainMenuLandingWin>().front();
    page->OnTargetedSaleWinShow.Add([&] { told += "shown "; });
    page->OnTargetedSaleWinHide.Add([&] { told += "hidden"; });
    game.Press("_targetedSaleWidget");
    ASSERT_TRUE(game.See("TargetedSaleWin/_goldBtn"));
    // Three presses within about 0.3 seconds of the window's opening must not spend any of the
    // 1000 gold.
    for (int press = 0; press < 3; press++) {
        game.PressAt(game.Find("TargetedSaleWin/_goldBtn"));
        game.Run(0.1);
    }
    EXPECT_EQ(game.Owned().Amount(LocalServer::Currency::gold), 1000);

    game.Press("TargetedSaleWin/_closeButton");
    // Comes right after the press that closes the window. If it went through to the store button,
    // the state would no longer be MainMenu.
    game.PressAt(behind);
    game.Run(1);
    EXPECT_FALSE(game.Find("TargetedSaleWin"));
    EXPECT_EQ(game.CurrentState(), "MainMenu");
    // The exact text proves that each event came once and in this order.
    EXPECT_EQ(told, "shown hidden");
}

TEST(Sale, FollowsThePurseAgainAfterARefusal) {
    Shopper game;
    game.Press("_targetedSaleWidget");
    // Holds for one request, so later purchases would get the server's usual answer.
    game.AnswerOnce("/Shop/purchaseWithGold", {.Body = R"({"resultCode": 5})"});
    game.Press("TargetedSaleWin/_goldBtn");
    ASSERT_TRUE(game.Press("_buttonConfirm"));
    game.TakeErrors();
    // Leaves 500 of 1000 gold, less than the 900 the sale costs, so the button has to go dead. The
    // server's account is changed behind the client's back, which is why the profile is refreshed
    // next.
    game.Owned().Spend(LocalServer::Currency::gold, 500);
    ServicesManager::Instance()->RefreshService(ServiceEnum::Profile);
    ASSERT_TRUE(game.HasGold(500));
    game.Run(0.1);
    EXPECT_FALSE(game.Find("TargetedSaleWin/_goldBtn")->GetComponent<Button>()->IsInteractableSelf());
}

TEST(Sale, EachKindOfContentHasItsRow) {
    using enum ContentEntryType;
    Shopper game;
    // What a row must show for its content. An empty SubheaderKey means that the subheader is not
    // compared.
    struct Row {
        ContentEntry Entry;
        std::string Header;
        std::string SubheaderKey;
        bool Glows = false;
    };
    // One ticket and two tickets take different texts. The story act carries its number in its
    // type, as no count is given.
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
    // No card has this hash. Its row still appears with its count, but it reports an error and has
    // no picture.
    contents.push_back({.ContentType = Card, .CardTypeHash = 1, .Count = 4});
    contents.push_back({.ContentType = Deck_preset_night_market});
    RewardContentsPopup::Create(contents);
    // Nine contents are given but seven pictures are awaited: the unknown card and the deck after
    // it bring none.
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
    EXPECT_EQ(text(std::size(rows) + 1, "_subheaderText"), Localized("deck.night_market.name"));
    EXPECT_EQ(game.TakeErrors().size(), 1u) << "the unknown card";
    game.Look("RewardContents");
    game.Press("RewardContentsPopup/_closeButton");
    EXPECT_TRUE(game.Lose("RewardContentsPopup"));
}

TEST(Sale, ARowThatIsUsedAgainExplainsOnlyItsNewContent) {
    using enum ContentEntryType;
    Shopper game({.HasMouse = true});
    RewardContentsPopup::Create({{.ContentType = Card, .CardTypeHash = MurmurHash3::Hash("queen_orla"), .Count = 1}});
    ASSERT_TRUE(game.See("Entry/_image"));
    const Ref<SceneObject> row = game.Find("Entry");
    const Ref<DeckCard> preview = CardFactory::Instance()->GetSharedHoverCard();
    game.MoveMouse(row);
    ASSERT_TRUE(game.Until([&] { return preview->Object().IsActive(); }));
    // Leaves the row, so that the next move enters it again and starts a new hover.
    game.MoveMouse(Vector2(5, 5));

    row->GetComponent<TargetedSaleEntry>()->SetData({.ContentType = EventTicket, .Count = 2});
    game.MoveMouse(row);
    ASSERT_TRUE(game.See("UITooltip"));
    // Gives a preview left over from the first content time to show up beside the tooltip.
    game.Run(2);
    EXPECT_FALSE(preview->Object().IsActive());
}
