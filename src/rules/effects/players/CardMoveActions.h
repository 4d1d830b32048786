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
    DESCRIBED(MoveCards, IPlayerAction)

    ActionValueData NumCards;
    GameZoneName FromZoneName = GameZoneName::None;
    CardInsertionType FromPosition = CardInsertionType::Top;
    GameZoneType ToZoneType = GameZoneType();
    CardInsertionType ToPosition = CardInsertionType::Bottom;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

struct CustomReturnToHand : IPlayerAction {
    DESCRIBED(CustomReturnToHand, IPlayerAction)

    // Stored by content and never read.
    ::InsertPosition InsertPosition;
    bool VisualizeHiddenCards = false;
    std::vector<RareAttributeDefault> RareAttributes;
    std::vector<Ptr<ICardConditionalExpression>> ExtraCardSelector;
    bool SameNameAsCustom = false;
    CardListSort ExtraCardSort;
    bool SkipDrawingToFullHand = false;
    bool RevealCard = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

struct CustomSummonToBoard : IPlayerAction {
    DESCRIBED(CustomSummonToBoard, IPlayerAction)

    ::InsertPosition InsertPosition;
    bool UseSummonBuff = false;
    Ptr<Enchantment> SummonBuff = Make<Enchantment>();

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

struct CustomBanishAll : IPlayerAction {
    DESCRIBED(CustomBanishAll, IPlayerAction)

    bool VisualizeHiddenCards = false;
    bool SkipClientMoveFx = false;
    bool IgnoreInClientLog = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::Banish; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

struct ShuffleCardsInZone : IPlayerAction {
    DESCRIBED(ShuffleCardsInZone, IPlayerAction)

    GameZoneName ZoneName = GameZoneName::None;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;

    // Without a log nothing is written.
    static void StaticExecute(HistoryLog* log, ServerCardCatalog& cardCatalog, const PlayerState& targetPlayer,
                              GameZoneName inZone);
};

// Puts cards on top of a deck, chosen by how often the player has lost the scenario.
struct StackDeck : IPlayerAction {
    DESCRIBED(StackDeck, IPlayerAction)

    struct StackRule {
        DESCRIBED(StackRule)

        int32_t LossStreak = 0;
        std::vector<DeckCardInfo> CardIdOrder;
    };

    std::vector<StackRule> StackRules;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

struct CopyZoneToOtherPlayer : IPlayerAction {
    DESCRIBED(CopyZoneToOtherPlayer, IPlayerAction)

    GameZoneName ZoneToCopy = GameZoneName::CreatureBoard;

    CardFxAction GetFxActionType() const override { return CardFxAction::ActionMoveCard; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

struct RevealCards : IPlayerAction {
    DESCRIBED(RevealCards, IPlayerAction)
    NESTED_ENUM(DrawDeck, int32_t, Self, Opponent);

    ActionValueData NumCards;
    std::vector<Ptr<ICardConditionalExpression>> CardRevealSelectors;
    DrawDeck DeckSelection = DrawDeck::Self;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const PlayerActionArguments& actionArguments) const override;
};

}  // namespace PlayerActions
