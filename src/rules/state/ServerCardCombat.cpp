/*
 * Changes a card's health, kills it, and answers the yes-or-no questions that combat, targeting
 * and discarding ask about it. ModifyCurrentHealth clamps a signed amount and stores it, then
 * settles the killer, the wounded state, the history entry and the quest counts that follow. Kill
 * leaves the health alone and marks the card instead. The const queries read attributes, subtypes,
 * zones and the use and turn counters, and write nothing to the card.
 */
#include <algorithm>

#include "rules/effects/cards/DamageActions.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

namespace {

// The upper bound holds even for a card that has no MaxHealth attribute or a larger one.
constexpr int32_t MostHealth = 999;

bool IsEnemy(const ServerCard& card, const ServerCard& other) {
    return card.OwnerNetId != other.OwnerNetId;
}

// A card in the Deathrattle zone does not count even while it has the attribute, so
// ImmuneToWounded gives no protection from it there.
bool CountsAsWounded(const ServerCard& card) {
    return card.Has(AttributeType::Wounded) && card.CurrentGameZoneType != GameZoneType::Deathrattle;
}

bool IsSafeFromEnemyKind(const ServerCard& card, const ServerCard& other) {
    return IsEnemy(card, other) &&
           ((card.Has(AttributeType::ImmuneToEnemyDragons) && other.HasSubtype(CardSubtype::Dragon)) ||
            (card.Has(AttributeType::ImmuneToEnemyCliffCreatures) && other.HasSubtype(CardSubtype::CliffCreature)));
}

// Damage to its targets is all that the effect does.
bool IsSingleDamage(const std::vector<Ptr<Effect>>& effects) {
    // The size checks must come first, because indexing an empty list is undefined. The cast gives
    // null for another kind of action, so one effect with two damage actions or one other action
    // is no match.
    return effects.size() == 1 && effects[0]->CardActions.size() == 1 && effects[0]->PlayerActions.empty() &&
           dynamic_cast<const CardActions::Damage*>(effects[0]->CardActions[0].Action.Get());
}

bool IsSafeFromEffects(const ServerCard& card, const ServerCard& other, const std::vector<Ptr<Effect>>& effects,
                       bool isDamageOnlySpell) {
    bool isSingleDamage = IsSingleDamage(effects);
    bool isDamage = isDamageOnlySpell || isSingleDamage;
    // Immune stops both forms of damage. ImmuneToSupportDamage looks only at the effects
    // themselves, so the isDamageOnlySpell flag has no bearing on it.
    return (isDamage && card.Has(AttributeType::Immune)) ||
           (isDamage && card.Has(AttributeType::ImmuneToActionDamage) && other.HasSubtype(CardSubtype::Spell)) ||
           (isSingleDamage && card.Has(AttributeType::ImmuneToSupportDamage) && other.HasSubtype(CardSubtype::Support));
}

// The change is what is left after clamping, so healing a card at full health arrives here as 0
// and counts for nothing.
void CountHealthChange(const TriggerGameState& gameState, ServerCard* actingCard, ServerCard& card, int32_t change,
                       bool combatDamage) {
    auto count = [&](QuestGoalType goal, int32_t amount) {
        ActiveQuestUtilities::ExecuteCardQuestEvent(goal, gameState, actingCard, &card, amount);
    };
    if (change > 0) {
        count(QuestGoalType::HealValue, change);
        count(QuestGoalType::HealCount, 1);
        // Only healing on an avatar goes into its owner's match statistics; for other cards the
        // owner is not even looked up.
        PlayerState* owner = card.HasSubtype(CardSubtype::Avatar) ? gameState.FindOwner(&card) : nullptr;
        if (owner)
            owner->AddToMatchStat(PlayerMatchStatType::HealthRecovered, change);
    } else if (change < 0) {
        count(QuestGoalType::DamageValue, -change);
        if (!combatDamage)
            count(QuestGoalType::NonCombatDamageValue, -change);
    }
}

}  // namespace

// Returns the change that took place, which may be smaller than the one asked for. At health 3, a
// modification of -5 takes a creature to 0 and returns -3, while an avatar goes to -2 and returns
// -5.
int32_t ServerCard::ModifyCurrentHealth(int32_t modification, ServerCard* actingCard, const TriggerGameState& gameState,
                                        const HealthChangeRules& rules) {
    bool isHeal = modification > 0;
    // AllowOverkill lets both damage and healing reach a dying card; AllowHealingOnDying lets only
    // healing through.
    if (IsDying() && !rules.AllowOverkill && !(isHeal && rules.AllowHealingOnDying))
        return 0;

    int32_t newHealth = CurrentHealth + modification;
    // Compared before the clamps, so a hit on a card already at 0 still records who dealt it.
    if (newHealth < CurrentHealth)
        LastDamagedByCard = actingCard;
    bool isAvatar = HasSubtype(CardSubtype::Avatar);
    CardAttributeQueryResult maxHealth = QueryAttribute(AttributeType::MaxHealth);
    if (!isAvatar)
        newHealth = std::max(newHealth, 0);
    if (maxHealth.HasAttribute)
        newHealth = std::min(newHealth, maxHealth.Value);
    newHealth = std::min(newHealth, MostHealth);

    if (isHeal && Has(AttributeType::NoHealing)) {
        // The clamped value decides: a blocked heal on a card at its maximum would have changed
        // nothing and fires no trigger.
        if (newHealth > CurrentHealth)
            FireHealingBlockedTrigger(gameState);
        return 0;
    }
    // Avatars get no killer and no death entry here, and an Immortal card may stay at 0. The entry
    // is written while CurrentHealth still holds the old value.
    if (newHealth == 0 && !isAvatar && !Has(AttributeType::Immortal)) {
        KilledByCard = actingCard;
        HistoryLoggingUtilities::LogCardDeath(gameState, *this, actingCard);
    }
    int32_t change = newHealth - CurrentHealth;
    CurrentHealth = newHealth;
    // The first loss starts the record through value_or. An avatar that goes from 20 to 17, is
    // healed to 19 and hit down to 18 keeps 17.
    if (isAvatar && change < 0)
        LowestHealth = std::min(newHealth, LowestHealth.value_or(newHealth));
    if (!IsDying()) {
        // A card that is not dying after the change must not keep the killer of an earlier blow.
        KilledByCard = nullptr;
        UpdateWounded();
    }
    // Without an acting card, neither the quests nor the HealthRecovered statistic move.
    if (actingCard)
        CountHealthChange(gameState, actingCard, *this, change, rules.CombatDamage);
    return change;
}

// Writes the value straight in, without clamps, triggers, logging or LowestHealth.
void ServerCard::SetAvatarHealthPreGame(int32_t newHealth) {
    if (HasSubtype(CardSubtype::Avatar))
        CurrentHealth = newHealth;
}

void ServerCard::FireHealingBlockedTrigger(const TriggerGameState& gameState) {
    // Effects that answer may end the auras.
    CardList blockers;
    // Only auras are asked, so NoHealing from another kind of enchantment fires nothing. A source
    // with two blocking auras is listed twice and answers twice.
    for (const Ptr<EnchantmentInstance>& instance : AuraEnchantments) {
        const bool isBlocking = EnchantmentUtilities::Gives(*instance->Enchantment, AttributeType::NoHealing);
        ServerCard* source = isBlocking ? gameState.CardCatalog->FindDynamicCard(instance->SourceId) : nullptr;
        if (source)
            blockers.push_back(source);
    }
    for (ServerCard* blocker : blockers) {
        ServerEffectUtilities::TriggerEffectEvent(
            gameState, {EffectTriggerType::WhenCardHealingIsBlocked, blocker, this, gameState.Players});
    }
}

// Returns true only when this call marked the card. A card already dying keeps its first killer
// and gets no second history entry.
bool ServerCard::Kill(const TriggerGameState& gameState, ServerCard* actingCard) {
    if (IsDying() || Has(AttributeType::Immortal) || Has(AttributeType::Indestructible))
        return false;
    MarkedForDeath = true;
    KilledByCard = actingCard;
    HistoryLoggingUtilities::LogCardDeath(gameState, *this, actingCard);
    return true;
}

bool ServerCard::SurvivesLethal() const {
    return Has(AttributeType::ImmuneToLethal) || Has(AttributeType::Immortal) || Has(AttributeType::Indestructible);
}

// Other subtypes, such as items, do not die from having no health.
bool ServerCard::IsDyingFromHealthLoss() const {
    return CurrentHealth <= 0 && (HasSubtype(CardSubtype::Creature) || HasSubtype(CardSubtype::Avatar)) &&
           !Has(AttributeType::Immortal);
}

bool ServerCard::ShouldBeDiscarded(const ServerCardCatalog& cardCatalog) const {
    if (CurrentGameZoneType != GameZoneType::Board)
        return false;
    if (IsDying())
        return true;
    // An item goes when its bearer cannot be found or has left the board, even if it has uses
    // left.
    if (HasSubtype(CardSubtype::Item)) {
        const ServerCard* bearer = cardCatalog.FindServerCard(ItemTarget);
        if (!bearer || bearer->CurrentGameZoneType != GameZoneType::Board)
            return true;
    }
    return HasConsumedAllUses();
}

// OnStartTurn raises NumTurns whichever player's turn begins, so the first such call wakes a
// creature that came in at 0.
bool ServerCard::IsSleeping() const {
    return NumTurns == 0 && HasSubtype(CardSubtype::Creature) && !Has(AttributeType::Charge);
}

bool ServerCard::CardMeetsBasicAttackCriteria(bool ignoreSleeping) const {
    return (ignoreSleeping || !IsSleeping()) && !Has(AttributeType::Freeze) && !Has(AttributeType::CannotAttack) &&
           Has(AttributeType::Attack) && (HasSubtype(CardSubtype::Creature) || HasSubtype(CardSubtype::Avatar));
}

bool ServerCard::CanCardAttack(bool ignoreSleeping) const {
    return !HasConsumedAllActionsForThisTurn() && CardMeetsBasicAttackCriteria(ignoreSleeping);
}

bool ServerCard::HasConsumedAllActionsForThisTurn() const {
    // With a limit of 1, one action is enough. OnEndTurn sets the count back to 0.
    return ActionCountThisTurn >= QueryAttribute(AttributeType::NumAttacksPerTurn).Value;
}

bool ServerCard::CanCardCounterAttack() const {
    return !Has(AttributeType::CannotCounterattack);
}

bool ServerCard::HasPotentialActivatedAbility() const {
    return ActivatedAbility && ActivatedAbility->IsValidAbility() && CurrentGameZoneType == GameZoneType::Board;
}

// A card with no usable ability counts as having used it up, so callers need no separate check for
// that.
bool ServerCard::HasConsumedAllAbilityUsesForThisTurn() const {
    return !HasPotentialActivatedAbility() ||
           AbilityUseCountThisTurn >= QueryAttribute(AttributeType::AbilityUsesPerTurn).Value;
}

bool ServerCard::HasConsumedAllUses() const {
    const int32_t allowedUses = QueryAttribute(AttributeType::TotalUsesAllowed).Value;
    // A limit below 1 means no limit. With a limit of 3, the third use makes this true, and
    // ShouldBeDiscarded then removes the card from the board.
    return allowedUses >= 1 && TotalAbilityUse >= allowedUses && !Has(AttributeType::UnlimitedUses);
}

// Uses made under UnlimitedUses still count for the turn but not towards the total, so they are
// not held against the card if it loses the attribute.
void ServerCard::IncrementAbilityUseCount() {
    AbilityUseCountThisTurn++;
    if (!Has(AttributeType::UnlimitedUses))
        TotalAbilityUse++;
}

// The other card may also be a friendly one, which is why the ownership tests are made here. With
// null effects, the damage immunities are not considered.
bool ServerCard::CanBeExplicitlyTargetedByCard(const ServerCard& opponentCard, const std::vector<Ptr<Effect>>* effects,
                                               bool isDamageOnlySpell) const {
    if (IsEnemy(*this, opponentCard) && Has(AttributeType::ImmuneToEnemyActionTargeting) &&
        opponentCard.HasSubtype(CardSubtype::Spell))
        return false;
    if (effects && IsSafeFromEffects(*this, opponentCard, *effects, isDamageOnlySpell))
        return false;
    return !IsSafeFromEnemyKind(*this, opponentCard) &&
           !(IsEnemy(*this, opponentCard) && Has(AttributeType::ImmuneToWounded) && CountsAsWounded(opponentCard));
}

// The wounded state is the caller's, not read from the acting card, so the two may differ. Damage
// without an acting card always gets through.
bool ServerCard::CanTakeDamageFromCard(const ServerCard* actingCard, bool actingCardWoundedState) const {
    if (!actingCard)
        return true;
    bool isSafeFromWounded = actingCardWoundedState && IsEnemy(*this, *actingCard) &&
                             Has(AttributeType::ImmuneToWounded) &&
                             actingCard->CurrentGameZoneType != GameZoneType::Deathrattle;
    return !Has(AttributeType::Immune) && !isSafeFromWounded && !IsSafeFromEnemyKind(*this, *actingCard) &&
           !(Has(AttributeType::ImmuneToActionDamage) && actingCard->HasSubtype(CardSubtype::Spell)) &&
           !(Has(AttributeType::ImmuneToSupportDamage) && actingCard->HasSubtype(CardSubtype::Support));
}

// Taunt overrides Cover: a card that must be attacked first cannot hide.
bool ServerCard::ProtectedByCover() const {
    return Has(AttributeType::Cover) && !MustBeAttackedFirst();
}

bool ServerCard::CanBeExplicitlyTargetedByOpponentAttack(const ServerCard* attackingCard) const {
    if (ProtectedByCover() || Has(AttributeType::Untouchable) ||
        !(HasSubtype(CardSubtype::Creature) || HasSubtype(CardSubtype::Avatar)))
        return false;
    // Without an attacker, only the target's own attributes and subtype decide.
    if (!attackingCard)
        return true;
    // Fog protects only when both sides have it; an attacker without it can still target this
    // card.
    bool areBothInFog = Has(AttributeType::AmuletOfOrrithFog) && attackingCard->Has(AttributeType::AmuletOfOrrithFog);
    return !areBothInFog && !IsSafeFromEnemyKind(*this, *attackingCard) &&
           !(Has(AttributeType::ImmuneToWounded) && CountsAsWounded(*attackingCard)) &&
           !(attackingCard->Has(AttributeType::CanOnlyAttackCreatures) && !HasSubtype(CardSubtype::Creature));
}

bool ServerCard::CanIgnoreMustBeAttackedFirst() const {
    return Has(AttributeType::IgnoreTaunt);
}

bool ServerCard::CanIgnoreEnemyKeywords(const ServerCard* otherCard) const {
    return otherCard && IsEnemy(*this, *otherCard) && Has(AttributeType::ImmuneToEnemyKeywords);
}

bool ServerCard::CanBeAttackedFromAnyLane() const {
    return Has(AttributeType::CanBeAttackedFromAnyLane);
}

bool ServerCard::MustBeAttackedFirst() const {
    return Has(AttributeType::Taunt);
}

bool ServerCard::GuardsBothLanes() const {
    return Has(AttributeType::GuardsBothLanes);
}
