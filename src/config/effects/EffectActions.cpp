#include "config/effects/EffectActions.h"

DESCRIBE(ICardAction) {}
DESCRIBE(IPlayerAction) {}

DESCRIBE(CardListSort) {
    FIELD(Method);
    FIELD(NumToReturn);
    FIELD(SortAttribute);
    FIELD(Order);
    FIELD(RequireUniqueNames);
}

DESCRIBE(FailureCard) {
    FIELD(BaseCard);
    FIELD(Power);
}

DESCRIBE(CardEffectAction) {
    FIELD(HashId);
    FIELD(NameForHashing);
    FIELD(CardFxDefinition);
    FIELD(SelectorSort);
    FIELD(Selectors);
    FIELD(Action);
    FIELD(FailureCard);
    FIELD(FailureCardOwner);
}

DESCRIBE(PlayerEffectAction) {
    FIELD(HashId);
    FIELD(NameForHashing);
    FIELD(CardFxDefinition);
    FIELD(Selectors);
    FIELD(Action);
}
