/*
 * Drives crafting and melting of cards through the game's own buttons and checks the result on
 * screen and in the account. Most tests set the stock with Own, open a card or the bulk melting
 * popup, press the buy and sell buttons, and then close or confirm. Purchases and sales made in
 * the card dialog are settled together when it closes, which brings up a result window that
 * SkipResult clears before the stock is checked. Prepared server answers and request counts have
 * to be in place before the press that triggers the request.
 */
#include "collection/popups/CardInfoPopupController.h"
#include "collection/popups/CraftingPopups.h"
#include "collection/popups/CraftingResultWin.h"
#include "config/cards/FixedCollection.h"
#include "engine/ui/Button.h"
#include "services/features/shop/Shop.h"
#include "tests/collection/Library.h"

namespace {

// A failed ASSERT in here ends only this helper: the calling test is marked as failed but runs on.
// The short limit of 0.2 makes sure that the press closes the window, not the mere passing of
// time.
void SkipResult(Library& game) {
    ASSERT_TRUE(game.See("_craftingResultWin"));
    game.PressAt(game.Find("_craftingResultWin"));
    ASSERT_TRUE(game.Until([] { return !TestGame::Find("_craftingResultWin"); }, 0.2));
    game.Settle();
}

// Needs the button to be in the scene, since the found object is used directly. It reads the state
// of this moment, so a caller that expects a later change has to wrap it in Until.
bool IsOffered(std::string_view button) {
    return TestGame::Find(button)->GetComponent<Button>()->IsInteractable();
}

TEST(Crafting, AGhostIsMadeInAnOpenDeckWhoseEditsStay) {
    Library game;
    game.Own("coal_scrapper", 0);
    game.Open(game.KettleCharge());
    game.Press(game.Row("reed_rat"));
    // The deck holds 50 cards, three of them coal_scrapper. With none owned these don't count, and
    // one reed_rat was just taken out: 50 - 3 - 1 = 46.
    EXPECT_EQ(game.TextOf("_cardCountText"), "46/50");

    constexpr bool IsGhosted = true;
    game.Press(game.Row("coal_scrapper", IsGhosted));
    game.Press("_purchaseButton");
    game.TakeStrip("CardMade", 0.6);
    game.Press("_purchaseButton");
    game.Press("_sellButton");
    game.TakeStrip("CardMelted", 0.6);
    game.Look("CardInfo");
    game.Reply("_buttonClose");
    SkipResult(game);

    EXPECT_EQ(game.Owned().CopiesOf(game.IdOf("coal_scrapper")).Regular, 1);
    EXPECT_EQ(game.Gems(), std::to_string(Library::StartGems - Library::PriceOfCommon))
        << "The copy that was melted at once cost nothing.";
    EXPECT_TRUE(game.Row("coal_scrapper"));
    // The one copy that was kept fills one of the three gaps, 46 + 1, while the removed reed_rat
    // stays out.
    EXPECT_EQ(game.TextOf("_cardCountText"), "47/50");
    EXPECT_TRUE(game.OpenDeck()->isDirty);
    game.Look("Ghosts");
}

TEST(Crafting, WhoeverLeavesDuringTheResultGetsItsRewardsToo) {
    Library game;
    game.Own("coal_scrapper", 1);
    game.Inspect("coal_scrapper");
    game.Press("_purchaseButton");
    game.Reply("_buttonClose");
    ASSERT_TRUE(game.See("_craftingResultWin"));
    // Counted before Escape, so that only a request sent on leaving can raise the number.
    const size_t fetched = game.Http.RequestsTo("/Rewards/list").size();
    game.PressKey(Key::Escape);
    EXPECT_TRUE(game.Reach("MainMenu"));
    EXPECT_GT(game.Http.RequestsTo("/Rewards/list").size(), fetched);
}

TEST(Crafting, TheMenuWaitsBehindTheDarkForWhatACardHasBrought) {
    Library game;
    game.Own("coal_scrapper", 1);
    game.Inspect("coal_scrapper");
    game.Press("_purchaseButton");
    game.Reply("_buttonClose");
    SkipResult(game);
    constexpr double Late = 5;
    game.AnswerOnce("/Rewards/list", {.Status = 500, .Delay = Late});
    game.PressKey(Key::Escape);
    EXPECT_TRUE(game.Until([] { return !TestGame::Find("CollectionPane"); }, 1));
    // The pane is already gone, but the state may not change while the answer is outstanding.
    // Waiting half of the delay, 2.5 of 5, stays well clear of the moment it arrives.
    EXPECT_FALSE(game.Until([&] { return game.CurrentState() != "DeckEditorState"; }, Late / 2));
    EXPECT_TRUE(game.Reach("MainMenu")) << "also after a failure";
}

TEST(Crafting, TheLastCardOfACollectionTakesItFromTheShop) {
    Library game;
    // Gives the full number of each listed card but one nettle_dart, so that a single purchase
    // completes the collection.
    for (const auto& line : FixedCollection::Find("collection_marsh")->Cards)
        game.Own(line.CardName, line.Copies - (line.CardName == "nettle_dart" ? 1 : 0));
    game.Inspect("nettle_dart");
    game.Press("_purchaseButton");
    game.Reply("_buttonClose");
    SkipResult(game);
    EXPECT_TRUE(game.Until([&] { return game.Services().Shop->OwnsShopItem("collection_marsh"); }));
}

TEST(Crafting, ASaleWarnsOfEveryDeckThatLosesTheCard) {
    Library game;
    game.Press("CopyDeckToggle");
    game.Press(game.Tile(game.KettleCharge()));
    game.Reply();
    // An event's deck keeps its cards.
    auto& decks = *game.Backend.ChangeAccount(game.Ouid).decks;
    decks.push_back({.id = 99, .eventId = 1, .displayName = "Borrowed"});
    decks.back().cards.push_back({.typeHash = game.IdOf("reed_rat"), .numRegular = 3});
    game.Own("reed_rat", 5);
    // Both decks now bear the same name, and the warning must still list two: decks are told apart
    // by more than their names.
    game.DeckNamed(game.KettleCharge() + " (1)")->SetDisplayName(game.KettleCharge());

    game.Inspect("reed_rat");
    // Five copies become 4 and then 3, which still fills a deck of three, so the first two sales
    // ask nothing. The third leaves 2, and from there on each sale needs a confirmation.
    for (int sold = 0; sold < 5; sold++) {
        game.Press("_sellButton");
        // The decks have three each.
        if (sold < 2)
            continue;
        ASSERT_TRUE(game.IsAsked("soulTrap.modifyDecks.title"));
        EXPECT_EQ(game.TextOf("_genericBodyText"), FormatLocalized(Localized("soulTrap.modifyDecks.message.Two"),
                                                                   game.KettleCharge(), game.KettleCharge()));
        game.Reply();
    }
    EXPECT_TRUE(game.Until([] { return !IsOffered("_sellButton"); }));
    game.Reply("_buttonClose");
    game.TakeStrip("CraftingResult", 1.8);
    EXPECT_TRUE(game.Until([&] { return game.Owned().CopiesOf(game.IdOf("reed_rat")).Regular == 0; }));
}

TEST(Crafting, CardsThatTheLastPossibleDeckNeedsCannotBeMelted) {
    Library game;
    // The small stock is what matters here: with the usual collection, reed_rat can be sold down
    // to zero in the test above.
    game.Backend.ChangeAccount(game.Ouid).owned.cards.clear();
    game.Own("reed_rat", 3);
    game.Own("coal_scrapper", 3);
    game.Inspect("coal_scrapper");
    EXPECT_FALSE(IsOffered("_sellButton"));
}

// The balance changes while the dialog is open, yet no result may appear. What was crafted must
// therefore not be worked out from the difference in gems.
TEST(Crafting, LookingAtACardSendsNothingThoughGemsComeMeanwhile) {
    Library game;
    game.Inspect("coal_scrapper");
    game.SetGems(7);
    game.Reply("_buttonClose");
    EXPECT_FALSE(game.Find("_craftingResultWin"));
}

TEST(Crafting, ADialogThatIsToldSoForgetsWhatWasMade) {
    Library game;
    game.Own("coal_scrapper", 1);
    game.Inspect("coal_scrapper");
    game.Press("_purchaseButton");
    // Has to be called before the dialog closes, because closing is what hands over the purchases.
    SceneObject::FindAll<CardInfoPopupController>().at(0)->DontSaveCraftingOnHide();
    game.Reply("_buttonClose");
    EXPECT_FALSE(game.Find("_craftingResultWin"));
}

TEST(Crafting, ADialogThatNobodyListensToSendsWhatWasMade) {
    Library game;
    game.Own("coal_scrapper", 1);
    game.Inspect("coal_scrapper");
    // Without a listener the dialog has to send the purchase itself, so one owned copy still
    // becomes two.
    SceneObject::FindAll<CardInfoPopupController>().at(0)->OnReadyToFinalizeCrafting.RemoveAll();
    game.Press("_purchaseButton");
    game.Reply("_buttonClose");
    game.Settle();
    EXPECT_EQ(game.Owned().CopiesOf(game.IdOf("coal_scrapper")).Regular, 2);
}

TEST(Crafting, AResultThatComesDuringAnotherCompletesBoth) {
    Library game;
    // The window is inactive until something is shown, so the search has to include inactive
    // objects.
    const Ref<CraftingResultWin> result =
        SceneObject::FindAll<CraftingPopups>().at(0)->Object().GetComponentInChildren<CraftingResultWin>(
            Inactive::Include);
    std::vector<int> completed;
    result->Show(game.IdOf("coal_scrapper"), false, -50, [&] { completed.push_back(1); });
    game.Run(0.3);
    result->Show(game.IdOf("reed_rat"), false, 50, [&] { completed.push_back(2); });
    EXPECT_TRUE(game.Until([&] { return !result->IsShown(); }));
    // Comparing the whole list also catches a callback that runs twice or out of order, not just
    // one that is lost.
    EXPECT_EQ(completed, std::vector({1, 2}));
}

TEST(Crafting, OfARewardOnlySpareCopiesCanBeMelted) {
    Library game;
    game.Own("festive_coal_scrapper", 4);
    game.Inspect("festive_coal_scrapper");
    EXPECT_FALSE(IsOffered("_purchaseButton"));
    game.Press("_sellButton");
    EXPECT_FALSE(IsOffered("_sellButton"));
    game.Reply("_buttonClose");
    SkipResult(game);
    EXPECT_EQ(game.Owned().CopiesOf(game.IdOf("festive_coal_scrapper")).Regular, 3);
}

TEST(Crafting, ExactlyTheCountedSpareCardsAreMelted) {
    Library game;
    game.Own("coal_scrapper", 5, 2);
    game.Press("SoulSightButton");
    game.Press("SoulTrapButton");
    ASSERT_TRUE(game.See("_trapPriority"));
    EXPECT_EQ(game.TextOf("Common/Count"), "2") << "Three of each kind stay.";
    EXPECT_TRUE(game.Find("Common/Gems"));
    EXPECT_FALSE(game.Find("Rare/Gems")) << "There is nothing to count up.";
    game.Press("_trapPriority/NonPremium");
    game.Reply("_buttonCancel");

    // With two premium copies only one plain one is still needed.
    game.Own("coal_scrapper", 6, 2);
    game.SetGems(99'980);
    game.Press("SoulTrapButton");
    ASSERT_TRUE(game.See("_trapPriority"));
    EXPECT_EQ(game.TextOf("Common/Count"), "5");
    game.Look("Surplus");
    // 99,980 gems and the 25 from five cards make 100,005, which is over the limit and brings up
    // the extra question. Declining it must leave the popup open with its sum unchanged.
    game.Press("_buttonConfirm");
    ASSERT_TRUE(game.IsAsked("currency.overflowConfirm.title"));
    game.Reply("_buttonCancel");
    EXPECT_EQ(game.TextOf("_totalGemProfitText"), "+25") << "5 gems for each.";

    // From zero the same 25 gems fit, so this confirmation melts without the extra question.
    game.SetGems(0);
    game.Reply();
    SkipResult(game);
    EXPECT_EQ(game.Owned().CopiesOf(game.IdOf("coal_scrapper")).Regular, 1);
    EXPECT_EQ(game.Owned().Amount(LocalServer::Currency::gems), 25);
    EXPECT_TRUE(game.Until([&] { return game.Gems() == "25"; }));
}

TEST(Crafting, DecksTakeTheCopiesThatStayWhenOneKindIsMelted) {
    Library game;
    game.Own("coal_scrapper", 3, 2);
    game.Press("SoulSightButton");
    // The deck needs three copies, and three of the five must remain whichever kind goes.
    // NonPremium, for example, leaves 1 plain and 2 premium, so the deck has to accept a mix to
    // stay valid. The stock is reset after each pass.
    for (const char* melted : {"NonPremium", "Premium"}) {
        game.Press("SoulTrapButton");
        ASSERT_TRUE(game.See("_trapPriority"));
        game.Press(std::string("_trapPriority/") + melted);
        game.Reply();
        SkipResult(game);
        game.Fetch();
        EXPECT_TRUE(game.DeckNamed(game.KettleCharge())->isValid) << melted;
        game.Own("coal_scrapper", 3, 2);
    }
    game.Press("SoulSightButton");
    game.Inspect("coal_scrapper");
    game.Press("_sellButton");
    // One sale leaves 2 plain and 2 premium copies, four for the three places, so no deck loses a
    // card and no warning may come.
    EXPECT_FALSE(game.IsAsked("soulTrap.modifyDecks.title"));
    game.Reply("_buttonClose");
    SkipResult(game);
    ASSERT_TRUE(game.Until([&] { return game.Owned().CopiesOf(game.IdOf("coal_scrapper")).Regular == 2; }));
    game.Fetch();
    EXPECT_TRUE(game.DeckNamed(game.KettleCharge())->isValid) << "one plain copy";
}

TEST(Crafting, ASaveThatFailsBeforeMeltingIsToldAndKeepsTheEdits) {
    Library game;
    game.Own("coal_scrapper", 5);
    game.Open(game.KettleCharge());
    game.Press(game.Row("reed_rat"));
    game.Press("SoulSightButton");
    game.Press("SoulTrapButton");
    // The edited deck is saved before anything is melted. Only this one save is refused, so
    // confirming again later gets through.
    game.AnswerOnce("/Inventory/saveDeck_v2", {.Body = R"({"resultCode": 33})"});
    game.Reply();
    ASSERT_TRUE(game.IsAsked("deckbuilder.ui.saveFailed.header"));
    game.Reply();
    // The popup must survive the failed save, so that melting can be tried again from it.
    ASSERT_TRUE(game.See("_trapPriority"));
    game.Reply();
    SkipResult(game);
    // Two of the five were melted, once: the refused attempt took nothing.
    EXPECT_EQ(game.Owned().CopiesOf(game.IdOf("coal_scrapper")).Regular, 3);
    game.Fetch();
    // Still 50 less the removed reed_rat, even after fetching anew.
    EXPECT_EQ(game.TextOf("_cardCountText"), "49/50");
    game.TakeErrors();
}

}  // namespace
