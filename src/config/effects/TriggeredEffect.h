/*
 * Describes what happens when a trigger fires. A triggered effect combines a trigger type,
 * requirements, targeting and an optional custom choice with a group of effects. Each effect in a
 * group has requirements of its own, and holds the card and player actions to run. The same groups
 * also serve activated and played abilities.
 */
#pragma once

#include "config/effects/EffectActions.h"
#include "config/effects/EffectTriggerType.h"
#include "config/effects/TriggerSortOrder.h"
#include "config/match/AiWeights.h"

// One step of a group: runs its actions when all its requirements hold.
struct Effect : Record {
    DESCRIBED(Effect, Record)

    std::vector<Ptr<ITriggerRequirement>> ExecuteValueRequirements;
    // Requirements are split by subject, as each kind is checked with different arguments. An
    // effect with all four lists empty runs unconditionally.
    std::vector<Ptr<ICardRequirement>> ExecuteCardRequirements;
    std::vector<Ptr<IPlayerRequirement>> ExecutePlayerRequirements;
    std::vector<Ptr<ILaneRequirement>> ExecuteLaneRequirements;
    // Each card action brings its own selectors, sort and failure card, so actions of one effect
    // can reach different cards.
    std::vector<CardEffectAction> CardActions;
    std::vector<PlayerEffectAction> PlayerActions;
    std::string NameForEditor;
};

// Holds pointers, so copying a group does not by itself spell out a second set of effects.
struct EffectGroup {
    DESCRIBED(EffectGroup)

    std::vector<Ptr<Effect>> Effects;
};

// Separates no target, one that may be declined and one that must be given; abilities use it as
// well.
ENUM(PlayTargetingType, int32_t, NoTarget, OptionalTarget, RequiredTarget);

// The kinds of choice that an effect can put before a player.
ENUM(CustomCardUiType, int32_t, None, DiscardChoice, Assemble, DrawOne, PickFromHand, Fabricate, Exalt, TargetDeck,
     TargetCemetery, DiscardViewZone, TargetOpponentCemetery, DrawOneOpponent, ChooseManaValue, AspectOfVaskor,
     ChooseBlessing, SelectOneToKeep, Drubble, Count);

// Whom the history of an effect reaches. The numbers are those of the match protocol.
ENUM(SanitizeRule, int32_t, Default, RemoveAll, RemoveFriendly, RemoveOpponent, ShowHiddenInfoToAll,
     ShowHiddenInfoToFriendly, ShowHiddenInfoToOpponent, ShowHiddenInfoToActor);

struct TriggeredEffect : Record {
    DESCRIBED(TriggeredEffect, Record)

    ::EffectGroup EffectGroup;
    // The default is a real trigger, not Invalid, so an effect meant for another moment has to set
    // it.
    EffectTriggerType TriggerType = EffectTriggerType::WhenPlayerTurnStarts;
    TriggerSortOrder SortOrder = TriggerSortOrder::Instant;
    bool AfterRuneBreaks = false;
    bool AreaEffect = false;
    bool AllowReentrancy = false;
    bool IgnoredByClientLog = false;
    bool UseGenericIcon = false;
    bool CanMergeEffectsWithSelf = false;
    bool ComplexMergeEffectsWithSelf = false;
    ::SanitizeRule SanitizeRule = SanitizeRule::Default;
    PlayTargetingType ClientTargetingType = PlayTargetingType::NoTarget;
    // Each entry has its own decision type with card and lane tests, so targets of different kinds
    // can be described in one list.
    std::vector<DecisionConditionalExpression> TargetSelectors;
    bool OpponentChooses = false;
    bool SecretTarget = false;
    bool ItemUsesWielderAsEffectSource = false;
    ::AiTargetRules AiTargetRules;
    FullAiWeight EffectTargetWeight;
    LocalizedStringKey TargetingPrompt;
    CustomCardUiType CustomUiType = CustomCardUiType::None;
    bool OptionalCustomUiType = false;
    LocalizedStringKey CustomUiPrompt;
    // The leading :: is needed, because the member EffectGroup hides the type of that name inside
    // this struct.
    std::vector<::EffectGroup> CustomUiEffectGroups;
    ::EffectGroup PostCustomUiEffectGroup;
    // These belong to the triggered effect as a whole, while the Execute lists of Effect decide
    // for each step separately.
    std::vector<Ptr<ITriggerRequirement>> TriggerValueRequirements;
    std::vector<Ptr<ICardRequirement>> TriggerCardRequirements;
    std::vector<Ptr<IPlayerRequirement>> TriggerPlayerRequirements;
    // Kept apart from the trigger lists above, and limited to card and player tests.
    std::vector<Ptr<ICardRequirement>> BeforeTargetingCardRequirements;
    std::vector<Ptr<IPlayerRequirement>> BeforeTargetingPlayerRequirements;
};
