#pragma once

#include <map>
#include <string>

#include "engine/net/server/SocketIoServer.h"
#include "localserver/LocalBackend.h"

namespace LocalServer {

// Carries the backend's pushes to the clients that are connected.
class PushChannel {
public:
    PushChannel(HttpServer& server, LocalBackend& backend);

private:
    // The session of each client that has told who it is.
    std::map<int, std::string> _tokens;
    SocketIoServer _sockets;
};

}  // namespace LocalServer
