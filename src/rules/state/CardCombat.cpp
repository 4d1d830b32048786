/*
 * Holds the `ServerCard` methods around health, death, attacks, abilities and targeting. Each body
 * is a single call of `NotBuilt` with the method's qualified name; no parameter or member of the
 * card is read or written, and no method calls another. Where a method returns a value, the
 * template argument repeats its return type, which can't be deduced from the name, so a change of
 * the signature has to be made in both places. The name is a plain string too, and a renamed
 * method needs it changed by hand.
 */
#include "rules/state/ServerCard.h"

#include "rules/NotBuilt.h"

int32_t ServerCard::ModifyCurrentHealth(int32_t modification, ServerCard* actingCard, const TriggerGameState& gameState,
                                        bool allowHealingOnDying, bool allowOverkill, bool combatDamage) {
    return NotBuilt<int32_t>("ServerCard.ModifyCurrentHealth");
}

void ServerCard::SetAvatarHealthPreGame(int32_t newHealth) {
    NotBuilt("ServerCard.SetAvatarHealthPreGame");
}

void ServerCard::FireHealingBlockedTrigger(const TriggerGameState& gameState) {
    NotBuilt("ServerCard.FireHealingBlockedTrigger");
}

bool ServerCard::Kill(HistoryLog* log, const ServerCardCatalog& cardCatalog, ServerCard* actingCard) {
    return NotBuilt<bool>("ServerCard.Kill");
}

bool ServerCard::IsDyingFromHealthLoss() const {
    return NotBuilt<bool>("ServerCard.IsDyingFromHealthLoss");
}

bool ServerCard::ShouldBeDiscarded(const ServerCardCatalog& cardCatalog) const {
    return NotBuilt<bool>("ServerCard.ShouldBeDiscarded");
}

bool ServerCard::IsSleeping() const {
    return NotBuilt<bool>("ServerCard.IsSleeping");
}

bool ServerCard::CardMeetsBasicAttackCriteria(bool ignoreSleeping) const {
    return NotBuilt<bool>("ServerCard.CardMeetsBasicAttackCriteria");
}

bool ServerCard::CanCardAttack(bool ignoreSleeping) const {
    return NotBuilt<bool>("ServerCard.CanCardAttack");
}

bool ServerCard::HasConsumedAllActionsForThisTurn() const {
    return NotBuilt<bool>("ServerCard.HasConsumedAllActionsForThisTurn");
}

bool ServerCard::CanCardCounterAttack() const {
    return NotBuilt<bool>("ServerCard.CanCardCounterAttack");
}

bool ServerCard::HasPotentialActivatedAbility() const {
    return NotBuilt<bool>("ServerCard.HasPotentialActivatedAbility");
}

bool ServerCard::HasConsumedAllAbilityUsesForThisTurn() const {
    return NotBuilt<bool>("ServerCard.HasConsumedAllAbilityUsesForThisTurn");
}

void ServerCard::IncrementAbilityUseCount() {
    NotBuilt("ServerCard.IncrementAbilityUseCount");
}

bool ServerCard::CanBeExplicitlyTargetedByCard(const ServerCard& opponentCard, const std::vector<Ptr<Effect>>* effects,
                                               bool isDamageOnlySpell) const {
    return NotBuilt<bool>("ServerCard.CanBeExplicitlyTargetedByCard");
}

bool ServerCard::CanTakeDamageFromCard(const ServerCard* actingCard, bool actingCardWoundedState) const {
    return NotBuilt<bool>("ServerCard.CanTakeDamageFromCard");
}

bool ServerCard::ProtectedByCover() const {
    return NotBuilt<bool>("ServerCard.ProtectedByCover");
}

bool ServerCard::CanBeExplicitlyTargetedByOpponentAttack(const ServerCard* attackingCard) const {
    return NotBuilt<bool>("ServerCard.CanBeExplicitlyTargetedByOpponentAttack");
}

bool ServerCard::CanIgnoreMustBeAttackedFirst() const {
    return NotBuilt<bool>("ServerCard.CanIgnoreMustBeAttackedFirst");
}

bool ServerCard::CanIgnoreEnemyKeywords(const ServerCard* otherCard) const {
    return NotBuilt<bool>("ServerCard.CanIgnoreEnemyKeywords");
}

bool ServerCard::CanBeAttackedFromAnyLane() const {
    return NotBuilt<bool>("ServerCard.CanBeAttackedFromAnyLane");
}

bool ServerCard::MustBeAttackedFirst() const {
    return NotBuilt<bool>("ServerCard.MustBeAttackedFirst");
}

bool ServerCard::GuardsBothLanes() const {
    return NotBuilt<bool>("ServerCard.GuardsBothLanes");
}
