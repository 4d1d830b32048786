#pragma once

#include <string>

#include "base/Files.h"
#include "localserver/PushChannel.h"

// The backend in a server of its own, which can go away and come back.
struct RunningBackend {
    HttpServer Server;
    LocalServer::LocalBackend Backend;
    LocalServer::PushChannel Channel{Server, Backend};

    explicit RunningBackend(const std::string& stateFile = Files::Join(Files::PersistentFolder(), "state.json"),
                            int port = 0)
        : Server({.Port = port}), Backend(Server.Handlers, stateFile) {
        Server.Start();
    }
    void Push(std::string type, std::string payload) {
        Server.Run([&] { Backend.Push("", type, payload); });
    }
};
