#pragma once

#include "config/cards/CardReferences.h"
#include "rules/effects/ActionArguments.h"
#include "rules/history/HistoryItems.h"
#include "rules/moves/InsertPosition.h"

namespace CardActions {

struct MoveToView : ICardAction {
    CARD_ACTION(MoveToView, ActionMoveCard)

    ::InsertPosition InsertPosition;

    static void StaticExecute(const CardActionArguments& actionArguments, const ::InsertPosition& insertPosition);
};

struct ChangeLane : ICardAction {
    CARD_ACTION(ChangeLane, ActionMoveCard)
};

struct ReturnToHand : ICardAction {
    CARD_ACTION(ReturnToHand, ActionMoveCard)

    bool DrawCopies = false;
    bool AllowOverHandLimit = false;
    bool VisualizeHiddenCards = false;
    bool SkipDrawingToFullHand = false;
    bool RevealCard = false;

    struct Manner {
        bool DrawCopies = false;
        bool AllowOverHandLimit = false;
        bool VisualizeHiddenCards = false;
        bool SkipDrawingToFullHand = false;
        bool RevealCard = false;
        int32_t AssetHash = -1;
    };
    // The card that is now in the hand, or none.
    static ServerCard* StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, ServerCard& targetCard,
                                     PlayerState& toPlayer, const Manner& manner);
};

struct ReturnToHandNewOwner : ICardAction {
    CARD_ACTION(ReturnToHandNewOwner, ActionMoveCard)

    bool DrawCopies = false;
    bool AllowOverHandLimit = false;
    bool VisualizeHiddenCards = false;
    bool SkipDrawingToFullHand = false;
    bool RevealCard = false;
};

struct ReturnToBoard : ICardAction {
    CARD_ACTION(ReturnToBoard, ActionMoveCard)

    ::InsertPosition InsertPosition;
    // Stored by content. A full lane takes no card either way.
    bool DontMoveToFullBoard = true;

    // Records the move in `item`. True when the card is on the board.
    static bool StaticExecute(const ActionArguments& arguments, ServerCard& validTarget, PlayerUniqueId toPlayerId,
                              const ::InsertPosition& insertPosition, CcgRpc::HistoryItem& item);
};

struct ReturnToBoardNewOwner : ICardAction {
    CARD_ACTION(ReturnToBoardNewOwner, ActionMoveCard)

    ::InsertPosition InsertPosition;
    PlayerRole NewOwner = PlayerRole::Self;
    // Stored by content. A full lane takes no card either way.
    bool DontMoveToFullBoard = true;

    // Both record the move in `historyItem`. `items` are those of both boards, then those that the card carries.
    void ReturnTarget(const CardActionArguments& actionArguments, CcgRpc::HistoryItem& historyItem,
                      const CardList& items, ServerCard& validTarget) const;
    // True when the card is on the board.
    bool InternalMoveNewOwner(const CardActionArguments& actionArguments, CcgRpc::HistoryItem& historyItem,
                              const CardList& items, ServerCard& validTarget, const PlayerState& owner) const;
};

struct ReturnToDeck : ICardAction {
    CARD_ACTION(ReturnToDeck, ActionMoveCard)

    ::InsertPosition InsertPosition;
    bool HideFromClient = false;

    // Without a player, each card goes to its owner's deck.
    static void StaticExecute(const CardActionArguments& actionArguments, const ::InsertPosition& insertPosition,
                              bool hideFromClient, CcgRpc::HistoryType actionType, PlayerState* toPlayer);
};

struct ReturnToDeckNewOwner : ICardAction {
    CARD_ACTION(ReturnToDeckNewOwner, ActionMoveCard)

    ::InsertPosition InsertPosition;
    bool HideFromClient = false;
};

struct ReturnToDiscardNewOwner : ICardAction {
    CARD_ACTION(ReturnToDiscardNewOwner, ActionMoveCard)

    bool CreateCopies = false;
    bool VisualizeHiddenCards = false;

    // The card that is now in the discard pile, or none.
    static ServerCard* StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, ServerCard& targetCard,
                                     const PlayerState& toPlayer, bool createCopy, bool visualizeHiddenCards,
                                     int32_t assetHash);
};

struct SwapPositions : ICardAction {
    CARD_ACTION(SwapPositions, ActionMoveCard)

    std::vector<Ptr<ICardConditionalExpression>> SwapWithSelector;
};

struct CreateTokenRelativeToCardOnCreatureBoard : ICardAction {
    CARD_ACTION(CreateTokenRelativeToCardOnCreatureBoard, CreateToken)

    EditorCardReference CardReference;
    InsertPosition::PositionComparison Lane = InsertPosition::PositionComparison::SameLane;
};

struct SplitDoubleCard : ICardAction {
    CARD_ACTION(SplitDoubleCard, SplitDoubleCard)

    // The halves. Without a log nothing is written, and none is discarded from a full hand: both go on to the board.
    static CardList StaticExecute(const TriggerGameState& gameState, ServerCard& targetCard, HistoryLog* log);
};

}  // namespace CardActions
