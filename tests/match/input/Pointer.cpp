#include "engine/draw/Camera.h"
#include "engine/draw/Screen.h"
#include "engine/ui/Button.h"
#include "match/hud/speech/UserEmotesWin.h"
#include "match/input/prompts/ErrorMessageController.h"
#include "tests/match/input/InputTable.h"

using enum GameZoneName;
using enum InputErrorType;
using Side = InputTable::Side;

TEST(Mouse, CardsAreDraggedOrCarriedAndEscapePutsThemBack) {
    InputTable table;
    BoardPlayer player(table);
    const auto ram = table.Give("kettle_ram"), pup = table.Give("moss_pup");
    const Vector2 left = BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE);

    table.Hold(ram, left);
    table.TakePicture("Drag");
    table.PressKey(Key::Escape);
    table.ReleaseMouse(left);
    table.Run(0.5);
    EXPECT_EQ(ram.Zone(), Hand);
    EXPECT_FALSE(table.Find("OptionsWin"));

    table.MoveMouse(pup.Point());
    table.Run(0.3);
    table.TakePicture("HandPreview");
    table.Click(pup.Point());
    table.MoveMouse(BoardPlayer::PointOn(CcgRpc::OTHER_RIGHT_LANE));
    table.Run(0.5);
    EXPECT_EQ(table.State(), InputStateType::Dragging);
    table.Click(BoardPlayer::PointOn(CcgRpc::OTHER_RIGHT_LANE));
    player.UntilAsked();
    EXPECT_TRUE(table.Holds("moss_pup", CreatureBoard, Side::Player, 1));

    player.Play(ram);
    player.UntilAsked();
    table.Hold(ram, table.Avatar(Side::Opponent).Point());
    table.TakePicture("Attack");
    table.ReleaseMouse(table.Avatar(Side::Opponent).Point());
    player.UntilAsked();
    EXPECT_EQ(table.Avatar(Side::Opponent)->CurrentHealth, 28);

    table.PressKey(Key::Escape);
    EXPECT_TRUE(table.See("OptionsWin"));
}

TEST(Mouse, EachRefusalTellsItsReasonAndSendsNothing) {
    InputTable table;
    BoardPlayer player(table);
    const auto ram = table.Give("kettle_ram"), spent = table.Give("kettle_ram"), pup = table.Give("moss_pup");
    const auto stone = table.Give("standing_stone"), hidden = table.Give("kettle_ram");
    player.Play(ram);
    player.Play(pup);
    player.Play(spent);
    player.Aim(spent, table.Avatar(Side::Opponent));
    player.Play(hidden, CcgRpc::MY_RIGHT_LANE);
    table.UntilAsked();
    const auto guard = table.Put("lamp_novice", Side::Opponent), covered = table.Put("moss_pup", Side::Opponent, 1);
    table.SetAttribute(Side::Player, AttributeType::Mana, 1);
    CcgCheat::CheatRequest cover;
    cover.set_type(CcgCheat::SET_CARD_ATTRIBUTE);
    cover.set_card_net_id(covered.Uid.Id);
    cover.set_attribute_name(static_cast<int32_t>(AttributeType::Cover));
    cover.set_attribute_value(1);
    table.Cheat(cover);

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
    const uint32_t list = table.ListRevision();
    for (const auto& [card, target, reason] : refusals) {
        table.Drop(card, target.Point());
        EXPECT_EQ(table.TextOf("errorText"), Localized(ErrorMessageController::GetErrorKey(reason)));
    }
    table.Look("ErrorLine");
    EXPECT_TRUE(table.Until([&] { return !table.Find("errorText"); }, 4));
    EXPECT_EQ(table.ListRevision(), list);
}

TEST(Mouse, WildPressesNeverBreakAMatch) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Seed = 3, .Deck = "random", .OpponentDeck = "random"}));
    RandomIntegerGenerator chance(3);
    BoardPlayer player(table);
    auto anyPoint = [&] {
        const auto cards = TestTable::Board().GatherAllCards();
        const Vector3 at = cards[size_t(chance.GenerateInRange(0, int(cards.size()) - 1))]->Transform().Position();
        return chance.GenerateInRange(0, 2) > 0 ? Vector2(TestTable::Board().InputCamera->WorldToScreen(at))
                                                : Vector2{float(chance.GenerateInRange(0, Screen::Width())),
                                                          float(chance.GenerateInRange(0, Screen::Height() * 8 / 10))};
    };
    player.Mulligan();
    for (int turn = 0; turn < 8; turn++) {
        for (int i = 0; i < 250 && !table.Host().IsGameOver(); i++) {
            const Vector2 point = anyPoint();
            switch (chance.GenerateInRange(0, 11)) {
                case 0:
                    table.Click(point, MouseButton::Right);
                    break;
                case 1:
                    table.Tap(point);
                    break;
                case 2:
                case 3:
                    table.MoveMouse(point);
                    table.Step();
                    table.Drag(point, anyPoint());
                    break;
                case 4:
                    table.PressMouse(point);
                    break;
                case 5:
                    table.ReleaseMouse(point);
                    break;
                case 6:
                    table.Click(point);
                    break;
                default:
                    table.MoveMouse(point);
            }
        }
        table.UntilShown();
        if (!table.UntilAsked())
            break;
        table.Pass();
    }
    for (const char* complaint : {"does not offer", "answered list", "another player acts"})
        EXPECT_FALSE(table.HasLogged(complaint)) << complaint;
}

TEST(Finger, SlidesAlongTheHandPullsACardUpAndGivesItBack) {
    InputTable table(InputTable::Quiet(), true);
    const InputTable::Card first{table.Cards(Hand).front()->NetUid()}, ram = table.Give("kettle_ram");
    const Vector2 from = first.Point(), to{ram.Point().x, from.y}, up{0, 40};
    table.Touch(from, TouchPhase::Began);
    table.Run(0.1);
    for (int i = 1; i <= 10; i++)
        table.Touch(Lerp(from, to, static_cast<float>(i) / 10), TouchPhase::Moved);
    table.Run(0.4);
    EXPECT_EQ(table.State(), InputStateType::HandFocus);
    EXPECT_EQ(table.Board().LastInspectionID, ram.Uid.Id);
    table.TakePicture("FingerOnHand");

    for (int i = 1; i <= 8; i++)
        table.Touch(to + up * static_cast<float>(i), TouchPhase::Moved);
    EXPECT_EQ(table.State(), InputStateType::Dragging);
    table.Touch(to, TouchPhase::Moved);
    EXPECT_NE(table.State(), InputStateType::Dragging);
    table.Touch(to, TouchPhase::Ended);
    table.Run(0.5);
    EXPECT_EQ(ram.Zone(), Hand);
}

TEST(Finger, HoldingShowsACardAndTappingUsesIt) {
    InputTable table(InputTable::Quiet(), true);
    const auto cellar = table.Put("smugglers_cellar");
    const uint32_t list = table.ListRevision();
    table.Touch(cellar.Point(), TouchPhase::Began);
    table.Run(0.6);
    EXPECT_EQ(table.Board().LastInspectionID, cellar.Uid.Id);
    table.Touch(cellar.Point(), TouchPhase::Ended);
    table.Run(0.2);
    EXPECT_EQ(table.ListRevision(), list);

    // The emotes lie over the board, and a tap beside them only closes them.
    const Vector2 onCellar = cellar.Point();
    table.Tap(table.Avatar(Side::Player).Point());
    table.Run(0.5);
    EXPECT_TRUE(table.Board().MatchUI->UserEmotesWin->EmoteUi_IsShowing());
    table.Tap(onCellar);
    table.Run(0.5);
    EXPECT_EQ(table.ListRevision(), list);

    table.Tap(onCellar);
    table.Run(0.2);
    EXPECT_NE(table.ListRevision(), list);
}

TEST(Spectators, OpenPilesAndAnswerNothing) {
    TestTable table;
    ASSERT_TRUE(table.Begin({.Deck = "moss_pup", .OpponentDeck = "standing_stone", .IsWatched = true}));
    ASSERT_TRUE(table.Until([&] { return table.Host().Players.size() == 2 && table.TurnCount() >= 1; }));
    table.AreOthersPaused = true;
    ASSERT_TRUE(table.Watch());
    ASSERT_TRUE(table.UntilShown());
    const uint32_t list = InputTable::ListRevision();

    const Vector2 card = BoardPlayer::PointOn(table.Cards(Hand).front());
    table.MoveMouse(card);
    table.Drag(card, BoardPlayer::PointOn(CcgRpc::MY_LEFT_LANE));
    table.PressAt(table.Board().MatchUI->EndTurnButton);
    table.Press(&table.Board().MatchUI->GraveyardButtons[Side::Opponent]->Object());
    table.Run(0.5);
    EXPECT_TRUE(table.Board().MatchUI->GetCardListPickerActive());
    EXPECT_EQ(InputTable::ListRevision(), list);
}
