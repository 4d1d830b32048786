#include "engine/ui/Pointer.h"

#include <algorithm>
#include <array>
#include <map>
#include <optional>
#include <vector>

#include "base/ClassWide.h"
#include "base/Stopwatch.h"
#include "engine/GameTime.h"
#include "engine/gui/GuiInput.h"
#include "engine/input/Gamepad.h"
#include "engine/input/InputEvents.h"
#include "engine/ui/PointerPress.h"

namespace {

// The mouse or one finger.
class Follower {
public:
    explicit Follower(int finger = Pointer::Mouse) : _finger(finger) {}

    // A press that is for nobody does not reach the things behind the UI either.
    bool IsOverUi() const { return _isOverUi || _isPressForNobody; }
    PointerPress& PressOf(MouseButton button) { return _presses[static_cast<size_t>(button)]; }
    const std::array<PointerPress, 4>& Presses() const { return _presses; }

    void MoveTo(Vector2 position) {
        // A pointer that comes into the window counts as moved.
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
    // The UI may move under a pointer that rests, so each frame looks once what lies there.
    void EndFrame() {
        if (!_isPresent || _hasLooked)
            return;
        _movement = {};
        Look();
    }

    void Look() {
        _hasLooked = true;
        _hit = Pointer::HitAt((_touchedAt ? Pointer::PlaceOfFinger(_position, *_touchedAt) : _position) + _lean);
        _isOverUi = static_cast<bool>(_hit.Object);
        Hover(_hit.Object);
    }

    // A finger that has just missed a control means that control until it is lifted.
    void Touch() {
        _touchedAt = _position;
        _lean = Pointer::WayToControl(_position);
        if (_lean != Vector2())
            Look();
    }

    void Down(MouseButton button) {
        _pressPosition = _position;
        _isPressForNobody = !AcceptsPressAt(_position);
        if (!_isPressForNobody)
            _lastPress = {_position, _lean, TakerAt(_position + _lean), Pointer::SecondsWatched()};
        PressOf(button).Begin(Event(button), _isPressForNobody);
    }
    void Up(MouseButton button, bool isCancelled = false) {
        // A press for nobody does not put off the next one.
        if (std::exchange(_isPressForNobody, false))
            _isOverUi = true;
        else
            _lastPress.Time = Pointer::SecondsWatched();
        PressOf(button).End(Event(button), isCancelled);
    }

    bool AcceptsPressAt(Vector2 place) const {
        const bool isSamePlace = (place - _lastPress.Place).Length() < 2 * Pointer::DragDistance(_finger);
        std::optional<double> pressedHere;
        // A press that hit nothing may have been for what comes there now.
        if (isSamePlace && _lastPress.Taker != 0)
            pressedHere = _lastPress.Time;
        if (!UiEvents::AcceptsPress(Pointer::HitAt(place + _lean).Object, pressedHere))
            return false;
        const bool isSecond = isSamePlace && Pointer::SecondsWatched() - _lastPress.Time < Pointer::SecondsToLook;
        // A second press that was aimed at a control beside the first one is accepted, too: the first control is still
        // where it was.
        return !isSecond || TakerAt(place + _lean) == _lastPress.Taker ||
               TakerAt(_lastPress.Place + _lastPress.Lean) == _lastPress.Taker;
    }

    void Scroll(Vector2 notches) {
        PointerEvent event = Event();
        event.Scroll = notches;
        UiEvents::SendUp(_hit.Object, &ScrollHandler::OnScroll, event);
    }

    void Leave() {
        _isPresent = false;
        _touchedAt = std::nullopt;
        _lean = {};
        Hover(nullptr);
    }

private:
    // By its id, because it may be gone later.
    static int32_t TakerAt(Vector2 place) {
        Ref<SceneObject> taker = Pointer::TakerOf(Pointer::HitAt(place));
        return taker ? taker->Id() : 0;
    }

    PointerEvent Event(MouseButton button = MouseButton::Left) const {
        PointerEvent event;
        event.Position = _position;
        event.Movement = _movement;
        event.PressPosition = _pressPosition;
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
    Vector2 _pressPosition;
    std::optional<Vector2> _touchedAt;
    Vector2 _lean;
    bool _isPresent = false;
    bool _hasLooked = false;
    bool _isOverUi = false;
    bool _isPressForNobody = false;
    struct {
        Vector2 Place;
        Vector2 Lean;
        int32_t Taker = 0;
        double Time = -1;
    } _lastPress;
    Pointer::Hit _hit;
    // The innermost first.
    std::vector<Ref<SceneObject>> _entered;
    std::array<PointerPress, 4> _presses;
};

// By finger; also those that were lifted, because they may come back for a double click.
ClassWide<std::map<int, Follower>> followers;
ClassWide<double> secondsWatched;
ClassWide<std::optional<std::chrono::nanoseconds>> lastSign;

bool IsSomebodyThere() {
    const std::chrono::nanoseconds now = MonotonicClock::NowWithSleep();
    if (!*lastSign || !InputEvents::OfFrame().empty() || Gamepad::IsInUse())
        *lastSign = now;
    return now - **lastSign < std::chrono::minutes(30);
}

Follower& FollowerOf(int finger) {
    return followers->try_emplace(finger, finger).first->second;
}

void SendTouch(const InputEvent& event) {
    Follower& finger = FollowerOf(event.Finger);
    finger.MoveTo(event.Position);
    if (event.Phase == TouchPhase::Began) {
        finger.Touch();
        finger.Down(MouseButton::Left);
    } else if (event.Phase == TouchPhase::Ended || event.Phase == TouchPhase::Cancelled) {
        finger.Up(MouseButton::Left, event.Phase == TouchPhase::Cancelled);
        finger.Leave();
    }
}

void SendMouse(const InputEvent& event) {
    Follower& mouse = FollowerOf(Pointer::Mouse);
    // Only moves, presses and releases tell where the mouse is.
    if (event.Kind <= InputKind::MouseUp)
        mouse.MoveTo(event.Position);
    if (event.Kind == InputKind::MouseDown)
        mouse.Down(event.Button);
    else if (event.Kind == InputKind::MouseUp)
        mouse.Up(event.Button, event.Phase == TouchPhase::Cancelled);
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

double Pointer::SecondsWatched() {
    return *secondsWatched;
}

bool Pointer::AcceptsPressAt(Vector2 screen, int finger) {
    return FollowerOf(finger).AcceptsPressAt(screen);
}

double Pointer::SecondsHeld(int finger, MouseButton button) {
    return FollowerOf(finger).PressOf(button).SecondsHeld();
}

void Pointer::SpendTouchOn(const SceneObject& object) {
    for (auto& [finger, follower] : *followers) {
        PointerPress& press = follower.PressOf(MouseButton::Left);
        if (finger != Mouse && press.IsHeldOn(object))
            press.Spend();
    }
}

void Pointer::SendEvents() {
    constexpr float LongestLook = 0.1f;
    if (IsSomebodyThere())
        *secondsWatched += std::min(GameTime::UnscaledDelta(), LongestLook);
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
