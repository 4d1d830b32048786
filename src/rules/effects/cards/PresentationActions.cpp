#include "rules/effects/cards/PresentationActions.h"

#include "rules/NotBuilt.h"

namespace CardActions {

DESCRIBE(TriggerIconFx) {
    FIELD(Type);
}

DESCRIBE(PlayCustomFx) {
    FIELD(UseSelectorAsSource);
    FIELD(IgnoreWhenOnlyEvent);
    FIELD(SanitizeRule);
    FIELD(Selector);
}

DESCRIBE(PlaySuccessVO) {}

DESCRIBE(PlayFailureVO) {}

DESCRIBE(SetLogMessageSourceCard) {}

DESCRIBE(SetPremiumState) {
    FIELD(Premium);
}

DESCRIBE(SetRevealedState) {
    FIELD(Reveal);
}

DESCRIBE(ProcessDiscards) {}

void TriggerIconFx::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.TriggerIconFx.Execute");
}

void TriggerIconFx::StaticExecute(HistoryLog* log, const ServerCard* serverCard, UIGameMechanicTypes mechanicType) {
    NotBuilt("CardActions.TriggerIconFx.StaticExecute");
}

void PlayCustomFx::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.PlayCustomFx.Execute");
}

void PlaySuccessVO::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.PlaySuccessVO.Execute");
}

void PlayFailureVO::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.PlayFailureVO.Execute");
}

void SetLogMessageSourceCard::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.SetLogMessageSourceCard.Execute");
}

void SetPremiumState::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.SetPremiumState.Execute");
}

void SetPremiumState::StaticExecute(HistoryLog* log, const ServerCardCatalog& cardCatalog, CardSpan targetCards,
                                    ServerCard* actingCard, int32_t assetHash, bool premiumState) {
    NotBuilt("CardActions.SetPremiumState.StaticExecute");
}

void SetRevealedState::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.SetRevealedState.Execute");
}

void SetRevealedState::StaticExecute(HistoryLog* log, const ServerCardCatalog& cardCatalog, CardSpan targetCards,
                                     ServerCard* actingCard, int32_t assetHash, bool revealState) {
    NotBuilt("CardActions.SetRevealedState.StaticExecute");
}

}  // namespace CardActions
