/*
 * Ties a numbered tag in a card's text to the method that finds its value, along with the
 * attributes or treasure hunt that a method may refer to.
 */
#pragma once

#include "config/cards/AttributeType.h"
#include "config/cards/Mechanics.h"

// How the value of a numbered tag in a card's text is found.
ENUM(DynamicTextMethods, int32_t, CardAttribute, CardRareAttribute, PlayerRareAttribute, TreasureHunt, ShoutLevel,
     CardName, EnchantmentTagReference, TotalEmpowerCount, HarlundWardDamageValue, BuriedActionsCount,
     FleshElementalCount, InvadeKeywordCount, GateLevel, MordaneLinks);

struct DynamicTextAssignment {
    DESCRIBED(DynamicTextAssignment)

    int32_t Tag = 0;
    // A fresh assignment has this method but `None` as its attribute, so it names no attribute
    // until one is set.
    DynamicTextMethods Method = DynamicTextMethods::CardAttribute;
    AttributeType CardAttribute = AttributeType::None;
    AttributeType PlayerAttribute = AttributeType::None;
    // Rare attributes have an enum of their own and cannot be stored in the two fields above.
    RareAttributeType CardRareAttribute = RareAttributeType::None;
    RareAttributeType PlayerRareAttribute = RareAttributeType::None;
    TreasureHuntType HuntType = TreasureHuntType::None;
    int32_t HuntIndex = 0;
};
