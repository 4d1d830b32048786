#pragma once

#include <string>

#include "localserver/LocalBackend.h"

namespace LocalServer {

// What players do just now, as their clients tell it with each change, and twice a minute.
namespace Presence {

// As clients get it. Who is blocked sees no way to watch, and is not told why.
JsonValue Describe(LocalBackend& backend, const std::string& ouid, const std::string& reader);
// False also for whoever has told nothing yet: that player may have forbidden it, or asked to be left alone.
bool AllowsWatching(const LocalBackend& backend, const std::string& ouid);

}  // namespace Presence

}  // namespace LocalServer
