#pragma once

#include <cstdint>

// What the announcer has commented on in one match. Each board has its own.
class ArenaVOState {
public:
    // To be called when the local player has drawn a prophecy.
    void OnPlayerProphecyPlayed();

private:
    int32_t _playerProphecyCount = 0;
};
