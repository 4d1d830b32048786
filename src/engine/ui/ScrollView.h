#pragma once

#include "engine/ui/Scrollbar.h"

// Moves a large content behind a smaller viewport, by drag, wheel and scrollbars. It glides on after a quick drag and
// springs back at its ends. A derived view may override the drag events and hand them on.
class ScrollView : public Component,
                   public PrepareDragHandler,
                   public BeginDragHandler,
                   public DragHandler,
                   public EndDragHandler,
                   public ScrollHandler {
    DESCRIBED(ScrollView, Component)

public:
    // The normalised position.
    Event<Vector2> OnValueChanged;

    Ref<::Rectangle> Content() const { return _content; }
    void SetContent(Ref<::Rectangle> content) { _content = content; }
    // None = the own rectangle.
    Ref<::Rectangle> Viewport() const;
    bool MovesHorizontally() const { return _horizontal; }
    bool MovesVertically() const { return _vertical; }
    void SetAxes(bool horizontal, bool vertical);
    Ref<Scrollbar> HorizontalScrollbar() const { return _horizontalScrollbar; }
    Ref<Scrollbar> VerticalScrollbar() const { return _verticalScrollbar; }

    // From (0, 0), the lower left end of the content, to (1, 1), its upper right end.
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);
    float HorizontalPosition() const { return NormalizedPosition().x; }
    float VerticalPosition() const { return NormalizedPosition().y; }
    void SetHorizontalPosition(float position);
    void SetVerticalPosition(float position);

    // Units of the canvas a second.
    Vector2 Velocity() const { return _velocity; }
    void SetVelocity(Vector2 velocity) { _velocity = velocity; }
    // How far one notch of the wheel moves, in units of the canvas.
    float Sensitivity() const { return _sensitivity; }
    void SetSensitivity(float sensitivity) { _sensitivity = sensitivity; }
    bool IsDragged() const { return _isDragged; }

    void OnPrepareDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

protected:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void LateFrame() override;

private:
    Ref<::Rectangle> _content;
    Ref<::Rectangle> _viewport;
    bool _horizontal = false;
    bool _vertical = true;
    float _sensitivity = 60;
    bool _hasInertia = true;
    bool _isElastic = true;
    Ref<Scrollbar> _horizontalScrollbar;
    Ref<Scrollbar> _verticalScrollbar;

    Vector2 _velocity;
    bool _isDragged = false;
};
