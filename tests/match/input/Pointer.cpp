/*
 * Plays cards, attacks and presses controls with the mouse and with a finger, and checks where
 * cards end up, what the error line says and whether anything was sent. InputTable supplies the
 * match and the gestures: Hold leaves the button down over a point, Drop lets go there, and
 * UntilAsked waits until the host has dealt with the result. An unchanged ListRevision is the
 * proof that a gesture sent no answer. Tests named Pointer run once for the mouse and once for
 * touch; those named Finger use the layout of a phone. Long frames are imitated by queueing events
 * through InputEvents without a step between them.
 */
#include "cards/ScreenRects.h"
#include "engine/input/InputEvents.h"
#include "engine/ui/Button.h"
#include "match/board/targeting/Raycasts.h"
#include "match/hud/prompts/ErrorMessageController.h"
#include "match/hud/speech/UserEmotesWin.h"
#include "tests/match/input/InputTable.h"
#include "tests/match/input/WildPresses.h"
#include "ui/PlatformUtils.h"
#include "ui/neighbours/Tutorial.h"

using enum GameZoneName;
using enum InputErrorType;
using Side = InputTable::Side;

namespace {

// Searches all the history a connection has received, so it tells whether the emote really reached
// that player and not only whether it was sent.
bool HasHeard(const LocalConnection& player, UserEmoteType emote) {
    for (const auto& history : player.HistoryMessages) {
        for (const CcgRpc::HistoryItem& item : history->queue()) {
            if (item.type() == CcgRpc::INPUT_INSTANT_EMOTE &&
                item.input_visualization().emote_type() == static_cast<int32_t>(emote))
                return true;
        }
    }
    return false;
}

}  // namespace

TEST(Mouse, EscapePutsADraggedCardBackAndOpensTheOptions) {
    InputTable table;
    const auto ram = table.Give("kettle_ram");
    const Vector2 left = BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE);

    // The button is still down over the lane when Escape comes, so the key meets a drag in
    // progress.
    table.Hold(ram, left);
    table.TakePicture("Drag");
    table.PressKey(Key::Escape);
    // The release comes over a lane where the card could be played, but the drag is already over
    // and nothing may happen.
    table.ReleaseMouse(left);
    table.Run(0.5);
    EXPECT_EQ(ram.Zone(), Hand);
    EXPECT_TRUE(table.See(InputTable::Options));
}

TEST(Mouse, AClickedCardIsCarriedUntilTheNextClick) {
    InputTable table;
    const auto pup = table.Give("moss_pup");
    table.MoveMouse(pup.Point());
    table.Run(0.3);
    table.TakePicture("HandPreview");
    table.Click(pup.Point());
    table.MoveMouse(BoardPlayer::PointOn(CcgRpc::OTHER_RIGHT_LANE));
    table.Run(0.5);
    // No button is down here: the click alone took the card, and it follows the pointer.
    EXPECT_EQ(table.State(), InputStateType::Dragging);
    table.Click(BoardPlayer::PointOn(CcgRpc::OTHER_RIGHT_LANE));
    BoardPlayer(table).UntilAsked();
    // The click was on the opponent's right lane, yet the card lands in the player's own right
    // one, which has index 1.
    EXPECT_TRUE(table.Holds("moss_pup", CreatureBoard, Side::Player, 1));
}

TEST(Mouse, ACreatureIsDraggedToWhatItAttacks) {
    InputTable table;
    BoardPlayer player(table);
    // This creature can attack in the turn it is played, so no turn has to pass.
    const auto ram = table.Give("kettle_ram");
    player.Play(ram);
    player.UntilAsked();
    table.Hold(ram, table.Avatar(Side::Opponent).Point());
    table.TakePicture("Attack");
    table.ReleaseMouse(table.Avatar(Side::Opponent).Point());
    player.UntilAsked();
    // The avatar starts at 30, and the blow takes 2.
    EXPECT_EQ(table.Avatar(Side::Opponent)->CurrentHealth, 28);
}

TEST(Pointer, ADragThatTheLessonRefusesEndsInNoAttack) {
    // Refuses each drag that would aim, and counts how often it was asked.
    struct StrictLesson : Tutorial {
        int Refusals = 0;
        bool TryBoardStartTargetingDrag(const CcgRpc::CardCommandList&) override {
            Refusals++;
            return false;
        }
    };
    for (bool isTouch : {false, true}) {
        SCOPED_TRACE(isTouch);
        InputTable table(InputTable::Quiet(), isTouch);
        BoardPlayer player(table);
        const auto ram = table.Give("kettle_ram");
        player.Play(ram);
        player.UntilAsked();
        const Vector2 from = ram.Point(), target = table.Avatar(Side::Opponent).Point();
        // Noted after the creature has been played, so that a later difference can only come from
        // the drag.
        const uint32_t list = table.ListRevision();
        // Put in place after the card was played, so that the lesson judges only the drag under
        // test.
        Tutorial::Replaced<StrictLesson> lesson;
        if (isTouch) {
            table.Touch(from, TouchPhase::Began);
            table.Run(0.1);
            table.Touch(target, TouchPhase::Moved);
            table.Run(0.3);
            table.Touch(target, TouchPhase::Ended);
        } else {
            table.Drop(ram, target);
        }
        table.Run(0.5);
        EXPECT_EQ(table.ListRevision(), list);
        // Asked exactly once: a refused drag that goes on over several frames may neither try
        // again nor turn into an attack on release.
        EXPECT_EQ(lesson.Refusals, 1);
    }
}

TEST(Mouse, ACreatureThatMayAttackUsesItsAbilityWhenItIsClicked) {
    InputTable table;
    // The click comes first because both rounds share the table: it must leave the avatar at 30,
    // and the drag then brings it to 28.
    for (bool isClicked : {true, false}) {
        // Each round has its own creature, since the one before has used up its ability or its
        // attack.
        const auto digger = table.Put("tireless_digger");
        // Charge lets the creature attack in the turn it comes, so that both the attack and the
        // ability are offered.
        table.SetAttribute(digger, AttributeType::Charge, 1);
        BoardPlayer(table).UntilAsked();
        ASSERT_TRUE(Has(BoardPlayer::Input().StateOf(digger.Uid), CardCommand::Attack));
        table.MoveMouse(digger.Point());
        table.Run(0.3);
        if (isClicked)
            table.Click(digger.Point());
        else
            table.Drop(digger, table.Avatar(Side::Opponent).Point());
        BoardPlayer(table).UntilAsked();
        // The ability is spent by the click and still there after the attack, which shows that
        // only one of the two was used.
        EXPECT_EQ(Has(BoardPlayer::Input().StateOf(digger.Uid), CardCommand::ActiveAbility), !isClicked);
        EXPECT_EQ(table.Avatar(Side::Opponent)->CurrentHealth, isClicked ? 30 : 28);
    }
}

TEST(Pointer, CreaturesCloseTheirGapsSoSlowlyThatTheNextPressHits) {
    for (bool isTouch : {false, true}) {
        SCOPED_TRACE(isTouch);
        InputTable table(InputTable::Quiet(), isTouch);
        const auto ram = table.Put("kettle_ram");
        const auto dying = table.Put("moss_pup", Side::Opponent), next = table.Put("moss_pup", Side::Opponent);
        // Enough to kill the target with one blow, so that a gap opens beside the next one.
        table.SetAttribute(ram, AttributeType::Attack, 9);
        const Vector2 place = next.Point();
        BoardPlayer(table).Aim(ram, dying);
        // Waits for the first movement of the neighbour, from which the reaction time below is
        // counted.
        ASSERT_TRUE(table.Until([&] { return next.Point() != place; }, 3));
        // So long a hand takes to reach what it has seen.
        table.Run(0.4);
        // In that time it may have moved by less than 25 points on the screen, so a press on its
        // old place still hits it.
        EXPECT_GT(next.Point().x, place.x - 25);
        table.Run(2);
        auto xOf = [](const Ref<Card3D>& card) { return card->Transform().Position().x; };
        EXPECT_NEAR(xOf(next), xOf(ram), 0.02) << "Each is alone in the middle of its row.";
    }
}

TEST(Mouse, ATargetStaysInItsPlaceWhileItIsAimedAt) {
    InputTable table;
    const auto first = table.Put("kettle_ram"), second = table.Put("kettle_ram");
    const auto dying = table.Put("moss_pup", Side::Opponent), target = table.Put("moss_pup", Side::Opponent);
    table.SetAttribute(first, AttributeType::Attack, 9);
    const Vector2 place = target.Point();
    table.Drop(first, dying.Point());
    // The second attack is already aimed while the first blow is under way, so the death happens
    // under a held pointer.
    table.Hold(second, place);
    // The handle finds no card any more once the creature has left the board.
    EXPECT_TRUE(table.Until([&] { return !Ref<Card3D>(dying); }, 3));
    table.Run(2);
    // Two seconds would be enough to close the gap, so an unchanged place means that the row waits
    // for the aim to end.
    EXPECT_EQ(target.Point(), place);
    table.ReleaseMouse(place);
    BoardPlayer(table).UntilAsked();
    // One health left shows that the second blow struck the creature that was aimed at.
    EXPECT_EQ(target->CurrentHealth, 1);
}

TEST(Mouse, TheHandStandsStillOnceACardIsLetGo) {
    InputTable table;
    // The first and the last card are never played. They stand at the two ends, and their places
    // show any shift of the hand between them.
    const auto first = table.Give("moss_pup"), pup = table.Give("moss_pup"), drawing = table.Give("lamp_cartographer"),
               storm = table.Give("storm_call"), dart = table.Give("nettle_dart"), last = table.Give("moss_pup");
    const auto target = table.Put("kettle_ram", Side::Opponent), next = table.Put("kettle_ram", Side::Opponent, 1);
    auto places = [&] {
        auto placeOf = [](const Ref<Card3D>& card) { return card->Transform().Position(); };
        return std::pair(placeOf(first), placeOf(last));
    };
    const Vector2 lane = BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE);
    for (const auto& [card, on] :
         {std::pair(pup, lane), {drawing, lane}, {storm, target.Point()}, {dart, next.Point()}}) {
        // Refilled in each round, so that no play fails for want of mana.
        table.SetAttribute(Side::Player, AttributeType::Mana, 12);
        table.Hold(card, on);
        // The hand has time to close the gap while the card is still held, so nothing is left to
        // move after the release.
        table.Run(1);
        const auto before = places();
        const Ref<Card3D> held = card;
        // A held card may keep its raised preview only if the last card stands more than a quarter
        // of a width to its right, where it stays uncovered.
        EXPECT_TRUE(!held->UseHalfHandPreview || before.second.x - held->Transform().Position().x > Card3D::Width / 4)
            << "a raised card would cover the next one";
        table.ReleaseMouse(on);
        BoardPlayer(table).UntilAsked();
        table.Run(1);
        EXPECT_NE(card.Zone(), Hand);
        // Compared exactly: even the card that draws another may not shift either end.
        EXPECT_EQ(places(), before);
    }
}

TEST(Mouse, TheHandStandsStillWhileTwoPlaysInARowDrawCards) {
    // The first card that is drawn comes before the second one is let go, or afterwards.
    for (double secondsHeld : {2, 0}) {
        SCOPED_TRACE(secondsHeld);
        InputTable table;
        const auto one = table.Give("lamp_cartographer"), another = table.Give("lamp_cartographer");
        const auto last = table.Give("moss_pup");
        const Vector2 lane = BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE);
        BoardPlayer(table).UntilAsked();
        // The second card is taken at once, while the first play is still being carried out.
        table.Drop(one, lane);
        table.Hold(another, lane);
        table.Run(secondsHeld);
        auto placeOfLast = [&] { return Ref<Card3D>(last)->Transform().Position().x; };
        const float place = placeOfLast();
        table.ReleaseMouse(lane);
        float farthest = 0;
        // The condition also takes the measurements: it runs again and again until the second
        // creature has landed and the player is asked, keeping the greatest distance seen. A hand
        // that jumps and comes back would therefore be noticed too.
        table.Until([&] {
            farthest = std::max(farthest, std::abs(placeOfLast() - place));
            return another.Zone() == CreatureBoard && table.IsAsked();
        });
        // A twentieth of a card's width is the most the last card may stray.
        EXPECT_LT(farthest, Card3D::Width / 20);
    }
}

TEST(Mouse, ACreatureCanBeAttackedAgainWhileABlowPushesIt) {
    InputTable table;
    // The longer its way, the farther a blow pushes.
    const auto first = table.Put("kettle_ram"), second = table.Put("kettle_ram");
    // Fills both rows, so that the first attacker and the stump, which is put down last, stand far
    // apart.
    for (int i = 0; i < 2; i++) {
        table.Put("kettle_ram");
        table.Put("moss_pup", Side::Opponent);
    }
    table.Put("moss_pup", Side::Opponent);
    const auto stump = table.Put("old_stump", Side::Opponent);
    const Ref<Card3D> target = stump;
    const Vector3 place = target->Transform().Position();
    table.Drop(first, stump.Point());
    table.Hold(second, stump.Point());
    // Waits until the blow has pushed the target clearly away from its place, which is the moment
    // the second attack has to hit it.
    ASSERT_TRUE(table.Until([&] { return Distance(target->Transform().Position(), place) > 1.2f; }, 2));
    // The point is asked for again, because the creature is not where it was when the drag began.
    table.ReleaseMouse(stump.Point());
    BoardPlayer(table).UntilAsked();
    // Two health left means that both blows landed.
    EXPECT_EQ(stump->CurrentHealth, 2);
}

TEST(Pointer, ACreatureIsTakenThoughADrawnCardFliesOverIt) {
    for (bool isTouch : {false, true}) {
        SCOPED_TRACE(isTouch);
        InputTable table(InputTable::Quiet(), isTouch);
        const auto courier = table.Put("otter_courier");
        std::vector<InputTable::Card> rams;
        for (int i = 0; i < 3; i++)
            rams.push_back(table.Put("kettle_ram", Side::Player, 1));
        // Lets the courier attack at once. Its blow is what brings a new card flying over the
        // board.
        table.SetAttribute(courier, AttributeType::Charge, 1);
        table.Run(1);
        BoardPlayer player(table);
        player.Aim(courier, table.Avatar(Side::Opponent));
        Vector2 place;
        // Besides answering, it leaves in place the point of the creature it found covered, and
        // the press below uses that point.
        auto isOneCovered = [&] {
            const std::vector<Ref<Card3D>> hand = table.Cards(Hand);
            return std::ranges::any_of(rams, [&](const InputTable::Card& ram) {
                place = Vector2(table.Board().InputCamera->WorldToScreen(Ref<Card3D>(ram)->Transform().Position()));
                // A hit among the cards of the hand at the creature's own point means that a drawn
                // card lies over it at this moment.
                return static_cast<bool>(CardCast(table.Board(), place, 100).FindCard(hand));
            });
        };
        ASSERT_TRUE(table.Until(isOneCovered, 5));
        const Vector2 enemy = table.Avatar(Side::Opponent).Point();
        // No time passes between the check and the press, or the card would have flown on.
        if (isTouch) {
            table.Touch(place, TouchPhase::Began);
            table.Touch(enemy, TouchPhase::Moved);
            table.Touch(enemy, TouchPhase::Ended);
        } else {
            table.PressMouse(place);
            table.MoveMouse(enemy);
            table.ReleaseMouse(enemy);
        }
        player.UntilAsked();
        // From 30 the courier takes 2 and the ram, taken from under the card, takes 2 more. Had
        // the flying card caught the press, 28 would be left.
        EXPECT_EQ(table.Avatar(Side::Opponent)->CurrentHealth, 26);
    }
}

TEST(Mouse, CardIsTakenWhereItWasPressedHoweverLongTheFrame) {
    InputTable table;
    const auto ram = table.Put("kettle_ram");
    const Vector2 lane = BoardPlayer::PointOn(CcgRpc::MY_RIGHT_LANE);
    // The pointer rests on a lane, a creature or the avatar before the press, since what lay under
    // it last must not decide what is taken.
    for (const Vector2 before : {lane, ram.Point(), InputTable::Avatar(Side::Player).Point()}) {
        const auto pup = table.Give("moss_pup");
        table.MoveMouse(before);
        table.Run(0.3);
        // Queued without a frame of its own, so the pointer may already be over the lane when the
        // press is dealt with. The card must be looked for where the button went down.
        InputEvents::Add({.Kind = InputKind::MouseDown, .Position = pup.Point()});
        table.MoveMouse(lane);
        table.MoveMouse(lane);
        table.ReleaseMouse(lane);
        BoardPlayer(table).UntilAsked();
        EXPECT_EQ(pup.Zone(), CreatureBoard);
    }
}

TEST(Mouse, ControlTakesThePressAndGivesTheCarriedCardBack) {
    InputTable table;
    const auto action = table.Give("light_fingers");
    MatchUI& hud = *table.Board().MatchUI;
    const struct {
        InputTable::Place Control;
        std::function<bool()> HasAnswered;
    } controls[] = {
        // Only a choice from the deck switches it on.
        {table.Find("_myInfoPanel/_deckBtn"), [] { return true; }},
        {hud.GraveyardButtons[Side::Player], [&] { return hud.GetCardListPickerActive(); }},
        {table.Find("ButtonMenuOpen"), [&] { return static_cast<bool>(table.Find(InputTable::Options)); }},
        {hud.EndTurnButton, [&] { return !table.Board().IsLocalPlayersTurn(); }},
    };
    // Each round carries the card to a control and clicks there. The control has to answer, and
    // the card has to be in the hand again instead of being played. The button that ends the turn
    // comes last, because the other rounds need the player's turn.
    for (const auto& [control, hasAnswered] : controls) {
        table.MoveMouse(action.Point());
        table.Run(0.3);
        table.Click(action.Point());
        table.MoveMouse(BoardPlayer::PointOn(CcgRpc::OTHER_RIGHT_LANE));
        table.Run(0.3);
        ASSERT_EQ(table.State(), InputStateType::Dragging);
        // The card lies over the control before that is pressed.
        table.MoveMouse(control);
        table.Run(0.3);
        table.Click(control);
        table.Run(0.5);
        EXPECT_TRUE(hasAnswered());
        EXPECT_EQ(action.Zone(), Hand);
        // Closes what the control has opened, so that the next round can take the card again.
        if (hud.GetCardListPickerActive())
            table.Click(control);
        if (table.Find(InputTable::Options))
            table.PressKey(Key::Escape);
        table.Run(0.5);
    }
}

TEST(Mouse, AnotherWindowThatComesToTheFrontPlaysNoCard) {
    for (bool isTouch : {false, true}) {
        SCOPED_TRACE(isTouch);
        InputTable table(InputTable::Quiet(), isTouch);
        const auto pup = table.Give("moss_pup");
        const Vector2 left = BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE), from = pup.Point();
        if (isTouch) {
            table.Touch(from, TouchPhase::Began);
            // Fourteen small steps, the last of them exactly on the lane, so the finger leaves the
            // hand as in a real drag.
            for (int i = 1; i <= 14; i++)
                table.Touch(Lerp(from, left, static_cast<float>(i) / 14), TouchPhase::Moved);
        } else {
            table.Hold(pup, left);
        }
        ASSERT_EQ(table.State(), InputStateType::Dragging);
        // The focus is lost while the card is over a lane where letting go would play it.
        InputEvents::SetFocus(false);
        table.Run(1);
        EXPECT_EQ(pup.Zone(), Hand);
        EXPECT_NE(table.State(), InputStateType::Dragging);
        // Given back because the next round, and whatever runs afterwards, needs a window with the
        // focus.
        InputEvents::SetFocus(true);
    }
}

TEST(Mouse, LaneTakesACardThatIsDroppedOnItsSign) {
    InputTable table;
    if (PlatformUtils::IsMobileLayout())
        GTEST_SKIP() << "There the signs stand beside the lanes.";
    const auto pup = table.Give("moss_pup");
    // The sign is known by its place in the world and has to be turned into a point on the screen
    // before the pointer can go there.
    const Vector3 sign =
        table.Board().LaneTypes.GetLaneIconPosition(ClientGameZonePosition::Left, IconPositionType::Default);
    table.Drop(pup, Vector2(table.Board().InputCamera->WorldToScreen(sign)));
    BoardPlayer(table).UntilAsked();
    EXPECT_TRUE(table.Holds("moss_pup", CreatureBoard));
}

TEST(Pointer, ASupportIsPlayedOverTheLanesAndNotBelowThem) {
    for (bool isTouch : {false, true}) {
        SCOPED_TRACE(isTouch);
        InputTable table(InputTable::Quiet(), isTouch);
        const Ref<IClientGameZone> supports = table.Board().FindLane(SupportBoard, Side::Player);
        const auto glass = table.Give("weather_glass");
        // The row in which the support will lie is not where it is dropped: even its first free
        // position there refuses the card.
        table.Drag(glass.Point(),
                   Vector2(table.Board().InputCamera->WorldToScreen(supports->FindCardPositionAtIndex(0))));
        BoardPlayer(table).UntilAsked();
        EXPECT_EQ(glass.Zone(), Hand);
        // Over a lane the same card is played, though it then goes to the row of supports and not
        // into the lane.
        table.Drag(glass.Point(), BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE));
        BoardPlayer(table).UntilAsked();
        EXPECT_EQ(glass.Zone(), SupportBoard);
    }
}

TEST(Mouse, SignOfALaneFlaresWhenItsRulesKeepTheCardOut) {
    MatchOptions match = InputTable::Quiet();
    // The rules of the right lane in this scenario keep the card out, while the left one takes it.
    match.Scenario = "bellward_siege";
    InputTable table(match);
    const auto pup = table.Give("moss_pup");
    auto isFlaring = [&] { return static_cast<bool>(table.Find("Markings/Right/Type/Flare")); };
    table.Hold(pup, BoardPlayer::PointOn(CcgRpc::MY_RIGHT_LANE));
    EXPECT_TRUE(isFlaring());
    table.TakePicture("LaneRefusesCard");
    table.MoveMouse(BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE));
    // Gives the flare time to fade before it is looked for.
    table.Run(1);
    EXPECT_FALSE(isFlaring());
    table.TakePicture("LaneTakesCard");
    table.MoveMouse(BoardPlayer::PointOn(CcgRpc::MY_RIGHT_LANE));
    // Let go over the lane that refuses it, the card has to return to the hand.
    table.ReleaseMouse(BoardPlayer::PointOn(CcgRpc::MY_RIGHT_LANE));
    table.Run(0.5);
    EXPECT_EQ(pup.Zone(), Hand);
}

TEST(Mouse, EachRefusalTellsItsReasonAndSendsNothing) {
    InputTable table;
    BoardPlayer player(table);
    // Each card stands for one reason: ram may attack, spent has attacked already, pup came this
    // turn and must wait, stone costs too much, and hidden stands in the other lane.
    const auto ram = table.Give("kettle_ram"), spent = table.Give("kettle_ram"), pup = table.Give("moss_pup");
    const auto stone = table.Give("standing_stone"), hidden = table.Give("kettle_ram");
    player.Play(ram);
    player.Play(pup);
    player.Play(spent);
    // Attacks before the guard is on the board, which would otherwise have to be attacked first.
    player.Aim(spent, table.Avatar(Side::Opponent));
    player.Play(hidden, CcgRpc::MY_RIGHT_LANE);
    table.UntilAsked();
    const auto guard = table.Put("lamp_novice", Side::Opponent), covered = table.Put("moss_pup", Side::Opponent, 1);
    // Lowered only now, after the plays above, so that the stone is out of reach.
    table.SetAttribute(Side::Player, AttributeType::Mana, 1);
    table.SetAttribute(covered, AttributeType::Cover, 1);

    const struct {
        InputTable::Card Card, Target;
        InputErrorType Reason;
    } refusals[] = {
        {stone, guard, IET_NotEnoughMana},
        {pup, guard, IET_FirstTurnNoAttack},
        {spent, guard, IET_OutOfAttacks},
        {ram, pup, IET_NotValidTarget},
        {ram, table.Avatar(Side::Opponent), IET_MustAttackTaunts},
        {hidden, covered, IET_CannotAttackCover},
        {hidden, guard, IET_CannotAttackOtherLane},
    };
    // All seven drops are compared with this one number: a refusal is decided here and never
    // becomes an answer to the host.
    const uint32_t list = table.ListRevision();
    for (const auto& [card, target, reason] : refusals) {
        table.Drop(card, target.Point());
        EXPECT_EQ(table.TextOf("errorText"), Localized(ErrorMessageController::GetErrorKey(reason)));
    }
    table.Look("ErrorLine");
    // The line goes away by itself within four seconds.
    EXPECT_TRUE(table.Until([&] { return !table.Find("errorText"); }, 4));
    EXPECT_EQ(table.ListRevision(), list);

    // A guard out of reach doesn't change what comes first.
    table.Drop(ram, table.Put("lamp_novice", Side::Opponent, 1).Point());
    EXPECT_EQ(table.TextOf("errorText"), Localized(ErrorMessageController::GetErrorKey(IET_MustAttackTaunts)));
}

TEST(Mouse, ACardThatCannotBePlayedSaysSo) {
    InputTable table;
    const auto pup = table.Give("moss_pup"), ink = table.Give("spilled_ink"), ladle = table.Give("iron_ladle");
    auto expectRefusal = [&](const InputTable::Card& card) {
        table.Drop(card, BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE));
        EXPECT_EQ(table.TextOf("errorText"), Localized(ErrorMessageController::GetErrorKey(IET_GenericCannotPlayCard)));
    };
    // There is mana enough, and no creature is on the board, so the general reason is given and
    // not the one about mana.
    expectRefusal(ink);
    expectRefusal(ladle);
    const auto officer = table.Put("customs_officer", Side::Opponent);
    // One more than the card costs, so that the rule applies to it.
    table.SetAttribute(officer, AttributeType::PreventOpponentManaPlay,
                       pup->GetAttributeValue(AttributeType::ManaCost) + 1);
    table.SetAttribute(table.Avatar(Side::Player), AttributeType::ExtraManaPlayRules, 1);
    // The pup is an ordinary play elsewhere, so this refusal comes from the attributes set above.
    expectRefusal(pup);
}

TEST(Mouse, NobodyAttacksWhileTheOpponentDecides) {
    InputTable table;
    BoardPlayer player(table);
    std::vector<InputTable::Card> rams;
    // Three creatures bring the opponent down to a rune, and the fourth is kept for the attack
    // during their decision.
    for (int i = 0; i < 4; i++)
        rams.push_back(table.Put("kettle_ram"));
    table.PutOnDeck("oracles_cat", Side::Opponent);
    // The third blow breaks a rune.
    for (int i = 0; i < 3; i++)
        player.Aim(rams[i], table.Avatar(Side::Opponent));
    // The card from the broken rune has to be answered by the opponent first, and this is the time
    // in which the player must not act.
    ASSERT_TRUE(table.Until([] { return TestTable::Board().CommandOffer.IsOpponentDeciding(); }));
    table.Drop(rams[3], table.Avatar(Side::Opponent).Point());
    ASSERT_TRUE(player.UntilAsked());
    const int health = table.Avatar(Side::Opponent)->CurrentHealth;
    // The same creature attacks again. Had the earlier drop counted, its attack would be spent and
    // the health would stay as it was noted just before.
    player.Aim(rams[3], table.Avatar(Side::Opponent));
    ASSERT_TRUE(player.UntilAsked());
    EXPECT_EQ(table.Avatar(Side::Opponent)->CurrentHealth, health - 2);
}

TEST(Mouse, WildPressesNeverBreakAMatch) {
    TestTable table;
    // The match and the presses both use seed 3, so a failure can be repeated.
    ASSERT_TRUE(table.Begin({.Seed = 3, .Deck = "random", .OpponentDeck = "random"}));
    RandomIntegerGenerator chance(3);
    BoardPlayer(table).Mulligan();
    for (int turn = 0; turn < 8; turn++) {
        // Up to 250 presses in each of at most eight turns, with an early end when the game is
        // over.
        for (int i = 0; i < 250 && !table.Host().IsGameOver(); i++)
            PressWildly(table, chance);
        table.UntilShown();
        // If no further question comes there is no turn left to pass.
        if (!table.UntilAsked())
            break;
        table.Pass();
    }
    // Words from the log that appear when an answer did not fit what was offered. No press,
    // however odd, may cause one.
    for (const char* complaint : {"does not offer", "answered list", "another player acts"})
        EXPECT_FALSE(table.HasLogged(complaint)) << complaint;
}

TEST(Finger, BetweenTwoCardsOfTheHandTakesOne) {
    PhoneInputTable table;
    const auto hand = table.Cards(Hand);
    // The middle of one side of a card on the screen: -1 is its left edge and 1 its right one,
    // measured as half a width from the centre in the card's own space.
    auto edge = [&](size_t card, float side) {
        const Vector3 inWorld = hand[card]->Transform().ToWorld({side * Card3D::Width / 2, 0, 0});
        return Vector2(table.Board().InputCamera->WorldToScreen(inWorld));
    };
    // Makes sure that a real gap lies between the two cards, or the touch would simply hit one of
    // them.
    ASSERT_GT(edge(1, -1).x, edge(0, 1).x + 2);
    table.Touch(Lerp(edge(0, 1), edge(1, -1), 0.5f), TouchPhase::Began);
    table.Run(0.4);
    EXPECT_EQ(table.State(), InputStateType::HandFocus);
}

TEST(Finger, ReadsWhatWentWrongBesideAnEnlargedCard) {
    PhoneInputTable table;
    const auto guard = table.Put("lamp_novice", Side::Opponent);
    // Shown directly, without a failed attack, as only the place of the line matters here.
    ErrorMessageController::Instance()->DisplayErrorMessage(IET_MustAttackTaunts);
    table.Touch(guard.Point(), TouchPhase::Began);
    table.Run(1);
    const Ref<Card3D> enlarged = table.Board().FindEnlargedCard();
    ASSERT_TRUE(enlarged);
    // The enlarged card must leave the line readable, so their rectangles may not touch.
    EXPECT_FALSE(ScreenRects::Overlap(*ScreenRects::Of(*enlarged->CardUI->CardBaseMeshRenderer),
                                      ScreenRects::Of(Rectangle::Of(table.Find("ErrorLine/TextHolder")->Transform()))));
}

TEST(Finger, SlidesAlongTheHandPullsACardUpAndGivesItBack) {
    PhoneInputTable table;
    const InputTable::Card first{table.Cards(Hand).front()->NetUid()}, ram = table.Give("kettle_ram");
    // The goal has the height of the first card, so the slide is purely sideways and is not taken
    // for pulling a card out.
    const Vector2 from = first.Point(), to{ram.Point().x, from.y}, up{0, 40};
    table.Touch(from, TouchPhase::Began);
    table.Run(0.1);
    for (int i = 1; i <= 10; i++)
        table.Touch(Lerp(from, to, static_cast<float>(i) / 10), TouchPhase::Moved);
    table.Run(0.4);
    EXPECT_EQ(table.State(), InputStateType::HandFocus);
    // The card under the finger is the one shown, not the one where the touch began.
    EXPECT_EQ(table.Board().LastInspectionID, ram.Uid.Id);
    table.TakePicture("FingerOnHand");

    // Eight steps of 40 points straight up, 320 in all, pull the card out of the hand.
    for (int i = 1; i <= 8; i++)
        table.Touch(to + up * static_cast<float>(i), TouchPhase::Moved);
    EXPECT_EQ(table.State(), InputStateType::Dragging);
    // Back at the height of the hand the drag ends while the finger is still down, so lifting it
    // there plays nothing.
    table.Touch(to, TouchPhase::Moved);
    EXPECT_NE(table.State(), InputStateType::Dragging);
    table.Touch(to, TouchPhase::Ended);
    table.Run(0.5);
    EXPECT_EQ(ram.Zone(), Hand);
}

TEST(Finger, FlicksACardThroughLongFrames) {
    PhoneInputTable table;
    const Vector2 lane = BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE);
    // The second round leaves out the movement as well, so the finger is seen only where it came
    // down and where it lifted.
    for (bool isOneFrame : {false, true}) {
        const auto pup = table.Give("moss_pup");
        // The touch is queued without a step, so its beginning shares a frame with what follows.
        InputEvents::Add({.Kind = InputKind::TouchChanged, .Position = pup.Point(), .Phase = TouchPhase::Began});
        if (!isOneFrame)
            table.Touch(lane, TouchPhase::Moved);
        table.Touch(lane, TouchPhase::Ended);
        BoardPlayer(table).UntilAsked();
        EXPECT_EQ(pup.Zone(), CreatureBoard);
    }
}

TEST(Finger, PlaysACardThatIsDroppedBeforeTheTurnEndsInOneLongFrame) {
    PhoneInputTable table;
    const auto pup = table.Give("moss_pup");
    table.Run(1);
    const Vector2 lane = BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE);
    table.Touch(pup.Point(), TouchPhase::Began);
    table.Touch(lane, TouchPhase::Moved);
    table.Run(0.2);
    const Vector2 button = TestClient::Place(table.Board().MatchUI->EndTurnButton).Position;
    // Letting the card go and the whole press of the button are queued together. They must be
    // handled in this order, or the turn would end before the card is played.
    for (auto [place, phase] :
         {std::pair{lane, TouchPhase::Ended}, {button, TouchPhase::Began}, {button, TouchPhase::Ended}})
        InputEvents::Add({.Kind = InputKind::TouchChanged, .Position = place, .Phase = phase});
    table.Step();
    table.Run(1);
    EXPECT_EQ(pup.Zone(), CreatureBoard);
}

TEST(Finger, HoldingShowsACardAndTappingUsesIt) {
    PhoneInputTable table;
    const auto cellar = table.Put("smugglers_cellar");
    const uint32_t list = table.ListRevision();
    table.Touch(cellar.Point(), TouchPhase::Began);
    // Long enough to count as holding, so the card is shown and lifting the finger afterwards does
    // not use it.
    table.Run(0.6);
    EXPECT_EQ(table.Board().LastInspectionID, cellar.Uid.Id);
    table.Touch(cellar.Point(), TouchPhase::Ended);
    table.Run(0.2);
    EXPECT_EQ(table.ListRevision(), list);
    table.Tap(cellar.Point());
    table.Run(0.2);
    // A short tap at the same point is answered with a new list, so the card could have been used
    // all along.
    EXPECT_NE(table.ListRevision(), list);
}

TEST(Finger, ReadsWhyACreatureCannotActOnlyOnceItLifts) {
    PhoneInputTable table;
    const auto pup = table.Give("moss_pup");
    BoardPlayer(table).Play(pup);
    BoardPlayer(table).UntilAsked();
    // The cancelled touch comes first: an error line left by the other round might still be in
    // sight and spoil its check.
    for (TouchPhase end : {TouchPhase::Cancelled, TouchPhase::Ended}) {
        table.Touch(pup.Point(), TouchPhase::Began);
        table.Run(0.2);
        table.Touch(pup.Point(), end);
        table.Run(0.2);
        // The creature was played this turn and cannot act. The reason is told when the finger
        // lifts, but not when the touch is broken off.
        EXPECT_EQ(static_cast<bool>(table.Find("errorText")), end == TouchPhase::Ended);
    }
}

TEST(Finger, TappingTheAvatarOpensEmotesOverTheBoardAndOverAPile) {
    MatchOptions match = InputTable::Quiet();
    // Emotes need somebody on the other side who can receive them.
    match.IsOpponentHuman = true;
    match.MatchType = MatchType::Multi;
    PhoneInputTable table(match);
    const auto cellar = table.Put("smugglers_cellar");
    const uint32_t list = table.ListRevision();

    // A tap beside the emotes only closes them.
    const Vector2 onCellar = cellar.Point(), onAvatar = table.Avatar(Side::Player).Point();
    const auto& emotes = table.Board().MatchUI->UserEmotesWin;
    table.Tap(onAvatar);
    table.Run(0.5);
    EXPECT_TRUE(emotes->EmoteUi_IsShowing());
    // The creature lies under this tap, but the tap is spent on closing the emotes, so the list
    // stays the same.
    table.Tap(onCellar);
    table.Run(0.5);
    EXPECT_FALSE(emotes->EmoteUi_IsShowing());
    EXPECT_EQ(table.ListRevision(), list);

    // Also over an open pile.
    table.AreOthersPaused = true;
    table.Press("_myInfoPanel/Pile");
    table.Tap(onAvatar);
    table.Look("EmotesByTouch");
    // A fingertip may miss it by a hair.
    const Rect hello = ScreenRects::Of(Rectangle::Of(*table.Find("Hello")->GetComponent<Button>()));
    // Ten points beyond the edge of the button, which still has to count as a hit.
    table.Tap(Vector2(hello.Centre().x, hello.Max().y + 10));
    // Asks the opponent's own history, so the emote must have travelled through the host.
    EXPECT_TRUE(table.Until([&] { return HasHeard(table.Opponent(), UserEmoteType::Hello); }, 1));
    table.Run(0.5);
    EXPECT_FALSE(emotes->EmoteUi_IsShowing());

    // The pile is closed so that the next tap reaches the board again.
    table.Board().MatchUI->SetCardListPickerActive(false);
    table.Run(0.5);
    table.Tap(onCellar);
    table.Run(0.2);
    // Now the same tap uses the card, which shows that the earlier one was held back only by the
    // open emotes.
    EXPECT_NE(table.ListRevision(), list);
}
