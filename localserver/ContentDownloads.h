#pragma once

#include "engine/net/server/HttpHandlers.h"

namespace LocalServer {

// Hands out the packed content below "/content/". Each file may take some seconds, to try out slow lines.
void ServeContent(HttpHandlers& handlers, double secondsPerFile = 0);

}  // namespace LocalServer
