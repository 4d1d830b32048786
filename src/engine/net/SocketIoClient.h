#pragma once

#include <functional>
#include <map>
#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "base/Ptr.h"
#include "engine/Event.h"
#include "engine/FrameSystem.h"

class WebSocket;
struct SocketIoPacket;

// A Socket.IO connection over WebSocket. It opens by itself, and again after every loss, with growing pauses. Finds out
// which revision of the protocol the server speaks.
class SocketIoClient final : public Record {
public:
    // "http" and "https" do for "ws" and "wss". Without a path it is "/socket.io/".
    static Ptr<SocketIoClient> Open(std::string_view url);
    ~SocketIoClient() override;

    // Also after each reconnection: what identifies the client must be sent anew.
    Event<> OnConnect;
    Event<> OnDisconnect;
    // The server complains, or could not be reached. The next attempt comes by itself.
    Event<const std::string&> OnError;

    // What an event carries; what is missing or no text is none.
    using Text = std::optional<std::string>;
    using ServerEvent = Event<const Text&, const Text&>;
    // Events that the server names: `socket->On("push").Add(this, &PubSub::HandlePush)`.
    ServerEvent& On(std::string_view name);

    bool IsConnected() const { return _isConnected; }
    // False, and nothing is sent, without a connection.
    bool Emit(std::string_view event, std::string_view text);
    // For good. Nothing is raised afterwards.
    void Close();

private:
    explicit SocketIoClient(std::string_view url);

    void Advance();
    void Connect();
    void Lose(const std::string& reason);
    void Send(const SocketIoPacket& packet);
    void Handle(const SocketIoPacket& packet);
    void HandleOpen(const SocketIoPacket& packet);
    void HandleConnect(const SocketIoPacket& packet);
    void HandleError(const SocketIoPacket& packet);
    void HandleEvent(const SocketIoPacket& packet);

    static std::vector<SocketIoClient*> _all;
    static const FrameSystem _advances;

    std::string _address;
    std::map<std::string, ServerEvent, std::less<>> _serverEvents;

    std::unique_ptr<WebSocket> _socket;
    bool _isOpen = false;
    bool _isConnected = false;
    bool _isClosed = false;
    // What the client asks for, and what the server has proved to speak; 0: not known.
    int _askedRevision = 4;
    int _revision = 0;

    // All times are real ones, in seconds.
    double _pingInterval = 0;
    double _longestSilence = 0;
    double _mustHearBy = 0;
    double _nextSendAt = 0;
    double _connectedSince = 0;
    double _nextAttemptAt = 0;
    double _pause;
};
