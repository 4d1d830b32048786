// What cards do once they are in play: attacks, abilities and the ring.

#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/commands/CardCommandUtilities.h"
#include "rules/commands/PlayCardHandler.h"
#include "rules/effects/cards/DamageActions.h"
#include "rules/effects/players/PlayerStateActions.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/host/Simulation.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/triggers/ServerEffectUtilities.h"

using ServerEffectUtilities::TriggerDirectEffectEvent;
using ServerEffectUtilities::TriggerEffectEvent;
using enum EffectTriggerType;

// A dying card can still be in the board zone, so both tests are needed before it may strike or be
// struck.
static bool IsStillFighting(const ServerCard& card) {
    return card.CurrentGameZoneType == GameZoneType::Board && !card.IsDying();
}

// ---- Attacks ----

// Once for each card, after its first fight.
static void BecomeVeteran(const TriggerGameState& gameState, ServerCard& card) {
    // A tracker above 0 means that the card has had its moment. When the Veteran event returns
    // false the tracker stays as it is, so the next fight tries again.
    if (card.QueryAttribute(RareAttributeType::VeteranTracker).Value > 0 ||
        !TriggerDirectEffectEvent(gameState, {Veteran, &card, gameState.Players}))
        return;
    card.SetRareAttribute(RareAttributeType::VeteranTracker, 1);
    // The log gets the card's record with the tracker at 1, the same value that has just been set
    // on the card.
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_SET_CARD_RARE_ATTRIBUTE);
    *item->add_affected_cards_array() =
        card.HistoryCreate_RareAttributeCard(*gameState.CardCatalog, RareAttributeType::VeteranTracker, 1);
    gameState.Log->AddInstant(std::move(item));
}

// Runs the blows and then everything that hangs on their outcome. ProcessAttack calls it only when
// both cards are still fighting, so nothing here checks that again.
static void Fight(const TriggerGameState& gameState, ServerCard& attacker, ServerCard& target) {
    auto count = [&](QuestGoalType goal) {
        ActiveQuestUtilities::ExecuteCardQuestEvent(goal, gameState, &attacker, &target, 1);
    };
    // Either may have somebody who takes the blow.
    ServerCard& struck = CardActions::Damage::FindDamageTaker(*gameState.CardCatalog, target);
    // Both damage takers are looked up before the blows, because the fight may change who stands
    // in for whom. The events below must name the cards that were really struck.
    ServerCard& struckBack = CardActions::Damage::FindDamageTaker(*gameState.CardCatalog, attacker);
    CardActions::Fight::StaticExecute(gameState, attacker, OneCard(&target), -1);
    count(QuestGoalType::AttackCount);
    // The kill is judged by the card that took the damage, not by the one that was attacked. If B
    // takes the blow for A and dies, the kill counts although A lives on.
    if (struck.IsDying())
        count(QuestGoalType::AttackAndKilledCount);
    TriggerEffectEvent(gameState, {WhenCardAttackComplete, &attacker, &struck, gameState.Players});
    TriggerEffectEvent(gameState, {WhenCardDefendComplete, &target, &struckBack, gameState.Players});
    // Only the attacker can become a veteran here, and only if it has survived both the blows and
    // the two events above.
    if (IsStillFighting(attacker))
        BecomeVeteran(gameState, attacker);
}

// Each call handles one stage: Prepare, Strike, then Fight, and any later stage reports Complete.
// Effects set off in one stage can change the board before the next, so the cards are tested again
// in both Strike and Fight.
Simulation::DecisionStatus Simulation::ProcessAttack(TurnState& turnState, const CcgRpc::Decision& decision) {
    enum class Stage { Prepare, Strike, Fight };
    SequenceData& sequence = *turnState.CurrentSequence;
    // Prepare has to return before the lines below, since BeginAttack is what fills in PlayedCard
    // and TargetCard.
    if (sequence.StageAs<Stage>() == Stage::Prepare)
        return BeginAttack(sequence, decision);
    ServerCard& attacker = *sequence.PlayedCard;
    ServerCard& target = *sequence.TargetCard;
    const TriggerGameState gameState = MakeTriggerGameState();
    switch (sequence.StageAs<Stage>()) {
        case Stage::Strike:
            // The action is counted before the test for cancelling, so an attack that comes to
            // nothing still uses up an action.
            attacker.IncrementActionCount();
            if (!IsStillFighting(attacker) || !IsStillFighting(target) || attacker.AttackWasCancelled) {
                // The mark is cleared once it has done its work. Left set, it would cancel this
                // card's next attack too.
                attacker.AttackWasCancelled = false;
                HistoryLog.AddInstant(NewHistoryItem(CcgRpc::ACTION_CANCEL_ATTACK));
                return DecisionStatus::Complete;
            }
            HistoryLog.AddInstant(NewHistoryItem(CcgRpc::ACTION_DO_ATTACK));
            TriggerEffectEvent(gameState, {WhenCardAttacks, &attacker, &target, Players});
            TriggerEffectEvent(gameState, {WhenCardDefends, &target, &attacker, Players});
            return DecisionStatus::Processing;
        case Stage::Fight:
            // From here on the attack has happened for the attacker: its OnAttack enchantments go
            // and the journal notes it, even if the target has left the board and no blow falls.
            attacker.CullExpiredEnchantments(CullEnchantmentReason::OnAttack, gameState);
            attacker.AddToJournal(CardJournal::Attacked);
            if (IsStillFighting(attacker) && IsStillFighting(target))
                Fight(gameState, attacker, target);
            return DecisionStatus::Processing;
        default:
            return DecisionStatus::Complete;
    }
}

// Turns the player's decision into a running sequence. A refused decision returns before the
// sequence or the history is touched, so no event is left open by it.
Simulation::DecisionStatus Simulation::BeginAttack(SequenceData& sequence, const CcgRpc::Decision& decision) {
    if (!PlayCardHandler::AttackIsValid(*this, *CurrentPlayer, decision))
        return DecisionStatus::Error;
    // Both lookups are dereferenced directly, so this must stay behind the validation.
    ServerCard& attacker = *CardCatalog->FindDynamicCard(CardNetUid(decision.actor_card_net_uid()));
    ServerCard& target = *CardCatalog->FindDynamicCard(CardNetUid(decision.target_card_net_uid()));
    sequence.PlayedCard = &attacker;
    sequence.TargetCard = &target;
    sequence.EventStarted = true;
    HistoryLog.StartEvent({.Type = CcgRpc::EVENT_ATTACK,
                           .ActingPlayer = CurrentPlayer->NetId,
                           .Actor = attacker.NetUid,
                           .Target = target.NetUid});
    HistoryLog.AddInstant(NewHistoryItem(CcgRpc::ACTION_PREP_ATTACK));
    TriggerEffectEvent(MakeTriggerGameState(), {WhenCardPreparesAttack, &attacker, &target, Players});
    // The bonus is given as the attack begins, so one that is cancelled in Strike has earned it as
    // well.
    AddBonusMilliseconds(BonusTimeForAttackMilliseconds);
    return DecisionStatus::Processing;
}

// ---- Abilities ----

Simulation::DecisionStatus Simulation::ProcessActivate(TurnState& turnState, const CcgRpc::Decision& decision) {
    // Use queues the texts of the ability, Count does the bookkeeping in a later call, and the
    // stage after that completes the sequence.
    enum class Stage { Use, Count };
    SequenceData& sequence = *turnState.CurrentSequence;
    switch (sequence.StageAs<Stage>()) {
        case Stage::Use:
            return BeginAbility(sequence, decision);
        case Stage::Count: {
            // A card that spends its last use leaves play, so it counts afterwards.
            ServerCard& card = *sequence.PlayedCard;
            card.IncrementAbilityUseCount();
            card.IncrementActivationCount();
            // The refresh comes after both counters have gone up, so that it shows the new
            // numbers. A card that has left the board gets none.
            if (card.CurrentGameZoneType == GameZoneType::Board)
                HistoryLoggingUtilities::LogFullCardRefresh(MakeTriggerGameState(), OneCard(&card), true);
            TriggerEffectEvent(MakeTriggerGameState(), {AfterActivatedAbility, &card, &card, Players});
            return DecisionStatus::Processing;
        }
        default:
            return DecisionStatus::Complete;
    }
}

// Checks the decision, opens the event and queues the ability. As with attacks, an error returns
// before anything has changed.
Simulation::DecisionStatus Simulation::BeginAbility(SequenceData& sequence, const CcgRpc::Decision& decision) {
    if (!PlayCardHandler::ActivateCardIsValid(*this, CurrentPlayer, decision))
        return DecisionStatus::Error;
    ServerCard& card = *CardCatalog->FindServerCard(CardNetUid(decision.actor_card_net_uid()));
    const ActivatedAbility& ability = *card.ActivatedAbility;
    sequence.PlayedCard = &card;
    sequence.EventStarted = true;
    HistoryLog.StartEvent({.Type = CcgRpc::EVENT_ACTIVATED_ABILITY,
                           .ActingPlayer = CurrentPlayer->NetId,
                           .Actor = card.NetUid,
                           .Target = CardNetUid(decision.target_card_net_uid()),
                           .AssetHash = card.FindOverrideOrDefaultAssetHash(CardFxAction::ActivateAbility)});
    TriggerEffectEvent(MakeTriggerGameState(), {BeforeActivatedAbility, &card, &card, Players});
    // Each group is queued as a text of its own, after the event that announces the ability.
    for (const AbilityGroup& group : ability.AbilityGroups)
        QueueCardText(_cardTexts.Of(ability, group), card, AbilityEffect);
    return DecisionStatus::Processing;
}

// ---- The ring ----

Simulation::DecisionStatus Simulation::ProcessRing(TurnState& turnState) {
    // The ring does all its work in one stage, so the second call has only to report the end.
    if (!turnState.CurrentSequence->IsAtFirstStage())
        return DecisionStatus::Complete;
    // Meeting the requirements is not enough: the player must also have the RingUsesLeft
    // attribute. Both are tested before the event is opened, so a refusal leaves no trace in the
    // history.
    if (!CardCommandUtilities::ManaRingRequirementsMet(*CurrentPlayer) ||
        !CurrentPlayer->QueryAttribute(AttributeType::RingUsesLeft).HasAttribute) {
        Log::Error(CurrentPlayer->Name + " has no use of the ring left");
        return DecisionStatus::Error;
    }
    turnState.CurrentSequence->EventStarted = true;
    HistoryLog.StartEvent({.Type = CcgRpc::EVENT_USE_RING,
                           .ActingPlayer = Players[static_cast<size_t>(turnState.ActivePlayerIndex)]->NetId});
    PlayerActions::UseRing::StaticExecute(MakeTriggerGameState(), *CurrentPlayer);
    return DecisionStatus::Processing;
}
