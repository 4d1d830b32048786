#pragma once

#include <array>
#include <cstdint>

#include "base/Ptr.h"

// The seeded chance of a match: the same seed and the same calls give the same match everywhere, so neither the
// arithmetic nor the number of draws of a call may change.
class RandomIntegerGenerator : public Record {
public:
    explicit RandomIntegerGenerator(int32_t seed);

    // Both ends may come. A range of one value, an empty one, and any that ends at the largest integer answer their
    // lower end and draw nothing.
    int32_t GenerateInRange(int32_t inclusiveMin, int32_t inclusiveMax);

private:
    int32_t Draw();

    // Knuth's subtractive generator; entry 0 is unused. Each draw moves both indices on, and subtracts the entry at
    // `_other` from that at `_next`.
    std::array<int32_t, 56> _table{};
    int32_t _next = 0;
    int32_t _other = 31;
};
