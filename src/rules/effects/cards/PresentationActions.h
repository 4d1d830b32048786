#pragma once

#include "config/cards/UIGameMechanicTypes.h"
#include "config/effects/TriggeredEffect.h"
#include "rules/effects/ActionArguments.h"

// Change little or nothing in the match; they show something to the players.
namespace CardActions {

struct TriggerIconFx : ICardAction {
    DESCRIBED(TriggerIconFx, ICardAction)

    UIGameMechanicTypes Type = UIGameMechanicTypes::Generic;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;

    static void StaticExecute(HistoryLog* log, const ServerCard* serverCard, UIGameMechanicTypes mechanicType);
};

struct PlayCustomFx : ICardAction {
    DESCRIBED(PlayCustomFx, ICardAction)

    bool UseSelectorAsSource = false;
    bool IgnoreWhenOnlyEvent = false;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
    std::vector<Ptr<ICardConditionalExpression>> Selector;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;

    // The source may be none.
    static void StaticExecute(const ActionArguments& actionArguments, const ServerCard* source, CardSpan targets,
                              ::SanitizeRule sanitizeRule, bool ignoreWhenOnlyEvent);
};

struct PlaySuccessVO : ICardAction {
    DESCRIBED(PlaySuccessVO, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct PlayFailureVO : ICardAction {
    DESCRIBED(PlayFailureVO, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

// Names the card that granted the running effect as its source.
struct SetLogMessageSourceCard : ICardAction {
    DESCRIBED(SetLogMessageSourceCard, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct SetPremiumState : ICardAction {
    DESCRIBED(SetPremiumState, ICardAction)

    bool Premium = true;

    CardFxAction GetFxActionType() const override { return CardFxAction::ChangePremium; }
    void Execute(const CardActionArguments& actionArguments) const override;

    static void StaticExecute(HistoryLog* log, const ServerCardCatalog& cardCatalog, CardSpan targetCards,
                              ServerCard* actingCard, int32_t assetHash, bool premiumState);
};

struct SetRevealedState : ICardAction {
    DESCRIBED(SetRevealedState, ICardAction)

    bool Reveal = true;

    CardFxAction GetFxActionType() const override { return CardFxAction::ActionRevealHidden; }
    void Execute(const CardActionArguments& actionArguments) const override;

    static void StaticExecute(HistoryLog* log, const ServerCardCatalog& cardCatalog, CardSpan targetCards,
                              ServerCard* actingCard, int32_t assetHash, bool revealState);
};

// Content names it; discards need no help.
struct ProcessDiscards : ICardAction {
    DESCRIBED(ProcessDiscards, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments&) const override {}
};

}  // namespace CardActions
