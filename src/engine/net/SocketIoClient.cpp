/*
 * Runs Socket.IO clients from the input step of the frame. Advance opens a socket when the pause
 * is over, passes what arrived to Handle, and then checks the two deadlines for hearing and
 * sending. The server's Open gives the intervals, and its Connect makes the client connected and
 * settles the revision. Failures end in Lose, which drops the socket and sets the time of the next
 * attempt. While _isConnected is true there is a socket, which Emit and Close rely on.
 */
#include "engine/net/SocketIoClient.h"

#include <algorithm>
#include <limits>
#include <utility>

#include "base/Random.h"
#include "engine/GameTime.h"
#include "engine/Guarded.h"
#include "engine/net/SocketIoPacket.h"
#include "engine/net/Url.h"
#include "engine/net/WebSocket.h"

namespace {

using Kind = SocketIoPacket::Kind;

// As a deadline it is never reached, so nothing is sent until another time is set.
constexpr double Never = std::numeric_limits<double>::infinity();
constexpr double SecondsToBegin = 20;
constexpr double FirstPause = 1;
constexpr double LongestPause = 30;
// A server of revision 3 connects the client unasked, and would do so twice if it were asked.
constexpr double SecondsToBeConnectedUnasked = 0.3;

// Servers give milliseconds.
double SecondsOf(const JsonValue& milliseconds, double otherwise) {
    // The bounds keep odd values from causing constant pings or endless waiting: 25000 gives 25
    // seconds, 0 gives 1.
    return std::clamp(milliseconds.AsDouble(otherwise * 1000) / 1000, 1.0, 600.0);
}

SocketIoClient::Text TextOf(const JsonValue& value) {
    return value.IsText() ? SocketIoClient::Text(value.AsText()) : std::nullopt;
}

std::string AddressOf(std::string_view text) {
    auto url = Url::Parse(std::string(text));
    if (!url)
        return {};
    std::string path = url->Target.substr(0, url->Target.find('?'));
    std::string query = url->Target.substr(path.size());
    if (path == "/")
        path = "/socket.io/";
    if (!path.ends_with('/'))
        path += '/';
    return url->Origin() + path + (query.empty() ? "?" : query + "&") + "transport=websocket&EIO=";
}

}  // namespace

std::vector<SocketIoClient*> SocketIoClient::_all;
const FrameSystem SocketIoClient::_advances(FrameStep::Input, [] {
    // Handlers may open and close others.
    std::vector<Ptr<SocketIoClient>> clients(_all.begin(), _all.end());
    // A client that was closed earlier in this round is still in the copy, but its Advance returns
    // at once.
    for (const auto& client : clients)
        Guarded("push connection", [&] { client->Advance(); });
});

Ptr<SocketIoClient> SocketIoClient::Open(std::string_view url) {
    return Ptr<SocketIoClient>(new SocketIoClient(url));
}

SocketIoClient::SocketIoClient(std::string_view url) : _address(AddressOf(url)), _pause(FirstPause) {
    _all.push_back(this);
}

SocketIoClient::~SocketIoClient() {
    Close();
    std::erase(_all, this);
}

SocketIoClient::ServerEvent& SocketIoClient::On(std::string_view name) {
    auto found = _serverEvents.find(name);
    // A map does not move its entries, so the returned reference stays valid when other names are
    // added.
    return found != _serverEvents.end() ? found->second : _serverEvents[std::string(name)];
}

bool SocketIoClient::Emit(std::string_view event, std::string_view text) {
    if (_isConnected)
        Send(SocketIoPacket::MakeEvent(event, {text}));
    return _isConnected;
}

void SocketIoClient::Close() {
    // The flag is cleared here and not by Lose, so OnDisconnect is not raised. A second call, such
    // as the destructor's, sends nothing.
    if (std::exchange(_isConnected, false))
        Send({Kind::Disconnect});
    _isClosed = true;
    _socket = nullptr;
}

void SocketIoClient::Advance() {
    if (_isClosed)
        return;
    double now = GameTime::RealSinceStart();
    if (!_socket) {
        if (now >= _nextAttemptAt)
            Connect();
        return;
    }

    for (const WebSocket::News& news : _socket->TakeNews()) {
        if (news.What == WebSocket::News::Kind::Closed)
            return Lose(news.Text);
        if (news.What == WebSocket::News::Kind::Text)
            Handle(SocketIoPacket::Read(news.Text));
        // A handler may have called Close, or the packet may have ended the connection; the checks
        // below need a socket.
        if (!_socket)
            return;
    }
    // Until the client is connected this is the limit of 20 seconds set by Connect; afterwards
    // each packet moves it.
    if (now >= _mustHearBy)
        return Lose("Timeout");
    if (now >= _nextSendAt) {
        // Pings are sent only in revision 3, because HandleConnect sets the time to Never in
        // revision 4.
        Send({_isConnected ? Kind::Ping : Kind::Connect});
        _nextSendAt = _isConnected ? now + _pingInterval : Never;
    }
}

void SocketIoClient::Connect() {
    _socket = std::make_unique<WebSocket>(_address + std::to_string(_askedRevision));
    _isOpen = false;
    _mustHearBy = GameTime::RealSinceStart() + SecondsToBegin;
    _nextSendAt = Never;
}

void SocketIoClient::Lose(const std::string& reason) {
    double now = GameTime::RealSinceStart();
    _socket = nullptr;
    // Lost before it was connected: what was known of the revision is forgotten. If not even Open
    // came, the next attempt asks for the other one.
    if (!_isConnected) {
        _revision = 0;
        // A server may refuse the newer revision or not understand the question.
        if (!_isOpen)
            _askedRevision = _askedRevision == 4 ? 3 : 4;
    } else if (now - _connectedSince > LongestPause) {
        _pause = FirstPause;
    }
    // A random part of the pause keeps all clients from coming back at the same moment.
    _nextAttemptAt = now + _pause * Random::Between(0.5f, 1);
    // The pauses grow 1, 2, 4, 8, 16, 30 seconds, and the wait is between half and all of each.
    // Only a connection that held for more than 30 seconds brings them back to 1.
    _pause = std::min(2 * _pause, LongestPause);

    // The events come last, when the state is complete, since a handler may call Close or Emit.
    if (std::exchange(_isConnected, false))
        OnDisconnect();
    else
        OnError(reason);
}

void SocketIoClient::Send(const SocketIoPacket& packet) {
    _socket->Send(packet.Write());
}

void SocketIoClient::Handle(const SocketIoPacket& packet) {
    // Before that, packets do not extend the time allowed for connecting.
    if (_isConnected)
        _mustHearBy = GameTime::RealSinceStart() + _longestSilence;
    switch (packet.What) {
        case Kind::Open:
            return HandleOpen(packet);
        case Kind::Connect:
            return HandleConnect(packet);
        case Kind::Event:
            return HandleEvent(packet);
        case Kind::Ping:
            return Send({Kind::Pong});
        case Kind::Close:
        case Kind::Disconnect:
            return Lose("closed by the server");
        case Kind::Error:
            return HandleError(packet);
        case Kind::Pong:
        case Kind::Other:
            break;
    }
}

void SocketIoClient::HandleOpen(const SocketIoPacket& packet) {
    _isOpen = true;
    _pingInterval = SecondsOf(packet.Content["pingInterval"], 25);
    _longestSilence = _pingInterval + SecondsOf(packet.Content["pingTimeout"], 20);
    // Revision 4 is asked for the connection without delay. While the revision is unknown the
    // client waits 0.3 seconds, and a Connect that comes first cancels the question. For 3 the
    // time stays at Never.
    if (_revision != 3)
        _nextSendAt = GameTime::RealSinceStart() + (_revision == 4 ? 0 : SecondsToBeConnectedUnasked);
}

void SocketIoClient::HandleConnect(const SocketIoPacket& packet) {
    // A repeated Connect must not raise OnConnect twice.
    if (!_isOpen || _isConnected)
        return;
    double now = GameTime::RealSinceStart();
    // The content tells them apart: 40{"sid":"a"} means 4, a bare 40 means 3.
    _revision = packet.Content.IsObject() ? 4 : 3;
    _isConnected = true;
    _connectedSince = now;
    _mustHearBy = now + _longestSilence;
    _nextSendAt = _revision == 3 ? now + _pingInterval : Never;
    OnConnect();
}

void SocketIoClient::HandleError(const SocketIoPacket& packet) {
    // The reason is the content itself when that is a text, otherwise its "message".
    std::string reason = packet.Content.AsText(packet.Content["message"].AsText());
    if (_isConnected)
        OnError(reason);
    else
        Lose(reason);
}

void SocketIoClient::HandleEvent(const SocketIoPacket& packet) {
    const JsonValue& content = packet.Content;
    // For ["push","a","b"] the handlers of "push" get "a" and "b"; further values are not passed
    // on. Searching with find adds no entry for unknown names.
    auto found = _serverEvents.find(content[size_t{0}].AsText());
    if (_isConnected && found != _serverEvents.end())
        found->second(TextOf(content[1]), TextOf(content[2]));
}
