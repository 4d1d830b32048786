#pragma once

#include <functional>
#include <memory>
#include <string>

#include <boost/asio/io_context.hpp>
#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/ssl/context.hpp>
#include <boost/beast/http/message.hpp>
#include <boost/beast/http/string_body.hpp>

#include "engine/net/Url.h"

namespace asio = boost::asio;

// One end of a WebSocket, of the client or of a server. Everything happens on the thread that runs its `io_context`.
class WebSocketLink {
public:
    struct Events {
        std::function<void()> Opened;
        std::function<void(std::string text)> Text;
        // Comes last, and always.
        std::function<void(const std::string& reason)> Closed;
    };
    static std::shared_ptr<WebSocketLink> Connect(asio::io_context& thread, asio::ssl::context& security,
                                                  const Url& url, Events events);
    using Opening = boost::beast::http::request<boost::beast::http::string_body>;
    static std::shared_ptr<WebSocketLink> Accept(asio::ip::tcp::socket socket, const Opening& opening, Events events);

    virtual ~WebSocketLink() = default;

    virtual void Send(std::string text) = 0;
    // Sends first what still has to go out.
    virtual void Close() = 0;
    // Closes without sending it.
    virtual void Abandon() = 0;
};
