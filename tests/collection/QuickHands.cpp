/*
 * Plays the collection with hurried input and checks that no card is melted, added or taken out by
 * accident, and that the screen keeps up with the hand. Many tests note a `Place` before the
 * screen changes and then press that same spot, whatever has come to lie there. The count in the
 * deck's header or the copies on the backend tell whether such a press did harm. Pauses between
 * the presses are part of what is tested, so changing a `Run` may change the case.
 */
#include <random>

#include "base/Lists.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/ScrollView.h"
#include "menu/StateMachine.h"
#include "tests/collection/Library.h"

namespace {

// Six presses at each place. Whatever opens is closed by a key.
TEST(QuickHands, MeltNothingThatWasNotLookedAt) {
    Library game;
    // The third press finds no copy left and opens the card's window.
    for (const auto& [card, type] : game.Services().Inventory->CardTypeLookup())
        game.Owned().AddCards(card, 2 - type->numRegular);
    // Each card in the lookup now has two regular copies: one owned five times got -3, one not
    // owned got 2. The client learns of it here.
    game.Fetch();
    // Taken before the first press as the measure for the end: a melted card would have altered
    // it.
    const int64_t gems = game.Owned().Amount(LocalServer::Currency::gems);
    game.NewDeck();

    // The fixed seed gives the same places and pauses in each run, so a failure can be repeated.
    std::mt19937 chance(7);
    // Picks one of 1000 steps and never quite reaches `to`: with a remainder of 500,
    // `between(0.05, 0.3)` gives 0.175.
    auto between = [&](double from, double to) { return float(from + (to - from) * double(chance() % 1000) / 1000); };
    const Vector2 size{float(Screen::Width()), float(Screen::Height())};
    Vector2 place;
    for (int press = 0; press < 1200; press++) {
        // Presses 0, 6, 12 and so on choose a new place, which makes 200 places out of 1200
        // presses.
        if (press % 6 == 0)
            place = {between(0.1, 0.72) * size.x, between(0.15, 0.8) * size.y};
        game.Click(place);
        game.Run(between(0.05, 0.3));
        if (press % 6 == 5 && WinManager::Instance()->PopupCount() > 0)
            game.PressKey(Key::Escape);
    }
    // Leaves time for a melt that is still under way to reach the backend, or the comparison would
    // come too early to notice it.
    game.Run(5);
    game.Settle();
    EXPECT_EQ(game.Owned().Amount(LocalServer::Currency::gems), gems);
}

// The player leaves while the result window is still up, and the backend must have the melt all
// the same. Copies go from 5 to 4 through the card's window, then to 3 through the button that
// melts spare ones.
TEST(QuickHands, WhatWasShownIsSentWhenTheCollectionIsLeftMeanwhile) {
    Library game;
    game.Own("coal_scrapper", 5);
    // Waits for the result window but not for the backend, as a `Settle` here would take away the
    // haste that is tested.
    auto leaveAtOnce = [&] {
        ASSERT_TRUE(game.See("_craftingResultWin"));
        StateMachine::GoTo({"MainMenu"});
        ASSERT_TRUE(game.Reach("MainMenu"));
        game.Enter();
    };
    auto copies = [&] { return game.Owned().CopiesOf(game.IdOf("coal_scrapper")).Regular; };

    game.Inspect("coal_scrapper");
    game.Press("_sellButton");
    // Closing the card's window is what brings up the result window that `leaveAtOnce` waits for.
    game.Reply("_buttonClose");
    leaveAtOnce();
    EXPECT_EQ(copies(), 4);

    game.Press("SoulSightButton");
    game.Press("SoulTrapButton");
    ASSERT_TRUE(game.See("_trapPriority"));
    game.Press("_buttonConfirm");
    leaveAtOnce();
    EXPECT_EQ(copies(), 3);
    // Also shows that the card's window still opens after coming back twice.
    game.Inspect("coal_scrapper");
}

TEST(QuickHands, OnePressTooManyOnUndoMeltsNothing) {
    Library game;
    game.Own("coal_scrapper", 2);
    game.Inspect("coal_scrapper");
    game.Press("_purchaseButton");
    game.Press("_sellButton");
    // The first sale takes back the purchase, so the count is at 2 again. The spot is kept because
    // the further presses must go there even if the button changes or leaves.
    const TestClient::Place undo = game.Find("_sellButton");
    for (int press = 0; press < 3; press++) {
        game.Run(0.15);
        game.PressAt(undo);
    }
    game.Reply("_buttonClose");
    game.Settle();
    EXPECT_EQ(game.Owned().CopiesOf(game.IdOf("coal_scrapper")).Regular, 2);
}

TEST(QuickHands, TheSecondPressOfAnAnswerPutsNoCardIntoTheDeck) {
    Library game;
    // With four more copies of the first card, the presses below go on until a dialog comes up
    // instead of another card going in.
    game.Owned().AddCards(game.Page()[0]->GetCardId(), 4);
    game.Fetch();
    game.NewDeck();
    while (!game.Find("_buttonConfirm")) {
        game.Press(&game.Page()[0]->Object());
        game.Run(0.5);
    }
    // Read while the dialog is up, so it is the count that the extra presses must leave alone.
    const std::string cards = game.TextOf("_cardCountText");
    const TestClient::Place ok = game.Find("_buttonConfirm");
    game.Press("_buttonConfirm");
    // These two fall on the spot where the dialog's button was, 0.12 apart, while the dialog
    // closes or has just closed.
    for (int press = 0; press < 2; press++) {
        game.Run(0.12);
        game.PressAt(ok);
    }
    game.Run(0.5);
    EXPECT_EQ(game.TextOf("_cardCountText"), cards);
}

TEST(QuickHands, TheButtonThatFinishesADeckComesAtOnceAndCoversNoRow) {
    for (bool isPhone : {false, true}) {
        Library game({.IsPhone = isPhone});
        game.Open(game.KettleCharge());
        game.Run(1);
        game.PressAt(game.All<DeckCardSmall>("DeckCardsPane").at(0));
        // One card has just left the full deck of 50, and the button is looked up without a `Run`
        // in between, so it must be there at once.
        const TestClient::Place button = game.Find("DeckCardsPane/FinishButton");
        game.Press(game.CardOnPage("coal_scrapper"));
        EXPECT_FALSE(game.Find("DeckCardsPane/FinishButton"));
        // The deck is full again and the button gone. A row under this spot would lose a copy and
        // the count would show 49.
        game.PressAt(button);
        EXPECT_EQ(game.TextOf("_cardCountText"), "50/50");
    }
}

TEST(QuickHands, TheDeckListClosesUpAsSoonAsALastCopyIsTakenOut) {
    Library game;
    game.Open(game.KettleCharge());
    game.Run(1);
    const auto rows = game.All<DeckCardSmall>("DeckCardsPane");
    const TestClient::Place first = rows.at(0);
    // The count is read once, before the first press, so the row is pressed exactly as often as it
    // has copies.
    for (int copy = rows[0]->GetCount(); copy > 0; copy--)
        game.PressAt(first);
    EXPECT_FALSE(game.Row("coal_scrapper"));
    // No `Run` stands between the last press and this check, so the second row must have moved up
    // without an animation to wait for.
    EXPECT_EQ(TestClient::Place(rows[1]).Position, first.Position);
}

TEST(QuickHands, AWrongCardIsTakenOutAtOnce) {
    Library game;
    game.Own("slow_fuse", 1);
    game.Open(game.KettleCharge());
    game.PressAt(game.CardOnPage("slow_fuse"));
    // A full deck still takes a card in, and the count goes past its limit.
    EXPECT_EQ(game.TextOf("_cardCountText"), "51/50");
    game.PressAt(game.Row("slow_fuse"));
    EXPECT_EQ(game.TextOf("_cardCountText"), "50/50");
}

TEST(QuickHands, ATabThatVanishesLeavesNoButtonThatDiscardsTheDeck) {
    Library game;
    if (game.IsPhone())
        GTEST_SKIP() << "There the tabs lie in a list, which closes.";
    game.NewDeck();
    for (const char* tab : {"ColorTabs/Strength", "ColorTabs/Intelligence"}) {
        game.Press(tab);
        game.Run(1);
        // Noted before the card goes in, because the tabs may shift once a color is no longer
        // offered.
        const TestClient::Place neutral = game.Find("ColorTabs/Neutral");
        game.PressAt(game.Page()[0]);
        game.MoveMouse(neutral);
        game.Run(0.8);
        game.PressAt(neutral);
        game.Run(1);
    }
    EXPECT_FALSE(game.HasTab(ColorSubType::Agility));
    // One card went in for each of the two tabs. The count also shows that the deck is still open
    // and was not discarded.
    EXPECT_EQ(game.TextOf("_cardCountText"), "02/50");
}

TEST(QuickHands, TheDeckListScrollsAfterALastCopyWasDraggedOut) {
    Library game;
    game.Open(game.KettleCharge());
    const auto rows = game.All<DeckCardSmall>("DeckCardsPane");
    // A row with exactly one copy is needed, since dragging that copy out removes the whole row.
    const auto single = std::ranges::find(rows, 1, [](const auto& row) { return row->GetCount(); });
    ASSERT_NE(single, rows.end());
    const Vector2 from = TestClient::Place(*single).Position;
    game.Drag(from, Vector2(from.x - 500, from.y));
    game.Run(0.5);
    const Ref<SceneObject> first = &rows.front()->Object();
    const Vector2 before = TestClient::Place(first).Position;
    game.Turn(before, {0, -4});
    game.Run(0.5);
    EXPECT_GT(TestClient::Place(first).Position.y, before.y + 20);
}

TEST(QuickHands, TheDeckListFollowsACardThatIsCarriedOutOfIt) {
    Library game;
    game.Open(game.KettleCharge());
    game.Run(1);
    const auto rows = game.All<DeckCardSmall>("DeckCardsPane");
    const Vector2 beside = TestClient::Place(rows.at(4)).Position + Vector2(-200, 0);
    const float before = TestClient::Place(rows.at(6)).Position.y;
    game.PressMouse(rows[4]);
    game.MoveMouse(beside);
    // The first move carries the card sideways out of the list, the second goes 50 along y beside
    // it. The list must follow that: a row at 300 has to stand at 350, give or take 1.
    game.MoveMouse(beside + Vector2(0, 50));
    EXPECT_NEAR(TestClient::Place(rows[6]).Position.y, before + 50, 1);
    game.ReleaseMouse(beside + Vector2(0, 50));
}

TEST(QuickHands, EachButtonDragsCards) {
    Library game;
    game.NewDeck();
    game.Run(0.5);
    const TestClient::Place card = game.CardOnPage("coal_scrapper"), deck = game.Find("DeckCardsPane");
    for (MouseButton button : {MouseButton::Right, MouseButton::Middle}) {
        game.PressMouse(card, button);
        // Moves in five parts, so that the game sees a drag on its way and not one jump to the
        // deck.
        for (float part : {0.2f, 0.4f, 0.6f, 0.8f, 1.0f})
            game.MoveMouse(Lerp(card.Position, deck.Position, part));
        game.ReleaseMouse(deck, button);
        game.Run(0.5);
    }
    EXPECT_EQ(game.TextOf("_cardCountText"), "02/50");
}

TEST(QuickHands, EachButtonTakesCardsOutOfADeck) {
    Library game;
    game.Open(game.KettleCharge());
    for (MouseButton button : {MouseButton::Right, MouseButton::Middle}) {
        // The row is looked up anew for each button, as the first click may have changed the list.
        game.Click(game.All<DeckCardSmall>("DeckCardsPane").at(2), button);
        game.Run(2);
    }
    EXPECT_EQ(game.TextOf("_cardCountText"), "48/50");
}

TEST(QuickHands, ARowThatIsHeldOrPulledStaysInTheDeck) {
    Library game;
    game.Open(game.KettleCharge());
    game.Run(1);
    const auto row = game.All<DeckCardSmall>("DeckCardsPane").at(2);
    const Vector2 place = TestClient::Place(row).Position;
    // The rectangle's height is in units of the canvas, mouse positions are in pixels. A height of
    // 30 at a scale of 2 makes 60 pixels, and the ways below become 36 and 24.
    const float height = Rectangle::Of(*row).Height() * Canvas::Of(row->Object())->ScaleFactor();
    const struct {
        double Seconds;
        float Way;
        const char* Cards;
    } presses[] = {{0.35, 0, "50/50"}, {0.2, 0.6f * height, "50/50"}, {0.2, 0.4f * height, "49/50"}, {0.2, 0, "48/50"}};
    // The presses share one deck, so the counts build on each other and the order matters. Holding
    // for 0.35 or pulling by 0.6 of a row keeps the card; 0.2 with at most 0.4 of a row takes one
    // out.
    for (const auto& [seconds, way, cards] : presses) {
        game.PressMouse(place);
        game.Run(seconds);
        game.MoveMouse(place + Vector2(0, way));
        game.ReleaseMouse(place + Vector2(0, way));
        // A press on a list that still glides only stops it.
        game.Run(3);
        EXPECT_EQ(game.TextOf("_cardCountText"), cards) << seconds << " s, " << way << " pixels";
    }
}

TEST(QuickHands, ATapThatStopsTheGlidingDeckListTakesNoCardOut) {
    Library game({.IsPhone = true});
    game.Open(game.KettleCharge());
    game.Run(1);
    const Ref<ScrollView> list =
        game.All<DeckCardSmall>("DeckCardsPane").at(0)->Object().GetComponentInParents<ScrollView>();
    const Vector2 middle = TestClient::Place(Ref<SceneObject>(&list->Viewport().Object())).Position;
    game.Touch(middle, TouchPhase::Began);
    for (float way = 25; way <= 200; way += 25)
        game.Touch(middle + Vector2{0, way}, TouchPhase::Moved);
    game.Touch(middle + Vector2{0, 200}, TouchPhase::Ended);
    game.Run(0.3);
    // Without a glide the tap below would have nothing to stop, and the test would prove nothing.
    ASSERT_GT(list->Velocity().y, 100);

    game.Touch(middle, TouchPhase::Began);
    // The touch alone must stop the list, before the finger is lifted.
    EXPECT_EQ(list->Velocity().y, 0);
    game.Touch(middle, TouchPhase::Ended);
    game.Run(0.5);
    EXPECT_EQ(game.TextOf("_cardCountText"), "50/50");
    // The same tap on the resting list does take a card out, which proves that a row lies under
    // this spot.
    game.Tap(middle);
    game.Run(0.5);
    EXPECT_EQ(game.TextOf("_cardCountText"), "49/50");
}

TEST(QuickHands, ADeckThatHasJustOpenedFollowsEachOfThreeQuickSwipes) {
    Library game({.IsPhone = true});
    game.Open(game.KettleCharge());
    game.Run(0.3);
    const auto rows = game.All<DeckCardSmall>("DeckCardsPane");
    const Ref<ScrollView> list = rows.at(6)->Object().GetComponentInParents<ScrollView>();
    const Vector2 from = TestClient::Place(rows[6]).Position;
    for (int swipe = 0; swipe < 3; swipe++) {
        const float before = list->Content()->AnchoredPosition().y;
        game.Touch(from, TouchPhase::Began);
        for (float way = 20; way <= 80; way += 20)
            game.Touch(from + Vector2(0, way), TouchPhase::Moved);
        // Checked while the finger is still down, so the list must move with the finger and not
        // just glide afterwards.
        EXPECT_GT(list->Content()->AnchoredPosition().y, before + 20);
        game.Touch(from + Vector2(0, 80), TouchPhase::Ended);
        game.Run(0.2);
    }
    EXPECT_EQ(game.TextOf("_cardCountText"), "50/50") << "none of them was a tap";
}

}  // namespace
