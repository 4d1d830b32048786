/*
 * Turns a line of points into a flat band of triangles that faces the viewer, and hands it to the
 * draw list in one piece.
 */
#include "engine/draw/Ribbon.h"

#include <algorithm>
#include <vector>

#include "engine/Transform.h"
#include "engine/draw/Camera.h"
#include "engine/draw/Mesh.h"

// Not normalized. An orthographic camera sees all points from the same direction, a perspective
// one each point from another.
static Vector3 TowardsViewer(const DrawList& list, const Vector3& point) {
    const Camera* camera = list.ForCamera();
    if (!camera)
        return {0, 0, -1};
    return camera->IsOrthographic() ? -camera->Transform().Forward() : camera->Transform().Position() - point;
}

void AddRibbon(DrawList& list, std::span<const RibbonPoint> points, const DrawStyle& style) {
    // Each point makes two vertices, and 60000 still fit the 16-bit indices. Points beyond that
    // are left out.
    constexpr size_t MostPoints = 30000;
    points = points.first(std::min(points.size(), MostPoints));
    if (points.size() < 2)
        return;
    // The whole length must be known before the first `u`. Points at 0, 1 and 4 get 0, 0.25 and 1.
    float length = 0, along = 0;
    for (size_t i = 1; i < points.size(); ++i)
        length += Distance(points[i - 1].Position, points[i].Position);

    std::vector<MeshVertex> vertices;
    std::vector<uint16_t> triangles;
    for (size_t i = 0; i < points.size(); ++i) {
        const RibbonPoint& point = points[i];
        if (i > 0)
            along += Distance(points[i - 1].Position, point.Position);
        // Runs from the previous point to the next, so the band bends evenly at corners. The two
        // ends use their only neighbour.
        Vector3 direction = points[std::min(i + 1, points.size() - 1)].Position - points[i > 0 ? i - 1 : 0].Position;
        Vector3 side = Cross(TowardsViewer(list, point.Position), direction).Normalized() * (point.Width / 2);
        float u = length > 0 ? along / length : 0;
        vertices.push_back({point.Position - side, {u, 0}, point.Tint});
        vertices.push_back({point.Position + side, {u, 1}, point.Tint});
        if (i > 0) {
            auto last = static_cast<uint16_t>(2 * i);
            auto at = [&](int offset) { return static_cast<uint16_t>(last + offset); };
            // Two triangles join this pair of vertices to the one before: for `i` = 1 they are 0,
            // 1, 3 and 0, 3, 2.
            triangles.insert(triangles.end(), {at(-2), at(-1), at(1), at(-2), at(1), at(0)});
        }
    }
    list.Add(vertices, triangles, style);
}
