/*
 * Turns the command that ends a gesture into a decision for the session. SendDecision takes the
 * card from the command context and the target from what lies under the pointer in this frame, and
 * for most commands hands both to BoardInput::Decide together with the session method to call. A
 * plain play and a play with a discard have methods of their own, because they also need the board
 * position or the discard prompt. Without a list of commands nothing is sent and no card is
 * detached.
 */
#include "base/Log.h"
#include "match/hud/MatchUI.h"
#include "match/hud/prompts/DiscardController.h"
#include "match/input/pointer/PointerInput.h"

using Session = GameNetworkManager;
using Type = InputCommandType;

// The card stays where it was let go, until the host's history moves it.
static bool DetachesCard(InputCommandType command) {
    // Action_PlayCardWithTarget is left out: it ends an aiming, and BeginAiming has already ended
    // the drag visuals by then.
    return command == Type::Action_PlayCard || command == Type::Action_PlayCardToHand ||
           command == Type::Action_PlayInstantCardNoTarget || command == Type::Action_PlayInstantCardWithTarget ||
           command == Type::Action_PlayEquipCard;
}

void PointerInput::SendDecision(InputCommandType command) {
    if (!_input.List())
        return;
    // Lane and slot were stored when the aiming or the discard began. They can't be read from the
    // pointer now, as it has moved on to a target.
    const InputState::Command& play = _inputState.CommandContext;
    const CardNetUid card = play.SourceCardId;
    const CardNetUid target = _rawInput.cardUnderPointerId;
    if (DetachesCard(command))
        _input.Conductor().DetachDragCard(PlayerControllerType::Player);

    switch (command) {
        case Type::Action_PlayCard:
            return Action_PlayCard();
        case Type::Action_PlayCardWithTarget:
            // Counterpart of PredictPlay in Targeting_Start, called before the real play goes out.
            _input.ForgetPredictedPlay();
            return _input.Decide(&Session::PlayCardWithTarget, card, target, play.LaneIndex, play.SlotIndex);
        case Type::Action_PlayCardWithDiscard:
            return Action_PlayCardWithDiscard();
        case Type::Action_PlayCardToHand:
            return _input.Decide(&Session::PlayCardToHand, card);
        case Type::Action_PlayInstantCardWithTarget:
            return _input.Decide(&Session::PlayInstantCardWithTarget, card, target);
        case Type::Action_PlayInstantCardNoTarget:
            return _input.Decide(&Session::PlayInstantCardNoTarget, card);
        case Type::Action_PlayEquipCardWithTarget:
            // The two other cards were settled one after the other: EquipCardId when the aiming
            // began, the target only now.
            return _input.Decide(&Session::PlayEquipCardWithTarget, card, play.EquipCardId, target);
        case Type::Action_PlayEquipCard:
            return _input.Decide(&Session::PlayEquipCard, card, target);
        case Type::Action_ActivateAbilityWithTarget:
            return _input.Decide(&Session::ActivateAbilityWithTarget, card, target);
        case Type::Action_ActivateAbilityNoTarget:
            // The card is read from the focus, because FocusOn leaves the command context empty
            // until a drag or a question fills it.
            return _input.ActivateAbilityNoTarget(_input.FindCard(_inputState.FocusContext.FocusCardId));
        case Type::Action_ActivateAbilityLaneTarget:
            return _input.Decide(&Session::ActivateAbilityOnLane, card,
                                 GetCurrentLaneTarget(_input.Board().QueryBoardContext(_rawInput.worldPosition)));
        case Type::Action_AttackCard:
            return _input.AttackCard(card, target);
        case Type::Action_EndTurn:
            return _input.Action_EndTurn();
        case Type::Action_UseRing:
            return _input.Decide(&Session::UseRing);
        case Type::Action_DeclineToPlay:
            return _input.Decide(&Session::DeclineDecision);
        case Type::Action_DeclineToBetray:
            return _input.Decide(&Session::BetrayDecline, card);
        case Type::Betray_Choice:
            return _input.Decide(&Session::BetrayChoice, card, target);
        case Type::Custom_Complete:
            return _input.AnswerCustomChoice();
        default:
            Log::Warning("Unhandled InputCommandType " + ToString(command));
    }
}

void PointerInput::Action_PlayCard() {
    const BoardContext board = _input.Board().QueryBoardContext(_rawInput.worldPosition);
    // A card with lane targets is played on a lane as a whole. Other cards also send their
    // position within the lane.
    if (!_input.StateOf(Source()).lane_targets().empty())
        return _input.Decide(&Session::PlayCardOnLane, Source(), GetCurrentLaneTarget(board));
    const LaneSlot slot = SlotUnderPointer(board);
    _input.Decide(&Session::PlayCard, Source(), slot.LaneIndex, slot.PositionIndex);
}

void PointerInput::Action_PlayCardWithDiscard() {
    const InputState::Command& play = _inputState.CommandContext;
    // With no card selected, nothing is sent.
    if (Ref<Card3D> discarded = _input.Hud().DiscardController->SelectedCard())
        _input.Decide(&Session::PlayCardWithDiscard, Source(), discarded->NetUid(), play.LaneIndex, play.SlotIndex);
}
