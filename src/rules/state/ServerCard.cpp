#include "rules/state/ServerCard.h"

#include "rules/NotBuilt.h"

ServerCard::ServerCard(CardInstanceId instanceId, int32_t cardId, PlayerUniqueId ownerNetworkId, int32_t creatorCardId,
                       const GameZone& currentZone, CardLaneType currentLaneType, CardLaneType currentExtraLaneType,
                       int32_t currentLaneIndex, CardNetUid cardNetUid, const EnchantmentList& permanentEnchantments) {}

CardAttributeQueryResult ServerCard::QueryAttribute(AttributeType name) const {
    return NotBuilt<CardAttributeQueryResult>("ServerCard.QueryAttribute");
}

CardAttributeQueryResult ServerCard::QueryAttribute(RareAttributeType name) const {
    return NotBuilt<CardAttributeQueryResult>("ServerCard.QueryAttribute");
}

void ServerCard::SetAttribute(AttributeType name, int32_t value) {
    NotBuilt("ServerCard.SetAttribute");
}

void ServerCard::SetRareAttribute(RareAttributeType name, int32_t value) {
    NotBuilt("ServerCard.SetRareAttribute");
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
    NotBuilt("ServerCard.SetDefinition");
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
