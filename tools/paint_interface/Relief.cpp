/*
 * Builds a picture out of layers, at Fineness pixels per unit. Cover lets cairo fill a shape and
 * reads it back as a field of numbers from 0 to 1; DepthInside and Soften derive distances and
 * blurs from such fields. Lay, Blur and Shade turn them into coloured coverage, which Mix blends
 * into `_colours` pixel by pixel. That buffer carries the picture from call to call, so later
 * layers lie on top. Finish reads it out and leaves it unchanged.
 */
#include "Relief.h"

#include <algorithm>
#include <cmath>
#include <limits>

namespace {

// y grows downwards, so a negative y points up, and z points out of the picture.
struct Light {
    // Towards the light, which hangs above and a little to the left.
    Vector3 Way = Vector3{-0.28f, -0.72f, 0.78f}.Normalized();
    // Between the light and the eye.
    Vector3 Half = Vector3{-0.15f, -0.42f, 0.9f}.Normalized();
};

// What polished brass shows of a room: a dark floor, walls, a bright window.
Colour Mirror(float up) {
    struct Stop {
        float At;
        Colour Tint;
    };
    static constexpr Stop Stops[] = {{-1, {0.15f, 0.07f, 0.02f}},    {-0.5f, {0.34f, 0.18f, 0.06f}},
                                     {-0.12f, {0.62f, 0.4f, 0.15f}}, {0.12f, {0.76f, 0.53f, 0.23f}},
                                     {0.45f, {0.95f, 0.77f, 0.41f}}, {0.72f, {1, 0.95f, 0.73f}},
                                     {1.01f, {0.93f, 0.74f, 0.4f}}};
    const Stop* stop = Stops;
    // The bound keeps stop[1] within the table. For 0 this ends at the stops -0.12 and 0.12, which
    // are mixed half and half.
    while (stop + 2 < std::end(Stops) && up > stop[1].At)
        ++stop;
    return Lerp(stop[0].Tint, stop[1].Tint, std::clamp((up - stop[0].At) / (stop[1].At - stop[0].At), 0.f, 1.f));
}

// Squared distances to the nearest zero along one row, after Felzenszwalb and Huttenlocher.
void SpreadDistances(std::vector<float>& row) {
    // Each value stands for a parabola above its place, and the result is the lowest of them at
    // each point. `lowest` lists the parabolas that form this lower edge, `from` where each takes
    // over. (0, 1e9, 1e9, 0) becomes (0, 1, 1, 0). The row must not be empty.
    const int size = static_cast<int>(row.size());
    std::vector<int> lowest(row.size());
    std::vector<float> from(row.size() + 1);
    constexpr float Far = std::numeric_limits<float>::infinity();
    // Where parabola b gets below parabola a: for zeros at 0 and 4 it is 16 / 8 = 2.
    auto meeting = [&](int a, int b) {
        auto fa = static_cast<float>(a), fb = static_cast<float>(b);
        return ((row[static_cast<size_t>(b)] + fb * fb) - (row[static_cast<size_t>(a)] + fa * fa)) / (2 * (fb - fa));
    };
    int last = 0;
    from[0] = -Far;
    from[1] = Far;
    for (int i = 1; i < size; i++) {
        float start = meeting(lowest[static_cast<size_t>(last)], i);
        // A parabola that the new one undercuts from its start is dropped. The first starts at
        // minus infinity, so the loop ends there.
        while (start <= from[static_cast<size_t>(last)])
            start = meeting(lowest[static_cast<size_t>(--last)], i);
        lowest[static_cast<size_t>(++last)] = i;
        from[static_cast<size_t>(last)] = start;
        from[static_cast<size_t>(last) + 1] = Far;
    }
    std::vector<float> spread(row.size());
    for (int i = 0, k = 0; i < size; i++) {
        while (from[static_cast<size_t>(k) + 1] < static_cast<float>(i))
            k++;
        auto away = static_cast<float>(i - lowest[static_cast<size_t>(k)]);
        spread[static_cast<size_t>(i)] = away * away + row[static_cast<size_t>(lowest[static_cast<size_t>(k)])];
    }
    row = std::move(spread);
}

// Calls `change` with each row, then with each column.
template <class Change>
void ForEachLine(std::vector<float>& field, int width, int height, Change change) {
    // Squared distances can be spread in two runs, since the columns add their part to what the
    // rows have found. `change` may replace the vector but must keep its length.
    auto run = [&](int lines, int length, int lineStep, int step) {
        std::vector<float> line(static_cast<size_t>(length));
        for (int i = 0; i < lines; i++) {
            auto at = [&](int j) -> float& { return field[static_cast<size_t>(i * lineStep + j * step)]; };
            for (int j = 0; j < length; j++)
                line[static_cast<size_t>(j)] = at(j);
            change(line);
            for (int j = 0; j < length; j++)
                at(j) = line[static_cast<size_t>(j)];
        }
    };
    run(height, width, width, 1);
    run(width, height, 1, width);
}

}  // namespace

Relief::Relief(float width, float height)
    : _width(static_cast<int>(width * Fineness)),
      _height(static_cast<int>(height * Fineness)),
      _colours(static_cast<size_t>(_width) * static_cast<size_t>(_height), Colour{0, 0, 0, 0}) {}

// ---- Shapes as fields of numbers ----

Relief::Field Relief::Cover(const Shape& shape, float down) const {
    cairo_surface_t* surface = cairo_image_surface_create(CAIRO_FORMAT_A8, _width, _height);
    cairo_t* cairo = cairo_create(surface);
    // Scaled first, so that both the shape and `down` are in units.
    cairo_scale(cairo, Fineness, Fineness);
    cairo_translate(cairo, 0, down);
    cairo_set_line_cap(cairo, CAIRO_LINE_CAP_ROUND);
    cairo_set_line_join(cairo, CAIRO_LINE_JOIN_ROUND);
    shape(cairo);
    cairo_fill(cairo);
    cairo_destroy(cairo);
    cairo_surface_flush(surface);

    Field cover(_colours.size());
    const unsigned char* rows = cairo_image_surface_get_data(surface);
    // Cairo may pad its rows, so they can be longer than `_width`.
    const int stride = cairo_image_surface_get_stride(surface);
    for (int y = 0; y < _height; y++) {
        for (int x = 0; x < _width; x++)
            cover[static_cast<size_t>(y * _width + x)] = static_cast<float>(rows[y * stride + x]) / 255;
    }
    cairo_surface_destroy(surface);
    return cover;
}

Relief::Field Relief::DepthInside(const Field& cover) const {
    // Finite, because infinity minus infinity would spoil the meeting points. Nothing beyond the
    // picture counts as outside, so a shape that runs past the border gets no bevel there.
    constexpr float Deep = 1e9f;
    Field depth(cover.size());
    std::ranges::transform(cover, depth.begin(), [](float part) { return part < 0.5f ? 0 : Deep; });
    ForEachLine(depth, _width, _height, SpreadDistances);
    for (float& one : depth)
        one = std::sqrt(one) / Fineness;
    return depth;
}

// Three passes of means are close to a real blur.
void Relief::Soften(Field& field, float radius) const {
    // Each pass spreads by a third of the radius, and by one pixel at least.
    const int reach = std::max(static_cast<int>(std::lround(radius * Fineness / 3)), 1);
    for (int pass = 0; pass < 3; pass++) {
        ForEachLine(field, _width, _height, [reach](std::vector<float>& line) {
            const int size = static_cast<int>(line.size());
            auto at = [&](int i) { return line[static_cast<size_t>(std::clamp(i, 0, size - 1))]; };
            std::vector<float> soft(line.size());
            double sum = 0;
            for (int i = -reach; i <= reach; i++)
                sum += at(i);
            for (int i = 0; i < size; i++) {
                soft[static_cast<size_t>(i)] = static_cast<float>(sum / (2 * reach + 1));
                // The window slides by one value, so a larger radius costs no more. Results go to
                // `soft`, as `at` still needs the old ones.
                sum += at(i + reach + 1) - at(i - reach);
            }
            line = std::move(soft);
        });
    }
}

// ---- Paint ----

void Relief::Mix(size_t pixel, Colour colour, float cover) {
    // These colours are not multiplied by alpha. A part of 0.5 over an alpha of 0.5 gives 0.75, of
    // which the new colour makes up two thirds. The early return avoids dividing by zero.
    Colour& below = _colours[pixel];
    float part = cover * colour.a, alpha = part + below.a * (1 - part);
    if (alpha <= 0)
        return;
    below = Lerp(below.WithAlpha(1), colour.WithAlpha(1), part / alpha).WithAlpha(alpha);
}

void Relief::Lay(const Shape& shape, const Substance& material, Bevel bevel) {
    static const Light light;
    const Field cover = Cover(shape);
    Field height(cover.size());
    if (bevel.Width > 0) {
        height = DepthInside(cover);
        for (float& one : height) {
            // A quarter of an ellipse, steep at the edge and level from `bevel.Width` inwards.
            // With {5, 4}, a depth of 2.5 gives a height of 3.46.
            float away = 1 - std::min(one / bevel.Width, 1.f);
            one = bevel.Height * std::sqrt(1 - away * away);
        }
        Soften(height, 0.75f);
    }
    std::vector<Colour> tints(cover.size());
    for (int y = 0; y < _height; y++) {
        for (int x = 0; x < _width; x++) {
            auto pixel = static_cast<size_t>(y * _width + x);
            if (cover[pixel] <= 0)
                continue;
            Grain grain = material.At(static_cast<float>(x) / Fineness, static_cast<float>(y) / Fineness);
            tints[pixel] = grain.Tint;
            height[pixel] += grain.Height;
        }
    }

    // Neighbours outside the shape count as level with the pixel itself, or a false cliff would
    // run along the edge.
    auto heightAt = [&](int x, int y, size_t otherwise) {
        bool isInside = x >= 0 && y >= 0 && x < _width && y < _height;
        auto pixel = isInside ? static_cast<size_t>(y * _width + x) : otherwise;
        return height[cover[pixel] > 0 ? pixel : otherwise];
    };
    for (int y = 0; y < _height; y++) {
        for (int x = 0; x < _width; x++) {
            auto pixel = static_cast<size_t>(y * _width + x);
            if (cover[pixel] <= 0)
                continue;
            float slopeX = (heightAt(x + 1, y, pixel) - heightAt(x - 1, y, pixel)) * Fineness / 2;
            float slopeY = (heightAt(x, y + 1, pixel) - heightAt(x, y - 1, pixel)) * Fineness / 2;
            Vector3 normal = Vector3{-slopeX, -slopeY, 1}.Normalized();
            float shine = std::pow(std::max(Dot(normal, light.Half), 0.f), 24.f) * material.Gloss;
            // Taken off again below. As `lit` is 1 on level ground, flat material that is not
            // metal keeps its exact tint.
            float flatShine = std::pow(light.Half.z, 24.f) * material.Gloss;
            float lit = 0.4f + 0.6f * std::max(Dot(normal, light.Way), 0.f) / light.Way.z;
            Colour tint = tints[pixel];
            if (material.IsMetal) {
                // A slope that faces up has a negative y, and so finds the brighter stops.
                Colour mirrored = Mirror(-normal.y * 1.15f - normal.x * 0.3f);
                tint = {tint.r * mirrored.r, tint.g * mirrored.g, tint.b * mirrored.b, tint.a};
                lit = 1;
            }
            float more = shine - flatShine;
            auto channel = [&](float part, float warm) { return std::clamp(part * lit + more * warm, 0.f, 1.f); };
            Mix(pixel, {channel(tint.r, 1), channel(tint.g, 0.9f), channel(tint.b, 0.7f), tint.a}, cover[pixel]);
        }
    }
}

// Not clipped to the shape, so it has to come before the Lay that is to cover it.
void Relief::Blur(const Shape& shape, Colour colour, float radius, float down) {
    Field cover = Cover(shape, down);
    Soften(cover, radius);
    for (size_t i = 0; i < cover.size(); i++)
        Mix(i, colour, cover[i]);
}

// Tints where the shape is not covered by its own softened copy. Moving the copy down bares the
// upper edge, moving it up the lower one, and 0 works all round.
void Relief::Shade(const Shape& shape, Colour colour, float radius, float down) {
    const Field cover = Cover(shape);
    Field dark = Cover(shape, down);
    for (float& part : dark)
        part = 1 - part;
    Soften(dark, radius);
    for (size_t i = 0; i < cover.size(); i++)
        Mix(i, colour, cover[i] * dark[i]);
}

Picture Relief::Finish() const {
    Picture picture(_width, _height);
    auto toByte = [](float part) { return static_cast<uint8_t>(std::lround(255 * std::clamp(part, 0.f, 1.f))); };
    for (int y = 0; y < _height; y++) {
        for (int x = 0; x < _width; x++) {
            const Colour& from = _colours[static_cast<size_t>(y * _width + x)];
            // Painting starts at the top, a Picture at its lowest row.
            uint8_t* to = picture.At(x, _height - 1 - y);
            // Stored multiplied by alpha, as the flag tells Halved: full red at 0.5 becomes 128.
            to[0] = toByte(from.r * from.a);
            to[1] = toByte(from.g * from.a);
            to[2] = toByte(from.b * from.a);
            to[3] = toByte(from.a);
        }
    }
    picture.IsPremultiplied = true;
    return picture.Halved();
}
