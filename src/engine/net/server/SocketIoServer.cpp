/*
 * Translates between the text messages of WebSockets and Socket.IO packets, with one map entry for
 * each open socket. A socket gets its number and greeting in Opened, takes part in events once
 * Connect has answered it, and loses its entry in Closed. A timer closes sockets that stay silent.
 * The map has no lock, so everything here has to run on the server's thread.
 */
#include "engine/net/server/SocketIoServer.h"

#include <algorithm>

#include "engine/net/SocketIoPacket.h"

using Kind = SocketIoPacket::Kind;

static constexpr int PingSeconds = 25;
// Only told to the client in the greeting; CheckAll counts its own rounds instead.
static constexpr int SilentSeconds = 20;

SocketIoServer::SocketIoServer(HttpServer& server, Revisions revisions) : _server(server), _revisions(revisions) {
    server.AddSockets("/socket.io/", *this);
    server.Every(PingSeconds, [this] { CheckAll(); });
}

SocketIoServer::~SocketIoServer() {
    // The server refers to this object as a handler and in the timer, so it has to stop while the
    // map still exists.
    _server.Stop();
}

void SocketIoServer::Emit(int client, std::string_view event, std::initializer_list<std::string_view> texts) {
    auto found = _clients.find(client);
    if (found != _clients.end() && found->second.IsConnected)
        found->second.Send(SocketIoPacket::MakeEvent(event, texts));
}

// Emit passes over sockets that are open but not connected yet.
void SocketIoServer::EmitToAll(std::string_view event, std::initializer_list<std::string_view> texts) {
    for (const auto& [number, client] : _clients)
        Emit(number, event, texts);
}

void SocketIoServer::Disconnect(int client) {
    auto found = _clients.find(client);
    if (found == _clients.end())
        return;
    found->second.Send({Kind::Disconnect});
    // The entry stays until Closed comes for the socket, which then calls OnDisconnect.
    found->second.Socket->Close();
}

void SocketIoServer::Client::Send(const SocketIoPacket& packet) const {
    Socket->Send(packet.Write());
}

void SocketIoServer::Opened(ServerSocket& socket) {
    int number = ++_lastClient;
    // Anything but "3" leads to revision 4, unless the server speaks only 3.
    bool wants3 = _revisions == Revisions::Only3 || socket.Opening().Parameter("EIO") == "3";
    Client& client = _clients[number] = {&socket, wants3 ? 3 : 4};

    JsonValue greeting;
    greeting.Set("sid", std::to_string(number));
    greeting.Set("upgrades", JsonValue::List());
    // Both times go out in milliseconds: 25000 and 20000.
    greeting.Set("pingInterval", PingSeconds * 1000);
    greeting.Set("pingTimeout", SilentSeconds * 1000);
    client.Send({Kind::Open, greeting});
    // A client of revision 3 is connected unasked; one of revision 4 has to send a connect packet
    // first.
    if (client.Revision == 3)
        Connect(number);
}

void SocketIoServer::Connect(int number) {
    Client& client = _clients[number];
    JsonValue answer;
    if (client.Revision == 4)
        answer.Set("sid", std::to_string(number));
    client.Send({Kind::Connect, answer});
    // A repeated connect packet is answered again, but OnConnect runs once. The flag is set before
    // the call, so that OnConnect can already Emit to this client.
    if (!std::exchange(client.IsConnected, true))
        OnConnect(number);
}

void SocketIoServer::Received(ServerSocket& socket, const std::string& text) {
    int number = NumberOf(socket);
    Client& client = _clients[number];
    // Any message is a sign of life, not just a pong.
    client.PingsWithoutAnswer = 0;
    SocketIoPacket packet = SocketIoPacket::Read(text);
    // Events that come before the connect are dropped. Of the others, only the name and the first
    // argument are passed on.
    if (packet.What == Kind::Ping)
        client.Send({Kind::Pong});
    else if (packet.What == Kind::Connect)
        Connect(number);
    else if (packet.What == Kind::Disconnect || packet.What == Kind::Close)
        socket.Close();
    else if (packet.What == Kind::Event && client.IsConnected)
        OnEvent(number, packet.Content[size_t{0}].AsText(), packet.Content[1].AsText());
}

void SocketIoServer::Closed(ServerSocket& socket) {
    int number = NumberOf(socket);
    // Read before the entry goes. OnDisconnect runs after the erase, so an Emit to this number
    // from there reaches nobody.
    bool wasConnected = _clients[number].IsConnected;
    _clients.erase(number);
    if (wasConnected)
        OnDisconnect(number);
}

// A silent client is counted from 0 to 1, then to 2, and the third round closes it: 50 to 75
// seconds after its last message.
void SocketIoServer::CheckAll() {
    for (auto& [number, client] : _clients) {
        // Clients of revision 3 send the pings themselves, and one may just have missed this moment.
        if (client.PingsWithoutAnswer++ >= 2)
            client.Socket->Close();
        else if (client.Revision == 4)
            client.Send({Kind::Ping});
    }
}

// Works only between Opened and Closed of this socket, as the found entry is read without a check
// for the end.
int SocketIoServer::NumberOf(const ServerSocket& socket) const {
    return std::find_if(_clients.begin(), _clients.end(),
                        [&](const auto& client) { return client.second.Socket == &socket; })
        ->first;
}
