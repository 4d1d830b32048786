/*
 * Runs an HTTP server on a thread of its own, which carries the accepting, the connections, the
 * WebSockets and the repeated work through one io_context. Accept turns a new client into an
 * HttpConnection; one that asks for a WebSocket moves on to OpenSocket. The lists have no lock, so
 * while the thread runs, only it may touch them, and Run brings work there. Stop says farewell,
 * waits for the thread and closes who is left, after which Start can begin again.
 */
#include "engine/net/server/HttpServer.h"

#include <algorithm>
#include <future>
#include <list>
#include <set>
#include <thread>
#include <utility>

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/io_context.hpp>
#include <boost/asio/post.hpp>

#include "base/Log.h"
#include "engine/Guarded.h"
#include "engine/net/WebSocketLink.h"
#include "engine/net/server/HttpConnection.h"

using asio::ip::tcp;
using boost::system::error_code;

// So long Stop lets clients finish before it closes them.
static constexpr std::chrono::seconds LongestFarewell(2);

static std::chrono::nanoseconds ToDuration(double seconds) {
    return std::chrono::nanoseconds(static_cast<int64_t>(seconds * 1e9));
}

class HttpServer::Listener {
public:
    Listener(HttpServer& server, HttpServerOptions options)
        : _options(options), _acceptor(_events), _farewell(_events) {
        _owner.Answer = [&server](const ServerRequest& request) { return server.Handlers.Answer(request); };
        _owner.Upgrade = [this, &server](auto socket, const auto& opening, auto request) {
            // An opening does not pass through Answer, so Admit is asked here. A refused socket
            // closes as it goes out of scope.
            if (server.Handlers.Admit(request))
                OpenSocket(std::move(socket), opening, std::move(request));
        };
        _owner.Ended = [this](HttpConnection& connection) {
            _connections.erase(connection.shared_from_this());
            EndWhenAlone();
        };
        // Once a second, or more often when less time is allowed: a limit of 0.2 seconds is
        // checked every 0.2.
        Every(std::min(1.0, options.MostSeconds), [this] { EndLateConnections(); });
    }

    int Port() const { return _options.Port; }

    void AddSockets(std::string path, SocketHandler& handler) { _handlers.push_back({std::move(path), &handler}); }

    void Every(double seconds, std::function<void()> work) {
        _repeated.push_back({seconds, std::move(work), asio::steady_timer(_events)});
        // Before Start it only goes on the list; Start sets off all of them.
        if (_thread.joinable())
            Wait(_repeated.back());
    }

    void Start() {
        // Only programs on the same machine can connect.
        tcp::endpoint address(asio::ip::address_v4::loopback(), static_cast<uint16_t>(_options.Port));
        _acceptor = tcp::acceptor(_events, address);
        // Port 0 lets the system choose. The chosen one is kept, also for the next Start.
        _options.Port = _acceptor.local_endpoint().port();
        _isEnding = false;
        // After a stop, run would return at once without this.
        _events.restart();
        // Comes before the thread, because run ends as soon as it finds nothing to wait for.
        Accept();
        for (Repeated& repeated : _repeated)
            Wait(repeated);
        _thread = std::thread([this] { _events.run(); });
    }

    void Stop() {
        if (!_thread.joinable())
            return;
        asio::post(_events, [this] { SayFarewell(); });
        _thread.join();
        // Left pending, it could stop the loop of a later Start.
        _farewell.cancel();
        // The last ones hear that they are closed.
        CloseAll();
        // Runs handlers of the closed ones on the caller's thread, without waiting for more.
        _events.restart();
        _events.poll();
    }

    void Run(const std::function<void()>& work) {
        // On the server's own thread, waiting for the work would never end.
        if (!_thread.joinable() || _thread.get_id() == std::this_thread::get_id())
            return work();
        std::packaged_task<void()> task(work);
        asio::post(_events, [&task] { task(); });
        // Waits, and throws here what the work has thrown.
        task.get_future().get();
    }

private:
    struct Repeated {
        double Seconds;
        std::function<void()> Work;
        asio::steady_timer Timer;
    };
    struct Socket : ServerSocket {
        const ServerRequest& Opening() const override { return Request; }
        void Send(std::string text) override { Link->Send(std::move(text)); }
        void Close() override { Link->Close(); }

        ServerRequest Request;
        std::shared_ptr<WebSocketLink> Link;
        // The handler hears Closed only if it has heard Opened.
        bool IsOpen = false;
        std::chrono::steady_clock::time_point LastHeard = std::chrono::steady_clock::now();
    };

    void Accept() {
        _acceptor.async_accept([this](error_code error, tcp::socket socket) {
            if (_isEnding)
                return;
            // Without room the new socket closes as it goes out of scope.
            if (!error && MakeRoom()) {
                auto connection = std::make_shared<HttpConnection>(std::move(socket), _options, _owner);
                _connections.insert(connection);
                connection->ReadRequest();
            }
            Accept();
        });
    }

    // Gives up the socket that has been silent longest when there is no other room: a stranger could fill the server
    // with sockets that say nothing. False when there is none to give up.
    bool MakeRoom() {
        if (_connections.size() + _sockets.size() < _options.MostConnections)
            return true;
        auto idlest = std::ranges::min_element(_sockets, {}, &Socket::LastHeard);
        if (idlest == _sockets.end())
            return false;
        // Its entry leaves the list later, when Closed arrives.
        idlest->Link->Abandon();
        return true;
    }

    void Wait(Repeated& repeated) {
        repeated.Timer.expires_after(ToDuration(repeated.Seconds));
        repeated.Timer.async_wait([this, &repeated](error_code error) {
            if (error || _isEnding)
                return;
            Guarded("server", repeated.Work);
            // The time counts from the end of the work, so runs never overlap.
            Wait(repeated);
        });
    }

    void EndLateConnections() {
        // A copy, because Close takes the connection out of the original.
        for (const auto& connection : std::set(_connections)) {
            if (connection->IsLate())
                connection->Close();
        }
    }

    void OpenSocket(tcp::socket peer, const WebSocketLink::Opening& opening, ServerRequest request) {
        // The last one added counts.
        SocketHandler* handler = nullptr;
        for (const auto& [path, candidate] : _handlers) {
            if (request.Path.starts_with(path))
                handler = candidate;
        }
        if (!handler)
            return;

        // A list, because the events keep this place while others come and go.
        auto socket = _sockets.emplace(_sockets.end());
        socket->Request = std::move(request);
        WebSocketLink::Events events;
        events.Opened = [=] {
            socket->IsOpen = true;
            Guarded("socket", [&] { handler->Opened(*socket); });
        };
        events.Text = [=](const std::string& text) {
            socket->LastHeard = std::chrono::steady_clock::now();
            Guarded("socket", [&] { handler->Received(*socket, text); });
        };
        events.Closed = [=, this](const std::string&) {
            if (socket->IsOpen)
                Guarded("socket", [&] { handler->Closed(*socket); });
            // Destroys the socket, but not the link that is calling: its running handler holds it.
            _sockets.erase(socket);
            EndWhenAlone();
        };
        socket->Link = WebSocketLink::Accept(std::move(peer), opening, std::move(events));
    }

    void SayFarewell() {
        _isEnding = true;
        error_code ignored;
        _acceptor.close(ignored);
        _farewell.expires_after(LongestFarewell);
        _farewell.async_wait([this](error_code error) {
            if (!error)
                _events.stop();
        });
        for (const auto& connection : std::set(_connections))
            connection->Finish();
        // Needs no copy: Closed comes only later from the loop, so the list stays as it is.
        for (Socket& socket : _sockets)
            socket.Close();
        // Nobody may be left to call it later.
        EndWhenAlone();
    }

    void EndWhenAlone() {
        if (_isEnding && _connections.empty() && _sockets.empty())
            _events.stop();
    }

    void CloseAll() {
        for (const auto& connection : std::set(_connections))
            connection->Close();
        for (Socket& socket : _sockets)
            socket.Link->Abandon();
    }

    HttpServerOptions _options;
    HttpConnection::Owner _owner;
    // Stands before the acceptor, the timers and the connections, so it is destroyed after them.
    asio::io_context _events;
    tcp::acceptor _acceptor;
    asio::steady_timer _farewell;
    std::thread _thread;
    bool _isEnding = false;

    // The handlers are not owned and must outlive their sockets.
    std::vector<std::pair<std::string, SocketHandler*>> _handlers;
    std::list<Repeated> _repeated;
    std::set<std::shared_ptr<HttpConnection>> _connections;
    std::list<Socket> _sockets;
};

HttpServer::HttpServer(HttpServerOptions options) : _listener(std::make_unique<Listener>(*this, options)) {}

HttpServer::~HttpServer() {
    // The thread must have ended before the Listener goes.
    Stop();
}

void HttpServer::AddSockets(std::string path, SocketHandler& handler) {
    _listener->AddSockets(std::move(path), handler);
}

void HttpServer::Every(double seconds, std::function<void()> work) {
    _listener->Every(seconds, std::move(work));
}

void HttpServer::Start() {
    _listener->Start();
}

void HttpServer::Stop() {
    _listener->Stop();
}

// With 0 in the options, known only after Start.
int HttpServer::Port() const {
    return _listener->Port();
}

std::string HttpServer::Url() const {
    return "http://127.0.0.1:" + std::to_string(Port());
}

void HttpServer::Run(const std::function<void()>& work) {
    _listener->Run(work);
}
