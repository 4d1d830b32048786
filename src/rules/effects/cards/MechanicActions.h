#pragma once

#include "config/effects/TriggeredEffect.h"
#include "rules/effects/ActionArguments.h"

// Rally, exalt, and what single cards do.
namespace CardActions {

struct PrepareRally : ICardAction {
    CARD_ACTION(PrepareRally, Invalid)
};

struct Rally : ICardAction {
    CARD_ACTION(Rally, Rally)

    LocalizedStringKey RallyHangerTitle;
    LocalizedStringKey RallyHangerText;
};

struct PayExaltCost : ICardAction {
    CARD_ACTION(PayExaltCost, Invalid)

    bool UseRing = false;
};

// Remembers the creature types of the targets.
struct ManyKinChampionChoose : ICardAction {
    CARD_ACTION(ManyKinChampionChoose, Invalid)

    LocalizedStringKey HangerDisplayTitle;
};

// Draws a new value for a counter.
struct BrumondPickValue : ICardAction {
    CARD_ACTION(BrumondPickValue, ModifyAttribute)

    RareAttributeType RareAttribute = RareAttributeType::GearGathererGears;
};

// Queues an effect as each target's own.
struct PellwynOrthesaResolve : ICardAction {
    CARD_ACTION(PellwynOrthesaResolve, VelkarroResolve)

    Ptr<::TriggeredEffect> TriggeredEffect = Make<::TriggeredEffect>();
};

// Summons a creature of a random cost.
struct KestrithSpymasterSummon : ICardAction {
    CARD_ACTION(KestrithSpymasterSummon, DravenholtSpymasterSummon)
};

}  // namespace CardActions
