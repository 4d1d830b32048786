#include "match/protocol/TcpNetworkClient.h"

#include <type_traits>

#include "base/Log.h"
#include "match/protocol/CheatService.pb.h"
#include "match/protocol/LoginData.h"
#include "match/protocol/PlayerService.pb.h"

namespace {

std::string NumberOf(MatchMessageType type) {
    return std::to_string(static_cast<int>(type));
}

// An empty part takes two bytes of a message and hundreds once it is read.
constexpr size_t MostMemoryOfAMessage = 256 << 20;

// What this thread may still allocate for the message that it reads. A message that grows later is its owner's affair.
thread_local size_t memoryLeft = SIZE_MAX;

void* Allocate(size_t size) {
    if (size > memoryLeft)
        throw std::bad_alloc();
    memoryLeft -= size;
    return ::operator new(size);
}

void Free(void* block, size_t) {
    ::operator delete(block);
}

// Depth is limited by the parser, size by the frame.
bool Parse(std::span<const uint8_t> text, google::protobuf::MessageLite& message) {
    bool isRead = false;
    memoryLeft = MostMemoryOfAMessage;
    try {
        isRead = message.ParseFromArray(text.data(), static_cast<int>(text.size()));
    } catch (const std::bad_alloc&) {
    }
    memoryLeft = SIZE_MAX;
    return isRead;
}

// Like `Deliver`, false when the message does not parse.
template <class Message>
bool Put(const ReceivedMessage& received, Inbox<Message>& inbox) {
    // One piece of memory for the whole message, freed with the last of its parts that somebody holds.
    google::protobuf::ArenaOptions options;
    options.block_alloc = Allocate;
    options.block_dealloc = Free;
    auto memory = std::make_shared<google::protobuf::Arena>(options);
    auto* message = google::protobuf::Arena::CreateMessage<Message>(memory.get());
    if (!Parse(received.Text(), *message))
        return false;
    inbox.emplace_back(std::move(memory), message);
    return true;
}

bool ReportUnexpected(MatchMessageType type) {
    const bool isKnown = DescribeEnum(type).FindMember(static_cast<int64_t>(type));
    Log::Error((isKnown ? "Received unexpected " : "Received an unknown message type: ") + NumberOf(type));
    return true;
}

bool Deliver(const ReceivedMessage& message, PlayerInbox& inbox) {
    switch (message.Type) {
        case MatchMessageType::HistoryQueue:
            return Put(message, inbox.HistoryMessages);
        case MatchMessageType::InitClient:
            return Put(message, inbox.InitMessages);
        default:
            return ReportUnexpected(message.Type);
    }
}

bool Deliver(const ReceivedMessage&, WatchersInbox&) {
    return true;
}

bool Deliver(const ReceivedMessage& message, HostInbox& inbox) {
    switch (message.Type) {
        case MatchMessageType::CheatRequest:
            return Put(message, inbox.CheatRequests);
        case MatchMessageType::Interrupt:
            return Put(message, inbox.Interrupts);
        case MatchMessageType::Decision:
            return Put(message, inbox.Decisions);
        case MatchMessageType::InputVisualization:
            return Put(message, inbox.InputVisualizations);
        default:
            return ReportUnexpected(message.Type);
    }
}

}  // namespace

TcpNetworkClient::TcpNetworkClient(const std::string& host, int port, const LoginData& login, EncryptionKey key)
    : _key(std::move(key)) {
    try {
        auto block = WriteLoginBlock(login);
        _link.emplace(host, port, std::vector<uint8_t>(block.begin(), block.end()), _key);
    } catch (const std::length_error& error) {
        Log::Warning(std::string("The match connection is not opened: ") + error.what());
    }
    // From here on rather than from the login, which another thread completes: the first heartbeat may be early.
    _heartbeatTimer.Start();
}

TcpNetworkClient::TcpNetworkClient(Socket socket, EncryptionKey key) : _key(std::move(key)) {
    _link.emplace(std::move(socket), _key);
}

void TcpNetworkClient::Stop() {
    if (_link)
        _link->Close();
}

bool TcpNetworkClient::WriteMessage(MatchMessageType type, const google::protobuf::MessageLite& message) {
    CountTraffic();
    if (!IsConnected()) {
        Log::Info(_link ? "Trying to write to disconnected client" : "Trying to write to null client");
        return false;
    }
    try {
        const bool isOnItsWay = _link->Write(EncodeFrame(type, message, _key));
        if (!isOnItsWay)
            Log::Info("Trying to write to closed client");
        return isOnItsWay;
    } catch (const BadFrame& error) {
        Log::Error("Unable to write message type " + NumberOf(type) + ": " + error.what());
        return false;
    }
}

std::optional<ReceivedMessage> TcpNetworkClient::GetNextMessage() {
    return _link ? _link->Take() : std::nullopt;
}

template <class OwnInbox>
void TcpNetworkClient::ExtractInto(OwnInbox& inbox) {
    // A client that writes without a pause must not keep the host from the others.
    constexpr size_t MostBytes = std::is_same_v<OwnInbox, PlayerInbox> ? SIZE_MAX : MaxBodyFromClient;
    for (size_t size = 0; size < MostBytes;) {
        // The timers of the connection count messages when their owner takes them, not when they arrive.
        auto message = GetNextMessage();
        if (!message)
            return;
        size += FrameHeaderSize + message->Body.size();
        CountTraffic();
        if (message->Type != MatchMessageType::Heartbeat && !Deliver(*message, inbox))
            return HandleUnreadable(message->Type);
    }
}
template void TcpNetworkClient::ExtractInto(PlayerInbox& inbox);
template void TcpNetworkClient::ExtractInto(HostInbox& inbox);
template void TcpNetworkClient::ExtractInto(WatchersInbox& inbox);

// Without a part of its history a match would go on wrong to the end, so the player's end gives up and gets the whole
// state when it connects again. Any other message is worth no more than itself.
void TcpNetworkClient::HandleUnreadable(MatchMessageType type) {
    if (type != MatchMessageType::HistoryQueue && type != MatchMessageType::InitClient) {
        Log::Error("Dropped a message of type " + NumberOf(type) + " that does not parse");
        return;
    }
    Log::Error("A message of type " + NumberOf(type) + " does not parse; the match connection ends");
    _hasLostHistory = true;
    Stop();
    while (GetNextMessage()) {
    }
}

void TcpNetworkClient::CountTraffic() {
    _heartbeatTimer.Restart();
    _lastGapMs = _gapTimer.ElapsedMilliseconds();
    _gapTimer.Restart();
}

bool TcpNetworkClient::ReadyToSendHeartbeat() const {
    return IsConnected() && _heartbeatTimer.ElapsedMilliseconds() >= HeartbeatIntervalMs_;
}

bool TcpNetworkClient::IsHavingNetworkDifficulties() const {
    return _lastGapMs > HeartbeatOverdueMs_ || _gapTimer.ElapsedMilliseconds() > HeartbeatOverdueMs_;
}
