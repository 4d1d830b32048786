// paint_effects: paints the pictures that particles are made of, below content/pictures/effects/. They are white, so
// that effects can give them any colour.
#include <algorithm>
#include <cmath>
#include <cstdio>
#include <cstdlib>
#include <functional>
#include <numbers>

#include "base/Files.h"
#include "base/Math.h"
#include "engine/draw/Picture.h"

namespace {

float Smooth(float t) {
    t = std::clamp(t, 0.f, 1.f);
    return t * t * (3 - 2 * t);
}

// The same for the same point, and like chance.
float Chance(int x, int y, int z) {
    uint32_t mixed = static_cast<uint32_t>(x) * 374761393 + static_cast<uint32_t>(y) * 668265263 +
                     static_cast<uint32_t>(z) * 2147483647;
    mixed = (mixed ^ (mixed >> 13)) * 1274126177;
    return static_cast<float>((mixed ^ (mixed >> 16)) & 0xFFFF) / 0xFFFF;
}

float Noise(float x, float y, float z) {
    float left = std::floor(x), below = std::floor(y), front = std::floor(z);
    float u = Smooth(x - left), v = Smooth(y - below), w = Smooth(z - front);
    auto at = [&](int i, int j, int k) {
        return Chance(static_cast<int>(left) + i, static_cast<int>(below) + j, static_cast<int>(front) + k);
    };
    auto side = [&](int k) {
        return std::lerp(std::lerp(at(0, 0, k), at(1, 0, k), u), std::lerp(at(0, 1, k), at(1, 1, k), u), v);
    };
    return std::lerp(side(0), side(1), w);
}

// Large shapes with smaller ones on them.
float Clouds(float x, float y, float z) {
    float sum = 0, share = 0.5f;
    for (int i = 0; i < 5; i++, share /= 2, x *= 2, y *= 2, z *= 1.6f)
        sum += Noise(x + 17 * static_cast<float>(i), y, z) * share;
    return sum;
}

// In all shapes x and y go from -1 to 1. Those that answer a number tell how opaque the white is there.
float Glow(float x, float y) {
    float near = std::max(0.f, 1 - std::hypot(x, y));
    return near * near * (0.35f + 0.65f * near);
}

// Hot in the middle, with a tail.
float Spark(float x, float y) {
    float width = 0.34f * std::sqrt(std::max(0.f, 1 - std::abs(y))) * (0.45f + 0.55f * (y + 1) / 2);
    return width <= 0 ? 0 : Smooth(1.25f - std::abs(x) / width) * Smooth((1 - std::abs(y)) * 2);
}

// A soft point with four thin rays.
float Star(float x, float y) {
    auto ray = [](float along, float across) {
        float width = 0.05f * std::max(0.f, 1 - std::abs(along));
        return width <= 0 ? 0 : std::exp(-across * across / (width * width)) * (1 - std::abs(along));
    };
    float halo = Glow(x * 1.3f, y * 1.3f), core = Glow(x * 4, y * 4);
    return std::min(1.f, ray(x, y) + ray(y, x) + 0.45f * halo + 2 * core);
}

// A wave that is sharp in front and fades behind.
float Ring(float x, float y) {
    float radius = std::hypot(x, y);
    float front = Smooth((0.98f - radius) / 0.05f), behind = std::max(0.f, (radius - 0.35f) / 0.6f);
    return front * std::pow(behind, 5.f);
}

// What a blade leaves in the air: an arc that is sharp outside and fades towards its middle.
float Slash(float x, float y) {
    constexpr float Radius = 1.5f, Reach = 0.66f;
    float along = std::atan2(x, y + Radius - 0.35f) / Reach;
    if (std::abs(along) >= 1)
        return 0;
    float width = 0.42f * (1 - along * along);
    float depth = (Radius - std::hypot(x, y + Radius - 0.35f)) / width;
    return Smooth(depth * 9) * std::pow(std::max(0.f, 1 - depth), 2.2f) * Smooth((1 - std::abs(along)) * 3);
}

// Jagged lines from the middle.
float Cracks(float x, float y) {
    constexpr int Count = 7, Corners = 5;
    float radius = std::hypot(x, y), turn = std::atan2(y, x) / (2 * std::numbers::pi_v<float>)+0.5f;
    float sum = 0;
    for (int i = 0; i < Count; i++) {
        float reach = 0.62f + 0.38f * Chance(i, 0, 2), corner = std::floor(radius * Corners);
        auto bend = [&](float at) { return (Chance(i, static_cast<int>(at), 1) - 0.5f) * 0.13f; };
        float line = (static_cast<float>(i) + 0.8f * Chance(i, 0, 3)) / Count +
                     std::lerp(bend(corner), bend(corner + 1), radius * Corners - corner);
        float away = turn - line, across = std::abs(away - std::round(away)) * 2 * std::numbers::pi_v<float> * radius;
        float width = 0.045f * std::max(0.f, 1 - radius / reach);
        if (width > 0)
            sum += Smooth(1.3f - across / width) + 0.4f * Smooth(1 - across / width / 5);
    }
    return std::min(1.f, sum);
}

struct Tone {
    float Opacity;
    float Light;
};

// `age` from 0 to 1: a thick ball that frays and thins out, with light from above.
Tone Smoke(float x, float y, float age) {
    auto thickness = [age](float px, float py) {
        float clouds = Clouds(px * 1.7f + 5, py * 1.7f + 9 - age, age * 1.5f);
        float edge = 1 - std::hypot(px, py) * (1.35f - 0.35f * age);
        return edge * 1.9f - 0.15f + (clouds - 0.5f) * (1.2f + age * 2.2f);
    };
    float here = thickness(x, y), towardsLight = thickness(x - 0.05f, y + 0.1f);
    float light = std::clamp(0.86f + (here - towardsLight) * 0.8f, 0.62f, 1.f);
    return {Smooth(here) * Smooth((1 - std::hypot(x, y)) * 4) * (1 - 0.35f * age), light};
}

// A splinter that tumbles; `turn` from 0 to 1 is once around.
Tone Shard(float x, float y, float turn) {
    constexpr Vector2 Corners[] = {{-0.5f, -0.85f}, {0.35f, -0.6f}, {0.55f, 0.15f}, {0.05f, 0.9f}, {-0.42f, 0.3f}};
    float front = std::cos(turn * 2 * std::numbers::pi_v<float>);
    float width = std::copysign(std::max(std::abs(front), 0.12f), front);
    float inside = 1;
    for (size_t i = 0; i < std::size(Corners); i++) {
        Vector2 from = Corners[i], way = Corners[(i + 1) % std::size(Corners)] - from;
        float distance = (way.x * (y - from.y) - way.y * (x / width - from.x)) / std::hypot(way.x, way.y);
        inside = std::min(inside, distance);
    }
    // Its broken edge is lighter.
    return {Smooth(inside * 24), 0.72f + 0.2f * front + 0.25f * Smooth(1 - inside * 9)};
}

// A sign with a dark rim, so that it shows on any ground. `depth` is how far a place lies inside of it.
Tone Rimmed(float depth, float rim) {
    return {Smooth((depth + rim) * 22), 0.12f + 0.88f * Smooth(depth * 22)};
}

// One link of the line by which a card is aimed; it points to the right.
Tone Chevron(float x, float y) {
    return Rimmed(std::min(0.8f - std::abs(y), (0.4f - std::abs(x - 0.3f + 0.75f * std::abs(y))) * 0.8f), 0.16f);
}

// A ring with four teeth, to lie around a target.
Tone Sight(float x, float y) {
    float radius = std::hypot(x, y);
    float tooth = std::min(0.92f - radius, (radius - 0.5f) * 0.36f - std::min(std::abs(x), std::abs(y)));
    return Rimmed(std::max(0.065f - std::abs(radius - 0.74f), tooth), 0.06f);
}

// Darkens all but its middle.
float Dusk(float x, float y) {
    return Smooth((std::hypot(x, y) - 0.08f) / 0.22f);
}

// Darkens the edges of the screen.
float Vignette(float x, float y) {
    return Smooth((std::hypot(x, y) - 0.7f) / 0.7f);
}

using Shape = std::function<Tone(float x, float y)>;

uint8_t ToByte(float part) {
    return static_cast<uint8_t>(std::lround(255 * std::clamp(part, 0.f, 1.f)));
}

void Paint(Picture& picture, int left, int bottom, int size, const Shape& shape) {
    constexpr int Fineness = 3;
    for (int y = 0; y < size; y++) {
        for (int x = 0; x < size; x++) {
            Tone sum{};
            for (int i = 0; i < Fineness * Fineness; i++) {
                float inX = (static_cast<float>(i % Fineness) + 0.5f) / Fineness;
                float inY = (static_cast<float>(i / Fineness) + 0.5f) / Fineness;
                float half = static_cast<float>(size) / 2;
                Tone tone = shape((static_cast<float>(x) + inX) / half - 1, (static_cast<float>(y) + inY) / half - 1);
                sum.Opacity += tone.Opacity / (Fineness * Fineness);
                sum.Light += tone.Light / (Fineness * Fineness);
            }
            uint8_t* pixel = picture.At(left + x, bottom + y);
            std::fill_n(pixel, 3, ToByte(sum.Light));
            pixel[3] = ToByte(sum.Opacity);
        }
    }
}

void Write(const char* name, const Picture& picture) {
    std::string folder = Files::Join(Files::ContentFolder(), "pictures/effects");
    Files::MakeFolders(folder);
    std::string file = Files::Join(folder, std::string(name) + ".png");
    if (!Files::Write(file, picture.EncodePng())) {
        std::fprintf(stderr, "%s cannot be written\n", file.c_str());
        std::exit(1);
    }
}

// Moments of something that changes, from the upper left.
void WriteSheet(const char* name, int columns, int rows, Tone (*shape)(float x, float y, float time)) {
    constexpr int Part = 64;
    Picture sheet(columns * Part, rows * Part);
    for (int i = 0; i < columns * rows; i++) {
        float time = static_cast<float>(i) / static_cast<float>(columns * rows - 1);
        Paint(sheet, i % columns * Part, (rows - 1 - i / columns) * Part, Part,
              [=](float x, float y) { return shape(x, y, time); });
    }
    Write(name, sheet);
}

}  // namespace

int main() {
    constexpr int Size = 128;
    const std::pair<const char*, float (*)(float, float)> shapes[] = {
        {"Glow", Glow},   {"Spark", Spark},   {"Star", Star},         {"Ring", Ring},
        {"Slash", Slash}, {"Cracks", Cracks}, {"Vignette", Vignette}, {"Dusk", Dusk}};
    for (auto [name, shape] : shapes) {
        Picture picture(Size, Size);
        Paint(picture, 0, 0, Size, [shape](float x, float y) { return Tone{shape(x, y), 1}; });
        Write(name, picture);
    }
    for (auto [name, sign] : {std::pair{"Chevron", &Chevron}, {"Sight", &Sight}}) {
        Picture picture(2 * Size, 2 * Size);
        Paint(picture, 0, 0, 2 * Size, sign);
        Write(name, picture);
    }
    WriteSheet("Smoke", 8, 8, Smoke);
    WriteSheet("Shard", 8, 2, [](float x, float y, float time) { return Shard(x, y, time * 2); });
}
