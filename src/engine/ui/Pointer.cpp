#include "engine/ui/Pointer.h"

#include <algorithm>
#include <array>
#include <map>
#include <vector>

#include "base/ClassWide.h"
#include "engine/gui/GuiInput.h"
#include "engine/input/InputEvents.h"
#include "engine/ui/PointerPress.h"

namespace {

// The mouse or one finger.
class Follower {
public:
    explicit Follower(int finger = Pointer::Mouse) : _finger(finger) {}

    bool IsOverUi() const { return _isOverUi; }
    PointerPress& PressOf(MouseButton button) { return _presses[static_cast<size_t>(button)]; }
    const std::array<PointerPress, 4>& Presses() const { return _presses; }

    void MoveTo(Vector2 position) {
        // One that comes from outside has moved, too.
        _movement = _isPresent ? position - _position : position;
        _position = position;
        _isPresent = true;
        Look();
        if (_movement == Vector2())
            return;
        for (PointerPress& press : _presses)
            press.Move(Event());
    }

    void BeginFrame() {
        _hasLooked = false;
        _isOverUi &= _isPresent;
    }
    // The UI moves under a pointer that rests.
    void EndFrame() {
        if (!_isPresent || _hasLooked)
            return;
        _movement = {};
        Look();
    }

    void Look() {
        _hasLooked = true;
        _hit = Pointer::HitAt(_position + _lean);
        _isOverUi = static_cast<bool>(_hit.Object);
        Hover(_hit.Object);
    }

    // For as long as it touches, a finger beside a control means that one.
    void LeanToControl() {
        _lean = Pointer::WayToControl(_position);
        if (_lean != Vector2())
            Look();
    }

    void Down(MouseButton button) { PressOf(button).Begin(Event(button)); }
    void Up(MouseButton button, bool isCancelled = false) { PressOf(button).End(Event(button), isCancelled); }

    void Scroll(Vector2 notches) {
        PointerEvent event = Event();
        event.Scroll = notches;
        UiEvents::SendUp(_hit.Object, &ScrollHandler::OnScroll, event);
    }

    void Leave() {
        _isPresent = false;
        _lean = {};
        Hover(nullptr);
    }

private:
    PointerEvent Event(MouseButton button = MouseButton::Left) const {
        PointerEvent event;
        event.Position = _position;
        event.Movement = _movement;
        event.Button = button;
        event.Finger = _finger;
        event.Under = _hit.Object;
        event.PressCamera = _hit.Camera;
        return event;
    }

    void Hover(const Ref<SceneObject>& object) {
        // What was switched off meanwhile has cleaned up by itself; when it comes back it is entered anew.
        std::erase_if(_entered, [](const Ref<SceneObject>& one) { return !one || !one->IsActive(); });
        std::vector<Ref<SceneObject>> path;
        for (Ref<SceneObject> above = object; above; above = above->Parent())
            path.push_back(above);
        if (path == _entered)
            return;
        auto before = std::exchange(_entered, path);
        for (const Ref<SceneObject>& left : before) {
            if (std::find(path.begin(), path.end(), left) == path.end())
                Tell(left, &PointerExitHandler::OnPointerExit);
        }
        for (auto entered = path.rbegin(); entered != path.rend(); ++entered) {
            if (std::find(before.begin(), before.end(), *entered) == before.end())
                Tell(*entered, &PointerEnterHandler::OnPointerEnter);
        }
    }

    template <class Handler>
    void Tell(const Ref<SceneObject>& object, void (Handler::*handle)(PointerEvent&)) const {
        PointerEvent event = Event();
        UiEvents::Send(object, handle, event);
    }

    int _finger;
    Vector2 _position;
    Vector2 _movement;
    Vector2 _lean;
    bool _isPresent = false;
    bool _hasLooked = false;
    bool _isOverUi = false;
    Pointer::Hit _hit;
    // The innermost first.
    std::vector<Ref<SceneObject>> _entered;
    std::array<PointerPress, 4> _presses;
};

// By finger; also those that were lifted, because they may come back for a double click.
ClassWide<std::map<int, Follower>> followers;

Follower& FollowerOf(int finger) {
    return followers->try_emplace(finger, finger).first->second;
}

void SendTouch(const InputEvent& event) {
    Follower& finger = FollowerOf(event.Finger);
    finger.MoveTo(event.Position);
    if (event.Phase == TouchPhase::Began) {
        finger.LeanToControl();
        finger.Down(MouseButton::Left);
    } else if (event.Phase == TouchPhase::Ended || event.Phase == TouchPhase::Cancelled) {
        finger.Up(MouseButton::Left, event.Phase == TouchPhase::Cancelled);
        finger.Leave();
    }
}

void SendMouse(const InputEvent& event) {
    Follower& mouse = FollowerOf(Pointer::Mouse);
    if (event.Kind <= InputKind::MouseUp)
        mouse.MoveTo(event.Position);
    if (event.Kind == InputKind::MouseDown)
        mouse.Down(event.Button);
    else if (event.Kind == InputKind::MouseUp)
        mouse.Up(event.Button);
    else if (event.Kind == InputKind::MouseLeft)
        mouse.Leave();
    else if (event.Kind == InputKind::Wheel)
        mouse.Scroll(event.Position);
}

}  // namespace

bool Pointer::IsOverUi(int finger) {
    return FollowerOf(finger).IsOverUi() || GuiInput::Current().IsUnder(finger);
}

bool Pointer::MayClick(const SceneObject& object) {
    return std::none_of(followers->begin(), followers->end(), [&](const auto& follower) {
        const auto& presses = follower.second.Presses();
        return std::any_of(presses.begin(), presses.end(),
                           [&](const PointerPress& press) { return press.PreventsClickOn(object); });
    });
}

void Pointer::SendEvents() {
    for (auto& [finger, follower] : *followers)
        follower.BeginFrame();
    for (const InputEvent& event : InputEvents::OfFrame()) {
        if (event.Kind == InputKind::TouchChanged)
            SendTouch(event);
        else
            SendMouse(event);
    }
    for (auto& [finger, follower] : *followers)
        follower.EndFrame();
}
