#pragma once

#include "engine/ui/TrackControl.h"

// Shows and moves the visible part of something longer.
class Scrollbar : public TrackControl {
    DESCRIBED(Scrollbar, TrackControl)

public:
    Scrollbar() : TrackControl(SliderDirection::Up) {}

    Event<float> OnValueChanged;

    // 0 to 1; a vertical one that points up is 1 at the top.
    float Value() const { return _value; }
    void SetValue(float value) { Change(value, true); }
    void SetValueSilently(float value) { Change(value, false); }
    // Of the visible part, 0 to 1.
    float Size() const { return _size; }
    void SetSize(float size);

protected:
    float HandleStart() const override { return _value * (1 - HandleSize()); }
    // Never so short that it is hard to take.
    float HandleSize() const override;
    void ShowValue() override;
    void LateFrame() override;
    void MoveHandleTo(float start) override;
    void Step(int step) override;

private:
    void Change(float value, bool tells);

    float _value = 0;
    float _size = 0.2f;
    // Of the handle, as it was last placed. It also goes by the track, which gets its length later.
    float _shownSize = 0;
};
