/*
 * Builds one mesh out of simple parts: blocks, pillows and turned shapes. Each part first becomes
 * a stack of rings with equally many points, in its own space. Skin then joins neighbouring rings
 * with faces, decides which edges look round, and turns and moves the points to their place. The
 * parts add to the same lists of vertices and triangles, so the limit of 16-bit indices applies to
 * the whole solid.
 */
#include "engine/draw/Solids.h"

#include <algorithm>
#include <numbers>
#include <stdexcept>

#include "base/Fields.h"
#include "engine/draw/BoundsOf.h"

DESCRIBE(SolidPart, shape, size, radius, bevel, profile, sides, folds, position, rotation, colour);

namespace {

constexpr float Quarter = std::numbers::pi_v<float> / 2;

// Closed rings of equally many points, from the bottom of a part to its top.
using Ring = std::vector<Vector3>;
using Rings = std::vector<Ring>;

// The number of points must depend only on stepsACorner, not on size or radius, since Skin joins
// points of equal index.
Ring RoundedRing(Vector2 size, float radius, float height, int stepsACorner) {
    Ring ring;
    for (Vector2 point : Mesh::RoundedOutline(size, radius, stepsACorner))
        ring.push_back({point.x, height, point.y});
    return ring;
}

Rings BlockRings(const SolidPart& part) {
    Vector3 half = part.size / 2;
    // A bevel can't reach past the middle of the block: with a size of {2, 1, 4}, 0.8 becomes 0.5.
    float bevel = std::min({part.bevel, half.x, half.y, half.z});
    int cornerSteps = part.radius > 0 ? 4 : 1;
    int bevelSteps = bevel > 0 ? 3 : 0;
    // A ring without size is a single point repeated; joined to the next ring, it closes the
    // bottom. The last ring does the same for the top.
    Rings rings{RoundedRing({}, 0, -half.y, cornerSteps)};
    for (float side : {-1.f, 1.f}) {
        for (int step = 0; step <= bevelSteps; ++step) {
            // The angle falls from 90 to 0 degrees at the bottom and rises again at the top. With
            // a half height of 0.5 and a bevel of 0.1, the rings go from -0.5 to -0.4, then from
            // 0.4 to 0.5. Without a bevel there is one ring a side at angle 0, and max avoids
            // dividing 0 by 0.
            float angle = Quarter * static_cast<float>(side < 0 ? bevelSteps - step : step) / std::max(bevelSteps, 1);
            float inset = bevel * (1 - std::cos(angle));
            float height = side * (half.y - bevel + bevel * std::sin(angle));
            Vector2 size = 2 * Vector2{half.x - inset, half.z - inset};
            rings.push_back(RoundedRing(size, part.radius - inset, height, cornerSteps));
        }
    }
    rings.push_back(RoundedRing({}, 0, half.y, cornerSteps));
    return rings;
}

Rings PillowRings(const SolidPart& part) {
    // x is the share of the half width, y that of the half height, from bottom to top.
    constexpr Vector2 Profile[] = {{0, -1},       {0.7f, -0.85f}, {0.93f, -0.2f}, {1, 0}, {0.93f, 0.1f},
                                   {0.86f, 0.5f}, {0.74f, 0.82f}, {0.5f, 0.97f},  {0, 1}};
    Vector3 half = part.size / 2;
    Rings rings;
    for (Vector2 point : Profile) {
        // The narrower a ring, the larger its radius: with a half width of 2, the ring at 0.5 gets
        // 1 more than the part's own radius, the widest ring nothing.
        float radius = (1 - point.x) * half.x + part.radius;
        rings.push_back(RoundedRing(2 * point.x * Vector2{half.x, half.z}, radius, half.y * point.y, 4));
    }
    return rings;
}

Rings TurnedRings(const SolidPart& part) {
    // One point would give a single ring and thus no face, and fewer than three sides enclose
    // nothing.
    if (part.profile.size() < 2 || part.sides < 3 || part.sides > 256)
        throw std::runtime_error("has a turned part without a profile of two points and 3 to 256 sides");
    Rings rings;
    for (Vector2 point : part.profile) {
        Ring& ring = rings.emplace_back();
        for (int side = 0; side < part.sides; ++side) {
            float angle = 4 * Quarter * static_cast<float>(side) / static_cast<float>(part.sides);
            // In a profile, x is the distance from the axis and y the height. Each third side is
            // drawn in: folds of 0.1 leave it 0.9 of the radius.
            float radius = point.x * (side % 3 == 0 ? 1 - part.folds : 1);
            ring.push_back(Vector3{radius * std::cos(angle), point.y, radius * std::sin(angle)}.ScaledBy(part.size));
        }
    }
    return rings;
}

// Covers rings with faces. Edges between faces that lean less than 40 degrees against each other look round.
class Skin {
public:
    // Keeps a reference to the part, which must outlive the skin. _columns and _known are computed
    // from _rings, so _rings has to stay declared before them.
    Skin(const SolidPart& part, Rings rings)
        : _part(part), _rings(std::move(rings)), _columns(std::ssize(_rings[0])), _known(_rings.size() * _columns) {
        Ring all;
        for (const Ring& ring : _rings)
            all.insert(all.end(), ring.begin(), ring.end());
        _extents = BoundsOf(all).Extents;
    }

    void AddTo(std::vector<MeshVertex>& vertices, std::vector<uint16_t>& triangles) {
        for (int row = 0; row + 1 < std::ssize(_rings); ++row) {
            for (int column = 0; column < _columns; ++column) {
                Vector3 facing = Facing(row, column);
                // Such a face would show nothing and has no direction for a normal.
                if (facing == Vector3::Zero)
                    continue;
                auto corner = [&](int up, int on) { return Corner(row + up, column + on, facing, vertices); };
                // Goes up, across and down again, so both triangles turn the same way. Where one
                // ring is a single point, one of the two has no area.
                uint16_t a = corner(0, 0), b = corner(1, 0), c = corner(1, 1), d = corner(0, 1);
                triangles.insert(triangles.end(), {a, b, c, a, c, d});
            }
        }
    }

private:
    // Closes the ring: with 12 columns, -1 becomes 11 and 12 becomes 0.
    int Wrapped(int column) const { return (column + _columns) % _columns; }
    const Vector3& At(int row, int column) const { return _rings[row][Wrapped(column)]; }

    // Zero for a face without an area, or beyond the last ring.
    Vector3 Facing(int row, int column) const {
        if (row < 0 || row + 1 >= std::ssize(_rings))
            return {};
        // Uses the diagonals, because an edge has no length where a ring shrinks to a point, while
        // the diagonals still span the face.
        Vector3 rising = (At(row + 1, column) - At(row, column + 1)).Normalized();
        Vector3 crossing = (At(row + 1, column + 1) - At(row, column)).Normalized();
        return Cross(rising, crossing).Normalized();
    }

    Vector3 NormalAt(int row, int column, const Vector3& facing) const {
        constexpr float Cosine40 = 0.766f;
        // With so few columns the sides stay flat, whatever the angle between them.
        if (_columns <= 8)
            return facing;
        Vector3 sum;
        // Adds up the four faces that meet at this point. One leaning 30 degrees (0.866) counts,
        // one at 45 (0.707) doesn't. The face itself is among them, so the sum isn't zero.
        for (int down : {0, 1}) {
            for (int back : {0, 1}) {
                Vector3 other = Facing(row - down, column - back);
                if (Dot(other, facing) > Cosine40)
                    sum += other;
            }
        }
        return sum.Normalized();
    }

    uint16_t Corner(int row, int column, const Vector3& facing, std::vector<MeshVertex>& vertices) {
        Quaternion turn = Quaternion::Euler(_part.rotation);
        Vector3 normal = turn * NormalAt(row, column, facing);
        std::vector<uint16_t>& known = _known[row * _columns + Wrapped(column)];
        // Faces that agree on the normal share a vertex; at a sharp edge the same point gets one
        // for each normal.
        for (uint16_t index : known) {
            if (vertices[index].Normal == normal)
                return index;
        }
        // Checked before adding: index 65535 is the last that fits.
        if (vertices.size() > 0xFFFF)
            throw std::runtime_error("has more than 65536 corners");
        const Vector3& point = At(row, column);
        // Lays the texture on from above, 0 to 1 across the part's extents. It uses the point
        // before turning, so the picture turns with the part.
        Vector2 texturePoint{0.5f + point.x / (2 * _extents.x), 0.5f + point.z / (2 * _extents.z)};
        vertices.push_back({_part.position + turn * point, texturePoint, _part.colour, normal});
        return known.emplace_back(static_cast<uint16_t>(vertices.size() - 1));
    }

    const SolidPart& _part;
    Rings _rings;
    int _columns;
    Vector3 _extents;
    // The vertices that stand at each point of the rings.
    std::vector<std::vector<uint16_t>> _known;
};

}  // namespace

Ptr<Mesh> MakeSolid(std::span<const SolidPart> parts) {
    std::vector<MeshVertex> vertices;
    std::vector<uint16_t> triangles;
    for (const SolidPart& part : parts) {
        Rings rings = part.shape == SolidShape::Block    ? BlockRings(part)
                      : part.shape == SolidShape::Pillow ? PillowRings(part)
                                                         : TurnedRings(part);
        // Each part has its own Skin, so vertices are never shared between parts, even where these
        // touch.
        Skin(part, std::move(rings)).AddTo(vertices, triangles);
    }
    return Make<Mesh>(std::move(vertices), std::move(triangles));
}
