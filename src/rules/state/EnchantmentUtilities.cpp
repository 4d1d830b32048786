#include "rules/state/EnchantmentUtilities.h"

#include "rules/NotBuilt.h"

namespace EnchantmentUtilities {

bool IsKeywordEnchantment(AttributeType keywordType) {
    return NotBuilt<bool>("EnchantmentUtilities.IsKeywordEnchantment");
}

bool IsExtendedKeywordEnchantment(AttributeType keywordType) {
    return NotBuilt<bool>("EnchantmentUtilities.IsExtendedKeywordEnchantment");
}

bool IsIntegerKeywordEnchantment(AttributeType keywordType) {
    return NotBuilt<bool>("EnchantmentUtilities.IsIntegerKeywordEnchantment");
}

std::vector<AttributeType> GetStandardKeywords() {
    return NotBuilt<std::vector<AttributeType>>("EnchantmentUtilities.GetStandardKeywords");
}

std::vector<AttributeType> GetExtendedKeywords() {
    return NotBuilt<std::vector<AttributeType>>("EnchantmentUtilities.GetExtendedKeywords");
}

std::vector<AttributeType> GetNonBuffAttributes() {
    return NotBuilt<std::vector<AttributeType>>("EnchantmentUtilities.GetNonBuffAttributes");
}

std::vector<AttributeType> GetKeywordsOnCard(const ServerCard& serverCard) {
    return NotBuilt<std::vector<AttributeType>>("EnchantmentUtilities.GetKeywordsOnCard");
}

std::vector<AttributeType> GetPossibleNewKeywords(const ServerCard& serverCard,
                                                  const TriggerGameState& triggerGameState) {
    return NotBuilt<std::vector<AttributeType>>("EnchantmentUtilities.GetPossibleNewKeywords");
}

std::vector<AttributeType> GetPossibleNewKeywordsFromList(const ServerCard& serverCard,
                                                          const std::vector<AttributeType>& keywordList) {
    return NotBuilt<std::vector<AttributeType>>("EnchantmentUtilities.GetPossibleNewKeywordsFromList");
}

Ptr<Enchantment> CreateKeywordEnchantment(AttributeType keywordType, EnchantmentAttributeModificationType modType,
                                          int32_t amount) {
    return NotBuilt<Ptr<Enchantment>>("EnchantmentUtilities.CreateKeywordEnchantment");
}

Ptr<Enchantment> CreateCoverEnchantment(bool expireAtStartOfTurn) {
    return NotBuilt<Ptr<Enchantment>>("EnchantmentUtilities.CreateCoverEnchantment");
}

Ptr<Enchantment> CreateFreezeEnchantment(bool isPermanent, FreezeType freezeType) {
    return NotBuilt<Ptr<Enchantment>>("EnchantmentUtilities.CreateFreezeEnchantment");
}

Ptr<Enchantment> CreateFreezeBlockingEnchantment() {
    return NotBuilt<Ptr<Enchantment>>("EnchantmentUtilities.CreateFreezeBlockingEnchantment");
}

Ptr<Enchantment> CreateBasicItemEnchantment(const ServerCard& itemCard) {
    return NotBuilt<Ptr<Enchantment>>("EnchantmentUtilities.CreateBasicItemEnchantment");
}

void CopyExpirationFlags(const Enchantment& source, Enchantment& destination) {
    NotBuilt("EnchantmentUtilities.CopyExpirationFlags");
}

EnchantmentList GetPermanentEnchantmentsCopy(const ServerCard* fromCard) {
    return NotBuilt<EnchantmentList>("EnchantmentUtilities.GetPermanentEnchantmentsCopy");
}

bool ShouldDistributeOnSplit(const Enchantment& doubleCardEnchantment, const Card& splitCard) {
    return NotBuilt<bool>("EnchantmentUtilities.ShouldDistributeOnSplit");
}

}  // namespace EnchantmentUtilities
