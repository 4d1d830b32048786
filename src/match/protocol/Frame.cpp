/*
 * Turns protobuf messages into frames and back. EncodeFrame lays out the whole frame in the clear,
 * with room for the tag, and SealFrame then encrypts it in place. On the way in, ReadHeader checks
 * the flag and the size before a body is read, and ReadBody opens the body and splits off its
 * type. Whether a clear frame may pass depends on the key, the reading end and what was read
 * before.
 */
#include "match/protocol/Frame.h"

#include <google/protobuf/message_lite.h>

#include <algorithm>
#include <string>

#include "match/protocol/PlayerService.pb.h"

namespace {

// Byte 0 holds the encrypted flag, and bytes 25 to 28 hold the size.
constexpr size_t NonceStart = 1;
constexpr size_t SizeStart = 25;
// A refused login is answered before there is a session, so in the clear, with little more than the reason.
constexpr size_t MaxRefusal = 4096;

bool IsRefusal(const ReceivedMessage& message) {
    CcgRpc::InitClient init;
    auto text = message.Text();
    return message.Type == MatchMessageType::InitClient &&
           init.ParseFromArray(text.data(), static_cast<int>(text.size())) &&
           init.reject_reason() != CcgRpc::REJECT_NONE;
}

}  // namespace

std::vector<uint8_t> WriteFrame(MatchMessageType type, const google::protobuf::MessageLite& message,
                                const EncryptionKey& key) {
    auto frame = EncodeFrame(type, message, key);
    SealFrame(frame, key);
    return frame;
}

std::vector<uint8_t> EncodeFrame(MatchMessageType type, const google::protobuf::MessageLite& message,
                                 const EncryptionKey& key) {
    // Without a key, a message of 10 bytes starts its type byte at 29 and makes a body of 11 bytes
    // in a frame of 40.
    size_t textStart = FrameHeaderSize + (key ? ZAVOEncryption::TagSize : 0);
    size_t size = textStart + 1 + message.ByteSizeLong();
    size_t bodySize = size - FrameHeaderSize;
    if (bodySize > MaxBodyFromHost)
        throw BadFrame("a message of " + std::to_string(bodySize) + " bytes is too large");

    std::vector<uint8_t> frame(size);
    // The lowest byte goes first: a body of 300 bytes is written as 44, 1, 0, 0.
    for (int i = 0; i < 4; ++i)
        frame[SizeStart + i] = static_cast<uint8_t>(bodySize >> (8 * i));
    frame[textStart] = static_cast<uint8_t>(type);
    // Relies on the sizes that ByteSizeLong cached above, so the message must not change in
    // between. The 1 is added to the pointer because an empty message has no element after the
    // type byte.
    message.SerializeWithCachedSizesToArray(&frame[textStart] + 1);
    return frame;
}

// Needs a key exactly when EncodeFrame had one: the first bytes of the body are overwritten with
// the tag.
void SealFrame(std::vector<uint8_t>& frame, const EncryptionKey& key) {
    if (!key)
        return;
    frame[0] = 1;
    std::span body = std::span(frame).subspan(FrameHeaderSize);
    auto nonce =
        ZAVOEncryption::Encrypt(body.subspan(ZAVOEncryption::TagSize), body.first<ZAVOEncryption::TagSize>(), *key);
    std::ranges::copy(nonce, &frame[NonceStart]);
}

FrameHeader FrameReader::ReadHeader(std::span<const uint8_t, FrameHeaderSize> bytes) {
    FrameHeader header;
    header.IsEncrypted = bytes[0] != 0;
    std::copy_n(&bytes[NonceStart], header.Nonce.size(), header.Nonce.begin());
    // Widened before the shift, since a high byte of 128 or more would not fit an int when moved
    // by 24 bits.
    for (int i = 0; i < 4; ++i)
        header.BodySize |= size_t(bytes[SizeStart + i]) << (8 * i);

    if (header.IsEncrypted && !_key)
        throw BadFrame("an encrypted frame on a connection without a key");
    // A client with a key still accepts clear frames until the first encrypted one, because a
    // refusal may come first. The host never does.
    if (!header.IsEncrypted && _key && (_end == End::Host || _hasReadEncrypted))
        throw BadFrame("a clear frame on an encrypted connection");
    // On the wire the size is a signed number: a negative one is too large here, and reported with its sign.
    if (header.BodySize == 0 || header.BodySize > MaxBody(header.IsEncrypted))
        throw BadFrame("a body of " + std::to_string(static_cast<int32_t>(header.BodySize)) + " bytes");
    // Once set it stays set, which is why headers must be read in order.
    _hasReadEncrypted |= header.IsEncrypted;
    return header;
}

size_t FrameReader::MaxBody(bool isEncrypted) const {
    if (_end == End::Host)
        return MaxBodyFromClient;
    // A client with a key allows a clear frame 4096 bytes, and an encrypted one the full 16 MiB.
    return isEncrypted || !_key ? MaxBodyFromHost : MaxRefusal;
}

ReceivedMessage FrameReader::ReadBody(const FrameHeader& header, std::vector<uint8_t> body) const {
    size_t tagSize = header.IsEncrypted ? ZAVOEncryption::TagSize : 0;
    // Guarantees that a type byte follows the tag, so text[0] exists.
    if (body.size() <= tagSize)
        throw BadFrame("a body without a message type");

    std::span text = std::span(body).subspan(tagSize);
    // Decrypts in place, so the body moved into the message below holds the clear text. The key is
    // there, because ReadHeader turned away encrypted frames without one.
    if (header.IsEncrypted &&
        !ZAVOEncryption::Decrypt(text, std::span(body).first<ZAVOEncryption::TagSize>(), header.Nonce, *_key))
        throw BadFrame("a body that does not open with the key");
    auto type = static_cast<MatchMessageType>(text[0]);
    ReceivedMessage message{type, std::move(body), tagSize + 1};
    // Whoever sits between the two ends could write clear frames, so they may do no more than turn a client away.
    if (_key && !header.IsEncrypted && !IsRefusal(message))
        throw BadFrame("a clear message on an encrypted connection");
    return message;
}
