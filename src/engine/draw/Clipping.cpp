#include "engine/draw/Clipping.h"

#include <algorithm>
#include <cmath>

namespace {

uint8_t Mix(uint8_t a, uint8_t b, float t) {
    return static_cast<uint8_t>(std::lround(a + (b - a) * t));
}

DrawVertex Between(const DrawVertex& a, const DrawVertex& b, float t) {
    DrawVertex vertex = a;
    vertex.Position += (b.Position - a.Position) * t;
    vertex.Point += (b.Point - a.Point) * t;
    for (int c = 0; c < 4; ++c)
        vertex.Tint[c] = Mix(a.Tint[c], b.Tint[c], t);
    return vertex;
}

// An edge of an area, and the direction from it into the area.
struct Edge {
    Vector3 Point, Inwards;
};

std::array<Edge, 4> EdgesOf(const ClipArea& area) {
    const auto& corners = area.Corners;
    Vector3 right = corners[3] - corners[0], up = corners[1] - corners[0];
    return {Edge{corners[0], right}, Edge{corners[3], -right}, Edge{corners[0], up}, Edge{corners[1], -up}};
}

// What lies on the inner side of one edge.
std::vector<DrawVertex> Cut(const std::vector<DrawVertex>& polygon, const Edge& edge) {
    std::vector<DrawVertex> inside;
    inside.reserve(polygon.size() + 1);
    for (size_t i = 0; i < polygon.size(); ++i) {
        const DrawVertex &from = polygon[i], &to = polygon[(i + 1) % polygon.size()];
        float start = Dot(from.Position - edge.Point, edge.Inwards), end = Dot(to.Position - edge.Point, edge.Inwards);
        if (start >= 0)
            inside.push_back(from);
        if ((start >= 0) != (end >= 0))
            inside.push_back(Between(from, to, start / (start - end)));
    }
    return inside;
}

}  // namespace

std::vector<DrawVertex> Clip(std::span<const DrawVertex> polygon, std::span<const ClipArea> areas) {
    std::vector<DrawVertex> left(polygon.begin(), polygon.end());
    for (const ClipArea& area : areas) {
        for (const Edge& edge : EdgesOf(area))
            left = Cut(left, edge);
    }
    return left;
}

bool IsClippedAway(std::span<const Vector3> corners, std::span<const ClipArea> areas) {
    for (const ClipArea& area : areas) {
        for (const Edge& edge : EdgesOf(area)) {
            if (std::all_of(corners.begin(), corners.end(),
                            [&](const Vector3& corner) { return Dot(corner - edge.Point, edge.Inwards) <= 0; }))
                return true;
        }
    }
    return false;
}
