#pragma once

#include "services/features/collection/InventoryCardType.h"

// Cards that the player owns and has not looked at yet.
namespace NewCards {

bool IsNew(const InventoryCardType& cardType, bool isPremium);

}  // namespace NewCards
