/*
 * Plays the shop from its entrance through the picker to the purchase and what follows it, on a
 * game with a local server. A test typically browses to a section, opens an offer, buys or backs
 * out, and then compares the screen with the account on the server, which starts with 1000 gold.
 * Items are changed in the client's catalog before the view that reads them is opened. Where
 * something must not happen, the test first lets time pass or waits for a state that would come
 * after it. The tests of picture names and of the rotation at the end need no game.
 */
#include <algorithm>

#include "base/MurmurHash3.h"
#include "collection/cards/DeckCardSmall.h"
#include "engine/CoroutineHandler.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selection.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "localserver/progress/PendingRewards.h"
#include "localserver/shop/ShopOffers.h"
#include "localserver/shop/ShopPictures.h"
#include "menu/State.h"
#include "services/core/PubSub.h"
#include "store/shop/OfferWares.h"
#include "store/shop/StoreImageUtils.h"
#include "store/shop/StoreWinFeaturedItem.h"
#include "tests/store/Shopper.h"
#include "tests/support/app/Journey.h"
#include "tests/support/ui/TestGamepad.h"
#include "ui/windows/WinManager.h"

namespace {

// Options for an account with more gold than the usual 1000. The amount is captured by value
// because the function has returned long before the game runs Prepare.
GameOptions WithGold(int64_t more) {
    return {.Prepare = [=](TestGame& game) {
        LocalServer::Possessions(game.Backend, game.Ouid).Add(LocalServer::Currency::gold, more);
    }};
}

PurchaseController& Purchases() {
    return *PurchaseController::Instance();
}

}  // namespace

TEST(Store, TheShowCaseGoesOnFromOneOfferToTheNextAndOpensIt) {
    Shopper game;
    game.Press("_storeBtn");
    ASSERT_TRUE(game.Reach("StoreState"));
    EXPECT_TRUE(game.Read("_highlightsBtn/Sign/Caption", Localized("menu.promo.bundle")));
    game.Look("Store");
    // Nothing is pressed here: the caption has to change by itself within six seconds.
    EXPECT_TRUE(
        game.Until([&] { return game.TextOf("_highlightsBtn/Sign/Caption") != Localized("menu.promo.bundle"); }, 6));
    game.Press("_highlightsBtn");
    EXPECT_TRUE(game.Until([] { return Purchases().IsPurchasePickerUp(); }));
}

TEST(Store, FivePacksAreBoughtOnceAndTheStallComesBack) {
    Shopper game;
    game.Press("_storeBtn");
    ASSERT_TRUE(game.Reach("StoreState"));
    game.Press("_packsBtn/Board/Wood");
    game.Press("_filterParent/Core");
    ASSERT_TRUE(game.Until([&] { return game.Offer("packs_core_1") != nullptr; }));
    game.Look("StorePacks");
    game.Press(game.Offer("packs_core_1"));
    // The count starts at one, so four presses make five packs.
    for (int i = 0; i < 4; i++)
        game.Press("_moreButton");
    EXPECT_EQ(game.TextOf("_totalCostText"), std::to_string(5 * LocalServer::PackPrice));
    game.Look("StoreSeveral");

    const int64_t packs = game.Owned().Packages("cardpack_core");
    // The spot is kept, so that the second press lands there whatever the first has done to the
    // button.
    const TestClient::Place buy = game.Find("_goldButton");
    game.PressAt(buy);
    game.PressAt(buy);
    EXPECT_TRUE(game.See("_stinger"));
    game.TakeStrip("StoreThanks", 1.8);
    // A second purchase would show here as ten packs paid for, and in the next check as ten packs
    // received.
    EXPECT_TRUE(game.HasGold(1000 - 5 * LocalServer::PackPrice));
    EXPECT_EQ(game.Owned().Packages("cardpack_core"), packs + 5);

    game.Press("_exitBtn");
    EXPECT_TRUE(game.See("_highlightsBtn"));
    EXPECT_FALSE(Purchases().IsPurchasePickerUp());
}

// A signed 32-bit count of seconds since 1970 ends in January 2038, so a date in 2041 no longer
// fits. Times cut to 32 bits would turn negative and could make current offers look expired.
TEST(Store, SellsWhenSecondsSince1970NeedMoreThan32Bits) {
    Shopper game({.Begin = DateTime::FromDate(2041, 5, 17, 12)});
    EXPECT_TRUE(game.Browse("_packsBtn"));
    EXPECT_TRUE(game.Offer("packs_umbrath_1"));
}

TEST(Store, TheCountTakesOnlyDigitsAndWhatTheGoldPaysFor) {
    Shopper game;
    ASSERT_TRUE(game.Browse("_packsBtn"));
    game.Press(game.Offer("packs_umbrath_1"));
    auto field = game.Find("_countText")->GetComponent<TextField>();
    // Whole packs only: the division drops the gold that does not pay for another one.
    const std::string most = std::to_string(1000 / LocalServer::PackPrice);
    // The letter is dropped from x7, zero is raised to one, and 99 is lowered to what 1000 gold
    // can buy. The first pair spells out std::string because it fixes the type for the whole list.
    for (auto [typed, shown] : {std::pair("x7", std::string("7")), {"0", "1"}, {"99", most}}) {
        game.Press("_countText");
        game.Type(typed);
        EXPECT_EQ(field->Text(), shown) << typed;
    }
    // An empty field stands for no count at all, so nothing may be bought with it. Typing zero
    // would not test this, since it turns into one.
    field->SelectAllText();
    game.PressKey(Key::Backspace);
    EXPECT_FALSE(game.Find("_goldButton")->GetComponent<Button>()->IsInteractable());
}

TEST(Store, AFreeOfferByThePieceIsHandedOutOnce) {
    Shopper game;
    ASSERT_TRUE(game.Browse("_specialOffersBtn"));
    // The gift normally opens the plain view. With this tag it opens the view with a count, where
    // a free offer could be asked for several times.
    for (const Ptr<CatalogItem>& item : ShopAccess::Items())
        item->tags.push_back("MultiPurchase");
    game.Press(game.Offer("gift_of_the_stall"));
    ASSERT_TRUE(game.See("_multiHeroElement"));
    game.Press("_moreButton");
    // No price limits the count of a free offer, so the limit of one has to come from elsewhere
    // than the purse.
    EXPECT_EQ(game.TextOf("_packCountText"), "1");
    game.Press("_goldButton");
    EXPECT_TRUE(game.Until([&] { return !game.Find("_multiHeroElement"); }));
    EXPECT_TRUE(game.See("_thanks"));
}

// The parameter chooses the device: false for the desktop, true for a phone.
class StorePaging : public testing::TestWithParam<bool> {};
INSTANTIATE_TEST_SUITE_P(Phone, StorePaging, testing::Bool());

// Turns pages until the first caption comes back, collecting what each offer shows. Going round
// once must meet every offer for sale exactly once, each with a look of its own.
TEST_P(StorePaging, LeadsRoundThroughAllOffersEachWithItsPicture) {
    Shopper game({.IsPhone = GetParam()});
    ASSERT_TRUE(game.Browse("_packsBtn"));
    const std::string first = game.TextOf("Offer/Board/Caption");
    EXPECT_EQ(game.FindAll("Offer").size(), game.IsPhone() ? 3u : 6u);

    // The same packs may lie there as a fan or in a crate.
    std::set<std::pair<const Sprite*, std::string>> pictures;
    // The count of pages bounds the loop, so that a shop whose first caption never returns ends
    // the test instead of hanging it.
    size_t offers = 0, pages = 0;
    do {
        // Pictures arrive after their offers, so a page is read only when it has as many wares as
        // offers.
        ASSERT_TRUE(game.Until([&] { return game.FindAll("Offer/_wares").size() == game.FindAll("Offer").size(); }));
        for (const Ref<SceneObject>& wares : game.FindAll("Offer/_wares")) {
            const auto heaps = wares->Children();
            // The wares hold several arrangements, and the active one is on show. Its name tells a
            // fan from a crate with the same picture.
            const auto heap = std::ranges::find_if(heaps, [](auto& each) { return each->IsActiveSelf(); });
            const Sprite* picture = nullptr;
            for (const Ref<Image>& image : (*heap)->GetComponentsInChildren<Image>())
                picture = image->Name() == "Picture" ? image->Sprite().Get() : picture;
            // The insertion fails where a pair is there already, which means that two offers look
            // alike or that one was met twice.
            EXPECT_TRUE(pictures.emplace(picture, (*heap)->Name()).second) << (*heap)->Name();
            offers++;
        }
        // Phones use the arrow throughout. On the desktop both ways take turns: page 0 is left by
        // turning over an offer, page 1 by the arrow, and so on.
        if (game.IsPhone() || pages % 2)
            game.Press("_pageRightBtn");
        else
            game.Turn(game.Find("Offer"), {0, -1});
        ASSERT_TRUE(game.ReachPage());
    } while (game.TextOf("Offer/Board/Caption") != first && ++pages < ShopAccess::Items().size());
    EXPECT_EQ(pictures.size(), offers);
    // The targeted sale has its own window and owned items are not sold again, so neither is on
    // the shelves.
    EXPECT_EQ(std::ssize(pictures), std::ranges::count_if(ShopAccess::Items(), [](const auto& item) {
                  return !item->IsTargetedSale() && item->itemState != IChannelCatalogItemState::Owned;
              }));
}

TEST(Store, ThePictureThatCameForAnOfferIsAmongItsWares) {
    Shopper game;
    ASSERT_TRUE(game.Browse("_packsBtn") && game.See("Offer/_wares"));
    OfferWares& wares = *game.Find("Offer/_wares")->GetComponent<OfferWares>();
    // A fresh sprite is equal to no other one, so finding it proves that the picture handed over
    // was used and not one of the shop's own.
    const auto picture = Make<Sprite>(Texture::StandIn());
    for (const Ptr<CatalogItem>& item : ShopAccess::Items()) {
        // The same wares are filled again for each item, so this also covers a change from one
        // arrangement to another.
        wares.Show(*item, picture);
        EXPECT_GT(std::ranges::count(wares.Object().GetComponentsInChildren<Image>(), picture, &Image::Sprite), 0)
            << item->itemKey;
    }
}

TEST_P(StorePaging, LeadsBackFromTheFirstPageToTheLastSections) {
    Shopper game({.IsPhone = GetParam()});
    ASSERT_TRUE(game.Browse("_packsBtn"));
    // There is nothing before the first page, so this goes round to the end: first the tickets,
    // then the puzzles before them.
    game.Press("_pageLeftBtn");
    EXPECT_TRUE(game.Read("_titleBackground", Localized("store.ArenaTickets")));
    game.Press("_pageLeftBtn");
    EXPECT_TRUE(game.Read("_titleBackground", Localized("story.puzzles.name")));
    game.Press("_filterParent/Quellin");
    EXPECT_TRUE(game.See("Offer/_lock"));
    game.Look("StoreStories");
}

TEST(Store, ALockedCollectionDoesNotOpen) {
    Shopper game;
    ASSERT_TRUE(game.Browse("_specialOffersBtn"));
    game.Look("StoreSpecials");
    game.Press(game.PageTo("collection_workshop"));
    // Lets the press take effect before its absence of result is checked.
    game.Step();
    EXPECT_FALSE(game.Find("_collectionHeroElement"));
}

TEST(Store, ACollectionShowsItsCardsAndIsOwnedAfterwards) {
    constexpr int32_t Price = 1000;
    // The price comes on top of the usual gold, so exactly 1000 must be left after the purchase.
    Shopper game(WithGold(Price));
    ASSERT_TRUE(game.Browse("_specialOffersBtn"));
    game.Press(game.PageTo("collection_marsh"));
    ASSERT_TRUE(game.See("_collectionHeroElement"));
    game.Look("StoreCollection");
    game.Press("_collectionHeroElement/_goldBtn");
    EXPECT_TRUE(game.HasGold(1000));
    // The card belongs to the account before the rewards are opened. After they are taken there
    // must still be one copy, or the reward would have been given twice.
    EXPECT_GE(game.Owned().CopiesOf(MurmurHash3::Hash("fisher_queen")).Regular, 1);
    ASSERT_TRUE(game.Reach("RewardsState"));
    game.Look("StoreBought");
    Journey::TakeRewards(game);
    EXPECT_EQ(game.Owned().CopiesOf(MurmurHash3::Hash("fisher_queen")).Regular, 1) << "it was only shown";
    ASSERT_TRUE(Journey::IsHome(game) && game.Browse("_specialOffersBtn"));
    EXPECT_FALSE(game.Offer("collection_marsh"));
}

TEST(Store, ADeckShowsItsCardsAndIsOwnedAfterwards) {
    Shopper game;
    ASSERT_TRUE(game.Browse("_specialOffersBtn"));
    game.Press(game.PageTo("deck_preset_the_hush"));
    ASSERT_TRUE(game.See("DeckPurchaseWin/_deckCard"));
    // One card of the deck is shown large by itself, so the list of small ones is shorter by one.
    EXPECT_EQ(game.Find("DeckPurchaseWin")->GetComponentsInChildren<DeckCardSmall>().size(),
              ShopAccess::FindDeck("deck_preset_the_hush")->Cards.size() - 1);
    game.Look("StoreDeck");
    if (!game.IsPhone()) {
        game.MoveMouse(game.Find("DeckPurchaseWin/UIDeckCardSmall"));
        EXPECT_TRUE(game.See("UIDeckCard"));
        game.Look("StoreDeckHover");
    }
    game.Press("DeckPurchaseWin/_goldBtn");
    EXPECT_TRUE(game.HasGold(1000 - 800));
    // The gold and the ownership are awaited separately, as the client may learn of them at
    // different moments.
    EXPECT_TRUE(game.Until([] { return ShopAccess::Service()->OwnsShopItem("deck_preset_the_hush"); }));
    game.Look("StoreOwned");
}

TEST(Store, QuickPressesBuyNothingUnseen) {
    Shopper game;
    ASSERT_TRUE(game.Browse("_packsBtn"));
    game.Press("_filterParent/Core");
    ASSERT_TRUE(game.Until([&] { return game.Offer("packs_core_1") != nullptr; }));
    // Where the button to buy will be. Phones show only one shelf.
    const TestClient::Place dear = game.IsPhone() ? game.FindAll("Offer").back() : game.Offer("packs_core_premium");
    // The first press opens the offer and the other nine hit one spot, a tenth of a second apart.
    // For about a second they must not buy what the player has hardly seen.
    for (int press = 0; press < 10; press++) {
        game.PressAt(press == 0 ? TestClient::Place(game.Offer("packs_core_1")) : dear);
        game.Run(0.1);
    }
    EXPECT_EQ(game.Owned().Amount(LocalServer::Currency::gold), 1000);
    // Shows that the view did open, so the gold was not kept merely because nothing happened.
    game.PressKey(Key::Escape);
    EXPECT_TRUE(game.Lose("_multiHeroElement"));
}

TEST(Store, AnOfferThatHasJustMovedTakesNoQuickPress) {
    Shopper game({.Prepare = [](TestGame& game) {
        // With the title owned from the start, the gift is not on the shelf at first. It returns
        // after the purchase below.
        LocalServer::Possessions(game.Backend, game.Ouid).AddItem("title", "title_night_trader");
    }});
    // What was owned before comes back after a purchase, and moves all others on.
    ASSERT_TRUE(game.Browse("_specialOffersBtn"));
    // The spot is kept rather than the offer, because a different offer will lie there after the
    // purchase.
    const TestClient::Place third = game.FindAll("Offer")[2];
    EXPECT_FALSE(game.Offer("gift_of_the_stall"));
    game.Press(game.Offer(game.BundleOfTheWeek().itemKey));
    game.Press("_heroElement/_goldBtn");
    ASSERT_TRUE(game.Until([&] {
        // Stands inside the polled condition, so it is checked again and again while the purchase
        // runs. The gold may be gone before the view closes, and the bought offer must not look
        // too dear in between.
        EXPECT_FALSE(game.Find("_missingGoldLbl")) << "What is paid is not too dear.";
        return game.Offer("gift_of_the_stall") && !game.Find("_heroElement");
    }));
    // Lands just as the shelf has moved. After the short wait the same position opens its offer as
    // usual, so the refusal is only a passing one.
    game.PressAt(third);
    game.Run(0.2);
    EXPECT_FALSE(game.Find("_collectionHeroElement"));
    game.Press(game.FindAll("Offer")[2]);
    EXPECT_TRUE(game.See("_collectionHeroElement"));
}

TEST(Store, AFreeOfferOpensThePlainViewAndEscapeLeavesTheShop) {
    Shopper game;
    ASSERT_TRUE(game.Browse("_specialOffersBtn"));
    game.Press(game.Offer("gift_of_the_stall"));
    EXPECT_TRUE(game.Read("_heroElement/_goldPriceLbl", Localized("gauntlet.free")));
    game.Look("StorePlain");

    // One Escape ends the whole picker, not just the view of the offer.
    game.PressKey(Key::Escape);
    EXPECT_TRUE(game.See("_highlightsBtn"));
    EXPECT_FALSE(Purchases().IsPurchasePickerUp());
}

TEST(Store, TheShowCaseOpensNothingWithoutAnOffer) {
    Shopper game;
    // With everything owned there is nothing left to show, so the press on the show case has to
    // report an error and open no picker.
    for (const Ptr<CatalogItem>& item : ShopAccess::Items())
        item->itemState = IChannelCatalogItemState::Owned;
    game.Press("_storeBtn");
    ASSERT_TRUE(game.See("_highlightsBtn"));
    game.Press("_highlightsBtn");
    EXPECT_FALSE(game.TakeErrors().empty());
    EXPECT_FALSE(Purchases().IsPurchasePickerUp());
}

TEST(Store, ATitleThatIsTooLongForItsLinePassesBy) {
    Shopper game;
    for (const Ptr<CatalogItem>& item : ShopAccess::Items())
        item->detailsTitle = "The Whole Bundle of the Week with Everything in It";
    game.Press("_promoPanelParent/Bundle");
    ASSERT_TRUE(game.See("_heroElement/_titleLbl"));
    Ref<Label> title = game.Find("_heroElement/_titleLbl")->GetComponent<Label>();
    // Read once the view is up and before the wait, as the title is already moving.
    float before = title->Rectangle().AnchoredPosition().x;
    game.Run(1);
    // The title runs to the left at about 30 units a second. The tolerance of 3 allows for a frame
    // more or less.
    EXPECT_NEAR(title->Rectangle().AnchoredPosition().x, before - 30, 3);
}

TEST(Store, ThePromotionOfTheMenuOpensItsOfferAndARefusalCostsNothing) {
    Shopper game;
    // Two ways to fail: the request itself breaks down, or the server answers properly but
    // refuses. The player is told something different in each case.
    const struct {
        ServerReply Reply;
        const char* Key;
    } failures[] = {{{.Status = 500}, "error.generic.checkInternet"},
                    {{.Body = R"({"resultCode": 5})"}, "social.errors.actionFailed"}};
    for (const auto& [reply, key] : failures) {
        game.Press("_promoPanelParent/Bundle");
        EXPECT_TRUE(game.Read("_heroElement/_titleLbl", game.BundleOfTheWeek().detailsTitle));
        game.Look("StoreBundle");
        game.AnswerOnce("/Shop/purchaseWithGold", reply);
        game.Press("_heroElement/_goldBtn");
        ASSERT_TRUE(game.Until([] { return WinManager::Instance()->PopupCount() == 1; }));
        game.TakeErrors();
        EXPECT_EQ(game.TextOf("_genericBodyText"), Localized(key, ""));
        // A failure that is reported twice would bring its second popup within this second.
        game.Run(1);
        EXPECT_EQ(WinManager::Instance()->PopupCount(), 1);
        game.Press("_buttonConfirm");
        EXPECT_FALSE(game.Find("_stinger"));
        EXPECT_EQ(game.Owned().Amount(LocalServer::Currency::gold), 1000);
        // Goes back to the menu, from where the next round starts.
        game.Press("_exitBtn");
    }
    EXPECT_TRUE(game.Press("_promoPanelParent/Packs"));
    EXPECT_TRUE(game.See("_filterParent/Core"));
    EXPECT_FALSE(game.Find("_heroElement"));
}

TEST(Store, TheBarsOfTheMenuLeadToThePicker) {
    // The account is left without packs, so the bar is pressed by a player who has none to open.
    Shopper game({.Prepare = [](TestGame& game) { game.Backend.ChangeAccount(game.Ouid).owned.packages.clear(); }});
    game.Press("_packsContainer");
    EXPECT_TRUE(game.See("_filterParent/Core"));
    // Pressed while the picker is up, so the picker has to change its contents rather than open a
    // second time.
    game.Press("Purse/_ticketsContainer");
    EXPECT_TRUE(game.Read("_titleBackground", Localized("store.ArenaTickets")));
    // The tickets fill a single page, so neither drawers nor arrows may be left over from the
    // packs.
    EXPECT_FALSE(game.Find("_filterParent/Core"));
    EXPECT_FALSE(game.Find("_pageRightBtn"));
    game.Look("StoreTickets");
    game.Press("_exitBtn");
    EXPECT_TRUE(game.Press("_storeBtn"));
}

TEST(Store, RewardsThatWaitComeAfterAPurchase) {
    Shopper game;
    ASSERT_TRUE(game.Browse("_eventTicketsBtn"));
    // Added once the shop is open, so the reward was not yet waiting when the player came in.
    LocalServer::PendingRewards::Add(game.Backend, game.Ouid, LocalServer::PendingRewards::Source::Game,
                                     {LocalServer::PendingRewards::Money(LocalServer::Currency::gold, 10)});
    game.Press(game.Offer("event_tickets_5"));
    game.Press("_heroElement/_goldBtn");
    EXPECT_TRUE(game.Reach("RewardsState"));
    EXPECT_TRUE(game.Until([] { return !Purchases().IsPurchasePickerUp(); }));
    // The rewards take the place of the usual return to the shop's entrance.
    EXPECT_FALSE(game.Find("_highlightsBtn"));
}

TEST(Store, TheGamepadStepsFromTheDrawerThatIsOpen) {
    Shopper game;
    TestGamepad gamepad(game);
    // Steps one drawer on with the shoulder button and tells whether the expected one is now
    // switched on. The gamepad is woken each time because presses by pointer come in between.
    auto leadsTo = [&](const char* drawer) {
        gamepad.Wake();
        gamepad.Press(SDL_CONTROLLER_BUTTON_RIGHTSHOULDER);
        return game.ReachPage() && game.Find(std::string("_filterParent/") + drawer)->GetComponent<Toggle>()->IsOn();
    };
    ASSERT_TRUE(game.Browse("_packsBtn") && game.ReachPage());
    EXPECT_TRUE(leadsTo("Core"));
    game.Press("_exitBtn");
    ASSERT_TRUE(game.Lose("Offer") && game.Press("_storyBtn") && game.See("Offer") && game.ReachPage());
    // Had the picker kept the drawer of the packs as its starting point, this step would not lead
    // to Corvell.
    EXPECT_TRUE(leadsTo("Corvell"));
}

TEST(Store, TheGamepadBuysStepsBackAndReachesTheCardsOfADeck) {
    Shopper game;
    TestGamepad gamepad(game);
    // The pause after each button lets views open or close before the next one is pressed.
    auto press = [&](SDL_GameControllerButton button) {
        gamepad.Press(button);
        game.Run(0.8);
    };
    Purchases().OpenPurchasePicker(StoreOpenRequest::GetEventTicketsRequest(true));
    press(SDL_CONTROLLER_BUTTON_DPAD_LEFT);
    press(SDL_CONTROLLER_BUTTON_A);
    ASSERT_TRUE(game.Find("_multiHeroElement"));
    // Steps back from the offer to the shelf, and the next press opens the same offer again.
    press(SDL_CONTROLLER_BUTTON_B);
    ASSERT_FALSE(game.Find("_multiHeroElement"));
    press(SDL_CONTROLLER_BUTTON_A);
    // Raises the count from one to two, which is why two tickets are paid for below.
    press(SDL_CONTROLLER_BUTTON_DPAD_UP);
    press(SDL_CONTROLLER_BUTTON_A);
    EXPECT_TRUE(game.HasGold(1000 - 2 * LocalServer::TicketPrice));
    EXPECT_TRUE(game.Reach("MainMenu"));

    Purchases().OpenPurchasePicker(StoreOpenRequest::GetSpecialRequest("deck_preset_the_hush"));
    ASSERT_TRUE(game.See("DeckPurchaseWin/_deckCard"));
    game.Run(0.5);
    press(SDL_CONTROLLER_BUTTON_DPAD_UP);
    // The next line follows this pointer, so the test must stop here if nothing is selected.
    ASSERT_TRUE(Selection::Current());
    EXPECT_TRUE(Selection::Current()->IsOrLiesUnder(*game.Find("DeckPurchaseWin/_cardScrollRect")));
    press(SDL_CONTROLLER_BUTTON_DPAD_LEFT);
    EXPECT_TRUE(Selection::Current()->IsOrLiesUnder(*game.Find("DeckPurchaseWin/_deckCard")));
}

TEST(Store, WhoeverOpensThePickerHearsWhenItIsDrawnUnlessItIsClosedBefore) {
    Shopper game;
    std::string drawn;
    // The second request comes before the first is drawn. Neither callback may be lost, and they
    // must run in the order of the calls.
    Purchases().OpenPurchasePicker(StoreOpenRequest::GetPacksRequest(), [&] { drawn += "packs "; });
    Purchases().OpenPurchasePicker(StoreOpenRequest::GetCorePacksRequest(), [&] { drawn += "core "; });
    EXPECT_TRUE(game.Until([&] { return drawn == "packs core "; })) << drawn;
    EXPECT_FALSE(game.Find("_pageLeftBtn")) << "The core packs have one page.";

    // One step is too short for drawing, so closing has to drop this callback. The final text,
    // which has no "closed" in it, proves that it does not run later either.
    Purchases().OpenPurchasePicker(StoreOpenRequest::GetPacksRequest(), [&] { drawn += "closed "; });
    game.Step();
    Purchases().ClosePurchasePicker();
    EXPECT_TRUE(game.Until([] { return !Purchases().IsPurchasePickerUp(); }));
    EXPECT_TRUE(game.Reach("MainMenu"));

    // No offer has this tag, so there is no far page to start from. The picker must still count as
    // drawn and call back.
    Purchases().OpenPurchasePicker({.Tags = {"TagOfNoOffer"}, .StartFarPage = true}, [&] { drawn += "empty "; });
    EXPECT_TRUE(game.Until([&] { return drawn == "packs core empty "; })) << drawn;
    EXPECT_FALSE(game.Find("Offer"));
}

TEST(Store, AWindowThatComesAfterThePlayerHasLeftIsDropped) {
    Shopper game;
    game.Press("_storeBtn");
    // The state changes before its window has arrived, and the next line makes sure that this gap
    // was met.
    ASSERT_TRUE(game.Until([&] { return game.CurrentState() == "StoreState"; }));
    ASSERT_FALSE(game.Find("_highlightsBtn"));
    game.Find("StoreState")->GetComponent<State>()->ChangeState("MainMenu");
    // Waits up to a second for the window that was still on its way, and expects it not to come.
    EXPECT_FALSE(game.See("_highlightsBtn", 1));
}

TEST(Store, APictureThatCannotBeFetchedIsThePlaceholder) {
    Shopper game;
    // Stays null until the routine calls back. The callback writes to it by reference, so the wait
    // has to happen in this scope.
    Asset<Sprite> shown;
    CoroutineHandler::Start(StoreImageUtils::LoadStoreImageRoutine(
        {.Url = ShopAccess::Items()[0]->imageUrl + "_gone", .IsRawImage = true}, [&](auto sprite) { shown = sprite; }));
    ASSERT_TRUE(game.Until([&] { return shown != nullptr; }));
    EXPECT_EQ(shown, AssetCache::Load<Sprite>("Placeholder/PlaceholderShopImage"));
}

TEST(Store, APictureThatDidNotComeIsFetchedAgainAtTheNextVisit) {
    Shopper game;
    // A copy of all handlers, with which the server is put right again for the second visit.
    const HttpHandlers usual = game.Http.Handlers;
    game.Http.Handlers.Add("GET", std::string(LocalServer::ShopPictures::Bundles) + "*",
                           [](auto&) { return ServerReply{.Status = 404}; });
    const auto placeholder = AssetCache::Load<Sprite>("Placeholder/PlaceholderShopImage");
    // Waits for wares whose picture is the real one or the placeholder, as asked. Wares that are
    // not there yet count as neither.
    auto hasPicture = [&](bool isReal) {
        return game.Until([&] {
            auto wares = game.Find("Offer/_wares");
            return wares && (wares->GetComponent<OfferWares>()->Picture() != placeholder) == isReal;
        });
    };
    ASSERT_TRUE(game.Browse("_packsBtn") && hasPicture(false));
    game.TakeErrors();

    game.Http.Handlers = usual;
    game.Press("_exitBtn");
    // The offers must be gone before the section is opened again, or the old ones would be taken
    // for those of the new visit.
    ASSERT_TRUE(game.Lose("Offer") && game.Press("_packsBtn") && game.See("Offer"));
    EXPECT_TRUE(hasPicture(true));
}

TEST(Store, AnOfferShowsNoPictureWhereItsAddressIsEmpty) {
    Shopper game;
    for (const Ptr<CatalogItem>& item : ShopAccess::Items()) {
        if (item->HasTag("Story"))
            item->frontPageImageUrl = "";
    }
    ASSERT_TRUE(game.Browse("_storyBtn") && game.ReachPage());
    EXPECT_FALSE(game.Find("Offer/_wares"));
    game.Press("Offer");
    game.Press("_heroElement/_goldBtn");
    EXPECT_TRUE(game.See("_thanks"));
    // The thanks appear all the same, only without wares, since there is no picture to put on
    // them.
    EXPECT_FALSE(game.Find("_boughtWares"));
}

// Pictures are shipped under these names.
TEST(StoreImages, AreNamedByTheHashOfTheirAddress) {
    // The expected name is written out in full, because a computed one would change along with the
    // code it checks. The hash is signed, hence the minus.
    EXPECT_EQ(StoreImageUtils::GetShippedPath("abc"), "AppBase/UI/Textures/Store/img_-2031728091_2");
}

TEST(FeaturedRotation, FeaturedAndPlainOffersTakeTurns) {
    // One letter for each offer: Featured, Pack, an owned pack (o), and a story, which is never shown.
    // Where one kind is missing, each offer of the other takes both turns.
    for (auto [catalog, turns] : {std::pair("PFoSPF", "0145014"), {"PSP", "0022002"}, {"SFF", "-112211"}}) {
        std::vector<Ptr<CatalogItem>> items;
        for (char kind : std::string_view(catalog)) {
            auto item = Make<CatalogItem>();
            // The key is the position in the catalog, so each turn adds one digit to the text.
            item->itemKey = std::to_string(items.size());
            item->tags = {kind == 'F' ? "Featured" : kind == 'S' ? "Story" : "Pack"};
            item->itemState = kind == 'o' ? IChannelCatalogItemState::Owned : IChannelCatalogItemState::Normal;
            items.push_back(item);
        }
        FeaturedRotation rotation;
        // The catalog comes late.
        rotation.PickCurrentItem({});
        std::string seen;
        while (seen.size() < std::string_view(turns).size()) {
            rotation.PickCurrentItem(items);
            seen += rotation.CurrentItem() ? rotation.CurrentItem()->itemKey : "-";
        }
        EXPECT_EQ(seen, turns) << catalog;
    }
}

TEST(Store, APurchaseIsNotCelebratedWhileTheClientStartsAnew) {
    Shopper game;
    // The answer is put off practically for ever, so the purchase is still waiting for it when the
    // client restarts. It is used up by that one request, and the new start gets the usual
    // answers.
    game.AnswerOnce("/Packages/list", {.Status = 500, .Delay = 1e9});
    PubSub::CallHandlers("purchasecompleted", "{}");
    game.Run(0.1);
    ServicesManager::RebootApplication();
    ASSERT_TRUE(game.See("SplashWin"));
    // Waits for whichever comes first, so a wrong celebration is caught when it appears and not
    // missed once the menu is reached.
    EXPECT_TRUE(game.Until([&] { return game.Find("_stinger") || game.CurrentState() == "MainMenu"; }));
    EXPECT_FALSE(game.Find("_stinger"));
}
