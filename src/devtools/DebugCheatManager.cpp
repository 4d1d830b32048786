/*
 * Checks the key combinations once in each frame that has a new key press.
 */
#include "devtools/DebugCheatManager.h"

#include <algorithm>

#include "engine/input/Keyboard.h"
#include "services/core/ServicesManager.h"

DESCRIBE(DebugCheatManager) {}

int32_t DebugCheatManager::AddCheatCommand(DebugCheatData command) {
    _cheatCommands[++_cheatHandleCount] = std::move(command);
    return _cheatHandleCount;
}

void DebugCheatManager::EachFrame() {
    if (!Keyboard::WentAnyDown() || !ServicesManager::AllowTP())
        return;
    // Runs over a copy, so that a callback may add or remove commands without breaking the loop.
    for (const auto& [handle, command] : std::map(_cheatCommands)) {
        // One key must be new in this frame, so holding the combination does not repeat it.
        if (std::ranges::all_of(command.KeyCodes, Keyboard::IsHeld) &&
            std::ranges::any_of(command.KeyCodes, Keyboard::WentDown))
            command.OnCheatChange(true);
    }
}
