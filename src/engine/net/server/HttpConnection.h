/*
 * Declares the loop that reads and answers the requests of one client, and how its owner takes
 * part. The owner calls ReadRequest once; after that the connection goes on by itself until it
 * closes and reports Ended. It must be held by a shared_ptr, because pending calls share it.
 */
#pragma once

#include <chrono>
#include <functional>
#include <memory>
#include <optional>
#include <string>

#include <boost/asio/ip/tcp.hpp>
#include <boost/asio/steady_timer.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/http/parser.hpp>
#include <boost/beast/http/string_body.hpp>

#include "engine/net/server/HttpServer.h"

// One client of an HttpServer, request after request. Lives on the server's thread.
class HttpConnection : public std::enable_shared_from_this<HttpConnection> {
public:
    using Message = boost::beast::http::request<boost::beast::http::string_body>;
    struct Owner {
        std::function<ServerReply(const ServerRequest& request)> Answer;
        // Takes the connection over.
        std::function<void(boost::asio::ip::tcp::socket socket, const Message& opening, ServerRequest request)> Upgrade;
        // May come more than once for one connection.
        std::function<void(HttpConnection& connection)> Ended;
    };

    HttpConnection(boost::asio::ip::tcp::socket socket, const HttpServerOptions& options, const Owner& owner);

    void ReadRequest();
    // Closes it at once, or after the answer under way.
    void Finish();
    void Close();
    bool IsLate() const { return std::chrono::steady_clock::now() > _mustEndBy; }

private:
    void ReadMore();
    void Handle();
    void SendAfterDelay(ServerReply reply);
    void Send(const ServerReply& reply);
    void AllowSeconds(double seconds);

    boost::asio::ip::tcp::socket _socket;
    boost::asio::steady_timer _delay;
    // Not copied: the options and the owner must outlive the connection.
    const HttpServerOptions& _options;
    const Owner& _owner;
    std::chrono::steady_clock::time_point _mustEndBy;

    // May already hold the start of the next request.
    boost::beast::flat_buffer _received;
    std::optional<boost::beast::http::request_parser<boost::beast::http::string_body>> _parser;
    std::string _answer;
    // From a whole request until its answer is written.
    bool _isAnswering = false;
    // Closes after the current answer instead of reading on.
    bool _isLast = false;
};
