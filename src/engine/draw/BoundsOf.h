#pragma once

#include <cmath>
#include <span>

#include "base/Math.h"

// The box around a box that is placed somewhere.
inline Bounds BoundsOf(const Bounds& local, const Matrix4& place) {
    const float* m = place.m;
    const Vector3& e = local.Extents;
    return {place.TransformPoint(local.Centre),
            {std::abs(m[0]) * e.x + std::abs(m[4]) * e.y + std::abs(m[8]) * e.z,
             std::abs(m[1]) * e.x + std::abs(m[5]) * e.y + std::abs(m[9]) * e.z,
             std::abs(m[2]) * e.x + std::abs(m[6]) * e.y + std::abs(m[10]) * e.z}};
}

// The box around some points; of no size at the origin without any.
inline Bounds BoundsOf(std::span<const Vector3> points) {
    if (points.empty())
        return {};
    Vector3 low = points.front(), high = low;
    for (const Vector3& point : points) {
        low = {std::fmin(low.x, point.x), std::fmin(low.y, point.y), std::fmin(low.z, point.z)};
        high = {std::fmax(high.x, point.x), std::fmax(high.y, point.y), std::fmax(high.z, point.z)};
    }
    return {(low + high) / 2, (high - low) / 2};
}
