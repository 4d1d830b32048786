/*
 * Decides whether a card in the match meets a condition on its attributes, keywords, history, zone
 * or effects. Each Test reads the card, and where needed the players, the acting card or the
 * catalog from the arguments, and then hands a number to Compare or a yes-or-no fact to Answers
 * together with the configured setting. Some tests instead look up the card as it was made through
 * FindOriginalCard. HasTriggerType is the most involved: it walks the effects on the card and uses
 * the helpers before it to leave some out.
 */
#include "rules/effects/conditions/CardStateTests.h"

#include <algorithm>

#include "config/GameManager.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/cards/DamageActions.h"
#include "rules/effects/cards/TriggerAndLinkActions.h"
#include "rules/effects/conditions/CardRelationTests.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

namespace CardConditionals {

// Each entry names a test and its settings. Settings that no Test reads are listed too, because
// content still stores them.
DESCRIBE(ActionCountThisTurn, Is, Value);
DESCRIBE(AttributeValue, AttributeName, Is, Value, UseWielderAsSource);
DESCRIBE(CheckActionLevel, Check, Is, Owner, Value);
DESCRIBE(CurrentHealthValue, Current_Health, HealthValue);
DESCRIBE(Damaged, Check);
DESCRIBE(EnteredDiscardThisTurn, Check);
// This test has no settings: what it looks for comes from the acting card, so its description is
// empty.
DESCRIBE(ManyKinChampionMatch) {}
DESCRIBE(HasAllStandardKeywords, Check);
DESCRIBE(HasStandardKeyword, Check);
DESCRIBE(HasTreasureHunt, Check, RequireActiveHunt, UseWielderAsHunter);
DESCRIBE(HasTriggerType, TriggerType, ExcludeSelfGrantedEffects, ExcludeEffectsOnRemains);
DESCRIBE(IsDamageAction, Check);
DESCRIBE(IsDying, Dying);
DESCRIBE(IsFrozen, Check, IsPermanent);
DESCRIBE(IsLegendary, Check);
DESCRIBE(IsRevealed, Revealed);
DESCRIBE(IsUnique, Check);
DESCRIBE(MatchesCardResource, Check, SpecificMatch);
DESCRIBE(MayAttack, RespectAttackRequirements, RespectCannotAttackAttribute);
DESCRIBE(NumTimesAbilityUsed, Is, Value);
DESCRIBE(PreviousZone, Check, ZoneTypeMask);
DESCRIBE(RareAttributeValue, AttributeName, Is, Value);
DESCRIBE(Silenced, Check);
DESCRIBE(StartedInCurrentOwnersDeck, Check);
DESCRIBE(Subtype, Check, SubtypeName, TestSubtypesOfDouble);
DESCRIBE(SubtypeCount, Subtypes, Is, Value);
DESCRIBE(SummonedThisTurn, Check);
DESCRIBE(TurnsInZone, TurnComparison, Value);
DESCRIBE(Weakened, Check);
DESCRIBE(Zone, Check, ZoneTypeMask);

// The card as it was made; it may look like another one by now.
static Ptr<Card> FindOriginalCard(const ServerCard& card) {
    // The result can be null. The tests that use it check for that first and answer false, whether
    // they were set to ask for the fact or for its opposite.
    return GameManager::Instance().GetCard(card.CardId);
}

// Whether the group has an action of that class for which `isWanted` holds.
template <class Action, class IsWanted>
static bool HasAction(const EffectGroup& group, IsWanted isWanted) {
    // Goes through the card actions of the group's effects and stops at the first hit. Player
    // actions are not looked at.
    return std::ranges::any_of(group.Effects, [&](const Ptr<Effect>& effect) {
        return std::ranges::any_of(effect->CardActions, [&](const CardEffectAction& entry) {
            // The cast gives null for an action of another class and for an empty pointer, so both
            // are passed over. A class derived from Action would also match.
            auto action = dynamic_cast<const Action*>(entry.Action.Get());
            return action && isWanted(*action);
        });
    });
}

bool ActionCountThisTurn::Test(const ServerCard& lhs, const TestArguments&) const {
    // The measured number goes on the left and the setting on the right: with a count of 1,
    // LessThan and a Value of 2, the question is 1 < 2. The other comparisons here keep that
    // order.
    return Compare(lhs.ActionCountThisTurn, Is, Value);
}

bool AttributeValue::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    const ServerCard* measured = &lhs;
    // An item that is attached to nothing is measured itself. If it is attached but its bearer
    // can't be found, `measured` becomes null and the test fails.
    if (UseWielderAsSource && lhs.ItemTarget.IsValid())
        measured = arguments.Cards.CardCatalog->FindItemBearer(lhs);
    return measured && Compare(measured->QueryAttribute(AttributeName).Value, Is, EvaluateValue(Value, arguments));
}

bool CheckActionLevel::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    // Owner picks whose progress counts, which need not be the player who owns the card. A role
    // without a player fails the test.
    const PlayerState* player = arguments.Players.GetEventRolePlayerState(Owner);
    return player && Compare(player->GetActionLevel(lhs.GetCardResourceId().Id), Is, Value);
}

bool CurrentHealthValue::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    return Compare(lhs.CurrentHealth, Current_Health, EvaluateValue(HealthValue, arguments));
}

bool Damaged::Test(const ServerCard& lhs, const TestArguments&) const {
    CardAttributeQueryResult maxHealth = lhs.QueryAttribute(AttributeType::MaxHealth);
    // A card without maximum health fails both forms, so asking for undamaged cards does not bring
    // in cards that have no health at all. With health 3 of 5 the card is damaged; with 5 of 5 it
    // is not.
    return maxHealth.HasAttribute && Answers(Check, lhs.CurrentHealth < maxHealth.Value);
}

bool EnteredDiscardThisTurn::Test(const ServerCard& lhs, const TestArguments&) const {
    // The two forms are not opposites. A card that entered the discard pile two turns ago has a
    // turn count of 0 and a match count of 1, so it fails both `Did` and `DidNot`.
    return Check == DidOrNot::Did ? lhs.QueryTurnJournalCount(CardJournal::EnteredDiscard) > 0
                                  : lhs.QueryGameJournalCount(CardJournal::EnteredDiscard) == 0;
}

bool ManyKinChampionMatch::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    const ServerCard* champion = arguments.Cards.SelfCard;
    auto matches = [&](RareAttributeType slot) {
        // Reads `champion` unchecked, so the null check in the return statement has to stay ahead
        // of the calls to this lambda.
        CardAttributeQueryResult remembered = champion->QueryAttribute(slot);
        auto subtype = static_cast<CardSubtype>(remembered.Value);
        // HasAttribute keeps an unfilled slot from being read as a subtype. A remembered
        // All_Creature_Types that is not itself counted as a creature subtype matches whatever
        // card is tested.
        return remembered.HasAttribute &&
               (SubtypeUtils::IsCreatureSubtype(subtype) ? lhs.HasSubtype(subtype)
                                                         : subtype == CardSubtype::All_Creature_Types);
    };
    using enum RareAttributeType;
    // A fourth type that the champion remembers is only shown.
    return champion && (matches(ManyKinChampion1) || matches(ManyKinChampion2) || matches(ManyKinChampion3));
}

bool HasAllStandardKeywords::Test(const ServerCard& lhs, const TestArguments&) const {
    // Compares sizes, not contents. This relies on GetKeywordsOnCard listing standard keywords
    // without repeats; a repeated or extra entry would upset the count.
    return Answers(Check, EnchantmentUtilities::GetKeywordsOnCard(lhs).size() ==
                              EnchantmentUtilities::GetStandardKeywords().size());
}

bool HasStandardKeyword::Test(const ServerCard& lhs, const TestArguments&) const {
    return Answers(Check, !EnchantmentUtilities::GetKeywordsOnCard(lhs).empty());
}

bool HasTreasureHunt::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    const ServerCard* hunter = &lhs;
    // By default an attached item is judged by its wielder's hunts. A wielder that can't be found
    // fails the test, even for IsNotHunter.
    if (UseWielderAsHunter && lhs.ItemTarget.IsValid())
        hunter = arguments.Cards.CardCatalog->FindDynamicCard(lhs.ItemTarget);
    return hunter && Answers(Check, RequireActiveHunt ? hunter->HasActiveTreasureHunts() : hunter->HasTreasureHunts());
}

// Whether a card like `grantor` gave the effect to `card`.
static bool IsGrantedBy(const ServerCard& grantor, const ServerCard& card, const TriggeredEffect* effect) {
    auto grants = [&](const Ptr<EnchantmentInstance>& instance) {
        // SourceCardId names a kind of card, so another copy of the grantor counts as well. The
        // effect itself is compared by address: one with equal contents but from elsewhere is not
        // taken for a granted one.
        return instance->SourceCardId == grantor.CardId &&
               std::ranges::any_of(instance->Enchantment->GrantedEffects,
                                   [&](const Ptr<TriggeredEffect>& granted) { return granted.Get() == effect; });
    };
    // Ordinary enchantments and those from auras are kept in separate lists, and either may have
    // granted the effect.
    return std::ranges::any_of(card.Enchantments, grants) || std::ranges::any_of(card.AuraEnchantments, grants);
}

// Whether all that the group does is done to the copy that the card leaves in the discard pile.
static bool IsOnRemains(const EffectGroup& group) {
    auto isRemains = [](const Ptr<ICardConditionalExpression>& selector) {
        return dynamic_cast<const IsDiscardCopy*>(selector.Get()) != nullptr;
    };
    // An empty group is ruled out first, since `all_of` holds for an empty range. One player
    // action, or one card action without an IsDiscardCopy selector, is enough to make the result
    // false.
    return !group.Effects.empty() && std::ranges::all_of(group.Effects, [&](const Ptr<Effect>& effect) {
        return effect->PlayerActions.empty() &&
               std::ranges::all_of(effect->CardActions, [&](const CardEffectAction& entry) {
                   return std::ranges::any_of(entry.Selectors, isRemains);
               });
    });
}

bool HasTriggerType::HasDirectTrigger(const EffectGroup& group, EffectTriggerType triggerType) {
    // Looks at the actions of this group alone and does not follow the effects that a direct
    // trigger would run.
    return HasAction<CardActions::RunDirectTrigger>(
        group, [&](const CardActions::RunDirectTrigger& action) { return action.TriggerType == triggerType; });
}

bool HasTriggerType::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    auto hasDirectTrigger = [&](const EffectGroup& group) { return HasDirectTrigger(group, TriggerType); };
    // With the exclusion off, or with no acting card, `self` is null and no effect is left out as
    // self-granted.
    const ServerCard* self = ExcludeSelfGrantedEffects ? arguments.Cards.SelfCard : nullptr;
    return std::ranges::any_of(lhs.TriggeredEffects, [&](const TriggeredEffect* effect) {
        // The exclusions come before the match, so an effect that is left out can't count through
        // its direct triggers either. An effect that remains counts by its own trigger type or by
        // a RunDirectTrigger in its main group, a custom UI group or the group after those.
        return !(self && IsGrantedBy(*self, lhs, effect)) &&
               !(ExcludeEffectsOnRemains && IsOnRemains(effect->EffectGroup)) &&
               (effect->TriggerType == TriggerType || hasDirectTrigger(effect->EffectGroup) ||
                std::ranges::any_of(effect->CustomUiEffectGroups, hasDirectTrigger) ||
                hasDirectTrigger(effect->PostCustomUiEffectGroup));
    });
}

// Needs just the card's definition, so it also works for a card that is not in the match. The
// emptiness check guards `front()`, and play information after the first entry is not considered.
// Damage counts when the card itself is its source.
bool IsDamageAction::StaticExecute(const Card& baseCard, IsOrNot check) {
    auto isOwnDamage = [](const CardActions::Damage& action) { return action.DamageSource == CardRole::Self; };
    return Answers(
        check, !baseCard.ActionPlayInformation.empty() &&
                   HasAction<CardActions::Damage>(baseCard.ActionPlayInformation.front()->EffectGroup, isOwnDamage));
}

bool IsDamageAction::Test(const ServerCard& lhs, const TestArguments&) const {
    Ptr<Card> card = FindOriginalCard(lhs);
    return card && StaticExecute(*card, Check);
}

bool IsDying::Test(const ServerCard& lhs, const TestArguments&) const {
    return Answers(Dying, lhs.IsDying());
}

bool IsFrozen::Test(const ServerCard& lhs, const TestArguments&) const {
    // The two attributes are asked for separately. With IsPermanent set, a card that has Freeze
    // but no PermFreeze counts as not frozen.
    return Answers(Check,
                   lhs.QueryAttribute(IsPermanent ? AttributeType::PermFreeze : AttributeType::Freeze).Value > 0);
}

bool IsLegendary::Test(const ServerCard& lhs, const TestArguments&) const {
    Ptr<Card> card = FindOriginalCard(lhs);
    return card && Answers(Check, card->Rarity == CardRarity::Legendary);
}

bool IsRevealed::Test(const ServerCard& lhs, const TestArguments&) const {
    return Answers(Revealed, lhs.IsRevealed);
}

bool IsUnique::Test(const ServerCard& lhs, const TestArguments&) const {
    Ptr<Card> card = FindOriginalCard(lhs);
    return card && Answers(Check, card->Unique);
}

bool MatchesCardResource::Test(const ServerCard& lhs, const TestArguments&) const {
    // Compares the kind of card, so two copies of the same card give the same answer.
    return Answers(Check, lhs.CardId == SpecificMatch.GetSpecificCardId());
}

bool MayAttack::Test(const ServerCard& lhs, const TestArguments&) const {
    auto has = [&](AttributeType name) { return lhs.QueryAttribute(name).Value > 0; };
    // A creature with an attack of 0 fails here. CannotAttack counts against the card just when
    // the setting asks for it, so by default a card with that attribute can pass.
    return !lhs.IsSleeping() && !has(AttributeType::Freeze) && has(AttributeType::Attack) &&
           !(RespectCannotAttackAttribute && has(AttributeType::CannotAttack));
}

bool NumTimesAbilityUsed::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    // The bound is worked out anew at each test, since it may depend on the arguments.
    return Compare(lhs.NumTimesActivated, Is, EvaluateValue(Value, arguments));
}

bool PreviousZone::Test(const ServerCard& lhs, const TestArguments&) const {
    return Answers(Check, GameZone::IsTypeInMask(lhs.PreviousGameZoneType, ZoneTypeMask));
}

bool RareAttributeValue::Test(const ServerCard& lhs, const TestArguments& arguments) const {
    // Like AttributeValue, but for the rare attributes and without the detour to a wielder.
    return Compare(lhs.QueryAttribute(AttributeName).Value, Is, EvaluateValue(Value, arguments));
}

bool Silenced::Test(const ServerCard& lhs, const TestArguments&) const {
    return Answers(Check, lhs.Silenced);
}

bool StartedInCurrentOwnersDeck::Test(const ServerCard& lhs, const TestArguments&) const {
    // A card that changed sides no longer meets this, though it began in a deck. It does so again
    // once its first owner has it back.
    return Answers(Check, lhs.StartedInDeck && lhs.OwnerNetId == lhs.OriginalOwnerNetId);
}

bool Subtype::Test(const ServerCard& lhs, const TestArguments&) const {
    // Cards that are not doubles take the plain path even when the setting is on.
    if (!TestSubtypesOfDouble || !lhs.HasSubtype(CardSubtype::Double))
        return Answers(Check, lhs.HasSubtype(SubtypeName));
    Ptr<Card> card = FindOriginalCard(lhs);
    // The answer is asked of each half in turn. If one half has the subtype and the other lacks
    // it, both Is and IsNot fail. A half that can't be found counts as lacking the subtype.
    return card && std::ranges::all_of(card->DoubleCardReferences, [&](UniqueResourceReference reference) {
               Ptr<Card> half = GameManager::Instance().GetCard(reference.resourceId);
               return Answers(Check, half && half->HasSubtype(SubtypeName));
           });
}

bool SubtypeCount::Test(const ServerCard& lhs, const TestArguments&) const {
    // Counts entries of the setting, not subtypes of the card: for a list of three of which the
    // card has two, the count is 2. A subtype listed twice counts twice.
    auto count = std::ranges::count_if(Subtypes, [&](CardSubtype subtype) { return lhs.HasSubtype(subtype); });
    return Compare(static_cast<int32_t>(count), Is, Value);
}

bool SummonedThisTurn::Test(const ServerCard& lhs, const TestArguments&) const {
    // As with EnteredDiscardThisTurn, a card summoned on an earlier turn and not since fails both
    // forms.
    return Check == WasOrNot::Was ? lhs.QueryTurnJournalCount(CardJournal::Summoned) > 0
                                  : lhs.QueryGameJournalCount(CardJournal::Summoned) == 0;
}

bool TurnsInZone::Test(const ServerCard& lhs, const TestArguments&) const {
    return Compare(lhs.NumTurns, TurnComparison, Value);
}

bool Weakened::Test(const ServerCard& lhs, const TestArguments&) const {
    // Goes by the debuff flag and does not compare the current power with the original.
    return Answers(Check, lhs.HasPowerDebuff);
}

bool Zone::Test(const ServerCard& lhs, const TestArguments&) const {
    return Answers(Check, GameZone::IsTypeInMask(lhs.CurrentGameZoneType, ZoneTypeMask));
}

}  // namespace CardConditionals
