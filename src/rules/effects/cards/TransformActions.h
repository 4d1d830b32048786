#pragma once

#include "config/cards/CardReferences.h"
#include "config/effects/Enchantment.h"
#include "rules/effects/ActionArguments.h"

namespace CardActions {

// Puts a new card in the target's place.
struct TransformCard : ICardAction {
    CARD_ACTION(TransformCard, Transform)

    EditorCardReference CardReference;
    ::FailureCard FailureCard;
    bool EvalPerTarget = false;
    Ptr<Enchantment> TokenBuff = Make<Enchantment>();
    bool ShowHiddenCards = false;
};

// Turns the target itself into another card.
struct ChangeCard : ICardAction {
    CARD_ACTION(ChangeCard, ChangeCard)
    NESTED_ENUM(ChangeCardType, int32_t, Untyped, BeastForm);

    EditorCardReference CardReference;
    // Stored by content and never read.
    Ptr<Enchantment> TokenBuff = Make<Enchantment>();
    ChangeCardType ChangeType = ChangeCardType::Untyped;
};

// Changes the type of the lane that the target stands in.
struct ChangeCardLaneType : ICardAction {
    CARD_ACTION(ChangeCardLaneType, Invalid)

    CardLaneType NewLaneType = CardLaneType::Default;
    bool ClearExtraLaneType = false;
    // Stored by content. A lane of shadows keeps its type either way.
    bool DontOverrideShadow = false;
};

}  // namespace CardActions
