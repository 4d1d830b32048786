#pragma once

#include "engine/ui/Selectable.h"
#include "engine/ui/Track.h"

// Shows and moves the visible part of something longer.
class Scrollbar : public Selectable, public PrepareDragHandler, public DragHandler {
    DESCRIBED(Scrollbar, Selectable)

public:
    Event<float> OnValueChanged;

    // 0 to 1; a vertical one that points up is 1 at the top.
    float Value() const { return _value; }
    void SetValue(float value) { Change(value, true); }
    void SetValueSilently(float value) { Change(value, false); }
    // Of the visible part, 0 to 1.
    float Size() const { return _size; }
    void SetSize(float size);

    void OnPointerDown(PointerEvent& event) override;
    void OnPrepareDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnMove(MoveEvent& event) override;

protected:
    void Enabled() override;
    void FieldsWritten() override;

private:
    void Change(float value, bool tells);
    ::Track Track() const;
    // Where the handle begins on its track.
    float Start() const { return _value * (1 - _size); }
    void Follow(const PointerEvent& event);
    void ShowValue();

    float _value = 0;
    float _size = 0.2f;
    SliderDirection _direction = SliderDirection::Up;
    Ref<::Rectangle> _handle;

    // From the handle's start to where it was taken.
    float _grip = 0;
};
