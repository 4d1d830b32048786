#pragma once

#include "engine/ui/Selectable.h"
#include "engine/ui/Track.h"

class Slider : public Selectable, public PrepareDragHandler, public DragHandler {
    DESCRIBED(Slider, Selectable)

public:
    Event<float> OnValueChanged;

    float Value() const { return _value; }
    void SetValue(float value) { Change(value, true); }
    void SetValueSilently(float value) { Change(value, false); }
    float Minimum() const { return _minimum; }
    float Maximum() const { return _maximum; }
    void SetLimits(float minimum, float maximum);
    bool HasWholeNumbers() const { return _wholeNumbers; }
    void SetWholeNumbers(bool whole);
    // 0 at the minimum, 1 at the maximum; 0 when they are equal.
    float Fraction() const;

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
    void Follow(const PointerEvent& event);
    void ShowValue();

    float _minimum = 0;
    float _maximum = 1;
    float _value = 0;
    bool _wholeNumbers = false;
    SliderDirection _direction = SliderDirection::Right;
    // Grows with the value inside its parent.
    Ref<::Rectangle> _fill;
    // Moves with the value inside its parent.
    Ref<::Rectangle> _handle;

    // From the handle's middle to where it was taken.
    float _grip = 0;
};
