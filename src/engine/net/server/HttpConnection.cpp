/*
 * Serves one client in a loop: ReadRequest sets up a new parser, ReadMore feeds it until a request
 * is whole, Handle gets the answer from the owner, and Send writes it and starts again or closes.
 * The opening of a WebSocket leaves the loop together with its socket. Pending calls hold the
 * connection. Nothing here ends a slow client by itself: AllowSeconds only sets the time that
 * IsLate compares with.
 */
#include "engine/net/server/HttpConnection.h"

#include <utility>

#include <boost/asio/post.hpp>
#include <boost/asio/write.hpp>
#include <boost/beast/websocket/rfc6455.hpp>

#include "base/Files.h"
#include "base/Text.h"
#include "engine/content/ContentHash.h"

namespace asio = boost::asio;
namespace http = boost::beast::http;
using boost::system::error_code;

static constexpr size_t ReadAtOnce = 64 << 10;

static ServerRequest ToRequest(const HttpConnection::Message& message) {
    ServerRequest request{.Method = std::string(message.method_string()), .Body = message.body()};
    request.SetTarget({message.target().data(), message.target().size()});
    for (const auto& field : message)
        request.Headers.push_back({std::string(field.name_string()), std::string(field.value())});
    return request;
}

static std::string ToText(const ServerReply& reply, bool isLast) {
    // The length counts the whole body, also when Send cuts it short afterwards.
    std::string text = "HTTP/1.1 " + std::to_string(reply.Status) + " " +
                       std::string(http::obsolete_reason(static_cast<http::status>(reply.Status))) +
                       "\r\ncontent-length: " + std::to_string(reply.Body.size()) +
                       "\r\nconnection: " + (isLast ? "close" : "keep-alive") + "\r\n";
    if (!reply.Body.empty())
        text += "content-type: " + reply.ContentType + "\r\n";
    for (const auto& [name, value] : reply.Headers)
        text += name + ": " + value + "\r\n";
    return text + "\r\n" + reply.Body;
}

// With the file as its body, or the rest of it for those who have the beginning.
static ServerReply WithFile(ServerReply reply, const ServerRequest& request) {
    auto content = Files::Read(reply.File);
    if (!content)
        return {.Status = 404};
    reply.Body = std::move(*content);
    // Made from the content alone, so a client can tell whether the beginning it has still fits.
    std::string version = '"' + ContentHash::Of(reply.Body).ToText() + '"';
    reply.Headers.push_back({"etag", version});

    std::string range = request.Header("range"), knownVersion = request.Header("if-range");
    constexpr std::string_view Unit = "bytes=";
    // Only an open end is served in part: "bytes=100-200" gets the whole file, and so does a
    // beginning from another version.
    if (!range.starts_with(Unit) || !range.ends_with('-') || (!knownVersion.empty() && knownVersion != version))
        return reply;
    // "bytes=100-" has 10 characters: without the 6 of the unit and the last one, 3 remain, "100".
    auto start = Text::ToInt64(std::string_view(range).substr(Unit.size(), range.size() - Unit.size() - 1));
    std::string length = std::to_string(reply.Body.size());
    if (!start || *start < 0 || *start >= std::ssize(reply.Body))
        return {.Status = 416, .Headers = {{"content-range", "bytes */" + length}}};
    reply.Status = 206;
    // Comes before the body is cut, because the numbers are those of the whole file: from 400 of
    // 1000 bytes gives "bytes 400-999/1000", and 600 bytes are sent.
    reply.Headers.push_back({"content-range", "bytes " + std::to_string(*start) + "-" +
                                                  std::to_string(reply.Body.size() - 1) + "/" + length});
    reply.Body.erase(0, static_cast<size_t>(*start));
    return reply;
}

HttpConnection::HttpConnection(asio::ip::tcp::socket socket, const HttpServerOptions& options, const Owner& owner)
    : _socket(std::move(socket)), _delay(_socket.get_executor()), _options(options), _owner(owner) {}

void HttpConnection::ReadRequest() {
    AllowSeconds(_options.MostSeconds);
    // A parser serves one message only.
    _parser.emplace();
    _parser->eager(true);
    _parser->body_limit(_options.MostBodyBytes);
    _parser->header_limit(ReadAtOnce);
    ReadMore();
}

void HttpConnection::ReadMore() {
    // The next request may have come along with the last one.
    error_code error;
    // Takes only what the parser has used; a cut-off line or the next request stays in the buffer.
    if (_received.size() > 0)
        _received.consume(_parser->put(_received.data(), error));
    if (_parser->is_done())
        return Handle();
    if (error && error != http::error::need_more) {
        // Where the next request would begin is unknown after a broken one.
        _isLast = true;
        return Send({.Status = error == http::error::body_limit ? 413 : 400});
    }
    _socket.async_read_some(_received.prepare(ReadAtOnce),
                            [self = shared_from_this()](error_code failure, size_t count) {
                                if (failure)
                                    return self->Close();
                                self->_received.commit(count);
                                self->ReadMore();
                            });
}

void HttpConnection::Handle() {
    const Message& message = _parser->get();
    ServerRequest request = ToRequest(message);
    if (boost::beast::websocket::is_upgrade(message)) {
        _owner.Upgrade(std::move(_socket), message, std::move(request));
        // The socket lives on with its new owner.
        return Close();
    }

    _isAnswering = true;
    _isLast |= !message.keep_alive();
    ServerReply reply = _owner.Answer(request);
    if (!reply.File.empty())
        reply = WithFile(std::move(reply), request);
    // Taken out first, because the reply itself moves into the function that is handed to it.
    auto postpone = std::exchange(reply.Postpone, {});
    if (!postpone)
        return SendAfterDelay(std::move(reply));
    postpone([self = shared_from_this(), reply = std::move(reply)]() mutable {
        // The connection belongs to the server's thread, also at its end.
        const auto executor = self->_socket.get_executor();
        asio::post(executor, [self = std::move(self), reply = std::move(reply)]() mutable {
            self->SendAfterDelay(std::move(reply));
        });
    });
}

void HttpConnection::SendAfterDelay(ServerReply reply) {
    // The wished delay does not count as lateness: 5 seconds of it and 30 allowed make 35.
    AllowSeconds(reply.Delay + _options.MostSeconds);
    if (reply.Delay <= 0)
        return Send(reply);
    _delay.expires_after(std::chrono::milliseconds(static_cast<int64_t>(reply.Delay * 1000)));
    _delay.async_wait([self = shared_from_this(), reply = std::move(reply)](error_code failure) {
        // Close cancels the wait, and then nothing is sent.
        if (!failure)
            self->Send(reply);
    });
}

void HttpConnection::Send(const ServerReply& reply) {
    if (reply.Status == 0)
        return Close();
    // A member, because the write only points at it and outlasts this call.
    _answer = ToText(reply, _isLast);
    if (reply.BreaksOffAfter < reply.Body.size()) {
        _isLast = true;
        // Keeps the header and the beginning of the body: 300 characters with a body of 100,
        // broken off after 40, leave 240. The header still promises all 100.
        _answer.resize(_answer.size() - reply.Body.size() + reply.BreaksOffAfter);
    }
    asio::async_write(_socket, asio::buffer(_answer), [self = shared_from_this()](error_code failure, size_t) {
        self->_isAnswering = false;
        if (failure || self->_isLast)
            self->Close();
        else
            self->ReadRequest();
    });
}

void HttpConnection::Finish() {
    _isLast = true;
    if (!_isAnswering)
        Close();
}

void HttpConnection::Close() {
    error_code ignored;
    _socket.close(ignored);
    _delay.cancel();
    // Comes last, because the owner lets go of the connection here. It can happen twice for one
    // connection, when a pending call fails after Close, so Ended must bear that.
    _owner.Ended(*this);
}

void HttpConnection::AllowSeconds(double seconds) {
    _mustEndBy = std::chrono::steady_clock::now() + std::chrono::milliseconds(static_cast<int64_t>(seconds * 1000));
}
