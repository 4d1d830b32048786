#pragma once

#include <string>

#include "base/Files.h"
#include "localserver/PushChannel.h"

// The backend in a server of its own, which can go away and come back.
struct RunningBackend {
    HttpServer Server;
    LocalServer::LocalBackend Backend;
    LocalServer::PushChannel Channel{Server, Backend};

    explicit RunningBackend(const std::string& folder = Files::PersistentFolder(), int port = 0)
        : Server({.Port = port, .MostBodyBytes = LocalServer::LocalBackend::MostRequestBytes}),
          Backend(Server.Handlers, folder) {
        Server.Start();
    }
    // The server stops before the backend goes, which its handlers call.
    ~RunningBackend() { Server.Stop(); }
    void Push(const PushType& type, std::string payload) {
        Server.Run([&] { Backend.Push("", type, payload); });
    }
};
