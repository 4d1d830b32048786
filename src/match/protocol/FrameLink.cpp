#include "match/protocol/FrameLink.h"

#include <array>
#include <atomic>
#include <exception>
#include <thread>

#include "base/Log.h"
#include "match/protocol/BoundedQueue.h"
#include "match/protocol/ThreadTurns.h"

// Messages cost more than their bytes, so that many tiny ones count too.
static size_t SizeOf(const std::vector<uint8_t>& bytes) {
    return bytes.size() + 128;
}

// Belongs to the link and its threads; the last one to leave closes the socket. Each direction has two threads that
// take turns: while one encrypts or decrypts a frame, the other one reads or writes the next.
struct FrameLink::Shared {
    Shared(FrameReader::End end, const EncryptionKey& key)
        : Key(key),
          Reader(end, key),
          Received(2 * (end == FrameReader::End::Host ? MaxBodyFromClient : MaxBodyFromHost)) {}

    bool Connect(const std::string& host, int port, const std::vector<uint8_t>& greeting);
    void Receive();
    ReceivedMessage ReadFrame(uint64_t& turn);
    void Send();
    std::optional<std::vector<uint8_t>> SealNextFrame(uint64_t& turn);
    void Close();

    // Not touched before the state is Connected.
    Socket Connection;
    std::atomic<State> Now = State::Connecting;

    const EncryptionKey Key;
    FrameReader Reader;
    ThreadTurns Receiving;
    BoundedQueue<ReceivedMessage> Received;
    ThreadTurns Sending;
    BoundedQueue<std::vector<uint8_t>> Outgoing{4 * MaxBodyFromHost};
};

bool FrameLink::Shared::Connect(const std::string& host, int port, const std::vector<uint8_t>& greeting) {
    try {
        Connection = Socket::Connect(host, port);
        Connection.Write(greeting);
        Log::Info("Connected to the match server at " + host + ":" + std::to_string(port));
        auto expected = State::Connecting;
        return Now.compare_exchange_strong(expected, State::Connected);
    } catch (const SocketError& error) {
        Log::Warning(std::string("Connection Failed: ") + error.what());
        Now = State::Ended;
        return false;
    }
}

// A frame that the other end may not send is a fault; a line that has ended is none.
static void TellEnd(const std::exception_ptr& failure) {
    try {
        std::rethrow_exception(failure);
    } catch (const OtherEndLeft&) {
        Log::Info("ProcessIncomingData zero bytes: TcpClient was Closed from other side.");
    } catch (const SocketError& error) {
        Log::Info(std::string("Failed processing tcp message: ") + error.what());
    } catch (const std::exception& error) {
        Log::Warning(std::string("Failed processing tcp message warn: ") + error.what());
    }
}

void FrameLink::Shared::Receive() {
    while (true) {
        uint64_t turn = 0;
        std::optional<ReceivedMessage> message;
        std::exception_ptr failure;
        try {
            message = ReadFrame(turn);
        } catch (...) {
            failure = std::current_exception();
        }
        // What came before a failure is still delivered, what comes after it is not.
        if (!Receiving.Await(turn))
            return;
        size_t size = message ? SizeOf(message->Body) : 0;
        if (!message || !Received.Push(std::move(*message), size)) {
            if (failure && Now == State::Connected)
                TellEnd(failure);
            else
                Log::Info(std::string(message ? "BeginAsyncReadMessages" : "ProcessIncomingData") +
                          " early out: TcpClient was Closed.");
            Receiving.End();
            return Close();
        }
        Receiving.Pass();
    }
}

ReceivedMessage FrameLink::Shared::ReadFrame(uint64_t& turn) {
    auto reading = Receiving.Begin();
    turn = Receiving.Take();
    std::array<uint8_t, FrameHeaderSize> bytes;
    Connection.Read(bytes);
    FrameHeader header = Reader.ReadHeader(bytes);
    std::vector<uint8_t> body(header.BodySize);
    Connection.Read(body);
    reading.unlock();
    return Reader.ReadBody(header, std::move(body));
}

void FrameLink::Shared::Send() {
    while (true) {
        uint64_t turn = 0;
        auto frame = SealNextFrame(turn);
        if (!Sending.Await(turn))
            return;
        try {
            if (frame) {
                Connection.Write(*frame);
                Sending.Pass();
                continue;
            }
        } catch (const SocketError& error) {
            Log::Info(std::string("Unable to write to client socket, disconnected? ") + error.what());
        }
        Sending.End();
        Connection.StopWriting();
        return Close();
    }
}

// None when all frames are written and no more will come.
std::optional<std::vector<uint8_t>> FrameLink::Shared::SealNextFrame(uint64_t& turn) {
    auto taking = Sending.Begin();
    turn = Sending.Take();
    auto frame = Outgoing.Pop();
    taking.unlock();
    if (frame)
        SealFrame(*frame, Key);
    return frame;
}

void FrameLink::Shared::Close() {
    if (Now.exchange(State::Ended) != State::Connected)
        return;
    Received.Close();
    Outgoing.Close();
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
    for (auto work : {&Shared::Receive, &Shared::Receive, &Shared::Send, &Shared::Send})
        std::thread([shared, work] { (*shared.*work)(); }).detach();
}

FrameLink::State FrameLink::GetState() const {
    return _shared->Now;
}

bool FrameLink::Write(std::vector<uint8_t> frame) {
    size_t size = SizeOf(frame);
    if (GetState() == State::Connected && _shared->Outgoing.TryPush(std::move(frame), size))
        return true;
    // Whoever does not read what was written has left, whatever the network says.
    Close();
    return false;
}

std::optional<ReceivedMessage> FrameLink::Take() {
    return _shared->Received.TryPop();
}

void FrameLink::Close() {
    _shared->Close();
}
