#pragma once

#include "services/features/collection/InventoryCardType.h"

// What the screens of the collection ask about cards and decks.
// STAND-IN
namespace UIDeckUtils {

inline bool IsCardTypeOwnedAndNew(const InventoryCardType& type, bool isPremium) {
    return type.Owned(isPremium) > 0 && !(isPremium ? type.premiumSeen : type.regularSeen);
}

}  // namespace UIDeckUtils
