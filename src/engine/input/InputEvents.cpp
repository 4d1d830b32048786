#include "engine/input/InputEvents.h"

#include <algorithm>
#include <cmath>
#include <utility>

#include "base/Lists.h"
#include "engine/GameTime.h"
#include "engine/input/DeviceState.h"
#include "engine/input/WindowEvents.h"

ClassWide<DeviceState> DeviceState::The;

float WheelNotches::Add(float notches) {
    // The seconds without a movement that end a swipe, and the part of a notch that makes one.
    constexpr float Rest = 0.1f, LeastSwipe = 0.5f;
    // Seconds for each notch. Under X11, a swipe takes 0.016 to 0.028.
    constexpr float QuickestWheel = 0.04f;
    if (notches == 0)
        return 0;
    // What this frame tells may have waited since the last one.
    const double now = GameTime::UnscaledNow(), earliest = now - GameTime::UnscaledDelta();
    const bool goesOn = notches * _sum > 0 && earliest - _lastMove < Rest;
    if (!goesOn && (_isCounted || notches * _sum < 0))
        *this = {};
    _lastMove = now;
    _sum += notches;
    _isSwipe |= notches != std::round(notches);
    if (_isSwipe && (_isCounted || std::abs(_sum) < LeastSwipe))
        return 0;
    if (!std::exchange(_isCounted, true)) {
        _begin = now;
        return _isSwipe ? std::copysign(1.f, notches) : notches;
    }
    return now - _begin < QuickestWheel * (std::abs(_sum) - 1) ? 0 : notches;
}

namespace {

void TakeTouch(DeviceState& state, const InputEvent& event) {
    Touch* touch = Lists::Find(state.Touches, event.Finger, &Touch::Finger);
    if (!touch) {
        if (event.Phase == TouchPhase::Began)
            state.Touches.push_back({event.Finger, event.Position, {}, TouchPhase::Began});
        return;
    }
    touch->Movement += event.Position - touch->Position;
    touch->Position = event.Position;
    // A touch that began in this frame counts as begun, however far it has moved since.
    if (touch->Phase != TouchPhase::Began || event.Phase != TouchPhase::Moved)
        touch->Phase = event.Phase;
}

bool IsOver(const Touch& touch) {
    return touch.Phase == TouchPhase::Ended || touch.Phase == TouchPhase::Cancelled;
}

bool IsIgnored(const DeviceState& state, const InputEvent& event) {
    if (event.Kind != InputKind::TouchChanged || state.AllowsSeveralTouches)
        return false;
    if (event.Phase == TouchPhase::Began)
        return !std::ranges::all_of(state.Touches, IsOver);
    return !Lists::Find(state.Touches, event.Finger, &Touch::Finger);
}

bool IsPress(const InputEvent& event) {
    return event.Kind == InputKind::MouseDown ||
           (event.Kind == InputKind::TouchChanged && event.Phase == TouchPhase::Began);
}

bool ChangesText(const InputEvent& event) {
    return event.Kind == InputKind::Written ||
           (event.Kind == InputKind::KeyDown && (event.Key == Key::Backspace || event.Key == Key::Delete));
}

void BeginFrame(DeviceState& state) {
    state.Wheel = {};
    state.Buttons.BeginFrame();
    state.Keys.BeginFrame();
    std::erase_if(state.Touches, IsOver);
    for (Touch& touch : state.Touches) {
        touch.Phase = TouchPhase::Still;
        touch.Movement = {};
    }
}

void Take(DeviceState& state, InputEvent& event) {
    if (event.Kind <= InputKind::MouseUp)
        state.MousePosition = event.Position;
    switch (event.Kind) {
        case InputKind::MouseDown:
            state.Buttons.Press(static_cast<size_t>(event.Button));
            break;
        case InputKind::MouseUp:
            state.Buttons.Release(static_cast<size_t>(event.Button));
            break;
        case InputKind::Wheel:
            state.Wheel += event.Position;
            break;
        case InputKind::TouchChanged:
            TakeTouch(state, event);
            break;
        case InputKind::KeyDown:
            if (!event.IsRepeat)
                state.Keys.Press(static_cast<size_t>(event.Key));
            break;
        case InputKind::KeyUp:
            state.Keys.Release(static_cast<size_t>(event.Key));
            break;
        default:
            break;
    }
    event.HasShift = Keyboard::IsShiftHeld();
    event.HasControl = Keyboard::IsControlHeld();
    event.HasAlt = Keyboard::IsAltHeld();
}

}  // namespace

void InputEvents::Add(InputEvent event) {
    DeviceState::The->Waiting.push_back(std::move(event));
}

const std::vector<InputEvent>& InputEvents::OfFrame() {
    return DeviceState::The->OfFrame;
}

void InputEvents::Take() {
    TakeWindowEvents();
    DeviceState& state = *DeviceState::The;
    BeginFrame(state);
    state.OfFrame.clear();
    auto event = state.Waiting.begin();
    while (event != state.Waiting.end()) {
        // The pointer is heard before the keys of its frame, so a press on "Send" waits for the letters before it.
        if (IsPress(*event) && std::ranges::any_of(state.OfFrame, &ChangesText))
            break;
        InputEvent& next = *event++;
        if (IsIgnored(state, next))
            continue;
        ::Take(state, next);
        state.OfFrame.push_back(std::move(next));
        // Tab leads to another text field within this frame. What was written after it waits for the next frame, and
        // for that field.
        if (state.OfFrame.back().Kind == InputKind::KeyDown && state.OfFrame.back().Key == Key::Tab)
            break;
    }
    state.Waiting.erase(state.Waiting.begin(), event);
    state.Wheel.y = state.Notches.Add(state.Wheel.y);
}

bool InputEvents::HasFocus() {
    return DeviceState::The->HasFocus;
}

void InputEvents::SetFocus(bool focus) {
    DeviceState& state = *DeviceState::The;
    state.HasFocus = focus;
    if (focus)
        return;
    // Without the focus, the client never hears that something is released, so all of it is released now.
    for (size_t key = 0; key < state.Keys.Held.size(); key++) {
        if (state.Keys.Held[key])
            Add({.Kind = InputKind::KeyUp, .Key = static_cast<Key>(key)});
    }
    LetGo();
}

void InputEvents::LetGo() {
    const DeviceState& state = *DeviceState::The;
    for (size_t button = 0; button < state.Buttons.Held.size(); button++) {
        if (state.Buttons.Held[button])
            Add({.Kind = InputKind::MouseUp,
                 .Position = state.MousePosition,
                 .Button = static_cast<MouseButton>(button),
                 .Phase = TouchPhase::Cancelled});
    }
    for (const Touch& touch : state.Touches) {
        Add({.Kind = InputKind::TouchChanged,
             .Position = touch.Position,
             .Finger = touch.Finger,
             .Phase = TouchPhase::Cancelled});
    }
}
