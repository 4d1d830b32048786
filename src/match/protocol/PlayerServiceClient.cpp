#include "match/protocol/PlayerServiceClient.h"

#include "base/Log.h"
#include "match/protocol/CheatService.pb.h"
#include "match/protocol/PlayerService.pb.h"

namespace {

constexpr int64_t CheckForReconnectMs = 2000;
constexpr size_t MostUnhandledMessages = 1000;

}  // namespace

PlayerServiceClient::PlayerServiceClient(Seat seat)
    : _seat(std::move(seat)), _status(_seat.IsHuman ? ConnectionStatus::NeverConnected : ConnectionStatus::Connected) {
    Log::Info("New end point for player " + std::to_string(_seat.PlayerUid) + (_seat.IsObserver ? ", observer" : ""));
}

bool PlayerServiceClient::SetConnection(Socket socket, std::string userName, bool useHeartbeats) {
    if (!socket)
        return false;
    _connection.emplace(std::move(socket), _seat.Key);
    _userName = std::move(userName);
    _status = ConnectionStatus::Connected;
    _isDisconnectReported = false;
    _checkReconnect.Restart();
    if (useHeartbeats)
        _connection->StartHeartbeats();
    return true;
}

void PlayerServiceClient::MarkLostConnection() {
    _lostAt = DateTime::UtcNow();
    _status = ConnectionStatus::Lost;
    Stop();
}

bool PlayerServiceClient::DetectConnectionLoss(bool useHeartbeats) {
    if (!_connection)
        return true;
    bool isAlive = useHeartbeats && _connection->ReadyToSendHeartbeat()
                       ? _connection->WriteMessage(MatchMessageType::Heartbeat, CcgRpc::Heartbeat())
                       : _connection->IsConnected();
    if (!isAlive) {
        Log::Warning("Player " + std::to_string(_seat.PlayerUid) + " has lost the connection");
        MarkLostConnection();
    }
    return isAlive;
}

bool PlayerServiceClient::SendInitClientMessage(const CcgRpc::InitClient& message) {
    if (!_connection)
        return false;
    _connection->WriteMessage(MatchMessageType::InitClient, message);
    return true;
}

bool PlayerServiceClient::SendHistoryQueueMessage(const CcgRpc::HistoryQueue& message) {
    if (!_connection)
        return false;
    if (!_connection->WriteMessage(MatchMessageType::HistoryQueue, message))
        MarkLostConnection();
    return true;
}

void PlayerServiceClient::ExtractMessagesFromNetworkStream() {
    // Whoever sends more than the match handles has to wait.
    size_t unhandled = _decisions.size() + _interrupts.size() + _cheats.size() + _inputVisualizations.size();
    if (_connection && unhandled < MostUnhandledMessages) {
        _connection->ExtractMessagesFromNetworkStream({.Interrupts = &_interrupts,
                                                       .Decisions = &_decisions,
                                                       .CheatRequests = &_cheats,
                                                       .InputVisualizations = &_inputVisualizations});
    }
}

std::shared_ptr<CcgCheat::CheatRequest> PlayerServiceClient::PopNextCheatRequest() {
    if (!_seat.AllowTP)
        _cheats.clear();
    return Pop(_cheats);
}

void PlayerServiceClient::AcquireInputVisualizationList(Inbox<CcgRpc::InputVisualization>& list) {
    std::ranges::move(_inputVisualizations, std::back_inserter(list));
    _inputVisualizations.clear();
}

TimeSpan PlayerServiceClient::CalculateTimeSinceDisconnect() const {
    return _status == ConnectionStatus::Connected ? TimeSpan() : DateTime::UtcNow() - _lostAt;
}

bool PlayerServiceClient::ShouldCheckForReconnect() const {
    return _checkReconnect.ElapsedMilliseconds() > CheckForReconnectMs;
}

void PlayerServiceClient::ResetReconnectTimer() {
    if (_checkReconnect.IsRunning())
        _checkReconnect.Restart();
}
