#include "config/effects/EffectActions.h"

DESCRIBE(ICardAction) {}
DESCRIBE(IPlayerAction) {}

DESCRIBE(CardListSort) {
    FIELDS(Method, NumToReturn, SortAttribute, Order, RequireUniqueNames);
}

DESCRIBE(FailureCard) {
    FIELDS(BaseCard, Power);
}

DESCRIBE(CardEffectAction) {
    FIELDS(HashId, NameForHashing, CardFxDefinition, SelectorSort, Selectors, Action, FailureCard, FailureCardOwner);
}

DESCRIBE(PlayerEffectAction) {
    FIELDS(HashId, NameForHashing, CardFxDefinition, Selectors, Action);
}
