/*
 * Shows a number between two limits by a handle, a filled part or both, and lets TrackControl move
 * it through the overrides below.
 */
#pragma once

#include "engine/ui/TrackControl.h"

class Slider : public TrackControl {
    DESCRIBED(Slider, TrackControl)

public:
    Slider() : TrackControl(SliderDirection::Right) {}

    // Also raised when new limits or whole numbers alter the value.
    Event<float> OnValueChanged;

    float Value() const { return _value; }
    void SetValue(float value) { Change(value, true); }
    void SetValueSilently(float value) { Change(value, false); }
    float Minimum() const { return _minimum; }
    float Maximum() const { return _maximum; }
    void SetLimits(float minimum, float maximum);
    void SetWholeNumbers(bool whole);
    // 0 at the minimum, 1 at the maximum; 0 when they are equal.
    float Fraction() const;

protected:
    float HandleStart() const override { return Fraction(); }
    // Without a width the handle's start covers the whole track, so it equals Fraction() and
    // MoveHandleTo needs no correction for size.
    float HandleSize() const override { return 0; }
    void MoveHandleTo(float start) override;
    void Step(int step) override;
    void ShowValue() override;
    // A slider without a handle is moved by its fill; the result is empty if both are missing.
    const Ref<::Rectangle>& MovingPart() const override { return _handle ? _handle : _fill; }

private:
    void Change(float value, bool tells);

    float _minimum = 0;
    float _maximum = 1;
    float _value = 0;
    bool _wholeNumbers = false;
    // Grows with the value inside its parent.
    Ref<::Rectangle> _fill;
};
