#pragma once

#include "engine/ui/Rectangle.h"
#include "engine/ui/UiEvents.h"

// Towards the larger values.
ENUM(SliderDirection, uint8_t, Right, Left, Up, Down);

// The way along which sliders and scrollbars move their parts. 0 is its beginning, 1 its end.
struct Track {
    const Rectangle& Room;
    SliderDirection Direction;

    bool IsHorizontal() const { return Direction <= SliderDirection::Left; }
    bool IsReversed() const { return Direction == SliderDirection::Left || Direction == SliderDirection::Down; }

    // Where the pointer is, also outside of 0 to 1.
    float At(const PointerEvent& event) const;
    // Anchors a part between two points.
    void Place(Rectangle& part, float from, float to) const;
    // 1 or -1 for an arrow key along the track, else 0.
    int StepOf(MoveDirection direction) const;
};
