/*
 * Lists the described fields of a card and answers questions about it. The rules for buying,
 * selling, visibility and random choice rest on fixed lists of sources, some with an extra test
 * for doubles. Subtypes and zone names also draw on the card's definition, which is looked up by
 * name through GameManager on each call. Without a configuration or a matching definition, they
 * make do with the card's own subtypes and a default definition.
 */
#include "config/Card.h"

#include <algorithm>

#include "config/GameManager.h"

DESCRIBE(RareAttributeDefault) {
    FIELD(Key);
    FIELD(Value);
}

DESCRIBE(Card) {
    FIELD(ResourceId);
    FIELD(Production);
    FIELD(Name);
    FIELD(NameKey);
    FIELD(Definition);
    FIELD(Description);
    FIELD(DescriptionKey);
    FIELD(AdditionalSearchTokensKey);
    FIELD(Image);
    FIELD(PermanentHangers);
    FIELD(MechanicsEntries);
    FIELD(CardReferences);
    FIELD(HuntTypes, NotBinary);
    FIELD(Source);
    FIELD(SourceString);
    FIELD(AvailabilityString);
    FIELD(UpgradesInto, NotBinary);
    FIELD(AlternateOfCard);
    FIELD(IneligibleForRandomPools);
    FIELD(InvalidArenaPick);
    FIELD(SeasonId);
    FIELD(ExportCode);
    FIELD(CanBeFirstEverSoloPick);
    FIELD(PlayCardVO);
    FIELD(DeathCardVO);
    FIELD(AttackCardVO);
    FIELD(HitCardVO);
    FIELD(SuccessCardVO);
    FIELD(FailureCardVO);
    FIELD(Unique);
    FIELD(MaxCopies);
    FIELD(MobilizeRecruitId, NotBinary);
    FIELD(DefaultRareAttributes);
    FIELD(PlayRequirements, NotBinary);
    FIELD(BetrayRequirements, NotBinary);
    FIELD(PlayWeight, NotBinary);
    FIELD(ActionPlayInformation, NotBinary);
    FIELD(AttackRequirements);
    FIELD(StrongHintRequirements, NotBinary);
    FIELD(CardFxRelations);
    FIELD(Rarity);
    FIELD(ActivatedAbility, NotBinary);
    FIELD(Subtypes);
    FIELD(ArenaDraftSubtypes, NotBinary);
    FIELD(TriggeredEffects, NotBinary);
    FIELD(Auras, NotBinary);
    FIELD(DoubleCardReferences);
    FIELD(DynamicTextAssignments);
    FIELD(ImageScale);
    FIELD(ImageOffsetX);
    FIELD(ImageOffsetY);
    FIELD(HangerImageScale);
    FIELD(HangerImageOffsetX);
    FIELD(HangerImageOffsetY);
    FIELD(HistoryLogItemImageScale);
    FIELD(HistoryLogItemImageOffsetX);
    FIELD(HistoryLogItemImageOffsetY);
    FIELD(ListImageScale);
    FIELD(ListImageOffsetX);
    FIELD(ListImageOffsetY);
    FIELD(IsPremiumOnly);
    FIELD(ContentPackIndex);
    FIELD(AllowContentPackOverride);
}

namespace {

using enum CardSource;

// Unfolds into one comparison for each listed source: IsAnyOf<Reward, Exclusive>(s) means s ==
// Reward || s == Exclusive. A source that no list names gets false, so a new one has to be added
// to each rule that should cover it.
template <CardSource... Sources>
bool IsAnyOf(CardSource source) {
    return ((source == Sources) || ...);
}

// Goes through HasSubtype, so a card is also double when only its definition says so.
bool IsDouble(const Card& card) {
    return card.HasSubtype(CardSubtype::Double);
}

// Gives null both without a configuration and for an unknown name, so callers must test it. The
// object belongs to the configuration; the pointer is meant for use within the call, not for
// keeping.
const CardDefinition* FindDefinition(const Card& card) {
    const auto& config = GameManager::Instance().Config;
    return config ? config->FindCardDefinition(card.Definition).Get() : nullptr;
}

}  // namespace

bool Card::NeedsSourceString() const {
    return IsAnyOf<Reward, Monthly, Exclusive, Promotional>(Source);
}

// Promotional is in the list of NeedsSourceString too, so such a card needs both texts.
bool Card::NeedsAvailabilityString() const {
    return IsAnyOf<Promotional>(Source);
}

bool Card::NeedsUpgradeList() const {
    return IsAnyOf<Novice>(Source);
}

// Promotional is left out here and has its own rule in CanBuyOncePurchased, although CanSell
// accepts it without such a condition.
bool Card::CanBuy() const {
    return IsAnyOf<Normal, Basic, Monthly>(Source);
}

bool Card::CanBuyOncePurchased() const {
    return IsAnyOf<Promotional>(Source);
}

bool Card::CanSell() const {
    return IsAnyOf<Normal, Basic, Monthly, Promotional>(Source);
}

// Shares no source with CanSell: a Reward card is refused there and accepted here.
bool Card::CanSellWhenOverInventoryLimit() const {
    return IsAnyOf<Reward, Exclusive>(Source);
}

bool Card::DisplayAlternateCardReference() const {
    return IsAnyOf<Reward, Exclusive>(Source);
}

// No source is both here and in VisibleInCollectionWhenOwned. AI and Created are in neither, so
// both methods return false for them.
bool Card::AlwaysVisibleInCollection() const {
    return IsAnyOf<Normal, Basic, Monthly, Promotional>(Source);
}

bool Card::VisibleInCollectionWhenOwned() const {
    return IsAnyOf<Novice, Reward, Exclusive>(Source);
}

bool Card::DisplayRandomPoolException() const {
    return IsAnyOf<Normal, Basic, Monthly, Promotional>(Source) && !IsDouble(*this);
}

// Any one reason is enough: a Normal card without the flag is still ineligible if it is a double.
// The double test stands last because it may have to search the definitions.
bool Card::IneligibleForRandomQuery() const {
    return IneligibleForRandomPools || IsAnyOf<Novice, Reward, AI, Created, Exclusive>(Source) || IsDouble(*this);
}

bool Card::AvailableInPacks() const {
    return IsAnyOf<Normal>(Source);
}

// Basic is missing here, although CanBuy and CanSell accept it.
bool Card::SourceAvailableInArenaPicks() const {
    return IsAnyOf<Normal, Monthly, Promotional>(Source);
}

bool Card::HasSubtype(CardSubtype name) const {
    // The card's own list is tried first, which saves the search for the definition by name. The
    // definition can only add subtypes, not take one away.
    if (std::ranges::find(Subtypes, name) != Subtypes.end())
        return true;
    const CardDefinition* definition = FindDefinition(*this);
    return definition && std::ranges::find(definition->Subtypes, name) != definition->Subtypes.end();
}

bool Card::TryGetDefaultRareAttributeValue(RareAttributeType rareAttributeType, int32_t& value) const {
    auto found = std::ranges::find(DefaultRareAttributes, rareAttributeType, &RareAttributeDefault::Key);
    bool exists = found != DefaultRareAttributes.end();
    // A miss overwrites the caller's value with -1. Whether the attribute exists is told by the
    // return value alone, since -1 could also be a stored value. If a key occurs twice, the first
    // entry counts.
    value = exists ? found->Value : -1;
    return exists;
}

GameZoneName Card::FindGameZoneName(GameZoneType zoneType) const {
    // Built once and shared, so that a card without a definition gets the zone name a default
    // definition gives, and FindZoneName is not called through null.
    static const CardDefinition Unknown;
    const CardDefinition* definition = FindDefinition(*this);
    return (definition ? *definition : Unknown).FindZoneName(zoneType);
}
