#pragma once

#include "config/cards/Keywords.h"
#include "config/effects/TriggeredEffect.h"
#include "rules/effects/ActionArguments.h"

// Change little or nothing in the match; they show something to the players.
namespace CardActions {

struct TriggerIconFx : ICardAction {
    CARD_ACTION(TriggerIconFx, Invalid)

    UIGameMechanicTypes Type = UIGameMechanicTypes::Generic;

    static void StaticExecute(HistoryLog* log, const ServerCard* serverCard, UIGameMechanicTypes mechanicType);
};

struct PlayCustomFx : ICardAction {
    CARD_ACTION(PlayCustomFx, Invalid)

    bool UseSelectorAsSource = false;
    bool IgnoreWhenOnlyEvent = false;
    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
    std::vector<Ptr<ICardConditionalExpression>> Selector;

    // The source may be none.
    static void StaticExecute(const ActionArguments& actionArguments, const ServerCard* source, CardSpan targets,
                              ::SanitizeRule sanitizeRule, bool ignoreWhenOnlyEvent);
};

struct PlaySuccessVO : ICardAction {
    CARD_ACTION(PlaySuccessVO, Invalid)

    static void StaticExecute(HistoryLog* log, const ServerCard* serverCard);
};

struct PlayFailureVO : ICardAction {
    CARD_ACTION(PlayFailureVO, Invalid)

    static void StaticExecute(HistoryLog* log, const ServerCard* serverCard);
};

// Names the card that granted the running effect as its source.
struct SetLogMessageSourceCard : ICardAction {
    CARD_ACTION(SetLogMessageSourceCard, Invalid)

    static void StaticExecute(CardNetUid grantingSourceCardNetId, HistoryLog* log);
};

struct SetPremiumState : ICardAction {
    CARD_ACTION(SetPremiumState, ChangePremium)

    bool Premium = true;

    // Without a log the cards stay as they are.
    static void StaticExecute(const TriggerGameState& gameState, CardSpan targetCards, ServerCard* actingCard,
                              int32_t assetHash, bool premiumState);
};

struct SetRevealedState : ICardAction {
    CARD_ACTION(SetRevealedState, ActionRevealHidden)

    bool Reveal = true;

    // Without a log the cards stay as they are.
    static void StaticExecute(const TriggerGameState& gameState, CardSpan targetCards, ServerCard* actingCard,
                              int32_t assetHash, bool revealState);
};

// Does nothing. Content names it, but the host discards cards without being told.
struct ProcessDiscards : ICardAction {
    DESCRIBED(ProcessDiscards, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments&) const override {}
};

}  // namespace CardActions
