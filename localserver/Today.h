#pragma once

#include <string>

#include "base/DateTime.h"

namespace LocalServer {

// By UTC, as accounts keep it for what happens once a day.
inline std::string Today() {
    return DateTime::UtcNow().Date().ToIsoText();
}

}  // namespace LocalServer
