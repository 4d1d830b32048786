/*
 * Checks without a match what the end of a drag means, and which message an error with several
 * reasons gets. Offer builds the state of a card from a mask of commands and a line of protobuf
 * text. The table of drops pairs such states with a place on the board and the card under the
 * pointer, and compares the command that comes out.
 */
#include "match/input/pointer/GestureEnds.h"

#include <google/protobuf/text_format.h>
#include <gtest/gtest.h>

#include "match/hud/prompts/ErrorMessageController.h"

using enum InputCommandType;

namespace {

// The mask is set after the parsing, since ParseFromString clears the message first. A misspelt
// field fails the expectation and prints the text.
CcgRpc::CardCommandState Offer(CardCommand commands, const char* fields) {
    CcgRpc::CardCommandState state;
    EXPECT_TRUE(google::protobuf::TextFormat::ParseFromString(fields, &state)) << fields;
    state.set_valid_card_command_mask(static_cast<int32_t>(commands));
    return state;
}

// One point sets several flags at once: a lane is also part of the area for cards without a
// position, even on the opponent's side. The hand sets none of these, so it can only take a card
// back or in.
constexpr BoardContext MyLeft{.overMyLaneLeft = true, .overAnyLane = true, .overMyPositionlessPlayArea = true};
constexpr BoardContext TheirRight{
    .overOpponentLaneRight = true, .overAnyLane = true, .overMyPositionlessPlayArea = true};
constexpr BoardContext MyHand{.overMyHand = true};

}  // namespace

TEST(GestureEnds, EachDropHasItsCommand) {
    using enum CardCommand;
    // A creature that also aims when it is played: with play_targets the drop begins the aiming,
    // whether or not a target is under the pointer.
    constexpr CardCommand AimedCreature = PlayToPosition | PlayPositionless;
    constexpr bool Animates = false;
    // Board lanes are a mask: 1 is the left one, 2 the right one, and 3 both.
    const struct {
        // The rows show which rule goes first. With valid lanes 3 and full lanes 2, a drop on the
        // right starts a discard while one on the left still plays the card; with valid lanes 1
        // the right one clears the state. Where card 7 can be both attacked and aimed at by the
        // ability, the attack wins.
        CardCommand Commands;
        const char* Fields;
        BoardContext Board;
        // Zero means that no card lies under the pointer.
        int32_t CardUnderPointer;
        InputCommandType Expected;
    } drops[] = {
        {PlayToPosition, "valid_board_lanes: 3", TheirRight, 0, Action_PlayCard},
        {PlayToPosition, "valid_board_lanes: 1", TheirRight, 0, ClearState},
        {PlayToPosition, "valid_board_lanes: 3", MyHand, 0, ClearState},
        {PlayToPosition, "valid_board_lanes: 3 full_board_lanes: 2", TheirRight, 0, Discard_Start},
        {PlayToPosition, "valid_board_lanes: 3 full_board_lanes: 2", MyLeft, 0, Action_PlayCard},
        {AimedCreature, "valid_board_lanes: 3 play_targets: 7", MyLeft, 0, Targeting_Start},
        {AimedCreature, "valid_board_lanes: 3 play_targets: 7", MyLeft, 7, Targeting_Start},
        {PlayToPosition | PlayToHand, "valid_board_lanes: 3", MyHand, 0, Action_PlayCardToHand},
        {PlayPositionless, "", TheirRight, 7, Action_PlayInstantCardNoTarget},
        {PlayPositionless, "valid_board_lanes: 1 full_board_lanes: 1", TheirRight, 0, Discard_Start},
        {PlayPositionless, "play_targets: 7", MyLeft, 7, Action_PlayInstantCardWithTarget},
        {PlayPositionless, "play_targets: 7", MyLeft, 8, ClearState},
        {PlayToLane, "lane_targets: OTHER_RIGHT_LANE", TheirRight, 0, Action_PlayCard},
        {PlayToLane, "lane_targets: OTHER_RIGHT_LANE", MyLeft, 0, ClearState},
        {PlayToEquip, "valid_board_lanes: 1 equip_targets: 7", MyLeft, 7, Action_PlayEquipCard},
        {PlayToEquip, "valid_board_lanes: 1 equip_targets: 7", MyLeft, 0, ClearState},
        {Attack | ActiveAbility, "attack_targets: 7 active_ability_targets: 7", TheirRight, 7, Action_AttackCard},
        {ActiveAbility, "active_ability_targets: 7", TheirRight, 7, Action_ActivateAbilityWithTarget},
        {ActiveAbility, "lane_targets: MY_LEFT_LANE", MyLeft, 0, Action_ActivateAbilityLaneTarget},
    };
    for (const auto& drop : drops) {
        const CcgRpc::CardCommandState state = Offer(drop.Commands, drop.Fields);
        // Compared as text, so that a failure names both commands and prints the offer.
        EXPECT_EQ(
            ToString(QueryEndOfDragInputCommandType(state, {drop.Board, CardNetUid(drop.CardUnderPointer)}, Animates)),
            ToString(drop.Expected))
            << state.ShortDebugString();
    }
}

TEST(ErrorLine, ImmunityIsToldBeforeTheGeneralReason) {
    using enum InputErrorType;
    // Both reasons are set in one value, so the order in which GetErrorKey asks for them decides
    // the message.
    constexpr int32_t Both = static_cast<int32_t>(IET_CannotAttackThis) | static_cast<int32_t>(IET_CannotAttackImmune);
    EXPECT_EQ(ErrorMessageController::GetErrorKey(static_cast<InputErrorType>(Both)),
              "brisel.tutorial.failfeedback.cannotAttackImmune");
}
