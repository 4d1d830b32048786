/*
 * Declares the actions that bring items to creatures. They differ in what the targets are: for
 * Equip, EquipNewItem and CopyItems the targets are the creatures that get an item, while for
 * EquipItem and EquipItemToSelectedCreature they are the items themselves and the creature is
 * found by a role or by selectors.
 */
#pragma once

#include "config/cards/Card.h"
#include "rules/effects/ActionArguments.h"

// Enough for a by-value parameter in a declaration. Whoever calls EquipNewItem::StaticExecute
// needs the full type.
struct TokenCreation;

namespace CardActions {

struct Equip : ICardAction {
    CARD_ACTION(Equip, Equip)

    static void StaticExecute(const TriggerGameState& gameState, ServerCard& itemCard, ServerCard& target,
                              int32_t assetHash);
};

struct EquipItem : ICardAction {
    CARD_ACTION(EquipItem, Equip)

    CardRole TargetForItem = CardRole::Self;
    bool MakeCopy = false;

    static void StaticExecute(const CardActionArguments& actionArguments, ServerCard& creatureTarget, int32_t assetHash,
                              bool makeCopy);
};

struct EquipItemToSelectedCreature : ICardAction {
    CARD_ACTION(EquipItemToSelectedCreature, Equip)

    std::vector<Ptr<ICardConditionalExpression>> EquipToCreatureSelectors;
};

struct EquipNewItem : ICardAction {
    CARD_ACTION(EquipNewItem, CreateToken)

    EditorCardReference ItemReference;
    bool EvalPerTarget = false;
    std::vector<RareAttributeDefault> RareAttributes;
    bool OverrideItemStats = false;
    ActionValueData OverridePower;
    ActionValueData OverrideHealth;

    // The new item, or none. The bearer decides where and for whom it is made.
    static ServerCard* StaticExecute(const TriggerGameState& gameState, TokenCreation creation, ServerCard& bearer);
};

struct CopyItems : ICardAction {
    // Not CARD_ACTION, since the kind of effect depends on RemoveOnCopy. That is why Execute is
    // declared by hand below.
    DESCRIBED(CopyItems, ICardAction)

    bool RemoveOnCopy = false;
    std::vector<Ptr<ICardConditionalExpression>> CopyFromSelectors;

    CardFxAction GetFxActionType() const override {
        return RemoveOnCopy ? CardFxAction::StealItem : CardFxAction::CopyItem;
    }
    void Execute(const CardActionArguments& actionArguments) const override;
};

// Brings what an item gives to its creature up to date.
struct UpdateItemEnchants : ICardAction {
    CARD_ACTION(UpdateItemEnchants, Invalid)

    ::SanitizeRule SanitizeRule = ::SanitizeRule::Default;
};

}  // namespace CardActions
