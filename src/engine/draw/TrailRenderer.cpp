/*
 * Remembers where the object was and paints that as a ribbon. LateFrame puts new points at the
 * front of the queue and takes expired ones from the back, while WorldBounds and Paint both begin
 * with the object's present position, so the ribbon reaches it between two stored points.
 */
#include "engine/draw/TrailRenderer.h"

#include <algorithm>

#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/draw/BoundsOf.h"
#include "engine/draw/Ribbon.h"

DESCRIBE(TrailRenderer) {
    PROPERTIES(_seconds, _width, _minimumDistance, _startColour, _endColour);
}

void TrailRenderer::Disabled() {
    Renderer::Disabled();
    Clear();
}

void TrailRenderer::LateFrame() {
    Vector3 position = Transform().Position();
    if (_points.empty() || Distance(_points.front().Position, position) >= _minimumDistance)
        _points.push_front({position, GameTime::ExactNow()});
    // Times only fall towards the back, so the loop may stop at the first point that is young
    // enough.
    while (!_points.empty() && GameTime::ExactNow() - _points.back().Time > _seconds)
        _points.pop_back();
}

Bounds TrailRenderer::WorldBounds() const {
    std::vector<Vector3> points{Transform().Position()};
    for (const Point& point : _points)
        points.push_back(point.Position);
    return BoundsOf(points);
}

void TrailRenderer::Paint(DrawList& list, DrawStyle style) {
    if (_points.empty())
        return;
    std::vector<RibbonPoint> points{{Transform().Position(), _width, _startColour}};
    for (const Point& point : _points) {
        const auto passed = static_cast<float>(GameTime::ExactNow() - point.Time);
        // With 0.5 seconds, a point 0.25 old has age 0.5 and half the width. The lower limit
        // avoids dividing by 0.
        const float age = std::min(1.f, passed / std::max(_seconds, 1e-3f));
        points.push_back({point.Position, _width * (1 - age), Lerp(_startColour, _endColour, age)});
    }
    AddRibbon(list, points, style);
}
