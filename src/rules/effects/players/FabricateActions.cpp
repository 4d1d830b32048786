#include "rules/effects/players/FabricateActions.h"

#include "rules/NotBuilt.h"

namespace PlayerActions {

DESCRIBE(BuildCustomUiCards) {
    FIELD(RandomizeOrder);
    FIELD(EnforceUniqueness);
    FIELD(Choices);
    FIELD(FailureCase);
}

DESCRIBE(Fabricate) {
    FIELD(LowCardRef);
    FIELD(MidCardRef);
    FIELD(HighCardRef);
    FIELD(MinPower);
    FIELD(MaxPower);
    FIELD(HighLevelMark);
    FIELD(KeywordChoices);
    FIELD(EnchantChoices);
}

DESCRIBE(CompleteFabricate) {
    FIELD(CardRef);
    FIELD(powerChoiceIndex);
    FIELD(enchantChoiceIndex);
    FIELD(KeywordChoices);
    FIELD(EnchantChoices);
}

void BuildCustomUiCards::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.BuildCustomUiCards.Execute");
}

void Fabricate::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.Fabricate.Execute");
}

void CompleteFabricate::Execute(const PlayerActionArguments& actionArguments) const {
    NotBuilt("PlayerActions.CompleteFabricate.Execute");
}

}  // namespace PlayerActions
