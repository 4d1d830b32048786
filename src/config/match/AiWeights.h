#pragma once

#include "config/effects/ActionValueData.h"
#include "config/effects/Requirements.h"

// What a play or a target is worth to a computer opponent. The rules of a match do the arithmetic.

// Counts only when all its requirements hold.
struct AiWeight {
    DESCRIBED(AiWeight)

    std::string Description;
    std::vector<Ptr<ICardRequirement>> WeightCardRequirements;
    std::vector<Ptr<IPlayerRequirement>> WeightPlayerRequirements;
    std::vector<Ptr<ILaneRequirement>> WeightLaneRequirements;
    ActionValueData WeightToApply;
    int32_t WeightMultiplier = 1;
};

// A weighting that many cards share.
struct CommonAiWeight : Record {
    DESCRIBED(CommonAiWeight, Record)
    NESTED_ENUM(CommonWeightType, int32_t, None, StaticValue, SupportPlay, CreaturePlayFollowPlayer,
                CreaturePlayFavorStealth, DestroyCreature, DestroySupport, UnsummonCreature, Damage, Silence, PowerBuff,
                HealthBuff, SquareDebuff, TempPowerDebuff, TempPowerBuff, GiveGuard, GiveWard, GiveLethal,
                GiveLethalTemp, GiveCharge, GiveDrain, GiveCover, Move, Discard, DrawSelected, DrawRandom, Heal,
                HealPlayer, DamageEnemyPlayer, DamageFriendlyPlayer, Shackle, EnemyInLaneCount, FriendlyInLaneCount,
                FriendlyInLaneCountNegative, EnemyCount, FriendlyCount, FriendlyCountNegative, Sacrifice, FillLane,
                SummonEachLane, Battle, TransformFriendly, TransformEnemy);

    CommonWeightType WeightType = CommonWeightType::None;
    std::string Description;
    std::string TriggerValue;
    // Lower goes first; 0 has no say.
    float PlayOrder = 0;
    std::vector<AiWeight> Weights;
};

// Refers to a shared weighting and says what to feed it with.
struct CommonWeightInfo {
    DESCRIBED(CommonWeightInfo)

    CommonAiWeight::CommonWeightType WeightType = CommonAiWeight::CommonWeightType::None;
    ActionValueData TriggerValue;
};

struct FullAiWeight {
    DESCRIBED(FullAiWeight)

    std::vector<CommonWeightInfo> CommonWeights;
    std::vector<AiWeight> LocalWeights;
};

// Whose cards a computer opponent may choose.
struct AiTargetRules {
    DESCRIBED(AiTargetRules)
    NESTED_ENUM(AllyRuleEnum, int32_t, TargetBoth, TargetFriends, TargetEnemies);

    AllyRuleEnum AllyRule = AllyRuleEnum::TargetBoth;
};
