#include "rules/effects/players/CardMoveActions.h"

#include "rules/NotBuilt.h"

namespace PlayerActions {

DESCRIBE(MoveCards) {
    FIELD(NumCards);
    FIELD(FromZoneName);
    FIELD(FromPosition);
    FIELD(ToZoneType);
    FIELD(ToPosition);
}

DESCRIBE(CustomReturnToHand) {
    FIELD(InsertPosition);
    FIELD(VisualizeHiddenCards);
    FIELD(RareAttributes);
    FIELD(ExtraCardSelector);
    FIELD(SameNameAsCustom);
    FIELD(ExtraCardSort);
    FIELD(SkipDrawingToFullHand);
    FIELD(RevealCard);
}

DESCRIBE(CustomSummonToBoard) {
    FIELD(InsertPosition);
    FIELD(UseSummonBuff);
    FIELD(SummonBuff);
}

DESCRIBE(CustomBanishAll) {
    FIELD(VisualizeHiddenCards);
    FIELD(SkipClientMoveFx);
    FIELD(IgnoreInClientLog);
}

DESCRIBE(ShuffleCardsInZone) {
    FIELD(ZoneName);
}

DESCRIBE(StackDeck::StackRule) {
    FIELD(LossStreak);
    FIELD(CardIdOrder);
}

DESCRIBE(StackDeck) {
    FIELD(StackRules);
}

DESCRIBE(CopyZoneToOtherPlayer) {
    FIELD(ZoneToCopy);
}

DESCRIBE(RevealCards) {
    FIELD(NumCards);
    FIELD(CardRevealSelectors);
    FIELD(DeckSelection);
}

void MoveCards::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.MoveCards.Execute");
}

void CustomReturnToHand::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.CustomReturnToHand.Execute");
}

void CustomSummonToBoard::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.CustomSummonToBoard.Execute");
}

void CustomBanishAll::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.CustomBanishAll.Execute");
}

void ShuffleCardsInZone::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.ShuffleCardsInZone.Execute");
}

void ShuffleCardsInZone::StaticExecute(HistoryLog* log, ServerCardCatalog& cardCatalog, const PlayerState& targetPlayer,
                                       GameZoneName inZone) {
    NotBuilt("PlayerActions.ShuffleCardsInZone.StaticExecute");
}

void StackDeck::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.StackDeck.Execute");
}

void CopyZoneToOtherPlayer::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.CopyZoneToOtherPlayer.Execute");
}

void RevealCards::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.RevealCards.Execute");
}

}  // namespace PlayerActions
