#include "rules/effects/players/PlayerStateActions.h"

#include "rules/NotBuilt.h"

namespace PlayerActions {

DESCRIBE(ModifyMana) {
    FIELD(Amount);
}

DESCRIBE(SetMana) {
    FIELD(Value);
}

DESCRIBE(SetAttribute) {
    FIELD(AttributeName);
    FIELD(Value);
}

DESCRIBE(ModifyRareAttribute) {
    FIELD(ModificationType);
    FIELD(AttributeName);
    FIELD(Value);
    FIELD(NoLogForClient);
}

DESCRIBE(ModifyMatchStat) {
    FIELD(ModificationType);
    FIELD(StatType);
    FIELD(Value);
}

DESCRIBE(IncrementShoutLevel) {
    FIELD(CardReference);
}

DESCRIBE(ChangeLaneType) {
    FIELD(OldLaneType);
    FIELD(NewLaneType);
}

DESCRIBE(UseRing) {}

DESCRIBE(DamageAvatarOfPlayer) {
    FIELD(Amount);
    FIELD(AssetHash);
}

DESCRIBE(BreakRunesOfPlayer) {
    FIELD(NumRunes);
    FIELD(AssetHash);
}

DESCRIBE(HealRunes) {
    FIELD(HealthGain);
    FIELD(SetToAVDValue);
}

void ModifyMana::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.ModifyMana.Execute");
}

void ModifyMana::StaticExecute(const TriggerGameState& gameState, PlayerState& targetPlayer, int32_t amount) {
    NotBuilt("PlayerActions.ModifyMana.StaticExecute");
}

void SetMana::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.SetMana.Execute");
}

void SetMana::StaticExecute(const TriggerGameState& gameState, PlayerState& targetPlayer, int32_t value) {
    NotBuilt("PlayerActions.SetMana.StaticExecute");
}

void SetAttribute::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.SetAttribute.Execute");
}

void SetAttribute::StaticExecute(HistoryLog* log, PlayerState& targetPlayer, AttributeType attributeName,
                                 int32_t value) {
    NotBuilt("PlayerActions.SetAttribute.StaticExecute");
}

void ModifyRareAttribute::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.ModifyRareAttribute.Execute");
}

void ModifyMatchStat::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.ModifyMatchStat.Execute");
}

void IncrementShoutLevel::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.IncrementShoutLevel.Execute");
}

void ChangeLaneType::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.ChangeLaneType.Execute");
}

void ChangeLaneType::StaticExecute(HistoryLog* log, ServerCardCatalog& cardCatalog, const PlayerState& targetPlayer,
                                   CardLaneType oldLaneType, CardLaneType newLaneType) {
    NotBuilt("PlayerActions.ChangeLaneType.StaticExecute");
}

void UseRing::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.UseRing.Execute");
}

bool UseRing::StaticExecute(const TriggerGameState& gameState, PlayerState& player) {
    return NotBuilt<bool>("PlayerActions.UseRing.StaticExecute");
}

void DamageAvatarOfPlayer::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.DamageAvatarOfPlayer.Execute");
}

void DamageAvatarOfPlayer::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard,
                                         PlayerState& targetPlayer, int32_t amount, int32_t assetHash) {
    NotBuilt("PlayerActions.DamageAvatarOfPlayer.StaticExecute");
}

void BreakRunesOfPlayer::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.BreakRunesOfPlayer.Execute");
}

void BreakRunesOfPlayer::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard,
                                       PlayerState& targetPlayer, int32_t amount, int32_t assetHash) {
    NotBuilt("PlayerActions.BreakRunesOfPlayer.StaticExecute");
}

void HealRunes::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.HealRunes.Execute");
}

void HealRunes::StaticExecute(const TriggerGameState& gameState, PlayerSpan targets, int32_t healthGain,
                              bool setRunesToAbsoluteValue) {
    NotBuilt("PlayerActions.HealRunes.StaticExecute");
}

}  // namespace PlayerActions
