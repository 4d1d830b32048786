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
    // The request that opened it.
    virtual const ServerRequest& Opening() const = 0;
    virtual void Send(std::string text) = 0;
    // After what was sent before.
    virtual void Close() = 0;
};

// Takes care of the WebSockets below one path of a server.
class SocketHandler {
public:
    virtual ~SocketHandler() = default;
    virtual void Opened(ServerSocket& socket) = 0;
    virtual void Received(ServerSocket& socket, const std::string& text) = 0;
    // Comes for each that was opened. Afterwards it is gone.
    virtual void Closed(ServerSocket& socket) = 0;
};

struct HttpServerOptions {
    // 0: any free one.
    int Port = 0;
    size_t MostBodyBytes = size_t{16} << 20;
    size_t MostConnections = 500;
    // How long a client may take to send a request or to take an answer.
    double MostSeconds = 30;
};

// A small web server on loopback. It has a thread of its own, on which all handlers run, one after another. What they
// use is declared before the server, so that it is still there when the last of them runs.
class HttpServer {
public:
    explicit HttpServer(HttpServerOptions options = {});
    HttpServer(const HttpServer&) = delete;
    ~HttpServer();

    // These are filled before the start, or on the server's thread.
    HttpHandlers Handlers;
    void AddSockets(std::string path, SocketHandler& handler);
    void Every(double seconds, std::function<void()> work);

    // Throws when the port is taken. After a stop it starts again on the same port.
    void Start();
    // Answers under way are still sent, for at most 2 seconds.
    void Stop();

    int Port() const;
    // "http://127.0.0.1:PORT"
    std::string Url() const;

    // Runs it on the server's thread and waits for its end.
    void Run(const std::function<void()>& work);

private:
    class Listener;
    std::unique_ptr<Listener> _listener;
};
