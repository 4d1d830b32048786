#include "rules/state/ServerCard.h"

#include <algorithm>

#include "config/GameManager.h"
#include "rules/NotBuilt.h"

ServerCard::ServerCard(CardInstanceId instanceId, int32_t cardId, PlayerUniqueId ownerNetworkId, int32_t creatorCardId,
                       const GameZone& currentZone, CardLaneType currentLaneType, CardLaneType currentExtraLaneType,
                       int32_t currentLaneIndex, CardNetUid cardNetUid, const EnchantmentList& permanentEnchantments)
    : InstanceId(instanceId),
      NetUid(cardNetUid),
      OrderOfPlayIndex(cardNetUid.Id),
      CardId(cardId),
      CreatorCardId(creatorCardId),
      OwnerNetId(ownerNetworkId),
      OriginalOwnerNetId(ownerNetworkId),
      CurrentGameZoneType(currentZone.ZoneType),
      CurrentGameZoneName(currentZone.Name),
      PreviousGameZoneType(currentZone.ZoneType),
      IsInDynamicZone(dynamic_cast<const DynamicGameZone*>(&currentZone) != nullptr),
      CurrentLaneType(currentLaneType),
      CurrentExtraLaneType(currentExtraLaneType),
      CurrentLaneIndex(currentLaneIndex),
      BoardLaneIndex(currentZone.ZoneType == GameZoneType::Board ? currentLaneIndex : 0) {
    for (const Ptr<EnchantmentInstance>& instance : permanentEnchantments)
        PermanentEnchantments.push_back(Make<EnchantmentInstance>(*instance));
    if (cardId == UniqueResourceId::InvalidResourceId_)
        return;

    SetDefinition(cardId);
    _originalCard = _card;
    Premium = _card && _card->IsPremiumOnly;
    ResetRareAttributes();
    ResetHuntStatus();
    BuildStartingKeywordEnchantmentList(StartingKeywordEnchantments, nullptr);
    RecalculateEnchantments();
    ResetInstanceProperties();
}

CardAttributeQueryResult ServerCard::QueryAttribute(AttributeType name) const {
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
    CardAttributeQueryResult ceiling = QueryAttribute(AttributeType::MaxHealthCeiling);
    if (name == AttributeType::MaxHealth && ceiling.HasAttribute)
        value = std::min(value, ceiling.Value);
    _attributes[slot] = std::max(value, 0);
    _validAttributes[slot] = true;
}

void ServerCard::SetRareAttribute(RareAttributeType name, int32_t value) {
    RareAttributes[name] = value;
}

bool ServerCard::HasSubtype(CardSubtype subtype) const {
    return NotBuilt<bool>("ServerCard.HasSubtype");
}

std::vector<CardSubtype> ServerCard::GatherCreatureSubtypes() const {
    return NotBuilt<std::vector<CardSubtype>>("ServerCard.GatherCreatureSubtypes");
}

std::vector<CardSubtype> ServerCard::GatherAttributeSubtypes() const {
    return NotBuilt<std::vector<CardSubtype>>("ServerCard.GatherAttributeSubtypes");
}

const std::string& ServerCard::GetCardName() const {
    throw std::logic_error("Not built: ServerCard.GetCardName");
}

UniqueResourceId ServerCard::GetCardResourceId() const {
    return NotBuilt<UniqueResourceId>("ServerCard.GetCardResourceId");
}

bool ServerCard::IsCardOverridden() const {
    return NotBuilt<bool>("ServerCard.IsCardOverridden");
}

int32_t ServerCard::GetNumTriggeredEffectsOnDefinition() const {
    return NotBuilt<int32_t>("ServerCard.GetNumTriggeredEffectsOnDefinition");
}

bool ServerCard::CanAffordCard(int32_t availableMana) const {
    return NotBuilt<bool>("ServerCard.CanAffordCard");
}

GameZoneName ServerCard::FindGameZoneName(GameZoneType zoneType) const {
    return NotBuilt<GameZoneName>("ServerCard.FindGameZoneName");
}

int32_t ServerCard::DetermineSortOrder(const ServerCard& other) const {
    return NotBuilt<int32_t>("ServerCard.DetermineSortOrder");
}

void ServerCard::RecalculateEnchantments() {
    NotBuilt("ServerCard.RecalculateEnchantments");
}

void ServerCard::ResetInstanceProperties() {
    NotBuilt("ServerCard.ResetInstanceProperties");
}

void ServerCard::ResetRareAttributes() {
    NotBuilt("ServerCard.ResetRareAttributes");
}

void ServerCard::ResetHuntStatus() {
    NotBuilt("ServerCard.ResetHuntStatus");
}

void ServerCard::BuildStartingKeywordEnchantmentList(EnchantmentList& addToList, const Card* baseCardToEnchant) const {
    NotBuilt("ServerCard.BuildStartingKeywordEnchantmentList");
}

void ServerCard::AddEnchantmentWithSorting(Ptr<EnchantmentInstance> instance) {
    NotBuilt("ServerCard.AddEnchantmentWithSorting");
}

void ServerCard::SetDefinition(int32_t cardId) {
    const GameManager& content = GameManager::Instance();
    Ptr<Card> card = content.GetCard(cardId);
    _card = card.Get();
    _definition = card ? content.LookUpCardDefinition(card).Get() : nullptr;
}

void ServerCard::RebuildAttributesFromCard() {
    NotBuilt("ServerCard.RebuildAttributesFromCard");
}

void ServerCard::RebuildEffectsFromCard() {
    NotBuilt("ServerCard.RebuildEffectsFromCard");
}

void ServerCard::RebuildAurasFromCard() {
    NotBuilt("ServerCard.RebuildAurasFromCard");
}

void ServerCard::RebuildActivatedAbilityFromCard() {
    NotBuilt("ServerCard.RebuildActivatedAbilityFromCard");
}

void ServerCard::RebuildSpecialRequirementsFromCard() {
    NotBuilt("ServerCard.RebuildSpecialRequirementsFromCard");
}

void ServerCard::ApplyEnchantmentEffects(EnchantmentInstance& instance, bool permanent) {
    NotBuilt("ServerCard.ApplyEnchantmentEffects");
}

void ServerCard::ModifyAttributeFromEnchantment(EnchantmentInstance& instance, int32_t numStacks, bool permanent) {
    NotBuilt("ServerCard.ModifyAttributeFromEnchantment");
}
