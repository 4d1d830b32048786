#pragma once

#include <string>

#include "config/match/UserEmoteType.h"
#include "match/session/PlayerControllerType.h"

// What a player says, in the words and the voice of their avatar.
struct UserEmoteData {
    PlayerControllerType PlayerType = PlayerControllerType::Player;
    UserEmoteType EmoteType = UserEmoteType::Hello;
    std::string EmoteKey = {};
    // Empty = silent.
    std::string AudioPath = {};
    uint32_t ContentPackIndex = 0;
};
