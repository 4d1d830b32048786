#include "engine/ui/Slider.h"

#include <algorithm>
#include <cmath>

DESCRIBE(Slider) {
    FIELD_AS("minimum", _minimum);
    FIELD_AS("maximum", _maximum);
    FIELD_AS("value", _value);
    FIELD_AS("wholeNumbers", _wholeNumbers);
    FIELD_AS("direction", _direction);
    FIELD_AS("fillPart", _fill);
    FIELD_AS("handle", _handle);
}

void Slider::Change(float value, bool tells) {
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
    ShowValue();
}

void Slider::SetWholeNumbers(bool whole) {
    _wholeNumbers = whole;
    Change(_value, true);
}

float Slider::Fraction() const {
    return _maximum > _minimum ? std::clamp((_value - _minimum) / (_maximum - _minimum), 0.f, 1.f) : 0;
}

Track Slider::Track() const {
    const Ref<::Rectangle>& part = _handle ? _handle : _fill;
    Ref<SceneObject> parent = part ? part->Object().Parent() : nullptr;
    auto* room = parent ? dynamic_cast<::Rectangle*>(&parent->Transform()) : nullptr;
    return {room ? *room : Rectangle(), _direction};
}

void Slider::ShowValue() {
    if (_fill)
        Track().Place(*_fill, 0, Fraction());
    if (_handle)
        Track().Place(*_handle, Fraction(), Fraction());
}

void Slider::Follow(const PointerEvent& event) {
    float fraction = Track().At(event) - _grip;
    SetValue(_minimum + fraction * (_maximum - _minimum));
}

void Slider::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!Takes(event))
        return;
    bool isOnHandle = _handle && _handle->ContainsScreenPoint(event.Position, event.PressCamera.Get());
    _grip = isOnHandle ? Track().At(event) - Fraction() : 0;
    if (!isOnHandle)
        Follow(event);
}

void Slider::OnPrepareDrag(PointerEvent& event) {
    event.WaitsForDistance = false;
}

void Slider::OnDrag(PointerEvent& event) {
    if (Takes(event))
        Follow(event);
}

void Slider::OnMove(MoveEvent& event) {
    int step = Track().StepOf(event.Direction);
    if (step == 0 || !IsInteractable())
        return Selectable::OnMove(event);
    constexpr float Steps = 10;
    float size = _wholeNumbers ? 1 : (_maximum - _minimum) / Steps;
    SetValue(_value + static_cast<float>(step) * size);
    event.Use();
}

void Slider::Enabled() {
    Selectable::Enabled();
    ShowValue();
}

void Slider::FieldsWritten() {
    ShowValue();
}
