#pragma once

#include <deque>
#include <memory>
#include <optional>
#include <string>

#include "base/Stopwatch.h"
#include "match/protocol/FrameLink.h"
#include "match/protocol/Messages.h"

struct LoginData;

namespace CcgCheat {
class CheatRequest;
}

template <class Message>
using Inbox = std::deque<std::shared_ptr<Message>>;

// What the host tells a player, the oldest first.
struct PlayerInbox {
    Inbox<CcgRpc::InitClient> InitMessages;
    Inbox<CcgRpc::HistoryQueue> HistoryMessages;
};

// What a player tells the host.
struct HostInbox {
    Inbox<CcgRpc::Interrupt> Interrupts;
    Inbox<CcgRpc::Decision> Decisions;
    Inbox<CcgCheat::CheatRequest> CheatRequests;
    Inbox<CcgRpc::InputVisualization> InputVisualizations;
};

// Spectators tell the host nothing. Their messages only show that they are still there.
struct WatchersInbox {};

// One end of a match connection. Used on one thread; a connection that has ended is replaced, never revived.
class TcpNetworkClient {
public:
    static constexpr int64_t HeartbeatIntervalMs_ = 15000;
    static constexpr int64_t HeartbeatOverdueMs_ = 18000;

    // The player's end: connects and logs in without making the caller wait.
    TcpNetworkClient(const std::string& host, int port, const LoginData& login, EncryptionKey key);
    // The host's end, once the login has been read.
    TcpNetworkClient(Socket socket, EncryptionKey key);

    bool IsConnecting() const { return _link && _link->GetState() == FrameLink::State::Connecting; }
    // Logged in, and neither end has left or failed since.
    bool IsConnected() const { return _link && _link->GetState() == FrameLink::State::Connected; }
    void Stop();

    // True when the message is on its way, not that it has arrived.
    bool WriteMessage(MatchMessageType type, const google::protobuf::MessageLite& message);
    // Also hands over what arrived before the connection ended. What is meant for the other end is reported and
    // dropped. At the host's end, a part of it may wait for the next call.
    void ExtractMessagesFromNetworkStream(PlayerInbox& inbox) { ExtractInto(inbox); }
    void ExtractMessagesFromNetworkStream(HostInbox& inbox) { ExtractInto(inbox); }
    void ExtractMessagesFromNetworkStream(WatchersInbox& inbox) { ExtractInto(inbox); }
    std::optional<ReceivedMessage> GetNextMessage();
    // The connection has ended because a part of the match's history could not be read.
    bool HasLostHistory() const { return _hasLostHistory; }

    // For the host's end, whose heartbeats would otherwise be timed only from its first message on.
    void StartHeartbeats() { _heartbeatTimer.Start(); }
    bool ReadyToSendHeartbeat() const;
    bool IsHavingNetworkDifficulties() const;

private:
    template <class OwnInbox>
    void ExtractInto(OwnInbox& inbox);
    void HandleUnreadable(MatchMessageType type);
    void CountTraffic();

    EncryptionKey _key;
    std::optional<FrameLink> _link;
    bool _hasLostHistory = false;

    // Both start anew with every message written or taken; the second one stands still before the first message.
    Stopwatch _heartbeatTimer;
    Stopwatch _gapTimer;
    // Between the last two messages: one alone does not tell yet that all is well again.
    int64_t _lastGapMs = 0;
};
