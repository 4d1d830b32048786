#include "engine/ui/Pointer.h"

#include <algorithm>
#include <map>
#include <vector>

#include "base/ClassWide.h"
#include "base/StableSort.h"
#include "engine/GameTime.h"
#include "engine/input/InputEvents.h"
#include "engine/ui/Canvas.h"
#include "engine/ui/Graphic.h"
#include "engine/ui/GraphicWalk.h"
#include "engine/ui/Selection.h"
#include "engine/ui/UiEvents.h"

// --- What lies under a point ---

namespace {

using Corners = std::array<Vector3, 4>;

// Where a ray meets the plane of a rectangle in the world; none when it never does.
std::optional<Vector3> MeetPlane(const Ray& ray, const Corners& corners, bool isBothWays) {
    Vector3 normal = Cross(corners[1] - corners[0], corners[3] - corners[0]);
    float approach = Dot(ray.Direction, normal);
    if (approach == 0)
        return std::nullopt;
    float distance = Dot(corners[0] - ray.Origin, normal) / approach;
    return distance >= 0 || isBothWays ? std::optional(ray.At(distance)) : std::nullopt;
}

bool Contains(const Corners& corners, const Vector3& point) {
    Vector3 up = corners[1] - corners[0], right = corners[3] - corners[0], offset = point - corners[0];
    float x = Dot(offset, right), y = Dot(offset, up);
    return x >= 0 && y >= 0 && x < Dot(right, right) && y < Dot(up, up);
}

bool IsLetThrough(const SceneObject& object, Vector2 screen, const Camera* camera) {
    for (Ref<const SceneObject> above = &object; above; above = above->Parent()) {
        bool accepts = true;
        above->ForEachEnabled<HitFilter>([&](HitFilter& filter) { accepts &= filter.AcceptsHit(screen, camera); });
        if (!accepts)
            return true;
    }
    return false;
}

Ref<SceneObject> HitOn(Canvas& canvas, Vector2 screen) {
    const Camera* camera = canvas.Camera().Get();
    Ray ray = camera ? camera->ScreenToRay(screen) : Ray{Vector3(screen), Vector3::Forward};
    std::vector<SceneObject*> hits;
    ForEachGraphic(canvas.Object(), [&](Graphic& graphic, const GraphicSurroundings& around) {
        if (!graphic.IsPointerTarget() || !around.Groups.BlocksPointer)
            return;
        Corners corners = graphic.Rectangle().WorldCorners();
        auto point = MeetPlane(ray, corners, !camera);
        if (point && Contains(corners, *point) &&
            std::all_of(around.Clip.begin(), around.Clip.end(),
                        [&](const ClipArea& area) { return Contains(area.Corners, *point); }))
            hits.push_back(&graphic.Object());
    });
    auto hit = std::find_if(hits.rbegin(), hits.rend(),
                            [&](SceneObject* object) { return !IsLetThrough(*object, screen, camera); });
    return hit == hits.rend() ? nullptr : *hit;
}

}  // namespace

Pointer::Hit Pointer::HitAt(Vector2 screen) {
    // The last drawn first.
    std::vector<Canvas*> canvases(Canvas::All().rbegin(), Canvas::All().rend());
    auto order = [](Canvas* canvas) { return canvas->Camera() ? canvas->Camera()->Order() : 0; };
    StableSort(canvases, [&](Canvas* a, Canvas* b) {
        return order(a) != order(b) ? order(a) > order(b) : a->Distance() < b->Distance();
    });
    for (Canvas* canvas : canvases) {
        if (Ref<SceneObject> object = HitOn(*canvas, screen))
            return {object, canvas->Camera()};
    }
    return {};
}

// --- Presses, drags and hovering ---

namespace {

// One button of the mouse, or one finger.
class Press {
public:
    bool IsHeld() const { return _isHeld; }
    bool Prevents(const SceneObject& object) const { return _isHeld && !_mayClick && _event.Pressed.Get() == &object; }

    void Begin(PointerEvent event, const Ref<Camera>& camera) {
        _isHeld = _mayClick = true;
        _isDragging = false;
        event.PressPosition = event.Position;
        event.PressCamera = camera;
        _clickHandler = UiEvents::FindHandler<PointerClickHandler>(event.Under);
        event.ClickCount = _event.ClickCount = CountClick();

        Ref<SceneObject> selected = Selection::Current();
        if (selected && selected != UiEvents::FindHandler<SelectHandler>(event.Under))
            Selection::Clear();
        Ref<SceneObject> pressed = UiEvents::FindHandler<PointerDownHandler>(event.Under);
        event.Pressed = pressed ? pressed : _clickHandler;
        UiEvents::Send(event.Pressed, &PointerDownHandler::OnPointerDown, event);

        event.Dragged = UiEvents::FindHandler<DragHandler>(event.Under);
        UiEvents::Send(event.Dragged, &PrepareDragHandler::OnPrepareDrag, event);
        _event = event;
    }

    void Move(const PointerEvent& pointer) {
        if (!_isHeld)
            return;
        Follow(pointer);
        bool isFar = (_event.Position - _event.PressPosition).Length() >= Pointer::DragDistance;
        if (!_isDragging && _event.Dragged && (isFar || !_event.WaitsForDistance)) {
            _isDragging = true;
            _mayClick = _event.Pressed == _event.Dragged;
            Send(_event.Dragged, &BeginDragHandler::OnBeginDrag);
        }
        if (_isDragging)
            Send(_event.Dragged, &DragHandler::OnDrag);
    }

    void End(const PointerEvent& pointer, bool isCancelled) {
        if (!std::exchange(_isHeld, false))
            return;
        Follow(pointer);
        Send(_event.Pressed, &PointerUpHandler::OnPointerUp);
        Ref<SceneObject> handler = UiEvents::FindHandler<PointerClickHandler>(_event.Under);
        if (_mayClick && !isCancelled && handler && handler == _clickHandler)
            Send(handler, &PointerClickHandler::OnPointerClick);
        if (!_isDragging)
            return;
        if (!isCancelled)
            Send(UiEvents::FindHandler<DropHandler>(_event.Under), &DropHandler::OnDrop);
        Send(_event.Dragged, &EndDragHandler::OnEndDrag);
        _isDragging = false;
    }

private:
    void Follow(const PointerEvent& pointer) {
        _event.Position = pointer.Position;
        _event.Movement = pointer.Movement;
        _event.Under = pointer.Under;
    }

    // Each event starts unused.
    template <class Handler>
    void Send(const Ref<SceneObject>& object, void (Handler::*handle)(PointerEvent&)) {
        PointerEvent event = _event;
        UiEvents::Send(object, handle, event);
    }

    int CountClick() {
        double now = GameTime::RealSinceStart();
        bool isQuick = now - _lastPress <= Pointer::DoubleClickTime && _clickHandler == _lastHandler;
        _lastPress = now;
        _lastHandler = _clickHandler;
        return isQuick ? _event.ClickCount + 1 : 1;
    }

    PointerEvent _event;
    Ref<SceneObject> _clickHandler;
    bool _isHeld = false;
    bool _isDragging = false;
    bool _mayClick = false;

    double _lastPress = -1;
    Ref<SceneObject> _lastHandler;
};

// The mouse or one finger.
class Follower {
public:
    explicit Follower(int finger = Pointer::Mouse) : _finger(finger) {}

    bool IsOverUi() const { return _isOverUi; }
    Press& PressOf(MouseButton button) { return _presses[static_cast<size_t>(button)]; }
    const std::array<Press, 4>& Presses() const { return _presses; }

    void MoveTo(Vector2 position) {
        _movement = _isPresent ? position - _position : Vector2();
        _position = position;
        _isPresent = true;
        Look();
        if (_movement == Vector2())
            return;
        for (Press& press : _presses)
            press.Move(Event());
    }

    void BeginFrame() {
        _hasLooked = false;
        _isOverUi &= _isPresent;
    }
    // The UI moves under a pointer that rests.
    void EndFrame() {
        if (_isPresent && !_hasLooked)
            Look();
    }

    void Look() {
        _hasLooked = true;
        _hit = Pointer::HitAt(_position);
        _isOverUi = static_cast<bool>(_hit.Object);
        Hover(_hit.Object);
    }

    void Down(MouseButton button) { PressOf(button).Begin(Event(button), _hit.Camera); }
    void Up(MouseButton button, bool isCancelled = false) { PressOf(button).End(Event(button), isCancelled); }

    void Scroll(Vector2 notches) {
        PointerEvent event = Event();
        event.Scroll = notches;
        UiEvents::SendUp(_hit.Object, &ScrollHandler::OnScroll, event);
    }

    void Leave() {
        _isPresent = false;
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
    bool _isPresent = false;
    bool _hasLooked = false;
    bool _isOverUi = false;
    Pointer::Hit _hit;
    // The innermost first.
    std::vector<Ref<SceneObject>> _entered;
    std::array<Press, 4> _presses;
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
    return FollowerOf(finger).IsOverUi();
}

bool Pointer::MayClick(const SceneObject& object) {
    return std::none_of(followers->begin(), followers->end(), [&](const auto& follower) {
        const auto& presses = follower.second.Presses();
        return std::any_of(presses.begin(), presses.end(), [&](const Press& press) { return press.Prevents(object); });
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
