#pragma once

#include <cstdint>

// For so long a client that is cut off tries to come back to its match. The host waits longer.
inline constexpr int32_t SecondsToComeBack = 60;
