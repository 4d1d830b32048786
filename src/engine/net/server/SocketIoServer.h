#pragma once

#include <functional>
#include <initializer_list>
#include <map>
#include <string>
#include <string_view>

#include "base/JsonValue.h"
#include "engine/net/server/HttpServer.h"

struct SocketIoPacket;

// Pushes events to connected clients, on the port and thread of an HttpServer.
class SocketIoServer final : private SocketHandler {
public:
    // Speaks the revision of the protocol that the client asks for, or always 3, as older servers do.
    enum class Revisions : uint8_t { Both, Only3 };
    explicit SocketIoServer(HttpServer& server, Revisions revisions = Revisions::Both);
    // Stops the server first.
    ~SocketIoServer() override;

    // Clients are numbered from 1; no number is given twice.
    std::function<void(int client)> OnConnect = [](int) {};
    std::function<void(int client)> OnDisconnect = [](int) {};
    std::function<void(int client, const std::string& event, const std::string& text)> OnEvent = [](auto&&...) {};

    // Nothing happens when that client has gone.
    void Emit(int client, std::string_view event, std::initializer_list<std::string_view> texts);
    void EmitToAll(std::string_view event, std::initializer_list<std::string_view> texts);
    void Disconnect(int client);

private:
    struct Client {
        ServerSocket* Socket;
        int Revision;
        bool IsConnected = false;
        int PingsWithoutAnswer = 0;

        void Send(const SocketIoPacket& packet) const;
    };

    void Opened(ServerSocket& socket) override;
    void Received(ServerSocket& socket, const std::string& text) override;
    void Closed(ServerSocket& socket) override;
    void Connect(int number);
    void CheckAll();
    int NumberOf(const ServerSocket& socket) const;

    HttpServer& _server;
    const Revisions _revisions;
    std::map<int, Client> _clients;
    int _lastClient = 0;
};
