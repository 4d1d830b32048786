/*
 * Accepts connections for a hosted match, checks their logins and keeps them until the match
 * claims or refuses them. One listener thread moves each socket through the lists: _incoming while
 * its login block arrives, _awaiting once the login is accepted, _refused when it is turned away
 * or nobody claims it, and _dead after the answer is written. AcquireRequestedConnection and
 * TurnAway may be called from other threads, so _awaiting and _refused are touched only under
 * _lock. _incoming and _dead need no lock, because Stop clears them only after joining the thread.
 */
#include "match/protocol/TcpNetworkServer.h"

#include <algorithm>

#include "base/Log.h"
#include "match/protocol/Frame.h"
#include "match/protocol/PlayerService.pb.h"

// Each stage has a clock of its own, so a client that sends its login slowly and is never claimed
// may stay for about 10 + 10 + 5 = 25 seconds.
constexpr int64_t MostLoginMs = 10000;
constexpr int64_t MostAwaitingMs = 10000;
constexpr int64_t MostDeadMs = 5000;
constexpr std::chrono::milliseconds PassTime(1);
constexpr size_t MostClients = 200;

constexpr size_t GuidSize = 36;

static bool IsGuid(std::string_view text) {
    for (size_t i = 0; i < text.size(); ++i) {
        bool isDash = i == 8 || i == 13 || i == 18 || i == 23;
        if (isDash ? text[i] != '-' : !std::isxdigit(static_cast<unsigned char>(text[i])))
            return false;
    }
    // An empty text passes the loop, so it is the length that rules it out.
    return text.size() == GuidSize;
}

// A player's key is one GUID, a spectator's may be two.
static bool IsSecretKey(std::string_view key) {
    if (key.size() == 2 * GuidSize)
        return IsGuid(key.substr(0, GuidSize)) && IsGuid(key.substr(GuidSize));
    return IsGuid(key);
}

TcpNetworkServer::TcpNetworkServer(const std::string& address, int port) : _door(address, port) {
    Log::Info("Start Match Listener on port " + std::to_string(Port()));
    // Started in the body, when all members exist: Run uses lists that are declared after _thread.
    _thread = std::thread([this] { Run(); });
}

void TcpNetworkServer::Stop() {
    // Set before the door stops, so that AcceptClients takes a socket error from then on for the
    // end and not for a failure to log and retry.
    _isStopped = true;
    _door.Stop();
    if (_thread.joinable())
        _thread.join();
    _incoming.clear();
    _dead.clear();
    std::lock_guard lock(_lock);
    _awaiting.clear();
    _refused.clear();
}

std::optional<TcpNetworkServer::NewConnection> TcpNetworkServer::AcquireRequestedConnection(
    const std::string& secretKey) {
    std::lock_guard lock(_lock);
    auto newest = std::find_if(_awaiting.rbegin(), _awaiting.rend(),
                               [&](const auto& entry) { return entry.Login.secretKey == secretKey; });
    if (newest == _awaiting.rend())
        return std::nullopt;

    NewConnection connection{std::move(newest->Client), std::move(newest->Login.userName)};
    // The key was not moved out above, so this removes the entry just emptied along with the older
    // logins.
    std::erase_if(_awaiting, [&](const AwaitingAcquisition& entry) { return entry.Login.secretKey == secretKey; });
    return connection;
}

void TcpNetworkServer::TurnAway(const std::string& secretKey) {
    std::lock_guard lock(_lock);
    std::erase_if(_awaiting, [&](AwaitingAcquisition& entry) {
        if (entry.Login.secretKey != secretKey)
            return false;
        _refused.push_back({std::move(entry.Client), std::move(entry.Login.userName), CcgRpc::REJECT_KICKED});
        return true;
    });
}

void TcpNetworkServer::Run() {
    while (!_isStopped) {
        AcceptClients();
        ReadLogins();
        RefuseUnclaimed();
        AnswerRefused();
        CloseDead();
    }
}

void TcpNetworkServer::AcceptClients() {
    try {
        const size_t clients = CountClients();
        const bool isCrowded = clients >= MostClients;
        // At 200 clients only one whose login is still incomplete can give way; when there is
        // none, nobody new is accepted in this pass.
        if (isCrowded && _incoming.empty())
            return std::this_thread::sleep_for(PassTime);
        // With clients at hand the wait is cut to 1 ms, because their logins and time limits need
        // further passes.
        std::optional<Socket> client = clients > 0 ? _door.Accept(PassTime) : _door.Accept();
        if (!client)
            return;
        Log::Info("Accepting new client");
        // Players log in at once, so who has been silent for longest gives way.
        if (isCrowded)
            _incoming.erase(_incoming.begin());
        _incoming.push_back({std::move(*client)});
    } catch (const SocketError& error) {
        if (_isStopped)
            return;
        Log::Error(std::string("accept client error: ") + error.what());
        // Most likely the process is out of handles, which takes a while to change.
        std::this_thread::sleep_for(std::chrono::milliseconds(100));
    }
}

size_t TcpNetworkServer::CountClients() {
    std::lock_guard lock(_lock);
    return _incoming.size() + _awaiting.size() + _refused.size() + _dead.size();
}

void TcpNetworkServer::ReadLogins() {
    for (auto incoming = _incoming.begin(); incoming != _incoming.end();) {
        if (ReadLogin(*incoming))
            ++incoming;
        else
            incoming = _incoming.erase(incoming);
    }
}

bool TcpNetworkServer::ReadLogin(IncomingClient& incoming) {
    try {
        // No value means that nothing has arrived yet, zero that the other end has closed. The
        // span is never empty, because a full block leaves _incoming in the same pass.
        auto count = incoming.Client.ReadArrived(std::span(incoming.Block).subspan(incoming.BytesRead));
        if (count == 0) {
            Log::Info("Connection rejected, socket closed");
            return false;
        }
        incoming.BytesRead += count.value_or(0);
    } catch (const SocketError& error) {
        Log::Warning(std::string("CheckKey warning: ") + error.what());
        return false;
    }
    // Checked before the timer, so a complete login counts even when it is late. False removes the
    // entry, whose socket CheckLogin may have moved on.
    if (incoming.BytesRead == incoming.Block.size()) {
        CheckLogin(incoming);
        return false;
    }
    if (incoming.Timer.ElapsedMilliseconds() <= MostLoginMs)
        return true;
    Log::Info("Connection rejected, timeout on secret key");
    return false;
}

void TcpNetworkServer::CheckLogin(IncomingClient& incoming) {
    auto login = ReadLoginBlock(incoming.Block);
    if (!login || !IsSecretKey(login->secretKey)) {
        Log::Info("Connection rejected, invalid secret key");
        return;
    }
    Log::Info("Connection accepted");
    std::lock_guard lock(_lock);
    _awaiting.push_back({std::move(incoming.Client), std::move(*login)});
}

void TcpNetworkServer::RefuseUnclaimed() {
    std::lock_guard lock(_lock);
    for (auto entry = _awaiting.begin(); entry != _awaiting.end();) {
        bool hasLeft = entry->Client.HasOtherEndLeft();
        if (!hasLeft && entry->Timer.ElapsedMilliseconds() <= MostAwaitingMs) {
            ++entry;
            continue;
        }
        if (!hasLeft)
            _refused.push_back({std::move(entry->Client), entry->Login.userName, CcgRpc::REJECT_TIMEOUT});
        entry = _awaiting.erase(entry);
    }
}

// In the clear, because who is refused may have no key.
void TcpNetworkServer::AnswerRefused() {
    std::vector<AwaitingShutdown> refused;
    {
        std::lock_guard lock(_lock);
        // Taken out under the lock and answered without it, so that a slow write does not hold up
        // callers of the public methods.
        refused.swap(_refused);
    }
    for (auto& client : refused) {
        CcgRpc::InitClient answer;
        answer.set_reject_reason(client.Reason);
        try {
            client.Client.Write(WriteFrame(MatchMessageType::InitClient, answer, std::nullopt));
            // Kept open for up to about 5 seconds, so that the other end can read the answer
            // before the socket closes.
            _dead.push_back({std::move(client.Client)});
        } catch (const SocketError& error) {
            Log::Info(std::string("Unable to write to client socket, disconnected? ") + error.what());
        }
        Log::Info("Rejecting user " + client.UserName + ": " + CcgRpc::RejectReason_Name(client.Reason) + " ");
    }
}

// At most one in each pass.
void TcpNetworkServer::CloseDead() {
    auto dead = std::ranges::find_if(_dead, [](const DeadConnection& connection) {
        return connection.Client.HasOtherEndLeft() || connection.Timer.ElapsedMilliseconds() > MostDeadMs;
    });
    if (dead != _dead.end())
        _dead.erase(dead);
}
