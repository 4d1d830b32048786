#pragma once

#include <cmath>
#include <numbers>
#include <vector>

#include "base/Math.h"
#include "config/modes/RankLadders.h"

// The stars of a rank, both on its painted badge and in the sky around it: to the right and down from the middle of a
// badge that is 200 wide. Higher ranks have more.
inline std::vector<Vector2> RankStars(int rank) {
    const int count = 5 + (RankLadders::Lowest - rank) / 2;
    std::vector<Vector2> stars;
    for (int i = 0; i < count; i++) {
        const float scatter = std::sin(static_cast<float>(rank * 31 + i * i * 7));
        const float turn = (static_cast<float>(i) + 0.3f * scatter) / static_cast<float>(count);
        const float angle = turn * 2 * std::numbers::pi_v<float> + static_cast<float>(rank);
        const float radius = 58 + 14 * std::cos(static_cast<float>(rank * 5 + i * 11));
        stars.push_back({radius * std::cos(angle), radius * std::sin(angle)});
    }
    return stars;
}
