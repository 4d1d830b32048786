/*
 * Turns anchors into a chain of short straight steps, each with its distance from the start, and
 * looks places up by that distance, which gives the even speed. Length, position and direction all
 * go through Steps(), which rebuilds the chain when an anchor has moved. A follower takes its
 * position and direction from there in each late frame.
 */
#include "engine/motion/Path.h"

#include <algorithm>
#include <cmath>

#include "engine/SceneObject.h"

DESCRIBE(PathAnchor) {}
DESCRIBE(Path) {}
DESCRIBE(PathFollower) {
    PROPERTIES(_path, _place, _facesAhead);
}

// Between b and c on a curve through all four: a centripetal Catmull-Rom spline, which makes neither loops nor corners.
static Vector3 OnCurve(const Vector3& a, const Vector3& b, const Vector3& c, const Vector3& d, float t) {
    // The lower limit keeps the divisions below from dividing by 0 when two anchors coincide.
    auto gap = [](const Vector3& from, const Vector3& to) { return std::max(std::sqrt(Distance(from, to)), 1e-3f); };
    float before = gap(a, b), here = gap(b, c), after = gap(c, d);
    // How fast it passes b and c, for this piece.
    Vector3 start = ((b - a) / before - (c - a) / (before + here) + (c - b) / here) * here;
    Vector3 end = ((c - b) / here - (d - b) / (here + after) + (d - c) / after) * here;
    Vector3 way = c - b;
    // At t = 0 this is b; at t = 1 the terms add up to `way`, which gives c, so neighbouring
    // pieces meet.
    return b + (start + (way * 3 - start * 2 - end + (start + end - way * 2) * t) * t) * t;
}

std::vector<Ref<PathAnchor>> Path::Anchors() const {
    return Object().GetComponentsInChildren<PathAnchor>();
}

const std::vector<Path::Step>& Path::Steps() const {
    std::vector<Vector3> through;
    for (const auto& anchor : Anchors())
        through.push_back(anchor->Transform().Position());
    // Without anchors nothing is reused, since the path's own position may have changed.
    if (!through.empty() && through == _anchorPositions)
        return _steps;
    _anchorPositions = std::move(through);
    if (_anchorPositions.empty())
        _steps = {{Transform().Position()}};
    else
        _steps = {{_anchorPositions.front()}};

    constexpr int StepsBetweenAnchors = 24;
    for (size_t i = 1; i < _anchorPositions.size(); i++) {
        const Vector3 &from = _anchorPositions[i - 1], &to = _anchorPositions[i];
        // The curve runs straight into its ends.
        Vector3 before = i > 1 ? _anchorPositions[i - 2] : from * 2 - to;
        Vector3 after = i + 1 < _anchorPositions.size() ? _anchorPositions[i + 1] : to * 2 - from;
        for (int step = 1; step <= StepsBetweenAnchors; step++) {
            Vector3 position = step == StepsBetweenAnchors
                                   ? to
                                   : OnCurve(before, from, to, after, static_cast<float>(step) / StepsBetweenAnchors);
            _steps.push_back({position, _steps.back().Distance + Distance(_steps.back().Position, position)});
        }
    }
    return _steps;
}

float Path::Length() const {
    return Steps().back().Distance;
}

Vector3 Path::PositionAt(float place) const {
    const auto& steps = Steps();
    float distance = std::clamp(place, 0.f, 1.f) * steps.back().Distance;
    // The first step at or beyond the distance. The one before it is truly nearer, so the division
    // below is never by 0, even where anchors coincide. With steps at 0, 2 and 4, a distance of 3
    // lies halfway between the last two.
    auto next = std::ranges::lower_bound(steps, distance, {}, &Step::Distance);
    if (next == steps.begin())
        return place < 1 ? steps.front().Position : steps.back().Position;
    const Step &from = *std::prev(next), &to = *next;
    return Lerp(from.Position, to.Position, (distance - from.Distance) / (to.Distance - from.Distance));
}

Vector3 Path::DirectionAt(float place) const {
    constexpr float Near = 0.01f;
    // Compares the places 0.01 before and after; at the ends the pair moves inwards, so that place
    // 1 compares 0.98 with 1.
    float from = std::clamp(place - Near, 0.f, 1 - 2 * Near);
    return (PositionAt(from + 2 * Near) - PositionAt(from)).Normalized();
}

void PathFollower::Created() {
    if (!_path)
        _path = Object().GetComponentInParents<Path>(Inactive::Include);
}

// Each frame, because the anchors may move, too.
void PathFollower::LateFrame() {
    if (!_path)
        return;
    Transform().SetPosition(_path->PositionAt(_place));
    Vector3 ahead = _path->DirectionAt(_place);
    if (_facesAhead && ahead != Vector3::Zero)
        Transform().SetRotation(Quaternion::LookRotation(ahead));
}
