/*
 * Checks the bytes of frames and login blocks without any socket. WriteFrame makes a frame, and a
 * FrameReader takes it back in two steps, first the header and then the body, refusing with
 * BadFrame. What a reader accepts depends on the end it stands at, on its key and on what it has
 * read before, so tests either share one reader on purpose or make a new one for each case.
 */
#include "match/protocol/Frame.h"

#include <gtest/gtest.h>

#include <random>

#include "match/protocol/LoginData.h"
#include "match/protocol/PlayerService.pb.h"

namespace {

using End = FrameReader::End;
using Bytes = std::vector<uint8_t>;

// Holds no key, so frames written with it stay in the clear.
const EncryptionKey NoKey;
const EncryptionKey Key = ZAVOEncryption::GenerateKey();

CcgRpc::Decision EndOfTurn() {
    CcgRpc::Decision decision;
    decision.set_command_uid(7);
    decision.set_type(CcgRpc::NO_COMMAND);
    return decision;
}

CcgRpc::InitClient Refusal(CcgRpc::RejectReason reason = CcgRpc::REJECT_KICKED) {
    CcgRpc::InitClient message;
    message.set_reject_reason(reason);
    return message;
}

// Splits the frame as a receiver would. It must hold at least a whole header, and everything
// behind that goes to ReadBody, whatever size the header claims.
ReceivedMessage Read(FrameReader& reader, const Bytes& frame) {
    auto header = reader.ReadHeader(std::span(frame).first<FrameHeaderSize>());
    return reader.ReadBody(header, Bytes(frame.begin() + FrameHeaderSize, frame.end()));
}

bool Accepts(FrameReader& reader, const Bytes& frame) {
    try {
        Read(reader, frame);
        // Only BadFrame counts as a refusal. Another exception passes through and fails the test,
        // which the test with random content relies on.
        return true;
    } catch (const BadFrame&) {
        return false;
    }
}

TEST(Frame, IsClearWithoutKey) {
    Bytes expected(FrameHeaderSize);
    // The size starts at byte 25 and counts the type byte: one for type 20 and four for the
    // decision make 5.
    expected[25] = 5;
    expected.insert(expected.end(), {20, 0x08, 0x07, 0x10, 0x05});
    EXPECT_EQ(WriteFrame(MatchMessageType::Decision, EndOfTurn(), NoKey), expected);
}

TEST(Frame, IsOpenedWithTheSameKeyOnly) {
    auto frame = WriteFrame(MatchMessageType::Decision, EndOfTurn(), Key);
    // The same five bytes as in the clear, with the tag added.
    EXPECT_EQ(frame.size(), FrameHeaderSize + ZAVOEncryption::TagSize + 5);
    EXPECT_EQ(frame[0], 1);
    EXPECT_NE(frame, WriteFrame(MatchMessageType::Decision, EndOfTurn(), Key)) << "a nonce was used twice";

    FrameReader reader(End::Host, Key);
    auto message = Read(reader, frame);
    EXPECT_EQ(message.Type, MatchMessageType::Decision);
    EXPECT_TRUE(std::ranges::equal(message.Text(), EndOfTurn().SerializeAsString()));

    FrameReader stranger(End::Host, ZAVOEncryption::GenerateKey());
    EXPECT_FALSE(Accepts(stranger, frame));
    // Flips one bit in the header, in the first byte behind it and in the last byte. The header is
    // not encrypted, yet a change to it is noticed too.
    for (size_t place : {size_t(1), FrameHeaderSize, frame.size() - 1}) {
        auto changed = frame;
        changed[place] ^= 1;
        EXPECT_FALSE(Accepts(reader, changed)) << place;
    }
}

TEST(Frame, InTheClearDoesNoMoreThanRefuseALogin) {
    auto clear = [](MatchMessageType type, const google::protobuf::MessageLite& message) {
        return WriteFrame(type, message, NoKey);
    };
    FrameReader host(End::Host, Key);
    // A host with a key takes nothing in the clear, not even the refusal that a client would
    // accept.
    EXPECT_FALSE(Accepts(host, clear(MatchMessageType::Interrupt, CcgRpc::Interrupt())));
    EXPECT_FALSE(Accepts(host, clear(MatchMessageType::InitClient, Refusal())));

    FrameReader client(End::Client, Key);
    EXPECT_TRUE(Accepts(client, clear(MatchMessageType::InitClient, Refusal())));
    // An InitClient without a reason to reject would let the player in, so it has to be encrypted.
    EXPECT_FALSE(Accepts(client, clear(MatchMessageType::InitClient, Refusal(CcgRpc::REJECT_NONE))));
    EXPECT_FALSE(Accepts(client, clear(MatchMessageType::HistoryQueue, CcgRpc::HistoryQueue())));
    // The order matters: after one encrypted frame the reader knows that the host has the key, and
    // the refusal it accepted above is now turned away.
    EXPECT_TRUE(Accepts(client, WriteFrame(MatchMessageType::Heartbeat, CcgRpc::Heartbeat(), Key)));
    EXPECT_FALSE(Accepts(client, clear(MatchMessageType::InitClient, Refusal())));
}

TEST(Frame, HasASizeWithinLimits) {
    constexpr bool Clear = false, Encrypted = true, Refused = false, Accepted = true;
    constexpr uint32_t MostFromHost = 16 << 20, MostFromClient = 64 << 10;
    struct Case {
        const char* What;
        End Reader;
        EncryptionKey Key;
        bool IsEncrypted;
        uint32_t Size;
        bool IsAccepted;
    };
    const Case cases[] = {
        {"without its type", End::Client, NoKey, Clear, 0, Refused},
        {"nothing but its type", End::Client, NoKey, Clear, 1, Accepted},
        {"the largest number", End::Client, NoKey, Clear, 0xffffffff, Refused},
        {"negative for a signed number", End::Client, NoKey, Clear, 0x80000000, Refused},
        {"the host's largest", End::Client, Key, Encrypted, MostFromHost, Accepted},
        {"larger than the host's largest", End::Client, Key, Encrypted, MostFromHost + 1, Refused},
        {"too large for a refused login", End::Client, Key, Clear, 1 << 20, Refused},
        {"a client's largest", End::Host, Key, Encrypted, MostFromClient, Accepted},
        {"larger than a client's largest", End::Host, Key, Encrypted, MostFromClient + 1, Refused},
        {"encrypted, and nobody has a key", End::Host, NoKey, Encrypted, 100, Refused},
    };
    for (const auto& [what, end, key, isEncrypted, size, isAccepted] : cases) {
        SCOPED_TRACE(what);
        std::array<uint8_t, FrameHeaderSize> header = {isEncrypted};
        // Writes the size with its lowest byte first. For a client's largest plus one, 65537,
        // bytes 25 to 28 become 1, 0, 1, 0.
        for (int i = 0; i < 4; ++i)
            header[25 + i] = static_cast<uint8_t>(size >> (8 * i));
        // A new reader for each case, so that no earlier frame influences what it accepts.
        FrameReader reader(end, key);
        if (isAccepted)
            EXPECT_EQ(reader.ReadHeader(header).BodySize, size);
        else
            EXPECT_THROW(reader.ReadHeader(header), BadFrame);
    }
    FrameReader reader(End::Host, Key);
    // Less than a tag, and a tag with nothing behind it.
    for (size_t size : {ZAVOEncryption::TagSize - 1, ZAVOEncryption::TagSize})
        EXPECT_THROW(reader.ReadBody({.IsEncrypted = true}, Bytes(size)), BadFrame) << size;
}

TEST(Frame, OfAnyContentIsReadOrRefused) {
    std::minstd_rand random(1);
    const Bytes frames[] = {WriteFrame(MatchMessageType::InitClient, Refusal(), NoKey),
                            WriteFrame(MatchMessageType::Decision, EndOfTurn(), Key)};
    for (int i = 0; i < 20000; ++i) {
        Bytes frame = frames[i % 2];
        // Counts down to zero inclusive, so between one and four bytes are overwritten.
        for (int changes = random() % 4; changes >= 0; --changes)
            frame[random() % frame.size()] = static_cast<uint8_t>(random());
        // Keeps the header whole, as Read requires, and leaves 0 to 39 bytes behind it. The body
        // may be cut short or filled up with zeros, and often disagrees with its size.
        frame.resize(FrameHeaderSize + random() % 40);
        // The divisors 2, 3 and 5 share no factor, so every 30 rounds pair both frames with both
        // ends, with and without a key.
        FrameReader reader(i % 3 ? End::Client : End::Host, i % 5 ? Key : NoKey);
        Accepts(reader, frame);
    }
}

TEST(LoginBlock, HoldsTheKeyAndTheNameInAscii) {
    LoginBlock block = WriteLoginBlock({"key", "Zoë \"π\" 🂡"});
    // Characters outside ASCII are written as UTF-16 escapes, so the playing card, which lies
    // beyond 16 bits, takes a surrogate pair.
    std::string expected = R"({"secretKey":"key","userName":"Zo\u00eb \"\u03c0\" \ud83c\udca1"})";
    // The rest of the block is filled with zero bytes.
    expected.resize(256);
    EXPECT_EQ(std::string(block.begin(), block.end()), expected);

    auto login = ReadLoginBlock(block);
    ASSERT_TRUE(login);
    EXPECT_EQ(login->secretKey, "key");
    EXPECT_EQ(login->userName, "Zoë \"π\" 🂡");
}

TEST(LoginBlock, IsFullAt256Bytes) {
    // The JSON around two empty values takes 30 bytes, which leaves 226 for the name.
    size_t room = 256 - std::string(R"({"secretKey":"","userName":""})").size();
    LoginBlock full = WriteLoginBlock({"", std::string(room, 'x')});
    EXPECT_EQ(full.back(), '}');
    // A full block has no zero byte behind the brace, so reading must stop at the block's end by
    // itself.
    EXPECT_EQ(ReadLoginBlock(full)->userName.size(), room);
    EXPECT_THROW(WriteLoginBlock({"", std::string(room + 1, 'x')}), std::length_error);
}

}  // namespace
