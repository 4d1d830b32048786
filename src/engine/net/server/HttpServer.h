#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <string>

#include "engine/net/server/HttpHandlers.h"

// One open WebSocket, as the server sees it.
class ServerSocket {
public:
    virtual ~ServerSocket() = default;
    virtual const ServerRequest& Opening() const = 0;
    virtual void Send(std::string text) = 0;
    // After what was sent before.
    virtual void Close() = 0;
};

class SocketHandler {
public:
    virtual ~SocketHandler() = default;
    virtual void Opened(const std::shared_ptr<ServerSocket>& socket) = 0;
    virtual void Received(ServerSocket& socket, const std::string& text) = 0;
    virtual void Closed(ServerSocket& socket) = 0;
};

struct HttpServerOptions {
    // 0: any free one.
    int Port = 0;
    size_t MostBodyBytes = size_t{16} << 20;
    size_t MostConnections = 1000;
    // How long a client may take to send a request or to take an answer, in seconds.
    double MostSeconds = 30;
};

// A small web server on loopback. It has a thread of its own, on which all handlers run one after another: they need no
// locks among themselves.
class HttpServer {
public:
    explicit HttpServer(HttpServerOptions options = {});
    HttpServer(const HttpServer&) = delete;
    ~HttpServer();

    // Before the start or on the server's thread.
    HttpHandlers Handlers;
    // WebSockets opened below this path.
    void AddSockets(std::string path, SocketHandler& handler);
    void Every(double seconds, std::function<void()> work);

    // Throws when the port is taken.
    void Start();
    // Answers under way are still sent. Waits for the end.
    void Stop();

    int Port() const;
    // "http://127.0.0.1:PORT"
    std::string Url() const;

    // Runs it on the server's thread and waits for it.
    void Run(const std::function<void()>& work);

private:
    class Listener;
    std::unique_ptr<Listener> _listener;
};
