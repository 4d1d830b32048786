/*
 * Keeps commands by handle and looks each frame, if the tools are allowed, for a gesture or chord
 * that belongs to one. A swipe sets a command on or off by its direction, while a chord toggles
 * it. Both end in SetCheatActive, which stores the new state before it calls the handlers.
 * Handlers may change the list of commands, so it is walked by way of copied handles.
 */
#include "ui/input/DebugCheatManager.h"

#include <algorithm>
#include <cmath>

#include "engine/GameTime.h"
#include "engine/SceneObject.h"
#include "engine/input/Touches.h"
#include "services/core/ServicesManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/FrameRateCounter.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(DebugCheatManager) {}

namespace {

using enum DebugCheatManagerSwipeDirection;

// The square of a distance in pixels.
constexpr float DebugSwipeDistanceSqr = 500;

// By language.
constexpr Key LanguageKeys[] = {Key::Number1, Key::Number2, Key::Number3, Key::Number4, Key::Number5,
                                Key::Number6, Key::Number7, Key::Number8, Key::Number9, Key::Number0};

// The table follows the order of the enum, and has to change with it.
DebugCheatManagerSwipeDirection GetOppositeDirection(DebugCheatManagerSwipeDirection direction) {
    constexpr DebugCheatManagerSwipeDirection Opposites[] = {NONE, RIGHT, LEFT, DOWN, UP};
    return Opposites[static_cast<size_t>(direction)];
}

DebugCheatManagerSwipeDirection DirectionOf(Vector2 way) {
    if (std::abs(way.x) > std::abs(way.y))
        return way.x > 0 ? RIGHT : LEFT;
    return way.y > 0 ? UP : DOWN;
}

}  // namespace

void DebugCheatManager::OnRegistration() {
    Object().KeepOverSceneChanges();
    AddOwnCommands();
}

// Commands for the floors that cannot know this one.
void DebugCheatManager::AddOwnCommands() {
    // Commands begin inactive, so the first chord or a swipe to the left hides, and the next chord
    // or a swipe to the right shows again.
    AddCheatCommand({.swipeDirection = LEFT,
                     .KeyCodes = {Key::LeftControl, Key::D},
                     .OnCheatChange = [](bool isHidden) { ServicesManager::Instance()->SetHideDebugUi(isHidden); }});
    AddCheatCommand({.swipeDirection = LEFT,
                     .KeyCodes = {Key::LeftControl, Key::F},
                     .OnCheatChange = [](bool isHidden) { *FrameRateCounter::IsHidden = isHidden; }});
    // The handler reads the number back as `int32_t`. The counter must keep exactly this type, or
    // `any_cast` throws.
    for (int32_t language = 0; language < std::ssize(LanguageKeys); language++) {
        AddCheatCommand({.KeyCodes = {Key::LeftAlt, LanguageKeys[language]},
                         .OnCheatChangeData =
                             [](const std::any& number) {
                                 LocalizationManager::ChangeDebugLanguage(std::any_cast<int32_t>(number));
                             },
                         .UserData = language});
    }
}

int32_t DebugCheatManager::AddCheatCommand(DebugCheatData command) {
    // Counts on over restarts, so that an old handle never names a new command.
    static int32_t cheatHandleCount = 0;
    _cheatCommands[++cheatHandleCount] = std::move(command);
    return cheatHandleCount;
}

// Without a settings manager no demo is assumed.
bool DebugCheatManager::AreToolsAllowed() {
    auto settings = SettingsManager::Instance();
    return ServicesManager::AllowTP() && !(settings && settings->DemoMode());
}

// Other keys may be down as well: Control, D and F together switch both commands. An empty chord
// never counts, though `all_of` would be true for it.
bool DebugCheatManager::IsChordHeld(const std::vector<Key>& keys) {
    // A key that comes and goes within one frame counts, too.
    auto isDown = [](Key key) { return Keyboard::IsHeld(key) || Keyboard::WentDown(key); };
    return !keys.empty() && std::ranges::all_of(keys, isDown);
}

void DebugCheatManager::EachFrame() {
    if (!AreToolsAllowed())
        return;
    WatchFingers();
    WatchKeys();
}

void DebugCheatManager::WatchFingers() {
    // Only here does a gesture end. Until fewer than two fingers are left, one that has registered
    // can't switch anything again.
    if (Touches::Count() < 2) {
        _startPosition.reset();
        _swipeRegistered = false;
        return;
    }
    Vector2 position = Touches::All().front().Position;
    if (!_startPosition)
        _startPosition = position;
    Vector2 way = position - *_startPosition;
    // Compares squares, which saves the root: 500 is a way of about 22 pixels. Fingers that moved
    // by (20, 10) are just short of it, and by (20, 11) they swipe to the right.
    if (!_swipeRegistered && way.x * way.x + way.y * way.y > DebugSwipeDistanceSqr)
        Swipe(DirectionOf(way), Touches::Count());
}

void DebugCheatManager::Swipe(SwipeDirection direction, int touchCount) {
    ForEachCommand([&](DebugCheatData& command) {
        if (command.swipeDirection == NONE || command.touchCount != touchCount)
            return;
        // A command for this number of fingers uses the gesture up, even if its direction is
        // another. If there is none for two fingers, a third may still join and swipe.
        _swipeRegistered = true;
        // The state comes from the direction, so the same swipe again calls the handlers with the
        // same value.
        if (command.swipeDirection == direction || command.swipeDirection == GetOppositeDirection(direction))
            SetCheatActive(command, command.swipeDirection == direction);
    });
}

void DebugCheatManager::WatchKeys() {
    // Game time stands still at the speed 0, which only a chord may be left to end.
    if (GameTime::UnscaledNow() < _lastChangeTime + ChordSeconds || !(Keyboard::IsAnyHeld() || Keyboard::WentAnyDown()))
        return;
    ForEachCommand([this](DebugCheatData& command) {
        if (!IsChordHeld(command.KeyCodes))
            return;
        // The pass goes on after this, so several chords held at once all switch in the same
        // frame. The wait then holds for all of them together.
        _lastChangeTime = GameTime::UnscaledNow();
        ToggleCheat(command);
    });
}

void DebugCheatManager::ForEachCommand(const std::function<void(DebugCheatData&)>& visit) {
    std::vector<int32_t> handles;
    for (const auto& [handle, command] : _cheatCommands)
        handles.push_back(handle);
    for (int32_t handle : handles) {
        // A command removed by an earlier one is skipped, and one just added waits for the next
        // pass. A map keeps references to its other entries valid meanwhile.
        if (auto found = _cheatCommands.find(handle); found != _cheatCommands.end())
            visit(found->second);
    }
}

void DebugCheatManager::SetCheatActive(DebugCheatData& command, bool active) {
    command.IsActive = active;
    // A copy, because it may remove its own command.
    const DebugCheatData switched = command;
    // From here on `command` may be gone, so only the copy is used.
    if (switched.OnCheatChange)
        switched.OnCheatChange(active);
    // Called when switched off as well; it isn't told which of the two happened.
    if (switched.OnCheatChangeData)
        switched.OnCheatChangeData(switched.UserData);
}
