/*
 * Plays cards that ask for a target, a payment or a free place, and checks how the client shows
 * the question and takes the answer. InputTable sets up the cards and moves mouse, finger and
 * clock, while BoardPlayer plays, aims, picks and declines as a person would. Most tests follow
 * one order: put the cards in place, play one, wait until the client has settled or asks, then
 * answer and compare. Those waits matter, because a press made too early may be ignored. Several
 * tests end by expecting an empty list from Differences.
 */
#include <cstring>

#include "cards/ScreenRects.h"
#include "cards/hangers/CardHangers.h"
#include "engine/draw/Camera.h"
#include "engine/draw/MeshRenderer.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Pointer.h"
#include "match/board/players/Board3DUI.h"
#include "match/board/players/MagicaRing.h"
#include "match/protocol/HistoryUtilities.h"
#include "tests/match/input/InputTable.h"
#include "ui/PlatformUtils.h"

using enum GameZoneName;
using Side = InputTable::Side;

// Counts creature lanes whose glow is at full strength. The comparison with 1 is exact, so a glow
// that is still fading in or out doesn't count, nor does a lane without a Glow child.
static int64_t CountLitLanes() {
    return std::ranges::count_if(InputTable::Board().ClientGameZones, [](const Ref<IClientGameZone>& zone) {
        const Ref<SceneObject> glow =
            zone->GameZoneName() == CreatureBoard ? zone->Object().FindChild("Glow") : nullptr;
        return glow && glow->GetComponent<MeshRenderer>()->OwnMaterial()->Float("_alpha") == 1;
    });
}

// The same card is played twice: the first goes without a target, the second hits the enemy. Both
// must end up on the board, so declining gives up the effect and not the creature.
TEST(Targets, AnOptionalOneMayBeDeclined) {
    InputTable table;
    BoardPlayer player(table);
    const auto enemy = table.Put("moss_pup", Side::Opponent);
    const auto first = table.Give("moonlit_poacher"), second = table.Give("moonlit_poacher");
    player.Play(first);
    player.UntilAsked();
    table.MoveMouse(enemy.Point());
    table.TakePicture("Target");
    EXPECT_EQ(table.TextOf("_localizedSmallText"), Localized("selection.prompts.chooseTarget"));
    player.Decline();
    player.Play(second);
    player.Pick(enemy);
    player.UntilAsked();
    EXPECT_EQ(enemy->CurrentHealth, 2);
    EXPECT_EQ(table.Cards(CreatureBoard).size(), 2);
}

// The first press comes about 0.3 seconds after the button appears and must leave the question
// open. The same press one second later closes it.
TEST(Targets, ADeclineThatHasJustComeUnderTheHandTakesNoPress) {
    InputTable table;
    table.Put("moss_pup", Side::Opponent);
    table.Drop(table.Give("moonlit_poacher"), BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE));
    ASSERT_TRUE(table.See("_cancelButtonSmall", 2));
    table.Run(0.3);
    table.PressAt(table.Find("_cancelButtonSmall"));
    table.Run(1);
    ASSERT_TRUE(table.Find("SmallLayout"));
    table.PressAt(table.Find("_cancelButtonSmall"));
    EXPECT_TRUE(table.Until([&] { return !table.Find("SmallLayout"); }, 3));
}

TEST(Targets, EnlargedCardStandsOverItsTarget) {
    InputTable table;
    if (PlatformUtils::IsMobileLayout())
        GTEST_SKIP() << "There it stands beside it.";
    const auto enemy = table.Put("dawnward_stag", Side::Opponent);
    BoardPlayer(table).Play(table.Give("moonlit_poacher"));
    ASSERT_TRUE(table.See("SmallLayout"));
    table.MoveMouse(enemy.Point());
    table.Run(2);
    table.TakePicture("TargetEnlarged");
    const Ref<Card3D> enlarged = table.Board().FindEnlargedCard();
    ASSERT_TRUE(enlarged);
    EXPECT_TRUE(ScreenRects::Overlap(*ScreenRects::Of(*enlarged->CardUI->CardBaseMeshRenderer),
                                     *ScreenRects::Of(*Ref<Card3D>(enemy)->CardUI->CardBaseMeshRenderer)));
    // The camera with the lower order draws first, so the question is drawn over the enlarged
    // card.
    EXPECT_LT(table.Board().OrthoInputCamera->Order(), table.Board().UICamera->Order())
        << "it would cover the question";
    EXPECT_TRUE(SceneObject::FindAll<CardHangers>().at(0)->CoveredArea());
}

TEST(Targets, AFingerSeesTheTargetThatItHoldsAlsoAcrossFromAFullLane) {
    PhoneInputTable table;
    const auto held = table.Put("moss_pup", Side::Opponent);
    // With the held one this makes seven creatures. Four of them stand in lane 1, which is as many
    // as the FullLane tests need to fill a lane.
    for (int lane : {0, 0, 1, 1, 1, 1})
        table.Put("moss_pup", Side::Opponent, lane);
    BoardPlayer(table).Play(table.Give("moonlit_poacher"));
    ASSERT_TRUE(table.See("SmallLayout"));
    table.Touch(held.Point(), TouchPhase::Began);
    table.Run(2);
    table.TakePicture("HeldTarget");
    const Ref<Card3D> enlarged = table.Board().FindEnlargedCard();
    ASSERT_TRUE(enlarged);
    // The reverse of the test with the mouse above: here the enlarged card must leave the target
    // under the finger visible.
    EXPECT_FALSE(ScreenRects::Overlap(*ScreenRects::Of(*enlarged->CardUI->CardBaseMeshRenderer),
                                      *ScreenRects::Of(*Ref<Card3D>(held)->CardUI->CardBaseMeshRenderer)));
}

// On a phone the question fades to 0 while the target is held and returns to 1 once the finger
// slides off to another place. With a mouse it stays at 1 all the time.
TEST(Targets, TheQuestionMakesWayForTheEnlargedCardOnPhonesOnly) {
    for (bool isPhone : {false, true}) {
        InputTable table(InputTable::Quiet(), isPhone);
        const auto enemy = table.Put("moss_pup", Side::Opponent, isPhone ? 1 : 0);
        BoardPlayer(table).Play(table.Give("moonlit_poacher"));
        ASSERT_TRUE(table.See("SmallLayout"));
        if (isPhone)
            table.Touch(enemy.Point(), TouchPhase::Began);
        else
            table.MoveMouse(enemy.Point());
        table.Run(2);
        table.TakePicture("TargetAndQuestion");
        const CanvasGroup& question = *table.Find("SmallLayout")->GetComponent<CanvasGroup>();
        EXPECT_EQ(question.Alpha(), isPhone ? 0 : 1);
        if (isPhone)
            table.Touch(BoardPlayer::PointOn(CcgRpc::MY_RIGHT_LANE), TouchPhase::Moved);
        // With a mouse nothing has moved since the last check, so this only confirms that the
        // question stays.
        table.Run(1);
        EXPECT_EQ(question.Alpha(), 1);
    }
}

// The creature is on the board before its target is known. Dropping it right on the enemy picks a
// place for it but not the target, which still has to be pressed afterwards.
TEST(Targets, ACreatureThatNeedsOneEntersAtOnce) {
    InputTable table;
    const auto enemy = table.Put("moss_pup", Side::Opponent), own = table.Put("moss_pup", Side::Player, 1);
    const auto creature = table.Give("lamp_snuffer");
    table.Drop(creature, enemy.Point());
    table.UntilShown();
    EXPECT_TRUE(table.Holds("lamp_snuffer", CreatureBoard));

    // A press that slides from one target to another chooses neither.
    table.Drag(own.Point(), enemy.Point());
    EXPECT_EQ(table.State(), InputStateType::Targeting);
    BoardPlayer(table).Pick(enemy);
    table.UntilShown();
    EXPECT_EQ(enemy->CurrentHealth, 2);
}

// Once the creature stands in its lane, the question is about creatures. Pointing at an enemy, or
// at the other lane, must therefore light no lane as if the card were still being placed.
TEST(Targets, NoLaneAnswersForACreatureThatStandsInOne) {
    MatchOptions match = InputTable::Quiet();
    match.Scenario = "bellward_siege";
    InputTable table(match);
    const auto enemy = table.Put("moss_pup", Side::Opponent, 0);
    table.Drop(table.Give("lamp_snuffer"), BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE));
    table.UntilShown();
    // Without an open target question the two checks below would pass for the wrong reason.
    ASSERT_EQ(table.State(), InputStateType::Targeting);
    table.MoveMouse(enemy.Point());
    table.Run(0.2);
    EXPECT_EQ(CountLitLanes(), 0);
    table.MoveMouse(BoardPlayer::PointOn(CcgRpc::MY_RIGHT_LANE));
    table.Run(0.2);
    EXPECT_FALSE(table.Find("Markings/Right/Type/Flare"));
}

TEST(Targets, ACreatureGoesBackWhenTheTimeForItsTargetRunsOut) {
    MatchOptions match = InputTable::Quiet();
    match.IsOpponentHuman = true;
    InputTable table(match);
    table.Put("moss_pup", Side::Opponent);
    table.Put("moss_pup", Side::Player, 1);
    const auto creature = table.Give("lamp_snuffer");
    table.Drop(creature, BoardPlayer::PointOn(CcgRpc::MY_RIGHT_LANE));
    // The creature has to be seen on the board first. Otherwise the wait for the hand below could
    // be met before the card had ever left it.
    ASSERT_TRUE(table.Until([&] { return creature.Zone() == CreatureBoard; }));
    table.AreOthersPaused = true;
    // Lets the time for the answer run out at once instead of waiting for it.
    table.SetClocksForward(90);
    ASSERT_TRUE(table.Until([&] { return creature.Zone() == Hand; }));
    table.UntilShown();
    EXPECT_EQ(table.Differences(), std::vector<std::string>());
}

TEST(Targets, OnlyATapOnTheTargetCountsForAFinger) {
    PhoneInputTable table;
    const auto enemy = table.Put("moss_pup", Side::Opponent);
    const auto creature = table.Give("lamp_snuffer");
    // Draws a finger from the creature to a point in about fifty small moves, as a real drag would
    // arrive. The start is read anew on each call: the first drag begins in the hand, the second
    // where the creature now stands on the board.
    auto draw = [&](Vector2 to) {
        const Vector2 from = creature.Point();
        table.Touch(from, TouchPhase::Began);
        for (float part = 0; part <= 1; part += 0.02f)
            table.Touch(Lerp(from, to, part), TouchPhase::Moved);
        table.Touch(to, TouchPhase::Ended);
        table.UntilShown();
    };
    draw(BoardPlayer::PointOn(CcgRpc::MY_RIGHT_LANE));
    ASSERT_EQ(table.State(), InputStateType::Targeting);
    const int health = enemy->CurrentHealth;
    // This drag ends on a valid target but must not choose it. The question stays open and the
    // health unchanged until the tap that follows.
    draw(enemy.Point());
    EXPECT_EQ(table.State(), InputStateType::Targeting);
    EXPECT_EQ(enemy->CurrentHealth, health);
    table.Tap(enemy.Point());
    table.UntilShown();
    EXPECT_EQ(enemy->CurrentHealth, 2);
}

TEST(Targets, ACreatureGoesBackWhenThePlayerDoesSomethingElse) {
    MatchOptions match = InputTable::Quiet();
    match.IsOpponentHuman = true;
    match.Seed = MatchOptions::OpponentBegins;
    InputTable table(match);
    table.Put("moss_pup", Side::Opponent);
    const auto creature = table.Give("lamp_snuffer");
    // Two ways to turn away from the open question: a click on the player's own ring and a press
    // on the button that ends the turn.
    const std::function<void()> others[] = {
        [&] {
            table.Click(Vector2(table.Board().InputCamera->WorldToScreen(
                table.Board().Board3DUI->MagicaRings[Side::Player]->Transform().Position())));
        },
        [&] { table.Press(Ref<SceneObject>(&table.Board().MatchUI->EndTurnButton->Object())); }};
    // Both rounds use the same card. The second can drop it again only because the first has
    // brought it back to the hand.
    for (const auto& doSomethingElse : others) {
        table.Drop(creature, BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE));
        table.UntilShown();
        ASSERT_EQ(creature.Zone(), CreatureBoard);
        table.AreOthersPaused = true;
        doSomethingElse();
        EXPECT_TRUE(table.Until([&] { return creature.Zone() == Hand; }, 5));
        table.UntilShown();
        EXPECT_EQ(table.Differences(), std::vector<std::string>());
    }
}

// Covers both ways of aiming. Aim leads a card or a support to another card, Play leads it to a
// lane.
TEST(Targets, ItemsLanesAndAbilitiesAreAimed) {
    InputTable table;
    BoardPlayer player(table);
    const auto enemy = table.Put("bell_warden", Side::Opponent), own = table.Put("old_stump");
    const auto glass = table.Put("weather_glass"), barrel = table.Put("hail_barrel");
    table.Put("old_stump");
    const auto fire = table.Give("kitchen_fire"), ladle = table.Give("iron_ladle"), spear = table.Give("militia_spear");

    table.Hold(fire, BoardPlayer::PointOn(CcgRpc::OTHER_LEFT_LANE));
    table.TakePicture("LaneTarget");
    table.ReleaseMouse(BoardPlayer::PointOn(CcgRpc::OTHER_LEFT_LANE));
    player.Aim(glass, enemy);
    player.Play(barrel, CcgRpc::OTHER_LEFT_LANE);
    player.Aim(ladle, own);
    player.Play(spear, CcgRpc::MY_RIGHT_LANE);
    player.UntilAsked();
    EXPECT_EQ(enemy->CurrentHealth, 1);
    EXPECT_EQ(own->GetAttributeValue(AttributeType::Attack), 4);
    // The spear was played to a lane and not to a creature, yet one creature must stand there
    // afterwards.
    EXPECT_EQ(table.Cards(CreatureBoard, Side::Player, 1).size(), 1);
}

TEST(Targets, AllOfALaneIsLitForWhatHitsAllOfIt) {
    InputTable table;
    table.Put("bell_warden");
    table.Put("bell_warden");
    const auto fire = table.Give("kitchen_fire"), procession = table.Give("procession"), curfew = table.Give("curfew");
    // Holds the card over a lane, counts, and takes it back. The right click has to come before
    // the button is released, or the card would be played and be gone for the next count:
    // procession is measured twice.
    auto countLit = [&](const InputTable::Card& card, CcgRpc::BoardLaneTarget at) {
        table.Hold(card, BoardPlayer::PointOn(at));
        const auto lit = CountLitLanes();
        table.Click(BoardPlayer::PointOn(at), MouseButton::Right);
        table.ReleaseMouse(Vector2(1, 1));
        table.Run(0.5);
        return lit;
    };
    // Three reaches are told apart: kitchen_fire lights two lanes, curfew the one under the mouse,
    // and procession one as well, but none when it is held over the opponent's side.
    EXPECT_EQ(countLit(fire, CcgRpc::OTHER_LEFT_LANE), 2);
    EXPECT_EQ(countLit(curfew, CcgRpc::OTHER_LEFT_LANE), 1);
    EXPECT_EQ(countLit(procession, CcgRpc::MY_LEFT_LANE), 1);
    EXPECT_EQ(countLit(procession, CcgRpc::OTHER_LEFT_LANE), 0);
}

TEST(Targets, AnAimedActionWaitsForTheHostInItsPlace) {
    InputTable table;
    const auto stump = table.Put("old_stump", Side::Opponent);
    const auto played = table.Give("storm_in_a_bottle"), lost = table.Give("storm_in_a_bottle");
    // Height is the z of the card's visuals, so the test can tell a raised card from one that lies
    // in the hand.
    auto heightOf = [](const Ref<Card3D>& card) { return card->VisualsHolder->Transform().Position().z; };
    // Read from the second card while it still rests in the hand. It serves as the measure for
    // both.
    const float inHand = heightOf(lost);

    const Ref<Card3D> card = played;
    table.Hold(played, stump.Point());
    const float raised = heightOf(card);
    EXPECT_GT(raised, inHand + 1);
    table.ReleaseMouse(stump.Point());
    // Ends at whichever comes first, an animation or a drop of more than 0.5. If the card was
    // raised to 3, it has to fall below 2.5. The check after it then rules out the animation.
    ASSERT_TRUE(table.Until([&] { return card->Animating() || heightOf(card) < raised - 0.5; }, 1));
    EXPECT_FALSE(card->Animating());
    BoardPlayer(table).UntilAsked();

    // It may never have arrived there.
    table.Hold(lost, stump.Point());
    table.ReleaseMouse(stump.Point());
    // Cut right after the release, so no answer from the host can settle the card. It must come
    // back to the height of the hand by itself and stay active.
    GameNetworkManager::Instance()->ForceClientDisconnect = true;
    table.Run(2);
    EXPECT_TRUE(Ref<Card3D>(lost)->Object().IsActive());
    EXPECT_NEAR(heightOf(lost), inHand, 0.1);
}

TEST(Targets, AnItemIsDestroyedAtItsBearer) {
    InputTable table({.Deck = "moss_pup", .OpponentDeck = "militia_spear"});
    BoardPlayer player(table);
    // The item comes into play with a creature of the opponent, so turns are passed until there is
    // one. The limit of six turns keeps the loop from running on if none comes.
    while (table.Cards(CreatureBoard, Side::Opponent).empty() && table.TurnCount() < 6) {
        player.EndTurn();
        ASSERT_TRUE(player.UntilAsked());
    }
    table.SetAttribute(Side::Player, AttributeType::Mana, 12);
    // Fails here if the loop ended by its limit or the creature carries nothing, since the
    // comparison of sizes below would then mean little.
    ASSERT_FALSE(table.Board().Piles.ItemBoard.empty());
    const size_t items = table.Board().Piles.ItemBoard.size();
    player.Play(table.Give("scrap_smelter"));
    player.Pick(table.Cards(CreatureBoard, Side::Opponent).at(0));
    player.UntilAsked();
    EXPECT_LT(table.Board().Piles.ItemBoard.size(), items);
    EXPECT_EQ(table.Differences(), std::vector<std::string>());
}

// The mouse isn't moved after aiming. The hand must glow again at once, and a second later the
// golem under the resting mouse is inspected, so neither has to wait for a new movement.
TEST(Targets, TheHandGlowsAgainWhileTheMouseStillRestsOnTheTarget) {
    InputTable table;
    BoardPlayer player(table);
    const auto golem = table.Put("vellum_golem");
    player.Aim(table.Give("kindle"), golem);
    player.UntilAsked();
    ASSERT_EQ(table.State(), InputStateType::BoardFocus);
    EXPECT_TRUE(table.Cards(Hand).at(0)->CardUI->IsGlowOn(CardVisualGlowType::UsableInHand));

    table.Run(1);
    EXPECT_EQ(table.Board().LastInspectionID, golem.Uid.Id);
}

namespace {

MatchOptions AgainstAPerson() {
    MatchOptions match = InputTable::Quiet();
    match.IsOpponentHuman = true;
    match.MatchType = MatchType::Multi;
    return match;
}

// What the opponent has seen of the player's pointer since the last call: "END DRAG ".
std::string SeenByOpponent(InputTable& table) {
    // Gives the messages time to reach the opponent.
    table.Run(0.3);
    std::string types;
    // The exchange leaves an empty list behind, so the next call reports only what has come since
    // this one.
    for (const auto& history : std::exchange(table.Opponent().HistoryMessages, {})) {
        for (const CcgRpc::HistoryItem& item : history->queue()) {
            if (HistoryUtilities::IsInputInstant(item.type()))
                types += CcgRpc::HistoryType_Name(item.type()).substr(std::strlen("INPUT_INSTANT_")) + " ";
        }
    }
    return types;
}

}  // namespace

// The target lies in the player's own hand, so the opponent must not learn where the pointer goes.
// The drag itself is still shown, the choice isn't, and hovering is shown again some seconds
// later.
TEST(Targets, ASecretChoiceHidesThePointerFromTheOpponent) {
    InputTable table(AgainstAPerson());
    BoardPlayer player(table);
    const auto patron = table.Give("masked_patron"), ram = table.Give("kettle_ram");
    auto seenSince = [&] { return SeenByOpponent(table); };
    table.AreOthersPaused = true;
    table.Hold(patron, BoardPlayer::PointOn(CcgRpc::MY_RIGHT_LANE));
    // HOVER comes first if the mouse rests before it presses, and one more follows for each lane on the way.
    EXPECT_NE(seenSince().find("END DRAG "), std::string::npos);
    table.ReleaseMouse(BoardPlayer::PointOn(CcgRpc::MY_RIGHT_LANE));
    player.UntilAsked();
    // Called only to throw away what was seen up to here, so that the next check covers the choice
    // alone.
    seenSince();
    table.TakePicture("TargetInHand");
    EXPECT_FALSE(
        ScreenRects::Overlap(*ScreenRects::Of(*Ref<Card3D>(ram)->CardUI->CardBaseMeshRenderer),
                             ScreenRects::Of(Rectangle::Of(*table.Find("SmallLayout")->GetComponent<Component>()))))
        << "the question would cover its targets";

    player.Pick(ram);
    player.UntilAsked();
    EXPECT_EQ(seenSince(), "");
    EXPECT_EQ(ram->GetAttributeValue(AttributeType::Attack), 3);
    table.Run(5);
    EXPECT_EQ(seenSince(), "HOVER ");
}

// The opponent first sees the mouse hover. Changing to the gamepad must end that with a single
// END, or the old hover would stay on the opponent's screen.
TEST(Targets, AGamepadEndsWhatThePointerShowedAndHidesItAfterASecretChoice) {
    InputTable table(AgainstAPerson());
    if (PlatformUtils::IsMobileLayout())
        GTEST_SKIP() << "There nothing hovers.";
    const auto patron = table.Give("masked_patron"), ram = table.Give("kettle_ram"), pup = table.Put("moss_pup");
    table.AreOthersPaused = true;
    table.MoveMouse(pup.Point());
    EXPECT_EQ(SeenByOpponent(table), "HOVER ");

    BoardPlayer player(table, BoardPlayer::Device::Gamepad);
    player.Play(patron, CcgRpc::MY_RIGHT_LANE);
    player.UntilAsked();
    EXPECT_EQ(SeenByOpponent(table), "END ");
    player.Pick(ram);
    player.UntilAsked();
    // A press brings the pointer back into use. So soon after the secret choice it must still send
    // nothing.
    table.PressAt(pup.Point());
    ASSERT_FALSE(SettingsManager::UseGamepad());
    EXPECT_EQ(SeenByOpponent(table), "");
}

TEST(Targets, AQuestionWithoutATextShowsNotThatOfTheLastOne) {
    InputTable table;
    // The order matters: the empty key comes second, when the text of the first is still there to
    // be left over by mistake.
    for (const std::string key : {"selection.prompts.pickFromDeck", ""}) {
        BoardPlayer::Input().Conductor().ShowSmallDeclineToPlayWin(key, nullptr, CardRelativeEdgePosition::Bottom,
                                                                   false, nullptr);
        EXPECT_EQ(table.TextOf("_localizedSmallText"), key.empty() ? "" : Localized(key));
    }
}

// Plays the whole course with pointer and gamepad. The first card is declined. The second is paid
// with one creature, and its copy in the Betray zone is aimed again. The third is paid with the
// other creature, and its copy is declined.
TEST(Targets, ABetrayalIsDeclinedOrPaidWithACreature) {
    for (auto device : {BoardPlayer::Device::Pointer, BoardPlayer::Device::Gamepad}) {
        InputTable table;
        BoardPlayer player(table, device);
        const auto enemy = table.Put("standing_stone", Side::Opponent), own = table.Put("moss_pup");
        const auto first = table.Give("trick_of_the_reeds"), second = table.Give("trick_of_the_reeds");
        const auto third = table.Give("trick_of_the_reeds"), other = table.Put("moss_pup");
        player.Aim(first, enemy);
        player.UntilAsked();
        table.Look("Betray");
        player.Decline();
        player.Aim(second, enemy);
        player.Pick(own);
        player.UntilAsked();
        table.Look("BetrayAgain");
        player.Aim(table.Cards(Betray).at(0), enemy);
        player.Aim(third, enemy);
        player.Pick(other);
        player.Decline();
        player.UntilAsked();
        // Both creatures have been given as payment, one for the second card and one for the
        // third.
        EXPECT_TRUE(table.Cards(CreatureBoard).empty());
        // Ending the turn is valid again, so no question has been left open.
        EXPECT_TRUE(BoardPlayer::Input().IsValidCardCommand(CardCommand::EndTurn));
    }
}

// Four creatures fill the lane, so a fifth opens the window. Cancelling must leave everything as
// it was, and confirming swaps the marked creature for the new one.
TEST(FullLane, ACardMakesRoomUnlessThePlayerCancels) {
    InputTable table;
    const auto stone = table.Put("standing_stone", Side::Player, 1), ram = table.Put("kettle_ram", Side::Player, 1);
    table.Put("moss_pup", Side::Player, 1);
    table.Put("moss_pup", Side::Player, 1);
    const auto snuffer = table.Give("lamp_snuffer");

    table.Drop(snuffer, BoardPlayer::PointOn(CcgRpc::MY_RIGHT_LANE));
    ASSERT_TRUE(table.See("DiscardWin"));
    table.PressAt(stone.Point());
    table.Press(&table.Board().MatchUI->EndTurnButton->Object());
    EXPECT_FALSE(table.Find("DiscardWin/ConfirmButton"));
    // Neither this click nor Escape closes the window. Escape opens and closes the options
    // instead, and Cancel must still be there to be pressed afterwards.
    table.Click(Vector2(40, 400), MouseButton::Right);
    table.PressKey(Key::Escape);
    ASSERT_TRUE(table.See(InputTable::Options));
    table.PressKey(Key::Escape);
    table.Run(0.5);
    table.Press("DiscardWin/CancelButton");
    table.Run(0.5);
    EXPECT_EQ(table.Differences(), std::vector<std::string>());

    // The played card still glides over the others.
    table.Drop(snuffer, BoardPlayer::PointOn(CcgRpc::MY_RIGHT_LANE));
    ASSERT_TRUE(table.See("DiscardWin"));
    table.PressAt(ram.Point());
    table.Look("FullLane");
    table.Press("DiscardWin/ConfirmButton");
    // The new creature asks for its own target once room has been made, so a second answer is
    // needed after the confirmation.
    BoardPlayer(table).Pick(stone);
    table.UntilShown();
    EXPECT_FALSE(table.Holds("kettle_ram", CreatureBoard, Side::Player, 1));
    EXPECT_TRUE(table.Holds("lamp_snuffer", CreatureBoard, Side::Player, 1));
}

TEST(FullLane, AFingerMarksACardHoweverLongItRests) {
    PhoneInputTable table;
    while (table.Cards(CreatureBoard).size() < 4)
        table.Put("moss_pup");
    const InputTable::Card leaving{table.Cards(CreatureBoard)[1]->NetUid()};
    const auto boar = table.Give("ridge_boar");
    table.Run(1);
    table.Touch(boar.Point(), TouchPhase::Began);
    table.Touch(BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE), TouchPhase::Ended);
    ASSERT_TRUE(table.See("DiscardWin"));
    table.Run(0.5);
    // Remembered before a card is marked, because the Confirm button that then appears must not
    // push Cancel away from this place.
    const Vector2 cancel = TestClient::Place(table.Find("DiscardWin/CancelButton")).Position;
    bool isMarked = false;
    // A long, a short and a long touch each turn the mark over: on, off, on. A long one must not
    // open the inspection either. The odd number leaves the card marked and Confirm visible for
    // the tap on Cancel below.
    for (double seconds : {0.8, 0.1, 0.8}) {
        table.Touch(leaving.Point(), TouchPhase::Began);
        table.Run(seconds);
        EXPECT_FALSE(table.Board().InspectionCard->IsActive());
        table.Touch(leaving.Point(), TouchPhase::Ended);
        table.Run(0.1);
        isMarked = !isMarked;
        EXPECT_EQ(static_cast<bool>(table.Find("DiscardWin/ConfirmButton")), isMarked);
    }
    table.Run(0.5);
    table.Tap(cancel + Vector2(50, 0));
    table.Run(0.5);
    table.UntilShown();
    EXPECT_EQ(boar.Zone(), GameZoneName::Hand) << "Cancel has moved away from under the finger.";
}

// Four supports fill their board. The first attempt is cancelled and has to leave the discarding
// state, so that the same card can be dropped again and take the place of the marked one.
TEST(FullLane, AFifthSupportTakesThePlaceOfOne) {
    InputTable table;
    const auto first = table.Put("weather_glass");
    for (int i = 0; i < 3; i++)
        table.Put("weather_glass");
    const auto cellar = table.Give("smugglers_cellar");
    table.Drop(cellar, BoardPlayer::PointOn(CcgRpc::MY_RIGHT_LANE));
    table.Run(0.5);
    table.Press("DiscardWin/CancelButton");
    EXPECT_NE(table.State(), InputStateType::Discarding);
    table.Run(0.5);

    table.Drop(cellar, BoardPlayer::PointOn(CcgRpc::MY_RIGHT_LANE));
    table.Run(0.5);
    table.PressAt(first.Point());
    table.Look("FullSupports");
    table.Press("DiscardWin/ConfirmButton");
    table.UntilShown();
    EXPECT_EQ(cellar.Zone(), SupportBoard);
    EXPECT_EQ(table.Differences(), std::vector<std::string>());
}

TEST(Prophecies, OneIsPlayedAndAnotherTakenToTheHand) {
    InputTable table;
    BoardPlayer player(table);
    // Their attacks break runes, and each brings a card.
    table.Put("ridge_boar", Side::Opponent);
    table.Put("ridge_boar", Side::Opponent);
    table.Put("ridge_boar", Side::Opponent);
    // Two copies, one for each Prophecy that is answered below.
    for (int i = 0; i < 2; i++)
        table.PutOnDeck("oracles_cat");
    player.EndTurn();

    ASSERT_TRUE(player.UntilAsked());
    ASSERT_EQ(table.Cards(Prophecy).size(), 1);
    table.Look("Prophecy");
    player.Play(table.Cards(Prophecy).front(), CcgRpc::MY_RIGHT_LANE);
    ASSERT_TRUE(player.UntilAsked());
    // The second Prophecy is offered only after the first has been dealt with, so again exactly
    // one is there.
    ASSERT_EQ(table.Cards(Prophecy).size(), 1);
    player.TakeToHand(table.Cards(Prophecy).front());
    player.UntilAsked();
    EXPECT_TRUE(table.Holds("oracles_cat", CreatureBoard, Side::Player, 1));
    EXPECT_TRUE(table.Holds("oracles_cat", Hand));
}

// Both cards end up in the hand, but they look different on the way: oracles_cat has to be above
// the held card while the finger rests, low_tide must not be.
TEST(Prophecies, AreSeenOnPhonesWhileTheyAreTakenToTheHand) {
    for (auto [name, isCarried] : {std::pair("oracles_cat", true), {"low_tide", false}}) {
        SCOPED_TRACE(name);
        PhoneInputTable table;
        for (int i = 0; i < 3; i++)
            table.Put("ridge_boar", Side::Opponent);
        table.PutOnDeck(name);
        BoardPlayer player(table);
        player.EndTurn();
        ASSERT_TRUE(player.UntilAsked());
        const Ref<Card3D> prophecy = table.Cards(Prophecy).at(0), held = table.Cards(Hand).at(0);
        // Brings up the timer, which must not lie across the Prophecy.
        table.Board().MatchUI->SetTurnTimeLength(Side::Player, 9, 20);
        ASSERT_TRUE(table.See("_myInfoPanel/_endTurnTimer"));
        EXPECT_FALSE(ScreenRects::Overlap(
            *ScreenRects::Of(*prophecy->CardUI->CardBaseMeshRenderer),
            ScreenRects::Of(Rectangle::Of(table.Find("_myInfoPanel/_endTurnTimer")->Transform()))));

        // Both points are taken before the touch, since the card may move with the finger and its
        // own point with it.
        const Vector2 from = BoardPlayer::PointOn(prophecy), to = BoardPlayer::PointOn(held);
        table.Touch(from, TouchPhase::Began);
        // Ten even moves. The cast keeps the fraction: step 3 gives 0.3, where whole numbers would
        // give 0 until the last step.
        for (int step = 1; step <= 10; step++)
            table.Touch(Lerp(from, to, static_cast<float>(step) / 10), TouchPhase::Moved);
        table.Run(1);
        table.TakePicture("KeptProphecy");
        EXPECT_EQ(prophecy->Transform().Position().y > held->Transform().Position().y, isCarried);
        table.Touch(to, TouchPhase::Ended);
        EXPECT_TRUE(table.Until([&] { return table.Holds(name, Hand); }, 5));
    }
}
