#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "match/protocol/Frame.h"
#include "match/protocol/Socket.h"

// Moves the frames of one connection on threads of its own, so that its owner never waits for the network.
class FrameLink {
public:
    enum class State { Connecting, Connected, Ended };

    // Connects, sends the greeting and begins to read.
    FrameLink(std::string host, int port, std::vector<uint8_t> greeting, FrameReader reader);
    FrameLink(Socket socket, FrameReader reader);
    ~FrameLink() { Close(); }

    State GetState() const;
    // True when the frame is on its way, not that it has arrived.
    bool Write(std::vector<uint8_t> frame);
    // The oldest message that has arrived; there may be some left after the end.
    std::optional<ReceivedMessage> Take();
    void Close();

private:
    struct Shared;
    static void Start(const std::shared_ptr<Shared>& shared);

    std::shared_ptr<Shared> _shared;
};
