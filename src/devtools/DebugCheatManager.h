/*
 * Keeps callbacks under numbered handles, which callers use to take them back.
 */
#pragma once

#include <functional>
#include <map>
#include <vector>

#include "engine/Singleton.h"
#include "engine/input/Keyboard.h"

// Runs commands of developers when their keys are pressed.
// STAND-IN
class DebugCheatManager : public Singleton<DebugCheatManager> {
    DESCRIBED(DebugCheatManager, Component)

public:
    struct DebugCheatData {
        std::vector<Key> KeyCodes = {};
        std::function<void(bool)> OnCheatChange = {};
    };

    // Keep the returned handle for `RemoveCheatCommand`.
    int32_t AddCheatCommand(DebugCheatData command);
    // An unknown handle changes nothing.
    void RemoveCheatCommand(int32_t handle) { _cheatCommands.erase(handle); }

private:
    void EachFrame() override;

    std::map<int32_t, DebugCheatData> _cheatCommands;
    // The last handle given out; they start at 1.
    int32_t _cheatHandleCount = 0;
};
