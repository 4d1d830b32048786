/*
 * Guesses why a gesture came to nothing, so that the player can be told. The entry point picks one
 * guesser by the state that the input was in, and that guesser weighs the card's zone and
 * attributes against the commands that the list permits. Checks run in order and the first that
 * fits gives the answer, so their order ranks the reasons. Nothing is stored or changed here.
 */
#include "match/input/pointer/InputErrors.h"

#include "match/board/BoardState.h"
#include "match/board/players/PlayerInfoController.h"
#include "match/input/pointer/GestureEnds.h"

using enum InputErrorType;

namespace {

// A missing card, or one without a client card, reads as 0, so the checks below can compare values
// without testing for null first.
int32_t ValueOf(const Ref<Card3D>& card, AttributeType attribute) {
    return card && card->ClientCard ? card->ClientCard->GetAttributeValue(attribute) : 0;
}

// An offer to end the turn stands for the main phase. Without it a hand card gets only the generic
// reason, and board cards and drops get none.
bool IsMainPhase(const BoardInput& input) {
    return input.IsValidCardCommand(CardCommand::EndTurn);
}

// Reads the reason off the targets that the attacker is permitted: a guard among them explains why
// another target was refused.
InputErrorType GuessForGuards(const BoardInput& input, const CcgRpc::CardCommandState& attack) {
    InputErrorType error = IET_None;
    for (int32_t uid : attack.attack_targets()) {
        const Ref<Card3D> target = input.FindCard(CardNetUid(uid));
        if (ValueOf(target, AttributeType::Taunt) <= 0)
            continue;
        // A guard of both lanes settles the answer at once, while a plain one is only remembered.
        // With a plain guard listed first and one of both lanes second, the result is still
        // IET_MustAttackTauntOtherLane.
        if (ValueOf(target, AttributeType::GuardsBothLanes) > 0)
            return IET_MustAttackTauntOtherLane;
        error = IET_MustAttackTaunts;
    }
    return error;
}

// Expects a target with a client card, which GuessForDrop has checked, since the avatar test reads
// it directly.
InputErrorType GuessForAttack(const BoardInput& input, const Ref<Card3D>& attacker, const Ref<Card3D>& target) {
    const Ref<IClientGameZone> from = input.Board().FindGameZoneWithCard(attacker);
    const Ref<IClientGameZone> to = input.Board().FindGameZoneWithCard(target);
    if (!from || !to || target->OwnerNetId == attacker->OwnerNetId || BoardInput::IsHandTypeZone(to->GameZoneName()) ||
        to->GameZoneName() == GameZoneName::SupportBoard)
        return IET_NotValidTarget;
    // Guards come before the target's own traits: a target with Cover gives the guard's message as
    // long as a guard is among the permitted targets.
    if (InputErrorType guards = GuessForGuards(input, input.StateOf(attacker->NetUid())); guards != IET_None)
        return guards;
    if (ValueOf(target, AttributeType::Cover) > 0)
        return IET_CannotAttackCover;
    if (ValueOf(target, AttributeType::Immune) > 0)
        return IET_CannotAttackImmune;
    if (target->ClientCard->HasCardSubtype(CardSubtype::Avatar))
        return IET_CannotAttackAvatar;
    // Lanes are zones of the same name at different positions, so both parts are needed to tell
    // the other lane from another kind of zone.
    if (to->GameZoneName() == from->GameZoneName() && to->ClientGameZonePosition() != from->ClientGameZonePosition())
        return IET_CannotAttackOtherLane;
    // Both cards must have the attribute; one alone falls through to the general answer.
    if (ValueOf(target, AttributeType::AmuletOfOrrithFog) > 0 &&
        ValueOf(attacker, AttributeType::AmuletOfOrrithFog) > 0)
        return IET_AmuletOfOrrithFog;
    return IET_CannotAttackThis;
}

// The card was not allowed to leave the hand.
InputErrorType GuessForHandCard(const BoardInput& input, const Ref<Card3D>& card) {
    // A card with a state in the list has something it may do, so there is no refusal to explain.
    if (card && input.FindState(card->NetUid()))
        return IET_None;
    auto player = input.Board().FindAvatarZone(PlayerControllerType::Player);
    if (!IsMainPhase(input) || !card || !player)
        return IET_GenericCannotPlayCard;
    // A cost equal to the points left is no obstacle: 5 against 4 is reported, 4 against 4 goes on
    // to the next check.
    if (ValueOf(card, AttributeType::ManaCost) > player->GetAP())
        return IET_NotEnoughMana;
    const bool isLimited = ValueOf(player->PlayerAvatar, AttributeType::MaxCardsPlayedPerTurn) > 0;
    // If any card in the hand still has a command, the limit on plays cannot be the cause, and the
    // generic reason is given.
    const bool canPlayAnother = std::ranges::any_of(input.List()->valid_commands(), [&](const auto& state) {
        return BoardInput::ZoneOf(input.FindCard(CardNetUid(state.card_net_uid()))) == GameZoneName::Hand;
    });
    return isLimited && !canPlayAnother ? IET_NoMorePlaysAllowed : IET_GenericCannotPlayCard;
}

// The player's own card on the board was not allowed to act.
InputErrorType GuessForBoardCard(const BoardInput& input, const Ref<Card3D>& card) {
    if (!IsMainPhase(input) || !card || !card->ClientCard || input.FindState(card->NetUid()))
        return IET_None;
    const bool isCreature = card->ClientCard->HasCardSubtype(CardSubtype::Creature);
    // Comes before the used and not ready checks, so a creature with 0 attack is told that, even
    // if it is also listed in one of them.
    if (isCreature && ValueOf(card, AttributeType::Attack) == 0)
        return IET_ZeroAttack;
    if (Includes(input.List()->already_used_card_uids(), card->NetUid()))
        return card->ClientCard->HasCardSubtype(CardSubtype::Support) ? IET_NoAbilityUses : IET_OutOfAttacks;
    if (Includes(input.List()->not_ready_card_uids(), card->NetUid()))
        return IET_FirstTurnNoAttack;
    if (ValueOf(card, AttributeType::Freeze) > 0)
        return IET_Frozen;
    return isCreature ? IET_CannotAttackSpecial : IET_None;
}

// The dragged card was let go over `target`, which may be none.
InputErrorType GuessForDrop(const BoardInput& input, const Ref<Card3D>& card, const Ref<Card3D>& target) {
    if (!IsMainPhase(input) || !card || !target || !target->ClientCard)
        return IET_None;
    const CcgRpc::CardCommandState& state = input.StateOf(card->NetUid());
    switch (BoardInput::ZoneOf(card)) {
        case GameZoneName::CreatureBoard:
            // Letting go over the card itself, or dragging one that has no attack, is no failed
            // attack and gives no message.
            return Has(state, CardCommand::Attack) && target != card ? GuessForAttack(input, card, target) : IET_None;
        case GameZoneName::SupportBoard:
        case GameZoneName::Hand:
            // Only a card that had targets to choose from can have missed them: with 0 + 0 + 0
            // targets the drop stays without a message.
            return state.play_targets_size() + state.active_ability_targets_size() + state.equip_targets_size() > 0
                       ? IET_NotValidTarget
                       : IET_None;
        default:
            return IET_None;
    }
}

// The card was looking for a target when the player pressed something else.
InputErrorType GuessForTarget(const BoardInput& input, const Ref<Card3D>& card, const RawInput& raw) {
    const bool hasChosenCard = raw.cardUnderPointer && !TargetingInput_ShouldDropInputToPreventUserMistakes(raw);
    return hasChosenCard && card && input.FindState(card->NetUid()) ? IET_NotValidTarget : IET_None;
}

}  // namespace

InputErrorType InputErrors::BestGuessForInputError(InputStateType state, const RawInput& raw,
                                                   const Ref<Card3D>& inputCard, const BoardInput& input) {
    // The guessers read the list without checking it, so this test has to come first.
    if (!input.List())
        return IET_None;
    switch (state) {
        case InputStateType::HandFocus:
            return GuessForHandCard(input, inputCard);
        case InputStateType::BoardFocus:
            return GuessForBoardCard(input, inputCard);
        case InputStateType::Dragging:
            return GuessForDrop(input, inputCard, raw.cardUnderPointer);
        case InputStateType::Targeting:
            return GuessForTarget(input, inputCard, raw);
        default:
            return IET_None;
    }
}
