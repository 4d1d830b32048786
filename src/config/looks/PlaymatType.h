#pragma once

#include <cstdint>

#include "base/Enum.h"

// What the board lies on. `Invalid` means that no mat has been chosen.
ENUM(PlaymatType, int32_t, Original, Quellin, Sorvane, Karsith, RealmsOfUmbrath, Invalid);
