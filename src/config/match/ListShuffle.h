#pragma once

#include <utility>

#include "config/match/RandomIntegerGenerator.h"

namespace ListShuffle {

// Draws once for every entry but the first, from the last one down.
template <class List>
void Shuffle(List& list, RandomIntegerGenerator& generator) {
    for (size_t i = list.size(); i-- > 1;)
        std::swap(list[i], list[generator.GenerateInRange(0, static_cast<int32_t>(i))]);
}

}  // namespace ListShuffle
