/*
 * Turns the input events of a frame into calls on the MouseHandler components of the object under
 * the pointer. Either the mouse or one finger plays the pointer at a time; the shared state
 * remembers which, the object it is over and the one it pressed. SendEvents goes through the
 * events in order, then looks again at what lies under a resting pointer, and last tells the
 * objects still hovered or pressed.
 */
#include "engine/input/MouseOnColliders.h"

#include "base/ClassWide.h"
#include "engine/Guarded.h"
#include "engine/SceneObject.h"
#include "engine/draw/Camera.h"
#include "engine/input/Collider.h"
#include "engine/input/InputEvents.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/UiEvents.h"

namespace {

struct State {
    Ref<SceneObject> Over;
    Ref<SceneObject> Pressed;
    // The finger that plays the mouse; below 0 for the mouse itself.
    int Finger = -1;
    // Set by the last mouse event and cleared when the finger lifts, so that nothing is hovered
    // until the mouse is heard of again.
    bool IsPresent = false;
};
ClassWide<State> state;

void Tell(const Ref<SceneObject>& object, void (MouseHandler::*handle)()) {
    if (!object)
        return;
    for (const Ref<MouseHandler>& handler : object->GetComponents<MouseHandler>()) {
        auto* component = dynamic_cast<Component*>(handler.Get());
        if (component && component->IsActiveAndEnabled())
            Guarded(component->Name(), [&] { (handler.Get()->*handle)(); });
    }
}

// Asks the camera first that is drawn last, because its picture lies in front.
Ref<SceneObject> NearestAt(Vector2 screen) {
    auto cameras = Camera::All();
    for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera) {
        if ((*camera)->Target())
            continue;
        RayHit hit =
            Colliders::CastNearest((*camera)->ScreenToRay(screen), (*camera)->FarPlane(), (*camera)->LayerMask());
        if (hit.Collider)
            return &hit.Collider->Object();
    }
    return nullptr;
}

// The UI lies in front of all colliders.
Ref<SceneObject> ObjectAt(Vector2 screen, int finger = Pointer::Mouse) {
    return Pointer::IsOverUi(finger) ? nullptr : NearestAt(screen);
}

void MoveTo(const Ref<SceneObject>& object) {
    // An object that was switched off is forgotten without OnMouseExit.
    if (state->Over && !state->Over->IsActive())
        state->Over = nullptr;
    if (state->Over == object)
        return;
    Ref<SceneObject> left = std::exchange(state->Over, object);
    Tell(left, &MouseHandler::OnMouseExit);
    Tell(object, &MouseHandler::OnMouseEnter);
}

void Press() {
    state->Pressed = state->Over;
    Tell(state->Pressed, &MouseHandler::OnMouseDown);
}

// A click needs the release over the object that was pressed: pressed on A and released over B, A
// hears OnMouseUp alone.
void Release(bool isCancelled) {
    Ref<SceneObject> pressed = std::exchange(state->Pressed, nullptr);
    if (isCancelled)
        return Tell(pressed, &MouseHandler::OnMouseCancelled);
    if (pressed && pressed == state->Over)
        Tell(pressed, &MouseHandler::OnMouseClick);
    Tell(pressed, &MouseHandler::OnMouseUp);
}

void SendTouch(const InputEvent& event) {
    // The first finger to begin stays the pointer until it ends; one that comes meanwhile fails
    // the next check.
    if (event.Phase == TouchPhase::Began && state->Finger < 0)
        state->Finger = event.Finger;
    if (event.Finger != state->Finger)
        return;
    // Moving comes before Press, which takes whatever Over holds.
    MoveTo(ObjectAt(event.Position, event.Finger));
    if (event.Phase == TouchPhase::Began)
        Press();
    if (event.Phase != TouchPhase::Ended && event.Phase != TouchPhase::Cancelled)
        return;
    // Release compares with Over, so it has to run before Over is emptied.
    Release(event.Phase == TouchPhase::Cancelled);
    MoveTo(nullptr);
    state->Finger = -1;
    state->IsPresent = false;
}

void SendMouse(const InputEvent& event) {
    if (state->Finger >= 0)
        return;
    state->IsPresent = event.Kind != InputKind::MouseLeft;
    MoveTo(state->IsPresent ? ObjectAt(event.Position) : nullptr);
    if (event.Button != MouseButton::Left)
        return;
    if (event.Kind == InputKind::MouseDown)
        Press();
    else if (event.Kind == InputKind::MouseUp)
        Release(event.Phase == TouchPhase::Cancelled);
}

}  // namespace

Ref<SceneObject> MouseOnColliders::TakerAt(Vector2 screen) {
    const Ref<SceneObject> nearest = NearestAt(screen);
    return nearest && UiEvents::Handles<MouseHandler>(*nearest) ? nearest : nullptr;
}

void MouseOnColliders::SendEvents() {
    for (const InputEvent& event : InputEvents::OfFrame()) {
        // The second test relies on the order of InputKind: whatever stands up to MouseLeft goes
        // to SendMouse.
        if (event.Kind == InputKind::TouchChanged)
            SendTouch(event);
        else if (event.Kind <= InputKind::MouseLeft)
            SendMouse(event);
    }
    // Things move under a pointer that rests, and windows over it.
    for (const Touch& touch : Touches::All()) {
        // A finger lifted in this frame is still in the list, but SendTouch has set Finger back to
        // -1, so it hovers nothing.
        if (touch.Finger == state->Finger)
            MoveTo(ObjectAt(touch.Position, touch.Finger));
    }
    if (state->IsPresent && state->Finger < 0)
        MoveTo(ObjectAt(Mouse::Position()));
    Tell(state->Over, &MouseHandler::OnMouseOver);
    Tell(state->Pressed, &MouseHandler::OnMouseHeld);
}
