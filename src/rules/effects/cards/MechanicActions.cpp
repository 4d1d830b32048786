#include "rules/effects/cards/MechanicActions.h"

#include "rules/NotBuilt.h"

namespace CardActions {

DESCRIBE(PrepareRally) {}

DESCRIBE(Rally) {
    FIELD(RallyHangerTitle);
    FIELD(RallyHangerText);
}

DESCRIBE(PayExaltCost) {
    FIELD(UseRing);
}

DESCRIBE(ForsakenChampionChoose) {
    FIELD(HangerDisplayTitle);
}

DESCRIBE(BrumondPickValue) {
    FIELD(RareAttribute);
}

DESCRIBE(PellwynOrthesaResolve) {
    FIELD(TriggeredEffect);
}

DESCRIBE(KestrithSpymasterSummon) {}

void PrepareRally::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.PrepareRally.Execute");
}

void Rally::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.Rally.Execute");
}

void PayExaltCost::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.PayExaltCost.Execute");
}

void ForsakenChampionChoose::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.ForsakenChampionChoose.Execute");
}

void BrumondPickValue::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.BrumondPickValue.Execute");
}

void PellwynOrthesaResolve::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.PellwynOrthesaResolve.Execute");
}

void KestrithSpymasterSummon::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.KestrithSpymasterSummon.Execute");
}

}  // namespace CardActions
