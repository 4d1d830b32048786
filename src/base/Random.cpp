#include "base/Random.h"

#include <algorithm>
#include <cstdint>
#include <cstdio>
#include <random>

static std::mt19937& Generator() {
    thread_local std::mt19937 generator{std::random_device()()};
    return generator;
}

int Random::Below(int limit) {
    return limit > 0 ? std::uniform_int_distribution<int>(0, limit - 1)(Generator()) : 0;
}

float Random::Between(float from, float to) {
    constexpr uint32_t steps = (1 << 24) - 1;
    float part = static_cast<float>(Generator()() & steps) / steps;
    // Rounding must not lead past the ends.
    return std::clamp(from + (to - from) * part, std::min(from, to), std::max(from, to));
}

void Random::SeedForTest(unsigned seed) {
    Generator().seed(seed);
}

std::string Random::Guid() {
    // Straight from the system: two players never share one.
    std::random_device source;
    uint32_t a = source(), b = source(), c = source(), d = source();
    // The digit 4, and one of 8 to b, tell that all others were drawn by chance.
    char text[37];
    std::snprintf(text, sizeof text, "%08x-%04x-4%03x-%04x-%04x%08x", a, b >> 16, b & 0xfff,
                  (c >> 16 & 0x3fff) | 0x8000, c & 0xffff, d);
    return text;
}
