#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>

#include "base/Ptr.h"
#include "engine/Event.h"

// A Socket.IO connection over WebSocket. It opens by itself, and again after every loss, with growing pauses. Events
// come on the main thread, in order of arrival.
class SocketIoClient final : public Record {
public:
    // What an event carries; what is missing or no text is none.
    using Text = std::optional<std::string>;
    using ServerEvent = Event<const Text&, const Text&>;

    // "http" and "https" stand for "ws" and "wss". Without a path it is "/socket.io/".
    explicit SocketIoClient(const std::string& url);
    ~SocketIoClient() override;

    // Also after each reconnection: what identifies the client must be sent anew.
    Event<> OnConnect;
    Event<> OnDisconnect;
    Event<const std::string&> OnError;
    // Events that the server names: `socket->On("push").Add(this, &PubSub::HandlePush)`.
    ServerEvent& On(std::string_view name);

    bool IsConnected() const { return _connection != 0; }
    // False, and nothing is sent, without a connection.
    bool Emit(std::string_view event, std::string_view text);
    // For good; nothing is raised afterwards.
    void Close();

private:
    class Connection;

    std::map<std::string, ServerEvent, std::less<>> _serverEvents;
    std::shared_ptr<Connection> _link;
    int _connection = 0;
};
