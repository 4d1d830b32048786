/*
 * Adds, renews, expires and strips the enchantments on cards, and turns the resulting changes into
 * triggers, history entries and quest events. The work has two steps: the enchantment lists are
 * edited first, then RecalculateEnchantmentsWithTriggers refreshes the attributes and announces
 * what differs. AddEnchantment, AddMaxManaBuff and SetItemTarget do not make that second call
 * themselves, so it falls to whoever calls them. Items act on another card: ItemTarget names the
 * bearer, and the bonus lies in the bearer's own list, tied to the item by SourceId.
 */
#include <algorithm>
#include <limits>

#include "base/Format.h"
#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/DiscardUtilities.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

using EnchantmentUtilities::Gives;
using EnchantmentUtilities::HasModification;
using enum EnchantmentAttributeModificationType;

// With more, the gain would not fit a number.
constexpr int32_t MostDoublings = 30;

using Modification = EnchantmentAttributeModification;

// Lets Freeze and AddWard name a source even when there is no acting card.
static int32_t IdOf(const ServerCard* card) {
    return card ? card->CardId : UniqueResourceId::InvalidResourceId_;
}

// ---- Giving ----

void ServerCard::AddEnchantment(const TriggerGameState& gameState, Ptr<EnchantmentInstance> instance,
                                ServerCard* actingCard) {
    AddEnchantmentWithSorting(instance);
    const ::Enchantment& enchantment = *instance->Enchantment;
    // Health is lowered at once rather than at the next recalculation, so that a death can be put
    // down to the acting card. That recalculation then finds the card already dying and does not
    // begin the death again.
    if (instance->Stacks > 0 && HasSubtype(CardSubtype::Creature) && CurrentHealth > 0 && !IsDying()) {
        ChangeHealthAtOnce(*instance);
        if (IsDying() && actingCard)
            BeginToDie(gameState, actingCard);
    }
    UncoverGuard(enchantment);

    // The cap keeps the shift below within range: with 30 doublings, even the largest 32-bit value
    // times the factor still fits 64 bits.
    const int32_t doublings = std::min(QueryAttribute(AttributeType::DoubleMaxManaGained).Value, MostDoublings);
    for (const Modification& modification : enchantment.AttributeModifications) {
        if (doublings > 0 && modification.ModificationType == Add &&
            modification.AttributeName == AttributeType::MaxMana && modification.Value > 0) {
            // This is only the extra on top of the enchantment already added. With 2 doublings, a
            // gain of 3 brings 3 * (4 - 1) = 9 more, 12 in all. The extra goes in through
            // AddWithoutSource, because AddEnchantment would double it again.
            const int64_t gain = modification.Value * ((int64_t{1} << doublings) - 1);
            AddWithoutSource({Add, AttributeType::MaxMana,
                              static_cast<int32_t>(std::min<int64_t>(gain, std::numeric_limits<int32_t>::max()))});
        }
    }
}

// A creature that becomes a guard comes out of cover.
void ServerCard::UncoverGuard(const ::Enchantment& newEnchantment) {
    // An entry that gives Cover goes whole, with whatever else it gives. Cover from other lists
    // stays, but ProtectedByCover ignores it while the card has Taunt.
    if (Gives(newEnchantment, AttributeType::Taunt))
        std::erase_if(Enchantments, [](const Ptr<EnchantmentInstance>& entry) {
            return Gives(*entry->Enchantment, AttributeType::Cover);
        });
}

// Applies the parts of an enchantment that set the maximum health or lower it, in their listed
// order. A positive Add is passed over here. At health 5, an Add of -2 with 3 stacks gives -1,
// which the last line raises to 0.
void ServerCard::ChangeHealthAtOnce(const EnchantmentInstance& instance) {
    for (const Modification& modification : instance.Enchantment->AttributeModifications) {
        if (modification.AttributeName != AttributeType::MaxHealth)
            continue;
        if (modification.ModificationType == Set)
            CurrentHealth = modification.Value;
        else if (modification.ModificationType == Add && modification.Value < 0)
            CurrentHealth += modification.Value * instance.Stacks;
    }
    CurrentHealth = std::max(CurrentHealth, 0);
}

// The killer is set before any trigger runs, so effects that answer the slaying already see it.
// The history entry comes before the destroy trigger, whose effects may log more.
void ServerCard::BeginToDie(const TriggerGameState& gameState, ServerCard* actingCard) {
    KilledByCard = actingCard;
    ServerEffectUtilities::TriggerSlay(gameState, actingCard, *this);
    HistoryLoggingUtilities::LogCardDeath(gameState, *this, actingCard);
    // A card that has lost all its health without damage counts as destroyed.
    ServerEffectUtilities::TriggerEffectEvent(
        gameState, {EffectTriggerType::WhenDestroyIsFinished, actingCard, this, gameState.Players});
}

// Puts in a single stack with source id 0 and does not recalculate.
void ServerCard::AddWithoutSource(const Modification& modification) {
    AddEnchantmentWithSorting(
        Make<EnchantmentInstance>(EnchantmentUtilities::CreateEnchantment(modification), 1, 0, this));
}

// A card with Taunt or ImmuneToCover is left as it is, with no trigger and no quest count.
void ServerCard::AddCover(const TriggerGameState& gameState, ServerCard* actingCard, const CoverRules& rules) {
    if (Value(AttributeType::ImmuneToCover) != 0 || Value(AttributeType::Taunt) != 0)
        return;
    // Must be read before the cover goes in, since the value is positive afterwards. Covering a
    // covered card adds another enchantment but does not count for quests again.
    bool wasCovered = Value(AttributeType::Cover) > 0;
    Ptr<::Enchantment> cover = EnchantmentUtilities::CreateCoverEnchantment(rules.ExpiresAtStartOfTurn);
    AddEnchantment(gameState, Make<EnchantmentInstance>(cover, 1, 0, this), actingCard);
    RecalculateEnchantmentsWithTriggers(gameState, actingCard);
    if (!wasCovered && !rules.IsOnTransform)
        ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::CoverCount, gameState,
                                                    actingCard ? actingCard : this, this, 1);
}

// Takes away cover set by entries in Enchantments. Cover that comes from another list is not
// touched, so the card may still be covered after the recalculation.
void ServerCard::RemoveCover(const TriggerGameState& gameState) {
    if (Value(AttributeType::Cover) < 1)
        return;
    std::erase_if(Enchantments, [](const Ptr<EnchantmentInstance>& instance) {
        return HasModification(*instance->Enchantment, [](const Modification& modification) {
            return modification.ModificationType == Set && modification.AttributeName == AttributeType::Cover &&
                   modification.Value > 0;
        });
    });
    RecalculateEnchantmentsWithTriggers(gameState, nullptr);
}

// Unlike AddCover, this does not ask whether the card is frozen already: each call adds an
// enchantment and counts for the quest.
void ServerCard::Freeze(bool permanentFreeze, const TriggerGameState& gameState, ServerCard* actingCard,
                        FreezeType freezeType) {
    Ptr<::Enchantment> freeze = EnchantmentUtilities::CreateFreezeEnchantment(permanentFreeze, freezeType);
    AddEnchantment(gameState, Make<EnchantmentInstance>(freeze, 1, IdOf(actingCard), this), actingCard);
    RecalculateEnchantmentsWithTriggers(gameState, actingCard);
    ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::FreezeCount, gameState, actingCard, this, 1);
}

void ServerCard::AddWard(const TriggerGameState& gameState, ServerCard* actingCard) {
    Ptr<::Enchantment> ward = EnchantmentUtilities::CreateKeywordEnchantment(AttributeType::Ward, Set, 1);
    AddEnchantment(gameState, Make<EnchantmentInstance>(ward, 1, IdOf(actingCard), this), actingCard);
    RecalculateEnchantmentsWithTriggers(gameState, actingCard);
}

// A positive amount is subject to DoubleMaxManaGained, because it goes through AddEnchantment. The
// caller has to recalculate.
void ServerCard::AddMaxManaBuff(const TriggerGameState& gameState, int32_t amount) {
    Ptr<::Enchantment> gain = EnchantmentUtilities::CreateEnchantment({Add, AttributeType::MaxMana, amount});
    AddEnchantment(gameState, Make<EnchantmentInstance>(gain, 1, 0, this), nullptr);
}

// ---- Silence ----

// A change of the card's cost, power or health stays, with all that belongs to it.
static bool SurvivesSilence(const Enchantment& permanent) {
    // With no modifications at all, an enchantment stays only if it grants neither effects nor
    // auras.
    if (permanent.AttributeModifications.empty())
        return permanent.GrantedEffects.empty() && permanent.GrantedAuras.empty();
    // One matching modification is enough: an enchantment giving 1 Attack and Taunt stays whole,
    // one giving only Taunt goes.
    return HasModification(permanent, [](const Modification& modification) {
        return modification.AttributeName == AttributeType::ManaCost ||
               modification.AttributeName == AttributeType::Attack ||
               modification.AttributeName == AttributeType::MaxHealth;
    });
}

// Strips the card first and tells others last, so effects that answer WhenCardIsSilenced meet a
// card that has already lost its keywords, items and links. An immune card is left before anything
// changes.
void ServerCard::Silence(const TriggerGameState& gameState, ServerCard* actingCard) {
    if (Value(AttributeType::ImmuneToSilence) != 0)
        return;
    Silenced = true;
    StartingKeywordEnchantments.clear();
    // Only auras that the card gives itself end; those from other cards go on working.
    std::erase_if(AuraEnchantments, [&](const Ptr<EnchantmentInstance>& aura) { return aura->SourceId == InstanceId; });
    // An entry stays only if the same instance is still among the auras. The card's own auras must
    // therefore be gone from that list first, or they would be kept here.
    std::erase_if(Enchantments, [&](const Ptr<EnchantmentInstance>& instance) {
        return std::ranges::find(AuraEnchantments, instance) == AuraEnchantments.end();
    });
    std::erase_if(PermanentEnchantments,
                  [](const Ptr<EnchantmentInstance>& instance) { return !SurvivesSilence(*instance->Enchantment); });

    // Items go before the recalculation, so that it already sees the card without them.
    DropItems(gameState, actingCard);
    RemoveLinks(*gameState.CardCatalog, LinkBreakReasons::Silenced, gameState.Log);
    RecalculateEnchantmentsWithTriggers(gameState, actingCard);
    for (RareAttributeType marker :
         {RareAttributeType::TargetWeightBonus, RareAttributeType::TimidColossusCondition, RareAttributeType::Crowned})
        SetRareAttribute(marker, 0);
    ServerEffectUtilities::TriggerEffectEvent(
        gameState, {EffectTriggerType::WhenCardIsSilenced, actingCard, this, gameState.Players});
    ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::SilenceCount, gameState, actingCard, this, 1);
}

// Discards the items that name this card as their bearer. The statistic goes to the owner of the
// acting card, not of this one, and is skipped if no such owner is found.
void ServerCard::DropItems(const TriggerGameState& gameState, const ServerCard* actingCard) {
    CardList items = gameState.CardCatalog->GatherCardsInZone(
        [&](const ServerCard& card) { return card.ItemTarget == InstanceId; }, GameZoneName::ItemBoard);
    // The ties are cut before the discard, so no item still points at this card while
    // DiscardUtilities works on it.
    for (ServerCard* item : items)
        item->ItemTarget = CardInstanceId::GetInvalid();
    if (PlayerState* actor = gameState.FindOwner(actingCard))
        actor->AddToMatchStat(PlayerMatchStatType::WeaponsSilenced, static_cast<int32_t>(items.size()));
    DiscardUtilities::DiscardCards(gameState, items);
}

// ---- Turns and expiry ----

void ServerCard::OnStartTurn(PlayerUniqueId activePlayerNetId, const TriggerGameState& gameState) {
    // Counts turns of both players, not just the owner's.
    NumTurns++;
    _turnJournal.clear();
    if (OwnerNetId == activePlayerNetId)
        CullExpiredEnchantments(CullEnchantmentReason::StartOfTurn, gameState);
    // Runs on every turn, because the source may belong to either player. IsExpired asks whether
    // the source's owner has IsMyTurn, so that flag must be up to date before this call.
    CullExpiredEnchantments(CullEnchantmentReason::StartOfSourcesTurn, gameState);
}

void ServerCard::OnEndTurn(PlayerUniqueId activePlayerNetId, const TriggerGameState& gameState) {
    // Reads the action count, so it must come before the reset below. A sleeping creature had no
    // chance to attack and keeps such enchantments.
    if (OwnerNetId == activePlayerNetId && ActionCountThisTurn < 1 && !IsSleeping())
        CullExpiredEnchantments(CullEnchantmentReason::EndOfTurnAfterNotAttacking, gameState);
    CullExpiredEnchantments(CullEnchantmentReason::EndOfTurn, gameState);
    ActionCountThisTurn = 0;
    AbilityUseCountThisTurn = 0;
}

// Only starting keywords and Enchantments can expire here; auras and PermanentEnchantments are not
// looked at.
void ServerCard::CullExpiredEnchantments(CullEnchantmentReason cullReason, const TriggerGameState& gameState) {
    if (StartingKeywordEnchantments.empty() && Enchantments.empty())
        return;
    // The test also does the counting, so it must run exactly once for each entry, as
    // std::erase_if does. With MaxTurns 2, the first end of turn makes the count 1 and the second
    // makes it 2, which ends the enchantment. The turns of both players count.
    auto isExpired = [&](const Ptr<EnchantmentInstance>& instance) {
        if (cullReason == CullEnchantmentReason::EndOfTurn && instance->Enchantment->MaxTurns != 0)
            instance->NumTurnsActive++;
        return IsExpired(*instance, cullReason, gameState);
    };
    // The sum makes both lists get culled. A short-circuiting test would skip the second list as
    // soon as the first lost an entry.
    size_t expired = std::erase_if(StartingKeywordEnchantments, isExpired) + std::erase_if(Enchantments, isExpired);
    if (expired == 0)
        return;
    RecalculateEnchantmentsWithTriggers(gameState, nullptr);
    LogExpiredEnchantments(gameState);
}

bool ServerCard::IsExpired(const EnchantmentInstance& instance, CullEnchantmentReason reason,
                           const TriggerGameState& gameState) {
    const ::Enchantment& enchantment = *instance.Enchantment;
    switch (reason) {
        case CullEnchantmentReason::StartOfTurn:
            return enchantment.ExpiresAtStartOfTurn;
        case CullEnchantmentReason::EndOfTurn:
            return enchantment.ExpiresAtEndOfTurn ||
                   (enchantment.MaxTurns != 0 && instance.NumTurnsActive >= enchantment.MaxTurns);
        case CullEnchantmentReason::EndOfFight:
            return enchantment.ExpiresAtEndOfFight;
        case CullEnchantmentReason::OnAttack:
            return enchantment.ExpiresOnAttack;
        case CullEnchantmentReason::OnIncomingDamage:
            return enchantment.ExpiresOnIncomingDamage;
        case CullEnchantmentReason::EndOfProphecy:
            return enchantment.ExpiresAtEndOfProphecy;
        case CullEnchantmentReason::EndOfTurnAfterNotAttacking:
            return enchantment.ExpiresAtEndOfTurnAfterNotAttacking;
        // The source is looked up only for enchantments with this flag. If no owner is found for
        // it, the enchantment stays.
        case CullEnchantmentReason::StartOfSourcesTurn: {
            const ServerCard* source = enchantment.ExpiresAtStartOfSourcesTurn
                                           ? gameState.CardCatalog->FindDynamicCard(instance.SourceId)
                                           : nullptr;
            const PlayerState* owner = gameState.FindOwner(source);
            return owner && owner->IsMyTurn;
        }
        case CullEnchantmentReason::AfterRuneBreak:
            return enchantment.ExpiresAfterRuneBreak;
    }
    return false;
}

// Writes one entry with the whole card for each cull, however many enchantments ended.
void ServerCard::LogExpiredEnchantments(const TriggerGameState& gameState) {
    if (!gameState.Log)
        return;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_ENCHANTMENTS_EXPIRED, 0);
    item->set_acting_player_instance_id(OwnerNetId.Id);
    AddFullCard(*item, *this, *gameState.CardCatalog);
    gameState.Log->AddInstant(item);
}

// ---- Items ----

void ServerCard::SetItemTarget(ServerCard& targetCard, const ServerCardCatalog& cardCatalog) {
    // An item with no basic bonus is not attached at all: ItemTarget keeps its old value and the
    // target gets no keywords.
    Ptr<::Enchantment> bonus = EnchantmentUtilities::CreateBasicItemEnchantment(*this);
    if (!bonus)
        return;
    ItemTarget = targetCard.InstanceId;
    auto basic = Make<EnchantmentInstance>(bonus, 1, this, &targetCard);
    targetCard.AddEnchantmentWithSorting(basic);

    EnchantmentList sharedKeywords;
    if (targetCard._card)
        BuildStartingKeywordEnchantmentList(sharedKeywords, targetCard._card);
    AddItemEnchantmentsToTarget(targetCard, sharedKeywords, EnchantmentUtilities::GetKeywordsOnCard(*this));
    // Only the basic bonus is offered for amplification; the keywords added just before are not.
    targetCard.HandleBonusBuffs(*basic, cardCatalog);
}

void ServerCard::AddItemEnchantmentsToTarget(ServerCard& target, const EnchantmentList& newEnchantments,
                                             const std::vector<AttributeType>& keywords) const {
    // Each entry goes through UncoverGuard, so an item that gives Taunt brings its bearer out of
    // cover.
    auto add = [&](const Ptr<EnchantmentInstance>& instance) {
        target.AddEnchantmentWithSorting(instance);
        target.UncoverGuard(*instance->Enchantment);
    };
    std::ranges::for_each(newEnchantments, add);
    for (AttributeType keyword : keywords) {
        // A keyword that one of the new enchantments already modifies is skipped, so it is not
        // given twice.
        bool isGiven = std::ranges::any_of(newEnchantments, [&](const Ptr<EnchantmentInstance>& instance) {
            return HasModification(*instance->Enchantment, [&](const Modification& modification) {
                return modification.AttributeName == keyword;
            });
        });
        if (isGiven)
            continue;
        // Keywords that carry a number are added to the bearer's own, using the item's current
        // value; the others are simply switched on with 1.
        bool isAmount = EnchantmentUtilities::IsIntegerKeywordEnchantment(keyword);
        Ptr<::Enchantment> enchantment = EnchantmentUtilities::CreateKeywordEnchantment(keyword, isAmount ? Add : Set,
                                                                                        isAmount ? Value(keyword) : 1);
        add(Make<EnchantmentInstance>(enchantment, 1, this, &target));
    }
}

static bool SetsStats(const Ptr<EnchantmentInstance>& instance) {
    return HasModification(*instance->Enchantment, [](const Modification& modification) {
        return modification.ModificationType == Set && (modification.AttributeName == AttributeType::Attack ||
                                                        modification.AttributeName == AttributeType::MaxHealth);
    });
}

// Brings the bonus on the bearer up to date after the item's own numbers have changed. The
// bearer's attributes are not recalculated here; RefreshItemTarget does that afterwards.
void ServerCard::RenewItemBonus(ServerCard& target) const {
    EnchantmentList given;
    // There may be several entries, because each renewal after an override adds another one. They
    // keep the order of the bearer's list, so the last of them is the newest in it.
    std::ranges::copy_if(target.Enchantments, std::back_inserter(given), [&](const Ptr<EnchantmentInstance>& instance) {
        return instance->SourceId == InstanceId && instance->Enchantment->BasicItemEnchantment;
    });
    if (given.empty())
        return Log::Warning(Format("Failed to find basic enchantment for {0} (on {1}, zones {2} and {3})",
                                   GetCardName(), target.GetCardName(), CurrentGameZoneName,
                                   target.CurrentGameZoneName));
    auto last = std::ranges::find(target.Enchantments, given.back());
    // Whoever set the creature's numbers since did away with the bonus, but not with what it grows by from now on.
    const bool isOverridden = std::any_of(last, target.Enchantments.end(), SetsStats);
    // The newest entry is about to be replaced, so it must not count as already given. After an
    // override nothing is replaced, and all entries stay in the reckoning.
    if (!isOverridden)
        given.pop_back();
    Ptr<::Enchantment> bonus = EnchantmentUtilities::CreateBasicItemEnchantment(*this, given);
    // Replacing the entry where it stands keeps its place among the bearer's other enchantments.
    // Nothing has been inserted since the search, so the iterator is still valid.
    if (!isOverridden)
        *last = Make<EnchantmentInstance>(bonus, 1, this, **last);
    else if (!bonus->AttributeModifications.empty())
        target.AddEnchantmentWithSorting(Make<EnchantmentInstance>(bonus, 1, this, &target));
}

// Returns whether the bearer's attributes changed, and false for a card that is no item or has no
// bearer.
bool ServerCard::RefreshItemTarget(const TriggerGameState& gameState, AttributeType newAttribute, int32_t newValue) {
    ServerCard* target = gameState.CardCatalog->FindDynamicCard(ItemTarget);
    if (!target || !HasSubtype(CardSubtype::Item))
        return false;
    RenewItemBonus(*target);

    std::vector<AttributeType> keywords = EnchantmentUtilities::GetKeywordsOnCard(*this);
    // Only the attribute that has just changed is passed on, and only if it is a keyword with a
    // positive value. The item's other keywords are not given again.
    if (newValue > 0 && std::ranges::find(keywords, newAttribute) != keywords.end())
        AddItemEnchantmentsToTarget(*target, {}, {newAttribute});
    return target->RecalculateEnchantmentsWithTriggers(gameState, this);
}

// With skipRecalcAndLogging, the bearer's attributes still include the item until the caller
// recalculates them.
void ServerCard::RemoveItemTarget(const TriggerGameState& gameState, ServerCard* actingCard,
                                  bool skipRecalcAndLogging) {
    ServerCard* target = gameState.CardCatalog->FindDynamicCard(ItemTarget);
    ItemTarget = CardInstanceId::GetInvalid();
    if (!target)
        return;
    // Takes everything the item gave: the basic bonus, its keywords and the amplified extra, which
    // HandleBonusBuffs makes with the same SourceId.
    std::erase_if(target->Enchantments,
                  [&](const Ptr<EnchantmentInstance>& instance) { return instance->SourceId == InstanceId; });
    if (skipRecalcAndLogging)
        return;
    target->RecalculateEnchantmentsWithTriggers(gameState, actingCard);
    HistoryLoggingUtilities::LogFullCardRefresh(gameState, OneCard(target), ClientLog::Tells);
}

// Adds the avatar's amplification once for each of the two stats that the enchantment raises,
// whatever the size of the raise. With a tracker of 1, an enchantment giving 3 Attack and 2
// MaxHealth brings 1 more of each.
void ServerCard::HandleBonusBuffs(const EnchantmentInstance& instance, const ServerCardCatalog& cardCatalog) {
    const ServerCard* avatar = cardCatalog.FindAvatar(OwnerNetId);
    int32_t bonus = avatar ? avatar->Value(AttributeType::BuffAmplificationTracker) : 0;
    if (bonus <= 0)
        return;
    auto raises = [&](AttributeType name, int32_t current) {
        return HasModification(*instance.Enchantment, [&](const Modification& modification) {
            // An Add raises when it is above 0, a Set only when it is above the present number.
            // Setting MaxHealth to 5 counts at health 3 but not at health 6.
            return modification.AttributeName == name &&
                   modification.Value > (modification.ModificationType == Set ? current : 0);
        });
    };
    auto extra = Make<::Enchantment>();
    // The extra must end together with the enchantment it amplifies.
    EnchantmentUtilities::CopyExpirationFlags(*instance.Enchantment, *extra);
    if (raises(AttributeType::MaxHealth, CurrentHealth))
        extra->AttributeModifications.emplace_back(Add, AttributeType::MaxHealth, bonus);
    if (raises(AttributeType::Attack, Value(AttributeType::Attack)))
        extra->AttributeModifications.emplace_back(Add, AttributeType::Attack, bonus);
    if (!extra->AttributeModifications.empty())
        AddEnchantmentWithSorting(Make<EnchantmentInstance>(extra, 1, EnchantmentSource(0, instance.SourceId), this));
}

void ServerCard::CopyMechanicsIconsToEnchantment(::Enchantment& enchantment) const {
    // Appends only the entries with DisplayIcon set; a card without card data adds none.
    if (_card)
        std::ranges::copy_if(_card->MechanicsEntries, std::back_inserter(enchantment.MechanicsEntries),
                             &UIGameMechanicEntry::DisplayIcon);
}

// ---- Consequences ----

bool ServerCard::RecalculateEnchantmentsWithTriggers(const TriggerGameState& gameState, ServerCard* actingCard) {
    // These snapshots must be taken before the recalculation, which overwrites the attributes and
    // may leave the card dying.
    const bool wasAlive = CurrentHealth > 0 && !IsDying();
    const auto before = _attributes;
    RecalculateEnchantments();
    // Effects that answer may change the card again.
    const auto after = _attributes;

    // Catches creatures that die from the recalculation itself, for instance when an enchantment
    // that kept them alive is gone. A card that already has a killer has had its death begun
    // elsewhere.
    if (wasAlive && IsDying() && !KilledByCard && HasSubtype(CardSubtype::Creature))
        BeginToDie(gameState, actingCard);
    if (before == after)
        return false;
    // Compares the two copies rather than the live attributes, so each difference is announced
    // once even if an answering effect changes the card meanwhile. Attack going from 2 to 5 is
    // reported as 3, a drop as a negative number.
    for (size_t slot = 0; slot < NumAttributes; slot++) {
        if (before[slot] != after[slot])
            ServerEffectUtilities::TriggerEffectEvent(
                gameState, {EffectTriggerType::WhenCardAttributeChanges, this, this, gameState.Players,
                            after[slot] - before[slot], static_cast<AttributeType>(slot)});
    }
    // Fires once after all the single changes, for effects that care only that something changed.
    ServerEffectUtilities::TriggerEffectEvent(
        gameState, {EffectTriggerType::WhenCardAttributesHaveChanged, this, this, gameState.Players});
    return true;
}
