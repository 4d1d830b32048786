#include "engine/ui/Scrollbar.h"

#include <algorithm>

DESCRIBE(Scrollbar) {
    FIELD_AS("value", _value);
    FIELD_AS("size", _size);
    FIELD_AS("direction", _direction);
    FIELD_AS("handle", _handle);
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

Track Scrollbar::Track() const {
    Ref<SceneObject> parent = _handle ? _handle->Object().Parent() : nullptr;
    auto* room = parent ? dynamic_cast<::Rectangle*>(&parent->Transform()) : nullptr;
    return {room ? *room : Rectangle(), _direction};
}

void Scrollbar::ShowValue() {
    if (_handle)
        Track().Place(*_handle, Start(), Start() + _size);
}

void Scrollbar::Follow(const PointerEvent& event) {
    if (_size < 1)
        SetValue((Track().At(event) - _grip) / (1 - _size));
}

void Scrollbar::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!Takes(event))
        return;
    float offset = Track().At(event) - Start();
    bool isOnHandle = offset >= 0 && offset <= _size;
    _grip = isOnHandle ? offset : _size / 2;
    Follow(event);
}

void Scrollbar::OnPrepareDrag(PointerEvent& event) {
    event.WaitsForDistance = false;
}

void Scrollbar::OnDrag(PointerEvent& event) {
    if (Takes(event))
        Follow(event);
}

void Scrollbar::OnMove(MoveEvent& event) {
    int step = Track().StepOf(event.Direction);
    if (step == 0 || !IsInteractable())
        return Selectable::OnMove(event);
    SetValue(_value + static_cast<float>(step) * std::max(_size, 0.1f));
    event.Use();
}

void Scrollbar::Enabled() {
    Selectable::Enabled();
    ShowValue();
}

void Scrollbar::FieldsWritten() {
    ShowValue();
}
