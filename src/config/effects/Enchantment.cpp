#include "config/effects/Enchantment.h"

#include "match/protocol/PlayerService.pb.h"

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

CcgRpc::Enchantment Enchantment::CreateHistoryRecord(CcgRpc::EnchantmentType type, int32_t sourceCardId) const {
    CcgRpc::Enchantment record;
    record.set_type(type);
    record.set_source_card_id(sourceCardId);
    record.set_title_loc_key(DisplayTitle.RawKey);
    record.set_text_loc_key(DisplayText.RawKey);
    for (CardSubtype subtype : AddedCreatureSubtypes)
        record.add_additional_creature_subtypes(static_cast<int32_t>(subtype));
    for (CardSubtype subtype : NewColorSubtypes)
        record.add_new_color_subtypes(static_cast<int32_t>(subtype));
    for (const UIGameMechanicEntry& entry : MechanicsEntries) {
        auto& mechanic = *record.add_enchantment_mechanics();
        mechanic.set_ui_mechanic_type(static_cast<int32_t>(entry.MechanicType));
        mechanic.set_display_hanger(entry.DisplayHanger);
        mechanic.set_display_icon(entry.DisplayIcon);
    }
    for (const UniqueResourceReference& card : CardReferences)
        record.add_enchantment_card_references(card.resourceId);
    for (const DynamicTagReference& entry : TagReferences) {
        auto& tag = *record.add_tag_references();
        tag.set_card_id_reference(entry.ResourceReference.GetSpecificCardId());
        tag.set_tag_id(entry.DynamicTagValue);
    }
    return record;
}
