/*
 * Lists the fields of enchantments and auras, and turns an enchantment into the protocol message
 * that players receive. The message carries what a player can be shown: texts, subtypes, mechanics
 * and references. Durations, attribute modifications, granted effects and granted auras stay out
 * of it.
 */
#include "config/effects/Enchantment.h"

#include "match/protocol/PlayerService.pb.h"

DESCRIBE(EnchantmentAttributeModification, ModificationType, AttributeName, Value, DynamicValue, LockedDynamicValue);
DESCRIBE(Enchantment, NameForEditor, DisplayTitle, DisplayText, MaxTurns, DeferApplication, DeferApplicationLast,
         BasicItemEnchantment, KeepWhenMovesOffBoard, ExpiresAtStartOfTurn, ExpiresAtStartOfSourcesTurn,
         ExpiresAtEndOfTurn, ExpiresAtEndOfFight, ExpiresOnAttack, ExpiresOnIncomingDamage, ExpiresAtEndOfProphecy,
         ExpiresAtEndOfTurnAfterNotAttacking, ExpiresAfterRuneBreak, PermanentExpiresOnLeavingBoard,
         PermanentExpiresOnChange, ResetWoundedState, AttributeModifications, GrantedEffects, GrantedAuras,
         AddedCreatureSubtypes, NewColorSubtypes, SubcardDistributionSubtypes, MechanicsEntries, CardReferences,
         TagReferences);
DESCRIBE(AuraEnchantment, Name, UseBuffFx, UseDebuffFx, Selectors, StackCount, Enchantment);
DESCRIBE(Aura, NameForEditor, ExclusiveAura, HideStatusFx, CardRequirements, PlayerRequirements, EnchantmentsToApply);

// Builds a new message on each call and leaves the enchantment unchanged. The type and source card
// come from the caller because the enchantment stores neither.
CcgRpc::Enchantment Enchantment::CreateHistoryRecord(CcgRpc::EnchantmentType type, int32_t sourceCardId) const {
    CcgRpc::Enchantment record;
    record.set_type(type);
    record.set_source_card_id(sourceCardId);
    // The raw key is sent, not a finished text.
    record.set_title_loc_key(DisplayTitle.RawKey);
    record.set_text_loc_key(DisplayText.RawKey);
    // Each list is copied in its order, duplicates included; an empty one leaves its repeated
    // field empty. SubcardDistributionSubtypes is not sent.
    for (CardSubtype subtype : AddedCreatureSubtypes)
        record.add_additional_creature_subtypes(static_cast<int32_t>(subtype));
    for (CardSubtype subtype : NewColorSubtypes)
        record.add_new_color_subtypes(static_cast<int32_t>(subtype));
    for (const UIGameMechanicEntry& entry : MechanicsEntries) {
        // The record owns the element that add returns, so it is filled in place and needs no
        // second copy.
        auto& mechanic = *record.add_enchantment_mechanics();
        mechanic.set_ui_mechanic_type(static_cast<int32_t>(entry.MechanicType));
        mechanic.set_display_hanger(entry.DisplayHanger);
        mechanic.set_display_icon(entry.DisplayIcon);
    }
    for (const UniqueResourceReference& card : CardReferences)
        record.add_enchantment_card_references(card.resourceId);
    for (const DynamicTagReference& entry : TagReferences) {
        auto& tag = *record.add_tag_references();
        // The reference is reduced to one specific card id, and the tag value goes beside it.
        tag.set_card_id_reference(entry.ResourceReference.GetSpecificCardId());
        tag.set_tag_id(entry.DynamicTagValue);
    }
    return record;
}
