#pragma once

#include <cstdint>
#include <functional>
#include <map>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/JsonValue.h"
#include "engine/net/server/HttpServer.h"

// Pushes events to connected clients, on the port of an HttpServer and on its thread. Speaks both revisions of the
// protocol; the client chooses.
class SocketIoServer final : private SocketHandler {
public:
    explicit SocketIoServer(HttpServer& server, std::string path = "/socket.io/");
    // Stops the server first.
    ~SocketIoServer() override;

    // Clients are numbered from 1; a number is not given twice.
    std::function<void(int client)> OnConnect;
    std::function<void(int client)> OnDisconnect;
    std::function<void(int client, const std::string& event, const JsonValue::List& arguments)> OnEvent;

    // False when that client has gone.
    bool Emit(int client, std::string_view event, const std::vector<std::string>& texts);
    void EmitToAll(std::string_view event, const std::vector<std::string>& texts);
    void Disconnect(int client);
    std::vector<int> Clients() const;

private:
    struct Client;

    void Opened(const std::shared_ptr<ServerSocket>& socket) override;
    void Received(ServerSocket& socket, const std::string& text) override;
    void Closed(ServerSocket& socket) override;

    HttpServer& _server;
    std::map<int, Client> _clients;
};
