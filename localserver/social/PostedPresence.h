#pragma once

#include <cstdint>

#include "base/JsonValue.h"

namespace LocalServer {

// What a player's client has told last of what the player is doing.
struct PostedPresence {
    // As friends get it, but for the state.
    JsonValue Info;
    JsonValue State;
    // In seconds since 1970.
    int64_t Expires = 0;
};

}  // namespace LocalServer
