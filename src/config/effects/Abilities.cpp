/*
 * Lists the fields of the ability types and answers two questions about an activated ability:
 * whether it has anything to do, and which effects its groups hold.
 */
#include "config/effects/Abilities.h"

DESCRIBE(AbilityGroup, EffectGroup, CustomUiType, OptionalCustomUiType, CustomUiEffectGroups, PostCustomUiEffectGroup);
DESCRIBE(ActivatedAbility, TargetingType, TargetSelectors, AiTargetRules, AbilityWeight, ActivationPlayerRequirements,
         ActivationCardRequirements, AbilityGroups);
DESCRIBE(PlayCardAbility, PlayTargetingType, TargetSelectors, AiTargetRules, ActionTargetWeight, EffectGroup,
         CustomUiType, OptionalCustomUiType, CustomUiEffectGroups, PostCustomUiEffectGroup, IsDamageOnly);
DESCRIBE(CustomUICardSelector, Selector);
DESCRIBE(StrongHintRequirements, PlayerRequirements, CardRequirements, LaneRequirements);

bool ActivatedAbility::IsValidAbility() const {
    // Must come first, since front() on an empty vector is undefined.
    if (AbilityGroups.empty())
        return false;
    const AbilityGroup& first = AbilityGroups.front();
    // A group without effects still counts when it opens a custom choice.
    return !first.EffectGroup.Effects.empty() || first.CustomUiType != CustomCardUiType::None;
}

// Joins the main effects in group order and keeps duplicates; CustomUiEffectGroups and
// PostCustomUiEffectGroup are not included.
std::vector<Ptr<Effect>> ActivatedAbility::GatherAllEffects() const {
    std::vector<Ptr<Effect>> all;
    for (const AbilityGroup& group : AbilityGroups)
        all.insert(all.end(), group.EffectGroup.Effects.begin(), group.EffectGroup.Effects.end());
    return all;
}
