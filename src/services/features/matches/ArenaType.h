/*
 * Tells the two arenas apart, with Unknown for a run whose text matches neither.
 */
#pragma once

#include <cstdint>

#include "base/Enum.h"

ENUM(ArenaType, int32_t, Unknown, Solo, Versus);
