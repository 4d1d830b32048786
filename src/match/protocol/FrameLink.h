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

    // The player's end: connects, sends the greeting and begins to read.
    FrameLink(std::string host, int port, std::vector<uint8_t> greeting, const EncryptionKey& key);
    // The host's end.
    FrameLink(Socket socket, const EncryptionKey& key);
    FrameLink(const FrameLink&) = delete;
    ~FrameLink() { Close(); }

    State GetState() const;
    // Seals the encoded frame. True when it is on its way, not that it has arrived.
    bool Write(std::vector<uint8_t> frame);
    // The oldest message that has arrived; there may be some left after the end.
    std::optional<ReceivedMessage> Take();
    void Close();

private:
    struct Shared;
    static void Start(const std::shared_ptr<Shared>& shared);

    std::shared_ptr<Shared> _shared;
};
