#pragma once

#include "config/effects/TriggeredEffect.h"

struct AbilityGroup {
    DESCRIBED(AbilityGroup)

    ::EffectGroup EffectGroup;
    CustomCardUiType CustomUiType = CustomCardUiType::None;
    bool OptionalCustomUiType = false;
    std::vector<::EffectGroup> CustomUiEffectGroups;
    ::EffectGroup PostCustomUiEffectGroup;
};

// What a card in play can do when its owner asks for it.
struct ActivatedAbility : Record {
    DESCRIBED(ActivatedAbility, Record)

    PlayTargetingType TargetingType = PlayTargetingType::NoTarget;
    std::vector<DecisionConditionalExpression> TargetSelectors;
    ::AiTargetRules AiTargetRules;
    FullAiWeight AbilityWeight;
    std::vector<Ptr<IPlayerRequirement>> ActivationPlayerRequirements;
    std::vector<Ptr<ICardRequirement>> ActivationCardRequirements;
    std::vector<AbilityGroup> AbilityGroups;

    // Only the first group decides.
    bool IsValidAbility() const;
    std::vector<Ptr<Effect>> GatherAllEffects() const;
};

// What playing a card does.
struct PlayCardAbility : Record {
    DESCRIBED(PlayCardAbility, Record)

    ::PlayTargetingType PlayTargetingType = PlayTargetingType::NoTarget;
    std::vector<DecisionConditionalExpression> TargetSelectors;
    ::AiTargetRules AiTargetRules;
    FullAiWeight ActionTargetWeight;
    ::EffectGroup EffectGroup;
    CustomCardUiType CustomUiType = CustomCardUiType::None;
    bool OptionalCustomUiType = false;
    std::vector<::EffectGroup> CustomUiEffectGroups;
    ::EffectGroup PostCustomUiEffectGroup;
    // Damage is all that the action does.
    bool IsDamageOnly = false;
};

// The cards that a custom choice may offer. In reserve.
struct CustomUICardSelector {
    DESCRIBED(CustomUICardSelector)

    std::vector<Ptr<ICardConditionalExpression>> Selector;
};

// When a card is especially worth playing.
struct StrongHintRequirements : Record {
    DESCRIBED(StrongHintRequirements, Record)

    std::vector<Ptr<IPlayerRequirement>> PlayerRequirements;
    std::vector<Ptr<ICardRequirement>> CardRequirements;
    std::vector<Ptr<ILaneRequirement>> LaneRequirements;
};
