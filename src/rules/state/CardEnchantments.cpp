/*
 * Holds the `ServerCard` methods around enchantments, turn changes and item targets. Each body
 * consists of one call of `NotBuilt` with the method's qualified name, so the enchantment lists
 * and the other members stay untouched by the code here. Methods with a result pass their return
 * type as the template argument and return what the call gives them. The order in which these
 * methods are called makes no difference to the card as far as these bodies go.
 */
#include "rules/state/ServerCard.h"

#include "rules/NotBuilt.h"

void ServerCard::AddEnchantment(const TriggerGameState& gameState, Ptr<EnchantmentInstance> instance,
                                ServerCard* actingCard) {
    NotBuilt("ServerCard.AddEnchantment");
}

void ServerCard::AddCover(bool expireAtStartOfTurn, const TriggerGameState& gameState, ServerCard* actingCard,
                          bool onTransform) {
    NotBuilt("ServerCard.AddCover");
}

void ServerCard::RemoveCover(const TriggerGameState& gameState) {
    NotBuilt("ServerCard.RemoveCover");
}

void ServerCard::Freeze(bool permanentFreeze, const TriggerGameState& gameState, ServerCard* actingCard,
                        FreezeType freezeType) {
    NotBuilt("ServerCard.Freeze");
}

void ServerCard::AddWard(const TriggerGameState& gameState, ServerCard* actingCard) {
    NotBuilt("ServerCard.AddWard");
}

void ServerCard::AddMaxManaBuff(const TriggerGameState& gameState, int32_t amount) {
    NotBuilt("ServerCard.AddMaxManaBuff");
}

void ServerCard::Silence(const TriggerGameState& gameState, ServerCard* actingCard) {
    NotBuilt("ServerCard.Silence");
}

void ServerCard::OnStartTurn(PlayerUniqueId activePlayerNetId, const TriggerGameState& gameState) {
    NotBuilt("ServerCard.OnStartTurn");
}

void ServerCard::OnEndTurn(PlayerUniqueId activePlayerNetId, const TriggerGameState& gameState) {
    NotBuilt("ServerCard.OnEndTurn");
}

void ServerCard::CullExpiredEnchantments(CullEnchantmentReason cullReason, const TriggerGameState& gameState) {
    NotBuilt("ServerCard.CullExpiredEnchantments");
}

void ServerCard::LogExpiredEnchantments(const TriggerGameState& gameState) {
    NotBuilt("ServerCard.LogExpiredEnchantments");
}

void ServerCard::SetItemTarget(ServerCard& targetCard, const ServerCardCatalog& cardCatalog) {
    NotBuilt("ServerCard.SetItemTarget");
}

bool ServerCard::RefreshItemTarget(const TriggerGameState& gameState, AttributeType newAttribute, int32_t newValue) {
    return NotBuilt<bool>("ServerCard.RefreshItemTarget");
}

void ServerCard::RemoveItemTarget(const TriggerGameState& gameState, ServerCard* actingCard,
                                  bool skipRecalcAndLogging) {
    NotBuilt("ServerCard.RemoveItemTarget");
}

void ServerCard::HandleBonusBuffs(const EnchantmentInstance& instance, const ServerCardCatalog& cardCatalog) {
    NotBuilt("ServerCard.HandleBonusBuffs");
}

void ServerCard::CopyMechanicsIconsToEnchantment(::Enchantment& enchantment) const {
    NotBuilt("ServerCard.CopyMechanicsIconsToEnchantment");
}

bool ServerCard::RecalculateEnchantmentsWithTriggers(const TriggerGameState& gameState, ServerCard* actingCard) {
    return NotBuilt<bool>("ServerCard.RecalculateEnchantmentsWithTriggers");
}

EnchantmentList ServerCard::CullEnchantmentList(const TriggerGameState& gameState, CullEnchantmentReason cullReason,
                                                EnchantmentList& list) {
    return NotBuilt<EnchantmentList>("ServerCard.CullEnchantmentList");
}
