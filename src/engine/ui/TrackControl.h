#pragma once

#include "engine/ui/Selectable.h"

// Towards the larger values.
ENUM(SliderDirection, uint8_t, Right, Left, Up, Down);

// Base of sliders and scrollbars: a handle that the player moves along a track. 0 is the beginning of the track, 1 its
// end.
class TrackControl : public Selectable, public PrepareDragHandler, public DragHandler {
    DESCRIBED(TrackControl, Selectable)

public:
    void OnPointerDown(PointerEvent& event) override;
    void OnPrepareDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnMove(MoveEvent& event) override;

protected:
    explicit TrackControl(SliderDirection direction) : _direction(direction) {}
    void Enabled() override;
    void FieldsWritten() override;

    // Where the handle begins, and which part of the track it covers.
    virtual float HandleStart() const = 0;
    virtual float HandleSize() const = 0;
    // The player brought the handle here, perhaps beyond the ends.
    virtual void MoveHandleTo(float start) = 0;
    // An arrow key was pressed: 1 or -1.
    virtual void Step(int step) = 0;
    virtual void ShowValue();
    // Its parent is the track.
    virtual const Ref<::Rectangle>& MovingPart() const { return _handle; }

    // Anchors a part between two points of the track.
    void Place(::Rectangle& part, float from, float to) const;
    // In units.
    float TrackLength() const;

    Ref<::Rectangle> _handle;

private:
    const ::Rectangle& Track() const;
    bool IsHorizontal() const { return _direction <= SliderDirection::Left; }
    bool IsReversed() const { return _direction == SliderDirection::Left || _direction == SliderDirection::Down; }
    // Where the pointer is, also outside of 0 to 1.
    float PlaceOf(const PointerEvent& event) const;
    int StepOf(MoveDirection direction) const;

    SliderDirection _direction;
    // From the handle's start to where it was taken.
    float _grip = 0;
};
