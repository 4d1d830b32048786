/*
 * Paints white pictures whose opacity fades with the distance from a shape. PaintGlow maps each
 * pixel to coordinates between -1 and 1, asks the entry's Distance function and turns the answer
 * into alpha.
 */
#include "Glows.h"

#include <algorithm>
#include <cmath>

namespace {

// The light ends at the edge of the picture.
constexpr float Reach = 0.3f;

// Negative inside the box, zero on its edge at 0.7. For (0.85, 0) and corner 0.15, inner is 0.55,
// x becomes 0.3 and the result 0.15, which PaintGlow turns into half light and alpha 64.
float OutsideBox(float x, float y, float corner) {
    float inner = 1 - Reach - corner;
    x = std::abs(x) - inner;
    y = std::abs(y) - inner;
    return std::hypot(std::max(x, 0.f), std::max(y, 0.f)) + std::min(std::max(x, y), 0.f) - corner;
}

constexpr Glow Glows[] = {
    {"Button", 256, 128, [](float x, float y) { return OutsideBox(x, y, 0.15f); }},
    {"Circle", 128, 128, [](float x, float y) { return std::hypot(x, y) - (1 - Reach); }},
    {"Diamond", 128, 128, [](float x, float y) { return std::abs(x) + std::abs(y) - (1 - Reach); }},
    {"Rect", 256, 128, [](float x, float y) { return OutsideBox(x, y, 0.02f); }},
    {"Square", 128, 128, [](float x, float y) { return OutsideBox(x, y, 0.02f); }},
    {"Square_Frame", 128, 128, [](float x, float y) { return std::abs(OutsideBox(x, y, 0.02f)); }},
};

}  // namespace

std::span<const Glow> AllGlows() {
    return Glows;
}

Picture PaintGlow(const Glow& glow) {
    Picture picture(glow.Width, glow.Height);
    auto fromMiddle = [](int pixel, int size) {
        // Takes the centre of the pixel, so the picture is symmetrical: of 128 pixels the first
        // gives -0.992 and the last 0.992. Each axis has its own scale, so a 256 by 128 glow
        // spreads twice as far sideways.
        return (2 * static_cast<float>(pixel) + 1) / static_cast<float>(size) - 1;
    };
    for (int y = 0; y < glow.Height; y++) {
        for (int x = 0; x < glow.Width; x++) {
            float distance = glow.Distance(fromMiddle(x, glow.Width), fromMiddle(y, glow.Height));
            float light = std::clamp(1 - distance / Reach, 0.f, 1.f);
            uint8_t* pixel = picture.At(x, y);
            std::fill_n(pixel, 3, uint8_t{255});
            pixel[3] = static_cast<uint8_t>(std::lround(255 * light * light));
        }
    }
    return picture;
}
