#pragma once

#include <algorithm>
#include <unordered_map>

#include "config/match/CardLaneType.h"
#include "rules/state/EnchantmentInstance.h"
#include "rules/state/MatchLists.h"

struct Card;
struct TriggerConditionalArguments;
struct TriggerGameState;

ENUM(FreezeType, int32_t, Normal, Ice, Web, Bone);

// Builds the enchantments that the rules make themselves, and keeps auras up to date.
namespace EnchantmentUtilities {

// Keywords are attributes that a card shows as one word.
bool IsKeywordEnchantment(AttributeType keywordType);
// Also true for those that only effects give, by name.
bool IsExtendedKeywordEnchantment(AttributeType keywordType);
// Those whose value is an amount.
bool IsIntegerKeywordEnchantment(AttributeType keywordType);
std::vector<AttributeType> GetStandardKeywords();
std::vector<AttributeType> GetExtendedKeywords();
std::vector<AttributeType> GetNonBuffAttributes();

std::vector<AttributeType> GetKeywordsOnCard(const ServerCard& serverCard);
// What chance may still give the card.
std::vector<AttributeType> GetPossibleNewKeywords(const ServerCard& serverCard,
                                                  const TriggerGameState& triggerGameState);
std::vector<AttributeType> GetPossibleNewKeywordsFromList(const ServerCard& serverCard,
                                                          const std::vector<AttributeType>& keywordList);

// Makes an enchantment of a single modification.
Ptr<Enchantment> CreateEnchantment(const EnchantmentAttributeModification& modification);
// None, with a log line, for an attribute that is no keyword.
Ptr<Enchantment> CreateKeywordEnchantment(AttributeType keywordType, EnchantmentAttributeModificationType modType,
                                          int32_t amount);
Ptr<Enchantment> CreateCoverEnchantment(bool expireAtStartOfTurn);
Ptr<Enchantment> CreateFreezeEnchantment(bool isPermanent, FreezeType freezeType);
Ptr<Enchantment> CreateFreezeBlockingEnchantment();
// The item's power and health, less what it has `given` already. None, with a log line, for a card that is no item.
Ptr<Enchantment> CreateBasicItemEnchantment(const ServerCard& itemCard, const EnchantmentList& given = {});

// Whether one of its modifications is like that.
template <class Test>
bool HasModification(const Enchantment& enchantment, Test isWanted) {
    return std::ranges::any_of(enchantment.AttributeModifications, isWanted);
}
// Whether one of its modifications has an amount above 0 for the attribute.
bool Gives(const Enchantment& enchantment, AttributeType name);
void CopyExpirationFlags(const Enchantment& source, Enchantment& destination);
// New instances of the card's permanent enchantments. The card may be none.
EnchantmentList GetPermanentEnchantmentsCopy(const ServerCard* fromCard);
// Whether a half of a double card takes the enchantment over.
bool ShouldDistributeOnSplit(const Enchantment& doubleCardEnchantment, const Card& splitCard);

// ---- Auras: EnchantmentUtilitiesAuras.cpp ----

// The cards that a recalculation of auras touches.
struct AuraChanges {
    // What each card had before and no aura has renewed yet.
    std::unordered_map<CardInstanceId, EnchantmentList> AuraEnchantmentsToRemove;
    // In order of change, each card once.
    CardList AffectedCards;
    std::vector<CardInstanceId> BuffList;
    std::vector<CardInstanceId> DebuffList;
};
// Applies the auras of a lane type on one player's half of a lane.
void TestLaneAuras(const TriggerGameState& triggerGameState, CardLaneType laneType, int32_t laneIndex,
                   PlayerState& player, const TriggerConditionalArguments& triggerArguments, AuraChanges& changes);
// Brings the aura enchantments of all cards up to date. To be called after every move, death, silence and effect.
void RecalculateAuras(const TriggerGameState& triggerGameState, PlayerState* currentPlayer);

}  // namespace EnchantmentUtilities
