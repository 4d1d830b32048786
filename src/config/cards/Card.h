/*
 * Holds the data of one card, with defaults for what is not set, and answers questions about it.
 * Cost, attack and health are not members: they are attributes in EntityAttributes, which the
 * history records are built from. Most of the yes-or-no questions follow from Source, some also
 * from the subtypes. Subtypes and zone names draw on the card's CardDefinition as well, so their
 * answers can depend on whether a configuration is loaded.
 */
#pragma once

#include "config/cards/CardDefinition.h"
#include "config/cards/CardRarity.h"
#include "config/cards/DynamicTextAssignment.h"
#include "config/effects/Abilities.h"
#include "config/looks/CardFxDefinition.h"
#include "match/protocol/Messages.h"

// A starting value of a card's counter or marker.
struct RareAttributeDefault {
    DESCRIBED(RareAttributeDefault)

    RareAttributeType Key = RareAttributeType::None;
    // An entry with 0 still counts as present: looking it up gives true and 0, a missing one false
    // and -1.
    int32_t Value = 0;
};

// One card as its authors made it.
struct Card : Entity {
    DESCRIBED(Card, Entity)

    UniqueResourceId ResourceId;
    bool Production = false;
    std::string Name;
    LocalizedStringKey NameKey;
    // Names the card's `CardDefinition`.
    std::string Definition;
    std::string Description;
    LocalizedStringKey DescriptionKey;
    LocalizedStringKey AdditionalSearchTokensKey;
    std::string Image;
    std::vector<LocalizedHangerInformation> PermanentHangers;
    std::vector<UIGameMechanicEntry> MechanicsEntries;
    std::vector<UniqueResourceReference> CardReferences;
    std::vector<TreasureHuntType> HuntTypes;
    // A card that sets no source is Normal, and so can be bought, sold and found in packs.
    CardSource Source = CardSource::Normal;
    LocalizedStringKey SourceString;
    LocalizedStringKey AvailabilityString;
    std::vector<UniqueResourceReference> UpgradesInto;
    UniqueResourceReference AlternateOfCard;
    // Setting this bars the card, but leaving it false does not admit it: IneligibleForRandomQuery
    // also weighs source and subtype.
    bool IneligibleForRandomPools = false;
    // SourceAvailableInArenaPicks does not look at this flag; it goes by the source alone.
    bool InvalidArenaPick = false;
    int32_t SeasonId = 0;
    std::string ExportCode;
    bool CanBeFirstEverSoloPick = false;
    std::string PlayCardVO;
    std::string DeathCardVO;
    std::string AttackCardVO;
    std::string HitCardVO;
    std::string SuccessCardVO;
    std::string FailureCardVO;
    bool Unique = false;
    int32_t MaxCopies = 3;
    SimpleCardReference MobilizeRecruitId;
    // CreateFullState copies all entries in this order into a history record.
    std::vector<RareAttributeDefault> DefaultRareAttributes;
    // Each card makes its own object, so this pointer and the others with Make are not null to
    // begin with.
    Ptr<PlayCardRequirements> PlayRequirements = Make<PlayCardRequirements>();
    Ptr<PlayCardRequirements> BetrayRequirements = Make<PlayCardRequirements>();
    FullAiWeight PlayWeight;
    std::vector<Ptr<PlayCardAbility>> ActionPlayInformation;
    Ptr<AttackCardRequirements> AttackRequirements = Make<AttackCardRequirements>();
    // The leading colons name the type, which the member of the same name would otherwise hide.
    Ptr<::StrongHintRequirements> StrongHintRequirements = Make<::StrongHintRequirements>();
    std::vector<CardFxRelationData> CardFxRelations;
    CardRarity Rarity = CardRarity::Common;
    Ptr<::ActivatedAbility> ActivatedAbility = Make<::ActivatedAbility>();
    // Only the card's own. Code that searches this list directly misses those of the
    // CardDefinition, which HasSubtype includes.
    std::vector<CardSubtype> Subtypes;
    std::vector<CardSubtype> ArenaDraftSubtypes;
    std::vector<Ptr<TriggeredEffect>> TriggeredEffects;
    std::vector<Ptr<Aura>> Auras;
    // The halves of a double card.
    std::vector<UniqueResourceReference> DoubleCardReferences;
    std::vector<DynamicTextAssignment> DynamicTextAssignments;
    float ImageScale = 1;
    float ImageOffsetX = 0;
    float ImageOffsetY = 0;
    float HangerImageScale = 1;
    float HangerImageOffsetX = 0;
    float HangerImageOffsetY = 0;
    float HistoryLogItemImageScale = 1.75f;
    float HistoryLogItemImageOffsetX = 0;
    float HistoryLogItemImageOffsetY = -0.08f;
    float ListImageScale = 1;
    float ListImageOffsetX = 0;
    float ListImageOffsetY = -0.2f;
    bool IsPremiumOnly = false;
    uint32_t ContentPackIndex = 0;
    bool AllowContentPackOverride = false;

    // What follows from the card's source.
    bool NeedsSourceString() const;
    bool NeedsAvailabilityString() const;
    bool NeedsUpgradeList() const;
    bool CanBuy() const;
    bool CanBuyOncePurchased() const;
    bool CanSell() const;
    bool CanSellWhenOverInventoryLimit() const;
    bool DisplayAlternateCardReference() const;
    bool AlwaysVisibleInCollection() const;
    bool VisibleInCollectionWhenOwned() const;
    bool DisplayRandomPoolException() const;
    bool IneligibleForRandomQuery() const;
    bool AvailableInPacks() const;
    bool SourceAvailableInArenaPicks() const;

    // Also true for the subtypes of the card's `CardDefinition`.
    bool HasSubtype(CardSubtype name) const;
    // Sets `value` to -1 when there is none.
    bool TryGetDefaultRareAttributeValue(RareAttributeType rareAttributeType, int32_t& value) const;
    // Falls back on a default CardDefinition when the card's own is not found.
    GameZoneName FindGameZoneName(GameZoneType zoneType) const;

    // Describes a card that is shown without being in a match.
    CcgRpc::HistoryCard CreateHistoryCardForDisplay(bool isPremium) const;
    // Cost, power and health all equal `power`.
    CcgRpc::HistoryCard CreateHistoryCardForFabricate(int32_t power, const Enchantment* enchantment) const;
};
