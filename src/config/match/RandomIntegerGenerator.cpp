/*
 * Fills a table of 55 numbers from the seed, then draws by subtracting one entry from another and
 * scaling the result to the requested range.
 */
#include "config/match/RandomIntegerGenerator.h"

#include <limits>

namespace {

constexpr int32_t Modulus = std::numeric_limits<int32_t>::max();
constexpr int32_t SeedBase = 161'803'398;

// Signed overflow wraps here, as the sequences of existing seeds require.
int32_t Subtract(int32_t a, int32_t b) {
    return static_cast<int32_t>(static_cast<uint32_t>(a) - static_cast<uint32_t>(b));
}

// Brings a negative difference back up by the modulus: 3 - 5 becomes Modulus - 2.
int32_t SubtractModulo(int32_t a, int32_t b) {
    int32_t difference = Subtract(a, b);
    return difference < 0 ? difference + Modulus : difference;
}

}  // namespace

RandomIntegerGenerator::RandomIntegerGenerator(int32_t seed) {
    int32_t last = Subtract(SeedBase, seed < 0 ? Subtract(0, seed) : seed);
    _table[55] = last;
    int32_t value = 1;
    for (int i = 1; i < 55; i++) {
        // 21 and 55 share no factor, so the 54 steps reach each of the entries 1 to 54 once.
        int32_t& entry = _table[21 * i % 55];
        entry = value;
        value = SubtractModulo(last, value);
        last = entry;
    }
    // Mixes the table in place, so later entries already use changed ones.
    for (int pass = 0; pass < 4; pass++) {
        for (int i = 1; i < 56; i++)
            _table[i] = SubtractModulo(_table[i], _table[1 + (i + 30) % 55]);
    }
}

int32_t RandomIntegerGenerator::Draw() {
    // The first draw uses entries 1 and 32.
    _next = _next == 55 ? 1 : _next + 1;
    _other = _other == 55 ? 1 : _other + 1;
    return _table[_next] = SubtractModulo(_table[_next], _table[_other]);
}

int32_t RandomIntegerGenerator::GenerateInRange(int32_t inclusiveMin, int32_t inclusiveMax) {
    if (inclusiveMax <= inclusiveMin || inclusiveMax == std::numeric_limits<int32_t>::max())
        return inclusiveMin;
    // Unsigned, since a wide range can hold more values than int32_t can count.
    uint32_t count = static_cast<uint32_t>(inclusiveMax) - static_cast<uint32_t>(inclusiveMin) + 1;
    // For 3 to 6 the count is 4; a draw at half the modulus gives 2, hence 5.
    double sample = Draw() * (1.0 / Modulus);
    return static_cast<int32_t>(static_cast<uint32_t>(inclusiveMin) + static_cast<uint32_t>(sample * count));
}
