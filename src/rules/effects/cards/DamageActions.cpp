#include "rules/effects/cards/DamageActions.h"

#include "rules/NotBuilt.h"

namespace CardActions {

DESCRIBE(Damage) {
    FIELD(HealthLoss);
    FIELD(DamageSource);
    FIELD(UseItemWielderAsDamageSource);
    FIELD(SeparateLogMessages);
}

DESCRIBE(DistributeDamageRandomly) {
    FIELD(TotalDamage);
}

DESCRIBE(Fight) {
    FIELD(InciterSelectors);
}

DESCRIBE(Drain) {
    FIELD(HealthGain);
    FIELD(DrainFromSelector);
}

void Damage::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Damage.Execute");
}

void Damage::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                           int32_t healthLoss, int32_t assetHash, bool separateLogMessages, int32_t actingLaneIndex,
                           int32_t actingLaneType) {
    NotBuilt("CardActions.Damage.StaticExecute");
}

DamageResult Damage::StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard* actingCard,
                                               ServerCard& target, int32_t healthLoss, CcgRpc::HistoryItem* damageItem,
                                               const Hit& hit) {
    return NotBuilt<DamageResult>("CardActions.Damage.StaticExecuteSingleTarget");
}

void DistributeDamageRandomly::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.DistributeDamageRandomly.Execute");
}

void Fight::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Fight.Execute");
}

void Fight::StaticExecute(const TriggerGameState& gameState, ServerCard& instigatorCard, CardSpan recipients,
                          int32_t assetHash) {
    NotBuilt("CardActions.Fight.StaticExecute");
}

void Fight::Attack(const TriggerGameState& gameState, ServerCard& attackingCard, ServerCard& defendingCard) {
    NotBuilt("CardActions.Fight.Attack");
}

void Fight::CounterAttack(const TriggerGameState& gameState, ServerCard& defendingCard, ServerCard& attackingCard,
                          bool defenderIsWounded) {
    NotBuilt("CardActions.Fight.CounterAttack");
}

int32_t Fight::ApplyFightDamage(const TriggerGameState& gameState, ServerCard& instigator, ServerCard& target,
                                int32_t fightPower, bool applyBreakthroughDamage, bool attackerWoundedState) {
    return NotBuilt<int32_t>("CardActions.Fight.ApplyFightDamage");
}

bool Fight::DealBreakthroughDamage(const TriggerGameState& gameState, ServerCard& instigator, ServerCard& target,
                                   int32_t fightPower, bool attackerWoundedState) {
    return NotBuilt<bool>("CardActions.Fight.DealBreakthroughDamage");
}

int32_t Fight::CalculateFightPower(const ServerCard& instigator, const ServerCard& target) {
    return NotBuilt<int32_t>("CardActions.Fight.CalculateFightPower");
}

void Drain::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Drain.Execute");
}

void Drain::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, ServerCard* damagedCard,
                          CardSpan targets, int32_t healthGain, int32_t assetHash, bool allowHealingOnDying) {
    NotBuilt("CardActions.Drain.StaticExecute");
}

}  // namespace CardActions
