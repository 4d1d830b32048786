/*
 * Plays the opening of card packs on a PackTable with mouse, finger and gamepad, and compares the
 * modes of PackOpenState, the objects on the screen and the cards in the account. A single pack
 * goes from PACK_SELECT_IDLE through DRAGGING and ANIMATING_CARDS to CARD_SELECT_IDLE, and back to
 * the first once its cards are turned. Many at once go through a question and a server call to the
 * album in _massOpenPopup. AnswerOnce replaces one server reply where a failure, a delay or a
 * certain card is needed.
 */
#include <gtest/gtest.h>

#include "cards/ScreenRects.h"
#include "cards/hangers/CardHangers.h"
#include "collection/cards/DeckCard.h"
#include "collection/cards/DeckCardSmall.h"
#include "config/GameManager.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/Image.h"
#include "engine/ui/Selection.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "store/CardRows.h"
#include "store/shop/PurchaseController.h"
#include "tests/store/Shopper.h"
#include "tests/support/app/PackTable.h"
#include "tests/support/app/ScreenSizes.h"
#include "tests/support/ui/TestGamepad.h"
#include "ui/windows/WinManager.h"

using enum PackOpenMode;

namespace {

// Turns the cards one after the other, and waits until each is face up and hangs below a "Node"
// object before it presses the next. The outcome of the wait is not checked here; callers notice a
// card that did not settle when the table fails to reach PACK_SELECT_IDLE.
void Reveal(PackTable& game) {
    for (const Ref<Card3D>& card : game.Cards()) {
        game.PressAt(card);
        game.Until([card] { return !card->IsFlipped() && card->Object().Parent()->Name().starts_with("Node"); });
    }
}

// Calls the handler directly, so going back is tried even when no back button could be pressed.
void PressBack() {
    MainMenuNavManager::Instance()->HandleOnBackClicked();
}

TEST(Packs, AreCountedBeforeTheirDoor) {
    PackTable game({{"cardpack_core", 3}, {"cardpack_sorvane", 2}, {"cardpack_legendary_tolmere", 1}});
    MainMenuNavManager::Instance()->SetMajorNavigable(MainMenuNavData::Id::Collection, MainMenuNavData::Id::Invalid,
                                                      MainMenuNavData::SlideStyle::Normal);
    ASSERT_TRUE(game.See("_regularCountText"));
    // Legendary packs are counted apart: 3 + 2 regular ones give "x5" and the single legendary one
    // "x1".
    EXPECT_EQ(game.TextOf("_regularCountText") + game.TextOf("_legendaryCountText"), "x5x1");
    game.Look("CollectionLanding");
    game.Press("_packOpenBtn");
    ASSERT_TRUE(game.ReachMode(PACK_SELECT_IDLE));
    game.Press("_backBtn");
    EXPECT_TRUE(game.Reach("CollectionLandingState"));
}

TEST(Packs, AreOpenedCardByCard) {
    PackTable game({{"cardpack_core", 3}, {"cardpack_legendary_tolmere", 1}});
    const int64_t cardsBefore = game.CardsOwned();
    ASSERT_TRUE(game.Enter());
    game.MoveMouse(game.PackOf("cardpack_legendary_tolmere"));
    game.Run(1);
    game.Look("Packs");

    Vector3 home = game.PackOf("cardpack_core")->Transform().Position();
    // Let go after 0.3 of the width and 0.1 of the height, the pack has not reached its target. It
    // must glide back to within 0.01 of its home, and none may be used up.
    game.DragPack("cardpack_core", Camera::Main()->PixelSize().ScaledBy({0.3f, 0.1f}));
    EXPECT_TRUE(
        game.Until([&] { return Distance(game.PackOf("cardpack_core")->Transform().Position(), home) < 0.01f; }));
    EXPECT_EQ(game.Owned().Packages("cardpack_core"), 3);

    game.DragPack("cardpack_core", game.Find("_dropHint"));
    game.TakeStrip("PackBursts", 1.8);
    ASSERT_TRUE(game.ReachMode(CARD_SELECT_IDLE));
    ASSERT_EQ(game.Cards().size(), 6u);
    // Going back while the cards lie face down must change nothing: the hint to turn them is still
    // there and Reveal still finds them.
    PressBack();
    game.Look("PackFaceDown");
    EXPECT_TRUE(game.Find("_turnHint"));
    Reveal(game);
    ASSERT_TRUE(game.ReachMode(PACK_SELECT_IDLE));
    game.Look("PackRevealed");
    EXPECT_FALSE(game.Find("_turnHint"));
    // Measures anew at every call, because the cards keep moving after they have been revealed.
    auto place = [&](size_t card) { return *ScreenRects::Of(*game.Cards()[card]->CardUI->CardBaseMeshRenderer); };
    for (int second = 0; second < 7; second++) {
        game.Run(1);
        // The six cards lie in two rows of three, so card 0 is above 3, 1 above 4 and 2 above 5.
        // The pairs are compared once a second for seven seconds, to meet the sway at different
        // points.
        for (size_t column : {0, 1, 2})
            EXPECT_FALSE(ScreenRects::Overlap(place(column), place(column + 3))) << "They sway into each other.";
    }
    EXPECT_EQ(game.CardsOwned(), cardsBefore + 6);
    // One of the three core packs has been opened.
    EXPECT_EQ(game.TextOf("First/Count"), "2");

    // Carried from one click to the next.
    game.PressAt(game.PackOf("cardpack_legendary_tolmere"));
    ASSERT_TRUE(game.ReachMode(DRAGGING));
    // A phone has no pointer that could move between two touches, so there the pack is left where
    // the first touch put it until the second one names the target.
    if (!game.IsPhone())
        game.MoveMouse(game.Target());
    game.Run(0.6);
    game.TakePicture("PackCarried");
    game.PressAt(game.Target());
    ASSERT_TRUE(game.ReachMode(CARD_SELECT_IDLE));
    // Kept in a variable because the search below yields an iterator into this vector, which has
    // to outlive it.
    const auto cards = game.Cards();
    auto legend =
        *std::ranges::find(cards, CardRarity::Legendary, [](auto& card) { return card->ClientCard->GetRarity(); });
    game.PressAt(legend);
    game.TakeStrip("LegendaryCard", 2.7);
    game.Until([&] { return legend->Object().Parent()->Name().starts_with("Node"); });
    game.Run(1);
    // One comparison covers both devices: on a phone no hangers may appear beside the card,
    // elsewhere there must be some.
    EXPECT_EQ(SceneObject::FindAll<CardHangers>().empty(), game.IsPhone());
    // The legendary card is pressed again here, but it is already face up on its node, so the wait
    // for it ends at once.
    Reveal(game);
    EXPECT_TRUE(game.ReachMode(PACK_SELECT_IDLE));
}

TEST(Packs, LeaveTheirCardsBesideTheButtonsOnSquareScreensToo) {
    // A ratio of 5:4 leaves far less room at the sides than a wide screen, so cards and buttons
    // come closest here.
    PackTable game({{"cardpack_core", 3}, {"cardpack_legendary_tolmere", 1}}, {.Size = std::pair(1280, 1024)});
    ASSERT_TRUE(game.Enter() && game.See("_dropHint"));
    game.Run(1);
    game.DragPack("cardpack_core", game.Find("_dropHint"));
    ASSERT_TRUE(game.ReachMode(CARD_SELECT_IDLE));
    Reveal(game);
    ASSERT_TRUE(game.ReachMode(PACK_SELECT_IDLE) && game.See("_openAllBtn"));
    // Parks the pointer in a corner, where it hovers over neither a card nor a button and cannot
    // change the size of what is measured.
    game.MoveMouse(Vector2(5, 5));
    game.Run(2);
    game.Look("PackRevealedOnSquare");
    for (const char* name : {"_openAllBtn", "First/OpenThese"}) {
        const Rect button = ScreenRects::Of(Rectangle::Of(game.Find(name)->Transform()));
        for (const Ref<Card3D>& card : game.Cards())
            EXPECT_FALSE(ScreenRects::Overlap(button, *ScreenRects::Of(*card->CardUI->CardBaseMeshRenderer))) << name;
    }
}

TEST(Packs, TakeAPressOnceAllOfThemLieThereAndTheirCardsOnceAllHaveFlownOut) {
    for (bool isPhone : {false, true}) {
        PackTable game({{"cardpack_core", 1}, {"cardpack_varden", 1}}, {.IsPhone = isPhone});
        ASSERT_TRUE(game.Press("_packsContainer") && game.Reach("PackOpenState"));
        // The wait ends as soon as the core pack exists, before the table is ready. The press that
        // follows therefore comes too early, and reaching PACK_SELECT_IDLE afterwards shows that
        // it picked nothing up.
        ASSERT_TRUE(game.Until([&] { return game.PackOf("cardpack_core") != nullptr; }));
        game.PressAt(game.PackOf("cardpack_core"));
        ASSERT_TRUE(game.ReachMode(PACK_SELECT_IDLE));
        game.DragPack("cardpack_core", game.Target());
        ASSERT_TRUE(game.ReachMode(ANIMATING_CARDS));
        // A press while the cards are still flying out must not cut the flight short or turn a
        // card: a second later the mode is the same.
        game.PressAt(Vector2(40, 400));
        game.Run(1);
        EXPECT_EQ(SceneObject::FindAll<PackOpenState>()[0]->Mode(), ANIMATING_CARDS);
    }
}

TEST(Packs, ADeliveryThatCannotBeShownLeavesThePackOnTheTable) {
    PackTable game({{"cardpack_core", 1}});
    ASSERT_TRUE(game.Enter());
    // The three replies are an empty delivery, a card whose hash is not expected to belong to any
    // card, and an item that is no card. Each is used up by one request, so it is set anew in
    // every round.
    for (const char* items : {"[]", R"([{"type": "card", "typeHash": 1}])", R"([{"type": "gold"}])"}) {
        game.AnswerOnce("/Packages/deliver", {.Body = std::string(R"({"delivered": {"items": )") + items + "}}"});
        game.DragPack("cardpack_core", game.Target());
        ASSERT_TRUE(game.Press("_buttonConfirm")) << items;
        // The next round drags the same pack, so it has to be back on the table and the notice
        // gone before the loop goes on.
        ASSERT_TRUE(
            game.Until([&] { return game.PackOf("cardpack_core") && WinManager::Instance()->PopupCount() == 0; }));
        ASSERT_TRUE(game.ReachMode(PACK_SELECT_IDLE));
        EXPECT_TRUE(game.Cards().empty());
    }
}

TEST(Packs, AFingerCarriesTheLastPackAndTheEmptyTableTakesNewOnes) {
    PackTable game({{"cardpack_premium_legendary_core", 1}}, {.IsPhone = true});
    ASSERT_TRUE(game.Enter());
    game.PressAt(game.PackOf("cardpack_premium_legendary_core"));
    // The pack is picked up by one touch and put down by another, and is carried for a moment in
    // between.
    game.Run(0.3);
    game.PressAt(game.Target());
    ASSERT_TRUE(game.ReachMode(CARD_SELECT_IDLE));
    ASSERT_EQ(game.Cards().size(), 1u);
    EXPECT_TRUE(game.Cards()[0]->ClientCard->Premium);
    Reveal(game);
    ASSERT_TRUE(game.See("_buyPacksBtn"));
    game.Look("NoPacks");

    game.Press("_buyPacksBtn");
    // Gives the press one frame to open the shop before the shop is closed again without a
    // purchase.
    game.Step();
    PurchaseController::Instance()->ClosePurchasePicker();
    // Without packs the table does not get past INTRO_ANIMATION. It has to offer the shop again,
    // or the player would be left with nothing to press.
    ASSERT_TRUE(game.ReachMode(INTRO_ANIMATION));
    EXPECT_TRUE(game.See("_buyPacksBtn"));

    // The locked one of a kind is listed first, and does not stand in the way.
    game.Owned().AddPackages("cardpack_umbrath_locked", 1);
    game.Owned().AddPackages("cardpack_umbrath", 1);
    // The packs were added to the account while the table was open, so it must notice them by
    // itself, without being entered again.
    ASSERT_TRUE(game.ReachMode(PACK_SELECT_IDLE));
    game.DragPack("cardpack_umbrath", game.Target());
    EXPECT_TRUE(game.ReachMode(CARD_SELECT_IDLE));
}

TEST(Packs, ACardThatAFingerHoldsIsLiftedLikeAnyOther) {
    PackTable game({{"cardpack_core", 1}}, {.IsPhone = true});
    ASSERT_TRUE(game.Enter());
    game.DragPack("cardpack_core", game.Target());
    ASSERT_TRUE(game.ReachMode(CARD_SELECT_IDLE));
    Reveal(game);
    game.Run(1);
    for (const Ref<Card3D>& card : game.Cards()) {
        // Reads the card's present place on the screen, so the same lambda serves for rest, hold
        // and release.
        auto seen = [&] { return *ScreenRects::Of(*card->CardUI->CardBaseMeshRenderer); };
        const Rect atRest = seen();
        game.Touch(card, TouchPhase::Began);
        game.Run(1);
        const Rect held = seen();
        game.Touch(card, TouchPhase::Ended);
        game.Run(1);
        EXPECT_GT(held.height, atRest.height);
        // Bounds the growth: a card 300 pixels high at rest must be higher than that but below 360
        // while held, and come back to within 3 pixels of 300.
        EXPECT_LT(held.height, 1.2f * atRest.height);
        // The card has to grow about where it lies; one that jumped aside would no longer cover
        // its old centre.
        EXPECT_TRUE(held.Contains(atRest.Centre()));
        EXPECT_NEAR(seen().height, atRest.height, 3);
    }
}

TEST(Packs, TheEmptyTableSellsTheNextOne) {
    PackTable game({{"cardpack_premium_legendary_core", 1}});
    ASSERT_TRUE(game.Enter());
    game.DragPack("cardpack_premium_legendary_core", game.Target());
    ASSERT_TRUE(game.ReachMode(CARD_SELECT_IDLE));
    Reveal(game);
    game.Press("_buyPacksBtn");
    game.Press("_filterParent/Core");
    ASSERT_TRUE(game.Until([] { return Shopper::Offer("packs_core_1") != nullptr; }));
    game.Press(Shopper::Offer("packs_core_1"));
    game.Run(1);
    game.Look("PacksBuyingMore");
    game.Press("_goldButton");
    // Waits for the account and not for a window, since the pack counts as bought only once the
    // server has booked it.
    ASSERT_TRUE(game.Until([&] { return game.Owned().Packages("cardpack_core") == 1; }));
    game.Run(3);
    game.Press("_exitBtn");
    // The shop was opened from the table, so leaving it must lead back there with the new pack
    // laid out, without another Enter.
    ASSERT_TRUE(game.ReachMode(PACK_SELECT_IDLE));
    EXPECT_TRUE(game.PackOf("cardpack_core"));
}

TEST(Packs, ACarriedOneLeavesItsLightWhereItLay) {
    PackTable game({{"cardpack_core", 2}}, {.HasMouse = true});
    ASSERT_TRUE(game.Enter());
    const Ref<SceneObject> pack = game.PackOf("cardpack_core");
    // Three tenths of the screen's height below the pack or above it, depending on the axis: far
    // enough that the pointer no longer touches the place where the pack lay.
    const Vector2 away = TestClient::Place(pack).Position + Vector2(0, -0.3f * Screen::Height());
    game.Click(pack);
    ASSERT_TRUE(game.ReachMode(DRAGGING));
    game.MoveMouse(away);
    game.Run(1);
    // The light stays while the pack is carried. It may go only when the pack has been put down
    // again and the pointer is elsewhere, which the last check shows.
    EXPECT_TRUE(game.Find("_packMouseOver"));
    game.Click(away);
    ASSERT_TRUE(game.ReachMode(PACK_SELECT_IDLE));
    game.Run(1);
    EXPECT_FALSE(game.Find("_packMouseOver"));
}

TEST(Packs, EscapeDoesNothingWhileAPackIsCarried) {
    PackTable game({{"cardpack_core", 2}}, {.HasMouse = true});
    ASSERT_TRUE(game.Enter());
    game.Click(game.PackOf("cardpack_core"));
    ASSERT_TRUE(game.ReachMode(DRAGGING));
    game.PressKey(Key::Escape);
    // Leaves time for a change of state to happen, so that the mode is not read too early.
    game.Run(1);
    EXPECT_EQ(SceneObject::FindAll<PackOpenState>()[0]->Mode(), DRAGGING);
}

TEST(Packs, AGamepadCarriesAPackAndTurnsItsCards) {
    PackTable game({{"cardpack_core", 2}});
    ASSERT_TRUE(game.Enter());
    TestGamepad gamepad(game);
    ASSERT_TRUE(game.Until(
        [&] {
            // The press is repeated at every poll, because the first ones may come before a pack
            // is selected. The loop ends once a pack is carried, so no later press puts it down
            // again.
            gamepad.Press(SDL_CONTROLLER_BUTTON_A);
            return SceneObject::FindAll<PackOpenState>()[0]->Mode() == DRAGGING;
        },
        5));
    // The stick stays pushed until the pack has passed 1.5 to the right, and is then centred so
    // that the pack rests when A lets it go.
    gamepad.Push(SDL_CONTROLLER_AXIS_LEFTX, 1);
    ASSERT_TRUE(game.Until([&] { return game.PackOf("cardpack_core")->Transform().Position().x > 1.5f; }, 5));
    gamepad.Push(SDL_CONTROLLER_AXIS_LEFTX, 0);
    gamepad.Press(SDL_CONTROLLER_BUTTON_A);
    ASSERT_TRUE(game.ReachMode(CARD_SELECT_IDLE));
    // One press for each of the six cards. The pause lets the selection move on to the next card,
    // as no direction is pressed here.
    for (int card = 0; card < 6; card++) {
        gamepad.Press(SDL_CONTROLLER_BUTTON_A);
        game.Run(0.6);
    }
    EXPECT_TRUE(game.ReachMode(PACK_SELECT_IDLE));
}

TEST(Packs, AGamepadFindsBackFromTheLastCardsToTheShop) {
    PackTable game({{"cardpack_core", 1}});
    ASSERT_TRUE(game.Enter());
    game.DragPack("cardpack_core", game.Target());
    ASSERT_TRUE(game.ReachMode(CARD_SELECT_IDLE));
    Reveal(game);
    ASSERT_TRUE(game.See("_buyPacksBtn"));
    TestGamepad gamepad(game);
    // Takes the gamepad into use before the first direction is pressed, since the steps so far
    // were made without it.
    gamepad.Wake();
    game.Run(1);
    gamepad.Press(SDL_CONTROLLER_BUTTON_DPAD_UP);
    ASSERT_EQ(Selection::Current()->Name(), "Card(Clone)");
    // Whichever row the selected card lies in, three steps down must end on the button, and a step
    // too many must not carry the selection past it.
    for (int step = 0; step < 3; ++step)
        gamepad.Press(SDL_CONTROLLER_BUTTON_DPAD_DOWN);
    EXPECT_EQ(Selection::Current(), game.Find("_buyPacksBtn"));
}

// All but the locked ones can be opened: 40, and five of them lie on the second page.
const PackTable::Packs ManyPacks = {
    {"cardpack_core", 10}, {"cardpack_varden", 25}, {"cardpack_karsith", 5}, {"cardpack_umbrath_locked", 7}};

// The account holds the pack as cardpack_umbrath_locked, while the table finds it as
// cardpack_umbrath. It is dragged to the target like any other, but has to stay on its own side,
// where x is below 0, and no button to open all of its kind is shown.
TEST(Packs, ALockedOneStaysWhereItLies) {
    PackTable game(ManyPacks);
    ASSERT_TRUE(game.Enter());
    game.Press("_pageRightBtn");
    ASSERT_TRUE(game.Until([&] { return game.PackOf("cardpack_umbrath") != nullptr; }));
    ASSERT_TRUE(game.ReachMode(PACK_SELECT_IDLE));
    game.Look("LockedPack");
    EXPECT_FALSE(game.Find("Second/OpenThese"));
    game.DragPack("cardpack_umbrath", game.Target());
    EXPECT_LT(game.PackOf("cardpack_umbrath")->Transform().Position().x, 0) << "left of the middle";
}

TEST(Packs, ManyAreOpenedAtOnce) {
    PackTable game(ManyPacks);
    const int64_t cardsBefore = game.CardsOwned();
    ASSERT_TRUE(game.Enter());
    game.Press("_pageRightBtn");
    ASSERT_TRUE(game.Until([&] { return game.PackOf("cardpack_umbrath") != nullptr; }));
    ASSERT_TRUE(game.ReachMode(PACK_SELECT_IDLE));
    // Cancelling the question must leave everything as it was, so that the same button can ask
    // again.
    game.Press("First/OpenThese");
    game.Press("_buttonCancel");
    game.Press("First/OpenThese");
    game.Press("_buttonConfirm");
    ASSERT_TRUE(game.See("_massOpenOkBtn"));
    // The first kind on the second page is the one with 5 packs, and each pack holds 6 cards: 30
    // new cards.
    EXPECT_EQ(game.CardsOwned(), cardsBefore + 5 * 6);
    game.Run(2);
    game.PressKey(Key::Escape);
    game.Run(1);
    // With the album open, Escape must neither close it nor leave the table, and the back button
    // behind it is disabled until the album has been closed.
    EXPECT_FALSE(game.Find("_backBtn")->GetComponent<Button>()->IsInteractable());
    game.Look("BackOverManyOpened");
    game.Press("_massOpenOkBtn");
    // Checked right after the press: the album's contents are gone at once, while the popup around
    // them still exists for its fading.
    EXPECT_TRUE(game.Find("_massOpenPopup") && !game.Find("_massOpenPagination")) << "Only the album fades.";
    ASSERT_TRUE(game.ReachMode(PACK_SELECT_IDLE));
    EXPECT_TRUE(game.Find("_backBtn")->GetComponent<Button>()->IsInteractable());
    EXPECT_FALSE(game.Find("_openAllBtn")) << "It is there until the first use.";
}

TEST(Packs, TheOtherKindKeepsItsCountWhileOneIsOpened) {
    PackTable game(ManyPacks);
    ASSERT_TRUE(game.Enter() && game.ReachMode(PACK_SELECT_IDLE) && game.See("Second/Plate"));
    // The delay of 4 holds the table in its waiting phase long enough to look at it. The reply
    // names one card, so the album has something to show.
    game.AnswerOnce("/Packages/massPackOpening",
                    {.Body = R"({"delivered": [{"typeHash": 1, "numRegular": 1}]})", .Delay = 4});
    game.Press("First/OpenThese");
    game.Press("_buttonConfirm");
    ASSERT_TRUE(game.See("_loadingSpinner"));
    game.Run(1);
    // During the wait only the plate of the kind being opened is gone. Once the album has come,
    // the other one is gone as well.
    EXPECT_TRUE(game.Find("Second/Plate") && !game.Find("First/Plate"));
    ASSERT_TRUE(game.See("_massOpenOkBtn"));
    EXPECT_FALSE(game.Find("Second/Plate"));
}

TEST(Packs, AllAreOpenedAtOnce) {
    PackTable game(ManyPacks);
    const int64_t cardsBefore = game.CardsOwned();
    ASSERT_TRUE(game.Enter());
    game.Press("_openAllBtn");
    // This reply opens nothing on the account. Its 39 remaining packs make the game ask again, and
    // the real server then opens all 40, which is why the test ends with 40 * 6 = 240 new cards.
    game.AnswerOnce("/Packages/massPackOpening",
                    {.Body = R"({"remaining": 39, "delivered": [{"typeHash": 1}]})", .Delay = 1.5});
    game.Press("_buttonConfirm");
    game.Look("OpeningMany");
    ASSERT_TRUE(game.See("_massOpenProgress"));
    // The progress has to name the total of packs that can be opened, 10 + 25 + 5; the 7 locked
    // ones do not count.
    EXPECT_NE(game.TextOf("_massOpenProgress").find("40"), std::string::npos);
    game.Press("_massOpenPageRightBtn");
    EXPECT_TRUE(game.TextOf("_massOpenPagination").starts_with("2/"));
    game.MoveMouse(game.Find("_deckTileParent")->Child(9));
    EXPECT_TRUE(game.See("_massOpenPopup/UIDeckCard"));
    game.Look("ManyOpened");
    game.Press("_massOpenOkBtn");
    EXPECT_TRUE(game.See("_buyPacksBtn"));
    EXPECT_EQ(game.CardsOwned(), cardsBefore + 40 * 6);
}

TEST(Packs, AStampThatAFingerHoldsShowsItsCardLarge) {
    PackTable game({{"cardpack_core", 20}}, SizeNamed("SmallPhone").Options());
    ASSERT_TRUE(game.Enter());
    game.Press("First/OpenThese");
    game.Press("_buttonConfirm");
    ASSERT_TRUE(game.See("_massOpenOkBtn"));
    game.Run(2);
    // The stamps fill columns of five, so these are the tops of the first four columns. They lie
    // nearest the upper edge and reach across the page, where a large card finds least room.
    for (size_t topOfColumn : {0, 5, 10, 15}) {
        const Ref<SceneObject> stamp = game.Find("_deckTileParent")->Child(topOfColumn);
        game.Touch(stamp, TouchPhase::Began);
        ASSERT_TRUE(game.See("_massOpenPopup/UIDeckCard"));
        game.Look("HeldStamp" + std::to_string(topOfColumn));
        const Rect card = ScreenRects::Of(Rectangle::Of(game.Find("_massOpenPopup/UIDeckCard")->Transform()));
        EXPECT_GT(card.height, 0.5f * static_cast<float>(Screen::Height()));
        // Releasing the stamp and waiting lets its large card go before the next one is held;
        // otherwise the search could find the old card.
        game.Touch(stamp, TouchPhase::Ended);
        game.Run(0.5);
    }
}

TEST(Packs, TheLargeCardOfAStampStaysOnAScreenThatBecomesNarrower) {
    PackTable game({{"cardpack_core", 5}}, {.Size = std::pair(1680, 720)});
    ASSERT_TRUE(game.Enter());
    game.Press("First/OpenThese");
    game.Press("_buttonConfirm");
    ASSERT_TRUE(game.See("_massOpenOkBtn"));
    game.Run(2);
    const Rect stamp = ScreenRects::Of(Rectangle::Of(game.Find("_deckTileParent")->Child(0)->Transform()));
    // One tenth of the width in from the stamp's left edge, at half its height: on the first
    // stamp, yet close to the side where the large card could leave the screen.
    game.MoveMouse(Vector2(stamp.x + 0.1f * stamp.width, stamp.Centre().y));
    ASSERT_TRUE(game.See("_massOpenPopup/UIDeckCard"));
    Screen::SetSize(1280, 720);
    game.Run(0.2);
    // Looked up after the change of size, and required to exist, as a card that had vanished would
    // have no place to check.
    const Ref<SceneObject> card = game.Find("_massOpenPopup/UIDeckCard");
    ASSERT_TRUE(card);
    EXPECT_GE(ScreenRects::Of(Rectangle::Of(card->Transform())).x, 0);
}

TEST(Packs, ALoneLegendaryCardHasTheRightPageToItself) {
    PackTable game({{"cardpack_core", 10}});
    ASSERT_TRUE(game.Enter());
    const Ptr<Card> legend = CardRow::Named("saint_of_small_lights", 1).Card;
    ASSERT_TRUE(legend);
    // Nothing remaining and one regular card: the game asks no second time and the album holds
    // just this stamp. The hash is taken from the loaded card, so the reply names one that the
    // game knows.
    game.AnswerOnce("/Packages/massPackOpening",
                    {.Body = R"({"remaining": 0, "delivered": [{"numRegular": 1, "typeHash": )" +
                             std::to_string(legend->ResourceId.Id) + "}]}"});
    game.Press("First/OpenThese");
    game.Press("_buttonConfirm");
    ASSERT_TRUE(game.See("_bestLight"));
    game.Look("LoneStamp");
    EXPECT_EQ(game.Find("RarityCrest")->GetComponent<Image>()->Sprite()->Name(), "LegendaryCrest");
    // The page number stands between the two pages of the album, so a greater x means the right
    // one.
    EXPECT_GT(game.Find("_deckTileParent")->Child(0)->Transform().Position().x,
              game.Find("_massOpenPagination")->Transform().Position().x);
}

TEST(Packs, TheShoulderButtonsOfAGamepadStayWithTheCardsOfMany) {
    PackTable game({{"cardpack_core", 5}});
    ASSERT_TRUE(game.Enter());
    game.Press("First/OpenThese");
    game.Press("_buttonConfirm");
    ASSERT_TRUE(game.See("_massOpenOkBtn"));
    TestGamepad gamepad(game);
    // On the table these buttons have other uses. Here they may act on the album only, and must
    // not close it.
    for (auto button :
         {SDL_CONTROLLER_BUTTON_A, SDL_CONTROLLER_BUTTON_RIGHTSHOULDER, SDL_CONTROLLER_BUTTON_LEFTSHOULDER}) {
        gamepad.Press(button);
        game.Run(0.5);
        EXPECT_TRUE(game.Find("_massOpenOkBtn")) << button;
    }
    gamepad.Press(SDL_CONTROLLER_BUTTON_B);
    game.Run(2);
    // B closes the album and nothing more. The 5 packs are used up, so the empty table behind it
    // shows its button to buy more.
    EXPECT_TRUE(game.Find("_buyPacksBtn")) << "The same press has also left the table.";
}

TEST(Packs, AGamepadStaysWithTheCardsOfAShorterPage) {
    PackTable game({{"cardpack_core", 5}});
    ASSERT_TRUE(game.Enter());
    // Builds a list of 21 different cards, one more than the four columns of five, so that a
    // second and shorter page is needed. Doubled braces come out as single ones, and {0} puts a
    // comma before each entry but the first.
    std::string cards;
    for (size_t i = 0; i < 21; ++i)
        cards += Format(R"({0}{{"numRegular": 1, "typeHash": {1}}})", i == 0 ? "" : ",",
                        GameManager::Instance().Config->CardCollection.front()->Cards[i]->ResourceId.Id);
    game.AnswerOnce("/Packages/massPackOpening", {.Body = R"({"remaining": 0, "delivered": [)" + cards + "]}"});
    TestGamepad gamepad(game);
    gamepad.Wake();
    // To the button beside the pack, through the question, and to the second column.
    for (auto button : {SDL_CONTROLLER_BUTTON_DPAD_RIGHT, SDL_CONTROLLER_BUTTON_A, SDL_CONTROLLER_BUTTON_A}) {
        game.Run(1);
        gamepad.Press(button);
    }
    ASSERT_TRUE(game.See("_massOpenOkBtn"));
    game.Run(1);
    gamepad.Press(SDL_CONTROLLER_BUTTON_DPAD_RIGHT);
    // Child 5 is the top of the second column, a place that the next page does not have.
    ASSERT_EQ(Selection::Current(), game.Find("_deckTileParent")->Child(5));
    gamepad.Push(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 1);
    game.Run(1);
    EXPECT_EQ(game.TextOf("_massOpenPagination"), "2/2");
    // The selected stamp went with its page, so the selection must land on the first stamp of the
    // new one and not on nothing.
    EXPECT_EQ(Selection::Current(), game.Find("_deckTileParent")->Child(0));
}

TEST(Packs, AnAnswerForAnEarlierVisitIsDropped) {
    PackTable game({{"cardpack_core", 5}});
    ASSERT_TRUE(game.Enter());
    // The failure is delayed by 4 so that it arrives when the player has already left for the
    // menu.
    game.AnswerOnce("/Packages/massPackOpening", {.Status = 500, .Delay = 4});
    game.Press("First/OpenThese");
    game.Press("_buttonConfirm");
    ASSERT_TRUE(game.ReachMode(WAIT_FOR_INDIVIDUAL_MASS_CONTENTS));
    SceneObject::FindAll<PackOpenState>()[0]->ChangeState("MainMenu");
    ASSERT_TRUE(game.Reach("MainMenu"));
    // Outlasts the delay. If the late failure were still handled, its notice would now be counted
    // as a popup.
    game.Run(4);
    EXPECT_EQ(WinManager::Instance()->PopupCount(), 0);
    EXPECT_TRUE(game.Enter());
    // Opening many disables the back button, so the new visit must not inherit that from the one
    // that was broken off.
    EXPECT_TRUE(game.Find("_backBtn")->GetComponent<Button>()->IsInteractable());
}

TEST(Packs, OpenedCardsAreSortedByRarityColourCostAndKind) {
    using enum CardSubtype;
    // Gives the rank of a card's colour: 0 to 4 in the order of the array, 5 for several colours
    // and 6 for none. A card with Willpower alone gets 2, and one with Strength and Agility gets
    // 5.
    auto placeOfColour = [](const Card& card) {
        constexpr CardSubtype Colours[] = {Strength, Intelligence, Willpower, Agility, Endurance};
        constexpr auto Several = std::ssize(Colours), Neutral = Several + 1;
        auto isIts = [&](CardSubtype colour) { return card.HasSubtype(colour); };
        const auto count = std::ranges::count_if(Colours, isIts);
        return count == 0 ? Neutral : count > 1 ? Several : std::ranges::find_if(Colours, isIts) - Colours;
    };
    TestGame game;
    MassOpenPopup::Items items;
    for (const Ptr<Card>& card : GameManager::Instance().GetCollectionCardList()) {
        if (!card->HasSubtype(Double) && card->Source == CardSource::Normal)
            items.push_back({.typeHash = card->ResourceId.Id, .numRegular = 2, .numPremium = 1});
    }
    std::vector<CardRow> rows = MassOpenPopup::SortMassOpenData(items);
    // Each item has regular and premium copies, and those two kinds get a row each.
    ASSERT_EQ(rows.size(), 2 * items.size());
    // Tuples are compared from left to right, so colour matters only within a rarity and cost only
    // within a colour. Rows that are equal in all three may stand in either order here.
    EXPECT_TRUE(std::ranges::is_sorted(rows, {}, [&](const CardRow& row) {
        return std::tuple(row.Card->Rarity, placeOfColour(*row.Card),
                          row.Card->GetIntegerAttribute(AttributeType::ManaCost));
    }));
    // The kind comes last: the two rows of a card are neighbours, the regular one with its 2
    // copies before the premium one.
    EXPECT_TRUE(rows[0].Card == rows[1].Card && rows[0].Count == 2 && rows[1].IsPremium);
}

}  // namespace
