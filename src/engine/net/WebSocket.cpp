#include "engine/net/WebSocket.h"

#include <mutex>
#include <set>
#include <thread>
#include <utility>

#include <boost/asio/executor_work_guard.hpp>
#include <boost/asio/post.hpp>

#include "engine/net/WebSocketLink.h"

// More than this waits for the main thread only when a server floods the client.
static constexpr size_t MostWaitingBytes = 16 << 20;

// What the main thread and the network's thread know of one socket.
struct WebSocket::Channel {
    // Only the network's thread touches it. None before it opens and after it has closed.
    std::shared_ptr<WebSocketLink> Link;

    std::mutex Mutex;
    std::vector<News> Waiting;
    size_t WaitingBytes = 0;

    void Tell(News news) {
        std::lock_guard lock(Mutex);
        WaitingBytes += news.Text.size();
        Waiting.push_back(std::move(news));
        if (WaitingBytes > MostWaitingBytes && Link)
            Link->Abandon();
    }
};

// The thread of all WebSockets.
class WebSocket::Network {
public:
    static Network& Instance() {
        // Never destroyed, because that would wait for names still being looked up.
        static Network& network = *new Network;
        return network;
    }

    void Open(const std::shared_ptr<Channel>& channel, const Url& url) {
        if (!_thread.joinable()) {
            _events.restart();
            _thread = std::thread([this] { CarryAll(); });
        }
        Run([=, this] {
            if (url.Scheme == "https" && !_hasCertificates)
                ReadCertificates();
            _open.insert(channel);
            WebSocketLink::Events events;
            events.Opened = [channel] { channel->Tell({News::Kind::Opened}); };
            events.Text = [channel](std::string text) { channel->Tell({News::Kind::Text, std::move(text)}); };
            events.Closed = [=, this](const std::string& reason) {
                channel->Link = nullptr;
                channel->Tell({News::Kind::Closed, reason});
                _open.erase(channel);
            };
            channel->Link = WebSocketLink::Connect(_events, _security, url, std::move(events));
        });
    }

    void Run(std::function<void()> work) { asio::post(_events, std::move(work)); }

    void Stop() {
        if (!_thread.joinable())
            return;
        Run([this] {
            for (const auto& channel : _open)
                channel->Link->Abandon();
            _events.stop();
        });
        _thread.join();
    }

private:
    void CarryAll() {
        _hasCertificates = false;
        auto untilStopped = asio::make_work_guard(_events);
        _events.run();
    }

    // Read for the first secure address only, because there are so many certificates.
    void ReadCertificates() {
        _security = asio::ssl::context(asio::ssl::context::tls_client);
        _security.set_default_verify_paths();
        _security.set_verify_mode(asio::ssl::verify_peer);
        _hasCertificates = true;
    }

    asio::io_context _events;
    asio::ssl::context _security{asio::ssl::context::tls_client};
    std::thread _thread;
    // Only its thread touches them.
    bool _hasCertificates = false;
    std::set<std::shared_ptr<Channel>> _open;
};

const FrameSystem WebSocket::_stops(FrameStep::End, [] { Network::Instance().Stop(); });

WebSocket::WebSocket(const std::string& url) : _channel(std::make_shared<Channel>()) {
    if (auto address = Url::Parse(url))
        Network::Instance().Open(_channel, *address);
    else
        _channel->Tell({News::Kind::Closed, "this is no address"});
}

WebSocket::~WebSocket() {
    Network::Instance().Run([channel = _channel] {
        if (channel->Link)
            channel->Link->Close();
    });
}

void WebSocket::Send(std::string text) {
    Network::Instance().Run([channel = _channel, text = std::move(text)]() mutable {
        if (channel->Link)
            channel->Link->Send(std::move(text));
    });
}

std::vector<WebSocket::News> WebSocket::TakeNews() {
    std::lock_guard lock(_channel->Mutex);
    _channel->WaitingBytes = 0;
    return std::exchange(_channel->Waiting, {});
}
