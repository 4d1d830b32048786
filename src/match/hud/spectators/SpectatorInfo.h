#pragma once

#include <string>

// Somebody who watches the match.
struct SpectatorInfo {
    std::string nickname;
    // Sees the hands of both players.
    bool isDualSpectating = false;
};
