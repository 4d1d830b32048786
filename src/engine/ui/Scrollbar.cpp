#include "engine/ui/Scrollbar.h"

#include <algorithm>

DESCRIBE(Scrollbar) {
    PROPERTIES(_value, _size);
}

void Scrollbar::Change(float value, bool tells) {
    value = std::clamp(value, 0.f, 1.f);
    if (value == _value)
        return;
    _value = value;
    ShowValue();
    if (tells)
        OnValueChanged(_value);
}

void Scrollbar::SetSize(float size) {
    size = std::clamp(size, 0.f, 1.f);
    if (size == _size)
        return;
    _size = size;
    ShowValue();
}

void Scrollbar::MoveHandleTo(float start) {
    if (_size < 1)
        SetValue(start / (1 - _size));
}

void Scrollbar::Step(int step) {
    SetValue(_value + static_cast<float>(step) * std::max(_size, 0.1f));
}
