#pragma once

#include <cstdint>

#include "base/Enum.h"

// The attribute of a card as the inventory service names it.
ENUM(ColorSubType, int32_t, None, Strength, Intelligence, Willpower, Agility, Endurance, Neutral);
