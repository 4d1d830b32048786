/*
 * Plays through the choice of the opening hand by mouse and by touch: marking cards, answering,
 * putting the window aside, running out of time and losing the connection. BoardPlayer::UntilAsked
 * waits until the hand can be answered, and tests that press earlier do so on purpose. A marked
 * card is counted by its Slash, and a swap is seen by comparing the uids in the slots before and
 * after. The phase is over when MulliganController says so, which against a human opponent may
 * take until the clock runs out.
 */
#include "cards/ScreenRects.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/input/InputEvents.h"
#include "engine/ui/CanvasGroup.h"
#include "match/hud/LaneTooltip.h"
#include "match/hud/mulligan/MulliganController.h"
#include "tests/match/input/InputTable.h"
#include "tests/support/app/ScreenSizes.h"

namespace {

// Read afresh on each call. The index is the slot, and after a swap the same slot holds another
// uid.
std::vector<Ref<Card3D>> Hand() {
    return TestTable::Cards(GameZoneName::Hand);
}

}  // namespace

TEST(OpeningHand, MarkedCardsAreSwappedInTheirSlots) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Deck = "random"}));
    ASSERT_TRUE(table.See("MulliganWin"));
    table.TakeStrip("MulliganDeal", 1.8);
    BoardPlayer player(table);
    ASSERT_TRUE(player.UntilAsked());
    // The uids as they were dealt, to tell later which slots were swapped.
    const std::vector<CardNetUid> dealt = {Hand()[0]->NetUid(), Hand()[1]->NetUid(), Hand()[2]->NetUid()};
    // The first card is marked and then unmarked again, the second one stays marked, so one Slash
    // is left.
    for (size_t slot : {0, 1, 0}) {
        table.PressAt(BoardPlayer::PointOn(Hand()[slot]));
        table.Run(0.1);
    }
    table.Look("Mulligan");
    EXPECT_EQ(table.FindAll("Slash").size(), 1);

    // Putting the window aside takes its button and its words away but leaves the header readable,
    // so that the player can look at the board and still know what is asked.
    table.Press("MinimizeToggle");
    table.Look("MulliganAside");
    EXPECT_TRUE(SceneObject::FindAll<LaneTooltipTrigger>().empty()) << "lanes explain themselves after the answer";
    EXPECT_FALSE(table.Find("MulliganWin/ConfirmButton"));
    EXPECT_TRUE(table.Find("MulliganWin/HeaderText") && !table.Find("MulliganWin/WindowText"));
    EXPECT_EQ(table.Find("HeaderContainer")->GetComponent<CanvasGroup>()->Alpha(), 1);
    table.Press("MinimizeToggle");
    table.Press("MulliganWin/ConfirmButton");
    // The marks must be gone soon after the answer, before the cards are exchanged.
    EXPECT_TRUE(table.Until([&] { return table.FindAll("Slash").empty(); }, 0.5));
    table.TakeStrip("MulliganSwap", 6);

    ASSERT_TRUE(table.Until([] { return TestTable::Board().MatchUI->MulliganController->IsPhaseEnded(); }));
    // Only the marked slot has a new card, and that card lies in the slot of the old one.
    EXPECT_EQ(Hand()[0]->NetUid(), dealt[0]);
    EXPECT_NE(Hand()[1]->NetUid(), dealt[1]);
    EXPECT_EQ(Hand()[2]->NetUid(), dealt[2]);
    EXPECT_FALSE(SceneObject::FindAll<LaneTooltipTrigger>().empty());
    EXPECT_TRUE(player.UntilAsked());
}

TEST(OpeningHand, TellsWhoBeginsAlsoWithoutAnIntro) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.HasIntro = false}) && BoardPlayer(table).UntilAsked());
    // The expected sentence holds only for the player with this id, so the test stops here if the
    // other side begins.
    ASSERT_EQ(GameNetworkManager::Instance()->GetLocalPlayerNetId().Id, 1);
    EXPECT_EQ(table.TextOf("MulliganWin/HeaderText"), Localized("brisel.match.prompt.youGoFirst"));
}

TEST(OpeningHand, QuickPressesAllCountHoweverLongTheFrame) {
    for (bool isPhone : {false, true}) {
        TestTable table({.IsPhone = isPhone});
        // One table serves all four rounds, so each round undoes the marks of the one before.
        ASSERT_TRUE(table.Begin() && BoardPlayer(table).UntilAsked());
        // Two cards are pressed, and the first frame ends after so many of the four changes.
        for (size_t changes : {1, 2, 3, 4}) {
            const std::pair<size_t, bool> all[] = {{0, true}, {0, false}, {1, true}, {1, false}};
            for (size_t i = 0; auto [slot, isDown] : all) {
                // Queued without a frame of its own, so that one frame can contain several
                // changes.
                InputEvents::Add({.Kind = isPhone  ? InputKind::TouchChanged
                                          : isDown ? InputKind::MouseDown
                                                   : InputKind::MouseUp,
                                  .Position = BoardPlayer::PointOn(Hand()[slot]),
                                  .Phase = isDown ? TouchPhase::Began : TouchPhase::Ended});
                // Ends a frame in the middle of the presses. With 1 it holds only the first button
                // going down, with 3 it also holds the second going down, and with 4 it holds both
                // whole presses. No press may be lost or count twice in any of them.
                if (++i == changes)
                    table.Step(1.0 / 12);
            }
            table.Run(0.5);
            // Each round marks both cards, or neither any more.
            EXPECT_EQ(table.FindAll("Slash").size(), changes % 2 == 1 ? 2 : 0) << isPhone << changes;
        }
    }
}

TEST(OpeningHand, ATapCountsInFramesThatAreLongerThanIt) {
    TestTable table({.IsPhone = true});
    ASSERT_TRUE(table.Begin() && BoardPlayer(table).UntilAsked());
    auto touch = [&](TouchPhase phase) {
        InputEvents::Add(
            {.Kind = InputKind::TouchChanged, .Position = BoardPlayer::PointOn(Hand()[1]), .Phase = phase});
        // Half a second passes between the finger's coming and its lifting, though only a single
        // frame lies between them. Measured by the clock alone it would seem to rest.
        table.Step(0.5);
    };
    touch(TouchPhase::Began);
    touch(TouchPhase::Ended);
    table.Run(0.5);
    EXPECT_EQ(table.FindAll("Slash").size(), 1);

    // Now several frames pass while the finger is down, so it counts as resting, and the mark made
    // before stays.
    touch(TouchPhase::Began);
    table.Run(1);
    touch(TouchPhase::Ended);
    table.Run(0.5);
    EXPECT_EQ(table.FindAll("Slash").size(), 1) << "a finger that rests only looks";
}

TEST(OpeningHand, EachPartOfACardTakesATap) {
    for (const char* size : {"SmallPhone", "Phone", "Tablet"}) {
        TestTable table(SizeNamed(size).Options());
        ASSERT_TRUE(table.Begin() && BoardPlayer(table).UntilAsked());
        size_t taps = 0;
        for (const Ref<Card3D>& card : Hand()) {
            const Rect seen = *ScreenRects::Of(*card->CardUI->CardBaseMeshRenderer);
            // Fifteen points spread over the seen card, from near its edges to its middle. Each
            // tap turns the mark over, so an odd count means marked.
            for (float x : {0.1f, 0.5f, 0.9f}) {
                for (float y : {0.1f, 0.3f, 0.5f, 0.7f, 0.9f}) {
                    table.PressAt(seen.Min() + Vector2(seen.width * x, seen.height * y));
                    table.Run(0.1);
                    EXPECT_EQ(table.FindAll("Slash").size(), ++taps % 2) << size << ": " << x << ", " << y;
                }
            }
            // The sixteenth tap takes the mark off again, so the next card starts unmarked and the
            // count starts even.
            table.PressAt(BoardPlayer::PointOn(card));
            table.Run(0.1);
            taps++;
        }
    }
}

TEST(OpeningHand, CardThatAFingerHoldsIsShownWhole) {
    TestTable table({.IsPhone = true});
    ASSERT_TRUE(table.Begin() && BoardPlayer(table).UntilAsked());
    for (const Ref<Card3D>& card : Hand()) {
        const Vector2 finger = BoardPlayer::PointOn(card);
        table.Touch(finger, TouchPhase::Began);
        table.Run(1);
        table.TakePicture("MulliganHeld");
        const Ref<SceneObject> enlarged = TestTable::Board().InspectionCard;
        ASSERT_TRUE(enlarged->IsActive());
        const Rect seen = *ScreenRects::Of(*enlarged->GetComponent<Card3D>()->CardUI->CardBaseMeshRenderer);
        // An enlarged card from either end of the hand could reach beyond the screen, so both
        // sides are checked.
        EXPECT_GE(seen.x, 0);
        EXPECT_LE(seen.Max().x, static_cast<float>(Screen::Width()));
        auto alphaOf = [&](const char* part) { return table.Find(part)->GetComponent<CanvasGroup>()->Alpha(); };
        EXPECT_EQ(alphaOf("HeaderContainer"), 0);
        const Rect settings = ScreenRects::Of(*table.Find("ButtonMenuOpen")->GetComponent<Rectangle>());
        // The menu button fades only when the enlarged card would lie over it; elsewhere it has to
        // stay in sight.
        EXPECT_EQ(alphaOf("ButtonMenuOpen"), ScreenRects::Overlap(seen, settings) ? 0 : 1);
        table.Touch(finger, TouchPhase::Ended);
        // Time for the enlarged card to go before the next one is held.
        table.Run(0.5);
    }
}

TEST(OpeningHand, NoCardMovesWhileAnotherIsExplained) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Deck = "ram_chaplain"}) && BoardPlayer(table).UntilAsked());
    // Taken before the pointer comes, since any shift of the other card is measured from here.
    const Vector2 neighbour = BoardPlayer::PointOn(Hand()[2]);
    table.MoveMouse(BoardPlayer::PointOn(Hand()[1]));
    // Long enough for the explanation of the card to appear, which is what might push its
    // neighbours aside.
    table.Run(3);
    table.TakePicture("MulliganPointedAt");
    EXPECT_LT((BoardPlayer::PointOn(Hand()[2]) - neighbour).Length(), 1) << "a hand on its way there would miss it";
}

TEST(OpeningHand, TheHeaderYieldsToTheBoxesOnAPhone) {
    TestTable table({.IsPhone = true});
    ASSERT_TRUE(table.Begin({.Deck = "ram_chaplain"}) && BoardPlayer(table).UntilAsked());
    // One card is marked first, so the header has to yield and return while a mark is set.
    table.PressAt(BoardPlayer::PointOn(Hand()[1]));
    const auto header = table.Find("HeaderContainer")->GetComponent<CanvasGroup>();
    const Vector2 card = BoardPlayer::PointOn(Hand()[2]);
    table.Touch(card, TouchPhase::Began);
    EXPECT_TRUE(table.Until([&] { return header->Alpha() == 0; }));
    table.Run(1);
    table.TakePicture("MulliganHeldWithWords");
    table.Touch(card, TouchPhase::Ended);
    EXPECT_TRUE(table.Until([&] { return header->Alpha() == 1; }));
}

TEST(OpeningHand, WhatIsMarkedGoesBackWhenTheTimeRunsOut) {
    TestTable table;
    // Against a human opponent the choice runs against a clock.
    ASSERT_TRUE(table.Begin({.Deck = "random", .IsOpponentHuman = true}));
    BoardPlayer player(table);
    ASSERT_TRUE(player.UntilAsked());
    const CardNetUid marked = Hand()[2]->NetUid();
    // Marked but never confirmed: the mark alone must decide once the time is up.
    table.PressAt(BoardPlayer::PointOn(Hand()[2]));

    // The warning appears when fifteen seconds are left, and the remaining wait allows more than
    // that.
    ASSERT_TRUE(table.See("QuorrinValue", 45));
    EXPECT_EQ(table.TextOf("QuorrinValue"), FormatLocalized(Localized("brisel.match.mulligan.warning.prompt"), 15));
    table.Look("MulliganLastSeconds");
    ASSERT_TRUE(table.Until([] { return TestTable::Board().MatchUI->MulliganController->IsPhaseEnded(); }, 40));
    EXPECT_NE(Hand()[2]->NetUid(), marked);
}

TEST(OpeningHand, MarksGoWithTheAnswer) {
    TestTable table;
    // The opponent does not answer, so the phase stays open and the waiting can be looked at.
    table.AreOthersPaused = true;
    ASSERT_TRUE(table.Begin({.Deck = "random", .IsOpponentHuman = true}));
    BoardPlayer player(table);
    ASSERT_TRUE(player.UntilAsked());
    table.PressAt(BoardPlayer::PointOn(Hand()[1]));
    table.Press("MulliganWin/ConfirmButton");
    // The marks are gone as soon as the answer is sent, not only when the new cards come.
    EXPECT_EQ(table.FindAll("Slash").size(), 0);
    table.Run(3);
    table.Look("MulliganWaiting");
    EXPECT_FALSE(table.Find("MulliganWin"));
}

TEST(OpeningHand, IsNotKeptWhileItIsDealtAgainAfterALostConnection) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Deck = "random"}) && BoardPlayer(table).UntilAsked());
    table.PressAt(BoardPlayer::PointOn(Hand()[1]));
    table.Run(1.5);
    // The place is kept while the button can still be found, so that it can be pressed after the
    // button has gone.
    const TestGame::Place exchange = table.Find("MulliganWin/ConfirmButton");
    table.CutConnection();
    // The marks vanish when the hand is dealt again. A press on the old place of the button then
    // belongs to a hand the player has not seen yet.
    ASSERT_TRUE(table.Until([&] { return table.FindAll("Slash").empty(); }));
    table.PressAt(exchange);
    const auto& stage = TestTable::Board().MatchUI->MulliganController;
    EXPECT_FALSE(table.Until([&] { return stage->IsPhaseEnded(); }, 5));
    table.Look("MulliganDealtAgain");
    // With the marks gone the button that keeps the whole hand is offered, so the player really is
    // asked again.
    EXPECT_TRUE(table.Find("MulliganWin/CancelButton"));
}

TEST(OpeningHand, ThatWasExchangedAtTheLastMomentBeforeItIsDealtAgainWaitsForTheOpponent) {
    TestTable table;
    table.AreOthersPaused = true;
    ASSERT_TRUE(table.Begin({.Deck = "random", .IsOpponentHuman = true}) && BoardPlayer(table).UntilAsked());
    table.PressAt(BoardPlayer::PointOn(Hand()[1]));
    table.Run(1.5);
    const TestGame::Place exchange = table.Find("MulliganWin/ConfirmButton");
    table.CutConnection();
    // Earlier than in the test before: the press comes as soon as the HUD is found switched off,
    // when the exchange still counts as the player's answer.
    ASSERT_TRUE(table.Until([] { return !TestTable::Board().MatchUI->Object().IsActive(); }));
    table.PressAt(exchange);
    table.Run(5);
    table.Look("MulliganWaitingAfterLostConnection");
    // Having answered, the player only waits for the paused opponent and must not be asked a
    // second time.
    EXPECT_FALSE(table.Find("MulliganWin"));
}

TEST(OpeningHand, ThatIsPutAsideAsTheLineBreaksLeavesTheHudInSight) {
    // The window is put aside either before the line breaks, or by a press on the place of its
    // button while the HUD is switched off. Both must end with the HUD in sight and the hand off
    // the stage.
    for (bool isDealtAgain : {false, true}) {
        TestTable table;
        ASSERT_TRUE(table.Begin({.Deck = "random"}) && BoardPlayer(table).UntilAsked());
        table.Run(1.5);
        const TestGame::Place toggle = table.Find("MinimizeToggle");
        if (!isDealtAgain)
            table.Press("MinimizeToggle");
        table.CutConnection();
        const auto& hud = TestTable::Board().MatchUI;
        ASSERT_TRUE(table.Until([&] { return !hud->Object().IsActive(); }, 1));
        if (isDealtAgain)
            table.PressAt(toggle);
        table.Run(3);
        table.Look("MulliganAsideAfterLostConnection");
        EXPECT_FALSE(hud->MulliganController->IsOnStage()) << isDealtAgain;
    }
}

TEST(OpeningHand, IsKeptWhenACardWasOnlyMarkedWhileItWasDealtAgain) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Deck = "random", .IsOpponentHuman = true}) && BoardPlayer(table).UntilAsked());
    const CardNetUid pressed = Hand()[1]->NetUid();
    const Vector2 place = BoardPlayer::PointOn(Hand()[1]);
    table.CutConnection();
    const auto& hud = TestTable::Board().MatchUI;
    ASSERT_TRUE(table.Until([&] { return !hud->Object().IsActive(); }));
    // This press falls into the time when the HUD is off and the hand is dealt again, so it must
    // not mark the card for a swap.
    table.PressAt(place);
    // Nobody confirms anything, so the clock has to end the phase, which is why the wait is so
    // long.
    ASSERT_TRUE(table.Until([&] { return hud->MulliganController->IsPhaseEnded(); }, 90));
    EXPECT_EQ(Hand()[1]->NetUid(), pressed);
}

TEST(OpeningHand, IsNotKeptBeforeItHasBeenSeen) {
    TestTable table;
    // Waits only for the button to exist and not for UntilAsked, as the cards are still on their
    // way.
    ASSERT_TRUE(table.Begin() && table.See("MulliganWin/CancelButton"));
    const auto& stage = TestTable::Board().MatchUI->MulliganController;
    // Two hasty presses, with time after each for an answer to take effect if one had been sent.
    for (int press = 0; press < 2; press++) {
        table.PressAt(table.Find("MulliganWin/CancelButton"));
        table.Run(0.3);
    }
    EXPECT_FALSE(stage->IsPhaseEnded());
    table.Run(2.5);
    // The same press counts once the hand has been in sight, which shows that the button itself
    // was not at fault.
    table.PressAt(table.Find("MulliganWin/CancelButton"));
    EXPECT_TRUE(table.Until([&] { return stage->IsPhaseEnded(); }, 5));
}

TEST(OpeningHand, ItsDarkGroundGoesAlongWithItsWords) {
    TestTable table;
    ASSERT_TRUE(table.Begin() && BoardPlayer(table).UntilAsked());
    // Leaving the match ends the phase without an answer.
    GameNetworkManager::Instance()->PlayerExitGameRequested();
    ASSERT_TRUE(table.Until([] { return TestTable::Board().MatchUI->MulliganController->IsPhaseEnded(); }));
    // Shortly after the end the words and the dark ground are both still there, fading together;
    // half a second after it both are gone. Neither may outlast the other.
    table.TakeStrip("MulliganGivenUp", 0.1);
    EXPECT_TRUE(table.Find("MulliganWin") && table.Find("MulliganCardVisualStates/Shade"));
    table.Run(0.4);
    EXPECT_FALSE(table.Find("MulliganWin") || table.Find("MulliganCardVisualStates/Shade"));
}

TEST(OpeningHand, NewCardsAreInTheHandAfterFourSecondsAlsoInLongFrames) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Deck = "random"}));
    BoardPlayer player(table);
    ASSERT_TRUE(player.UntilAsked());
    const std::vector<CardNetUid> old = {Hand()[0]->NetUid(), Hand()[1]->NetUid(), Hand()[2]->NetUid()};
    table.PressAt(BoardPlayer::PointOn(Hand()[0]));
    table.Press("MulliganWin/ConfirmButton");
    // A card counts as arrived when its uid is not among the old ones and its object is switched
    // on, so one that waits unseen does not count.
    const auto hasCome = [&] {
        return std::ranges::any_of(Hand(), [&](const Ref<Card3D>& card) {
            return std::ranges::count(old, card->NetUid()) == 0 && card->Object().IsActive();
        });
    };
    const auto& stage = TestTable::Board().MatchUI->MulliganController;
    double came = 0;
    // At most 400 frames of a twelfth of a second, about 33 seconds, so a phase that never ends
    // fails the test instead of hanging it.
    for (int frame = 0; frame < 400 && !stage->IsPhaseEnded(); frame++) {
        table.Step(1.0 / 12);
        // Zero means not yet, so only the first frame in which a new card is seen sets the time.
        if (hasCome() && !came)
            came = GameTime::ExactNow();
    }
    ASSERT_TRUE(came && stage->IsPhaseEnded());
    // The tolerance of 0.4 seconds is nearly five of these long frames. The time must not grow
    // with the length of a frame.
    EXPECT_NEAR(GameTime::ExactNow() - came, 4, 0.4);
}
