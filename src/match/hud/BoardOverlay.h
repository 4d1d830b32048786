#pragma once

#include "base/Math.h"
#include "engine/Component.h"

// Lays a part of the canvas onto the board, so that what is below it stays at its place on screens of any shape. Its
// origin is the board's.
class BoardOverlay : public Component {
    DESCRIBED(BoardOverlay, Component)

public:
    // Where a point of the board lies among its children.
    Vector2 PlaceOf(const Vector3& point) const { return Vector2(point.x, point.z) * UnitsPerBoardUnit; }

private:
    // How many units of the canvas stand for one of the board.
    static constexpr float UnitsPerBoardUnit = 40;

    void Enabled() override { Follow(); }
    void LateFrame() override { Follow(); }
    void Follow();

    // On the canvas: the board's origin, and the length of one of its units.
    Vector3 _shownAt;
};
