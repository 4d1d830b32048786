#pragma once

#include "config/cards/Card.h"
#include "rules/effects/ActionArguments.h"
#include "rules/moves/InsertPosition.h"

struct CustomDisplayCard;

// Move, shuffle and reveal cards. Those named `Custom...` act on the card that the player chose.
namespace PlayerActions {

// The only offer that a choice left. None, with a log line, when there is no such choice.
const CustomDisplayCard* FindChosenOffer(const TriggerGameState& gameState, const std::string& action,
                                         const char* purpose = "");

struct MoveCards : IPlayerAction {
    PLAYER_ACTION(MoveCards, Invalid)

    ActionValueData NumCards;
    GameZoneName FromZoneName = GameZoneName::None;
    CardInsertionType FromPosition = CardInsertionType::Top;
    GameZoneType ToZoneType = GameZoneType();
    CardInsertionType ToPosition = CardInsertionType::Bottom;

    static void StaticExecute(const TriggerGameState& gameState, const PlayerState& targetPlayer, GameZoneName fromZone,
                              CardInsertionType fromPosition, GameZoneType toZone, CardInsertionType toPosition,
                              int32_t numCards, int32_t assetHash);
};

struct CustomReturnToHand : IPlayerAction {
    PLAYER_ACTION(CustomReturnToHand, Invalid)

    // Stored by content and never read.
    ::InsertPosition InsertPosition;
    bool VisualizeHiddenCards = false;
    std::vector<RareAttributeDefault> RareAttributes;
    std::vector<Ptr<ICardConditionalExpression>> ExtraCardSelector;
    bool SameNameAsCustom = false;
    CardListSort ExtraCardSort;
    bool SkipDrawingToFullHand = false;
    bool RevealCard = false;
};

struct CustomSummonToBoard : IPlayerAction {
    PLAYER_ACTION(CustomSummonToBoard, Invalid)

    ::InsertPosition InsertPosition;
    bool UseSummonBuff = false;
    Ptr<Enchantment> SummonBuff = Make<Enchantment>();
};

struct CustomBanishAll : IPlayerAction {
    PLAYER_ACTION(CustomBanishAll, Banish)

    bool VisualizeHiddenCards = false;
    bool SkipClientMoveFx = false;
    bool IgnoreInClientLog = false;
};

struct ShuffleCardsInZone : IPlayerAction {
    PLAYER_ACTION(ShuffleCardsInZone, Invalid)

    GameZoneName ZoneName = GameZoneName::None;

    // Without a log nothing is written.
    static void StaticExecute(HistoryLog* log, ServerCardCatalog& cardCatalog, const PlayerState& targetPlayer,
                              GameZoneName inZone);
};

// Puts cards on top of a deck, chosen by how often the player has lost the scenario.
struct StackDeck : IPlayerAction {
    PLAYER_ACTION(StackDeck, Invalid)

    struct StackRule {
        DESCRIBED(StackRule)

        int32_t LossStreak = 0;
        std::vector<DeckCardInfo> CardIdOrder;
    };

    std::vector<StackRule> StackRules;
};

struct CopyZoneToOtherPlayer : IPlayerAction {
    PLAYER_ACTION(CopyZoneToOtherPlayer, ActionMoveCard)

    GameZoneName ZoneToCopy = GameZoneName::CreatureBoard;
};

struct RevealCards : IPlayerAction {
    PLAYER_ACTION(RevealCards, Invalid)
    NESTED_ENUM(DrawDeck, int32_t, Self, Opponent);

    ActionValueData NumCards;
    std::vector<Ptr<ICardConditionalExpression>> CardRevealSelectors;
    DrawDeck DeckSelection = DrawDeck::Self;

    // Shows each of the players as many cards of a deck that the selectors find.
    static void StaticExecuteWithSelector(const ActionArguments& arguments,
                                          const std::vector<PlayerState*>& targetPlayers,
                                          const std::vector<Ptr<ICardConditionalExpression>>& cardDrawSelectors,
                                          int32_t numCards, DrawDeck deckSelection);
    static void LogRevealedCards(HistoryLog* log, PlayerUniqueId viewingPlayerId, const ServerCardCatalog& cardCatalog,
                                 CardSpan revealedCards);
};

}  // namespace PlayerActions
