#pragma once

#include <vector>

#include "engine/draw/Renderer.h"

// A ribbon through points, always turned to the camera. Its texture runs once along the whole line.
class LineRenderer : public Renderer {
    DESCRIBED(LineRenderer, Renderer)

public:
    int PointCount() const { return static_cast<int>(_points.size()); }
    void SetPointCount(int count) { _points.resize(count > 0 ? count : 0); }
    const std::vector<Vector3>& Points() const { return _points; }
    void SetPoints(std::vector<Vector3> points) { _points = std::move(points); }
    // Out of range: nothing.
    void SetPoint(int index, const Vector3& point);

    void SetWidth(float start, float end);
    void SetColours(const Colour& start, const Colour& end);

    Bounds WorldBounds() const override;

private:
    void Paint(DrawList& list, DrawStyle style) override;
    Vector3 SortedAt() const override { return WorldBounds().Centre; }

    std::vector<Vector3> _points;
    bool _useWorldSpace = true;
    float _startWidth = 0.1f;
    float _endWidth = 0.1f;
    Colour _startColour;
    Colour _endColour;
};
