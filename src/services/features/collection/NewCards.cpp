/*
 * Tells whether a card is owned but unseen, separately for its regular and its premium version.
 */
#include "services/features/collection/NewCards.h"

bool NewCards::IsNew(const InventoryCardType& cardType, bool isPremium) {
    return cardType.Owned(isPremium) > 0 && !(isPremium ? cardType.premiumSeen : cardType.regularSeen);
}
