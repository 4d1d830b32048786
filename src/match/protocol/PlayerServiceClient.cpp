/*
 * Keeps the connection of one seat, over a socket or local, and an inbox that outlasts it. A new
 * connection stops the one before and resets the status. ExtractMessagesFromNetworkStream fills
 * the inbox, from which the match takes messages one by one or, for input visualizations, all at
 * once. A failed check or history write marks the connection as lost, which notes the time and
 * drops it.
 */
#include "match/protocol/PlayerServiceClient.h"

#include "base/Log.h"
#include "match/protocol/CheatService.pb.h"
#include "match/protocol/PlayerService.pb.h"

static constexpr int64_t CheckForReconnectMs = 2000;
// Once this much lies unhandled, reading from the socket pauses; nothing is thrown away.
static constexpr size_t MostUnhandledBytes = 4 * MaxBodyFromClient;

// A seat without a person is Connected while it has no connection at all, so the status does not
// tell whether there is somebody to write to; IsTrueNetworkConnection does.
PlayerServiceClient::PlayerServiceClient(Seat seat)
    : _seat(std::move(seat)), _status(_seat.IsHuman ? ConnectionStatus::NeverConnected : ConnectionStatus::Connected) {
    Log::Info("New end point for player " + std::to_string(_seat.PlayerUid) + (_seat.IsObserver ? ", observer" : ""));
}

bool PlayerServiceClient::SetConnection(Socket socket, std::string userName, bool useHeartbeats) {
    // Comes before Stop, so that a missing socket leaves the present connection as it is.
    if (!socket)
        return false;
    Stop();
    _connection.emplace(std::move(socket), _seat.Key);
    BecomeConnected(std::move(userName));
    if (useHeartbeats)
        _connection->StartHeartbeats();
    return true;
}

void PlayerServiceClient::SetConnection(std::shared_ptr<LocalConnection> connection, std::string userName) {
    Stop();
    _localConnection = std::move(connection);
    BecomeConnected(std::move(userName));
}

void PlayerServiceClient::BecomeConnected(std::string userName) {
    _userName = std::move(userName);
    _status = ConnectionStatus::Connected;
    _isDisconnectReported = false;
    _checkReconnect.Restart();
}

// Leaves status and inbox alone: what was received before can still be popped. The other end of a
// local connection holds the same object and learns from its flag that this one hung up.
void PlayerServiceClient::Stop() {
    _connection.reset();
    if (_localConnection)
        _localConnection->IsConnected = false;
    _localConnection.reset();
}

void PlayerServiceClient::MarkLostConnection() {
    // Counts from when the loss is noticed, not from when the line broke.
    _lostAt = DateTime::SteadyUtcNow();
    _status = ConnectionStatus::Lost;
    Stop();
}

bool PlayerServiceClient::DectectConnectionLoss(bool useHeartbeats) {
    // Also the answer after a loss, since MarkLostConnection drops the connection: each loss is
    // told only once.
    if (!IsTrueNetworkConnection())
        return true;
    bool isAlive = false;
    std::string loss = " has lost the connection";
    if (_localConnection) {
        isAlive = _localConnection->IsConnected;
    } else if (useHeartbeats && _connection->ReadyToSendHeartbeat()) {
        // Sending doubles as the check. A connection that is already down is never ready for a
        // heartbeat and is caught by the branch below.
        isAlive = _connection->WriteMessage(MatchMessageType::Heartbeat, CcgRpc::Heartbeat());
        loss = " could not be sent a heartbeat";
    } else {
        isAlive = _connection->IsConnected();
    }
    if (!isAlive) {
        Log::Warning("Player " + std::to_string(_seat.PlayerUid) + loss);
        MarkLostConnection();
    }
    return isAlive;
}

// The local end gets a copy, because the message remains the caller's.
bool PlayerServiceClient::SendInitClientMessage(const CcgRpc::InitClient& message) {
    if (_localConnection)
        _localConnection->InitMessages.push_back(std::make_shared<CcgRpc::InitClient>(message));
    if (_connection)
        _connection->WriteMessage(MatchMessageType::InitClient, message);
    return IsTrueNetworkConnection();
}

// The local end gets this very queue, not a copy: a change made after sending would show there.
bool PlayerServiceClient::SendHistoryQueueMessage(std::shared_ptr<CcgRpc::HistoryQueue> message) {
    if (_localConnection)
        _localConnection->HistoryMessages.push_back(message);
    if (!_connection)
        return IsTrueNetworkConnection();
    // This destroys the connection, yet the result stays true because there was one to write to.
    if (!_connection->WriteMessage(MatchMessageType::HistoryQueue, *message))
        MarkLostConnection();
    return true;
}

template <class Message>
static void MoveMessages(Inbox<Message>& from, Inbox<Message>& to) {
    // Appends behind what is already waiting, so the oldest message stays in front. Moving leaves
    // null pointers behind, which have to be cleared.
    std::ranges::move(from, std::back_inserter(to));
    from.clear();
}

// An empty message has a size of 0, so without the surcharge any number of them would stay below
// the limit. A thousand empty ones count as 256,000 bytes.
template <class Message>
static size_t SizeOf(const Inbox<Message>& inbox) {
    // Each one costs more than its bytes.
    constexpr size_t Surcharge = 256;
    size_t size = 0;
    for (const auto& message : inbox)
        size += message->ByteSizeLong() + Surcharge;
    return size;
}

void PlayerServiceClient::ExtractMessagesFromNetworkStream() {
    if (_localConnection) {
        MoveMessages(_localConnection->Interrupts, _inbox.Interrupts);
        MoveMessages(_localConnection->Decisions, _inbox.Decisions);
        MoveMessages(_localConnection->CheatRequests, _inbox.CheatRequests);
        MoveMessages(_localConnection->InputVisualizations, _inbox.InputVisualizations);
    }
    if (_connection && _seat.IsObserver) {
        // A spectator's messages are taken off the connection but go into an inbox that is dropped
        // at once.
        WatchersInbox inbox;
        return _connection->ExtractMessagesFromNetworkStream(inbox);
    }
    // Whoever sends more than the match handles has to wait.
    const size_t unhandled = SizeOf(_inbox.Decisions) + SizeOf(_inbox.Interrupts) + SizeOf(_inbox.CheatRequests) +
                             SizeOf(_inbox.InputVisualizations);
    // Checked before reading, so one round may still go beyond the limit by what it takes in.
    if (_connection && unhandled < MostUnhandledBytes)
        _connection->ExtractMessagesFromNetworkStream(_inbox);
}

std::shared_ptr<CcgCheat::CheatRequest> PlayerServiceClient::PopNextCheatRequest() {
    // Without the permission all waiting requests are dropped here and the result is null. Until
    // then they count as unhandled.
    if (!_seat.AllowTP)
        _inbox.CheatRequests.clear();
    return Pop(_inbox.CheatRequests);
}

void PlayerServiceClient::AcquireInputVisualizationList(Inbox<CcgRpc::InputVisualization>& list) {
    MoveMessages(_inbox.InputVisualizations, list);
}

TimeSpan PlayerServiceClient::CalculateTimeSinceDisconnect() const {
    // Zero while connected, whatever _lostAt still holds from an earlier loss.
    return _status == ConnectionStatus::Connected ? TimeSpan() : DateTime::SteadyUtcNow() - _lostAt;
}

bool PlayerServiceClient::ShouldCheckForReconnect() const {
    return _checkReconnect.ElapsedMilliseconds() > CheckForReconnectMs;
}

void PlayerServiceClient::ResetReconnectTimer() {
    // A timer that stands still is left so; BecomeConnected is what sets it going.
    if (_checkReconnect.IsRunning())
        _checkReconnect.Restart();
}
