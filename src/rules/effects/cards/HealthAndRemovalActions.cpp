#include "rules/effects/cards/HealthAndRemovalActions.h"

#include "rules/NotBuilt.h"

namespace CardActions {

DESCRIBE(Heal) {
    FIELD(HealthGain);
    FIELD(FullHeal);
    FIELD(HealToAVDValue);
    FIELD(DrainFxSelector);
}

DESCRIBE(Destroy) {
    FIELD(Sacrifice);
}

DESCRIBE(Devour) {}

DESCRIBE(Banish) {
    FIELD(VisualizeHiddenCards);
    FIELD(SkipClientMoveFx);
    FIELD(IgnoreInClientLog);
}

DESCRIBE(Consume) {}

DESCRIBE(Freeze) {
    FIELD(PermanentFreeze);
    FIELD(Type);
}

DESCRIBE(Silence) {}

DESCRIBE(Ward) {}

DESCRIBE(Cover) {
    FIELD(MultipleTurns);
}

DESCRIBE(RemoveCover) {}

void Heal::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Heal.Execute");
}

void Heal::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                         int32_t healthGain, int32_t assetHash, bool fullHeal, bool healToAbsoluteValue,
                         ServerCard* drainFxCard) {
    NotBuilt("CardActions.Heal.StaticExecute");
}

void Destroy::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Destroy.Execute");
}

void Destroy::StaticExecute(const TriggerGameState& gameState, CardSpan targets, ServerCard* actingCard,
                            int32_t assetHash, bool sacrificed) {
    NotBuilt("CardActions.Destroy.StaticExecute");
}

void Destroy::StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard& targetCard,
                                        ServerCard* actingCard, int32_t assetHash, bool sacrificed) {
    NotBuilt("CardActions.Destroy.StaticExecuteSingleTarget");
}

void Devour::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Devour.Execute");
}

void Banish::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Banish.Execute");
}

void Banish::StaticExecute(CardSpan validTargets, const InsertPosition& insertPosition, bool visualizeHiddenCards,
                           const TriggerGameState& gameState, const CardConditionalArguments& cardArguments,
                           const PlayerConditionalArguments& playerArguments, int32_t assetHash, bool skipClientMoveFx,
                           bool ignoreInClientLog, CcgRpc::HistoryType historyType) {
    NotBuilt("CardActions.Banish.StaticExecute");
}

void Consume::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Consume.Execute");
}

void Freeze::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Freeze.Execute");
}

void Freeze::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                           FreezeType freezeType, int32_t assetHash, bool isPermanent) {
    NotBuilt("CardActions.Freeze.StaticExecute");
}

bool Freeze::CanFreeze(const ServerCard& targetCard, bool isPermanent) {
    return NotBuilt<bool>("CardActions.Freeze.CanFreeze");
}

void Silence::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Silence.Execute");
}

void Silence::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                            PlayerState* currentPlayer, int32_t assetHash) {
    NotBuilt("CardActions.Silence.StaticExecute");
}

void Ward::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Ward.Execute");
}

void Ward::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets) {
    NotBuilt("CardActions.Ward.StaticExecute");
}

void Cover::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Cover.Execute");
}

void Cover::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                          bool expireAtStartOfTurn, int32_t assetHash) {
    NotBuilt("CardActions.Cover.StaticExecute");
}

void RemoveCover::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.RemoveCover.Execute");
}

void RemoveCover::StaticExecute(const TriggerGameState& gameState, CardSpan targets) {
    NotBuilt("CardActions.RemoveCover.StaticExecute");
}

}  // namespace CardActions
