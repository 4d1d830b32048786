#pragma once

#include "config/cards/CardReferences.h"
#include "config/effects/Enchantment.h"
#include "rules/effects/ActionArguments.h"

struct Card;

namespace CardActions {

// Puts a new card in the target's place.
struct TransformCard : ICardAction {
    DESCRIBED(TransformCard, ICardAction)

    EditorCardReference CardReference;
    ::FailureCard FailureCard;
    bool EvalPerTarget = false;
    Ptr<Enchantment> TokenBuff = Make<Enchantment>();
    bool ShowHiddenCards = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::Transform; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

// Turns the target itself into another card.
struct ChangeCard : ICardAction {
    DESCRIBED(ChangeCard, ICardAction)
    NESTED_ENUM(ChangeCardType, int32_t, Untyped, BeastForm);

    EditorCardReference CardReference;
    // Stored by content and never read.
    Ptr<Enchantment> TokenBuff = Make<Enchantment>();
    ChangeCardType ChangeType = ChangeCardType::Untyped;

    CardFxAction GetFxActionType() const override { return CardFxAction::ChangeCard; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

// Of the lane that the target stands in.
struct ChangeCardLaneType : ICardAction {
    DESCRIBED(ChangeCardLaneType, ICardAction)

    CardLaneType NewLaneType = CardLaneType::Default;
    bool ClearExtraLaneType = false;
    bool DontOverrideShadow = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

}  // namespace CardActions
