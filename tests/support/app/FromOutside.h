#pragma once

#include <cstdio>
#include <cstdlib>
#include <numeric>
#include <vector>

#include <gtest/gtest.h>

// What a long run sets in the environment.

inline int FromOutside(const char* name, int usual) {
    const char* value = std::getenv(name);
    return value ? std::atoi(value) : usual;
}

// SEEDS=7 or SEEDS=1-500, else the usual ones.
inline auto SeedsFromOutside(std::vector<unsigned> usual) {
    unsigned first = 0, last = 0;
    const char* range = std::getenv("SEEDS");
    const int numbers = range ? std::sscanf(range, "%u-%u", &first, &last) : 0;
    if (numbers > 0) {
        usual.resize(numbers == 1 ? 1 : last + 1 - first);
        std::iota(usual.begin(), usual.end(), first);
    }
    return testing::ValuesIn(usual);
}
