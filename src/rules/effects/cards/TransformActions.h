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

    // What takes the place of a card.
    struct Replacement {
        // None for the failure card.
        const Card* ToCard = nullptr;
        // The card of the match that it copies, if any.
        const ServerCard* OriginalCard = nullptr;
        const ::FailureCard* FailureCard = nullptr;
        int32_t FailurePower = 0;
        Ptr<const Enchantment> TokenBuff;
        int32_t AssetHash = -1;
        bool ShowHiddenCards = false;
    };
    // The inciter may be none.
    static void StaticExecute(const TriggerGameState& gameState, ServerCard* inciterCard, ServerCard& fromServerCard,
                              const Replacement& replacement);
};

// Turns the target itself into another card.
struct ChangeCard : ICardAction {
    CARD_ACTION(ChangeCard, ChangeCard)
    NESTED_ENUM(ChangeCardType, int32_t, Untyped, BeastForm);

    EditorCardReference CardReference;
    // Stored by content and never read.
    Ptr<Enchantment> TokenBuff = Make<Enchantment>();
    ChangeCardType ChangeType = ChangeCardType::Untyped;

    static void StaticExecute(const TriggerGameState& gameState, ServerCard& fromServerCard, const Card& toCard,
                              ServerCard* actingCard, ChangeCardType changeType, int32_t assetHash);
};

// Changes the type of the lane that the target stands in.
struct ChangeCardLaneType : ICardAction {
    CARD_ACTION(ChangeCardLaneType, Invalid)

    CardLaneType NewLaneType = CardLaneType::Default;
    bool ClearExtraLaneType = false;
    // Stored by content. A lane of shadows keeps its type either way.
    bool DontOverrideShadow = false;

    static void StaticExecute(HistoryLog* log, ServerCardCatalog& cardCatalog, const ServerCard* actingCard,
                              const ServerCard& targetCard, CardLaneType newLaneType, bool clearExtraLaneType);
};

}  // namespace CardActions
