#include "rules/effects/players/CreationActions.h"

#include "rules/NotBuilt.h"

namespace PlayerActions {

DESCRIBE(CreateToken) {
    FIELD(CardReference);
    FIELD(CreateInZoneType);
    FIELD(NumTokens);
    FIELD(FillLane);
    FIELD(SanitizeRule);
    FIELD(InsertPosition);
    FIELD(RareAttributes);
    FIELD(TokenBuff);
    FIELD(FailureCard);
    FIELD(MergeTokenMessages);
    FIELD(RevealToken);
}

DESCRIBE(CreateCardFromTemplate) {
    FIELD(CardReference);
    FIELD(CreateInZoneType);
    FIELD(ManaCost);
    FIELD(Attack);
    FIELD(Health);
    FIELD(InsertPosition);
    FIELD(SanitizeRule);
}

CardList ExecuteCreateTokenAtPosition(const TriggerGameState& gameState, const TokenCreation& creation,
                                      bool obeyHandLimit, CcgRpc::HistoryType historyType, bool transformed) {
    return NotBuilt<CardList>("PlayerActions.ExecuteCreateTokenAtPosition");
}

void FinishTokenCreation(const TriggerGameState& gameState, CardSpan createdTokens, const TokenCreation& creation,
                         CcgRpc::HistoryType historyType) {
    NotBuilt("PlayerActions.FinishTokenCreation");
}

void CreateToken::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.CreateToken.Execute");
}

CardList CreateToken::StaticExecute(const TriggerGameState& gameState, const TokenCreation& creation) {
    return NotBuilt<CardList>("PlayerActions.CreateToken.StaticExecute");
}

void CreateCardFromTemplate::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.CreateCardFromTemplate.Execute");
}

ServerCard* CreateCardFromTemplate::StaticExecute(const TriggerGameState& gameState, PlayerUniqueId playerId,
                                                  const CardConditionalArguments& cardArguments,
                                                  const Template& cardTemplate) {
    return NotBuilt<ServerCard*>("PlayerActions.CreateCardFromTemplate.StaticExecute");
}

}  // namespace PlayerActions

namespace CardTransformUtilities {

CardList CompleteTransformationAtPosition(const TriggerGameState& gameState, TokenCreation creation,
                                          const ServerCard* copyingCard, const FailureCard* failureCard,
                                          int32_t failurePowerValue) {
    return NotBuilt<CardList>("CardTransformUtilities.CompleteTransformationAtPosition");
}

}  // namespace CardTransformUtilities
