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
    // The own rectangle unless set.
    ::Rectangle& Viewport() const;
    bool MovesHorizontally() const { return _horizontal; }
    bool MovesVertically() const { return _vertical; }
    Ref<Scrollbar> VerticalScrollbar() const { return _verticalScrollbar; }

    // From (0, 0), the lower left end of the content, to (1, 1), its upper right end. Content that fits reads (0, 1).
    Vector2 NormalizedPosition() const;
    void SetNormalizedPosition(Vector2 position);
    float HorizontalPosition() const { return NormalizedPosition().x; }
    float VerticalPosition() const { return NormalizedPosition().y; }
    void SetHorizontalPosition(float position) { SetNormalizedPosition({position, VerticalPosition()}); }
    void SetVerticalPosition(float position) { SetNormalizedPosition({HorizontalPosition(), position}); }

    // Moves just far enough to show all of a part of the content.
    void Reveal(const ::Rectangle& part);

    // For whoever hands on a drag and cannot tell its end.
    void LetGo() { _isDragged = false; }

    // Of the content, in units of the canvas a second.
    Vector2 Velocity() const { return _velocity; }
    void SetVelocity(Vector2 velocity) { _velocity = velocity; }
    // How far one notch of the wheel moves, in units of the canvas.
    float Sensitivity() const { return _sensitivity; }

    void OnPrepareDrag(PointerEvent& event) override;
    void OnBeginDrag(PointerEvent& event) override;
    void OnDrag(PointerEvent& event) override;
    void OnEndDrag(PointerEvent& event) override;
    void OnScroll(PointerEvent& event) override;

protected:
    void Created() override;
    void Disabled() override;
    void LateFrame() override;

private:
    // Along one axis, in the viewport's space.
    struct Span {
        float ViewStart, ViewSize, ContentStart, ContentSize;

        float Hidden() const { return ContentSize - ViewSize; }
        // How far the content must move so that it leaves no gap.
        float Gap() const;
    };
    Span SpanAlong(Axis axis) const;
    bool Moves(Axis axis) const { return axis == Axis::Horizontal ? _horizontal : _vertical; }
    void MoveContent(Axis axis, float by);
    void MeasureSpeed();
    void Glide(Axis axis, float seconds);
    void ShowOnScrollbars();
    void FadeWhereMoreIsHidden();

    Ref<::Rectangle> _content;
    Ref<::Rectangle> _viewport;
    bool _horizontal = false;
    bool _vertical = true;
    float _sensitivity = 90;
    bool _hasInertia = true;
    bool _isElastic = true;
    Ref<Scrollbar> _horizontalScrollbar;
    Ref<Scrollbar> _verticalScrollbar;
    // Scrollbars go while everything is visible.
    bool _hidesScrollbars = true;

    Vector2 _velocity;
    bool _isDragged = false;
    int _finger = 0;
    // Where the pointer took hold, and the content's position at that moment.
    Vector2 _grip;
    Vector2 _contentAtGrip;
    Vector2 _lastContentPosition;
    // What the wheel still has to move.
    Vector2 _wheel;
    Vector2 _shownPosition;
};
