#pragma once

#include "rules/effects/ActionArguments.h"
#include "rules/history/HistoryItems.h"
#include "rules/moves/InsertPosition.h"
#include "rules/state/EnchantmentUtilities.h"

namespace CardActions {

struct Heal : ICardAction {
    DESCRIBED(Heal, ICardAction)

    ActionValueData HealthGain;
    bool FullHeal = false;
    // Raises the health to `HealthGain`.
    bool HealToAVDValue = false;
    std::vector<Ptr<ICardConditionalExpression>> DrainFxSelector;

    CardFxAction GetFxActionType() const override { return CardFxAction::Heal; }
    void Execute(const CardActionArguments& actionArguments) const override;

    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                              int32_t healthGain, int32_t assetHash, bool fullHeal, bool healToAbsoluteValue,
                              ServerCard* drainFxCard);
    // Some cards are healed by a multiple.
    static int32_t ScaleFor(const ServerCard& target, int32_t healing);
};

struct Destroy : ICardAction {
    DESCRIBED(Destroy, ICardAction)

    bool Sacrifice = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;

    static void StaticExecute(const TriggerGameState& gameState, CardSpan targets, ServerCard* actingCard,
                              int32_t assetHash, bool sacrificed);
    static void StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard& targetCard,
                                          ServerCard* actingCard, int32_t assetHash, bool sacrificed);
};

// Destroys the targets and gives their keywords to dragons in hand.
struct Devour : ICardAction {
    DESCRIBED(Devour, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::CopyKeywords; }
    void Execute(const CardActionArguments& actionArguments) const override;

    // One of those that gain most of the keywords. When none gains anything, all are alike.
    static ServerCard* ChooseHeir(const CardList& dragons, const std::vector<AttributeType>& keywords,
                                  RandomIntegerGenerator& generator);
};

struct Banish : ICardAction {
    DESCRIBED(Banish, ICardAction)

    bool VisualizeHiddenCards = false;
    bool SkipClientMoveFx = false;
    bool IgnoreInClientLog = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::Banish; }
    void Execute(const CardActionArguments& actionArguments) const override;

    static void StaticExecute(CardSpan validTargets, const InsertPosition& insertPosition, bool visualizeHiddenCards,
                              const TriggerGameState& gameState, const CardConditionalArguments& cardArguments,
                              const PlayerConditionalArguments& playerArguments, int32_t assetHash,
                              bool skipClientMoveFx, bool ignoreInClientLog, CcgRpc::HistoryType historyType);
};

struct Consume : ICardAction {
    DESCRIBED(Consume, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::Consume; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct Freeze : ICardAction {
    DESCRIBED(Freeze, ICardAction)

    bool PermanentFreeze = false;
    FreezeType Type = FreezeType::Normal;

    CardFxAction GetFxActionType() const override { return CardFxAction::Freeze; }
    void Execute(const CardActionArguments& actionArguments) const override;

    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                              FreezeType freezeType, int32_t assetHash, bool isPermanent);
    static bool CanFreeze(const ServerCard& targetCard, bool isPermanent);
};

struct Silence : ICardAction {
    DESCRIBED(Silence, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::Silence; }
    void Execute(const CardActionArguments& actionArguments) const override;

    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                              PlayerState* currentPlayer, int32_t assetHash);
};

struct Ward : ICardAction {
    DESCRIBED(Ward, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::Ward; }
    void Execute(const CardActionArguments& actionArguments) const override;

    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets);
};

struct Cover : ICardAction {
    DESCRIBED(Cover, ICardAction)

    bool MultipleTurns = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::Cover; }
    void Execute(const CardActionArguments& actionArguments) const override;

    // Cover that expires ends at the start of the owner's next turn.
    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                              bool expireAtStartOfTurn, int32_t assetHash);
};

struct RemoveCover : ICardAction {
    DESCRIBED(RemoveCover, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::RemoveCover; }
    void Execute(const CardActionArguments& actionArguments) const override;

    static void StaticExecute(const TriggerGameState& gameState, CardSpan targets);
};

}  // namespace CardActions
