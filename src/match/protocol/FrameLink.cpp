#include "match/protocol/FrameLink.h"

#include <array>
#include <atomic>
#include <thread>

#include "base/Log.h"
#include "match/protocol/BoundedQueue.h"

namespace {

// Messages cost more than their bytes, so that many tiny ones count too.
size_t SizeOf(const std::vector<uint8_t>& bytes) {
    return bytes.size() + 128;
}

struct ArrivedFrame {
    FrameHeader Header;
    std::vector<uint8_t> Body;
};

}  // namespace

// Belongs to the link and its threads; the last one to leave closes the socket.
struct FrameLink::Shared {
    Shared(FrameReader::End end, const EncryptionKey& key) : Key(key), Reader(end, key) {}

    bool Connect(const std::string& host, int port, const std::vector<uint8_t>& greeting);
    void ReadFrames();
    void OpenFrames();
    void SealFrames();
    void WriteFrames();
    void Close();

    // Not touched before the state is Connected.
    Socket Connection;
    std::atomic<State> Now = State::Connecting;
    const EncryptionKey Key;
    FrameReader Reader;
    BoundedQueue<ArrivedFrame> Arrived{MaxBodyFromHost};
    BoundedQueue<ReceivedMessage> Opened{MaxBodyFromHost};
    BoundedQueue<std::vector<uint8_t>> Encoded{4 * MaxBodyFromHost};
    BoundedQueue<std::vector<uint8_t>> Sealed{MaxBodyFromHost};
};

bool FrameLink::Shared::Connect(const std::string& host, int port, const std::vector<uint8_t>& greeting) {
    try {
        Connection = Socket::Connect(host, port);
        Connection.Write(greeting);
        auto expected = State::Connecting;
        return Now.compare_exchange_strong(expected, State::Connected);
    } catch (const SocketError& error) {
        Log::Warning(std::string("Connection Failed: ") + error.what());
        Now = State::Ended;
        return false;
    }
}

void FrameLink::Shared::ReadFrames() {
    try {
        while (true) {
            std::array<uint8_t, FrameHeaderSize> header;
            Connection.Read(header);
            ArrivedFrame frame{Reader.ReadHeader(header)};
            frame.Body.resize(frame.Header.BodySize);
            Connection.Read(frame.Body);
            size_t size = SizeOf(frame.Body);
            if (!Arrived.Push(std::move(frame), size))
                break;
        }
    } catch (const std::exception& error) {
        if (Now == State::Connected)
            Log::Info(std::string("Failed reading tcp message: ") + error.what());
    }
    Arrived.Close();
}

// Apart from reading, as sealing is from writing: one body is decrypted while the next one arrives.
void FrameLink::Shared::OpenFrames() {
    try {
        while (auto frame = Arrived.Pop()) {
            size_t size = SizeOf(frame->Body);
            if (!Opened.Push(Reader.ReadBody(frame->Header, std::move(frame->Body)), size))
                break;
        }
    } catch (const BadFrame& error) {
        Log::Warning(std::string("Failed processing tcp message: ") + error.what());
    }
    Close();
}

void FrameLink::Shared::SealFrames() {
    while (auto frame = Encoded.Pop()) {
        SealFrame(*frame, Key);
        size_t size = SizeOf(*frame);
        if (!Sealed.Push(std::move(*frame), size))
            break;
    }
    Sealed.Close();
}

void FrameLink::Shared::WriteFrames() {
    try {
        while (auto frame = Sealed.Pop())
            Connection.Write(*frame);
    } catch (const SocketError& error) {
        Log::Info(std::string("Unable to write to client socket, disconnected? ") + error.what());
    }
    Sealed.Close();
    Connection.StopWriting();
    Close();
}

void FrameLink::Shared::Close() {
    if (Now.exchange(State::Ended) != State::Connected)
        return;
    Arrived.Close();
    Opened.Close();
    Encoded.Close();
    Connection.StopReading();
}

FrameLink::FrameLink(std::string host, int port, std::vector<uint8_t> greeting, const EncryptionKey& key)
    : _shared(std::make_shared<Shared>(FrameReader::End::Client, key)) {
    std::thread([shared = _shared, host = std::move(host), port, greeting = std::move(greeting)] {
        if (shared->Connect(host, port, greeting))
            Start(shared);
    }).detach();
}

FrameLink::FrameLink(Socket socket, const EncryptionKey& key)
    : _shared(std::make_shared<Shared>(FrameReader::End::Host, key)) {
    _shared->Connection = std::move(socket);
    _shared->Now = State::Connected;
    Start(_shared);
}

void FrameLink::Start(const std::shared_ptr<Shared>& shared) {
    for (auto work : {&Shared::ReadFrames, &Shared::OpenFrames, &Shared::SealFrames, &Shared::WriteFrames})
        std::thread([shared, work] { (*shared.*work)(); }).detach();
}

FrameLink::State FrameLink::GetState() const {
    return _shared->Now;
}

bool FrameLink::Write(std::vector<uint8_t> frame) {
    size_t size = SizeOf(frame);
    if (GetState() == State::Connected && _shared->Encoded.TryPush(std::move(frame), size))
        return true;
    // Whoever does not read what was written has left, whatever the network says.
    Close();
    return false;
}

std::optional<ReceivedMessage> FrameLink::Take() {
    return _shared->Opened.TryPop();
}

void FrameLink::Close() {
    _shared->Close();
}
