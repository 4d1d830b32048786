#include "rules/effects/players/DrawActions.h"

#include "rules/NotBuilt.h"

namespace PlayerActions {

DESCRIBE(DrawCards) {
    FIELD(NumCards);
    FIELD(StopAtHandLimit);
    FIELD(IgnoreDeckingRule);
    FIELD(DrawFrom);
    FIELD(OperationType);
}

DESCRIBE(DrawAndPlayCard) {
    FIELD(CardSelectors);
    FIELD(SelectorSort);
    FIELD(RequireProphecyToPlay);
    FIELD(IgnoreManaCostRestrictions);
}

DESCRIBE(DrawAndPlayMultipleCards) {
    FIELD(CardSelectors);
    FIELD(SelectorSort);
    FIELD(RequireProphecyToPlay);
    FIELD(IgnoreManaCostRestrictions);
}

DESCRIBE(CustomDrawFromDeck) {
    FIELD(DrawnCardDefaults);
    FIELD(SkipDrawingToFullHand);
}

DESCRIBE(RefreshHand) {
    FIELD(NumDrawOverride);
    FIELD(OperationType);
}

void DrawCards::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.DrawCards.Execute");
}

CardList DrawCards::StaticExecute(const TriggerGameState& gameState, PlayerState& player, int32_t numCards,
                                  DrawDeck deckSelection, ServerCardCatalog::MoveOperationType operationType,
                                  bool ignoreDeckingRule, bool stopAtHandLimit, int32_t assetHash) {
    return NotBuilt<CardList>("PlayerActions.DrawCards.StaticExecute");
}

CardList DrawCards::StaticExecute(const TriggerGameState& gameState, ServerCardCatalog::MoveOperationType operationType,
                                  PlayerState& target, int32_t numCards, int32_t fxAssetHash) {
    return NotBuilt<CardList>("PlayerActions.DrawCards.StaticExecute");
}

void DrawCards::LogDrawnCards(CcgRpc::HistoryType actionType, HistoryLog* log, PlayerSpan players,
                              const ServerCardCatalog& cardCatalog, CardSpan drawnCards, int32_t assetHash) {
    NotBuilt("PlayerActions.DrawCards.LogDrawnCards");
}

void DrawCards::DrawOutOfCardsCard(const TriggerGameState& gameState, PlayerState& player) {
    NotBuilt("PlayerActions.DrawCards.DrawOutOfCardsCard");
}

void DrawAndPlayCard::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.DrawAndPlayCard.Execute");
}

void DrawAndPlayMultipleCards::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.DrawAndPlayMultipleCards.Execute");
}

void CustomDrawFromDeck::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.CustomDrawFromDeck.Execute");
}

void RefreshHand::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.RefreshHand.Execute");
}

void RefreshHand::StaticExecute(const TriggerGameState& gameState, ServerCardCatalog::MoveOperationType operationType,
                                PlayerSpan targets, int32_t drawOverride) {
    NotBuilt("PlayerActions.RefreshHand.StaticExecute");
}

}  // namespace PlayerActions
