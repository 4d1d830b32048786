/*
 * Turns damage, fights and drains into changed health, history items and trigger events. Effects,
 * random points, the blows of a fight and breakthrough all end in
 * `Damage::StaticExecuteSingleTarget`, which finds the card that takes the damage and leads one
 * `Strike` through its steps. The strike carries the health lost and the excess along, so
 * `TakeHealth` has to run before the steps that read them. Breakthrough goes back through `Fight`
 * into the same function, now against the avatar and with a hit that asks for neither breakthrough
 * nor drain. Drained health goes through `Drain::StaticExecute`, which the `Drain` action uses as
 * well.
 */
#include "rules/effects/cards/DamageActions.h"

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "match/protocol/PlayerService.pb.h"
#include "rules/effects/Amounts.h"
#include "rules/effects/Selectors.h"
#include "rules/effects/cards/HealthAndRemovalActions.h"
#include "rules/history/HistoryLog.h"
#include "rules/history/HistoryLoggingUtilities.h"
#include "rules/quests/ActiveQuestUtilities.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/ServerEffectUtilities.h"

using HistoryLoggingUtilities::AddToLog;
using ServerEffectUtilities::TriggerDirectEffectEvent;
using ServerEffectUtilities::TriggerEffectEvent;

namespace CardActions {

DESCRIBE(Damage, HealthLoss, DamageSource, UseItemWielderAsDamageSource, SeparateLogMessages);
DESCRIBE(DistributeDamageRandomly, TotalDamage);
DESCRIBE(Fight, InciterSelectors);
DESCRIBE(Drain, HealthGain, DrainFromSelector);

namespace {

bool IsWounded(const ServerCard* card) {
    return card && card->Has(AttributeType::Wounded);
}

// The attributes of the target count, also where another card takes the damage for it.
int32_t ScaleDamage(int32_t amount, const ServerCard& target, const ServerCard* actingCard) {
    // Rounds to the nearest whole number, halves up: 5 damage at 50 percent is (250 + 50) / 100 =
    // 3. The product is taken in 64 bits, so a large amount can't overflow it. Without the
    // attribute the amount stays as it is.
    CardAttributeQueryResult percent = target.QueryAttribute(AttributeType::PercentDamageTaken);
    if (percent.HasAttribute)
        amount = static_cast<int32_t>((int64_t{amount} * percent.Value + 50) / 100);
    // Doubles after the rounding, so the 3 above becomes 6 and not 5.
    bool isDoubled =
        actingCard && target.Has(AttributeType::DoubleDamageFromRatkins) && actingCard->HasSubtype(CardSubtype::Ratkin);
    return isDoubled ? amount * 2 : amount;
}

// One hit on the card that takes it.
struct Strike {
    const TriggerGameState& GameState;
    ServerCard* ActingCard;
    ServerCard& Taker;
    const Damage::Hit& Hit;
    // May be none.
    CcgRpc::HistoryItem* Item;
    int32_t Amount = 0;
    int32_t HealthLost = 0;
    // What the taker did not absorb.
    int32_t Excess = 0;

    void BreakWard() const;
    void TakeHealth(bool allowOverkill);
    void Kill() const;
    void RaiseEvents() const;
    void Remember() const;
    void BreakThroughAndDrain() const;

    // A ward stops the hit unless the acting card ignores the taker's keywords. A hit without an
    // acting card can't get past it.
    bool IsBlockedByWard() const {
        return Taker.Has(AttributeType::Ward) && !(ActingCard && ActingCard->CanIgnoreEnemyKeywords(&Taker));
    }

private:
    bool IsEnemy() const { return ActingCard && ActingCard->OwnerNetId != Taker.OwnerNetId; }
    // Needs `Excess`, so the answer is no until `TakeHealth` has run. It looks at the card that
    // takes the damage, so a hit redirected from a creature to an avatar doesn't break through.
    // `IsEnemy` also makes sure that there is an acting card before its keyword is read.
    bool BreaksThrough() const {
        return Hit.ApplyBreakthroughDamage && Excess > 0 && IsEnemy() && ActingCard->Has(AttributeType::Breakthrough) &&
               Taker.HasSubtype(CardSubtype::Creature);
    }
    void HealOwner(ServerCard* drainedCard, int32_t amount) const;
};

// The ward takes the whole hit, however large. It is overruled by an enchantment that sets the
// keyword to 0, and the card has to be recalculated before its health is shown and the events are
// raised.
void Strike::BreakWard() const {
    Ptr<Enchantment> broken = EnchantmentUtilities::CreateKeywordEnchantment(
        AttributeType::Ward, EnchantmentAttributeModificationType::Set, 0);
    Taker.AddEnchantment(GameState, Make<EnchantmentInstance>(broken, 1, ActingCard, &Taker), ActingCard);
    Taker.RecalculateEnchantmentsWithTriggers(GameState, ActingCard);
    Taker.LogExpiredEnchantments(GameState);
    if (Item)
        ShowHealth(*Item, Taker, *GameState.CardCatalog);
    if (ActingCard)
        TriggerEffectEvent(GameState, {EffectTriggerType::WhenCardBreaksWard, ActingCard, &Taker, GameState.Players});
    TriggerEffectEvent(GameState, {EffectTriggerType::WhenCardWardIsBroken, &Taker, ActingCard, GameState.Players});
    ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::WardDamagePreventCount, GameState, &Taker, nullptr, 1);
}

void Strike::TakeHealth(bool allowOverkill) {
    // `ModifyCurrentHealth` gives the change with its sign, so the loss is its negative. A hit of
    // 7 on a card with 4 health and no overkill changes it by -4: 4 lost, 3 in excess.
    HealthLost = -Taker.ModifyCurrentHealth(-Amount, ActingCard, GameState,
                                            {.AllowOverkill = allowOverkill, .CombatDamage = Hit.IsCombatDamage});
    // A taker that ignores the acting card's keywords leaves no excess, so nothing breaks through
    // it.
    Excess = Taker.CanIgnoreEnemyKeywords(ActingCard) ? 0 : std::max(0, Amount - HealthLost);
    if (HealthLost <= 0 || !Item)
        return;
    bool wasHitBefore = std::ranges::any_of(Item->affected_cards_array(),
                                            [&](const auto& shown) { return shown.card_net_uid() == Taker.NetUid.Id; });
    ShowHealth(*Item, Taker, *GameState.CardCatalog);
    // If an earlier hit broke a ward, the card was recorded behind this item, with a health that is out of date now.
    if (wasHitBefore && Taker.QueryAttribute(AttributeType::Ward).HasAttribute)
        Taker.LogExpiredEnchantments(GameState);
}

// Kills a card that has health left, if the hit is deadly for it all the same.
void Strike::Kill() const {
    bool isLethal = ActingCard && ActingCard->Has(AttributeType::Deathtouch) &&
                    Taker.HasSubtype(CardSubtype::Creature) && !Taker.SurvivesLethal() &&
                    !Taker.CanIgnoreEnemyKeywords(ActingCard);
    // Asks for an exact match: a condition of 3 is met by a loss of 3, not by 2 or 4.
    bool isFatalLoss = Taker.QueryAttribute(RareAttributeType::TimidColossusCondition).Value == HealthLost;
    // Both ways need health to have been lost. That also keeps a condition of 0 from matching a
    // hit that did nothing.
    if (HealthLost > 0 && (isLethal || isFatalLoss))
        Taker.Kill(GameState, ActingCard);
}

void Strike::RaiseEvents() const {
    const PlayerSpan players = GameState.Players;
    // Comes after `Kill`, so a card that the keyword killed counts as slain like one that ran out
    // of health.
    if (Taker.IsDying())
        ServerEffectUtilities::TriggerSlay(GameState, ActingCard, Taker);
    if (HealthLost > 0 && IsEnemy() && Taker.HasSubtype(CardSubtype::Avatar))
        TriggerDirectEffectEvent(GameState, {EffectTriggerType::Pilfer, ActingCard, nullptr, players, HealthLost});
    // Dealt damage is the full amount, taken damage may be less. With 7 against a creature of 4
    // and breakthrough, 7 are dealt and 4 taken; the strike on the avatar raises events of its own
    // for the other 3.
    TriggerEffectEvent(GameState, {EffectTriggerType::WhenCardDealsDamage, ActingCard, &Taker, players, Amount});
    // What breaks through counts for the avatar.
    TriggerEffectEvent(GameState, {EffectTriggerType::WhenCardTakesDamage, &Taker, ActingCard, players,
                                   BreaksThrough() ? HealthLost : Amount});
}

void Strike::Remember() const {
    if (HealthLost <= 0 || !ActingCard)
        return;
    if (ActingCard->CurrentGameZoneName == GameZoneName::CreatureBoard)
        Taker.AddToJournal(ActingCard->CurrentLaneIndex == 0 ? CardJournal::WasDamagedFromLeftLane
                                                             : CardJournal::WasDamagedFromRightLane);
    // An avatar that is left with no health is passed over, unless it is immortal.
    if (Taker.CurrentGameZoneName == GameZoneName::AvatarBoard &&
        (Taker.CurrentHealth > 0 || Taker.Has(AttributeType::Immortal)))
        ActingCard->AddToJournal(IsEnemy() ? CardJournal::DamagedOpponent : CardJournal::DamagedOwner);
}

void Strike::BreakThroughAndDrain() const {
    // Drain goes by the damage dealt, not by the health lost. With 7 against a creature of 4, all
    // 7 count if the excess hurts the avatar, which then becomes the drained card; if it breaks
    // through but does no harm, the 3 are taken off and 4 count.
    ServerCard* drainedCard = &Taker;
    int32_t amount = Taker.CanIgnoreEnemyKeywords(ActingCard) ? 0 : Amount;
    bool hasHurt = HealthLost > 0;
    if (BreaksThrough()) {
        if (Fight::DealBreakthroughDamage(GameState, *ActingCard, Taker, Excess, Hit.AttackerWoundedState)) {
            drainedCard = GameState.CardCatalog->FindAvatar(Taker.OwnerNetId);
            hasHurt = true;
        } else {
            amount -= Excess;
        }
    }
    if (hasHurt)
        HealOwner(drainedCard, amount);
}

void Strike::HealOwner(ServerCard* drainedCard, int32_t amount) const {
    using enum GameZoneType;
    // The acting card may have gone from the board to `Deathrattle` by now and still drains; from
    // any other zone it doesn't.
    if (!ActingCard || !Hit.CanDrain || !ActingCard->Has(AttributeType::Drain) ||
        !ServerEffectUtilities::IsActiveThisTurn(GameState, *ActingCard, AttributeType::DrainOnBothTurns) ||
        (ActingCard->CurrentGameZoneType != Board && ActingCard->CurrentGameZoneType != Deathrattle))
        return;
    // Heals the avatar of the acting card's owner, even while it is dying, so the drain can still
    // reach one that was brought down in the same exchange.
    if (ServerCard* avatar = GameState.CardCatalog->FindAvatar(ActingCard->OwnerNetId))
        Drain::StaticExecute(GameState, ActingCard, OneCard(avatar),
                             {.HealthGain = amount,
                              .DamagedCard = drainedCard,
                              .AssetHash = ActingCard->FindOverrideOrDefaultAssetHash(CardFxAction::Drain),
                              .AllowHealingOnDying = true});
}

}  // namespace

// ---- Damage ----

Damage::Hit Damage::Hit::ByEffectOf(const ServerCard* card) {
    // The hit of an effect, not of a fight. Wounds are read at this moment, before the damage, and
    // no card at all counts as unwounded.
    return {.AttackerWoundedState = IsWounded(card), .ApplyBreakthroughDamage = true, .CanDrain = true};
}

// A loop of links ends at the first card that it reaches twice.
ServerCard& Damage::FindDamageTaker(const ServerCardCatalog& catalog, ServerCard& target) {
    ServerCard* taker = &target;
    CardList spared;
    // Follows the links to their end: A to B to C gives C. With A to B and back to A, `spared`
    // holds both when A comes up again, and A takes the damage.
    while (std::ranges::find(spared, taker) == spared.end()) {
        CardNetUid next = taker->GetFirstLinkedCard(LinkType::DamageRedirection, LinkedCard::LinkRole::Target);
        if (!next.IsValid())
            break;
        ServerCard* linked = catalog.FindServerCard(next);
        // A link to a card that can't be found ends the chain, and the last card found takes the
        // damage.
        if (!linked) {
            Log::Error(Format("Damage Redirection failed when trying to find links for {0}", taker->GetCardName()));
            break;
        }
        spared.push_back(taker);
        taker = linked;
    }
    return *taker;
}

void Damage::Execute(const CardActionArguments& actionArguments) const {
    const CardConditionalArguments& cards = actionArguments.CardArguments;
    const TriggerConditionalArguments& trigger = actionArguments.TriggerArguments;
    // Worked out once, before the first target is hit, so deaths and changes on the way don't
    // alter it.
    const int32_t amount = EvaluateValue(HealthLoss, actionArguments);
    Display display{.AssetHash = actionArguments.AssetHash,
                    .SeparateLogMessages = SeparateLogMessages,
                    .ActingLaneIndex = trigger.ActingLaneIndex,
                    .ActingLaneType = trigger.ActingLaneType};

    ServerCard* actingCard = cards.GetEventRoleCard(DamageSource);
    if (!actingCard && cards.SelfCard) {
        Log::Error(Format("Card {0} trying to do damage, but no valid DamageSource {1}. Falling back to self.",
                          cards.SelfCard->CardId, DamageSource));
        actingCard = cards.SelfCard;
    }
    // Goes before `DamageSource`. If no bearer is found, the damage is dealt with no acting card.
    if (UseItemWielderAsDamageSource && cards.SelfCard && cards.SelfCard->ItemTarget.IsValid()) {
        actingCard = actionArguments.TriggerGameState.CardCatalog->FindItemBearer(*cards.SelfCard);
        if (actingCard && display.AssetHash == -1)
            display.AssetHash = actingCard->FindOverrideOrDefaultAssetHash(CardFxAction::Damage);
    }
    StaticExecute(actionArguments.TriggerGameState, actingCard, actionArguments.ValidTargetList, amount, display);
}

void Damage::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                           int32_t healthLoss, const Display& display) {
    HistoryItemPtr item;
    for (ServerCard* target : targets) {
        // One item takes in all targets, unless each is to have its own. It is logged before the
        // damage is done, so that what the damage sets off comes behind it, while the hits go on
        // filling it in. Without targets nothing is logged.
        if (!item || display.SeparateLogMessages) {
            item = NewHistoryItem(CcgRpc::ACTION_DAMAGE, actingCard, display.AssetHash);
            item->set_use_acting_lane(display.ActingLaneIndex >= 0);
            item->set_acting_lane_index(display.ActingLaneIndex);
            item->set_acting_lane_type(display.ActingLaneType);
            AddToLog(gameState, item);
        }
        // The hit is built anew for each target, so a wound that the acting card got on the way
        // counts for the next.
        StaticExecuteSingleTarget(gameState, actingCard, *target, healthLoss, item.get(), Hit::ByEffectOf(actingCard));
    }
}

// Deals one hit. An empty result means that no health was lost: there was nothing to deal, the
// card was dying already, the target can't be damaged by this card, or a ward took the hit.
DamageResult Damage::StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard* actingCard,
                                               ServerCard& target, int32_t healthLoss, CcgRpc::HistoryItem* damageItem,
                                               const Hit& hit) {
    // What breaks through hurts an avatar that is down already.
    bool allowOverkill = hit.IsBreakthroughDamage && target.HasSubtype(CardSubtype::Avatar);
    auto isTooLate = [&](const ServerCard& card) { return card.IsDying() && !allowOverkill; };
    if (healthLoss <= 0 || isTooLate(target) || !target.CanTakeDamageFromCard(actingCard, hit.AttackerWoundedState))
        return {};
    // Whether damage is possible was asked of the first target; the taker is asked only whether it
    // is dying.
    ServerCard& taker = FindDamageTaker(*gameState.CardCatalog, target);
    if (isTooLate(taker))
        return {};

    Strike strike{gameState, actingCard, taker, hit, damageItem};
    // Comes before the ward is tested, so a ward that this takes away no longer blocks.
    taker.CullExpiredEnchantments(CullEnchantmentReason::OnIncomingDamage, gameState);
    if (strike.IsBlockedByWard()) {
        strike.BreakWard();
        return {};
    }
    strike.Amount = ScaleDamage(healthLoss, target, actingCard);
    // The order counts: `Kill` needs the health lost, the events need to know of the kill, and
    // breakthrough comes last, so that this taker's events are raised before those of the avatar.
    strike.TakeHealth(allowOverkill);
    strike.Kill();
    strike.RaiseEvents();
    strike.Remember();
    strike.BreakThroughAndDrain();
    return {.DidDamage = strike.HealthLost > 0, .BreakthroughDamageAvailable = strike.Excess};
}

void DistributeDamageRandomly::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    ServerCard* actingCard = actionArguments.CardArguments.SelfCard;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_DAMAGE, actionArguments.AssetHash);
    AddToLog(gameState, item);

    // Each point is a hit of its own: a ward stops one point, and a percentage is rounded point by
    // point, so at 50 percent a point is still (50 + 50) / 100 = 1.
    for (int32_t points = EvaluateValue(TotalDamage, actionArguments); points > 0; points--) {
        // Drawn up again for each point, since the one before may have killed. Once all are dying
        // the points left are lost, which also keeps an empty list from `DrawOne`.
        CardList living = actionArguments.ValidTargetList;
        std::erase_if(living, [](const ServerCard* target) { return target->IsDying(); });
        if (living.empty())
            return;
        Damage::StaticExecuteSingleTarget(gameState, actingCard, *DrawOne(living, *gameState.RandomGenerator), 1,
                                          item.get(), Damage::Hit::ByEffectOf(actingCard));
    }
}

// ---- Fight ----

void Fight::Execute(const CardActionArguments& actionArguments) const {
    CardList instigators = CardConditionals::EvaluateSelectorsOnServerCardList(
        InciterSelectors, actionArguments.TriggerGameState.CardCatalog->GatherCardList(), actionArguments);
    if (instigators.empty())
        return;
    // One card fights: when several match, the first is taken and the error is logged.
    if (instigators.size() > 1) {
        const ServerCard* self = actionArguments.CardArguments.SelfCard;
        Log::Error(Format("{0} found {1} fight instigators {2} and {3} at least", self ? self->GetCardName() : "lane",
                          instigators.size(), instigators[0]->GetCardName(), instigators[1]->GetCardName()));
    }
    StaticExecute(actionArguments.TriggerGameState, *instigators.front(), actionArguments.ValidTargetList,
                  actionArguments.AssetHash);
}

void Fight::StaticExecute(const TriggerGameState& gameState, ServerCard& instigatorCard, CardSpan recipients,
                          int32_t assetHash) {
    for (ServerCard* defender : recipients) {
        // With an asset hash of -1 the fight itself is not shown; its blows are still logged as
        // damage.
        if (gameState.Log && assetHash != -1) {
            HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_FIGHT, &instigatorCard, assetHash);
            item->set_acting_player_instance_id(instigatorCard.OwnerNetId.Id);
            item->set_target_card_net_uid(defender->NetUid.Id);
            gameState.Log->AddInstant(std::move(item));
        }
        // Read before the first blow, so that the counterattack goes by the wounds from before the
        // fight and not by those just received.
        bool defenderIsWounded = IsWounded(defender);
        const FightOrder order{.AttackerStrikesFirst = instigatorCard.Has(AttributeType::FirstStrike),
                               .DefenderStrikesFirst = defender->Has(AttributeType::FirstStrike)};
        order.Run(
            [&] {
                Attack(gameState, instigatorCard, *defender);
                return defender->IsDying();
            },
            [&] {
                // The blow may have freed it to do so.
                if (defender->CanCardCounterAttack())
                    CounterAttack(gameState, *defender, instigatorCard, defenderIsWounded);
                return instigatorCard.IsDying();
            });
        // Waits until the blows are done, so what lasts until the end of the fight still counts in
        // both.
        instigatorCard.CullExpiredEnchantments(CullEnchantmentReason::EndOfFight, gameState);
        defender->CullExpiredEnchantments(CullEnchantmentReason::EndOfFight, gameState);
    }
}

void Fight::Attack(const TriggerGameState& gameState, ServerCard& attackingCard, ServerCard& defendingCard) {
    // With no power there is no blow: nothing is logged and no events are raised. Breakthrough is
    // asked for here, but not in `CounterAttack`.
    if (int32_t power = CalculateFightPower(attackingCard, defendingCard))
        ApplyFightDamage(gameState, attackingCard, defendingCard, power,
                         {.AttackerWoundedState = IsWounded(&attackingCard), .ApplyBreakthroughDamage = true});
}

void Fight::CounterAttack(const TriggerGameState& gameState, ServerCard& defendingCard, ServerCard& attackingCard,
                          bool defenderIsWounded) {
    if (int32_t power = CalculateFightPower(defendingCard, attackingCard))
        ApplyFightDamage(gameState, defendingCard, attackingCard, power, {.AttackerWoundedState = defenderIsWounded});
}

// Returns what the taker did not absorb, whether or not the instigator has breakthrough: a power
// of 5 against 3 health gives 2.
int32_t Fight::ApplyFightDamage(const TriggerGameState& gameState, ServerCard& instigator, ServerCard& target,
                                int32_t fightPower, Damage::Hit hit) {
    hit.CanDrain = hit.IsCombatDamage = true;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_DAMAGE, &instigator,
                                         instigator.FindOverrideOrDefaultAssetHash(CardFxAction::Damage));
    AddToLog(gameState, item);
    return Damage::StaticExecuteSingleTarget(gameState, &instigator, target, fightPower, item.get(), hit)
        .BreakthroughDamageAvailable;
}

// Sends the excess on to the avatar of the target's owner. False if there is no avatar or no
// health was lost, as when a ward took the hit; the caller then leaves the excess out of the
// drain.
bool Fight::DealBreakthroughDamage(const TriggerGameState& gameState, ServerCard& instigator, ServerCard& target,
                                   int32_t fightPower, bool attackerWoundedState) {
    ServerCard* avatar = gameState.CardCatalog->FindAvatar(target.OwnerNetId);
    if (!avatar)
        return false;
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_DAMAGE, &instigator,
                                         instigator.FindOverrideOrDefaultAssetHash(CardFxAction::Breakthrough));
    item->set_mechanic_type(static_cast<int32_t>(UIGameMechanicTypes::Breakthrough));
    AddToLog(gameState, item);
    return Damage::StaticExecuteSingleTarget(
               gameState, &instigator, *avatar, fightPower, item.get(),
               {.AttackerWoundedState = attackerWoundedState, .IsBreakthroughDamage = true, .IsCombatDamage = true})
        .DidDamage;
}

int32_t Fight::CalculateFightPower(const ServerCard& instigator, const ServerCard&) {
    // A negative attack counts as 0, which the callers take as no blow.
    return std::max(0, instigator.QueryAttribute(AttributeType::Attack).Value);
}

// ---- Drain ----

void Drain::Execute(const CardActionArguments& actionArguments) const {
    const TriggerGameState& gameState = actionArguments.TriggerGameState;
    // A negative gain counts as 0. The damaged card is there for the history item and has no say
    // in how much is healed.
    Healing healing{.HealthGain = std::max(0, EvaluateValue(HealthGain, actionArguments)),
                    .DamagedCard = actionArguments.CardArguments.EventTargetCard,
                    .AssetHash = actionArguments.AssetHash};
    // The selectors replace the event's target only if they find a card.
    if (!DrainFromSelector.empty()) {
        ServerCard* selected = CardConditionals::FindFirstSelected(
            DrainFromSelector, gameState.CardCatalog->GatherCardList(), actionArguments);
        if (selected)
            healing.DamagedCard = selected;
    }
    StaticExecute(gameState, actionArguments.CardArguments.SelfCard, actionArguments.ValidTargetList, healing);
}

void Drain::StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                          const Healing& healing) {
    for (ServerCard* target : targets) {
        // Gives what was really gained: a target at 8 of 10 that is to get 5 gains 2, and the
        // quest and the events count those 2. One that gains nothing is passed over, with no item
        // and no events.
        int32_t increase = target->ModifyCurrentHealth(Heal::ScaleFor(*target, healing.HealthGain), actingCard,
                                                       gameState, {.AllowHealingOnDying = healing.AllowHealingOnDying});
        if (increase < 1)
            continue;
        if (gameState.Log) {
            HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_DRAIN, actingCard, healing.AssetHash);
            if (healing.DamagedCard)
                item->set_target_card_net_uid(healing.DamagedCard->NetUid.Id);
            item->set_drain_target_card_net_uid(target->NetUid.Id);
            item->set_mechanic_type(static_cast<int32_t>(UIGameMechanicTypes::Drain));
            ShowHealth(*item, *target, *gameState.CardCatalog);
            gameState.Log->AddInstant(std::move(item));
        }
        ActiveQuestUtilities::ExecuteCardQuestEvent(QuestGoalType::HealFromDrainValue, gameState, target, target,
                                                    increase);
        // A drain counts as healing too, so both events are raised, with the same gain.
        for (EffectTriggerType type : {EffectTriggerType::WhenCardIsHealed, EffectTriggerType::WhenCardDrains})
            TriggerEffectEvent(gameState, {type, actingCard, target, gameState.Players, increase});
    }
}

}  // namespace CardActions
