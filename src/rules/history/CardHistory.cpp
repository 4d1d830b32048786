/*
 * Defines the ServerCard methods that turn a card and what hangs on it into history messages, and
 * those that deal with the asset hashes of effects. Each returns the value that NotBuilt gives for
 * its result type and its name. The messages are returned by value, so a caller owns its copy and
 * may change it freely.
 */
#include "rules/state/ServerCard.h"

#include "match/protocol/PlayerService.pb.h"
#include "rules/NotBuilt.h"

// AddFullCard stores the result as a new record in an item's list of affected cards.
CcgRpc::HistoryCard ServerCard::HistoryCreate_FullStateCard(const ServerCardCatalog& cardCatalog) const {
    return NotBuilt<CcgRpc::HistoryCard>("ServerCard.HistoryCreate_FullStateCard");
}

// AddMinimalCard stores the result, and ShowHealth builds on it when the item does not list the
// card yet.
CcgRpc::HistoryCard ServerCard::HistoryCreate_MinimalCard(const ServerCardCatalog& cardCatalog) const {
    return NotBuilt<CcgRpc::HistoryCard>("ServerCard.HistoryCreate_MinimalCard");
}

CcgRpc::HistoryCard ServerCard::HistoryCreate_RareAttributeCard(const ServerCardCatalog& cardCatalog,
                                                                RareAttributeType type, int32_t value) const {
    return NotBuilt<CcgRpc::HistoryCard>("ServerCard.HistoryCreate_RareAttributeCard");
}

CcgRpc::CardPosition ServerCard::HistoryCreate_CurrentPosition(const ServerCardCatalog& cardCatalog) const {
    return NotBuilt<CcgRpc::CardPosition>("ServerCard.HistoryCreate_CurrentPosition");
}

CcgRpc::Enchantment ServerCard::HistoryCreate_Enchantment(const EnchantmentInstance& instance,
                                                          CcgRpc::EnchantmentType type) {
    return NotBuilt<CcgRpc::Enchantment>("ServerCard.HistoryCreate_Enchantment");
}

CcgRpc::CardLink ServerCard::HistoryCreate_Link(const LinkedCard& link) {
    return NotBuilt<CcgRpc::CardLink>("ServerCard.HistoryCreate_Link");
}

CcgRpc::Hanger ServerCard::HistoryCreate_Hanger(const ServerCardHanger& hanger) {
    return NotBuilt<CcgRpc::Hanger>("ServerCard.HistoryCreate_Hanger");
}

CcgRpc::TreasureHuntState ServerCard::HistoryCreate_TreasureHunt(const HuntState& huntState) {
    return NotBuilt<CcgRpc::TreasureHuntState>("ServerCard.HistoryCreate_TreasureHunt");
}

int32_t ServerCard::FindOverrideOrDefaultAssetHash(CardFxAction fxAction) const {
    return NotBuilt<int32_t>("ServerCard.FindOverrideOrDefaultAssetHash");
}

// Both overloads pass the same string to NotBuilt, so the name alone does not tell which of them
// was called.
int32_t ServerCard::FindOverrideOrDefaultAssetHash(const ServerCard* possibleCard, CardFxAction fxAction) {
    return NotBuilt<int32_t>("ServerCard.FindOverrideOrDefaultAssetHash");
}

int32_t ServerCard::FindOverrideAssetHash(EffectTriggerType triggerType) const {
    return NotBuilt<int32_t>("ServerCard.FindOverrideAssetHash");
}

bool ServerCard::ValidateFxAssetHash(int32_t assetHash) {
    return NotBuilt<bool>("ServerCard.ValidateFxAssetHash");
}
