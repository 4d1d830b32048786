#pragma once

#include "config/cards/Card.h"
#include "rules/effects/ActionArguments.h"
#include "rules/history/HistoryItems.h"
#include "rules/state/ServerCardCatalog.h"

namespace PlayerActions {

struct DrawCards : IPlayerAction {
    PLAYER_ACTION(DrawCards, Invalid)
    // Whose deck it is.
    NESTED_ENUM(DrawDeck, int32_t, Self, Opponent);

    ActionValueData NumCards{1};
    bool StopAtHandLimit = false;
    // A draw from an empty deck does nothing.
    bool IgnoreDeckingRule = false;
    DrawDeck DrawFrom = DrawDeck::Self;
    ServerCardCatalog::MoveOperationType OperationType = ServerCardCatalog::MoveOperationType::Untyped;

    struct Manner {
        DrawDeck DrawFrom = DrawDeck::Self;
        ServerCardCatalog::MoveOperationType OperationType = ServerCardCatalog::MoveOperationType::Untyped;
        bool IgnoreDeckingRule = false;
        bool StopAtHandLimit = false;
        int32_t AssetHash = -1;
    };
    // Answers the cards drawn since the last item that was written.
    static CardList StaticExecute(const TriggerGameState& gameState, PlayerState& player, int32_t numCards,
                                  const Manner& manner);
    // Draws for the cards that a mulligan gave back. The new ones take their `places` in the hand, which must be in
    // rising order.
    static void DrawReplacements(const TriggerGameState& gameState, PlayerState& player,
                                 const std::vector<int32_t>& places);
    static void LogDrawnCards(const TriggerGameState& gameState, CcgRpc::HistoryType actionType, CardSpan drawnCards,
                              int32_t assetHash);
    // What a draw from an empty deck costs the player.
    static void DrawOutOfCardsCard(const TriggerGameState& gameState, PlayerState& player);
};

struct DrawAndPlayCard : IPlayerAction {
    PLAYER_ACTION(DrawAndPlayCard, Invalid)

    std::vector<Ptr<ICardConditionalExpression>> CardSelectors;
    CardListSort SelectorSort;
    bool RequireProphecyToPlay = false;
    bool IgnoreManaCostRestrictions = false;
};

struct DrawAndPlayMultipleCards : IPlayerAction {
    PLAYER_ACTION(DrawAndPlayMultipleCards, Invalid)

    std::vector<Ptr<ICardConditionalExpression>> CardSelectors;
    CardListSort SelectorSort;
    bool RequireProphecyToPlay = false;
    bool IgnoreManaCostRestrictions = false;
};

struct CustomDrawFromDeck : IPlayerAction {
    PLAYER_ACTION(CustomDrawFromDeck, ActionMoveCard)

    std::vector<RareAttributeDefault> DrawnCardDefaults;
    bool SkipDrawingToFullHand = false;
};

struct RefreshHand : IPlayerAction {
    PLAYER_ACTION(RefreshHand, Invalid)

    // 0 for the hand size.
    int32_t NumDrawOverride = 0;
    ServerCardCatalog::MoveOperationType OperationType = ServerCardCatalog::MoveOperationType::Untyped;

    static void StaticExecute(const TriggerGameState& gameState, ServerCardCatalog::MoveOperationType operationType,
                              PlayerSpan targets, int32_t drawOverride);
};

}  // namespace PlayerActions
