#include "engine/ui/ScrollView.h"

#include <algorithm>
#include <cmath>

#include "engine/GameTime.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Mask.h"
#include "engine/ui/Pointer.h"

DESCRIBE(ScrollView) {
    PROPERTIES(_content, _viewport, _horizontal, _vertical, _sensitivity);
    FIELD_AS("inertia", _hasInertia);
    FIELD_AS("elastic", _isElastic);
    PROPERTIES(_horizontalScrollbar, _verticalScrollbar, _hidesScrollbars);
}

constexpr Axis Axes[] = {Axis::Horizontal, Axis::Vertical};

// In units of the canvas: what is less comes from rounding, or cannot be seen.
constexpr float Rounding = 0.01f, Visible = 0.5f;

// What is left of a distance after one second: nearly all of it is gone within a quarter.
constexpr float LeftOfQuickMove = 1e-8f;
// What is left of the speed.
constexpr float LeftOfGlide = 0.135f;

// The part that is left after some seconds, when so much is left after one.
static float LeftOver(float afterOneSecond, float seconds) {
    return std::pow(afterOneSecond, seconds);
}

// Beyond its end the content follows less and less.
static float Stretch(float gap, float viewSize) {
    constexpr float Softness = 0.55f;
    return viewSize <= 0 ? 0 : std::copysign((1 - 1 / (std::abs(gap) * Softness / viewSize + 1)) * viewSize, gap);
}

Rectangle& ScrollView::Viewport() const {
    return _viewport ? *_viewport : ::Rectangle::Of(*this);
}

void ScrollView::Created() {
    if (!Viewport().GetComponent<Mask>())
        Viewport().Object().AddComponent<Mask>();
    if (_horizontalScrollbar)
        _horizontalScrollbar->OnValueChanged.Add(this, [this](float value) { SetHorizontalPosition(value); });
    if (_verticalScrollbar)
        _verticalScrollbar->OnValueChanged.Add(this, [this](float value) { SetVerticalPosition(value); });
}

void ScrollView::Disabled() {
    _isDragged = false;
    _velocity = _wheel = {};
}

// --- Where the content is ---

float ScrollView::Span::Gap() const {
    float before = ContentStart - ViewStart, after = ViewStart + ViewSize - (ContentStart + ContentSize);
    return before > Rounding ? -before : after > Rounding ? after : 0;
}

// Content that is smaller than the view counts as large as that, and stands at its upper left.
ScrollView::Span ScrollView::SpanAlong(Axis axis) const {
    Rect view = Viewport().Area();
    auto corners = _content->WorldCorners();
    Vector3 low = Viewport().ToLocal(corners[0]), high = Viewport().ToLocal(corners[2]);
    if (axis == Axis::Horizontal)
        return {view.x, view.width, low.x, std::max(high.x - low.x, view.width)};
    float height = std::max(high.y - low.y, view.height);
    return {view.y, view.height, high.y - height, height};
}

void ScrollView::MoveContent(Axis axis, float by) {
    Vector2 position = _content->AnchoredPosition();
    Along(position, axis) += by;
    _content->SetAnchoredPosition(position);
}

Vector2 ScrollView::NormalizedPosition() const {
    Vector2 position{0, 1};
    if (!_content)
        return position;
    for (Axis axis : Axes) {
        Span span = SpanAlong(axis);
        if (span.Hidden() > Rounding)
            Along(position, axis) = (span.ViewStart - span.ContentStart) / span.Hidden();
    }
    return position;
}

void ScrollView::SetNormalizedPosition(Vector2 position) {
    if (!_content)
        return;
    // Rows that were added in this frame count already.
    Layout::Settle();
    for (Axis axis : Axes) {
        Span span = SpanAlong(axis);
        if (Moves(axis))
            MoveContent(axis, span.ViewStart - Along(position, axis) * span.Hidden() - span.ContentStart);
    }
    _velocity = _wheel = {};
}

void ScrollView::Reveal(const ::Rectangle& part) {
    if (!_content)
        return;
    Layout::Settle();
    Rect view = Viewport().Area();
    auto corners = part.WorldCorners();
    auto low = static_cast<Vector2>(Viewport().ToLocal(corners[0]));
    auto high = static_cast<Vector2>(Viewport().ToLocal(corners[2]));
    Vector2 before = view.Min() - low, after = high - view.Max();
    for (Axis axis : Axes) {
        float up = std::max(Along(before, axis), 0.f), down = std::max(Along(after, axis), 0.f);
        if (Moves(axis) && (up > 0) != (down > 0))
            MoveContent(axis, up - down);
    }
    _velocity = _wheel = {};
}

// --- How it is moved ---

void ScrollView::OnPrepareDrag(PointerEvent& event) {
    constexpr float Noticeable = 50;
    if (_isDragged)
        return;
    if (_velocity.Length() > Noticeable)
        event.Use();
    _velocity = _wheel = {};
}

void ScrollView::OnBeginDrag(PointerEvent& event) {
    if (_isDragged || event.Button != MouseButton::Left || !_content || !IsActiveAndEnabled())
        return;
    // Without the distance that a drag waits for, the content starts smoothly.
    Vector2 way = event.Position - event.PressPosition;
    float waited = std::min(Pointer::DragDistance(event.Finger) / std::max(way.Length(), 1.f), 1.f);
    auto grip = Viewport().ScreenToLocal(event.PressPosition + way * waited, event.PressCamera.Get());
    if (!grip)
        return;
    _isDragged = true;
    _finger = event.Finger;
    _grip = *grip;
    _contentAtGrip = _lastContentPosition = _content->AnchoredPosition();
}

void ScrollView::OnDrag(PointerEvent& event) {
    auto point = Viewport().ScreenToLocal(event.Position, event.PressCamera.Get());
    if (!_isDragged || event.Finger != _finger || !_content || !point)
        return;
    Vector2 wanted = _contentAtGrip + *point - _grip, now = _content->AnchoredPosition();
    for (Axis axis : Axes) {
        if (!Moves(axis))
            continue;
        MoveContent(axis, Along(wanted, axis) - Along(now, axis));
        Span span = SpanAlong(axis);
        float gap = span.Gap();
        MoveContent(axis, _isElastic ? gap - Stretch(gap, span.ViewSize) : gap);
    }
}

void ScrollView::OnEndDrag(PointerEvent& event) {
    if (event.Button != MouseButton::Left || event.Finger != _finger)
        return;
    // All of a quick drag may lie in one long frame.
    if (_isDragged && _velocity == Vector2())
        MeasureSpeed();
    _isDragged = false;
}

void ScrollView::MeasureSpeed() {
    const float seconds = GameTime::UnscaledDelta();
    if (!_content || seconds <= 0)
        return;
    // An average of the last tenth of a second, so that the very last moment does not decide alone.
    Vector2 now = (_content->AnchoredPosition() - _lastContentPosition) / seconds;
    _velocity = Lerp(_velocity, now, seconds * 10);
    _lastContentPosition = _content->AnchoredPosition();
}

void ScrollView::OnScroll(PointerEvent& event) {
    // Upwards on the wheel shows what is above, so the content goes down. A view that only moves sideways takes both.
    Vector2 notches{event.Scroll.x, -event.Scroll.y};
    if (!_vertical && notches.x == 0)
        notches = {-notches.y, 0};
    bool isUseful = _content && ((_horizontal && notches.x != 0 && SpanAlong(Axis::Horizontal).Hidden() > 0) ||
                                 (_vertical && notches.y != 0 && SpanAlong(Axis::Vertical).Hidden() > 0));
    if (!isUseful) {
        UiEvents::SendUp(Object().Parent(), &ScrollHandler::OnScroll, event);
        return;
    }
    _velocity = {};
    _wheel += notches * _sensitivity;
}

void ScrollView::Glide(Axis axis, float seconds) {
    float& velocity = Along(_velocity, axis);
    float& wheel = Along(_wheel, axis);
    if (float gap = SpanAlong(axis).Gap(); gap != 0) {
        float left = _isElastic && std::abs(gap) > Visible ? gap * LeftOver(LeftOfQuickMove, seconds) : 0;
        MoveContent(axis, gap - left);
        velocity = wheel = 0;
        return;
    }
    float step = wheel * (1 - LeftOver(LeftOfQuickMove, seconds));
    wheel = std::abs(wheel) < Visible ? 0 : wheel - step;
    velocity *= _hasInertia ? LeftOver(LeftOfGlide, seconds) : 0;
    if (std::abs(velocity) < 1)
        velocity = 0;
    step += velocity * seconds;
    if (step == 0)
        return;
    MoveContent(axis, step);
    // The wheel stops at the end; a quick drag goes a little too far.
    if (velocity == 0 || !_isElastic)
        MoveContent(axis, SpanAlong(axis).Gap());
}

void ScrollView::LateFrame() {
    float seconds = GameTime::UnscaledDelta();
    if (!_content)
        return;
    if (_isDragged)
        MeasureSpeed();
    for (Axis axis : Axes) {
        if (!_isDragged && Moves(axis))
            Glide(axis, seconds);
    }
    ShowOnScrollbars();
    FadeWhereMoreIsHidden();
    if (Vector2 position = NormalizedPosition(); position != _shownPosition) {
        _shownPosition = position;
        OnValueChanged(position);
    }
}

void ScrollView::ShowOnScrollbars() {
    for (Axis axis : Axes) {
        const Ref<Scrollbar>& bar = axis == Axis::Horizontal ? _horizontalScrollbar : _verticalScrollbar;
        if (!bar)
            continue;
        Span span = SpanAlong(axis);
        // The bar shrinks where the content is pulled beyond its end.
        float visible = span.ViewSize - std::abs(span.Gap());
        bar->SetSize(span.ContentSize > 0 ? visible / span.ContentSize : 1);
        Vector2 position = NormalizedPosition();
        bar->SetValueSilently(Along(position, axis));
        if (_hidesScrollbars)
            bar->Object().SetActive(Moves(axis) && span.Hidden() > Visible);
    }
}

void ScrollView::FadeWhereMoreIsHidden() {
    const Ref<Mask> mask = Viewport().GetComponent<Mask>();
    for (Axis axis : Axes) {
        const Span span = SpanAlong(axis);
        if (!mask || !Moves(axis) || span.ViewSize <= 0)
            continue;
        auto fade = [&](float hidden) {
            constexpr float Longest = 24;
            return std::clamp(hidden, 0.f, Longest) / span.ViewSize;
        };
        // Left and right, or below and above.
        float* fades = &mask->Fades[axis == Axis::Horizontal ? 0 : 2];
        fades[0] = fade(span.ViewStart - span.ContentStart);
        fades[1] = fade(span.Hidden() - (span.ViewStart - span.ContentStart));
    }
}
