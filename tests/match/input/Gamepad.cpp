/*
 * Drives whole matches with a simulated gamepad and checks where the cursor goes, which decision
 * is open, and which lists and windows answer. A test sets a table, attaches a TestGamepad to it
 * and sends buttons and sticks; it then reads the selection through Selected(), or the board and
 * its HUD directly. The two tests about the start of a match attach the pad to a plain TestTable
 * before Begin, while the others take an InputTable, which already stands in the player's first
 * turn. The last tests hand the controller lists made by AskAbout or changed by hand, to ask what
 * the cards in the match would not.
 */
#include "engine/ui/Button.h"
#include "match/hud/log/GameHistoryLogDetail.h"
#include "match/input/gamepad/Updater.h"
#include "tests/match/input/InputTable.h"
#include "tests/support/ui/TestGamepad.h"
#include "ui/PlatformUtils.h"

using enum GameZoneName;
using GamepadBoardInput::ContextType;
using Side = InputTable::Side;

namespace {

constexpr auto Confirm = SDL_CONTROLLER_BUTTON_A, Cancel = SDL_CONTROLLER_BUTTON_B, Advance = SDL_CONTROLLER_BUTTON_Y;
constexpr auto Inspect = SDL_CONTROLLER_BUTTON_X;
constexpr auto Left = SDL_CONTROLLER_BUTTON_DPAD_LEFT, Right = SDL_CONTROLLER_BUTTON_DPAD_RIGHT;
constexpr auto Up = SDL_CONTROLLER_BUTTON_DPAD_UP, Down = SDL_CONTROLLER_BUTTON_DPAD_DOWN;

// Asked anew for each check, because each press may move the cursor or change the context.
const GamepadBoardInput::SelectionState& Selected() {
    return BoardPlayer::Controller()->Gamepad().Selected();
}

}  // namespace

TEST(GamepadOnBoard, TheCursorWalksByWhatIsSeenAndLeavesWithTheMouse) {
    InputTable table;
    const auto left = table.Put("moss_pup"), right = table.Put("kettle_ram", Side::Player, 1);
    const auto enemy = table.Put("old_stump", Side::Opponent);
    // The first step of the walk leads from the board down to this card, so it is noted before
    // anything moves.
    const CardNetUid firstInHand = table.Cards(Hand).front()->NetUid();
    // The hand of a phone begins farther to the left.
    const CardNetUid above = PlatformUtils::IsMobileLayout() ? left.Uid : right.Uid;
    TestGamepad gamepad(table);
    // The very first button only brings the pad into play: although Confirm usually chooses
    // something, no context may open from it.
    gamepad.Press(Confirm);
    EXPECT_EQ(Selected().Context.Type, ContextType::None);
    table.Look("PadHand");

    // Each pair is a press and the card the cursor must be on afterwards. The steps build on each
    // other, so their order matters: the second Up finds nothing beyond the enemy and stays there,
    // and Down then returns to the left creature, which is in the same lane as the enemy.
    const std::pair<SDL_GameControllerButton, CardNetUid> walk[] = {
        {Left, firstInHand}, {Up, above},     {Right, right.Uid}, {Left, left.Uid},
        {Up, enemy.Uid},     {Up, enemy.Uid}, {Down, left.Uid},   {Right, right.Uid},
    };
    for (auto [button, card] : walk) {
        gamepad.Press(button);
        EXPECT_EQ(Selected().Cursor.Card.Id, card.Id) << button;
    }
    // The walk has ended on the right creature, so that is the one the held button must show.
    gamepad.Hold(Inspect);
    table.Run(1.5);
    EXPECT_EQ(table.Board().LastInspectionID, right.Uid.Id);
    table.TakePicture("PadInspects");
    gamepad.Release(Inspect);

    // The cursor stands on the creature that dies here, and has to move to one that is still there
    // instead of keeping a lost uid.
    table.Kill(right);
    EXPECT_EQ(Selected().Cursor.Card, left.Uid);
    // A press of the mouse on an empty lane takes the cursor off the board altogether.
    table.PressAt(BoardPlayer::PointOn(CcgRpc::OTHER_RIGHT_LANE));
    EXPECT_FALSE(Selected().Cursor.Card.IsValid());
}

TEST(GamepadOnBoard, TheOpeningHandStaysInTheLight) {
    TestTable table({.HasMouse = true});
    // Before the match, which then has the layout that comes with a gamepad.
    TestGamepad gamepad(table);
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}));
    // The opponent gives no answer while paused, so the player is still waiting for them four
    // seconds after deciding.
    table.AreOthersPaused = true;
    gamepad.Wake();
    ASSERT_TRUE(table.Until([] { return Selected().Context.Type == ContextType::Forced_Mulligan; }));
    table.Run(1);
    table.Look("PadOpeningHand");
    EXPECT_FALSE(table.Find("_veil"));
    // Confirm acts on the card under the cursor and Advance sends the answer, which leaves the
    // opening hand in its waiting state.
    gamepad.Press(Confirm);
    gamepad.Press(Advance);
    table.Run(4);
    table.TakePicture("PadOpeningHandWaits");
    EXPECT_FALSE(table.Find("_veil"));
    EXPECT_FALSE(table.Find("GamepadUi/MyHand")) << "the mark of a row that nobody sees";
}

TEST(GamepadOnBoard, OpensAPileAndClosesIt) {
    InputTable table;
    TestGamepad gamepad(table);
    // A pile opens only when the cursor has a place, and this first press gives it one.
    // OpensNoPileBeforeTheCursorHasAPlace checks the opposite case.
    gamepad.Press(Inspect);
    gamepad.Press(SDL_CONTROLLER_BUTTON_LEFTSHOULDER);
    EXPECT_TRUE(table.Board().MatchUI->GetCardListPickerActive());
    gamepad.Press(Cancel);
    EXPECT_TRUE(table.Until([&] { return !table.Board().MatchUI->GetCardListPickerActive(); }, 1));
}

TEST(GamepadOnBoard, FindsTheListOfAChoiceAfterTheMouseHasOpenedAnotherPile) {
    InputTable table;
    BoardPlayer player(table);
    // A dead creature lies in the graveyard before the card is played, so that its choice has
    // something to offer.
    table.Kill(table.Put("barrow_beetle"));
    player.Play(table.Give("rag_picker"));
    player.UntilAsked();
    const Ref<MatchUI> hud = table.Board().MatchUI;
    // The opponent's graveyard is pressed last and is therefore the pile in sight, which hides the
    // list of the open choice.
    for (Side side : {Side::Player, Side::Opponent})
        table.Press(&hud->GraveyardButtons[side]->Object());
    ASSERT_EQ(hud->GetCardListPickerType(), CardListPickerType::OtherGraveyard);
    // The pad can answer only what it shows, so waking it has to bring the list of the choice back
    // in place of the pile.
    TestGamepad(table).Wake();
    EXPECT_EQ(hud->GetCardListPickerType(), CardListPickerType::CustomUI);
    EXPECT_TRUE(hud->GetCardListPickerActive());
}

TEST(GamepadOnBoard, OpensNoPileBeforeTheCursorHasAPlace) {
    TestTable table({.HasMouse = true});
    TestGamepad gamepad(table);
    ASSERT_TRUE(table.Begin({.IsOpponentHuman = true}));
    gamepad.Wake();
    // A precondition: with a cursor that already had a zone, the closed pile below would prove
    // nothing.
    ASSERT_EQ(Selected().Cursor.Zone, GamepadBoardInput::InputZone::None);
    gamepad.Press(SDL_CONTROLLER_BUTTON_LEFTSHOULDER);
    EXPECT_FALSE(table.Board().MatchUI->GetCardListPickerActive());
}

TEST(GamepadOnBoard, TheCursorStaysMarkedInTheFrameOfADecision) {
    InputTable table;
    TestGamepad gamepad(table);
    gamepad.Press(Inspect);
    const Ref<Card3D> card = BoardPlayer::Input().FindCard(Selected().Cursor.Card);
    // The raised preview in the hand is how the cursor is seen here, so the card must have it
    // before the decision.
    ASSERT_TRUE(card && card->UseHalfHandPreview);
    // Held for a single frame rather than pressed: in that frame the list is already answered, and
    // the mark must not blink off before the next list comes.
    gamepad.Hold(Advance);
    table.Step();
    EXPECT_FALSE(BoardPlayer::Input().List());
    EXPECT_TRUE(card->UseHalfHandPreview);
    gamepad.Release(Advance);
}

TEST(GamepadOnBoard, ShowsTheLogWhileItsTriggerIsHeld) {
    InputTable table;
    // A played card gives the log an entry whose detail can be shown.
    BoardPlayer(table).Play(table.Give("moss_pup"));
    table.UntilShown();
    TestGamepad gamepad(table);
    gamepad.Press(Inspect);
    gamepad.Push(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, 1);
    EXPECT_TRUE(table.Until([] { return !SceneObject::FindAll<GameHistoryLogDetail>().empty(); }, 1));
    gamepad.Push(SDL_CONTROLLER_AXIS_TRIGGERRIGHT, -1);
    EXPECT_TRUE(table.Until([] { return SceneObject::FindAll<GameHistoryLogDetail>().empty(); }, 1));
}

TEST(GamepadOnBoard, SaysWhatTheStickPointsAt) {
    InputTable table;
    TestGamepad gamepad(table);
    gamepad.Press(Inspect);
    std::optional<UserEmoteType> said;
    // Records what is really said, so that pointing alone, without Confirm, would leave it empty.
    table.Conductor().OnUserEmote.Add([&](UserEmoteType emote) { said = emote; });
    // The two axes together point to the right and a little down, which is where the expected
    // emote lies.
    gamepad.Push(SDL_CONTROLLER_AXIS_RIGHTX, 0.9f);
    gamepad.Push(SDL_CONTROLLER_AXIS_RIGHTY, 0.4f);
    table.Look("PadEmotes");
    // The stick is let go before Confirm, so the choice has to outlast its return to the middle.
    gamepad.Push(SDL_CONTROLLER_AXIS_RIGHTX, 0);
    gamepad.Push(SDL_CONTROLLER_AXIS_RIGHTY, 0);
    gamepad.Press(Confirm);
    EXPECT_EQ(said, UserEmoteType::ThankYou);
    // Confirm is used up by the emote and must not also choose the card under the cursor.
    EXPECT_EQ(Selected().Context.Type, ContextType::None);
}

TEST(GamepadOnBoard, OneListGetsOneDecisionAndAChoiceEndsWithItsList) {
    MatchOptions match = InputTable::Quiet();
    match.IsOpponentHuman = true;
    match.Deck = "moonlit_poacher";
    InputTable table(match);
    table.Put("old_stump", Side::Opponent);
    TestGamepad gamepad(table);
    gamepad.Press(Inspect);
    gamepad.Press(Confirm);
    // Noted before the next buttons, as the list that follows has another number.
    const int32_t list = table.List().list_uid();
    // Two buttons that both decide go down together. Only one of them may answer the list; the
    // other must not send a second answer to the same number.
    gamepad.Hold(Advance);
    gamepad.Press(Confirm);
    gamepad.Release(Advance);
    ASSERT_TRUE(table.Until([] { return Selected().Context.Type == ContextType::Forced_Target; }));
    EXPECT_FALSE(table.HasLogged("answered list " + std::to_string(list)));
    table.Look("PadTarget");

    // The time for the choice runs out, and the context must end together with the list it belongs
    // to.
    table.SetClocksForward(90);
    EXPECT_TRUE(table.Until([] { return Selected().Context.Type == ContextType::None; }));
}

// A question of the host, made by hand: it may offer more at once than our cards do.
static std::shared_ptr<CcgRpc::CardCommandList> AskAbout(CardNetUid creature, CardCommand answers) {
    // A copy of the list in force, so that all but its commands stays as the host sent it. A list
    // must therefore be open when this is called.
    auto list = std::make_shared<CcgRpc::CardCommandList>(*BoardPlayer::Input().List());
    list->clear_valid_commands();
    CcgRpc::CardCommandState& question = *list->add_valid_commands();
    question.set_card_net_uid(creature.Id);
    question.set_valid_card_command_mask(static_cast<int32_t>(answers));
    // The creature is a target of its own question; a caller may add others, such as a lane.
    question.add_active_ability_targets(creature.Id);
    return list;
}

TEST(GamepadOnBoard, AQuestionForALaneOrACardAsksForTheLane) {
    InputTable table;
    const CardNetUid creature = table.Put("moss_pup").Uid;
    TestGamepad gamepad(table);
    gamepad.Press(Inspect);

    auto list = AskAbout(creature, CardCommand::ChooseTarget);
    // The question now accepts the creature as well as a lane. The context has to become the one
    // for lanes, with the offered lane in its payload.
    list->mutable_valid_commands(0)->add_lane_targets(CcgRpc::MY_RIGHT_LANE);
    BoardPlayer::Controller()->ReceiveCardCommandState(list);
    ASSERT_TRUE(table.Until([] { return Selected().Context.Type == ContextType::Forced_Lane; }, 1));
    EXPECT_EQ(Selected().Context.Payload.Lane, BoardLaneMask::Bit::MyRight);
}

TEST(GamepadOnBoard, WhatIsPressedTogetherWithADecisionCountsAfterIt) {
    InputTable table;
    const CardNetUid creature = table.Put("moss_pup").Uid;
    TestGamepad gamepad(table);
    gamepad.Press(Inspect);
    // DeclineToPlay is part of the mask so that Cancel counts as an answer here.
    BoardPlayer::Controller()->ReceiveCardCommandState(
        AskAbout(creature, CardCommand::ChooseTarget | CardCommand::DeclineToPlay));
    ASSERT_TRUE(table.Until([] { return Selected().Context.Type == ContextType::Forced_Target; }, 1));

    // The shoulder button goes down while Cancel is still held. The decision has to be taken
    // first, and the pile then opens instead of being swallowed by it.
    gamepad.Hold(Cancel);
    gamepad.Press(SDL_CONTROLLER_BUTTON_LEFTSHOULDER);
    gamepad.Release(Cancel);
    EXPECT_FALSE(BoardPlayer::Input().List());
    EXPECT_TRUE(table.Board().MatchUI->GetCardListPickerActive());
}

TEST(GamepadOnBoard, AProphecyWithoutAnAimWaitsForThePlayer) {
    InputTable table;
    BoardPlayer player(table, InputTable::Device::Gamepad);
    // Their attacks break a rune, which brings the card.
    for (int i = 0; i < 3; i++)
        table.Put("ridge_boar", Side::Opponent);
    // The top card of the deck is the one the broken rune brings.
    table.PutOnDeck("oracles_cat");
    player.EndTurn();
    ASSERT_TRUE(player.UntilAsked());

    // No card has such a prophecy yet.
    auto list = std::make_shared<CcgRpc::CardCommandList>(*BoardPlayer::Input().List());
    CcgRpc::CardCommandState& prophecy = *list->mutable_valid_commands(0);
    // It may be played without a place or taken to the hand, and with no lanes left there is
    // nothing for the pad to aim at.
    prophecy.set_valid_card_command_mask(static_cast<int32_t>(CardCommand::PlayPositionless | CardCommand::PlayToHand));
    prophecy.clear_valid_board_lanes();
    BoardPlayer::Controller()->ReceiveCardCommandState(list);
    table.Run(0.3);
    table.TakePicture("PadProphecy");
    // The list must still be open after the pause: a card that needs no aim may not be played
    // without a press.
    ASSERT_TRUE(BoardPlayer::Input().List());
    player.TakeToHand(table.Cards(Prophecy).front());
    player.UntilAsked();
    EXPECT_TRUE(table.Holds("oracles_cat", Hand));
}
