/*
 * Flags a card's regular or premium version as seen and queues one report.
 */
#include "services/features/collection/InventoryCardType.h"

void InventoryCardType::MarkSeen(bool premium) {
    bool& isSeen = premium ? premiumSeen : regularSeen;
    if (isSeen)
        return;
    isSeen = true;
    (premium ? hasBeenSeenPremiumRequest : hasBeenSeenRegularRequest) = true;
}
