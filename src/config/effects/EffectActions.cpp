/*
 * The two action interfaces list no fields; the sort, the failure card and the card and player
 * entries list theirs.
 */
#include "config/effects/EffectActions.h"

DESCRIBE(ICardAction) {}
DESCRIBE(IPlayerAction) {}
DESCRIBE(CardListSort, Method, NumToReturn, SortAttribute, Order, RequireUniqueNames);
DESCRIBE(FailureCard, BaseCard, Power);
DESCRIBE(CardEffectAction, HashId, NameForHashing, CardFxDefinition, SelectorSort, Selectors, Action, FailureCard,
         FailureCardOwner);
DESCRIBE(PlayerEffectAction, HashId, NameForHashing, CardFxDefinition, Selectors, Action);
