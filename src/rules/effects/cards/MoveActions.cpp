#include "rules/effects/cards/MoveActions.h"

#include "rules/NotBuilt.h"

namespace CardActions {

DESCRIBE(MoveToView) {
    FIELD(InsertPosition);
}

DESCRIBE(ChangeLane) {}

DESCRIBE(ReturnToHand) {
    FIELD(DrawCopies);
    FIELD(AllowOverHandLimit);
    FIELD(VisualizeHiddenCards);
    FIELD(SkipDrawingToFullHand);
    FIELD(RevealCard);
}

DESCRIBE(ReturnToHandNewOwner) {
    FIELD(DrawCopies);
    FIELD(AllowOverHandLimit);
    FIELD(VisualizeHiddenCards);
    FIELD(SkipDrawingToFullHand);
    FIELD(RevealCard);
}

DESCRIBE(ReturnToBoard) {
    FIELD(InsertPosition);
    FIELD(DontMoveToFullBoard);
}

DESCRIBE(ReturnToBoardNewOwner) {
    FIELD(InsertPosition);
    FIELD(NewOwner);
    FIELD(DontMoveToFullBoard);
}

DESCRIBE(ReturnToDeck) {
    FIELD(InsertPosition);
    FIELD(HideFromClient);
}

DESCRIBE(ReturnToDeckNewOwner) {
    FIELD(InsertPosition);
    FIELD(HideFromClient);
}

DESCRIBE(ReturnToDiscardNewOwner) {
    FIELD(CreateCopies);
    FIELD(VisualizeHiddenCards);
}

DESCRIBE(SwapPositions) {
    FIELD(SwapWithSelector);
}

DESCRIBE(CreateTokenRelativeToCardOnCreatureBoard) {
    FIELD(CardReference);
    FIELD(Lane);
}

DESCRIBE(SplitDoubleCard) {}

void MoveToView::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.MoveToView.Execute");
}

void ChangeLane::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.ChangeLane.Execute");
}

void ReturnToHand::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.ReturnToHand.Execute");
}

ServerCard* ReturnToHand::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard,
                                        ServerCard& targetCard, PlayerState& toPlayer, bool drawCopy,
                                        bool allowOverHandLimit, bool skipDrawTofullHand, int32_t assetHash,
                                        bool visualizeHiddenCards, bool revealCards) {
    return NotBuilt<ServerCard*>("CardActions.ReturnToHand.StaticExecute");
}

void ReturnToHandNewOwner::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.ReturnToHandNewOwner.Execute");
}

void ReturnToBoard::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.ReturnToBoard.Execute");
}

bool ReturnToBoard::StaticExecute(ServerCard& validTarget, PlayerUniqueId toPlayerId,
                                  const ::InsertPosition& insertPosition, const TriggerGameState& gameState,
                                  const CardConditionalArguments& cardArguments, const LaneIdentifier& laneDecision,
                                  CcgRpc::HistoryItem& item, bool dontMoveToFullBoard) {
    return NotBuilt<bool>("CardActions.ReturnToBoard.StaticExecute");
}

void ReturnToBoardNewOwner::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.ReturnToBoardNewOwner.Execute");
}

void ReturnToDeck::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.ReturnToDeck.Execute");
}

void ReturnToDeck::StaticExecute(const CardActionArguments& actionArguments, const ::InsertPosition& insertPosition,
                                 bool hideFromClient, CcgRpc::HistoryType actionType, PlayerState* toPlayer) {
    NotBuilt("CardActions.ReturnToDeck.StaticExecute");
}

void ReturnToDeckNewOwner::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.ReturnToDeckNewOwner.Execute");
}

void ReturnToDiscardNewOwner::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.ReturnToDiscardNewOwner.Execute");
}

void SwapPositions::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.SwapPositions.Execute");
}

void CreateTokenRelativeToCardOnCreatureBoard::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.CreateTokenRelativeToCardOnCreatureBoard.Execute");
}

void SplitDoubleCard::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.SplitDoubleCard.Execute");
}

CardList SplitDoubleCard::StaticExecute(const TriggerGameState& gameState, ServerCard& targetCard, HistoryLog* log) {
    return NotBuilt<CardList>("CardActions.SplitDoubleCard.StaticExecute");
}

}  // namespace CardActions
