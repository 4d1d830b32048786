#pragma once

#include <cstdint>

// What the announcer has commented on in one match. Each board has its own.
class ArenaVOState {
public:
    // The local player has drawn one.
    void OnPlayerProphecyPlayed();

private:
    int32_t _playerProphecyCount = 0;
};
