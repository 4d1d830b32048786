/*
 * Defines lasting changes to cards and the auras that hand them out. An enchantment bundles
 * attribute modifications, effects, auras and subtypes with the conditions that end it. An aura
 * holds a list of entries, each pairing selectors with an enchantment and a stack count. The two
 * types refer to each other, because an enchantment can itself grant auras.
 */
#pragma once

#include "config/cards/CardReferences.h"
#include "config/cards/CardSubtype.h"
#include "config/cards/Mechanics.h"
#include "config/effects/TriggeredEffect.h"
#include "match/protocol/Messages.h"

// Enchantment points at Aura, while Aura holds entries that point at Enchantment; this declaration
// breaks the circle.
struct Aura;

ENUM(EnchantmentAttributeModificationType, int32_t, Add, Multiply, Set, Max, Min, ModifySet);

// One change to one attribute. The defaults add 0 to no attribute.
struct EnchantmentAttributeModification {
    DESCRIBED(EnchantmentAttributeModification)

    EnchantmentAttributeModificationType ModificationType = EnchantmentAttributeModificationType::Add;
    AttributeType AttributeName = AttributeType::None;
    int32_t Value = 0;
    // Stored by content and never read: each card keeps its own difference of a `ModifySet`.
    int32_t DynamicValue = 0;
    bool LockedDynamicValue = false;

    // Has to be spelled out, since the constructor below would otherwise remove the implicit one.
    EnchantmentAttributeModification() = default;
    EnchantmentAttributeModification(EnchantmentAttributeModificationType modificationType, AttributeType attributeName,
                                     int32_t value)
        : ModificationType(modificationType), AttributeName(attributeName), Value(value) {}
};

// A lasting change on a card.
struct Enchantment : Record {
    DESCRIBED(Enchantment, Record)

    std::string NameForEditor;
    LocalizedStringKey DisplayTitle;
    LocalizedStringKey DisplayText;
    // 0 for no limit.
    int32_t MaxTurns = 0;
    bool DeferApplication = false;
    bool DeferApplicationLast = false;
    bool BasicItemEnchantment = false;
    bool KeepWhenMovesOffBoard = false;
    // The expiry flags are independent, so several may be set together. All start off, and with
    // MaxTurns at 0 a default enchantment names no end.
    bool ExpiresAtStartOfTurn = false;
    bool ExpiresAtStartOfSourcesTurn = false;
    bool ExpiresAtEndOfTurn = false;
    bool ExpiresAtEndOfFight = false;
    bool ExpiresOnAttack = false;
    bool ExpiresOnIncomingDamage = false;
    bool ExpiresAtEndOfProphecy = false;
    bool ExpiresAtEndOfTurnAfterNotAttacking = false;
    bool ExpiresAfterRuneBreak = false;
    bool PermanentExpiresOnLeavingBoard = false;
    bool PermanentExpiresOnChange = false;
    bool ResetWoundedState = false;
    std::vector<EnchantmentAttributeModification> AttributeModifications;
    std::vector<Ptr<TriggeredEffect>> GrantedEffects;
    std::vector<Ptr<Aura>> GrantedAuras;
    std::vector<CardSubtype> AddedCreatureSubtypes;
    std::vector<CardSubtype> NewColorSubtypes;
    std::vector<CardSubtype> SubcardDistributionSubtypes;
    std::vector<UIGameMechanicEntry> MechanicsEntries;
    std::vector<UniqueResourceReference> CardReferences;
    std::vector<DynamicTagReference> TagReferences;

    // As the players of a match get it.
    CcgRpc::Enchantment CreateHistoryRecord(CcgRpc::EnchantmentType type, int32_t sourceCardId) const;
};

// One entry of an aura, with its own selectors, so a single aura can give different enchantments
// to different cards.
struct AuraEnchantment {
    DESCRIBED(AuraEnchantment)

    std::string Name;
    bool UseBuffFx = false;
    bool UseDebuffFx = false;
    std::vector<Ptr<ICardConditionalExpression>> Selectors;
    // A constant 1. A default ActionValueData would be a constant 0 instead.
    ActionValueData StackCount{1};
    // Each new entry starts with its own blank enchantment rather than none. Make needs the
    // complete type, so Enchantment has to be defined above. The leading :: reaches the type that
    // the member's name hides.
    Ptr<::Enchantment> Enchantment = Make<::Enchantment>();
};

// Enchants every card that its selectors find, for as long as its requirements hold.
struct Aura : Record {
    DESCRIBED(Aura, Record)

    std::string NameForEditor;
    bool ExclusiveAura = false;
    bool HideStatusFx = false;
    // Both lists start empty, and an empty list holds, so a default aura has no conditions.
    std::vector<Ptr<ICardRequirement>> CardRequirements;
    std::vector<Ptr<IPlayerRequirement>> PlayerRequirements;
    std::vector<AuraEnchantment> EnchantmentsToApply;
};
