#pragma once

#include "config/GameConfiguration.h"

namespace LocalServer {

// The content that the client ships, as its authors wrote it. Read with the first call.
const GameConfiguration& Content();

}  // namespace LocalServer
