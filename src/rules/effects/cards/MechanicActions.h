#pragma once

#include "config/effects/TriggeredEffect.h"
#include "rules/effects/ActionArguments.h"

// Rally, exalt, and what single cards do.
namespace CardActions {

struct PrepareRally : ICardAction {
    DESCRIBED(PrepareRally, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct Rally : ICardAction {
    DESCRIBED(Rally, ICardAction)

    LocalizedStringKey RallyHangerTitle;
    LocalizedStringKey RallyHangerText;

    CardFxAction GetFxActionType() const override { return CardFxAction::Rally; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

struct PayExaltCost : ICardAction {
    DESCRIBED(PayExaltCost, ICardAction)

    bool UseRing = false;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

// Remembers the creature types of the targets.
struct ManyKinChampionChoose : ICardAction {
    DESCRIBED(ManyKinChampionChoose, ICardAction)

    LocalizedStringKey HangerDisplayTitle;

    CardFxAction GetFxActionType() const override { return CardFxAction::Invalid; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

// Draws a new value for a counter.
struct BrumondPickValue : ICardAction {
    DESCRIBED(BrumondPickValue, ICardAction)

    RareAttributeType RareAttribute = RareAttributeType::GearGathererGears;

    CardFxAction GetFxActionType() const override { return CardFxAction::ModifyAttribute; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

// Queues an effect as each target's own.
struct PellwynOrthesaResolve : ICardAction {
    DESCRIBED(PellwynOrthesaResolve, ICardAction)

    Ptr<::TriggeredEffect> TriggeredEffect = Make<::TriggeredEffect>();

    CardFxAction GetFxActionType() const override { return CardFxAction::VelkarroResolve; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

// Summons a creature of a random cost.
struct KestrithSpymasterSummon : ICardAction {
    DESCRIBED(KestrithSpymasterSummon, ICardAction)

    CardFxAction GetFxActionType() const override { return CardFxAction::DravenholtSpymasterSummon; }
    void Execute(const CardActionArguments& actionArguments) const override;
};

}  // namespace CardActions
