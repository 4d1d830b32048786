/*
 * Describes the fields of a card, answers what its source allows, and builds the history messages
 * that show it outside a match. HasSubtype and FindGameZoneName also consult the CardDefinition
 * that the card names, found through the configuration in GameManager. Both message builders start
 * with CreateFullState and then add the attributes in the card's order. The one for fabricated
 * cards may apply an enchantment last, which depends on that order.
 */
#include "config/cards/Card.h"

#include <algorithm>

#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"

DESCRIBE(RareAttributeDefault, Key, Value);

// FieldsOf in BinaryWriter.cpp passes over fields marked NotBinary, so the binary form lacks them.
DESCRIBE(Card) {
    FIELDS(ResourceId, Production, Name, NameKey, Definition, Description, DescriptionKey, AdditionalSearchTokensKey,
           Image, PermanentHangers, MechanicsEntries, CardReferences);
    FIELD(HuntTypes, NotBinary);
    FIELDS(Source, SourceString, AvailabilityString);
    FIELD(UpgradesInto, NotBinary);
    FIELDS(AlternateOfCard, IneligibleForRandomPools, InvalidArenaPick, SeasonId, ExportCode, CanBeFirstEverSoloPick,
           PlayCardVO, DeathCardVO, AttackCardVO, HitCardVO, SuccessCardVO, FailureCardVO, Unique, MaxCopies);
    FIELD(MobilizeRecruitId, NotBinary);
    FIELD(DefaultRareAttributes);
    FIELD(PlayRequirements, NotBinary);
    FIELD(BetrayRequirements, NotBinary);
    FIELD(PlayWeight, NotBinary);
    FIELD(ActionPlayInformation, NotBinary);
    FIELD(AttackRequirements);
    FIELD(StrongHintRequirements, NotBinary);
    FIELDS(CardFxRelations, Rarity);
    FIELD(ActivatedAbility, NotBinary);
    FIELD(Subtypes);
    FIELD(ArenaDraftSubtypes, NotBinary);
    FIELD(TriggeredEffects, NotBinary);
    FIELD(Auras, NotBinary);
    FIELDS(DoubleCardReferences, DynamicTextAssignments, ImageScale, ImageOffsetX, ImageOffsetY, HangerImageScale,
           HangerImageOffsetX, HangerImageOffsetY, HistoryLogItemImageScale, HistoryLogItemImageOffsetX,
           HistoryLogItemImageOffsetY, ListImageScale, ListImageOffsetX, ListImageOffsetY, IsPremiumOnly,
           ContentPackIndex, AllowContentPackOverride);
}

namespace {

using enum CardSource;

template <CardSource... Sources>
bool IsAnyOf(CardSource source) {
    // Becomes one comparison for each listed source, joined by "or".
    return ((source == Sources) || ...);
}

bool IsDouble(const Card& card) {
    return card.HasSubtype(CardSubtype::Double);
}

const CardDefinition* FindDefinition(const Card& card) {
    const auto& config = GameManager::Instance().Config;
    // Null when there is no configuration or the lookup yields nothing, so callers must check.
    return config ? config->FindCardDefinition(card.Definition).Get() : nullptr;
}

// Everything but the attributes.
CcgRpc::HistoryCard CreateFullState(const Card& card, int32_t health) {
    CcgRpc::HistoryCard record;
    record.set_is_full_state(true);
    record.set_card_id(card.ResourceId.Id);
    record.set_current_health(health);
    record.set_use_current_health(true);
    // Names and values go into separate lists and belong together by position, so both must be
    // added in the same step.
    for (const RareAttributeDefault& entry : card.DefaultRareAttributes) {
        record.add_affected_rare_attribute_name(static_cast<int32_t>(entry.Key));
        record.add_affected_rare_attribute_value(entry.Value);
    }
    return record;
}

void AddAttribute(CcgRpc::HistoryCard& record, AttributeType name, int32_t value) {
    record.add_affected_attribute_name(static_cast<int32_t>(name));
    record.add_affected_attribute_value(value);
}

void AddBaseOverride(CcgRpc::HistoryCard& record, AttributeType name, int32_t value) {
    record.add_base_override_attribute_name(static_cast<int32_t>(name));
    record.add_base_override_attribute_value(value);
}

int32_t Modified(int32_t value, const EnchantmentAttributeModification& modification) {
    // For a value of 4 and a modification of 3, Add gives 7, Multiply 12, Set and ModifySet 3, Max
    // 4 and Min 3. Max is thus a lower bound and Min an upper one. Other types leave the value
    // alone.
    switch (modification.ModificationType) {
        case EnchantmentAttributeModificationType::Add:
            return value + modification.Value;
        case EnchantmentAttributeModificationType::Multiply:
            return value * modification.Value;
        case EnchantmentAttributeModificationType::Set:
        case EnchantmentAttributeModificationType::ModifySet:
            return modification.Value;
        case EnchantmentAttributeModificationType::Max:
            return std::max(value, modification.Value);
        case EnchantmentAttributeModificationType::Min:
            return std::min(value, modification.Value);
    }
    return value;
}

// The attributes of the record are the card's own, in the same order, followed by those that enchantments brought.
void Enchant(CcgRpc::HistoryCard& record, const Card& card, const Enchantment& enchantment) {
    *record.add_enchantments() = enchantment.CreateHistoryRecord(CcgRpc::PERMANENT, 0);
    for (const EnchantmentAttributeModification& modification : enchantment.AttributeModifications) {
        AttributeType name = modification.AttributeName;
        auto own = std::ranges::find(card.EntityAttributes, name, &Attribute::Name);
        if (own == card.EntityAttributes.end()) {
            // With no value to start from, the modification's number is taken as it stands,
            // whatever its type.
            AddAttribute(record, name, modification.Value);
        } else {
            // The position in the card serves as index into the record, which holds only if the
            // caller has already added one value for each of the card's attributes and nothing
            // before them.
            int32_t& value = (*record.mutable_affected_attribute_value())[own - card.EntityAttributes.begin()];
            // Modifications build on each other: a fabricated Attack of 5 with Add 2 and then
            // Multiply 2 becomes 7, then 14.
            value = Modified(value, modification);
        }
        // What the modification says, not what came of it.
        AddBaseOverride(record, name, modification.Value);
    }
}

bool IsFabricatedStat(AttributeType name) {
    return name == AttributeType::ManaCost || name == AttributeType::Attack || name == AttributeType::MaxHealth;
}

}  // namespace

bool Card::NeedsSourceString() const {
    return IsAnyOf<Reward, Monthly, Exclusive, Promotional>(Source);
}

bool Card::NeedsAvailabilityString() const {
    return IsAnyOf<Promotional>(Source);
}

bool Card::NeedsUpgradeList() const {
    return IsAnyOf<Novice>(Source);
}

bool Card::CanBuy() const {
    return IsAnyOf<Normal, Basic, Monthly>(Source);
}

bool Card::CanBuyOncePurchased() const {
    return IsAnyOf<Promotional>(Source);
}

bool Card::CanSell() const {
    // The sources of CanBuy and CanBuyOncePurchased together. Reward and Exclusive are left to
    // CanSellWhenOverInventoryLimit.
    return IsAnyOf<Normal, Basic, Monthly, Promotional>(Source);
}

bool Card::CanSellWhenOverInventoryLimit() const {
    return IsAnyOf<Reward, Exclusive>(Source);
}

bool Card::DisplayAlternateCardReference() const {
    return IsAnyOf<Reward, Exclusive>(Source);
}

bool Card::AlwaysVisibleInCollection() const {
    return IsAnyOf<Normal, Basic, Monthly, Promotional>(Source);
}

bool Card::VisibleInCollectionWhenOwned() const {
    // Shares no source with AlwaysVisibleInCollection. AI and Created are in neither list.
    return IsAnyOf<Novice, Reward, Exclusive>(Source);
}

bool Card::DisplayRandomPoolException() const {
    // Takes the sources of AlwaysVisibleInCollection, but leaves out double cards.
    return IsAnyOf<Normal, Basic, Monthly, Promotional>(Source) && !IsDouble(*this);
}

bool Card::IneligibleForRandomQuery() const {
    // One ground is enough: the card's own flag, its source or being double. A Normal card without
    // the flag is still barred if it is double.
    return IneligibleForRandomPools || IsAnyOf<Novice, Reward, AI, Created, Exclusive>(Source) || IsDouble(*this);
}

bool Card::AvailableInPacks() const {
    return IsAnyOf<Normal>(Source);
}

bool Card::SourceAvailableInArenaPicks() const {
    return IsAnyOf<Normal, Monthly, Promotional>(Source);
}

bool Card::HasSubtype(CardSubtype name) const {
    // The card's own list comes first, and the definition is looked up only if that has no match.
    // Without a definition the card's list decides alone.
    if (std::ranges::find(Subtypes, name) != Subtypes.end())
        return true;
    const CardDefinition* definition = FindDefinition(*this);
    return definition && std::ranges::find(definition->Subtypes, name) != definition->Subtypes.end();
}

bool Card::TryGetDefaultRareAttributeValue(RareAttributeType rareAttributeType, int32_t& value) const {
    // Of several entries with the same key the first counts. A stored value may itself be -1, so
    // only the result tells whether an entry exists.
    auto found = std::ranges::find(DefaultRareAttributes, rareAttributeType, &RareAttributeDefault::Key);
    bool exists = found != DefaultRareAttributes.end();
    value = exists ? found->Value : -1;
    return exists;
}

GameZoneName Card::FindGameZoneName(GameZoneType zoneType) const {
    // A default definition, built once, answers for cards that have none, so callers need not
    // handle that case.
    static const CardDefinition Unknown;
    const CardDefinition* definition = FindDefinition(*this);
    return (definition ? *definition : Unknown).FindZoneName(zoneType);
}

CcgRpc::HistoryCard Card::CreateHistoryCardForDisplay(bool isPremium) const {
    // The current health is the card's MaxHealth, so it is shown undamaged.
    CcgRpc::HistoryCard record = CreateFullState(*this, GetIntegerAttribute(AttributeType::MaxHealth));
    record.set_is_premium(isPremium);
    for (const Ptr<Attribute>& attribute : EntityAttributes)
        AddAttribute(record, attribute->Name, attribute->AsNumber());
    return record;
}

CcgRpc::HistoryCard Card::CreateHistoryCardForFabricate(int32_t power, const Enchantment* enchantment) const {
    CcgRpc::HistoryCard record = CreateFullState(*this, power);
    for (const Ptr<Attribute>& attribute : EntityAttributes) {
        bool isStat = IsFabricatedStat(attribute->Name);
        // Replaces only stats that the card has. With a power of 5, a card with ManaCost and
        // Attack but no MaxHealth gets two fives and two overrides, while its current health is 5
        // all the same.
        AddAttribute(record, attribute->Name, isStat ? power : attribute->AsNumber());
        if (isStat)
            AddBaseOverride(record, attribute->Name, power);
    }
    // Must follow the loop, which fills the values that Enchant changes by position. Null leaves
    // the record as it is.
    if (enchantment)
        Enchant(record, *this, *enchantment);
    return record;
}
