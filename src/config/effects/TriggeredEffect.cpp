/*
 * Lists the fields of effects, groups and triggered effects. Each list covers all the fields of
 * its type, in the order of declaration.
 */
#include "config/effects/TriggeredEffect.h"

DESCRIBE(Effect, ExecuteValueRequirements, ExecuteCardRequirements, ExecutePlayerRequirements, ExecuteLaneRequirements,
         CardActions, PlayerActions, NameForEditor);
DESCRIBE(EffectGroup, Effects);
// The longest list here; a field added to the struct needs its name added here too if it is to be
// described.
DESCRIBE(TriggeredEffect, EffectGroup, TriggerType, SortOrder, AfterRuneBreaks, AreaEffect, AllowReentrancy,
         IgnoredByClientLog, UseGenericIcon, CanMergeEffectsWithSelf, ComplexMergeEffectsWithSelf, SanitizeRule,
         ClientTargetingType, TargetSelectors, OpponentChooses, SecretTarget, ItemUsesWielderAsEffectSource,
         AiTargetRules, EffectTargetWeight, TargetingPrompt, CustomUiType, OptionalCustomUiType, CustomUiPrompt,
         CustomUiEffectGroups, PostCustomUiEffectGroup, TriggerValueRequirements, TriggerCardRequirements,
         TriggerPlayerRequirements, BeforeTargetingCardRequirements, BeforeTargetingPlayerRequirements);
