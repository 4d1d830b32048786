#pragma once

#include "config/cards/CardReferences.h"
#include "rules/effects/ActionArguments.h"
#include "rules/history/HistoryItems.h"
#include "rules/moves/InsertPosition.h"

namespace CardActions {

struct MoveToView : ICardAction {
    DESCRIBED(MoveToView, ICardAction)

    ::InsertPosition InsertPosition;

    CardFxAction GetFxActionType() const override { return CardFxAction::ActionMoveCard; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct ChangeLane : ICardAction {
    DESCRIBED(ChangeLane, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::ActionMoveCard; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct ReturnToHand : ICardAction {
    DESCRIBED(ReturnToHand, ICardAction)

    bool DrawCopies = false;
    bool AllowOverHandLimit = false;
    bool VisualizeHiddenCards = false;
    bool SkipDrawingToFullHand = false;
    bool RevealCard = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::ActionMoveCard; }
    void Execute(const CardActionArguments& actionArguments) const override;

    // The card that is now in the hand, or none.
    static ServerCard* StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, ServerCard& targetCard,
                                     PlayerState& toPlayer, bool drawCopy, bool allowOverHandLimit,
                                     bool skipDrawTofullHand, int32_t assetHash, bool visualizeHiddenCards,
                                     bool revealCards);
};

struct ReturnToHandNewOwner : ICardAction {
    DESCRIBED(ReturnToHandNewOwner, ICardAction)

    bool DrawCopies = false;
    bool AllowOverHandLimit = false;
    bool VisualizeHiddenCards = false;
    bool SkipDrawingToFullHand = false;
    bool RevealCard = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::ActionMoveCard; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct ReturnToBoard : ICardAction {
    DESCRIBED(ReturnToBoard, ICardAction)

    ::InsertPosition InsertPosition;
    // Stored by content. A full lane takes no card either way.
    bool DontMoveToFullBoard = true;

    CardFxAction GetFxActionType() const override { return CardFxAction::ActionMoveCard; }
    void Execute(const CardActionArguments& actionArguments) const override;

    // Records the move in `item`. True when the card is on the board.
    static bool StaticExecute(ServerCard& validTarget, PlayerUniqueId toPlayerId,
                              const ::InsertPosition& insertPosition, const TriggerGameState& gameState,
                              const CardConditionalArguments& cardArguments, const LaneIdentifier& laneDecision,
                              CcgRpc::HistoryItem& item, bool dontMoveToFullBoard);
};

struct ReturnToBoardNewOwner : ICardAction {
    DESCRIBED(ReturnToBoardNewOwner, ICardAction)

    ::InsertPosition InsertPosition;
    PlayerRole NewOwner = PlayerRole::Self;
    bool DontMoveToFullBoard = true;

    CardFxAction GetFxActionType() const override { return CardFxAction::ActionMoveCard; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct ReturnToDeck : ICardAction {
    DESCRIBED(ReturnToDeck, ICardAction)

    ::InsertPosition InsertPosition;
    bool HideFromClient = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::ActionMoveCard; }
    void Execute(const CardActionArguments& actionArguments) const override;

    // Without a player, each card goes to its owner's deck.
    static void StaticExecute(const CardActionArguments& actionArguments, const ::InsertPosition& insertPosition,
                              bool hideFromClient, CcgRpc::HistoryType actionType, PlayerState* toPlayer);
};

struct ReturnToDeckNewOwner : ICardAction {
    DESCRIBED(ReturnToDeckNewOwner, ICardAction)

    ::InsertPosition InsertPosition;
    bool HideFromClient = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::ActionMoveCard; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct ReturnToDiscardNewOwner : ICardAction {
    DESCRIBED(ReturnToDiscardNewOwner, ICardAction)

    bool CreateCopies = false;
    bool VisualizeHiddenCards = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::ActionMoveCard; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct SwapPositions : ICardAction {
    DESCRIBED(SwapPositions, ICardAction)

    std::vector<Ptr<ICardConditionalExpression>> SwapWithSelector;

    CardFxAction GetFxActionType() const override { return CardFxAction::ActionMoveCard; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct CreateTokenRelativeToCardOnCreatureBoard : ICardAction {
    DESCRIBED(CreateTokenRelativeToCardOnCreatureBoard, ICardAction)

    EditorCardReference CardReference;
    InsertPosition::PositionComparison Lane = InsertPosition::PositionComparison::SameLane;

    CardFxAction GetFxActionType() const override { return CardFxAction::CreateToken; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct SplitDoubleCard : ICardAction {
    DESCRIBED(SplitDoubleCard, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::SplitDoubleCard; }
    void Execute(const CardActionArguments& actionArguments) const override;

    // The halves. Without a log nothing is written.
    static CardList StaticExecute(const TriggerGameState& gameState, ServerCard& targetCard, HistoryLog* log);
};

}  // namespace CardActions
