#pragma once

#include <deque>

#include "engine/draw/Renderer.h"

// The way that its object has come during the last moments, thinning out towards the oldest point.
class TrailRenderer : public Renderer {
    DESCRIBED(TrailRenderer, Renderer)

public:
    void Clear() { _points.clear(); }

    Bounds WorldBounds() const override;

protected:
    void Disabled() override;
    void LateFrame() override;
    void Paint(DrawList& list, DrawStyle style) override;

private:
    struct Point {
        Vector3 Position;
        double Time;
    };

    float _seconds = 0.5f;
    float _width = 0.1f;
    float _minimumDistance = 0.05f;
    Colour _startColour;
    Colour _endColour{1, 1, 1, 0};

    // The newest first.
    std::deque<Point> _points;
};
