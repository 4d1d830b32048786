/*
 * Each material is a function that works out a point's colour, and a small second value, from the
 * coordinates alone. The uneven ones share one noise: Scatter hashes the corner of a cell, Speckle
 * blends four corners, and Speckles adds finer layers. No random state is kept, so the same point
 * gives the same grain each time.
 */
#include "Materials.h"

#include <cmath>

namespace {

// Level at both ends, so that cells meet without a crease: 0.25 becomes about 0.16, while 0 and 1
// stay.
float Ease(float t) {
    return t * t * (3 - 2 * t);
}

float Scatter(int x, int y) {
    auto mixed = static_cast<uint32_t>(x) * 2654435761u ^ static_cast<uint32_t>(y) * 2246822519u;
    // Unsigned products wrap, which the mixing relies on. The lowest 20 bits then become a number
    // from 0 to 1, both included.
    mixed = (mixed ^ (mixed >> 15)) * 3266489917u;
    return static_cast<float>((mixed ^ (mixed >> 13)) & 0xFFFFF) / 0xFFFFF;
}

// Chance, smoothed over cells of this size. Whole numbers of cells must fit a period.
float Speckle(float x, float y, float cellX, float cellY, float period) {
    float column = std::floor(x / cellX), row = std::floor(y / cellY);
    float u = Ease(x / cellX - column), v = Ease(y / cellY - row);
    auto at = [&](int i, int j) {
        int cx = static_cast<int>(column) + i, cy = static_cast<int>(row) + j;
        if (period > 0) {
            // The added multiple keeps the remainder from being negative: with 4 cells to a
            // period, cell -1 becomes 3999 % 4 = 3. A period shorter than a cell would divide by
            // zero.
            cx = (cx + 1000 * static_cast<int>(period / cellX)) % static_cast<int>(period / cellX);
            cy = (cy + 1000 * static_cast<int>(period / cellY)) % static_cast<int>(period / cellY);
        }
        return Scatter(cx, cy);
    };
    return std::lerp(std::lerp(at(0, 0), at(1, 0), u), std::lerp(at(0, 1), at(1, 1), u), v);
}

float Speckles(float x, float y, float cellX, float cellY, float period, int layers) {
    float sum = 0, share = 0.5f, whole = 0;
    for (int i = 0; i < layers; i++, share /= 2, cellX /= 2, cellY /= 2) {
        sum += share * Speckle(x, y, cellX, cellY, period);
        whole += share;
    }
    // Three layers weigh 0.5 + 0.25 + 0.125, and dividing by 0.875 brings the sum back to 0 to 1.
    return sum / whole;
}

Colour Scaled(Colour colour, float by) {
    return {colour.r * by, colour.g * by, colour.b * by, colour.a};
}

}  // namespace

// A period other than 0 must be a multiple of 128, the widest cell used here.
Substance Wood(Colour dark, Colour light, float period) {
    return {[=](float x, float y) {
                // Year rings run along the board and wander; pores are fine dark strokes.
                float drift = Speckles(x, y, 128, 32, period, 3);
                float rings = 0.5f + 0.5f * std::sin((y / 16 + 5 * drift) * 6.2831853f);
                float fibres = Speckles(x, y, 64, 2, period, 2);
                // Noise up to 0.74 gives no pore, 0.87 gives half of one.
                float pores = std::max(Speckle(x, y, 16, 1, period) - 0.74f, 0.f) / 0.26f;
                // What repeats itself must not catch the eye.
                float bold = period > 0 ? 0.16f : 0.42f;
                float tone = bold * rings * (0.5f + drift) + (0.84f - bold) * fibres + 0.16f * drift;
                // The tone can reach 1.21 when bold is 0.42, hence the clamp.
                Colour tint = Lerp(dark, light, std::clamp(tone, 0.f, 1.f));
                return Grain{Scaled(tint, 1 - 0.35f * pores), 0.05f * fibres - 0.08f * pores};
            },
            0.25f};
}

Substance Parchment(Colour tint) {
    return {[=](float x, float y) {
        // Nothing fine: it is stretched.
        float clouds = Speckles(x, y, 96, 96, 0, 3);
        Colour stained{tint.r * 0.93f, tint.g * 0.86f, tint.b * 0.72f, tint.a};
        // Clouds above 0.8 leave the tint pure; below about 0.13 the stain is full.
        return Grain{Lerp(stained, tint, std::clamp(clouds * 1.5f - 0.2f, 0.f, 1.f)), 0};
    }};
}

Substance Brass(Colour tint) {
    return {[=](float x, float y) {
                float brushed = Speckles(x, y, 24, 1, 0, 2), patina = Speckles(x, y, 40, 40, 0, 3);
                return Grain{Scaled(tint, 0.86f + 0.1f * brushed + 0.1f * patina), 0};
            },
            0.5f, true};
}

Substance Velvet(Colour tint) {
    return {[=](float x, float y) {
        float folds = Speckles(x, y, 48, 64, 0, 2), nap = Speckle(x, y, 1, 1, 0);
        return Grain{Scaled(tint, 0.84f + 0.22f * folds + 0.08f * nap), 0.03f * nap};
    }};
}

Substance Enamel(Colour tint) {
    return {[=](float, float) { return Grain{tint, 0}; }, 0.8f};
}

Substance Flat(Colour tint) {
    return {[=](float, float) { return Grain{tint, 0}; }};
}
