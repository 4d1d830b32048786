#pragma once

#include <array>
#include <optional>
#include <string>
#include <vector>

#include "config/cards/Card.h"
#include "config/match/MatchIds.h"
#include "match/protocol/PlayerService.pb.h"

struct CardFxDefinition;

struct ClientHangerData {
    std::string TitleLocKey;
    std::string TextLocKey;
    int32_t ImageSourceReference = UniqueResourceId::InvalidResourceId_;
};

struct ClientEnchantment {
    int32_t SourceCardId = UniqueResourceId::InvalidResourceId_;
    ClientHangerData HangerData;
    CcgRpc::EnchantmentType Type = CcgRpc::PERMANENT;
    std::vector<UIGameMechanicEntry> MechanicEntries;
    std::vector<UniqueResourceReference> CardReferences;
    std::vector<DynamicTagReference> TagReferences;
    std::vector<CardSubtype> AdditionalCreatureSubtypes;
    // Unless empty, they replace the card's colours.
    std::vector<CardSubtype> NewColorSubtypes;
};

struct ClientHuntState {
    TreasureHuntType HuntType = TreasureHuntType::None;
    // One for each goal.
    std::vector<int32_t> HuntSuccesses;
    bool HuntComplete = false;
};

struct ClientLinkData {
    int32_t LinkedCardNetId = 0;
};

// One card as the history of a match describes it, or as a menu shows it. Knows nothing of the board.
class ClientCard final : public Record {
public:
    explicit ClientCard(Ptr<Card> baseCard);
    // Attributes that the record does not list stay unset.
    explicit ClientCard(const CcgRpc::HistoryCard& historyCard);
    // Copies the halves of a double card, too, but not `IsPlayHistory`.
    ClientCard(const ClientCard& other);

    CardNetUid NetUid;
    int32_t CardId = UniqueResourceId::InvalidResourceId_;
    // A definition that is shown in place of the base card.
    int32_t OverrideCardId = UniqueResourceId::InvalidResourceId_;
    PlayerUniqueId OwnerNetId;
    int32_t CreatorCardId = UniqueResourceId::InvalidResourceId_;
    ::GameZoneName GameZoneName = GameZoneName::None;
    int32_t CurrentHealth = 0;
    int32_t TotalAbilityUses = 0;
    bool Silenced = false;
    bool GrantsAuras = false;
    bool HideAuraStatusFx = false;
    bool HasHealthDebuff = false;
    bool HasPowerDebuff = false;
    bool HasCostDebuff = false;
    // Lies face up in a hidden zone.
    bool IsRevealed = false;
    // The creature that wears this item.
    CardNetUid ItemTarget;
    std::vector<ClientEnchantment> Enchantments;
    std::vector<ClientHuntState> HuntStatus;
    std::vector<ClientHangerData> HistoryHangers;
    std::vector<ClientLinkData> Links;
    // None for a card that the player may not see.
    Ptr<Card> BaseCard;
    Ptr<Card> OverrideCard;
    bool Premium = false;
    bool IsPlayHistory = false;  // Shown by the match log, as it was at that moment.

    // What is not set reads as 0. Setting a number that names no attribute does nothing.
    bool HasAttribute(AttributeType type) const { return _attributes.Find(type).has_value(); }
    int32_t GetAttributeValue(AttributeType type) const { return _attributes.Find(type).value_or(0); }
    void SetAttribute(AttributeType type, int32_t value) { _attributes.Set(type, value); }
    int32_t GetRareAttributeValue(RareAttributeType type) const { return _rareAttributes.Find(type).value_or(0); }
    void SetRareAttribute(RareAttributeType type, int32_t value) { _rareAttributes.Set(type, value); }
    int32_t GetBaseAttributeValue(AttributeType type) const;

    // The override card, else the base card.
    const Ptr<Card>& ShownCard() const { return OverrideCard ? OverrideCard : BaseCard; }
    bool IsEntity() const { return NetUid.IsValid(); }
    bool IsPowerful() const { return GetAttributeValue(AttributeType::Attack) >= PowerfulThreshold_; }
    bool HasAnyImmunity() const;
    bool HasAttackRequirements() const;
    // The rarity of a gate follows its level.
    CardRarity GetRarity() const;
    bool HasCardSubtype(CardSubtype subtype) const;
    // A subtype may stand in the list twice.
    std::vector<CardSubtype> GetCardSubtypes() const;

    // The halves of a double card.
    bool HasComponentCards() const { return !_componentCards.empty(); }
    Ptr<ClientCard> GetComponentCard(int index) const;
    Ptr<ClientCard> GetComponentCardByBaseCardId(int32_t id) const;
    Ptr<ClientCard> GetComponentCardByNetUid(int32_t id) const;

    // Takes over only the owner and the zone.
    void UpdateWithMinimalData(const CcgRpc::HistoryCard& historyCard);
    // The card's own effect for an action; none when it has none.
    Ptr<CardFxDefinition> GetFxDefinitionOverride(CardFxAction action) const;

private:
    template <class Name>
    class Numbers {
    public:
        std::optional<int32_t> Find(Name name) const { return Holds(name) ? _values[size_t(name)] : std::nullopt; }
        void Set(Name name, int32_t value) {
            if (Holds(name))
                _values[size_t(name)] = value;
        }

    private:
        static bool Holds(Name name) { return size_t(name) < size_t(Name::CountOf); }

        std::array<std::optional<int32_t>, size_t(Name::CountOf)> _values;
    };

    static constexpr int32_t PowerfulThreshold_ = 6;

    ClientCard& operator=(const ClientCard&) = default;

    std::vector<Ptr<ClientCard>> _componentCards;
    Numbers<AttributeType> _attributes;
    Numbers<RareAttributeType> _rareAttributes;
    Numbers<AttributeType> _baseOverrides;
};
