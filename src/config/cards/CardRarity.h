#pragma once

#include <cstdint>

#include "base/Enum.h"

// The backend names rarities by these words.
ENUM(CardRarity, int32_t, Common, Rare, Epic, Legendary);

// How a player obtains a card.
ENUM(CardSource, int32_t, Normal, Basic, Novice, Reward, Monthly, AI, Created, Exclusive, Promotional);
