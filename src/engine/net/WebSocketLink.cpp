/*
 * Carries one end of a WebSocket through a chain of asynchronous calls, where the handler of one
 * step starts the next. A client looks up the name, connects, encrypts for "https" and asks to
 * open; a server only answers an opening request it already has. Both meet in BeOpen, which sends
 * what has been queued and starts the reading. Pending calls hold the link, so it lives at least
 * until the last of them has ended. Failures and farewells alike arrive in End, which reports
 * Closed once.
 */
#include "engine/net/WebSocketLink.h"

#include <chrono>
#include <deque>
#include <optional>
#include <utility>
#include <vector>

#include <boost/asio/connect.hpp>
#include <boost/asio/ssl/host_name_verification.hpp>
#include <boost/asio/ssl/stream.hpp>
#include <boost/beast/core/flat_buffer.hpp>
#include <boost/beast/websocket/stream.hpp>

namespace beast = boost::beast;
using asio::ip::tcp;
using boost::system::error_code;

namespace {

constexpr size_t MostMessageBytes = 1 << 20;
constexpr std::chrono::seconds LongestHandshake(30);

// One type of handler for every call: each further one would compile the whole library anew.
using Done = std::function<void(error_code)>;
using DoneSome = std::function<void(error_code, size_t)>;

// With or without encryption. Chosen at run time, because each kind of stream is expensive to compile.
class SecureOrPlain {
public:
    explicit SecureOrPlain(tcp::socket socket) : Socket(std::move(socket)) {}

    tcp::socket Socket;
    using executor_type = tcp::socket::executor_type;
    executor_type get_executor() { return Socket.get_executor(); }

    // Checks that the server is who it claims to be.
    void Secure(asio::ssl::context& security, const std::string& host, Done done) {
        // Keeps a reference to Socket, so this object must not move from here on.
        _secure.emplace(Socket, security);
        // Must come before the handshake: a server with several names picks its certificate by it.
        SSL_set_tlsext_host_name(_secure->native_handle(), host.c_str());
        _secure->set_verify_callback(asio::ssl::host_name_verification(host));
        _secure->async_handshake(asio::ssl::stream_base::client, std::move(done));
    }

    template <class Buffers, class Handler>
    void async_read_some(const Buffers& buffers, Handler&& handler) {
        ReadSome(*asio::buffer_sequence_begin(buffers), Copyable(std::forward<Handler>(handler)));
    }
    template <class Buffers, class Handler>
    void async_write_some(const Buffers& buffers, Handler&& handler) {
        WriteSome({asio::buffer_sequence_begin(buffers), asio::buffer_sequence_end(buffers)},
                  Copyable(std::forward<Handler>(handler)));
    }

private:
    template <class Handler>
    static DoneSome Copyable(Handler&& handler) {
        // std::function takes only what can be copied, while the library's handlers may only be
        // movable. Copies share the one handler.
        return [shared = std::make_shared<std::decay_t<Handler>>(std::forward<Handler>(handler))](
                   error_code error, size_t count) { (*shared)(error, count); };
    }
    void ReadSome(asio::mutable_buffer buffer, DoneSome done) {
        if (_secure)
            _secure->async_read_some(buffer, std::move(done));
        else
            Socket.async_read_some(buffer, std::move(done));
    }
    void WriteSome(const std::vector<asio::const_buffer>& buffers, DoneSome done) {
        if (_secure)
            _secure->async_write_some(buffers, std::move(done));
        else
            Socket.async_write_some(buffers, std::move(done));
    }

    std::optional<asio::ssl::stream<tcp::socket&>> _secure;
};

// What the library asks of a stream: how it ends.
void beast_close_socket(SecureOrPlain& stream) {
    error_code ignored;
    stream.Socket.close(ignored);
}
template <class Handler>
void async_teardown(beast::role_type, SecureOrPlain& stream, Handler&& handler) {
    beast_close_socket(stream);
    asio::post(stream.get_executor(), [handler = std::forward<Handler>(handler)]() mutable { handler(error_code()); });
}

class Link final : public WebSocketLink, public std::enable_shared_from_this<Link> {
    // Goes on with `next` unless the call before has failed, or another one while it was under way.
    template <class Next>
    auto Then(Next next) {
        // Holding self keeps the link valid for whatever "next" does with it. Further results of a
        // call, such as the number of bytes, are dropped.
        return [self = shared_from_this(), next](error_code error, const auto&...) {
            if (error)
                self->End(error);
            else if (!self->_hasEnded)
                next();
        };
    }

public:
    Link(tcp::socket socket, Events events)
        : _events(std::move(events)), _resolver(socket.get_executor()), _stream(std::move(socket)) {
        _stream.read_message_max(MostMessageBytes);
        // The limit covers the opening and closing handshakes of the WebSocket, not the lookup,
        // the connecting or the encryption before them. An open link may be silent for as long as
        // it likes and sends no pings.
        _stream.set_option({LongestHandshake, beast::websocket::stream_base::none(), false});
    }

    void Connect(asio::ssl::context& security, const Url& url) {
        auto connect = [=, this, &security, self = shared_from_this()](error_code error,
                                                                       const tcp::resolver::results_type& found) {
            // Closing the socket does not stop a lookup, and connecting would open the socket
            // again. So a link that was closed meanwhile must end here.
            if (error || _isClosing)
                return End(error);
            asio::async_connect(Socket(), found, Then([=, this, &security] { Secure(security, url); }));
        };
        _resolver.async_resolve(NameOf(url), url.Port, connect);
    }

    void Accept(const Opening& opening) {
        _stream.async_accept(opening, Done(Then([this] { BeOpen(); })));
    }

    void Send(std::string text) override {
        if (_isClosing)
            return;
        _outbox.push_back(std::move(text));
        // The text being written stays in the queue, so a size of 1 means that no write is under
        // way. With 2 or more, WriteNext gets to this one by itself. Before the opening, texts
        // only gather.
        if (_isOpen && _outbox.size() == 1)
            WriteNext();
    }

    void Close() override {
        if (std::exchange(_isClosing, true))
            return;
        // Nothing can be said before the opening. With texts still queued, WriteNext says the
        // farewell after the last one.
        if (!_isOpen)
            Abandon();
        else if (_outbox.empty())
            SayFarewell();
    }

    void Abandon() override {
        _isClosing = true;
        beast_close_socket(Stream());
    }

private:
    SecureOrPlain& Stream() { return _stream.next_layer(); }
    tcp::socket& Socket() { return Stream().Socket; }

    // Addresses made of numbers may stand in brackets.
    static std::string NameOf(const Url& url) {
        // "[::1]" has 5 characters, of which the 3 from the second on are the name: "::1".
        return url.Host.starts_with('[') ? url.Host.substr(1, url.Host.size() - 2) : url.Host;
    }

    void Secure(asio::ssl::context& security, const Url& url) {
        if (url.Scheme == "https")
            Stream().Secure(security, NameOf(url), Then([=, this] { AskToOpen(url); }));
        else
            AskToOpen(url);
    }

    void AskToOpen(const Url& url) {
        // The port belongs in the host name only when it is unusual: 8443 with "https" gives
        // "name:8443", 443 just "name".
        bool isUsualPort = url.Port == (url.Scheme == "https" ? "443" : "80");
        _stream.async_handshake(isUsualPort ? url.Host : url.Host + ":" + url.Port, url.Target,
                                Done(Then([this] { BeOpen(); })));
    }

    void BeOpen() {
        _isOpen = true;
        error_code ignored;
        Socket().set_option(tcp::no_delay(true), ignored);
        if (!_outbox.empty())
            WriteNext();
        ReadNext();
        // Comes last: a Send from within Opened writes at once when the queue is empty, and the
        // check above would then start a second write of the same text.
        _events.Opened();
    }

    void ReadNext() {
        auto take = [this] {
            if (_stream.got_text())
                _events.Text({static_cast<const char*>(_inbox.data().data()), _inbox.size()});
            _inbox.clear();
            // The farewell reads by itself. After a broken message the two would wait for each other.
            if (!_isClosing)
                ReadNext();
        };
        _stream.async_read(_inbox, DoneSome(Then(take)));
    }

    void WriteNext() {
        auto goOn = [this] {
            _outbox.pop_front();
            if (!_outbox.empty())
                WriteNext();
            else if (_isClosing)
                SayFarewell();
        };
        // The buffer only points at the text. It stays at the front until written, and texts added
        // behind it do not move it.
        _stream.async_write(asio::const_buffer(asio::buffer(_outbox.front())), DoneSome(Then(goOn)));
    }

    // Ends the link with or without an error. A read still pending may fail first; then End has
    // already reported.
    void SayFarewell() {
        _stream.async_close(beast::websocket::close_code::normal,
                            Done([self = shared_from_this()](error_code error) { self->End(error); }));
    }

    void End(error_code error) {
        Abandon();
        if (!std::exchange(_hasEnded, true))
            _events.Closed(error.message());
    }

    const Events _events;
    tcp::resolver _resolver;
    beast::websocket::stream<SecureOrPlain, false> _stream;
    beast::flat_buffer _inbox;
    std::deque<std::string> _outbox;
    bool _isOpen = false;
    // Set by the first Close or Abandon. From then on Send does nothing.
    bool _isClosing = false;
    bool _hasEnded = false;
};

}  // namespace

std::shared_ptr<WebSocketLink> WebSocketLink::Connect(asio::io_context& thread, asio::ssl::context& security,
                                                      const Url& url, Events events) {
    // Started only after it is made, because shared_from_this does not work in a constructor.
    auto link = std::make_shared<Link>(tcp::socket(thread), std::move(events));
    link->Connect(security, url);
    return link;
}

std::shared_ptr<WebSocketLink> WebSocketLink::Accept(tcp::socket socket, const Opening& opening, Events events) {
    auto link = std::make_shared<Link>(std::move(socket), std::move(events));
    link->Accept(opening);
    return link;
}
