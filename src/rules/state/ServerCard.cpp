/*
 * Computes the current state of one card from its printed card, its definition and its
 * enchantments. SetDefinition picks the printed records; RecalculateEnchantments then clears the
 * derived attributes, effects, auras and subtypes and builds them anew in a fixed order: printed
 * numbers, permanent enchantments, starting keywords, other enchantments, limits. Enchantments are
 * not undone one by one, so a change to their lists takes effect with the next recalculation.
 * Current health is carried from one pass to the next and adjusted to the new maximum. The trigger
 * types that the card answers are passed on to its listeners.
 */
#include "rules/state/ServerCard.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"

using EnchantmentUtilities::HasModification;

static constexpr int32_t MaxAttributeValue = 999;

// The lane index must lie within the zone's LaneList, which is indexed with it directly.
// SummonLaneIndex reads BoardLaneIndex, so that member has to be declared first.
ServerCard::ServerCard(CardInstanceId instanceId, CardNetUid cardNetUid, int32_t cardId, PlayerUniqueId ownerNetworkId,
                       const GameZone& currentZone, int32_t currentLaneIndex,
                       const EnchantmentList& permanentEnchantments)
    : InstanceId(instanceId),
      NetUid(cardNetUid),
      OrderOfPlayIndex(cardNetUid.Id),
      CardId(cardId),
      OwnerNetId(ownerNetworkId),
      OriginalOwnerNetId(ownerNetworkId),
      CurrentGameZoneType(currentZone.ZoneType),
      CurrentGameZoneName(currentZone.Name),
      PreviousGameZoneType(currentZone.ZoneType),
      IsInDynamicZone(dynamic_cast<const DynamicGameZone*>(&currentZone) != nullptr),
      CurrentLaneType(currentZone.LaneList[static_cast<size_t>(currentLaneIndex)]->LaneType),
      CurrentExtraLaneType(currentZone.LaneList[static_cast<size_t>(currentLaneIndex)]->ExtraLaneType),
      CurrentLaneIndex(currentLaneIndex),
      BoardLaneIndex(currentZone.ZoneType == GameZoneType::Board ? currentLaneIndex : 0),
      SummonLaneIndex(BoardLaneIndex) {
    // Makes copies, so that a change of stacks on this card leaves the source's instances alone.
    for (const Ptr<EnchantmentInstance>& instance : permanentEnchantments)
        PermanentEnchantments.push_back(Make<EnchantmentInstance>(*instance));
    if (cardId == UniqueResourceId::InvalidResourceId_)
        return;

    // The order matters: the definition gives the keywords and attributes that ResetToDefinition
    // builds, and ResetInstanceProperties reads the finished max health.
    SetDefinition(cardId);
    _originalCard = _card;
    Premium = _card && _card->IsPremiumOnly;
    ResetToDefinition();
    ResetInstanceProperties();
}

CardAttributeQueryResult ServerCard::QueryAttribute(AttributeType name) const {
    // The second value tells an attribute that is 0 from one that the card does not have, as the
    // array holds 0 for both.
    auto slot = static_cast<size_t>(name);
    return slot < NumAttributes ? CardAttributeQueryResult{_attributes[slot], _validAttributes[slot]}
                                : CardAttributeQueryResult();
}

CardAttributeQueryResult ServerCard::QueryAttribute(RareAttributeType name) const {
    const int32_t* value = RareAttributes.Find(name);
    return value ? CardAttributeQueryResult{*value, true} : CardAttributeQueryResult();
}

void ServerCard::SetAttribute(AttributeType name, int32_t value) {
    auto slot = static_cast<size_t>(name);
    if (slot >= NumAttributes)
        return;
    // The ceiling is applied before the floor of 0. With a ceiling of 5, setting max health to 8
    // stores 5, and setting it to -3 stores 0.
    CardAttributeQueryResult ceiling = QueryAttribute(AttributeType::MaxHealthCeiling);
    if (name == AttributeType::MaxHealth && ceiling.HasAttribute)
        value = std::min(value, ceiling.Value);
    _attributes[slot] = std::max(value, 0);
    _validAttributes[slot] = true;
}

void ServerCard::SetRareAttribute(RareAttributeType name, int32_t value) {
    RareAttributes[name] = value;
}

void ServerCard::SetRareAttributes(const std::vector<RareAttributeDefault>& attributes) {
    for (const RareAttributeDefault& attribute : attributes)
        SetRareAttribute(attribute.Key, attribute.Value);
}

bool ServerCard::HasSubtype(CardSubtype subtype) const {
    auto bit = static_cast<size_t>(subtype);
    if (!_card || bit >= _printedSubtypes.size())
        return false;
    const bool isAsPrinted = NewColorSubtypes.empty() && AddedCreatureSubtypes.empty() &&
                             !_printedSubtypes[static_cast<size_t>(CardSubtype::All_Creature_Types)];
    if (isAsPrinted)
        return _printedSubtypes[bit];
    // CountsAsAllCreatures calls HasSubtype again for All_Creature_Types. That ends only if
    // IsCreatureSubtype is false for that value.
    if (SubtypeUtils::IsCreatureSubtype(subtype) && CountsAsAllCreatures())
        return true;
    // New colors replace the printed ones, while added creature types join them. A Strength card
    // that is given Agility is no longer Strength.
    if (SubtypeUtils::IsColorSubtype(subtype) && !NewColorSubtypes.empty())
        return std::ranges::find(NewColorSubtypes, subtype) != NewColorSubtypes.end();
    return _printedSubtypes[bit] || std::ranges::find(AddedCreatureSubtypes, subtype) != AddedCreatureSubtypes.end();
}

bool ServerCard::CountsAsAllCreatures() const {
    return !Silenced && HasSubtype(CardSubtype::All_Creature_Types);
}

std::vector<CardSubtype> ServerCard::GatherCreatureSubtypes() const {
    if (!HasSubtype(CardSubtype::Creature))
        return {};
    if (CountsAsAllCreatures())
        return {CardSubtype::All_Creature_Types};
    // Added types come first, and one that is also printed appears twice.
    std::vector<CardSubtype> subtypes = AddedCreatureSubtypes;
    AppendPrintedSubtypes(subtypes, SubtypeUtils::IsCreatureSubtype);
    return subtypes;
}

std::vector<CardSubtype> ServerCard::GatherAttributeSubtypes() const {
    if (!_card)
        return {};
    std::vector<CardSubtype> subtypes = NewColorSubtypes;
    if (subtypes.empty())
        AppendPrintedSubtypes(subtypes, SubtypeUtils::IsColorSubtype);
    return subtypes;
}

void ServerCard::AppendPrintedSubtypes(std::vector<CardSubtype>& subtypes, bool (*isWanted)(CardSubtype)) const {
    std::ranges::copy_if(_card->Subtypes, std::back_inserter(subtypes), isWanted);
    if (_definition)
        std::ranges::copy_if(_definition->Subtypes, std::back_inserter(subtypes), isWanted);
}

const std::string& ServerCard::GetCardName() const {
    static const std::string Unknown = "Unknown";
    return _card ? _card->Name : Unknown;
}

UniqueResourceId ServerCard::GetCardResourceId() const {
    return _card ? _card->ResourceId : UniqueResourceId::GetInvalid();
}

bool ServerCard::IsCardOverridden() const {
    return _card && _originalCard && _card != _originalCard;
}

int32_t ServerCard::GetNumTriggeredEffectsOnDefinition() const {
    // RebuildEffectsFromCard puts these first in TriggeredEffects, so the number also marks where
    // the definition's part ends.
    return _definition ? static_cast<int32_t>(_definition->TriggeredEffects.size()) : 0;
}

bool ServerCard::CanAffordCard(int32_t availableMana) const {
    return availableMana >= Value(AttributeType::ManaCost);
}

GameZoneName ServerCard::FindGameZoneName(GameZoneType zoneType) const {
    static const CardDefinition Unknown;
    return (_definition ? *_definition : Unknown).FindZoneName(zoneType);
}

// Reads the colors as digits of base 5, in the order of the list. Intelligence alone is 1,
// Intelligence with Agility is 1 * 5 + 3 = 8, and a card without color gets the largest number, so
// it sorts last.
int32_t ServerCard::FindColorRank() const {
    constexpr int32_t NoColor = std::numeric_limits<int32_t>::max();
    constexpr CardSubtype Colors[] = {CardSubtype::Strength, CardSubtype::Intelligence, CardSubtype::Willpower,
                                      CardSubtype::Agility, CardSubtype::Endurance};
    int32_t rank = NoColor;
    for (int32_t i = 0; i < std::ssize(Colors); i++) {
        if (HasSubtype(Colors[i]))
            rank = rank == NoColor ? i : rank * static_cast<int32_t>(std::size(Colors)) + i;
    }
    return rank;
}

// Only the sign counts. Colors come first, then the printed cost, which enchantments leave alone,
// then the name, then the order of play. Ranks are not negative, so their difference cannot
// overflow even against NoColor.
int32_t ServerCard::DetermineSortOrder(const ServerCard& other) const {
    if (InstanceId == other.InstanceId)
        return 0;
    auto printedCost = [](const Card* card) { return card ? card->GetIntegerAttribute(AttributeType::ManaCost) : 0; };
    if (int32_t colors = FindColorRank() - other.FindColorRank())
        return colors;
    if (int32_t costs = printedCost(_card) - printedCost(other._card))
        return costs;
    if (int32_t names = GetCardName().compare(other.GetCardName()))
        return names;
    return OrderOfPlayIndex - other.OrderOfPlayIndex;
}

// Swaps only the printed records and the subtypes read from them; attributes, effects and keywords
// stay as they were until ResetToDefinition builds them anew. The members are plain pointers, so
// the content must keep the records alive.
void ServerCard::SetDefinition(int32_t cardId) {
    const GameManager& content = GameManager::Instance();
    Ptr<Card> card = content.GetCard(cardId);
    _card = card.Get();
    _definition = card ? content.LookUpCardDefinition(card).Get() : nullptr;

    _printedSubtypes.reset();
    auto add = [&](const std::vector<CardSubtype>& subtypes) {
        for (CardSubtype subtype : subtypes) {
            if (static_cast<size_t>(subtype) < _printedSubtypes.size())
                _printedSubtypes.set(static_cast<size_t>(subtype));
        }
    };
    if (_card)
        add(_card->Subtypes);
    if (_definition)
        add(_definition->Subtypes);
}

void ServerCard::ResetToDefinition() {
    // Rare attributes and starting keywords must be ready before the recalculation, which reads
    // ImmuneToCostModifications and applies the keywords.
    ResetRareAttributes();
    ResetHuntStatus();
    StartingKeywordEnchantments.clear();
    BuildStartingKeywordEnchantmentList(StartingKeywordEnchantments, nullptr);
    RecalculateEnchantments();
}

void ServerCard::ResetInstanceProperties() {
    MarkedForDeath = false;
    Silenced = false;
    AttackWasCancelled = false;
    Sacrificed = false;
    KilledByCard = nullptr;
    TotalAbilityUse = 0;
    NumTimesActivated = 0;
    ActionCountThisTurn = 0;
    AbilityUseCountThisTurn = 0;
    _hasHadHealth = false;

    // The attributes must be calculated by now. Clearing _hasHadHealth above lets a card that has
    // no health yet gain some without counting as dying.
    CardAttributeQueryResult maxHealth = QueryAttribute(AttributeType::MaxHealth);
    if (maxHealth.HasAttribute)
        CurrentHealth = maxHealth.Value;
    else if (Value(AttributeType::Durability) > 0)
        CurrentHealth = Value(AttributeType::Durability);
    else
        CurrentHealth = std::max(Value(AttributeType::StartingHealth), 0);
    UpdateWounded();
}

void ServerCard::ResetRareAttributes() {
    // The choice outlives the reset if it is 0 or more, unless the card's own defaults, which are
    // written last, name it too.
    CardAttributeQueryResult choice = QueryAttribute(RareAttributeType::CustomFabricantChoice);
    RareAttributes.clear();
    if (choice.HasAttribute && choice.Value >= 0)
        RareAttributes[RareAttributeType::CustomFabricantChoice] = choice.Value;
    if (!_card)
        return;
    SetRareAttributes(_card->DefaultRareAttributes);
}

void ServerCard::ResetHuntStatus() {
    for (HuntState& hunt : HuntStatus)
        hunt = {.HuntType = hunt.HuntType};
}

// Turns one printed attribute into an enchantment, or none if its value is 0 or less. Keywords add
// their amount or, as flags, are set. Other flags are set to 1, and other numbers give none,
// because RebuildAttributesFromCard copies those straight into the attributes.
static Ptr<Enchantment> CreatePrintedKeyword(const Attribute& attribute) {
    using enum EnchantmentAttributeModificationType;
    int32_t value = attribute.AsNumber();
    if (value <= 0)
        return nullptr;
    bool isFlag = dynamic_cast<const BoolAttribute*>(&attribute);
    if (EnchantmentUtilities::IsKeywordEnchantment(attribute.Name))
        return EnchantmentUtilities::CreateKeywordEnchantment(attribute.Name, isFlag ? Set : Add, value);
    return isFlag ? EnchantmentUtilities::CreateEnchantment({Set, attribute.Name, 1}) : nullptr;
}

void ServerCard::BuildStartingKeywordEnchantmentList(EnchantmentList& addToList, const Card* baseCardToEnchant) const {
    if (!_card)
        return;
    const Card& base = baseCardToEnchant ? *baseCardToEnchant : *_card;
    for (const Ptr<Attribute>& attribute : _card->EntityAttributes) {
        // With another base card, only attributes that it has too are taken. A differing attribute
        // class is logged, but the keyword is still added, with this card's value.
        if (&base != _card) {
            auto same = std::ranges::find(base.EntityAttributes, attribute->Name, &Attribute::Name);
            if (same == base.EntityAttributes.end())
                continue;
            if (&(*same)->GetClass() != &attribute->GetClass())
                Log::Error(Format("EntityAttribs not matching between {0} and {1} (attrib {2})", _card->Name, base.Name,
                                  attribute->Name));
        }
        if (Ptr<Enchantment> keyword = CreatePrintedKeyword(*attribute))
            addToList.push_back(Make<EnchantmentInstance>(keyword, 1, this, this));
    }
}

// Keeps Max and Min modifications behind the others, so that they bound the sum whatever the order
// of arrival. On an attack of 2, a Min of 4 ahead of a +3 would give 5; behind it, the result is
// 4. An enchantment that mixes both kinds counts as a limit. The attributes do not change until
// the next recalculation.
void ServerCard::AddEnchantmentWithSorting(Ptr<EnchantmentInstance> instance) {
    auto isLimit = [](const Ptr<EnchantmentInstance>& entry) {
        return HasModification(*entry->Enchantment, [](const EnchantmentAttributeModification& modification) {
            return modification.ModificationType == EnchantmentAttributeModificationType::Max ||
                   modification.ModificationType == EnchantmentAttributeModificationType::Min;
        });
    };
    auto place = isLimit(instance) ? Enchantments.end() : std::ranges::find_if(Enchantments, isLimit);
    Enchantments.insert(place, std::move(instance));
}

void ServerCard::RecalculateEnchantments() {
    int32_t healthBefore = CurrentHealth;
    int32_t maxHealthBefore = Value(AttributeType::MaxHealth);
    // A new token, or a card that becomes a creature, may have none to lose yet.
    _hasHadHealth |= maxHealthBefore > 0;
    // Elsewhere, health says nothing.
    const bool wasDying =
        _hasHadHealth && IsDying() &&
        (CurrentGameZoneType == GameZoneType::Board || CurrentGameZoneType == GameZoneType::Deathrattle);
    HasHealthDebuff = HasPowerDebuff = HasCostDebuff = false;

    RebuildAttributesFromCard();
    RebuildEffectsFromCard();
    RebuildAurasFromCard();
    RebuildActivatedAbilityFromCard();
    RebuildSpecialRequirementsFromCard();
    AddedCreatureSubtypes.clear();
    NewColorSubtypes.clear();

    // Permanent enchantments count as part of the base: they go before RecordBaseOverrides and
    // `baseCost`, and set no debuff flag. A printed cost of 3 with a permanent +1 has a base of 4,
    // and only a further rise to 5 makes a cost debuff.
    for (const Ptr<EnchantmentInstance>& instance : PermanentEnchantments)
        ApplyEnchantmentEffects(*instance, true);
    RecordBaseOverrides();

    int32_t baseCost = Value(AttributeType::ManaCost);
    for (const Ptr<EnchantmentInstance>& instance : StartingKeywordEnchantments)
        ApplyEnchantmentEffects(*instance, false);
    for (const Ptr<EnchantmentInstance>& instance : Enchantments)
        ApplyEnchantmentEffects(*instance, false);
    HasCostDebuff = baseCost < Value(AttributeType::ManaCost);
    ReportTriggers();

    LimitAttributes();
    bool wasFreed = RemoveBlockedFreezes();

    CardAttributeQueryResult maxHealth = QueryAttribute(AttributeType::MaxHealth);
    if (maxHealth.HasAttribute && maxHealth.Value != maxHealthBefore) {
        // Health rises with the maximum, but falls only where it exceeds it. At 3 of 4, a +2 gives
        // 5 of 6, and the end of that bonus gives 4 of 4. A dying card gets no such rise, so a
        // bonus does not bring it back.
        if (maxHealth.Value > maxHealthBefore && !wasDying)
            CurrentHealth = healthBefore + (maxHealth.Value - maxHealthBefore);
        CurrentHealth = std::min(CurrentHealth, maxHealth.Value);
    }
    UpdateWounded();
    // The attributes still count the freeze that was just removed, so they are built once more.
    // Each repeat means that at least one instance has gone, so this ends.
    if (wasFreed)
        RecalculateEnchantments();
}

void ServerCard::RebuildAttributesFromCard() {
    _attributes.fill(0);
    _validAttributes.fill(false);
    if (!_card)
        return;
    for (const Ptr<Attribute>& attribute : _card->EntityAttributes) {
        auto slot = static_cast<size_t>(attribute->Name);
        if (slot >= NumAttributes)
            continue;
        bool isSilencedAttack = Silenced && attribute->Name == AttributeType::NumAttacksPerTurn;
        auto* number = dynamic_cast<const IntAttribute*>(attribute.Get());
        // Flags and keywords arrive through StartingKeywordEnchantments instead; a keyword's
        // amount copied here as well would count twice. A silenced card's number of attacks is 1
        // whatever its kind, so `number` may be null there and is not read.
        if (!isSilencedAttack && (!number || EnchantmentUtilities::IsKeywordEnchantment(attribute->Name)))
            continue;
        _attributes[slot] = isSilencedAttack ? 1 : number->Value;
        _validAttributes[slot] = true;
    }
}

template <class T>
static void Append(std::vector<const T*>& pointers, const std::vector<Ptr<T>>& records) {
    for (const Ptr<T>& record : records)
        pointers.push_back(record.Get());
}

void ServerCard::RebuildEffectsFromCard() {
    TriggeredEffects.clear();
    // The definition's effects come first and stay when the card is silenced; the card's own do
    // not. RebuildAurasFromCard works the same way.
    if (_definition)
        Append(TriggeredEffects, _definition->TriggeredEffects);
    if (_card && !Silenced)
        Append(TriggeredEffects, _card->TriggeredEffects);
}

void ServerCard::RebuildAurasFromCard() {
    Auras.clear();
    if (_definition)
        Append(Auras, _definition->Auras);
    if (_card && !Silenced)
        Append(Auras, _card->Auras);
}

void ServerCard::RebuildActivatedAbilityFromCard() {
    const ::ActivatedAbility* ability = _card && !Silenced ? _card->ActivatedAbility.Get() : nullptr;
    ActivatedAbility = ability && ability->IsValidAbility() ? ability : nullptr;
}

void ServerCard::RebuildSpecialRequirementsFromCard() {
    AttackRequirements = _card && !Silenced ? _card->AttackRequirements.Get() : nullptr;
    StrongHintRequirements = _card && !Silenced ? _card->StrongHintRequirements.Get() : nullptr;
}

// Must run between the permanent enchantments and the others, so that later changes do not show as
// overrides. A cost of 5 with a permanent -1 is recorded as 4.
void ServerCard::RecordBaseOverrides() {
    BaseOverrideAttributes.clear();
    if (PermanentEnchantments.empty() || !_card)
        return;
    for (const Ptr<Attribute>& attribute : _card->EntityAttributes) {
        auto* number = dynamic_cast<const IntAttribute*>(attribute.Get());
        CardAttributeQueryResult current = QueryAttribute(attribute->Name);
        if (number && current.Value != number->Value)
            BaseOverrideAttributes[attribute->Name] = current.Value;
    }
}

// The listeners are kept by address and get a report at once, so they must live as long as the
// card reports to them.
void ServerCard::ReportTriggersTo(TriggerListeners& listeners) {
    _listeners = &listeners;
    ReportTriggers();
}

void ServerCard::ReportTriggers() {
    if (!_listeners)
        return;
    TriggerListeners::Types answered;
    for (const TriggeredEffect* effect : TriggeredEffects) {
        auto type = static_cast<size_t>(effect->TriggerType);
        // Outside dynamic zones the set stays empty, which withdraws the types reported before.
        // The bit GrantsAuras stands for auras, so trigger types from there up are left out.
        if (IsInDynamicZone && type < TriggerListeners::GrantsAuras)
            answered.set(type);
    }
    answered[TriggerListeners::GrantsAuras] = IsInDynamicZone && !Auras.empty();
    _listeners->Update(*this, std::exchange(_reportedTriggers, answered), answered);
}

void ServerCard::ApplyEnchantmentEffects(EnchantmentInstance& instance, bool permanent) {
    ModifyAttributeFromEnchantment(instance, permanent);
    const ::Enchantment& enchantment = *instance.Enchantment;
    // Granted effects and auras are added once per instance, however many stacks it has.
    Append(TriggeredEffects, enchantment.GrantedEffects);
    Append(Auras, enchantment.GrantedAuras);
    AddedCreatureSubtypes.insert(AddedCreatureSubtypes.end(), enchantment.AddedCreatureSubtypes.begin(),
                                 enchantment.AddedCreatureSubtypes.end());
    // The last enchantment with colors wins; they do not add up.
    if (!enchantment.NewColorSubtypes.empty())
        NewColorSubtypes = enchantment.NewColorSubtypes;
}

// Content may hold any numbers; large ones must not overflow.
static int32_t ModifiedValue(EnchantmentInstance& instance, size_t index, int32_t current) {
    using enum EnchantmentAttributeModificationType;
    const EnchantmentAttributeModification& modification = instance.Enchantment->AttributeModifications[index];
    int64_t value = modification.Value;
    switch (modification.ModificationType) {
        case Add:
            value = current + instance.Stacks * value;
            break;
        case Multiply:
            // Stacks add up rather than compound. With a factor of 2, two stacks and 3 from
            // GetAttributeValue, a current 4 becomes 4 + 2 * 1 * 3 = 10.
            value = current + instance.Stacks * (value - 1) * instance.GetAttributeValue(modification.AttributeName);
            break;
        case Max:
            // Max is a lower bound and Min an upper one: Max 3 turns 2 into 3, and Min 3 turns 5
            // into 3.
            value = std::max<int64_t>(value, current);
            break;
        case Min:
            value = std::min<int64_t>(value, current);
            break;
        case ModifySet:
            value = current + int64_t(instance.LockDifference(index, modification.Value - current));
            break;
        case Set:
            break;
    }
    // The result is not pushed below 0: 2 with -5 gives 0. A value that is negative already may
    // rise but not sink.
    return static_cast<int32_t>(std::clamp<int64_t>(value, std::min(current, 0), std::numeric_limits<int32_t>::max()));
}

void ServerCard::ModifyAttributeFromEnchantment(EnchantmentInstance& instance, bool permanent) {
    if (instance.Stacks < 1)
        return;
    const ::Enchantment& enchantment = *instance.Enchantment;
    for (size_t i = 0; i < enchantment.AttributeModifications.size(); i++) {
        const EnchantmentAttributeModification& modification = enchantment.AttributeModifications[i];
        auto slot = static_cast<size_t>(modification.AttributeName);
        if (slot >= NumAttributes)
            continue;
        bool isLimit = modification.ModificationType == EnchantmentAttributeModificationType::Max ||
                       modification.ModificationType == EnchantmentAttributeModificationType::Min;
        // The immunity stops neither permanent changes nor limits.
        if (modification.AttributeName == AttributeType::ManaCost && !permanent && !isLimit &&
            QueryAttribute(RareAttributeType::ImmuneToCostModifications).Value > 0)
            continue;

        int32_t current = _attributes[slot];
        int32_t value = ModifiedValue(instance, i, current);
        if (!permanent) {
            // Each step is judged alone: a +2 followed by a -1 sets the flag, though the sum is
            // above the base.
            HasHealthDebuff |= modification.AttributeName == AttributeType::MaxHealth && value < current;
            HasPowerDebuff |= modification.AttributeName == AttributeType::Attack && value < current;
            // Clears the flags of earlier enchantments too, but later ones may set them again.
            if (enchantment.ResetWoundedState)
                HasHealthDebuff = HasPowerDebuff = false;
        }
        _attributes[slot] = value;
        _validAttributes[slot] = true;
    }
}

// Caps the sums only at the end, since a cap at each step would lose what goes over it. 990 with
// +50 and -60 gives 980; capped in between, it would give 939.
void ServerCard::LimitAttributes() {
    for (AttributeType name : {AttributeType::ManaCost, AttributeType::Attack, AttributeType::MaxHealth}) {
        int32_t& value = _attributes[static_cast<size_t>(name)];
        value = std::min(value, MaxAttributeValue);
    }
    CardAttributeQueryResult ceiling = QueryAttribute(AttributeType::MaxHealthCeiling);
    int32_t& maxHealth = _attributes[static_cast<size_t>(AttributeType::MaxHealth)];
    if (ceiling.HasAttribute)
        maxHealth = std::min(maxHealth, ceiling.Value);
}

static bool IsFreezeAttribute(AttributeType name) {
    using enum AttributeType;
    return name == Freeze || name == PermFreeze || name == IceFreeze || name == WebFreeze || name == BoneFreeze;
}

bool ServerCard::RemoveBlockedFreezes() {
    // Both attributes must be in force. Only instances in Enchantments count for the result, so a
    // freeze from a permanent enchantment or a starting keyword does not start another pass.
    if (Value(AttributeType::ImmuneToFreeze) < 1 || Value(AttributeType::Freeze) < 1)
        return false;
    auto freezes = [](const Ptr<EnchantmentInstance>& instance) {
        return HasModification(*instance->Enchantment, [](const EnchantmentAttributeModification& modification) {
            return modification.ModificationType == EnchantmentAttributeModificationType::Set &&
                   modification.AttributeName == AttributeType::Freeze && modification.Value > 0;
        });
    };
    for (const Ptr<EnchantmentInstance>& instance : Enchantments) {
        if (!freezes(instance))
            continue;
        const auto& modifications = instance->Enchantment->AttributeModifications;
        // The whole instance is removed, so anything else that it gives goes too; the log names
        // such a mixture.
        auto other = std::ranges::find_if_not(modifications, IsFreezeAttribute,
                                              &EnchantmentAttributeModification::AttributeName);
        if (other != modifications.end())
            Log::Error("Freeze enchantment also contains another attribute mod, which is not allowed: " +
                       ToString(other->AttributeName));
    }
    // Both lists must lose the instance, or the next round of auras would still find it and renew
    // it.
    std::erase_if(AuraEnchantments, freezes);
    return std::erase_if(Enchantments, freezes) > 0;
}

// Must run after health and the debuff flag are settled. If an enchantment lowers a maximum of 5
// to 3 and health falls to 3 with it, the flag alone marks the creature as wounded, as 3 is not
// below 3.
void ServerCard::UpdateWounded() {
    if (HasSubtype(CardSubtype::Creature))
        SetAttribute(AttributeType::Wounded, HasHealthDebuff || CurrentHealth < Value(AttributeType::MaxHealth));
}
