#include "config/effects/Abilities.h"

DESCRIBE(AbilityGroup) {
    FIELD(EffectGroup);
    FIELD(CustomUiType);
    FIELD(OptionalCustomUiType);
    FIELD(CustomUiEffectGroups);
    FIELD(PostCustomUiEffectGroup);
}

DESCRIBE(ActivatedAbility) {
    FIELD(TargetingType);
    FIELD(TargetSelectors);
    FIELD(AiTargetRules);
    FIELD(AbilityWeight);
    FIELD(ActivationPlayerRequirements);
    FIELD(ActivationCardRequirements);
    FIELD(AbilityGroups);
}

DESCRIBE(PlayCardAbility) {
    FIELD(PlayTargetingType);
    FIELD(TargetSelectors);
    FIELD(AiTargetRules);
    FIELD(ActionTargetWeight);
    FIELD(EffectGroup);
    FIELD(CustomUiType);
    FIELD(OptionalCustomUiType);
    FIELD(CustomUiEffectGroups);
    FIELD(PostCustomUiEffectGroup);
    FIELD(IsDamageOnly);
}

DESCRIBE(CustomUICardSelector) {
    FIELD(Selector);
}

DESCRIBE(StrongHintRequirements) {
    FIELD(PlayerRequirements);
    FIELD(CardRequirements);
    FIELD(LaneRequirements);
}

bool ActivatedAbility::IsValidAbility() const {
    if (AbilityGroups.empty())
        return false;
    const AbilityGroup& first = AbilityGroups.front();
    return !first.EffectGroup.Effects.empty() || first.CustomUiType != CustomCardUiType::None;
}

std::vector<Ptr<Effect>> ActivatedAbility::GatherAllEffects() const {
    std::vector<Ptr<Effect>> all;
    for (const AbilityGroup& group : AbilityGroups)
        all.insert(all.end(), group.EffectGroup.Effects.begin(), group.EffectGroup.Effects.end());
    return all;
}
