#pragma once

class DrawList;
struct DrawStyle;

// A component that its canvas draws, in the order of the tree.
class CanvasPart {
public:
    virtual ~CanvasPart() = default;
    // `style` has the clip areas and the distance, `alpha` is that of the canvas groups above.
    virtual void DrawOn(DrawList& list, DrawStyle style, float alpha) = 0;
};
