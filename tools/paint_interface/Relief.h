#pragma once

#include <cairo.h>

#include <functional>
#include <vector>

#include "base/Math.h"
#include "engine/draw/Picture.h"

// Colour and height of a material at a place, before light falls on it.
struct Grain {
    Colour Tint;
    float Height = 0;
};

struct Substance {
    std::function<Grain(float x, float y)> At;
    // 0 = dull, 1 = lacquered.
    float Gloss = 0;
    // Mirrors a warm room instead of having a colour of its own.
    bool IsMetal = false;
};

// How the surface leaves the edge of a shape: over so many units it rises, or sinks when the height is below 0.
struct Bevel {
    float Width = 0;
    float Height = 0;
};

// A picture made of shapes that lie on each other, lit from above. Lengths are in units of the canvas, y goes down.
class Relief {
public:
    using Shape = std::function<void(cairo_t* path)>;

    Relief(float width, float height);

    void Lay(const Shape& shape, const Substance& material, Bevel bevel = {});
    // A soft copy of the shape, outside of it when it is a glow or the shadow that it throws.
    void Blur(const Shape& shape, Colour colour, float radius, float down = 0);
    // The same inside the shape: what its edge throws into a hollow.
    void Shade(const Shape& shape, Colour colour, float radius, float down = 0);

    // Two pixels a unit.
    Picture Finish() const;
    static constexpr int PixelsPerUnit = 2;

private:
    using Field = std::vector<float>;

    Field Cover(const Shape& shape, float down = 0) const;
    Field DepthInside(const Field& cover) const;
    void Soften(Field& field, float radius) const;
    void Mix(size_t pixel, Colour colour, float cover);

    // Painted finer than shown, for smooth edges.
    static constexpr int Fineness = 2 * PixelsPerUnit;
    int _width;
    int _height;
    std::vector<Colour> _colours;
};
