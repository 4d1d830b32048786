#pragma once

#include <cstdint>
#include <string_view>

#include "base/MurmurHash3.h"

// The same numbers for the same name, on every machine.
class Chance {
public:
    explicit Chance(std::string_view name) : _state(static_cast<uint32_t>(MurmurHash3::Hash(name)) | 1) {}

    double Between(double from, double to) {
        _state = _state * 6364136223846793005u + 1442695040888963407u;
        return from + ((to - from) * static_cast<double>(_state >> 40) / static_cast<double>(1 << 24));
    }
    int Below(int limit) { return static_cast<int>(Between(0, limit)); }

private:
    uint64_t _state;
};
