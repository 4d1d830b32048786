#pragma once

#include <any>
#include <functional>
#include <map>
#include <optional>
#include <vector>

#include "base/Math.h"
#include "engine/Singleton.h"
#include "engine/input/Keyboard.h"

ENUM(DebugCheatManagerSwipeDirection, int32_t, NONE, LEFT, RIGHT, UP, DOWN);

// Switches the commands of testers by chords of keys and swipes of several fingers. It outlives scenes.
class DebugCheatManager : public Singleton<DebugCheatManager> {
    DESCRIBED(DebugCheatManager, Component)

public:
    using SwipeDirection = DebugCheatManagerSwipeDirection;

    struct DebugCheatData {
        // Switches it on; the opposite one switches it off.
        SwipeDirection swipeDirection = SwipeDirection::NONE;
        std::vector<Key> KeyCodes = {};
        int touchCount = 3;
        std::function<void(bool isActive)> OnCheatChange = {};
        // Gets `UserData`, so that one handler can serve several commands.
        std::function<void(const std::any& userData)> OnCheatChangeData = {};
        std::any UserData = {};
        bool IsActive = false;
    };

    // Answers a handle above 0. Whoever goes away removes its commands first.
    int32_t AddCheatCommand(DebugCheatData command);
    void RemoveCheatCommand(int32_t handle) { _cheatCommands.erase(handle); }

    // The player is a tester, and not showing a demo.
    static bool AreToolsAllowed();
    // A chord that is held switches again after this many seconds.
    static constexpr float ChordSeconds = 0.5f;
    static bool IsChordHeld(const std::vector<Key>& keys);

private:
    void OnRegistration() override;
    void EachFrame() override;
    void AddOwnCommands();

    void WatchFingers();
    void Swipe(SwipeDirection direction, int touchCount);
    void WatchKeys();
    // A command may add and remove others.
    void ForEachCommand(const std::function<void(DebugCheatData&)>& visit);
    static void ToggleCheat(DebugCheatData& command) { SetCheatActive(command, !command.IsActive); }
    static void SetCheatActive(DebugCheatData& command, bool active);

    std::map<int32_t, DebugCheatData> _cheatCommands;
    std::optional<Vector2> _startPosition;
    bool _swipeRegistered = false;
    double _lastChangeTime = 0;
};
