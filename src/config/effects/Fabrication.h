#pragma once

#include <cstdint>

// A player fabricates a creature by choosing one of some bodies, and one of some abilities for it. The host offers as
// many as the client shows.
namespace Fabrication {

inline constexpr int32_t NumPowersToChoose = 3;
inline constexpr int32_t NumEnchantsToChoose = 3;

}  // namespace Fabrication
