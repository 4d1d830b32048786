#include "rules/effects/cards/StatActions.h"

#include "rules/NotBuilt.h"

namespace CardActions {

DESCRIBE(Buff) {
    FIELD(Enchantment);
    FIELD(IgnoreInClientLog);
    FIELD(SanitizeRule);
    FIELD(SimultaneousFx);
}

DESCRIBE(SetOnBoardStats) {
    FIELD(Enchantment);
    FIELD(IgnoreInClientLog);
    FIELD(SanitizeRule);
    FIELD(SimultaneousFx);
}

DESCRIBE(BuffAttributeToValue) {
    FIELD(AttributeName);
    FIELD(ModificationType);
    FIELD(Value);
    FIELD(EvalPerTarget);
    FIELD(Permanent);
    FIELD(UseItemWielderAsSelf);
    FIELD(DisplayTitle);
    FIELD(DisplayText);
    FIELD(IgnoreInClientLog);
}

DESCRIBE(BuffTriggerAttributeToValue) {
    FIELD(ModificationType);
    FIELD(Value);
    FIELD(EvalPerTarget);
    FIELD(Permanent);
    FIELD(UseItemWielderAsSelf);
    FIELD(DisplayTitle);
    FIELD(DisplayText);
    FIELD(IgnoreInClientLog);
    FIELD(SanitizeRule);
    FIELD(MergeFx);
}

DESCRIBE(BuffAttributeByAttack) {
    FIELD(ToAttributeName);
    FIELD(ModificationType);
    FIELD(FromAttributeName);
    FIELD(Permanent);
    FIELD(UseItemWielderAsSelf);
    FIELD(DisplayTitle);
    FIELD(DisplayText);
    FIELD(IgnoreInClientLog);
}

DESCRIBE(BuffAttributeByHealth) {
    FIELD(ToAttributeName);
    FIELD(ModificationType);
    FIELD(Permanent);
    FIELD(UseItemWielderAsSelf);
    FIELD(DisplayTitle);
    FIELD(DisplayText);
    FIELD(IgnoreInClientLog);
}

DESCRIBE(BuffStatsToEqual) {
    FIELD(Direction);
    FIELD(Permanent);
    FIELD(DisplayTitle);
    FIELD(DisplayText);
    FIELD(IgnoreInClientLog);
}

DESCRIBE(SwapCombatStats) {}

DESCRIBE(Debuff) {
    FIELD(Enchantment);
    FIELD(SkipLogging);
    FIELD(SanitizeRule);
}

DESCRIBE(StackingBuff) {
    FIELD(Enchantment);
    FIELD(StackCount);
    FIELD(SanitizeRule);
}

DESCRIBE(StackingDebuff) {
    FIELD(Enchantment);
    FIELD(StackCount);
    FIELD(SanitizeRule);
}

DESCRIBE(DrustaneBuff) {
    FIELD(Enchantment);
    FIELD(SanitizeRule);
}

DESCRIBE(ModifyRareAttribute) {
    FIELD(ModificationType);
    FIELD(AttributeName);
    FIELD(Value);
    FIELD(NoLogForClient);
}

void Buff::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Buff.Execute");
}

void Buff::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                         const Ptr<const ::Enchantment>& enchantment, EnchantmentType enchantmentType, bool skipLogging,
                         const Display& display) {
    NotBuilt("CardActions.Buff.StaticExecute");
}

void Buff::LogToHistory(const TriggerGameState& gameState, CardSpan targets, const Display& display) {
    NotBuilt("CardActions.Buff.LogToHistory");
}

Buff::BuffQuestData Buff::GatherBuffQuestData(const ServerCard& target) {
    return NotBuilt<Buff::BuffQuestData>("CardActions.Buff.GatherBuffQuestData");
}

void Buff::ExecuteQuestEvents(const BuffQuestData& beforeBuff, const BuffQuestData& afterBuff,
                              const TriggerGameState& gameState, ServerCard* actingCard, ServerCard& targetCard) {
    NotBuilt("CardActions.Buff.ExecuteQuestEvents");
}

void SetOnBoardStats::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.SetOnBoardStats.Execute");
}

void BuffAttributeToValue::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.BuffAttributeToValue.Execute");
}

void BuffTriggerAttributeToValue::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.BuffTriggerAttributeToValue.Execute");
}

void BuffAttributeByAttack::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.BuffAttributeByAttack.Execute");
}

void BuffAttributeByHealth::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.BuffAttributeByHealth.Execute");
}

void BuffStatsToEqual::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.BuffStatsToEqual.Execute");
}

void SwapCombatStats::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.SwapCombatStats.Execute");
}

void Debuff::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Debuff.Execute");
}

void StackingBuff::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.StackingBuff.Execute");
}

void StackingBuff::StaticExecuteSingleTarget(const TriggerGameState& triggerGameState, ServerCard* actingCard,
                                             ServerCard& validTarget, const Ptr<const ::Enchantment>& enchantment,
                                             int32_t stackCount) {
    NotBuilt("CardActions.StackingBuff.StaticExecuteSingleTarget");
}

void StackingDebuff::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.StackingDebuff.Execute");
}

void DrustaneBuff::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.DrustaneBuff.Execute");
}

void ModifyRareAttribute::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.ModifyRareAttribute.Execute");
}

}  // namespace CardActions
