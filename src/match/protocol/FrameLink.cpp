#include "match/protocol/FrameLink.h"

#include <array>
#include <atomic>
#include <thread>

#include "base/Log.h"
#include "match/protocol/BoundedQueue.h"

namespace {

// What a message costs beside its bytes, so that many tiny ones count too.
constexpr size_t MessageOverhead = 128;

struct ArrivedFrame {
    FrameHeader Header;
    std::vector<uint8_t> Body;
};

}  // namespace

// Belongs to the link and its threads; the last one to leave closes the socket.
struct FrameLink::Shared {
    explicit Shared(FrameReader reader) : Reader(std::move(reader)) {}

    bool Connect(const std::string& host, int port, const std::vector<uint8_t>& greeting);
    void ReadFrames();
    void OpenFrames();
    void WriteFrames();
    void Close();

    // Not touched before the state is Connected.
    Socket Connection;
    std::atomic<State> Now = State::Connecting;
    FrameReader Reader;
    BoundedQueue<ArrivedFrame> Arrived{MaxBodyFromHost};
    BoundedQueue<ReceivedMessage> Opened{MaxBodyFromHost};
    BoundedQueue<std::vector<uint8_t>> Outgoing{4 * MaxBodyFromHost};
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
            size_t size = frame.Body.size() + MessageOverhead;
            if (!Arrived.Push(std::move(frame), size))
                break;
        }
    } catch (const std::exception& error) {
        if (Now == State::Connected)
            Log::Info(std::string("Failed reading tcp message: ") + error.what());
    }
    Arrived.Close();
}

// Apart from reading, so that one body is decrypted while the next one arrives.
void FrameLink::Shared::OpenFrames() {
    try {
        while (auto frame = Arrived.Pop()) {
            size_t size = frame->Body.size() + MessageOverhead;
            if (!Opened.Push(Reader.ReadBody(frame->Header, std::move(frame->Body)), size))
                break;
        }
    } catch (const BadFrame& error) {
        Log::Warning(std::string("Failed processing tcp message: ") + error.what());
    }
    Close();
}

void FrameLink::Shared::WriteFrames() {
    try {
        while (auto frame = Outgoing.Pop())
            Connection.Write(*frame);
    } catch (const SocketError& error) {
        Log::Info(std::string("Unable to write to client socket, disconnected? ") + error.what());
    }
    Connection.StopWriting();
    Close();
}

void FrameLink::Shared::Close() {
    if (Now.exchange(State::Ended) != State::Connected)
        return;
    Arrived.Close();
    Opened.Close();
    Outgoing.Close();
    Connection.StopReading();
}

FrameLink::FrameLink(std::string host, int port, std::vector<uint8_t> greeting, FrameReader reader)
    : _shared(std::make_shared<Shared>(std::move(reader))) {
    std::thread([shared = _shared, host = std::move(host), port, greeting = std::move(greeting)] {
        if (shared->Connect(host, port, greeting))
            Start(shared);
    }).detach();
}

FrameLink::FrameLink(Socket socket, FrameReader reader) : _shared(std::make_shared<Shared>(std::move(reader))) {
    _shared->Connection = std::move(socket);
    _shared->Now = State::Connected;
    Start(_shared);
}

void FrameLink::Start(const std::shared_ptr<Shared>& shared) {
    for (auto work : {&Shared::ReadFrames, &Shared::OpenFrames, &Shared::WriteFrames})
        std::thread([shared, work] { (*shared.*work)(); }).detach();
}

FrameLink::State FrameLink::GetState() const {
    return _shared->Now;
}

bool FrameLink::Write(std::vector<uint8_t> frame) {
    size_t size = frame.size() + MessageOverhead;
    if (GetState() == State::Connected && _shared->Outgoing.TryPush(std::move(frame), size))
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
