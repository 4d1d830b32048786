/*
 * Cuts convex polygons against the four edges of each clip area and fades them near edges that ask
 * for it. `Clip` does the cutting, one edge after another, on a growing list of pieces; `IsWhole`
 * and `IsClippedAway` answer from the corners alone whether cutting is needed. All three take
 * their edges from `EdgesOf` and measure sides by dot products.
 */
#include "engine/draw/Clipping.h"

#include <algorithm>
#include <cmath>

namespace {

using Polygon = std::vector<DrawVertex>;

uint8_t Mix(uint8_t a, uint8_t b, float t) {
    return static_cast<uint8_t>(std::lround(a + (b - a) * t));
}

DrawVertex Between(const DrawVertex& a, const DrawVertex& b, float t) {
    // `Page` and `PictureNumber` stay those of `a`, so all corners of a polygon must share them.
    DrawVertex vertex = a;
    vertex.Position += (b.Position - a.Position) * t;
    vertex.Point += (b.Point - a.Point) * t;
    for (int c = 0; c < 4; ++c)
        vertex.Tint[c] = Mix(a.Tint[c], b.Tint[c], t);
    return vertex;
}

// An edge of an area, and the direction from it into the area.
struct Edge {
    // `Inwards` is not of length 1 but spans the whole area, so `Fade` is a fraction: 0.1 of an
    // area 200 wide fades over 20.
    Vector3 Point, Inwards;
    float Fade = 0;
};

std::array<Edge, 4> EdgesOf(const ClipArea& area) {
    const auto& corners = area.Corners;
    Vector3 right = corners[3] - corners[0], up = corners[1] - corners[0];
    const auto& fades = area.Fades;
    return {Edge{corners[0], right, fades[0]}, Edge{corners[3], -right, fades[1]}, Edge{corners[0], up, fades[2]},
            Edge{corners[1], -up, fades[3]}};
}

// What lies on the inner side of one edge.
Polygon Cut(const Polygon& polygon, const Edge& edge) {
    Polygon inside;
    inside.reserve(polygon.size() + 1);
    for (size_t i = 0; i < polygon.size(); ++i) {
        const DrawVertex &from = polygon[i], &to = polygon[(i + 1) % polygon.size()];
        float start = Dot(from.Position - edge.Point, edge.Inwards), end = Dot(to.Position - edge.Point, edge.Inwards);
        if (start >= 0)
            inside.push_back(from);
        // The signs differ, so the divisor is never 0. With start 3 and end -1 the new corner lies
        // at 3 / 4 of the way.
        if ((start >= 0) != (end >= 0))
            inside.push_back(Between(from, to, start / (start - end)));
    }
    return inside;
}

// Splits off what lies near an edge, and makes it the fainter the nearer it is.
void FadeOut(std::vector<Polygon>& pieces, const Edge& edge) {
    const Vector3 fade = edge.Inwards * edge.Fade, start = edge.Point + fade;
    // The count is taken first, so that faint pieces appended here are not faded twice by the same
    // edge.
    for (size_t i = 0, count = pieces.size(); i < count; ++i) {
        Polygon faint = Cut(pieces[i], {start, -fade});
        if (faint.empty())
            continue;
        for (DrawVertex& vertex : faint) {
            // 0 at the edge, 1 where the band ends. In a band 20 wide, a corner 5 from the edge
            // gets 0.25, and a tint of 200 becomes 50. Alpha shrinks along with the colours, as
            // they are multiplied by it.
            const float strength = std::clamp(Dot(vertex.Position - edge.Point, fade) / Dot(fade, fade), 0.f, 1.f);
            for (uint8_t& part : vertex.Tint)
                part = Mix(0, part, strength);
        }
        pieces[i] = Cut(pieces[i], {start, fade});
        pieces.push_back(std::move(faint));
    }
}

}  // namespace

std::vector<Polygon> Clip(std::span<const DrawVertex> polygon, std::span<const ClipArea> areas) {
    std::vector<Polygon> pieces{Polygon(polygon.begin(), polygon.end())};
    for (const ClipArea& area : areas) {
        for (const Edge& edge : EdgesOf(area)) {
            for (Polygon& piece : pieces)
                piece = Cut(piece, edge);
            // Later edges also split the faint pieces, so strengths multiply where two bands
            // overlap: 0.5 and 0.5 leave 0.25.
            if (edge.Fade > 0)
                FadeOut(pieces, edge);
        }
    }
    return pieces;
}

bool IsWhole(std::span<const DrawVertex> polygon, std::span<const ClipArea> areas) {
    return std::ranges::all_of(areas, [&](const ClipArea& area) {
        return std::ranges::all_of(EdgesOf(area), [&](const Edge& edge) {
            const Vector3 start = edge.Point + edge.Inwards * edge.Fade;
            return std::ranges::all_of(
                polygon, [&](const DrawVertex& corner) { return Dot(corner.Position - start, edge.Inwards) >= 0; });
        });
    });
}

bool IsClippedAway(std::span<const Vector3> corners, std::span<const ClipArea> areas) {
    for (const ClipArea& area : areas) {
        for (const Edge& edge : EdgesOf(area)) {
            // All corners must lie beyond the same edge. A polygon that passes a corner of the
            // area diagonally may get false although nothing of it is left.
            if (std::ranges::all_of(corners,
                                    [&](const Vector3& corner) { return Dot(corner - edge.Point, edge.Inwards) <= 0; }))
                return true;
        }
    }
    return false;
}
