/*
 * Builds meshes in code: a unit square, upright or on the ground, and rectangles with rounded
 * corners. The two squares are made at the first call and then shared, while each rounded
 * rectangle is new. The rounded shape is a fan of triangles around its middle, spread over the
 * points of RoundedOutline.
 */
#include "engine/draw/Mesh.h"

#include <algorithm>
#include <numbers>

#include "engine/draw/BoundsOf.h"

DESCRIBE(Mesh) {}

Mesh::Mesh(std::vector<MeshVertex> vertices, std::vector<uint16_t> triangles)
    : _vertices(std::move(vertices)), _triangles(std::move(triangles)) {
    std::vector<Vector3> points;
    points.reserve(_vertices.size());
    for (const MeshVertex& vertex : _vertices)
        points.push_back(vertex.Position);
    // Computed once, from the vertices as they were given.
    _bounds = BoundsOf(points);
}

// `up` is where the upper edge lies.
static Asset<Mesh> MakeSquare(const Vector3& up, const Vector3& normal) {
    std::vector<MeshVertex> vertices;
    // Clockwise from the lower left corner. With `up` = (0, 1, 0), the point (0, 1) lands at
    // (-0.5, 0.5, 0).
    for (Vector2 point : {Vector2{0, 0}, Vector2{0, 1}, Vector2{1, 1}, Vector2{1, 0}})
        vertices.push_back({Vector3(point.x - 0.5f, 0) + up * (point.y - 0.5f), point, {}, normal});
    return Make<Mesh>(std::move(vertices), std::vector<uint16_t>{0, 1, 2, 0, 2, 3});
}

const Asset<Mesh>& Mesh::Quad() {
    static const Asset<Mesh> quad = MakeSquare({0, 1, 0}, {0, 0, -1});
    return quad;
}

const Asset<Mesh>& Mesh::Ground() {
    static const Asset<Mesh> ground = MakeSquare({0, 0, 1}, {0, 1, 0});
    return ground;
}

std::vector<Vector2> Mesh::RoundedOutline(Vector2 size, float radius, int stepsACorner) {
    constexpr float Quarter = std::numbers::pi_v<float> / 2;
    // Keeps the corners from overlapping: a size of 2 by 1 with radius 3 gets 0.5. Negative radii
    // become 0.
    radius = std::max(0.f, std::min({radius, size.x / 2, size.y / 2}));
    std::vector<Vector2> outline;
    for (int corner = 0; corner < 4; ++corner) {
        Vector2 centre{(corner == 1 || corner == 2 ? -1.f : 1.f) * (size.x / 2 - radius),
                       (corner >= 2 ? -1.f : 1.f) * (size.y / 2 - radius)};
        for (int step = 0; step <= stepsACorner; ++step) {
            // Corner 1 covers 90 to 180 degrees. `stepsACorner` divides here, so it must be at
            // least 1.
            float angle = (static_cast<float>(corner) + static_cast<float>(step) / stepsACorner) * Quarter;
            outline.push_back(centre + Vector2{std::cos(angle), std::sin(angle)} * radius);
        }
    }
    return outline;
}

Asset<Mesh> Mesh::RoundedRectangle(Vector2 size, float radius) {
    constexpr int StepsACorner = 6;
    std::vector<MeshVertex> vertices{{{}, {0.5f, 0.5f}}};
    for (Vector2 point : RoundedOutline(size, radius, StepsACorner))
        vertices.push_back({Vector3(point), {point.x / size.x + 0.5f, point.y / size.y + 0.5f}});
    std::vector<uint16_t> triangles;
    auto count = static_cast<uint16_t>(vertices.size());
    // Vertex 0 is the middle. Six steps give 4 * 7 = 28 edge points; the last triangle goes back
    // to point 1 and closes the ring.
    for (uint16_t i = 1; i < count; ++i)
        triangles.insert(triangles.end(), {uint16_t{0}, i, static_cast<uint16_t>(i + 1 < count ? i + 1 : 1)});
    return Make<Mesh>(std::move(vertices), std::move(triangles));
}
