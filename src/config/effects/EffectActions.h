#pragma once

#include "config/ResourceIds.h"
#include "config/effects/ActionValueData.h"
#include "config/effects/CardFxAction.h"

struct CardActionArguments;
struct PlayerActionArguments;

// What an effect does. Content names a member by class, and the rules of a match bring the members. A member keeps
// nothing between runs: one may serve every card that names it.

struct ICardAction : Record {
    DESCRIBED(ICardAction, Record)
    // The action's usual visual effect, `Invalid` for none.
    virtual CardFxAction GetFxActionType() const = 0;
    virtual void Execute(const CardActionArguments& actionArguments) const = 0;
};

struct IPlayerAction : Record {
    DESCRIBED(IPlayerAction, Record)
    virtual CardFxAction GetFxActionType() const = 0;
    virtual void Execute(const PlayerActionArguments& actionArguments) const = 0;
};

// Orders the cards that selectors found and keeps some of them.
struct CardListSort {
    DESCRIBED(CardListSort)
    NESTED_ENUM(SortMethod, int32_t, ByInstanceId, ByAttribute, ByZoneOrder, Random);
    NESTED_ENUM(SortOrder, int32_t, LowestFirst, HighestFirst);

    SortMethod Method = SortMethod::ByZoneOrder;
    // A constant 0 keeps all.
    ActionValueData NumToReturn;
    AttributeType SortAttribute = AttributeType::None;
    SortOrder Order = SortOrder::LowestFirst;
    bool RequireUniqueNames = false;

    // Negative when the card with `lhsValue` goes first.
    int32_t GetCompareValue(int32_t lhsValue, int32_t rhsValue) const {
        return Order == SortOrder::LowestFirst ? lhsValue - rhsValue : rhsValue - lhsValue;
    }
};

// The card that an action creates and uses when its selectors find none.
struct FailureCard {
    DESCRIBED(FailureCard)

    UniqueResourceId BaseCard;
    ActionValueData Power;
};

struct CardEffectAction {
    DESCRIBED(CardEffectAction)

    // Key of the visual effect, -1 for the action's usual one.
    int32_t HashId = 0;
    std::string NameForHashing;
    std::string CardFxDefinition;
    CardListSort SelectorSort;
    std::vector<Ptr<ICardConditionalExpression>> Selectors;
    // None: the entry is skipped.
    Ptr<ICardAction> Action;
    ::FailureCard FailureCard;
    PlayerRole FailureCardOwner = PlayerRole::Self;
};

struct PlayerEffectAction {
    DESCRIBED(PlayerEffectAction)

    int32_t HashId = 0;
    std::string NameForHashing;
    std::string CardFxDefinition;
    std::vector<Ptr<IPlayerConditionalExpression>> Selectors;
    Ptr<IPlayerAction> Action;
};
