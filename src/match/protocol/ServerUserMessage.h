#pragma once

#include <cstdint>

#include "base/Enum.h"

// What the rules tell a player in words, as the asset hash of an `ACTION_DISPLAY_MESSAGE`. They always write the
// player's own form; the opponent's client takes the other.
ENUM(ServerUserMessage, int32_t, Discard_Hand_Full, Discard_Hand_Full_Opponent, Deck_Empty, Deck_Empty_Opponent);
