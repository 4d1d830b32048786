/*
 * Keeps a place and a visible share, both held to 0 to 1, and lays out the handle again when one
 * of them changes or the track's length alters the handle's size.
 */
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

float Scrollbar::HandleSize() const {
    constexpr float Shortest = 48;
    const float length = TrackLength();
    // A track of 480 gives at least 48 / 480 = 0.1; one of 60 would give 0.8 and is held to 0.5,
    // so that room to move remains.
    return std::max(_size, length > 0 ? std::min(Shortest / length, 0.5f) : 0);
}

void Scrollbar::ShowValue() {
    _shownSize = HandleSize();
    TrackControl::ShowValue();
}

void Scrollbar::LateFrame() {
    TrackControl::LateFrame();
    if (HandleSize() != _shownSize)
        ShowValue();
}

void Scrollbar::MoveHandleTo(float start) {
    // A handle that fills the track has nowhere to go, and the division would be by zero. With a
    // size of 0.2, a start of 0.4 becomes 0.4 / 0.8 = 0.5.
    if (HandleSize() < 1)
        SetValue(start / (1 - HandleSize()));
}

void Scrollbar::Step(int step) {
    SetValue(_value + static_cast<float>(step) * std::max(_size, 0.1f));
}
