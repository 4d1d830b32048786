#include "config/effects/TriggeredEffect.h"

DESCRIBE(Effect) {
    FIELD(ExecuteValueRequirements);
    FIELD(ExecuteCardRequirements);
    FIELD(ExecutePlayerRequirements);
    FIELD(ExecuteLaneRequirements);
    FIELD(CardActions);
    FIELD(PlayerActions);
    FIELD(NameForEditor);
}

DESCRIBE(EffectGroup) {
    FIELD(Effects);
}

DESCRIBE(TriggeredEffect) {
    FIELD(EffectGroup);
    FIELD(TriggerType);
    FIELD(SortOrder);
    FIELD(AfterRuneBreaks);
    FIELD(AreaEffect);
    FIELD(AllowReentrancy);
    FIELD(IgnoredByClientLog);
    FIELD(UseGenericIcon);
    FIELD(CanMergeEffectsWithSelf);
    FIELD(ComplexMergeEffectsWithSelf);
    FIELD(SanitizeRule);
    FIELD(ClientTargetingType);
    FIELD(TargetSelectors);
    FIELD(OpponentChooses);
    FIELD(SecretTarget);
    FIELD(ItemUsesWielderAsEffectSource);
    FIELD(AiTargetRules);
    FIELD(EffectTargetWeight);
    FIELD(TargetingPrompt);
    FIELD(CustomUiType);
    FIELD(OptionalCustomUiType);
    FIELD(CustomUiPrompt);
    FIELD(CustomUiEffectGroups);
    FIELD(PostCustomUiEffectGroup);
    FIELD(TriggerValueRequirements);
    FIELD(TriggerCardRequirements);
    FIELD(TriggerPlayerRequirements);
    FIELD(BeforeTargetingCardRequirements);
    FIELD(BeforeTargetingPlayerRequirements);
}
