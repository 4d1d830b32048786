/*
 * Maps the place where a card is dropped or a target is pressed, together with what the card's
 * command state allows, to a single input command. The end of a drag first gathers facts about the
 * lane under the pointer and then takes the first rule that applies. The end of targeting asks the
 * state's target lists one after the other. The queries only read their arguments, so the order of
 * the rules alone decides between commands that would both fit.
 */
#include "match/input/pointer/GestureEnds.h"

#include "cards/Card3D.h"
#include "rules/commands/BoardLaneMask.h"

using enum InputCommandType;

namespace {

bool IsSet(int32_t lanes, int32_t laneIndex) {
    return BoardLaneMaskUtilities::IsLaneSet(BoardLaneMask{lanes}, laneIndex);
}

struct LaneFacts {
    // Over one that the card may go to.
    bool IsOverLane = false;
    bool IsFull = false;
};

// A card with lane targets is judged by those alone and never reports a full lane. Otherwise the
// pointer must be over a lane that the mask of valid lanes allows.
LaneFacts FindLaneFacts(const CcgRpc::CardCommandState& state, const BoardContext& board) {
    if (!state.lane_targets().empty())
        return {.IsOverLane = TargetsLane(state, GetCurrentLaneTarget(board))};
    // Only a card that takes a position cares which lane it is. Others are tested against index 0,
    // whichever lane the pointer is over.
    const int32_t lane = Has(state, CardCommand::PlayToPosition) ? SlotUnderPointer(board).LaneIndex : 0;
    if (!board.overAnyLane || !IsSet(state.valid_board_lanes(), lane))
        return {};
    return {true, Has(state, CardCommand::PlayToPosition) && IsSet(state.full_board_lanes(), lane)};
}

}  // namespace

InputCommandType QueryEndOfDragInputCommandType(const CcgRpc::CardCommandState& state, const DropPlace& place,
                                                bool isAnimating) {
    const bool isCreature = Has(state, CardCommand::PlayToPosition);
    const bool isPositionless = Has(state, CardCommand::PlayPositionless);
    const bool hasAbility = Has(state, CardCommand::ActiveAbility);
    const bool needsTarget = !state.play_targets().empty();
    // A positionless card that needs a target does not count as over the play area; it has to be
    // dropped on the target itself.
    const bool isOverPlayArea = place.Board.overMyPositionlessPlayArea && isPositionless && !needsTarget;
    const LaneFacts lane = FindLaneFacts(state, place.Board);

    // Every condition is worked out before the first is looked at, so each must hold up for any
    // state. The first that applies wins: a creature over a full lane starts a discard even if it
    // also needs a target. With targets and a free lane it skips Action_PlayCard and gets
    // Targeting_Start, but not while it animates.
    const std::pair<bool, InputCommandType> rules[] = {
        {lane.IsFull || (isOverPlayArea && IsSet(state.full_board_lanes(), 0)), Discard_Start},
        // A creature needs its lane first, also when it is dropped on one of its targets.
        {isPositionless && !isCreature && Includes(state.play_targets(), place.Card), Action_PlayInstantCardWithTarget},
        {isOverPlayArea, Action_PlayInstantCardNoTarget},
        {(isCreature || Has(state, CardCommand::PlayToLane)) && lane.IsOverLane && !needsTarget, Action_PlayCard},
        {isCreature && needsTarget && lane.IsOverLane && !isAnimating, Targeting_Start},
        {Has(state, CardCommand::PlayToEquip) && Includes(state.equip_targets(), place.Card), Action_PlayEquipCard},
        {Has(state, CardCommand::PlayToHand) && place.Board.overMyHand, Action_PlayCardToHand},
        {Has(state, CardCommand::Attack) && Includes(state.attack_targets(), place.Card), Action_AttackCard},
        {hasAbility && Includes(state.active_ability_targets(), place.Card), Action_ActivateAbilityWithTarget},
        {hasAbility && !state.lane_targets().empty() && lane.IsOverLane, Action_ActivateAbilityLaneTarget},
    };
    for (auto [applies, command] : rules) {
        if (applies)
            return command;
    }
    return ClearState;
}

// Listed targets go before the hand area, so a card in the hand that is a valid target is chosen
// and does not count as a drop on the hand.
InputCommandType QueryEndOfTargetingInputCommandType(const CcgRpc::CardCommandState& state, const DropPlace& place) {
    if (Includes(state.active_ability_targets(), place.Card))
        return Action_ActivateAbilityWithTarget;
    if (TargetsLane(state, GetCurrentLaneTarget(place.Board)))
        return Action_PlayCard;
    if (Includes(state.equip_targets(), place.Card))
        return Action_PlayEquipCardWithTarget;
    if (Includes(state.play_targets(), place.Card))
        return Action_PlayCardWithTarget;
    return Has(state, CardCommand::PlayToHand) && place.Board.overMyHand ? Action_PlayCardToHand : None;
}

// The two equip commands differ: with a target chosen by aiming the context is Position, with a
// plain drop it is Spell. Commands that are not named here, such as ClearState, give Invalid.
TargetingContext DecideTargetingContextForInputCommandType(InputCommandType command) {
    switch (command) {
        case Targeting_Start:
        case Discard_Start:
        case Action_PlayCard:
        case Action_PlayCardWithTarget:
        case Action_PlayCardToHand:
        case Action_PlayEquipCardWithTarget:
            return TargetingContext::Position;
        case Action_PlayInstantCardWithTarget:
        case Action_PlayInstantCardNoTarget:
        case Action_PlayEquipCard:
        case Action_ActivateAbilityWithTarget:
        case Action_ActivateAbilityNoTarget:
        case Action_ActivateAbilityLaneTarget:
            return TargetingContext::Spell;
        case Action_AttackCard:
            return TargetingContext::Attack;
        default:
            return TargetingContext::Invalid;
    }
}

CcgRpc::BoardLaneTarget GetCurrentLaneTarget(const BoardContext& board) {
    if (board.overMyLaneLeft)
        return CcgRpc::MY_LEFT_LANE;
    if (board.overMyLaneRight)
        return CcgRpc::MY_RIGHT_LANE;
    if (board.overOpponentLaneLeft)
        return CcgRpc::OTHER_LEFT_LANE;
    return board.overOpponentLaneRight ? CcgRpc::OTHER_RIGHT_LANE : CcgRpc::NONE;
}

// Whatever is not a left lane counts as the right one, even a pointer over no lane. Callers have
// to check overAnyLane as well, as FindLaneFacts does.
LaneSlot SlotUnderPointer(const BoardContext& board) {
    if (board.overMyLaneLeft || board.overOpponentLaneLeft)
        return {0, board.positionIndexMyLaneLeft};
    return {1, board.positionIndexMyLaneRight};
}

// A positionless card with play targets stays and aims, while one that takes a position is carried
// even if it will need a target after landing.
bool IsCarried(const CcgRpc::CardCommandState& state) {
    return Has(state, CardCommand::PlayToPosition) ||
           (Has(state, CardCommand::PlayPositionless) && state.play_targets().empty());
}

bool TargetingInput_ShouldDropInputToPreventUserMistakes(const RawInput& raw) {
    const Ref<Card3D>& pressed = raw.onDownInput.cardUnderPointer;
    return pressed && pressed->NetUid() != raw.cardUnderPointerId;
}
