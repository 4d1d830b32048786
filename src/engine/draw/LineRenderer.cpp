/*
 * Gives every point of a line its width and colour and leaves the ribbon itself to AddRibbon.
 * Points are kept as they were set and brought into world space only for painting and for the
 * bounds.
 */
#include "engine/draw/LineRenderer.h"

#include "engine/SceneObject.h"
#include "engine/draw/BoundsOf.h"
#include "engine/draw/Ribbon.h"

DESCRIBE(LineRenderer) {
    PROPERTIES(_points, _useWorldSpace, _startWidth, _endWidth, _startColour, _endColour);
}

void LineRenderer::SetPoint(int index, const Vector3& point) {
    if (index >= 0 && index < PointCount())
        _points[static_cast<size_t>(index)] = point;
}

void LineRenderer::SetWidth(float start, float end) {
    _startWidth = start;
    _endWidth = end;
}

void LineRenderer::SetColours(const Colour& start, const Colour& end) {
    _startColour = start;
    _endColour = end;
}

Bounds LineRenderer::WorldBounds() const {
    Bounds bounds = BoundsOf(_points);
    return _useWorldSpace ? bounds : BoundsOf(bounds, Transform().WorldMatrix());
}

void LineRenderer::Paint(DrawList& list, DrawStyle style) {
    std::vector<RibbonPoint> points;
    points.reserve(_points.size());
    for (const Vector3& point : _points) {
        // Runs by the number of the point, not by distance: five points get 0, 0.25, 0.5, 0.75 and
        // 1. The maximum keeps a single point from dividing by zero.
        float t = static_cast<float>(points.size()) / static_cast<float>(std::max<size_t>(1, _points.size() - 1));
        points.push_back({_useWorldSpace ? point : Transform().ToWorld(point), Lerp(_startWidth, _endWidth, t),
                          Lerp(_startColour, _endColour, t)});
    }
    AddRibbon(list, points, style);
}
