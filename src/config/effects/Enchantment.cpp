#include "config/effects/Enchantment.h"

DESCRIBE(EnchantmentAttributeModification) {
    FIELD(ModificationType);
    FIELD(AttributeName);
    FIELD(Value);
    FIELD(DynamicValue);
    FIELD(LockedDynamicValue);
}

DESCRIBE(Enchantment) {
    FIELD(NameForEditor);
    FIELD(DisplayTitle);
    FIELD(DisplayText);
    FIELD(MaxTurns);
    FIELD(DeferApplication);
    FIELD(DeferApplicationLast);
    FIELD(BasicItemEnchantment);
    FIELD(KeepWhenMovesOffBoard);
    FIELD(ExpiresAtStartOfTurn);
    FIELD(ExpiresAtStartOfSourcesTurn);
    FIELD(ExpiresAtEndOfTurn);
    FIELD(ExpiresAtEndOfFight);
    FIELD(ExpiresOnAttack);
    FIELD(ExpiresOnIncomingDamage);
    FIELD(ExpiresAtEndOfProphecy);
    FIELD(ExpiresAtEndOfTurnAfterNotAttacking);
    FIELD(ExpiresAfterRuneBreak);
    FIELD(PermanentExpiresOnLeavingBoard);
    FIELD(PermanentExpiresOnChange);
    FIELD(ResetWoundedState);
    FIELD(AttributeModifications);
    FIELD(GrantedEffects);
    FIELD(GrantedAuras);
    FIELD(AddedCreatureSubtypes);
    FIELD(NewColorSubtypes);
    FIELD(SubcardDistributionSubtypes);
    FIELD(MechanicsEntries);
    FIELD(CardReferences);
    FIELD(TagReferences);
}

DESCRIBE(AuraEnchantment) {
    FIELD(Name);
    FIELD(UseBuffFx);
    FIELD(UseDebuffFx);
    FIELD(Selectors);
    FIELD(StackCount);
    FIELD(Enchantment);
}

DESCRIBE(Aura) {
    FIELD(NameForEditor);
    FIELD(ExclusiveAura);
    FIELD(HideStatusFx);
    FIELD(CardRequirements);
    FIELD(PlayerRequirements);
    FIELD(EnchantmentsToApply);
}
