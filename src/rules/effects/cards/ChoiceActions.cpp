#include "rules/effects/cards/ChoiceActions.h"

#include "rules/NotBuilt.h"

namespace CardActions {

DESCRIBE(PrepareAssemble) {
    FIELD(Choices);
}

DESCRIBE(PrepareDrawFromDeck) {}

DESCRIBE(PrepareChooseFromGraveyard) {}

DESCRIBE(BuildCustomUiServerCards) {
    FIELD(RandomizeOrder);
    FIELD(EnforceUniqueness);
    FIELD(ShowCardWithBuffs);
}

DESCRIBE(PrepareFerrowin) {}

DESCRIBE(ResolveFerrowin) {
    FIELD(ChosenIndex);
    FIELD(HangerTitle);
    FIELD(HangerBody);
}

void PrepareAssemble::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.PrepareAssemble.Execute");
}

void PrepareDrawFromDeck::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.PrepareDrawFromDeck.Execute");
}

int32_t PrepareDrawFromDeck::SortComparison(const ServerCard& lhs, const ServerCard& rhs) {
    return NotBuilt<int32_t>("CardActions.PrepareDrawFromDeck.SortComparison");
}

void PrepareChooseFromGraveyard::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.PrepareChooseFromGraveyard.Execute");
}

void BuildCustomUiServerCards::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.BuildCustomUiServerCards.Execute");
}

void PrepareFerrowin::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.PrepareFerrowin.Execute");
}

void ResolveFerrowin::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.ResolveFerrowin.Execute");
}

}  // namespace CardActions
