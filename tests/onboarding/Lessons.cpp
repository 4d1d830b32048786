/*
 * Plays matches on a test table and checks which onboarding hints and arrows come up, what takes
 * them away and which moves they hold back. The Lesson fixture hosts the match in its table and
 * acts through its player, while the free-standing cases build both themselves because they need a
 * seed, decks or other options. A case brings the match to some turn, makes a move, then asks
 * Reads, Confirms, Hints or ArrowCount what is on the screen. Order matters: the match has to be
 * asking the player before a move is tried, so waits stand between moves and checks.
 */
#include "cards/hangers/CardHangers.h"
#include "match/hud/LaneTooltip.h"
#include "match/hud/MatchUI.h"
#include "menu/hints/DoinkerManager.h"
#include "menu/hints/TutorialTextBoxManager.h"
#include "onboarding/match/ScenarioOnboardingState.h"
#include "tests/onboarding/Newcomer.h"
#include "tests/support/app/BoardPlayer.h"
#include "tests/support/app/ScreenSizes.h"
#include "tests/support/app/TestTable.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/neighbours/Tutorial.h"
#include "ui/windows/DrawOrder.h"

using namespace Newcomer;

namespace {

using Side = PlayerControllerType;

// Nothing takes a press there.
constexpr Vector2 EmptyPlace(300, 100);
// The second player has the ring.
constexpr int32_t SeedToGoSecond = 2;
// Names the hints about the ring and about prophecies.
constexpr const char* WithBothHints = "smugglers_quay";

// Whoever lacks a single step counts as new. No match asks for this one.
GameOptions OfNewPlayer() {
    return Lacking({Flag::HasSeenRankedBonus});
}

// Creatures and the button that ends the turn.
void ExpectBoardInSight() {
    // Everything is compared as screen rectangles, since hints, button and cards are different
    // kinds of objects. Without a hint on the screen the loop checks nothing and passes, so
    // callers first make sure that one is up.
    const Rect endTurn = ScreenRects::Of(Rectangle::Of(*TestTable::Board().MatchUI->EndTurnButton));
    for (const Ref<TutorialTextBox>& box : SceneObject::FindAll<TutorialTextBox>()) {
        const Rect hint = ScreenRects::Of(Rectangle::Of(*box));
        EXPECT_FALSE(ScreenRects::Overlap(hint, endTurn));
        for (Side side : BothPlayers) {
            for (const auto& lane :
                 TestTable::Board().FindAllLanes<IClientGameZone>(GameZoneName::CreatureBoard, side)) {
                // The mesh of the card's base stands for the whole card; whatever sticks out
                // beyond it isn't measured.
                for (const Ref<Card3D>& card : lane->AllCards())
                    EXPECT_FALSE(ScreenRects::Overlap(hint, *ScreenRects::Of(*card->CardUI->CardBaseMeshRenderer)));
            }
        }
    }
}

// Keeps one match and the player who acts in it. An ASSERT inside one of the void helpers leaves
// just that helper: the failure is recorded, but the body of the test goes on after the call.
class Lesson : public testing::Test {
protected:
    // Returns at the first question of the match. In kitchen_table and second_lesson that is the
    // mulligan, so those tests call player.Mulligan() next; the tests of first_lesson go on with
    // the cards at once.
    void Begin(const char* scenario) {
        ASSERT_TRUE(table.Begin({.Scenario = scenario}));
        ASSERT_TRUE(player.UntilAsked());
    }
    // Looked up anew at each call, so after a card has been played it gives the next one. The hand
    // must not be empty.
    static Ref<Card3D> InHand() { return TestTable::Cards(GameZoneName::Hand).at(0); }
    static Ref<Card3D> Creature(Side side) { return TestTable::Cards(GameZoneName::CreatureBoard, side).at(0); }
    // Takes the first enemy creature with a Taunt value above 0. The result of the search is
    // dereferenced at once, so a guard has to be on the opponent's side when this is called.
    static Ref<Card3D> Guard() {
        auto enemies = TestTable::Cards(GameZoneName::CreatureBoard, Side::Opponent);
        auto guards = [](const auto& card) { return card->ClientCard->GetAttributeValue(AttributeType::Taunt) > 0; };
        return *std::ranges::find_if(enemies, guards);
    }
    static Ref<Card3D> Oda() { return TestTable::Cards(GameZoneName::AvatarBoard, Side::Opponent).at(0); }

    // Presses the button and checks nothing afterwards, so that a test can look at the refusal
    // which the press brings up.
    void TryToEndTurn() {
        ASSERT_TRUE(player.UntilAsked());
        table.Press(&TestTable::Board().MatchUI->EndTurnButton->Object());
    }
    // Makes the gesture of an attack without asking whether it took place. Tests use it for
    // targets that the lesson refuses, such as an enemy creature in the second turn.
    void TryToAttack(const Ref<Card3D>& attacker, const Ref<Card3D>& target) {
        ASSERT_TRUE(player.UntilAsked());
        Carry(table, BoardPlayer::PointOn(attacker), BoardPlayer::PointOn(target));
        Drop(table, BoardPlayer::PointOn(target));
    }
    // Before the player may act.
    void DropAsTurnBegins(const std::function<Ref<Card3D>()>& card, const std::function<Vector2()>& place) {
        // Either condition ends the wait. The turn can already be the player's before the match
        // asks for a move, and that early moment is the one wanted. Card and place come as
        // functions because they are looked up after this wait, when the hand and the board stand
        // as they will be used.
        ASSERT_TRUE(table.Until([&] { return table.IsAsked() || TestTable::Board().IsLocalPlayersTurn(); }, 40));
        Carry(table, BoardPlayer::PointOn(card()), place());
        Drop(table, place());
    }
    // Leaves one own creature on the board and the turn handed over. It doesn't wait for the
    // second turn; the caller does, through a hint or a move.
    void PlayFirstTurn() {
        Begin("first_lesson");
        player.Play(InHand());
        player.EndTurn();
    }

    explicit Lesson(const GameOptions& options = {}) : table(options) {}

    TestTable table;
    // Built from the table, so it has to be declared after it: members are constructed in the
    // order of their declaration.
    BoardPlayer player{table};
};

// The screen size has to be known when the table is constructed, so it goes through the
// constructor. GoogleTest makes GetParam available that early.
struct LessonOnDevices : Lesson, testing::WithParamInterface<ScreenSize> {
    LessonOnDevices() : Lesson(GetParam().Options()) {}
};
// With the prefix left empty and the device as suffix, a case is called
// LessonOnDevices.AttacksAreTaughtTurnByTurn/SmallPhone. GoogleTest wants these suffixes to be
// unique and made of letters, digits and underscores.
INSTANTIATE_TEST_SUITE_P(, LessonOnDevices, testing::Values(SizeNamed("Desktop"), SizeNamed("SmallPhone")),
                         [](const auto& info) { return std::string(info.param.Name); });

}  // namespace

TEST_F(Lesson, TheFirstTurnDoesNotEndBeforeACardIsPlayed) {
    Begin("first_lesson");
    ASSERT_TRUE(Reads(table, "play_first_card"));
    TryToEndTurn();
    ASSERT_TRUE(Reads(table, "play_before_ending"));
    // Nothing is pressed here: the refusal has to go by itself within the limit, and the task it
    // interrupted has to be left as the sole hint.
    EXPECT_TRUE(table.Until([] { return Hints() == Names{"play_first_card"}; }, 3));
    EXPECT_TRUE(TestTable::Board().IsLocalPlayersTurn());
}

TEST_F(Lesson, HintsFollowTheFirstCardFromTheHandToItsLane) {
    Begin("first_lesson");
    ASSERT_TRUE(Reads(table, "play_first_card"));
    // At the card and where it belongs.
    EXPECT_TRUE(table.Until([] { return ArrowCount() == 2; }));
    const Vector2 lane = BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE) + Vector2(200, 0);
    Carry(table, BoardPlayer::PointOn(InHand()), lane);
    // Carry doesn't let go, so the card is still held. That alone moves the lesson on from the
    // hand to the lane, and one of the two arrows goes.
    ASSERT_TRUE(Reads(table, "drop_in_lane"));
    EXPECT_EQ(ArrowCount(), 1u);
    // Back into the hand.
    Carry(table, lane, BoardPlayer::PointOn(TestTable::Cards(GameZoneName::Hand).at(2)));
    // Letting go over the third card of the hand counts as taking the card back. The lesson
    // returns to its first step with both arrows, and doesn't keep the hint for the lane beside
    // it.
    Drop(table, BoardPlayer::PointOn(TestTable::Cards(GameZoneName::Hand).at(2)));
    ASSERT_TRUE(Reads(table, "play_first_card"));
    EXPECT_EQ(Hints(), Names{"play_first_card"});
    EXPECT_EQ(ArrowCount(), 2u);
    Carry(table, BoardPlayer::PointOn(InHand()), lane);
    ASSERT_TRUE(Reads(table, "drop_in_lane"));
    EXPECT_EQ(Hints(), Names{"drop_in_lane"});
    // No Carry leads back to the hand this time; the drop itself names a place there. The card has
    // to be playable right afterwards.
    Drop(table, BoardPlayer::PointOn(TestTable::Cards(GameZoneName::Hand).at(2)));
    player.Play(InHand());
    // Asked before the next hint is waited for, so that a hint for the lane which outlives the
    // played card is noticed.
    EXPECT_EQ(Hints(), Names{});
    ASSERT_TRUE(Reads(table, "end_first_turn"));
    EXPECT_EQ(Hints(), Names{"end_first_turn"});
    EXPECT_EQ(ArrowCount(), 1u);
    player.EndTurn();
    EXPECT_EQ(Hints(), Names{});
    EXPECT_EQ(ArrowCount(), 0u);
}

TEST_F(Lesson, ItsBoxesLieOverThoseOfACardAndUnderTheRulesOfALane) {
    PlayFirstTurn();
    ASSERT_TRUE(Reads(table, "first_attack"));
    // Places are compared below a common ancestor, the parent of the lesson's box, and the greater
    // one counts as in front. The help has to be active as well, or the order would say nothing
    // about what the player sees.
    auto isInFront = [](const SceneObject& help) {
        const SceneObject& lesson = TutorialTextBoxManager::Instance()->Object();
        EXPECT_TRUE(help.IsActive());
        return DrawOrder::PlaceOf(help, lesson.Parent().Get()) > DrawOrder::PlaceOf(lesson, lesson.Parent().Get());
    };
    // A phone shows help under a finger that stays down, so the touch begins here and isn't ended;
    // a mouse only has to rest there.
    auto pointAt = [&](const TestClient::Place& place) {
        if (table.IsPhone())
            table.Touch(place, TouchPhase::Began);
        else
            table.MoveMouse(place);
    };
    pointAt(BoardPlayer::PointOn(InHand()));
    table.Run(1);
    EXPECT_FALSE(isInFront(SceneObject::FindAll<CardHangers>().at(0)->Object()));
    table.Look("CardBoxes");
    // The box hangs over the left lane's sign only.
    for (const Ref<LaneTooltipTrigger>& sign : SceneObject::FindAll<LaneTooltipTrigger>()) {
        // Lifts the finger that the card or the sign before has left down, so that the next touch
        // is a new one. It is lifted at the empty place, where nothing can take it for a press.
        if (table.IsPhone())
            table.Touch(EmptyPlace, TouchPhase::Ended);
        pointAt(sign);
        table.Run(1.5);
        const Ref<LaneTooltip> rules = SceneObject::FindAll<LaneTooltip>().at(0);
        EXPECT_TRUE(isInFront(rules->Object()));
        const float heightOfSign = ScreenRects::Of(Rectangle::Of(*sign)).Centre().y;
        // Tells the two lanes apart: an anchored x below 0 belongs to the left one.
        const bool isOnTheLeft = Rectangle::Of(*sign).AnchoredPosition().x < 0;
        // Comparing two truth values checks both sides in one line: the centre of the rules must
        // have the smaller y at the left sign and must not have it at the right one.
        if (!table.IsPhone())
            EXPECT_EQ(ScreenRects::Of(Rectangle::Of(*rules)).Centre().y < heightOfSign, isOnTheLeft);
        table.Look(isOnTheLeft ? "LaneRules" : "LaneRulesOnTheRight");
    }
}

// Goes from the second turn to the fourth. In each the forbidden move is tried, the refusal is
// read, and then the move that the lesson wants is made.
TEST_P(LessonOnDevices, AttacksAreTaughtTurnByTurn) {
    PlayFirstTurn();
    ASSERT_TRUE(Reads(table, "first_attack"));
    TryToEndTurn();
    ASSERT_TRUE(Reads(table, "attack_before_ending"));
    ExpectBoardInSight();
    table.Run(2);
    TryToAttack(Creature(Side::Player), Creature(Side::Opponent));
    ASSERT_TRUE(Reads(table, "opponent_first"));
    ExpectBoardInSight();
    // The refusal joins the task and doesn't replace it, and it brings no arrow of its own: the
    // one counted here is all there is.
    EXPECT_EQ(Hints(), (Names{"attack_opponent", "opponent_first"}));
    EXPECT_EQ(ArrowCount(), 1u);
    table.Run(10);
    // After the wait and a press beside everything the refusal is gone, while the task stays until
    // the attack is made.
    table.PressAt(EmptyPlace);
    EXPECT_EQ(Hints(), Names{"attack_opponent"});
    player.Aim(Creature(Side::Player), Oda());
    ASSERT_TRUE(Reads(table, "finish_turn"));
    ExpectBoardInSight();
    // The same button is refused for another reason now. The attack is done, so the card that
    // hasn't been played holds the turn back, not attack_before_ending.
    TryToEndTurn();
    ASSERT_TRUE(Reads(table, "play_before_ending"));
    table.Run(10);
    EXPECT_EQ(Hints(), Names{"finish_turn"});
    player.Play(InHand());
    ASSERT_TRUE(Reads(table, "end_first_turn"));
    ExpectBoardInSight();
    EXPECT_EQ(Hints(), Names{"end_first_turn"});
    player.EndTurn();

    ASSERT_TRUE(Reads(table, "guards_first"));
    // This hint wants a confirmation: neither a long wait nor a press elsewhere ends it, and the
    // enlarged card stays locked on the screen.
    table.Run(20);
    table.PressAt(EmptyPlace);
    EXPECT_TRUE(TestTable::Board().IsInspectionLocked);
    const Ref<SceneObject> enlarged = TestTable::Board().InspectionCard->GetComponent<Card3D>()->VisualsHolder;
    {
        // The cover lasts as long as this object, so the end of the block takes it away. Meanwhile
        // the enlarged card has to hide, or it would show through the loading screen.
        const LoadingScreenRequest cover("Test", {.IsImmediate = true});
        table.Run(0.1);
        EXPECT_FALSE(enlarged->IsActive());
    }
    EXPECT_TRUE(table.Until([&] { return enlarged->IsActive(); }));
    // Asked at the moment the card is back: it may not return before the cover has gone
    // completely.
    EXPECT_EQ(LoadingScreenManager::Opacity(), 0);
    // The first Escape hides the enlarged card and the second brings it back. Neither may count as
    // the confirmation, which Confirms still has to find below.
    Journey::Escape(table);
    EXPECT_TRUE(table.Until([&] { return !enlarged->IsActive(); }));
    Journey::Escape(table);
    EXPECT_TRUE(table.Until([&] { return enlarged->IsActive(); }));
    ASSERT_TRUE(Confirms(table, "guards_first"));
    EXPECT_FALSE(TestTable::Board().InspectionCard->IsActive());
    player.Aim(TestTable::Cards(GameZoneName::CreatureBoard).at(1), Guard());
    player.Play(InHand());
    player.EndTurn();

    ASSERT_TRUE(Confirms(table, "creatures_fight"));
    player.Aim(Creature(Side::Player), Guard());
    // The lesson of this turn is about fighting creatures, so an attack on the opponent is
    // answered with creature_first.
    TryToAttack(TestTable::Cards(GameZoneName::CreatureBoard).at(1), Oda());
    EXPECT_TRUE(Reads(table, "creature_first"));
}

TEST_F(Lesson, WhoeverHasPlayedBeforeTheAttackOnlyHasToEndTheTurn) {
    PlayFirstTurn();
    // Fetched before another card is played, so that the attacker is surely the creature of the
    // first turn.
    const Ref<Card3D> novice = Creature(Side::Player);
    player.Play(InHand());
    player.Aim(novice, Oda());
    // Steps follow what has been done and not a fixed order. With the card played before the
    // attack nothing is left to finish, so finish_turn is passed over.
    ASSERT_TRUE(Reads(table, "end_first_turn"));
    EXPECT_EQ(Hints(), Names{"end_first_turn"});
    player.EndTurn();
    EXPECT_EQ(Hints(), Names{});
}

TEST_F(Lesson, WhoeverEndsATurnBeforeItsHintComesIsNotAskedToEndIt) {
    Begin("first_lesson");
    player.Play(InHand());
    // Pressed directly after the card, without waiting for end_first_turn. That hint would belong
    // to a turn which is over, so it may not turn up beside first_attack.
    table.Press(&TestTable::Board().MatchUI->EndTurnButton->Object());
    ASSERT_TRUE(Reads(table, "first_attack"));
    EXPECT_EQ(std::ranges::count(Hints(), "end_first_turn"), 0);
}

TEST_F(Lesson, AsksForTheFirstCardAlsoWhenItWasDroppedTooEarly) {
    // Begin of the fixture would wait until the player is asked, which is too late for a drop that
    // comes too early.
    ASSERT_TRUE(table.Begin({.Scenario = "first_lesson"}));
    DropAsTurnBegins(InHand, [] { return BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE); });
    ASSERT_TRUE(player.UntilAsked());
    // The early drop must not count as the first card: the lesson still asks for it, and goes on
    // as usual once it is played.
    EXPECT_EQ(Hints(), Names{"play_first_card"});
    player.Play(InHand());
    ASSERT_TRUE(player.UntilAsked());
    EXPECT_EQ(Hints(), Names{"end_first_turn"});
}

TEST_F(Lesson, TheFirstRuneThatBreaksIsExplained) {
    PlayFirstTurn();
    player.Aim(Creature(Side::Player), Oda());
    player.Play(InHand());
    player.EndTurn();
    ASSERT_TRUE(Confirms(table, "guards_first"));
    // The guard is dealt with first, since it stands before the opponent. The two blows that
    // follow come on top of the attack from the second turn, and together they have to break a
    // rune.
    player.Aim(table.Put("kettle_ram"), Guard());
    for (int i = 0; i < 2; i++)
        player.Aim(table.Put("kettle_ram"), Oda());
    EXPECT_TRUE(Confirms(table, "rune_broken"));
}

TEST_F(Lesson, TheFirstHandStandsStillWhileItIsToldWhoBegins) {
    // The match is begun without the fixture's wait, which would run past the banner that tells
    // who begins.
    ASSERT_TRUE(table.Begin({.Scenario = "first_lesson"}) && table.Press("_buttonConfirm"));
    ASSERT_TRUE(table.Until([&] { return static_cast<bool>(table.Find("TurnBanner")); }));
    table.Run(1);
    const Vector2 first = BoardPlayer::PointOn(InHand());
    ASSERT_TRUE(player.UntilAsked());
    // The place is compared exactly, so even a small shift of the hand between the banner and the
    // first move fails the test.
    EXPECT_EQ(BoardPlayer::PointOn(InHand()), first);
}

TEST_F(Lesson, OwnRunesBreakWithoutTheWordsForTheOpponents) {
    Begin("first_lesson");
    const Ref<Card3D> portrait = TestTable::Cards(GameZoneName::AvatarBoard).at(0);
    bool isTold = false;
    // The fourth of five breaks.
    while (portrait->ClientCard->CurrentHealth > 10) {
        table.Pass();
        ASSERT_TRUE(table.Until(
            [&] {
                // Gathered inside the condition of the wait, which is asked again and again, so a
                // hint that comes and goes during the opponent's turn is caught too.
                isTold |= std::ranges::count(Hints(), "rune_broken") > 0;
                return table.IsAsked();
            },
            60));
    }
    EXPECT_FALSE(isTold);
}

TEST_F(Lesson, TurnsAreCountedOnAfterALostConnection) {
    PlayFirstTurn();
    ASSERT_TRUE(player.UntilAsked());
    table.CutConnection();
    ASSERT_TRUE(table.UntilAsked());
    // The refusal tells which turn the lesson believes in. A count begun anew would answer as in
    // the first turn, with play_before_ending.
    TryToEndTurn();
    ASSERT_TRUE(Reads(table, "attack_before_ending"));

    // The third turn has no restriction.
    table.Pass();
    ASSERT_TRUE(Confirms(table, "guards_first"));
    player.EndTurn();
    EXPECT_TRUE(Reads(table, "creatures_fight"));
}

TEST_F(Lesson, HintOfTheMomentComesBackInARestartedClient) {
    PlayFirstTurn();
    player.Aim(Creature(Side::Player), Oda());
    ASSERT_TRUE(Reads(table, "finish_turn"));
    // A new client learns of its scenario only from the host.
    TestTable::Board().SetScenarioId(0);
    table.CutConnection();
    ASSERT_TRUE(table.UntilAsked());
    // This step lies in the middle of a turn, so the number of the turn isn't enough to find it
    // again: the attack already made has to count as well.
    ASSERT_TRUE(Reads(table, "finish_turn"));
    EXPECT_EQ(Hints(), Names{"finish_turn"});
}

TEST_F(Lesson, HidingAHintIsAnotherMessageThanShowingIt) {
    Begin("kitchen_table");
    const UniqueResourceReference runes{UniqueResourceId::FromName("runes").Id};
    // The first argument names the hint to show and the second the one to hide; an empty reference
    // stands for neither. Both messages carry the same id here, so they have to be told apart by
    // their position.
    ScenarioOnboardingState::Instance()->ReceiveDoinkerData(runes, {});
    EXPECT_EQ(Hints(), Names{"runes"});
    ScenarioOnboardingState::Instance()->ReceiveDoinkerData({}, runes);
    EXPECT_EQ(Hints(), Names{});
    ScenarioOnboardingState::Instance()->ReceiveDoinkerData(runes, {});
    EXPECT_EQ(Hints(), Names{}) << "Each message counts once.";
}

TEST_F(Lesson, TheMatchWaitsForAConfirmationThatAnOpenWindowStillHides) {
    Begin("kitchen_table");
    player.Mulligan();
    ASSERT_TRUE(player.UntilAsked());
    Journey::Escape(table);
    table.Run(1);
    // The message arrives while the window opened by Escape is still there. The hint is held back,
    // yet the match already counts as waiting for it; otherwise play could go on behind the
    // window.
    ScenarioOnboardingState::Instance()->ReceiveDoinkerData({UniqueResourceId::FromName("runes").Id}, {});
    table.Run(1);
    EXPECT_EQ(Hints(), Names{});
    EXPECT_TRUE(Tutorial::Get().HasConfirmBoxVisible());
    Journey::Escape(table);
    EXPECT_TRUE(Confirms(table, "runes"));
    EXPECT_FALSE(Tutorial::Get().HasConfirmBoxVisible());
}

TEST_F(Lesson, WhatMustBeConfirmedPutsACardThatHangsOnTheMouseBackIntoTheHand) {
    Begin("kitchen_table");
    player.Mulligan();
    ASSERT_TRUE(player.UntilAsked());
    // Plenty of mana, so that the cost of a card can't be what keeps it from being played at the
    // end.
    table.SetAttribute(Side::Player, AttributeType::Mana, 12);
    ASSERT_TRUE(player.UntilAsked());
    const Vector2 lane = BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE);
    table.MoveMouse(BoardPlayer::PointOn(InHand()));
    // The card is picked up by a press and then follows the bare pointer, unlike Carry and Drop,
    // which the other tests use.
    table.PressAt(BoardPlayer::PointOn(InHand()));
    table.MoveMouse(lane);
    ScenarioOnboardingState::Instance()->ReceiveDoinkerData({UniqueResourceId::FromName("runes").Id}, {});
    // Counted once the message is there. The same number after the confirmation shows that
    // confirming over the lane hasn't played the card.
    const size_t held = TestTable::Cards(GameZoneName::Hand).size();
    EXPECT_TRUE(Confirms(table, "runes"));
    table.Run(2);
    EXPECT_EQ(TestTable::Cards(GameZoneName::Hand).size(), held);
    player.Play(InHand());
    EXPECT_TRUE(table.Until([] { return !TestTable::Cards(GameZoneName::CreatureBoard).empty(); }));
}

TEST_F(Lesson, SecondOneTellsOfLanesAndRunes) {
    Begin("second_lesson");
    player.Mulligan();
    // One hint belongs to each turn, so each is confirmed before the turn ends and the next one
    // can come.
    for (const char* hint : {"two_lanes", "shadow_lane", "runes"}) {
        ASSERT_TRUE(Confirms(table, hint));
        player.EndTurn();
    }
}

TEST_F(Lesson, ATurnThatWasEndedTooEarlyGoesOnWhenThereIsSomethingToRead) {
    Begin("second_lesson");
    player.Mulligan();
    ASSERT_TRUE(Confirms(table, "two_lanes"));
    player.EndTurn();
    const Ref<Button> endTurn = TestTable::Board().MatchUI->EndTurnButton;
    // The button has to be seen going off first. Without this wait the next one could be met at
    // once, still in the turn that was just ended.
    ASSERT_TRUE(table.Until([&] { return !endTurn->IsInteractable(); }));
    ASSERT_TRUE(table.Until([&] { return endTurn->IsInteractable(); }, 60));
    // Pressed as soon as the button works again, ahead of the hint for this turn. The wait after
    // the confirmation gives that press time to end the turn, which it may not do.
    table.PressAt(endTurn);
    EXPECT_TRUE(Confirms(table, "shadow_lane"));
    table.Run(6);
    EXPECT_TRUE(TestTable::Board().IsLocalPlayersTurn());
}

TEST(Prophecy, IsExplainedWhenItIsFirstMet) {
    TestTable table(OfNewPlayer());
    ASSERT_TRUE(table.Begin({.Seed = SeedToGoSecond,
                             .Scenario = WithBothHints,
                             .Deck = "standing_stone",
                             .OpponentDeck = "standing_stone"}));
    BoardPlayer player(table);
    player.Mulligan();
    ASSERT_TRUE(player.UntilAsked());
    for (int i = 0; i < 3; i++)
        table.Put("kettle_ram");
    // Laid on top of the opponent's deck so that the broken rune brings up a card with a prophecy.
    table.PutOnDeck("oracles_cat", Side::Opponent);
    // The third blow breaks a rune.
    for (size_t i = 0; i < 3; i++)
        player.Aim(TestTable::Cards(GameZoneName::CreatureBoard).at(i),
                   TestTable::Cards(GameZoneName::AvatarBoard, Side::Opponent).at(0));
    EXPECT_TRUE(Reads(table, "prophecy"));
    EXPECT_FALSE(DoinkerManager::IsLearnt("prophecy")) << "The opponent may play it before anybody has read that.";
}

TEST(Prophecy, WaitsUntilItsExplanationIsRead) {
    for (const char* device : {"Desktop", "SmallPhone"}) {
        SCOPED_TRACE(device);
        GameOptions options = SizeNamed(device).Options();
        // Screen size and missing flags come from two sets of options; taking over just Prepare
        // keeps the size.
        options.Prepare = OfNewPlayer().Prepare;
        TestTable table(options);
        ASSERT_TRUE(
            table.Begin({.Scenario = WithBothHints, .Deck = "standing_stone", .OpponentDeck = "standing_stone"}));
        BoardPlayer player(table);
        player.Mulligan();
        ASSERT_TRUE(player.UntilAsked());
        // The giant strikes during the opponent's turn, and the card laid on the player's own deck
        // is the prophecy that this brings.
        table.Put("clock_giant", Side::Opponent);
        table.PutOnDeck("oracles_cat");
        player.EndTurn();
        ASSERT_TRUE(player.UntilAsked() && Reads(table, "prophecy"));
        table.Run(2);
        table.PressAt(EmptyPlace);
        EXPECT_TRUE(Confirms(table, "prophecy"));
        // Counted after the confirmation. A hand that grows shows that the prophecy has waited and
        // can still be taken.
        const size_t held = TestTable::Cards(GameZoneName::Hand).size();
        player.TakeToHand(TestTable::Cards(GameZoneName::Prophecy).at(0));
        EXPECT_TRUE(table.Until([&] { return TestTable::Cards(GameZoneName::Hand).size() > held; }, 5));
    }
}

TEST(Hints, AskNothingOfWhoeverWatches) {
    // One scenario brings hints for whoever is new, the other the lesson itself; a spectator may
    // get neither.
    for (const char* scenario : {WithBothHints, "first_lesson"}) {
        TestTable table(OfNewPlayer());
        ASSERT_TRUE(table.Begin({.Seed = SeedToGoSecond,
                                 .Scenario = scenario,
                                 .Deck = "tallow_monk",
                                 .OpponentDeck = "standing_stone",
                                 .IsWatched = true}));
        table.AreOthersPaused = true;
        ASSERT_TRUE(table.Watch() && table.PlayToTurn(1));
        table.Run(2);
        EXPECT_EQ(Hints(), Names{}) << scenario;

        const Ref<Card3D> card = TestTable::Cards(GameZoneName::Hand).at(0);
        // Stands for the watched player dragging a card. For the one who plays, holding a card
        // brings drop_in_lane, so this is where a spectator could be mistaken for the player.
        auto drag = std::make_shared<CcgRpc::InputVisualization>();
        drag->set_type(CcgRpc::INPUT_INSTANT_DRAG);
        drag->set_card_net_uid(card->NetUid().Id);
        table.Opponent().InputVisualizations.push_back(drag);
        // The board must have taken over the drag first, or the empty list of hints would prove
        // nothing.
        ASSERT_TRUE(
            table.Until([&] { return TestTable::Board().ActiveInputVisualizations[Side::Player].Card == card; }));
        table.Run(1);
        EXPECT_EQ(Hints(), Names{}) << scenario << ", while the player holds a card";
    }
}

TEST(MagicaRing, IsExplainedUntilItWasUsed) {
    TestTable table(OfNewPlayer());
    ASSERT_TRUE(table.Begin(
        {.Seed = SeedToGoSecond, .Scenario = WithBothHints, .Deck = "tallow_monk", .OpponentDeck = "standing_stone"}));
    BoardPlayer player(table);
    player.Mulligan();
    ASSERT_TRUE(player.UntilAsked() && Reads(table, "magica_ring"));
    table.Run(10);
    // On phones it covers places for creatures, and goes by itself.
    EXPECT_EQ(Hints(), table.IsPhone() ? Names{} : Names{"magica_ring"});
    player.EndTurn();
    EXPECT_EQ(Hints(), Names{});

    ASSERT_TRUE(player.UntilAsked());
    table.Give("ram_chaplain");
    // The ring wasn't used in the turn before, so its hint comes once more. After USE_RING it has
    // to stay away, even with another new card in hand.
    ASSERT_TRUE(Reads(table, "magica_ring"));
    CcgRpc::Decision ring;
    ring.set_type(CcgRpc::USE_RING);
    player.CarryOut(ring);
    EXPECT_TRUE(table.Until([] { return Hints().empty(); }));
    ASSERT_TRUE(player.UntilAsked());
    player.EndTurn();

    ASSERT_TRUE(player.UntilAsked());
    table.Give("watchfire_captain");
    table.Run(2);
    EXPECT_EQ(Hints(), Names{});
}

TEST(MagicaRing, IsExplainedBesideTheCreatures) {
    for (const char* device : {"SquareDesktop", "Desktop", "SmallPhone"}) {
        SCOPED_TRACE(device);
        GameOptions options = SizeNamed(device).Options();
        options.Prepare = OfNewPlayer().Prepare;
        TestTable table(options);
        // The checks below go by options.IsPhone, so a table that turned out as the other kind of
        // device is passed over.
        if (table.IsPhone() != options.IsPhone)
            continue;
        ASSERT_TRUE(table.Begin({.Seed = SeedToGoSecond,
                                 .Scenario = WithBothHints,
                                 .Deck = "tallow_monk",
                                 .OpponentDeck = "standing_stone"}));
        BoardPlayer player(table);
        player.Mulligan();
        ASSERT_TRUE(player.UntilAsked() && Reads(table, "magica_ring"));
        // The opponent has one on the left already.
        for (Side side : BothPlayers) {
            // Puts three creatures on lane 0 and four on lane 1 for each player. With the one that
            // the opponent has already, that side stands at four and four.
            for (int lane : {0, 1, 0, 1, 0, 1, 1})
                table.Put("moss_pup", side, lane);
        }
        // A phone has no room there.
        if (options.IsPhone) {
            table.PressAt(EmptyPlace);
            EXPECT_TRUE(table.Until([] { return Hints().empty(); }, 2));
        } else {
            EXPECT_EQ(Hints(), Names{"magica_ring"});
            ExpectBoardInSight();
        }
    }
}

TEST_F(Lesson, HintAtALaneThatTheBoardLacksIsNoted) {
    Begin("first_lesson");
    ScenarioOnboardingState::Instance()->ReceiveDoinkerData({UniqueResourceId::FromName("shadow_lane").Id}, {});
    // A hint without a target on this board ends in a line of the log, and the match goes on.
    EXPECT_TRUE(table.HasLogged("needs to implement TargetTransform for TargetType:LanePlayerRight"));
}
