#include "rules/effects/cards/TransformActions.h"

#include "rules/NotBuilt.h"

namespace CardActions {

DESCRIBE(TransformCard) {
    FIELD(CardReference);
    FIELD(FailureCard);
    FIELD(EvalPerTarget);
    FIELD(TokenBuff);
    FIELD(ShowHiddenCards);
}

DESCRIBE(ChangeCard) {
    FIELD(CardReference);
    FIELD(TokenBuff);
    FIELD(ChangeType);
}

DESCRIBE(ChangeCardLaneType) {
    FIELD(NewLaneType);
    FIELD(ClearExtraLaneType);
    FIELD(DontOverrideShadow);
}

void TransformCard::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.TransformCard.Execute");
}

void ChangeCard::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.ChangeCard.Execute");
}

void ChangeCardLaneType::Execute(const CardActionArguments& actionArguments) const {
    NotBuilt("CardActions.ChangeCardLaneType.Execute");
}

}  // namespace CardActions
