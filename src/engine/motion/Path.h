#pragma once

#include <vector>

#include "engine/Component.h"

// A point that a path leads through. Stands on an object below the path's, and may be moved at any time.
class PathAnchor : public Component {
    DESCRIBED(PathAnchor, Component)
};

// A smooth way through the active anchors below its object, in their order. Places on it go from 0 at the first anchor
// to 1 at the last one, at even speed.
class Path : public Component {
    DESCRIBED(Path, Component)

public:
    std::vector<Ref<PathAnchor>> Anchors() const;

    // In the world. Without anchors: where the path itself is.
    Vector3 PositionAt(float place) const;
    // Towards the end; of length 1, or 0 when all anchors lie in one place.
    Vector3 DirectionAt(float place) const;
    float Length() const;

private:
    struct Step {
        Vector3 Position;
        float Distance = 0;
    };

    const std::vector<Step>& Steps() const;

    mutable std::vector<Vector3> _anchorPositions;
    mutable std::vector<Step> _steps;
};

// Keeps its object on a path: the nearest one above it unless another is set. Timelines and clips move it by the field
// `place`.
class PathFollower : public Component {
    DESCRIBED(PathFollower, Component)

public:
    float Place() const { return _place; }
    void SetPlace(float place) { _place = place; }

private:
    void Created() override;
    void LateFrame() override;

    Ref<Path> _path;
    float _place = 0;
    bool _facesAhead = false;
};
