#pragma once

#include "rules/effects/ActionArguments.h"
#include "rules/history/HistoryItems.h"

struct DamageResult {
    // The card that took the damage lost health.
    bool DidDamage = false;
    // What it did not absorb.
    int32_t BreakthroughDamageAvailable = 0;
};

// Who strikes when in a fight, in the match as well as in the plans of the computer player.
struct FightOrder {
    bool AttackerStrikesFirst = false;
    bool DefenderStrikesFirst = false;

    // `attack` and `hitBack` answer whether the other one is dying then, also when they did nothing.
    template <class Attack, class HitBack>
    void Run(Attack attack, HitBack hitBack) const {
        if (DefenderStrikesFirst && !AttackerStrikesFirst) {
            if (!hitBack())
                attack();
        } else if (!attack() || !AttackerStrikesFirst) {
            hitBack();
        }
    }
};

namespace CardActions {

struct Damage : ICardAction {
    CARD_ACTION(Damage, Damage)

    ActionValueData HealthLoss;
    CardRole DamageSource = CardRole::Self;
    bool UseItemWielderAsDamageSource = false;
    bool SeparateLogMessages = false;

    // How the damage is shown: as the work of a lane unless that is -1.
    struct Display {
        int32_t AssetHash = -1;
        bool SeparateLogMessages = false;
        int32_t ActingLaneIndex = -1;
        int32_t ActingLaneType = -1;
    };
    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                              int32_t healthLoss, const Display& display);

    // Which kind of hit it is.
    struct Hit {
        // The acting card was wounded when it struck.
        bool AttackerWoundedState = false;
        bool ApplyBreakthroughDamage = false;
        bool CanDrain = false;
        bool IsBreakthroughDamage = false;
        bool IsCombatDamage = false;

        // By an effect of the card, which may be none.
        static Hit ByEffectOf(const ServerCard* card);
    };
    // Every hit of the game. The item that shows it may be none, and takes the new health.
    static DamageResult StaticExecuteSingleTarget(const TriggerGameState& gameState, ServerCard* actingCard,
                                                  ServerCard& target, int32_t healthLoss,
                                                  CcgRpc::HistoryItem* damageItem, const Hit& hit);
    // The card itself, or the one that takes damage for it.
    static ServerCard& FindDamageTaker(const ServerCardCatalog& catalog, ServerCard& target);
};

struct DistributeDamageRandomly : ICardAction {
    CARD_ACTION(DistributeDamageRandomly, Damage)

    ActionValueData TotalDamage;
};

struct Fight : ICardAction {
    CARD_ACTION(Fight, Battle)

    std::vector<Ptr<ICardConditionalExpression>> InciterSelectors;

    static void StaticExecute(const TriggerGameState& gameState, ServerCard& instigatorCard, CardSpan recipients,
                              int32_t assetHash);
    static void Attack(const TriggerGameState& gameState, ServerCard& attackingCard, ServerCard& defendingCard);
    static void CounterAttack(const TriggerGameState& gameState, ServerCard& defendingCard, ServerCard& attackingCard,
                              bool defenderIsWounded);
    // Answers what breaks through.
    static int32_t ApplyFightDamage(const TriggerGameState& gameState, ServerCard& instigator, ServerCard& target,
                                    int32_t fightPower, Damage::Hit hit);
    // To the avatar of the target's owner. True when it was hurt.
    static bool DealBreakthroughDamage(const TriggerGameState& gameState, ServerCard& instigator, ServerCard& target,
                                       int32_t fightPower, bool attackerWoundedState);
    static int32_t CalculateFightPower(const ServerCard& instigator, const ServerCard& target);
};

struct Drain : ICardAction {
    CARD_ACTION(Drain, Drain)

    ActionValueData HealthGain{ActionValueMethod::TriggerValue};
    std::vector<Ptr<ICardConditionalExpression>> DrainFromSelector;

    struct Healing {
        int32_t HealthGain = 0;
        // Whose health is shown to flow; may be none.
        const ServerCard* DamagedCard = nullptr;
        int32_t AssetHash = -1;
        bool AllowHealingOnDying = false;
    };
    static void StaticExecute(const TriggerGameState& gameState, ServerCard* actingCard, CardSpan targets,
                              const Healing& healing);
};

}  // namespace CardActions
