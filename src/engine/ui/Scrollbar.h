#pragma once

#include "engine/ui/Selectable.h"
#include "engine/ui/Slider.h"

// Shows and moves a part of something longer.
class Scrollbar : public Selectable, public PrepareDragHandler, public DragHandler {
    DESCRIBED(Scrollbar, Selectable)

public:
    Event<float> OnValueChanged;

    // 0 to 1; a vertical one is 1 at the top.
    float Value() const { return _value; }
    void SetValue(float value) { Change(value, true); }
    // The visible part of the whole.
    float Size() const { return _size; }
    void SetSize(float size);
    SliderDirection Direction() const { return _direction; }

    // Used by what it scrolls.
    void SetValueSilently(float value) { Change(value, false); }

    void OnPointerDown(PointerEvent& event) override;
    void OnPrepareDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnMove(MoveEvent& event) override;

protected:
    void Enabled() override;
    void FieldsWritten() override;

private:
    void Change(float value, bool tells);
    void ShowValue();

    float _value = 0;
    float _size = 0.2f;
    SliderDirection _direction = SliderDirection::Up;
    Ref<::Rectangle> _handle;

    Vector2 _grip;
};
