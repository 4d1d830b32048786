#pragma once

#include <optional>
#include <string>

#include "base/DateTime.h"
#include "match/protocol/LocalConnection.h"
#include "match/protocol/Messages.h"

// The match host's end point for one player or spectator. It stays for the whole match while connections come and go.
// Used on the thread of the match.
class PlayerServiceClient {
public:
    NESTED_ENUM(ConnectionStatus, int32_t, NeverConnected, Connected, Lost);

    struct Seat {
        // A seat without a person counts as connected from the start.
        bool IsHuman = false;
        // Whom this one plays or watches.
        int32_t PlayerUid = 0;
        EncryptionKey Key;
        // What this one logs in with.
        std::string SecretKey;
        std::shared_ptr<CcgRpc::RetryInfo> Retry;
        bool IsObserver = false;
        // Developer cheats from here are carried out.
        bool AllowTP = false;
        // Sees the hidden cards of both players.
        bool IsDualObserver = false;
    };

    explicit PlayerServiceClient(Seat seat);

    // False without a socket. A new connection replaces the one before.
    bool SetConnection(Socket socket, std::string userName, bool useHeartbeats);
    void SetConnection(std::shared_ptr<LocalConnection> connection, std::string userName);
    void Stop();
    void MarkLostConnection();
    // With heartbeats, sends one when it is due. False when the connection turns out to be lost just now.
    bool DectectConnectionLoss(bool useHeartbeats);

    // Both are false without a connection. A write that fails shows in the connection's status.
    bool SendInitClientMessage(const CcgRpc::InitClient& message);
    bool SendHistoryQueueMessage(std::shared_ptr<CcgRpc::HistoryQueue> message);

    void ExtractMessagesFromNetworkStream();
    // The oldest one received, or none.
    std::shared_ptr<CcgRpc::Decision> PopNextDecision() { return Pop(_inbox.Decisions); }
    std::shared_ptr<CcgRpc::Interrupt> PopNextInterrupt() { return Pop(_inbox.Interrupts); }
    std::shared_ptr<CcgCheat::CheatRequest> PopNextCheatRequest();
    // Appends all that were received.
    void AcquireInputVisualizationList(Inbox<CcgRpc::InputVisualization>& list);

    TimeSpan CalculateTimeSinceDisconnect() const;
    bool ShouldCheckForReconnect() const;
    void ResetReconnectTimer();

    int32_t GetPlayerUid() const { return _seat.PlayerUid; }
    const EncryptionKey& GetEncryptionKey() const { return _seat.Key; }
    const std::string& GetSecretKey() const { return _seat.SecretKey; }
    const std::shared_ptr<CcgRpc::RetryInfo>& GetRetryInfo() const { return _seat.Retry; }
    const std::string& GetUserName() const { return _userName; }
    bool IsExpectingHuman() const { return _seat.IsHuman; }
    bool IsObserver() const { return _seat.IsObserver; }
    bool IsDualObserver() const { return _seat.IsDualObserver; }
    void SetDualObserver(bool isDualObserver) { _seat.IsDualObserver = isDualObserver; }
    // For spectators. Names don't tell it: two may have the same one.
    bool IsWatching(int32_t playerUid) const {
        return (IsDualObserver() || GetPlayerUid() == playerUid) && !ClientWasKicked;
    }
    bool IsTrueNetworkConnection() const { return _connection || _localConnection; }
    ConnectionStatus GetConnectionStatus() const { return _status; }
    bool IsDisconnectReported() const { return _isDisconnectReported; }
    void SetDisconnectReported(bool isReported) { _isDisconnectReported = isReported; }

    // Set by the match; a kicked spectator gets no more history.
    bool ClientWasKicked = false;

private:
    template <class Message>
    static std::shared_ptr<Message> Pop(Inbox<Message>& inbox) {
        if (inbox.empty())
            return nullptr;
        auto oldest = std::move(inbox.front());
        inbox.pop_front();
        return oldest;
    }

    void BecomeConnected(std::string userName);

    Seat _seat;
    std::string _userName;
    // At most one of them.
    std::optional<TcpNetworkClient> _connection;
    std::shared_ptr<LocalConnection> _localConnection;
    ConnectionStatus _status;
    // Whoever has not come yet counts as away since the seat was made.
    DateTime _lostAt = DateTime::SteadyUtcNow();
    bool _isDisconnectReported = false;
    Stopwatch _checkReconnect;

    HostInbox _inbox;
};
