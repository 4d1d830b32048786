#pragma once

#include <cstdint>

#include "base/Enum.h"

// What an effect means by "this card", "its target" and so on. The order of players differs from that of cards.
ENUM(CardRole, int32_t, Self, Inciter, DecisionTarget, EventTarget, CustomUITarget);
ENUM(PlayerRole, int32_t, Self, Inciter, EventTarget, DecisionTarget, Opponent);
ENUM(LaneRole, int32_t, Self, DecisionTarget);

// Whose cards or panels are meant, as seen from the acting player.
ENUM(OwnerRequirement, int32_t, SamePlayer, OtherPlayer);
