#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "engine/FrameSystem.h"

// A WebSocket to a server, carried by a thread of its own. It has no time limits: the owner lets go of one that takes
// too long.
class WebSocket {
public:
    // "http" and "https" do for "ws" and "wss".
    explicit WebSocket(const std::string& url);
    WebSocket(const WebSocket&) = delete;
    // Closes it. What was sent before still goes out.
    ~WebSocket();

    void Send(std::string text);

    struct News {
        enum class Kind : uint8_t { Opened, Text, Closed } What;
        // What the server sent, or why it is closed.
        std::string Text = {};
    };
    // What happened since the last call, in order. Nothing follows after Closed.
    std::vector<News> TakeNews();

private:
    struct Channel;
    class Network;

    static const FrameSystem _stops;
    std::shared_ptr<Channel> _channel;
};
