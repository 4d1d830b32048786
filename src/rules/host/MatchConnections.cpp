/*
 * Keeps the two ends of a match in touch: it lets players and observers in by secret key, notices
 * who is gone and for how long, and passes news on. AddPlayer sets up the seats in order, and the
 * seat index then links PlayerServiceClients, the observer keys and the players given to
 * AdmitObserver. Player end points outlive their connections, while an observer's is dropped when
 * its connection is lost. The waiting rules assume two seats, with the other one at 1 - seat.
 */
#include "rules/host/MatchConnections.h"

#include <algorithm>
#include <stdexcept>

#include "base/Format.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "match/protocol/LostConnection.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "match/protocol/TcpNetworkServer.h"
#include "rules/host/MatchConfiguration.h"

using ConnectionStatus = PlayerServiceClient::ConnectionStatus;
using ClientPtr = std::shared_ptr<PlayerServiceClient>;

// A loss may be noticed this much later at one end than at the other, or for one player than for the other.
static constexpr double SecondsToNoticeLoss = 30;
// Whoever is away for longer has left the match.
static constexpr double PatienceSeconds = SecondsToComeBack + SecondsToNoticeLoss;
// Nobody else is kept waiting.
static constexpr double ComputersPatienceSeconds = 1800;
// Clients come as soon as they hear of the match. Until then, the other player sees nothing but the loading screen.
static constexpr double SecondsToCome = 30;

// None for a seat that nobody connects to.
static EncryptionKey ToKey(const std::vector<uint8_t>& bytes) {
    EncryptionKey key;
    if (bytes.empty())
        return key;
    // Calling emplace fills the optional and also yields the fixed length to compare with, so the
    // copy below fits exactly. A key of another length throws instead of being cut or padded.
    if (bytes.size() != key.emplace().size())
        throw std::invalid_argument("A key of a match has " + std::to_string(bytes.size()) + " bytes");
    std::ranges::copy(bytes, key->begin());
    return key;
}

void MatchConnections::AddPlayer(int32_t playerUid, const MatchConfiguration::User& user) {
    PlayerServiceClients.push_back(std::make_shared<PlayerServiceClient>(PlayerServiceClient::Seat{
        .IsHuman = user.Type == PlayerType::Normal,
        .PlayerUid = playerUid,
        .Key = ToKey(user.EncryptionKey),
        .SecretKey = user.SecretKey,
        .Retry = user.RetryInfo ? std::make_shared<CcgRpc::RetryInfo>(*user.RetryInfo) : nullptr,
        .AllowTP = user.AllowTP,
    }));
    // Both lists grow together, so an index means the same seat in each. A seat without an
    // observer key still gets an empty entry.
    _observerKeys.push_back(ToKey(user.ObserverEncryptionKey));
}

void MatchConnections::RegisterDualObservers() {
    // Passes on the flag as it is now, so call it after AddPlayer and SetDualSpectateTest.
    for (const ClientPtr& client : PlayerServiceClients) {
        if (client->IsExpectingHuman())
            client->SetDualObserver(_dualSpectateTest);
    }
}

void MatchConnections::Stop() {
    for (auto* clients : {&PlayerServiceClients, &ObserverClients}) {
        // Clearing the list only gives up this object's share of the clients. Others may still
        // hold them, so each is stopped first.
        for (const ClientPtr& client : *clients)
            client->Stop();
        clients->clear();
    }
}

// ---- Players ----

bool MatchConnections::AdmitPlayer(PlayerServiceClient& client) {
    // A connected player is looked for again only when the client says a check is due, since a
    // person may come back before the loss of the old connection is noticed.
    const bool isAway = client.GetConnectionStatus() != ConnectionStatus::Connected;
    if (!_networkServer || !client.IsExpectingHuman() || !(isAway || client.ShouldCheckForReconnect()))
        return false;
    client.ResetReconnectTimer();
    auto connection = _networkServer->AcquireRequestedConnection(client.GetSecretKey());
    if (!connection)
        return false;
    client.SetConnection(std::move(connection->Client), connection->UserName, _isUsingHeartbeats);
    return true;
}

bool MatchConnections::Listen(PlayerServiceClient& client) const {
    // What has arrived counts, also from somebody who has left since.
    client.ExtractMessagesFromNetworkStream();
    return client.DectectConnectionLoss(_isUsingHeartbeats) && client.GetConnectionStatus() != ConnectionStatus::Lost;
}

// The client stays owned by PlayerServiceClients. Don't keep the pointer across Stop or
// SwitchSides, which replace or drop the entries.
PlayerServiceClient* MatchConnections::FindPlayer(const std::string& secretKey) const {
    auto found = std::ranges::find(PlayerServiceClients, secretKey, [](const ClientPtr& client) -> const std::string& {
        return client->GetSecretKey();
    });
    return found == PlayerServiceClients.end() ? nullptr : found->get();
}

static bool IsConnected(const ClientPtr& client) {
    return client->GetConnectionStatus() == ConnectionStatus::Connected;
}

bool MatchConnections::AreAllPlayersConnected() const {
    return std::ranges::all_of(PlayerServiceClients, IsConnected);
}

// Computers don't count, and neither does a person who never connected. One lost and one never
// connected is stranded; two who never connected are not.
bool MatchConnections::IsStranded() const {
    auto isAny = [&](ConnectionStatus status) {
        return std::ranges::any_of(PlayerServiceClients, [&](const ClientPtr& client) {
            return client->IsExpectingHuman() && client->GetConnectionStatus() == status;
        });
    };
    return isAny(ConnectionStatus::Lost) && !isAny(ConnectionStatus::Connected);
}

bool MatchConnections::HasLeft(size_t seat, bool isPlaying) const {
    const PlayerServiceClient& client = *PlayerServiceClients[seat];
    double patience = PatienceSeconds;
    // The order matters: a player who never came while somebody is there gets 30 seconds, even
    // against the longer waits below. In play against a computer, a lost player gets 1800 seconds,
    // so an absence of 600 is still forgiven.
    if (client.GetConnectionStatus() == ConnectionStatus::NeverConnected && IsAnyPlayerThere())
        patience = SecondsToCome;
    else if (isPlaying && !PlayerServiceClients[1 - seat]->IsExpectingHuman())
        patience = ComputersPatienceSeconds;
    return client.CalculateTimeSinceDisconnect().TotalSeconds() > patience;
}

bool MatchConnections::HasStayedLonger(size_t seat) const {
    // If the other player has been away for 50 seconds and this one for 10, the difference of 40
    // exceeds 30 and the answer is true. With 35 and 10 it is false, and asking for the other seat
    // gives false as well, so neither may have stayed longer.
    const TimeSpan more = PlayerServiceClients[1 - seat]->CalculateTimeSinceDisconnect() -
                          PlayerServiceClients[seat]->CalculateTimeSinceDisconnect();
    return more.TotalSeconds() > SecondsToNoticeLoss;
}

bool MatchConnections::MayAnybodyComeBack() const {
    for (size_t seat = 0; seat < PlayerServiceClients.size(); seat++) {
        // HasLeft is asked without isPlaying, so the long wait against a computer doesn't apply
        // here.
        if (!IsConnected(PlayerServiceClients[seat]) && !HasLeft(seat))
            return true;
    }
    return false;
}

void MatchConnections::DetectConnectionLosses() const {
    // The result is dropped and no messages are read, unlike in Listen.
    for (const ClientPtr& client : PlayerServiceClients)
        client->DectectConnectionLoss(_isUsingHeartbeats);
}

bool MatchConnections::IsAnyPlayerThere() const {
    return std::ranges::any_of(PlayerServiceClients, [](const ClientPtr& client) {
        return client->IsTrueNetworkConnection() && IsConnected(client);
    });
}

// ---- Spectators ----

void MatchConnections::InviteObserver(Invitation invitation) {
    // Removing the old entry first keeps each secret key in the list once, with the newest name
    // and rights. An observer already let in is not changed.
    std::erase_if(_invitations, [&](const Invitation& other) { return other.SecretKey == invitation.SecretKey; });
    _invitations.push_back(std::move(invitation));
}

PlayerServiceClient* MatchConnections::AdmitObserver(PlayerSpan players) {
    if (!_networkServer)
        return nullptr;
    // At most one observer is let in per call, so call again until none is returned. The
    // invitation stays in the list afterwards, which lets the same observer connect again.
    for (const Invitation& invitation : _invitations) {
        const size_t seat = players[0]->NetId.Id == invitation.PlayerUid ? 0 : 1;
        const bool isDual = invitation.IsDual || _dualSpectateTest;
        auto hasKicked = [&](const PlayerState& player) {
            return Lists::Contains(player.KickedSpectators, invitation.SecretKey);
        };
        // A dual observer sees both players, so a kick by either one keeps them out. Others are
        // kept out only by the player they watch.
        if (hasKicked(*players[seat]) || (isDual && hasKicked(*players[1 - seat])))
            _networkServer->TurnAway(invitation.SecretKey);
        else if (auto connection = _networkServer->AcquireRequestedConnection(invitation.SecretKey))
            return &AddObserver(invitation, seat, isDual, std::move(connection->Client));
    }
    return nullptr;
}

// What kind of match it is. The rest belongs to the player who asked for it.
static std::shared_ptr<CcgRpc::RetryInfo> DescribeForObservers(const PlayerServiceClient& player) {
    if (!player.GetRetryInfo())
        return nullptr;
    auto kind = std::make_shared<CcgRpc::RetryInfo>();
    kind->set_match_type(player.GetRetryInfo()->match_type());
    kind->set_match_mode(player.GetRetryInfo()->match_mode());
    return kind;
}

PlayerServiceClient& MatchConnections::AddObserver(const Invitation& invitation, size_t seat, bool isDual,
                                                   Socket connection) {
    // A new connection of an observer takes the place of the one before, as for players.
    std::erase_if(ObserverClients,
                  [&](const ClientPtr& client) { return client->GetSecretKey() == invitation.SecretKey; });
    // The reference is to the client itself, not to its slot, so it outlasts growth of the vector.
    // The encryption key is the one for observers of the watched seat, not the player's own.
    PlayerServiceClient& observer =
        *ObserverClients.emplace_back(std::make_shared<PlayerServiceClient>(PlayerServiceClient::Seat{
            .IsHuman = true,
            .PlayerUid = invitation.PlayerUid,
            .Key = _observerKeys[seat],
            .SecretKey = invitation.SecretKey,
            .Retry = DescribeForObservers(*PlayerServiceClients[seat]),
            .IsObserver = true,
            .IsDualObserver = isDual,
        }));
    observer.SetConnection(std::move(connection), invitation.UserName, _isUsingHeartbeats);
    return observer;
}

bool MatchConnections::DropLostObservers() {
    // Listen runs once for each observer and reads their messages as well, so this call does more
    // than clean up.
    return std::erase_if(ObserverClients, [&](const ClientPtr& client) { return !Listen(*client); }) > 0;
}

void MatchConnections::KickSpectators(const CcgRpc::Interrupt& interrupt, PlayerState& player) {
    for (auto client = ObserverClients.rbegin(); client != ObserverClients.rend(); ++client) {
        PlayerServiceClient& observer = **client;
        const std::string& name = observer.GetUserName();
        // An empty list of names means all who watch this player; otherwise only those named are
        // kicked.
        if (!IsConnected(*client) || !observer.IsWatching(player.NetId.Id) ||
            (interrupt.usernames_size() > 0 && !Lists::Contains(interrupt.usernames(), name)))
            continue;
        // AdmitObserver compares against this list, so the key must be kept to turn the observer
        // away later.
        player.KickedSpectators.push_back(observer.GetSecretKey());
        auto farewell = std::make_shared<CcgRpc::HistoryQueue>();
        farewell->add_queue()->set_type(CcgRpc::EVENT_KICKED_FROM_GAME);
        farewell->add_queue()->set_type(CcgRpc::EVENT_FOOTER);
        observer.SendHistoryQueueMessage(std::move(farewell));
        // The observer stays in ObserverClients for now, and this flag makes SendToOthers pass
        // them over.
        observer.ClientWasKicked = true;
        Log::Info(Format("Kick Spectators: Player {0} kicked User {1}. Reason: {2}", player.NetId.Id, name,
                         interrupt.kick_reason().empty() ? "unknown" : interrupt.kick_reason()));
    }
}

// ---- News ----

void MatchConnections::SendToOthers(const CcgRpc::HistoryQueue& queue, int32_t playerUid) const {
    // Each client gets its own copy of the queue, so that none shares a message with another.
    // Observers get it even when they watch the player left out.
    for (const ClientPtr& client : PlayerServiceClients) {
        if (client->GetPlayerUid() != playerUid)
            client->SendHistoryQueueMessage(std::make_shared<CcgRpc::HistoryQueue>(queue));
    }
    for (const ClientPtr& client : ObserverClients) {
        if (!client->ClientWasKicked)
            client->SendHistoryQueueMessage(std::make_shared<CcgRpc::HistoryQueue>(queue));
    }
}

// ---- Cheats ----

void MatchConnections::SwitchSides() {
    // The copy keeps the old clients alive and readable while their slots are overwritten. Seat 0
    // takes the keys of old seat 1 and the other way round, but each PlayerUid stays with its
    // seat.
    const std::vector<ClientPtr> before = PlayerServiceClients;
    for (size_t seat = 0; seat < before.size(); seat++) {
        const PlayerServiceClient& other = *before[(seat + 1) % before.size()];
        PlayerServiceClients[seat] = std::make_shared<PlayerServiceClient>(PlayerServiceClient::Seat{
            .IsHuman = other.IsExpectingHuman(),
            .PlayerUid = before[seat]->GetPlayerUid(),
            .Key = other.GetEncryptionKey(),
            .SecretKey = other.GetSecretKey(),
            .Retry = other.GetRetryInfo(),
            .AllowTP = true,
            .IsDualObserver = other.IsDualObserver(),
        });
        // The new end point has no connection yet, so a person has to come back through
        // AdmitPlayer with the same secret key, which now belongs to the other seat.
        if (other.IsExpectingHuman())
            PlayerServiceClients[seat]->MarkLostConnection();
    }
    for (const ClientPtr& client : before)
        client->Stop();
}

void MatchConnections::ToggleShowAll(int32_t playerUid) {
    // The flag is shared by the whole match: while it is on, AdmitObserver treats each new
    // observer as dual. Among the players, only the one who asked is switched.
    _dualSpectateTest = !_dualSpectateTest;
    for (const ClientPtr& client : PlayerServiceClients) {
        if (client->GetPlayerUid() == playerUid)
            client->SetDualObserver(_dualSpectateTest);
    }
}
