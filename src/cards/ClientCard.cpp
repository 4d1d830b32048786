/*
 * Builds a card record from a definition or from what the host tells, and answers questions about
 * its attributes, subtypes, rarity and halves. The constructors turn ids into definitions and fill
 * tables of numbers: current attributes, rare attributes and, for a told card, base values that
 * differ from the definition. Later queries combine these with BaseCard, OverrideCard and the
 * enchantments, whose order counts, because newer colours replace older ones. BaseCard can be
 * null, and the queries that read it have an answer for that.
 */
#include "cards/ClientCard.h"

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "cards/UmbrathGateUtils.h"
#include "cards/effects/SequenceDataLookup.h"
#include "config/GameManager.h"
#include "services/core/ErrorReporting.h"
#include "services/core/ServicesManager.h"

namespace {

using WireNumbers = google::protobuf::RepeatedField<int32_t>;

// The invalid id gives null without a lookup, which is how a hidden card ends up with no BaseCard.
Ptr<Card> FindCard(int32_t id) {
    return id == UniqueResourceId::InvalidResourceId_ ? nullptr : GameManager::Instance().GetCard(id);
}

// Names and values come as two parallel lists. If one is longer, its surplus is ignored: three
// names with two values set two entries. Set drops numbers that name no attribute.
template <class Name, class Table>
void ReadPairs(const WireNumbers& names, const WireNumbers& values, Table& table) {
    for (int i = 0; i < std::min(names.size(), values.size()); i++)
        table.Set(static_cast<Name>(names[i]), values[i]);
}

std::vector<CardSubtype> ReadSubtypes(const WireNumbers& numbers) {
    std::vector<CardSubtype> subtypes;
    for (int32_t number : numbers)
        subtypes.push_back(static_cast<CardSubtype>(number));
    return subtypes;
}

ClientEnchantment ReadEnchantment(const CcgRpc::Enchantment& told) {
    ClientEnchantment enchantment{.SourceCardId = told.source_card_id(),
                                  .HangerData = {told.title_loc_key(), told.text_loc_key()},
                                  .Type = told.type(),
                                  .AdditionalCreatureSubtypes = ReadSubtypes(told.additional_creature_subtypes()),
                                  .NewColorSubtypes = ReadSubtypes(told.new_color_subtypes())};
    for (const auto& mechanic : told.enchantment_mechanics()) {
        enchantment.MechanicEntries.push_back({static_cast<UIGameMechanicTypes>(mechanic.ui_mechanic_type()),
                                               mechanic.display_hanger(), mechanic.display_icon()});
    }
    for (int32_t id : told.enchantment_card_references())
        enchantment.CardReferences.push_back({id});
    for (const auto& tag : told.tag_references())
        enchantment.TagReferences.push_back({EditorCardReference(tag.card_id_reference()), tag.tag_id()});
    return enchantment;
}

// Sends nothing until the reporting service exists and is ready; such a case is not kept for
// later.
void ReportMissingDefinition(int32_t cardId) {
    Ref<ServicesManager> services = ServicesManager::Instance();
    if (services && services->ErrorReporting && services->ErrorReporting->IsReady()) {
        services->ErrorReporting->SendErrorReport(
            Format("Found null card definition in ClientCard.HasCardSubtype(). ResourceId:{0}", cardId));
    }
}

}  // namespace

// Members are initialised in the order of their declaration, not of this list. CardId and
// CurrentHealth stand before BaseCard in the class, so they read the parameter before it is moved
// from. Declaring BaseCard earlier would leave them a null pointer.
ClientCard::ClientCard(Ptr<Card> baseCard)
    : CardId(baseCard->ResourceId.Id),
      CurrentHealth(baseCard->GetIntegerAttribute(AttributeType::MaxHealth)),
      BaseCard(std::move(baseCard)) {
    for (const Ptr<Attribute>& attribute : BaseCard->EntityAttributes)
        SetAttribute(attribute->Name, attribute->AsNumber());
    for (const RareAttributeDefault& rare : BaseCard->DefaultRareAttributes)
        SetRareAttribute(rare.Key, rare.Value);
}

// The order of declaration matters here as well: the definitions are looked up from CardId and
// OverrideCardId, and Premium reads BaseCard, so each must be declared after what it uses. A card
// whose definition is premium only counts as premium even if the host does not say so.
ClientCard::ClientCard(const CcgRpc::HistoryCard& told)
    : NetUid(told.card_net_uid()),
      CardId(told.card_id()),
      OverrideCardId(told.override_card_id()),
      CreatorCardId(told.creator_card_id()),
      CurrentHealth(told.current_health()),
      TotalAbilityUses(told.total_ability_uses()),
      Silenced(told.silenced()),
      GrantsAuras(told.grants_auras()),
      HideAuraStatusFx(told.hideaurastatusfx()),
      HasHealthDebuff(told.hashealthdebuff()),
      HasPowerDebuff(told.haspowerdebuff()),
      HasCostDebuff(told.hascostdebuff()),
      IsRevealed(told.isrevealed()),
      ItemTarget(told.item_owner_net_uid()),
      BaseCard(FindCard(CardId)),
      OverrideCard(FindCard(OverrideCardId)),
      Premium(told.is_premium() || (BaseCard && BaseCard->IsPremiumOnly)) {
    UpdateWithMinimalData(told);
    ReadPairs<AttributeType>(told.affected_attribute_name(), told.affected_attribute_value(), _attributes);
    ReadPairs<RareAttributeType>(told.affected_rare_attribute_name(), told.affected_rare_attribute_value(),
                                 _rareAttributes);
    // Kept apart from the current attributes, so that GetBaseAttributeValue can still tell the
    // base value after the current one has changed.
    ReadPairs<AttributeType>(told.base_override_attribute_name(), told.base_override_attribute_value(), _baseOverrides);
    // Each half is a full record that goes through this same constructor, with its own attributes
    // and enchantments.
    for (const auto& half : told.componentcards())
        _componentCards.push_back(Make<ClientCard>(half));
    for (const auto& enchantment : told.enchantments())
        Enchantments.push_back(ReadEnchantment(enchantment));
    for (const auto& hunt : told.hunt_states()) {
        HuntStatus.push_back({static_cast<TreasureHuntType>(hunt.hunt_type()),
                              {hunt.hunt_progress().begin(), hunt.hunt_progress().end()},
                              hunt.complete()});
    }
    for (const auto& hanger : told.hangers())
        HistoryHangers.push_back({hanger.title_loc_key(), hanger.text_loc_key(), hanger.image_source_reference()});
    for (const auto& link : told.links())
        Links.push_back({link.linked_to_card_uid()});
}

// The assignment copies only the pointers to the halves, so both cards would share them. The loop
// then replaces each by its own copy, through this same constructor, which clears IsPlayHistory in
// the halves, too. The definitions stay shared.
ClientCard::ClientCard(const ClientCard& other) : Record(other) {
    *this = other;
    IsPlayHistory = false;
    for (Ptr<ClientCard>& half : _componentCards)
        half = Make<ClientCard>(*half);
}

int32_t ClientCard::GetBaseAttributeValue(AttributeType type) const {
    // An override counts even when it is 0: only a value that was never set falls through to the
    // shown card.
    if (auto value = _baseOverrides.Find(type))
        return *value;
    // The host names only what differs from the card that it looks like.
    return ShownCard() ? ShownCard()->GetIntegerAttribute(type) : 0;
}

bool ClientCard::HasAnyImmunity() const {
    int64_t sum = 0;
    // Adds up all attributes from Immune to ImmuneToWounded in the enum, so a new kind of immunity
    // must be placed between these two to count. The wide sum cannot overflow.
    for (auto type = int32_t(AttributeType::Immune); type <= int32_t(AttributeType::ImmuneToWounded); type++)
        sum += GetAttributeValue(AttributeType(type));
    return sum > 0;
}

bool ClientCard::HasAttackRequirements() const {
    // A card that cannot attack counts as having a requirement, even without a definition.
    if (GetAttributeValue(AttributeType::CannotAttack) > 0)
        return true;
    const AttackCardRequirements* needs = BaseCard ? BaseCard->AttackRequirements.Get() : nullptr;
    return needs &&
           !(needs->CardRequirements.empty() && needs->PlayerRequirements.empty() && needs->LaneRequirements.empty());
}

CardRarity ClientCard::GetRarity() const {
    // Both are needed: the level alone does not make a card a gate. Other cards take the rarity of
    // their definition, or Common if they have none.
    if (HasAttribute(AttributeType::UmbrathGateLevel) && HasCardSubtype(CardSubtype::UmbrathGate))
        return UmbrathGateUtils::GetUmbrathGateRarity(GetAttributeValue(AttributeType::UmbrathGateLevel));
    return BaseCard ? BaseCard->Rarity : CardRarity::Common;
}

bool ClientCard::HasCardSubtype(CardSubtype subtype) const {
    if (!BaseCard)
        return false;
    if (SubtypeUtils::IsColorSubtype(subtype)) {
        // The newest enchantment that sets colours decides alone. If an older one sets Strength
        // and a newer one Neutral, the answer is yes for Neutral and no for Strength, whatever the
        // base card says. Enchantments without new colours are passed over.
        for (auto newest = Enchantments.rbegin(); newest != Enchantments.rend(); ++newest) {
            if (!newest->NewColorSubtypes.empty())
                return Lists::Contains(newest->NewColorSubtypes, subtype);
        }
    }
    if (Lists::Contains(BaseCard->Subtypes, subtype))
        return true;
    Ptr<CardDefinition> definition = GameManager::Instance().LookUpCardDefinition(BaseCard);
    if (!definition)
        ReportMissingDefinition(BaseCard->ResourceId.Id);
    else if (Lists::Contains(definition->Subtypes, subtype))
        return true;
    // Also reached when the definition is missing, so subtypes that were added by enchantments are
    // still found after the report.
    return std::ranges::any_of(Enchantments, [&](const ClientEnchantment& enchantment) {
        return Lists::Contains(enchantment.AdditionalCreatureSubtypes, subtype);
    });
}

std::vector<CardSubtype> ClientCard::GetCardSubtypes() const {
    std::vector<CardSubtype> subtypes;
    if (!BaseCard)
        return subtypes;
    auto append = [&](const auto& more) { subtypes.insert(subtypes.end(), more.begin(), more.end()); };
    if (Ptr<CardDefinition> definition = GameManager::Instance().LookUpCardDefinition(BaseCard))
        append(definition->Subtypes);
    append(BaseCard->Subtypes);
    // Goes from the oldest to the newest, the reverse of HasCardSubtype. Each set of new colours
    // first removes the colours gathered so far, so the last set remains. Other subtypes are kept.
    for (const ClientEnchantment& enchantment : Enchantments) {
        append(enchantment.AdditionalCreatureSubtypes);
        if (!enchantment.NewColorSubtypes.empty())
            std::erase_if(subtypes, SubtypeUtils::IsColorSubtype);
        append(enchantment.NewColorSubtypes);
    }
    return subtypes;
}

Ptr<ClientCard> ClientCard::GetComponentCard(int index) const {
    // The signed size lets a negative index be compared without conversion; any index outside the
    // list is logged and gives null.
    if (index >= 0 && index < std::ssize(_componentCards))
        return _componentCards[index];
    Log::Error(Format("Requested component card index is out of range: {0}", index));
    return nullptr;
}

Ptr<ClientCard> ClientCard::GetComponentCardByBaseCardId(int32_t id) const {
    // Halves that the player may not see have no BaseCard and are skipped.
    return Lists::FindIf(_componentCards,
                         [&](auto& half) { return half->BaseCard && half->BaseCard->ResourceId.Id == id; });
}

Ptr<ClientCard> ClientCard::GetComponentCardByNetUid(int32_t id) const {
    return Lists::Find(_componentCards, id, [](auto& half) { return half->NetUid.Id; });
}

void ClientCard::UpdateWithMinimalData(const CcgRpc::HistoryCard& historyCard) {
    // Without a position in the message, owner and zone keep their values; in the constructor
    // these are the defaults.
    if (!historyCard.has_current_position())
        return;
    OwnerNetId = PlayerUniqueId(historyCard.current_position().owning_player_uid());
    // The member hides the enum of the same name inside the class, hence the leading colons.
    GameZoneName = static_cast<::GameZoneName>(historyCard.current_position().game_zone_name());
}

Ptr<CardFxDefinition> ClientCard::GetFxDefinitionOverride(CardFxAction action) const {
    if (!ShownCard())
        return nullptr;
    // Only the shown card is asked: if an override card has no effect for the action, the base
    // card's effect is not used in its place.
    const auto* own = Lists::Find(ShownCard()->CardFxRelations, action, &CardFxRelationData::FXAction);
    return own ? SequenceDataLookup::FindFxDefinitionByName(own->CardFxDefinition) : nullptr;
}
