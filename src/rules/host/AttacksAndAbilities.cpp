/*
 * Carries out a player's attack, use of an ability or use of the ring in stages. The stage is kept
 * in the step's sequence, and one call does the work of one stage: Processing leaves the sequence
 * open for the next, Complete and Error end it. The first stage checks the decision before it
 * changes anything and opens the history event. For attacks and abilities it also stores the cards
 * in the sequence, from which the later stages take them. Triggers raised in one stage can change
 * the cards before the next, so an attack looks again at whether both still fight.
 */
#include "rules/host/AttacksAndAbilities.h"

#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/commands/CardCommandUtilities.h"
#include "rules/commands/PlayCardHandler.h"
#include "rules/effects/cards/DamageActions.h"
#include "rules/effects/players/PlayerStateActions.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

using ServerEffectUtilities::TriggerDirectEffectEvent;
using ServerEffectUtilities::TriggerEffectEvent;
using enum EffectTriggerType;

// Three more seconds for each attack that begins. A refused one returns before they are added.
static constexpr int32_t BonusTimeForAttackMilliseconds = 3000;

// The zone alone is not enough, since a dying card can still lie on the board.
static bool IsStillFighting(const ServerCard& card) {
    return card.CurrentGameZoneType == GameZoneType::Board && !card.IsDying();
}

// ---- Attacks ----

static void ShowStep(const TriggerGameState& match, CcgRpc::HistoryType type, const ServerCard& attacker,
                     const ServerCard* target) {
    HistoryItemPtr item = NewHistoryItem(type, &attacker);
    // Without a target, as for a cancelled attack, the item is left with what NewHistoryItem took
    // from the attacker.
    if (target) {
        item->set_acting_player_instance_id(attacker.OwnerNetId.Id);
        item->set_target_card_net_uid(target->NetUid.Id);
    }
    match.Log->AddInstant(std::move(item));
}

// A card becomes a veteran once, after its first fight.
static void BecomeVeteran(const TriggerGameState& gameState, ServerCard& card) {
    // The tracker is looked at first, so a veteran raises no second Veteran event. If the event
    // answers false, the tracker stays unset and the card's next fight tries again.
    if (card.QueryAttribute(RareAttributeType::VeteranTracker).Value > 0 ||
        !TriggerDirectEffectEvent(gameState, {Veteran, &card, gameState.Players}))
        return;
    card.SetRareAttribute(RareAttributeType::VeteranTracker, 1);
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_SET_CARD_RARE_ATTRIBUTE);
    *item->add_affected_cards_array() =
        card.HistoryCreate_RareAttributeCard(*gameState.CardCatalog, RareAttributeType::VeteranTracker, 1);
    gameState.Log->AddInstant(std::move(item));
}

static void Fight(const TriggerGameState& gameState, ServerCard& attacker, ServerCard& target) {
    auto count = [&](QuestGoalType goal) {
        ActiveQuestUtilities::ExecuteCardQuestEvent(goal, gameState, &attacker, &target, 1);
    };
    // Either may have somebody who takes the blow.
    ServerCard& struck = CardActions::Damage::FindDamageTaker(*gameState.CardCatalog, target);
    // Both takers are found before the blow falls, because the fight can change what lies on the
    // board.
    ServerCard& struckBack = CardActions::Damage::FindDamageTaker(*gameState.CardCatalog, attacker);
    CardActions::Fight::StaticExecute(gameState, attacker, OneCard(&target), -1);
    count(QuestGoalType::AttackCount);
    // What counts is the death of the card that took the blow. If another card dies in the
    // target's place, the kill counts too, though the quest event still names the target.
    if (struck.IsDying())
        count(QuestGoalType::AttackAndKilledCount);
    // The attacker's event names the card that took its blow, the defender's event the card that
    // took the blow in return. These need not be the attacker and the target themselves.
    TriggerEffectEvent(gameState, {WhenCardAttackComplete, &attacker, &struck, gameState.Players});
    TriggerEffectEvent(gameState, {WhenCardDefendComplete, &target, &struckBack, gameState.Players});
    // Checked after the events above, since they as well as the fight may have taken the attacker
    // off the board.
    if (IsStillFighting(attacker))
        BecomeVeteran(gameState, attacker);
}

// The first stage of an attack. Nothing is stored, logged or added to the clock until the decision
// has passed AttackIsValid.
static DecisionStatus BeginAttack(const PlayerStep& step, const CcgRpc::Decision& decision) {
    const TriggerGameState& match = step.Match;
    if (!PlayCardHandler::AttackIsValid(match, step.Player, decision))
        return DecisionStatus::Error;
    // The results are used without a null check, so a decision may only get this far if both cards
    // exist.
    ServerCard& attacker = *match.CardCatalog->FindDynamicCard(CardNetUid(decision.actor_card_net_uid()));
    ServerCard& target = *match.CardCatalog->FindDynamicCard(CardNetUid(decision.target_card_net_uid()));
    // Strike and Fight read the cards from the sequence, so both must be set before this stage
    // ends.
    step.Sequence().PlayedCard = &attacker;
    step.Sequence().TargetCard = &target;
    step.StartEvent({.Type = CcgRpc::EVENT_ATTACK,
                     .ActingPlayer = step.Player.NetId,
                     .Actor = attacker.NetUid,
                     .Target = target.NetUid});
    // Logged before the trigger, so that the attack is announced ahead of whatever its preparation
    // sets off.
    ShowStep(match, CcgRpc::ACTION_PREP_ATTACK, attacker, &target);
    TriggerEffectEvent(match, {WhenCardPreparesAttack, &attacker, &target, match.Players});
    step.AddBonusMilliseconds(BonusTimeForAttackMilliseconds);
    return DecisionStatus::Processing;
}

// Goes through Prepare, Strike and Fight. Any stage after these lands in the default case and
// completes the attack; a cancel in Strike completes it early.
DecisionStatus AttacksAndAbilities::ProcessAttack(const PlayerStep& step, const CcgRpc::Decision& decision) {
    enum class Stage { Prepare, Strike, Fight };
    const SequenceData& sequence = step.Sequence();
    // Handled ahead of the switch, because the references below need the cards that BeginAttack
    // stores.
    if (sequence.StageAs<Stage>() == Stage::Prepare)
        return BeginAttack(step, decision);
    ServerCard& attacker = *sequence.PlayedCard;
    ServerCard& target = *sequence.TargetCard;
    const TriggerGameState& match = step.Match;
    switch (sequence.StageAs<Stage>()) {
        case Stage::Strike:
            // Raised before the check, so an attack that is called off here still counts as an
            // action.
            attacker.IncrementActionCount();
            if (!IsStillFighting(attacker) || !IsStillFighting(target) || attacker.AttackWasCancelled) {
                // The flag is cleared where it takes effect, or it would cancel the card's next
                // attack as well.
                attacker.AttackWasCancelled = false;
                ShowStep(match, CcgRpc::ACTION_CANCEL_ATTACK, attacker, nullptr);
                return DecisionStatus::Complete;
            }
            // What these two events set off may kill or move either card, which is why Fight
            // checks both again.
            TriggerEffectEvent(match, {WhenCardAttacks, &attacker, &target, match.Players});
            TriggerEffectEvent(match, {WhenCardDefends, &target, &attacker, match.Players});
            return DecisionStatus::Processing;
        case Stage::Fight: {
            // The cull and the journal entry come before it is known whether the blow falls, so
            // they also happen for an attack that is cancelled just below.
            attacker.CullExpiredEnchantments(CullEnchantmentReason::OnAttack, match);
            attacker.AddToJournal(CardJournal::Attacked);
            const bool canStrike = IsStillFighting(attacker) && IsStillFighting(target);
            // Only now, so that the blow is seen with its damage, and after what the attack has triggered.
            if (!canStrike) {
                ShowStep(match, CcgRpc::ACTION_CANCEL_ATTACK, attacker, nullptr);
                return DecisionStatus::Processing;
            }
            ShowStep(match, CcgRpc::ACTION_DO_ATTACK, attacker, &target);
            Fight(match, attacker, target);
            return DecisionStatus::Processing;
        }
        default:
            return DecisionStatus::Complete;
    }
}

// ---- Abilities ----

static DecisionStatus BeginAbility(const PlayerStep& step, const CcgRpc::Decision& decision) {
    const TriggerGameState& match = step.Match;
    if (!PlayCardHandler::ActivateCardIsValid(match, &step.Player, decision))
        return DecisionStatus::Error;
    // As with attacks, the card must exist by now, and it must have an activated ability, since
    // both are dereferenced unchecked.
    ServerCard& card = *match.CardCatalog->FindServerCard(CardNetUid(decision.actor_card_net_uid()));
    const ActivatedAbility& ability = *card.ActivatedAbility;
    step.Sequence().PlayedCard = &card;
    step.StartEvent({.Type = CcgRpc::EVENT_ACTIVATED_ABILITY,
                     .ActingPlayer = step.Player.NetId,
                     .Actor = card.NetUid,
                     .Target = CardNetUid(decision.target_card_net_uid()),
                     .AssetHash = card.FindOverrideOrDefaultAssetHash(CardFxAction::ActivateAbility)});
    // The card stands as its own target in this event. The target that the player chose is only
    // noted in the history event above.
    TriggerEffectEvent(match, {BeforeActivatedAbility, &card, &card, match.Players});
    // Each group becomes a text of its own, queued in the order in which the ability lists them.
    for (const AbilityGroup& group : ability.AbilityGroups)
        step.QueueCardText(step.Texts.Of(ability, group), card, AbilityEffect);
    return DecisionStatus::Processing;
}

// Use checks the decision and queues the texts, Count books the use, and any later stage completes
// the sequence.
DecisionStatus AttacksAndAbilities::ProcessActivate(const PlayerStep& step, const CcgRpc::Decision& decision) {
    enum class Stage { Use, Count };
    const SequenceData& sequence = step.Sequence();
    switch (sequence.StageAs<Stage>()) {
        case Stage::Use:
            return BeginAbility(step, decision);
        case Stage::Count: {
            // A card leaves play with its last use, so each use is counted only after what it does.
            ServerCard& card = *sequence.PlayedCard;
            card.IncrementAbilityUseCount();
            card.IncrementActivationCount();
            // A card that has left the board still gets its counts, but no refresh is logged for
            // it.
            if (card.CurrentGameZoneType == GameZoneType::Board)
                HistoryLoggingUtilities::LogFullCardRefresh(step.Match, OneCard(&card), ClientLog::Ignores);
            // Raised after the counting, so effects that answer it find this use already included.
            TriggerEffectEvent(step.Match, {AfterActivatedAbility, &card, &card, step.Match.Players});
            return DecisionStatus::Processing;
        }
        default:
            return DecisionStatus::Complete;
    }
}

// ---- The ring ----

DecisionStatus AttacksAndAbilities::ProcessRing(const PlayerStep& step) {
    // The ring does all its work in the first stage, so the next call only has to end the
    // sequence.
    if (!step.Sequence().IsAtFirstStage())
        return DecisionStatus::Complete;
    // Both conditions are tested before the event starts, so a refused use leaves no event in the
    // history.
    if (!CardCommandUtilities::ManaRingRequirementsMet(step.Player) ||
        !step.Player.QueryAttribute(AttributeType::RingUsesLeft).HasAttribute) {
        Log::Error(step.Player.Name + " has no use of the ring left");
        return DecisionStatus::Error;
    }
    step.StartEvent({.Type = CcgRpc::EVENT_USE_RING, .ActingPlayer = step.Player.NetId});
    PlayerActions::UseRing::StaticExecute(step.Match, step.Player);
    return DecisionStatus::Processing;
}
