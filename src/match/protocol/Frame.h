#pragma once

#include <optional>
#include <span>
#include <stdexcept>
#include <vector>

#include "base/Enum.h"
#include "match/protocol/ZAVOEncryption.h"

namespace google::protobuf {
class MessageLite;
}

ENUM(MatchMessageType, uint8_t, CheatRequest = 1, Heartbeat = 7, Interrupt = 8, Decision = 20, InputVisualization = 21,
     HistoryQueue = 30, InitClient = 31);

using EncryptionKey = std::optional<ZAVOEncryption::Key>;

// A frame carries one message: a header with the encrypted flag, the nonce and the body's size, then the body, which
// is the type byte and the message. An encrypted body starts with its tag.
inline constexpr size_t FrameHeaderSize = 29;

// Far above a match's whole history, and above anything that a player sends.
inline constexpr size_t MaxBodyFromHost = 16 << 20;
inline constexpr size_t MaxBodyFromClient = 64 << 10;

struct FrameHeader {
    bool IsEncrypted = false;
    ZAVOEncryption::Nonce Nonce = {};
    size_t BodySize = 0;
};

struct ReceivedMessage {
    MatchMessageType Type = {};
    std::vector<uint8_t> Body;
    size_t Start = 0;

    std::span<const uint8_t> Text() const { return std::span(Body).subspan(Start); }
};

class BadFrame : public std::runtime_error {
public:
    using std::runtime_error::runtime_error;
};

// Encrypted when there is a key. Encoding and sealing are its two steps, which may be done on different threads.
std::vector<uint8_t> WriteFrame(MatchMessageType type, const google::protobuf::MessageLite& message,
                                const EncryptionKey& key);
std::vector<uint8_t> EncodeFrame(MatchMessageType type, const google::protobuf::MessageLite& message,
                                 const EncryptionKey& key);
void SealFrame(std::vector<uint8_t>& frame, const EncryptionKey& key);

// Reads the frames of one connection and throws BadFrame at any that the other end may not send.
class FrameReader {
public:
    // The end of the connection that reads.
    enum class End { Client, Host };

    FrameReader(End end, EncryptionKey key) : _end(end), _key(std::move(key)) {}

    // In the order of the frames.
    FrameHeader ReadHeader(std::span<const uint8_t, FrameHeaderSize> bytes);
    // In any order, on any thread.
    ReceivedMessage ReadBody(const FrameHeader& header, std::vector<uint8_t> body) const;

private:
    size_t MaxBody(bool isEncrypted) const;

    End _end;
    EncryptionKey _key;
    bool _hasReadEncrypted = false;
};
