/*
 * Holds a value within limits, optionally whole, and moves handle and fill with it; setters, drags
 * and steps all pass through Change.
 */
#include "engine/ui/Slider.h"

#include <algorithm>
#include <cmath>

DESCRIBE(Slider) {
    PROPERTIES(_minimum, _maximum, _value, _wholeNumbers);
    FIELD_AS("fillPart", _fill);
}

void Slider::Change(float value, bool tells) {
    // With limits the wrong way round the minimum wins, a case that std::clamp does not allow.
    value = std::max(_minimum, std::min(value, _maximum));
    if (_wholeNumbers)
        value = std::round(value);
    if (value == _value)
        return;
    _value = value;
    ShowValue();
    if (tells)
        OnValueChanged(_value);
}

void Slider::SetLimits(float minimum, float maximum) {
    _minimum = minimum;
    _maximum = maximum;
    Change(_value, true);
    // Change shows nothing when the value stays, yet its place may differ: 5 is at 0.5 between 0
    // and 10, but at 0.25 between 0 and 20.
    ShowValue();
}

void Slider::SetWholeNumbers(bool whole) {
    _wholeNumbers = whole;
    Change(_value, true);
}

float Slider::Fraction() const {
    return _maximum > _minimum ? std::clamp((_value - _minimum) / (_maximum - _minimum), 0.f, 1.f) : 0;
}

void Slider::ShowValue() {
    TrackControl::ShowValue();
    if (_fill)
        Place(*_fill, 0, Fraction());
}

void Slider::MoveHandleTo(float start) {
    SetValue(_minimum + start * (_maximum - _minimum));
}

void Slider::Step(int step) {
    constexpr float Steps = 10;
    // Between 0 and 50 a step is 5.
    SetValue(_value + static_cast<float>(step) * (_wholeNumbers ? 1 : (_maximum - _minimum) / Steps));
}
