#pragma once

#include <cstdint>

#include "base/Enum.h"

// What a player can say in a match.
ENUM(UserEmoteType, int32_t, Hello, GoodGame, Implore, Taunt, Oops, NicePlay, ThankYou, Sorry, Concede, Invalid);
