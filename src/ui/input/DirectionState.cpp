/*
 * Turns the state of sticks and buttons into four channels of directions, once per frame.
 * HardwareState has to be updated first, as DirectionState reads from it. Each channel finds its
 * raw direction, passes it through its own DirectionFilter, and lets RepeatState count from what
 * the filter reports. The filtered result is kept until the next frame, where it also decides
 * which sector the stick is slow to leave.
 */
#include "ui/input/DirectionState.h"

#include <algorithm>
#include <cmath>
#include <numbers>
#include <span>

#include "base/Lists.h"
#include "engine/GameTime.h"

namespace GamepadInput {

namespace {

constexpr float OneSixteenthOfACircle = std::numbers::pi_v<float> / 8;
constexpr float OneEightOfACircle = std::numbers::pi_v<float> / 4;
constexpr float ThreeDegrees = std::numbers::pi_v<float> / 60;
constexpr float WholeCircle = 2 * std::numbers::pi_v<float>;

// The angles of a direction, from right over down, in units of half a sector. An edge belongs to the sector that ends
// there. Left lies at both ends of the circle.
struct Sector {
    GamepadInput::Direction Direction;
    float From, To;
};
constexpr Sector EightWay[] = {
    {Direction::Left, -9, -7}, {Direction::UpLeft, -7, -5},  {Direction::Up, -5, -3}, {Direction::UpRight, -3, -1},
    {Direction::Right, -1, 1}, {Direction::DownRight, 1, 3}, {Direction::Down, 3, 5}, {Direction::DownLeft, 5, 7},
};
constexpr Sector FourWay[] = {
    {Direction::Left, -5, -3}, {Direction::Up, -3, -1}, {Direction::Right, -1, 1}, {Direction::Down, 1, 3}};

// Widens the sector by three degrees at both ends. The second test is for Left, which begins below
// -180: an angle of 170 lies in it as -190.
bool Contains(const Sector& sector, float unit, float angle) {
    float from = sector.From * unit - ThreeDegrees, to = sector.To * unit + ThreeDegrees;
    return (angle > from && angle <= to) || (angle - WholeCircle > from && angle - WholeCircle <= to);
}

// The former direction stays until the stick has clearly left its sector.
Direction DirectionOf(Vector2 stick, Direction before, std::span<const Sector> sectors, float unit) {
    constexpr float Nothing = 1e-5f;
    if (stick.Length() < Nothing)
        return Direction::None;
    float angle = std::atan2(stick.y, stick.x);
    if (auto last = Lists::Find(sectors, before, &Sector::Direction); last && Contains(*last, unit, angle))
        return before;
    // The first sector that ends at or after the angle is the right one. Beyond the last end, at
    // 170 degrees for example, only Left remains.
    auto sector = std::ranges::find_if(sectors, [&](const Sector& one) { return angle <= one.To * unit; });
    return sector == sectors.end() ? Direction::Left : sector->Direction;
}

struct CrossDirection {
    ButtonType First, Second;
    GamepadInput::Direction Direction;
};
using enum ButtonType;
// Diagonals come first because the first match wins. A straight direction names its button twice,
// so one test serves both kinds. With up and left held, the whole table gives UpLeft, and the part
// without diagonals gives Left.
constexpr CrossDirection Cross[] = {
    {DPad_Up, DPad_Left, Direction::UpLeft},     {DPad_Up, DPad_Right, Direction::UpRight},
    {DPad_Left, DPad_Down, Direction::DownLeft}, {DPad_Right, DPad_Down, Direction::DownRight},
    {DPad_Left, DPad_Left, Direction::Left},     {DPad_Right, DPad_Right, Direction::Right},
    {DPad_Up, DPad_Up, Direction::Up},           {DPad_Down, DPad_Down, Direction::Down},
};
constexpr std::span CrossWithoutDiagonals = std::span(Cross).subspan<4>();

Direction DirectionOf(const HardwareState::ButtonState& buttons, std::span<const CrossDirection> cross) {
    auto isDown = [&](ButtonType button) { return buttons.IsDown[static_cast<size_t>(button)]; };
    auto held = std::ranges::find_if(cross, [&](const auto& one) { return isDown(one.First) && isDown(one.Second); });
    return held == cross.end() ? Direction::None : held->Direction;
}

}  // namespace

void HardwareState::Update(const HardwareMapping& mapping) {
    std::ranges::transform(mapping.StickToBrannicInput, Sticks.Vector.begin(), &MappingUtils::GetStickVector);
    for (size_t button = 0; button < Buttons.IsDown.size(); button++) {
        bool isDown = MappingUtils::IsButtonDown(mapping.ButtonToBrannicInput[button]);
        // Needs the state of the frame before, so it must come ahead of the next line. A second
        // update in the same frame would lose the press.
        Buttons.PressedThisFrame[button] = isDown && !Buttons.IsDown[button];
        Buttons.IsDown[button] = isDown;
    }
}

// Called each frame with the raw direction. `_current` is what the stick points to now, and
// `_previous` the last one that counted before it. If Left is held and the stick moves to Up, Left
// stays held for 0.1 seconds, and then Up is pressed. Letting go before that presses nothing.
DirectionFilter::State DirectionFilter::Update(Direction direction) {
    double now = GameTime::UnscaledNow();
    Direction pressed = Direction::None;
    // Comes before the new direction is looked at, so one that was held long enough still counts
    // in the frame in which it is left.
    if (!_current.Consumed && _current.Direction != Direction::None &&
        now - _current.StartTime_UnscaledTime >= HoldTime_Seconds) {
        _current.Consumed = true;
        pressed = _current.Direction;
    }
    if (direction == Direction::None) {
        // A flick: nothing has counted since the stick was at rest, so the short direction is
        // pressed now, and is held for this one frame.
        if (!_current.Consumed && !_previous.Consumed)
            pressed = _current.Direction;
        _previous = _current = {};
    } else if (direction != _current.Direction) {
        // One that hasn't counted is forgotten, and the older `_previous` stays held.
        if (_current.Consumed)
            _previous = _current;
        _current = {false, direction, now};
    }
    if (pressed != Direction::None)
        return {pressed, pressed};
    if (_current.Consumed)
        return {direction};
    return {_previous.Consumed ? _previous.Direction : Direction::None};
}

// A press must come with `isDownThisFrame`, which sets the first time. Without it the last branch
// would count repeats from the time 0.
void RepeatState::Update(bool isDown, bool isDownThisFrame) {
    double now = GameTime::UnscaledNow();
    RepeatCount = 0;
    if (!isDown) {
        NextRepeatTime_UnscaledTime = 0;
    } else if (isDownThisFrame) {
        NextRepeatTime_UnscaledTime = now + InitialDelay_Seconds;
    } else if (now >= NextRepeatTime_UnscaledTime) {
        // Pressed at 10.0, the first repeat is due at 10.5. If the next frame comes only at 10.85,
        // it is 0.35 late and counts 3, for 10.5, 10.65 and 10.8. The next is due at 10.95, so the
        // rhythm is kept.
        double late = now - NextRepeatTime_UnscaledTime;
        RepeatCount = static_cast<int>(late / RepeatDelay_Seconds) + 1;
        NextRepeatTime_UnscaledTime = now + RepeatDelay_Seconds - std::fmod(late, RepeatDelay_Seconds);
    }
}

void DirectionState::Update(const HardwareState& hardware) {
    auto [left, right] = hardware.Sticks.Vector;
    Direction primary = DirectionOf(left, GetDirection(Type::Primary), EightWay, OneSixteenthOfACircle);
    // The cross is asked only while the stick is at rest.
    if (primary == Direction::None)
        primary = DirectionOf(hardware.Buttons, Cross);
    WriteToDirectionState(Type::Primary, primary);

    Direction fourWay = DirectionOf(left, GetDirection(Type::Primary_FourWay), FourWay, OneEightOfACircle);
    if (fourWay == Direction::None)
        fourWay = DirectionOf(hardware.Buttons, CrossWithoutDiagonals);
    WriteToDirectionState(Type::Primary_FourWay, fourWay);

    WriteToDirectionState(Type::Secondary,
                          DirectionOf(right, GetDirection(Type::Secondary), EightWay, OneSixteenthOfACircle));
    WriteToDirectionState(Type::Secondary_FourWay,
                          DirectionOf(right, GetDirection(Type::Secondary_FourWay), FourWay, OneEightOfACircle));
}

void DirectionState::WriteToDirectionState(Type type, Direction direction) {
    auto channel = static_cast<size_t>(type);
    auto [held, pressed] = _filters[channel].Update(direction);
    _direction[channel] = held;
    _directionThisFrame[channel] = pressed;
    // A new direction arrives as pressed, so the long delay starts again with it.
    _repeats[channel].Update(held != Direction::None, pressed != Direction::None);
}

Direction DirectionState::GetDirection(Type type) const {
    return type < Type::Count ? _direction[static_cast<size_t>(type)] : Direction::None;
}

DirectionState::DirectionEvent DirectionState::GetDirectionThisFrame(Type type, bool allowRepeat) const {
    if (type >= Type::Count)
        return {};
    auto channel = static_cast<size_t>(type);
    // A press comes first and counts once; repeats are told only to those who ask for them.
    if (_directionThisFrame[channel] != Direction::None)
        return {_directionThisFrame[channel], 1};
    int repeats = _repeats[channel].RepeatCount;
    return allowRepeat && repeats > 0 ? DirectionEvent{_direction[channel], repeats} : DirectionEvent();
}

}  // namespace GamepadInput
