/*
 * Turns the abilities of cards into triggered effects, so that playing or using a card can be
 * handled like any other effect. MakeText copies what both kinds of ability have in common, and
 * each Of adds the targeting type and weight, which the two keep in different fields. An effect is
 * made at the first request and the same one is returned from then on.
 */
#include "rules/host/CardTexts.h"

#include "config/effects/Abilities.h"

// `Ability` says at what it aims. `Part` holds the effects, and the choice between some of them.
template <class Ability, class Part>
static Ptr<TriggeredEffect> MakeText(EffectTriggerType type, const Ability& ability, const Part& part) {
    auto text = Make<TriggeredEffect>();
    text->TriggerType = type;
    text->TargetSelectors = ability.TargetSelectors;
    text->AiTargetRules = ability.AiTargetRules;
    text->EffectGroup = part.EffectGroup;
    text->CustomUiType = part.CustomUiType;
    text->OptionalCustomUiType = part.OptionalCustomUiType;
    text->CustomUiEffectGroups = part.CustomUiEffectGroups;
    text->PostCustomUiEffectGroup = part.PostCustomUiEffectGroup;
    return text;
}

const TriggeredEffect& CardTexts::Of(const PlayCardAbility& ability) {
    // The address is the key, so an ability must stay where it is for as long as this object is
    // asked about it.
    Ptr<TriggeredEffect>& text = _texts[&ability];
    if (!text) {
        text = MakeText(EffectTriggerType::ActionEffect, ability, ability);
        text->ClientTargetingType = ability.PlayTargetingType;
        text->EffectTargetWeight = ability.ActionTargetWeight;
    }
    return *text;
}

const TriggeredEffect& CardTexts::Of(const ActivatedAbility& ability, const AbilityGroup& group) {
    // Keyed by the group, since groups of one ability share its targets but differ in their
    // effects.
    Ptr<TriggeredEffect>& text = _texts[&group];
    if (!text) {
        text = MakeText(EffectTriggerType::AbilityEffect, ability, group);
        text->ClientTargetingType = ability.TargetingType;
        text->EffectTargetWeight = ability.AbilityWeight;
    }
    return *text;
}
