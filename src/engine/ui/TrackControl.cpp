/*
 * Turns presses, drags and arrow keys into places for a handle, which derived classes translate
 * into their values. A press stores in _grip how far from its start the handle was taken, and each
 * drag subtracts that again. ShowValue goes the other way and anchors the handle where the derived
 * class says it is.
 */
#include "engine/ui/TrackControl.h"

DESCRIBE(TrackControl) {
    PROPERTIES(_direction, _handle);
}

const ::Rectangle& TrackControl::Track() const {
    Ref<SceneObject> parent = MovingPart() ? MovingPart()->Object().Parent() : nullptr;
    auto* track = parent ? dynamic_cast<::Rectangle*>(&parent->Transform()) : nullptr;
    // Without a parent that has a rectangle, the control's own one serves as the track.
    return track ? *track : Rectangle();
}

float TrackControl::TrackLength() const {
    return IsHorizontal() ? Track().Width() : Track().Height();
}

float TrackControl::PlaceOf(const PointerEvent& event) const {
    auto point = Track().ScreenToLocal(event.Position, event.PressCamera.Get());
    const Rect area = Track().Area();
    const float length = TrackLength();
    // A track without length would divide by zero.
    if (!point || length <= 0)
        return 0;
    float place = (IsHorizontal() ? point->x - area.x : point->y - area.y) / length;
    return IsReversed() ? 1 - place : place;
}

void TrackControl::Place(::Rectangle& part, float from, float to) const {
    Vector2 min = part.AnchorMin(), max = part.AnchorMax();
    (IsHorizontal() ? min.x : min.y) = IsReversed() ? 1 - to : from;
    (IsHorizontal() ? max.x : max.y) = IsReversed() ? 1 - from : to;
    part.SetAnchors(min, max);
}

int TrackControl::StepOf(MoveDirection direction) const {
    MoveDirection forwards = IsHorizontal() ? MoveDirection::Right : MoveDirection::Up;
    MoveDirection backwards = IsHorizontal() ? MoveDirection::Left : MoveDirection::Down;
    int step = direction == forwards ? 1 : direction == backwards ? -1 : 0;
    return IsReversed() ? -step : step;
}

void TrackControl::ShowValue() {
    if (_handle)
        Place(*_handle, HandleStart(), HandleStart() + HandleSize());
}

void TrackControl::OnPointerDown(PointerEvent& event) {
    Selectable::OnPointerDown(event);
    if (!Takes(event))
        return;
    _grip = PlaceOf(event) - HandleStart();
    // The second test counts presses on the visible handle where it reaches beyond its share of
    // the track. The grip may then be negative.
    bool isOnHandle = (_grip >= 0 && _grip <= HandleSize()) ||
                      (_handle && _handle->ContainsScreenPoint(event.Position, event.PressCamera.Get()));
    if (isOnHandle)
        return;
    // A press beside the handle brings its middle under the pointer.
    _grip = HandleSize() / 2;
    // For a handle from 0.2 to 0.5, a press at 0.8 moves its start to 0.65.
    OnDrag(event);
}

void TrackControl::OnPrepareDrag(PointerEvent& event) {
    event.WaitsForDistance = false;
}

void TrackControl::OnDrag(PointerEvent& event) {
    if (Takes(event))
        MoveHandleTo(PlaceOf(event) - _grip);
}

void TrackControl::OnMove(MoveEvent& event) {
    int step = StepOf(event.Direction);
    // Arrows across the track, or on a control that can't be used, are left to Selectable.
    if (step == 0 || !IsInteractable())
        return Selectable::OnMove(event);
    Step(step);
    event.Use();
}

void TrackControl::Enabled() {
    Selectable::Enabled();
    ShowValue();
}

void TrackControl::FieldsWritten() {
    ShowValue();
}
