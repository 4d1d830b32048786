// Who is at the other end: players and spectators come, leave and come back, and ask for things outside of their turns.

#include <algorithm>

#include "base/Format.h"
#include "base/Log.h"
#include "match/protocol/CheatService.pb.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "match/protocol/TcpNetworkServer.h"
#include "rules/host/Simulation.h"
#include "rules/triggers/TriggerGameState.h"

using ConnectionStatus = PlayerServiceClient::ConnectionStatus;
using enum HistoryLog::FullGameStateSendRule;

// Told to each client in its InitClient message.
static constexpr const char* ServerVersion = "local";
// A client tries to come back for 60 s. Whoever is away longer than this has left the match.
static constexpr double PatienceSeconds = 90;

// The callbacks are optional, and calling an empty std::function would throw.
static void Call(const std::function<void()>& callback) {
    if (callback)
        callback();
}

// Strictly longer than the limit: after exactly 90 s a player still counts as away and not as
// gone.
static bool HasLeft(const PlayerServiceClient& client) {
    return client.CalculateTimeSinceDisconnect().TotalSeconds() > PatienceSeconds;
}

// ---- Players ----

void Simulation::UpdateConnections() {
    // Each seat is admitted, read and checked for loss in this order. Spectators, stranding and
    // desertion are judged after the loop, so they go by what this round has found.
    for (const std::shared_ptr<PlayerServiceClient>& client : PlayerServiceClients) {
        if (!client)
            continue;
        // Admitted before the check for loss, so somebody who has just come back isn't reported as
        // gone in the same round.
        AdmitPlayer(*client);
        // What has arrived counts, also from somebody who has left since.
        client->ExtractMessagesFromNetworkStream();
        // The status also catches a client that was lost earlier, such as one marked by
        // SwitchSides. A lost client comes by here in each round, and ReportDisconnect sees to it
        // that this is told once.
        if (!client->DetectConnectionLoss(_isUsingHeartbeats) ||
            client->GetConnectionStatus() == ConnectionStatus::Lost)
            ReportDisconnect(*client);
    }
    UpdateObservers();
    UpdateStranded();
    EndDesertedMatch();
}

void Simulation::AdmitPlayer(PlayerServiceClient& client) {
    // A seat that still counts as connected is looked at too when a check is due, since a client
    // can come back before the loss of its old connection is noticed.
    const bool isAway = client.GetConnectionStatus() != ConnectionStatus::Connected;
    if (!_networkServer || !client.IsExpectingHuman() || !(isAway || client.ShouldCheckForReconnect()))
        return;
    // Reset before the search, so the next check has to wait whether or not somebody is found.
    client.ResetReconnectTimer();
    if (auto connection = _networkServer->AcquireRequestedConnection(client.GetSecretKey())) {
        client.SetConnection(std::move(connection->Client), connection->UserName, _isUsingHeartbeats);
        WelcomePlayer(client);
    }
}

// Seats a player on a connection that is handed in directly, without the network server. The
// secret key picks the seat, and false means that no seat has this key.
bool Simulation::Connect(const std::string& secretKey, std::shared_ptr<LocalConnection> connection,
                         const std::string& userName) {
    for (const std::shared_ptr<PlayerServiceClient>& client : PlayerServiceClients) {
        if (!client || client->GetSecretKey() != secretKey)
            continue;
        client->SetConnection(std::move(connection), userName);
        WelcomePlayer(*client);
        return true;
    }
    return false;
}

// Brings a client into the match, for the first time or again. InitClient is sent ahead of
// everything else, since it tells the client which player it is and whether it only watches.
void Simulation::WelcomePlayer(PlayerServiceClient& client) {
    PlayerState& player = *MakeTriggerGameState().FindPlayer(PlayerUniqueId(client.GetPlayerUid()));
    SendInitClient(client);
    // A negative value marks a player who has never been here. A first arrival after 12.7 s stores
    // 12, and from then on each welcome counts as a return.
    if (player.FirstConnectionSeconds < 0) {
        player.FirstConnectionSeconds = static_cast<int32_t>(_gameLengthStopwatch.ElapsedSeconds());
        Call(OnPlayerInitialConnection);
    } else {
        Log::Info(Format("Player {0} is back", player.NetId.Id));
        // For the others, since SendInputInstant leaves out the client of the player who acts.
        SendInputInstant(CcgRpc::INPUT_INSTANT_RECONNECT, player.NetId);
        Call(OnPlayerReconnect);
        ReopenMulligan(player);
    }
    // Before the first event there is nothing to catch up with.
    if (_gameState.GamePhase != GamePhase::GatherPlayers)
        SendFullStateAfterReconnect(client);
}

void Simulation::SendInitClient(PlayerServiceClient& client) {
    CcgRpc::InitClient message;
    message.set_player_instance_id(client.GetPlayerUid());
    message.set_scenario_id(_scenarioId);
    if (client.GetRetryInfo())
        *message.mutable_retry_info() = *client.GetRetryInfo();
    message.set_is_spectating(client.IsObserver());
    // A player's own client can be a dual observer too, through ToggleShowAll or
    // RegisterDualObservers, but is not told that it spectates.
    message.set_is_dual_spectating(client.IsObserver() && client.IsDualObserver());
    message.set_gameserver_version(ServerVersion);
    client.SendInitClientMessage(message);
}

// Tells the others once that a player is gone, however often it is called for the same loss. After
// the end of the game nothing is reported.
void Simulation::ReportDisconnect(PlayerServiceClient& client) {
    if (client.IsDisconnectReported() || IsGameOver())
        return;
    client.SetDisconnectReported(true);
    SendInputInstant(CcgRpc::INPUT_INSTANT_DISCONNECT, PlayerUniqueId(client.GetPlayerUid()));
    Call(OnPlayerDisconnect);
}

// A seat without a client counts as connected, so it holds nothing up.
bool Simulation::AreAllPlayersConnected() const {
    return std::ranges::all_of(PlayerServiceClients, [](const std::shared_ptr<PlayerServiceClient>& client) {
        return !client || client->GetConnectionStatus() == ConnectionStatus::Connected;
    });
}

// No person is left at the match, for now.
void Simulation::UpdateStranded() {
    if (_gameState.GamePhase == GamePhase::GatherPlayers || IsGameOver())
        return;
    // Only seats that expect a human count, or a computer opponent could hide that the last person
    // has gone.
    auto isStatus = [&](ConnectionStatus status) {
        return std::ranges::any_of(PlayerServiceClients, [&](const std::shared_ptr<PlayerServiceClient>& client) {
            return client && client->IsExpectingHuman() && client->GetConnectionStatus() == status;
        });
    };
    // With one person lost and the other connected, the match is not stranded. Two computers never
    // strand it, as neither seat expects a human.
    const bool isStranded = isStatus(ConnectionStatus::Lost) && !isStatus(ConnectionStatus::Connected);
    // The callbacks tell of changes, so they stay silent while the state remains the same.
    if (isStranded == StrandedGame)
        return;
    StrandedGame = isStranded;
    Call(isStranded ? OnMatchStranded : OnMatchRecovered);
}

// Ends the match once those who are away have used up their patience. The absent lose, and if both
// have left, both flags are set.
void Simulation::EndDesertedMatch() {
    if (IsGameOver())
        return;
    std::array<bool, 2> hasLeft{};
    for (size_t seat = 0; seat < PlayerServiceClients.size(); seat++) {
        const std::shared_ptr<PlayerServiceClient>& client = PlayerServiceClients[seat];
        hasLeft[seat] = client && HasLeft(*client);
    }
    // Before the match has begun, or without time limits, one player who has left is enough to end
    // it. With time limits, true and false let a running match go on, and only true and true end
    // it.
    const bool hasBegun = _gameState.GamePhase != GamePhase::GatherPlayers;
    // As long as somebody plays on, the turns of the absent one run out.
    if (!(hasLeft[0] || hasLeft[1]) || (hasBegun && IsUsingTimeLimits() && hasLeft[0] != hasLeft[1]))
        return;
    Log::Warning("The match ends because a player stays away");
    // The match never started for whoever is waiting, so the clients are turned away with a reason
    // as well.
    if (!hasBegun)
        TurnAwayWithoutOpponent();
    EndGame(hasLeft[0], hasLeft[1]);
    SendSequenceHistoryToClients(Exclude, false);
}

// Asks about absent players only: true while at least one is not connected but still within the 90
// s. Those who are connected don't matter here.
bool Simulation::MayAnybodyComeBack() const {
    return std::ranges::any_of(PlayerServiceClients, [](const std::shared_ptr<PlayerServiceClient>& client) {
        return client && client->GetConnectionStatus() != ConnectionStatus::Connected && !HasLeft(*client);
    });
}

// Every client gets the same message, also the one that has waited in vain.
void Simulation::TurnAwayWithoutOpponent() {
    CcgRpc::InitClient message;
    message.set_reject_reason(CcgRpc::REJECT_NO_OPPONENT);
    for (const std::shared_ptr<PlayerServiceClient>& client : PlayerServiceClients) {
        if (client)
            client->SendInitClientMessage(message);
    }
}

// ---- Spectators ----

void Simulation::RegisterDualObservers() {
    for (const std::shared_ptr<PlayerServiceClient>& client : PlayerServiceClients) {
        if (client && client->IsExpectingHuman())
            client->SetDualObserver(_dualSpectateTest);
    }
}

void Simulation::UpdateObservers() {
    // Taken before the lost ones are removed, to tell whether the lists of spectators must change.
    // Newcomers need no such check, as AdmitObserver updates the lists itself.
    const size_t count = ObserverClients.size();
    for (const std::shared_ptr<PlayerServiceClient>& client : ObserverClients) {
        client->ExtractMessagesFromNetworkStream();
        client->DetectConnectionLoss(_isUsingHeartbeats);
    }
    std::erase_if(ObserverClients, [](const std::shared_ptr<PlayerServiceClient>& client) {
        return client->GetConnectionStatus() == ConnectionStatus::Lost;
    });
    if (ObserverClients.size() != count)
        ListSpectators();
    // Those who watch see what happens from the first event on.
    if (_networkServer && _gameState.GamePhase != GamePhase::GatherPlayers) {
        for (size_t seat = 0; seat < Players.size(); seat++)
            AdmitObservers(seat);
    }
}

// Who may watch both players logs in with the keys of both seats, first that of the seat to look from.
void Simulation::AdmitObservers(size_t seat) {
    const std::shared_ptr<PlayerServiceClient>& watched = PlayerServiceClients[seat];
    const std::shared_ptr<PlayerServiceClient>& other = PlayerServiceClients[1 - seat];
    // Without this key nobody can watch from the seat, not even with both keys, since the joined
    // key begins with it.
    if (!watched || watched->GetSpectatorKey().empty())
        return;
    // With the keys A and B for seats 0 and 1, A watches from seat 0, AB sees both players from
    // seat 0, and BA sees both from seat 1. While _dualSpectateTest is on, A alone is enough to
    // see both.
    AdmitObserver(seat, watched->GetSpectatorKey(), _dualSpectateTest);
    if (other && !other->GetSpectatorKey().empty())
        AdmitObserver(seat, watched->GetSpectatorKey() + other->GetSpectatorKey(), true);
}

void Simulation::AdmitObserver(size_t seat, const std::string& secretKey, bool isDual) {
    // For somebody who sees both players, the other player's list counts as well, so being kicked
    // by either one is enough to be kept out.
    std::vector<std::string> kicked = Players[seat]->KickedSpectators;
    if (isDual)
        std::ranges::copy(Players[1 - seat]->KickedSpectators, std::back_inserter(kicked));
    // A key for watching is shared, as many spectators may use the same one. One call admits at
    // most one of them, and the next has to wait for a later round.
    auto connection = _networkServer->AcquireRequestedConnection(secretKey, kicked, TcpNetworkServer::KeyUse::Shared);
    if (!connection)
        return;
    // An observer carries the player id of the seat it watches, which is how ListSpectators knows
    // where it belongs.
    auto observer = std::make_shared<PlayerServiceClient>(PlayerServiceClient::Seat{
        .IsHuman = true,
        .PlayerUid = Players[seat]->NetId.Id,
        .Key = _observerKeys[seat],
        .SecretKey = secretKey,
        .IsObserver = true,
        .IsDualObserver = isDual,
    });
    observer->SetConnection(std::move(connection->Client), connection->UserName, _isUsingHeartbeats);
    SendInitClient(*observer);
    SendFullStateAfterReconnect(*observer);
    ObserverClients.push_back(std::move(observer));
    ListSpectators();
}

void Simulation::ListSpectators() {
    for (PlayerState* player : Players) {
        // Built anew from those who are here. A dual observer is listed with both players, a
        // single one only with the player watched, and one who was kicked with neither, even while
        // still connected.
        std::vector<std::string> single, dual;
        for (const std::shared_ptr<PlayerServiceClient>& client : ObserverClients) {
            if ((client->IsDualObserver() || client->GetPlayerUid() == player->NetId.Id) && !client->ClientWasKicked)
                (client->IsDualObserver() ? dual : single).push_back(client->GetUserName());
        }
        // Both sides are in the order of ObserverClients, so unchanged lists compare equal and the
        // client gets no needless update.
        if (single == player->AttachedSpectators && dual == player->AttachedDualSpectators)
            continue;
        player->AttachedSpectators = std::move(single);
        player->AttachedDualSpectators = std::move(dual);
        UpdateSpectatorsOnClient(*player);
    }
    SendUnsentHistory(Exclude);
}

// ---- Requests ----

void Simulation::HandleRequests() {
    for (const std::shared_ptr<PlayerServiceClient>& client : PlayerServiceClients) {
        if (!client)
            continue;
        const PlayerUniqueId player(client->GetPlayerUid());
        while (std::shared_ptr<CcgRpc::Interrupt> interrupt = client->PopNextInterrupt())
            OnInterrupt(*interrupt, player);
        // The loop holds a reference to the seat and not to one client. If a cheat switches sides,
        // the following steps go on with the seat's new client, which has the same player id.
        while (std::shared_ptr<CcgCheat::CheatRequest> cheat = client->PopNextCheatRequest())
            OnCheatRequest(*cheat, player);
        PassOnInput(*client);
    }
}

// Live input is shown at once and is no part of the history.
void Simulation::PassOnInput(PlayerServiceClient& client) {
    Inbox<CcgRpc::InputVisualization> inputs;
    client.AcquireInputVisualizationList(inputs);
    for (const std::shared_ptr<CcgRpc::InputVisualization>& input : inputs) {
        // The end of input is renamed before the check, so the range from INPUT_INSTANT_END to
        // INPUT_INSTANT_DRAG is all that has to be let through.
        const CcgRpc::HistoryType type =
            input->type() == CcgRpc::ACTION_INPUT_END ? CcgRpc::INPUT_INSTANT_END : input->type();
        // The host alone tells who is connected.
        if (type < CcgRpc::INPUT_INSTANT_END || type > CcgRpc::INPUT_INSTANT_DRAG)
            continue;
        CcgRpc::HistoryInputVisualization shown;
        shown.set_emote_type(input->emote_type());
        shown.set_drag_lane_index(input->drag_lane_index());
        DescribeCard(input->card_net_uid(), [&] { return shown.mutable_card(); });
        DescribeCard(input->target_card_net_uid(), [&] { return shown.mutable_target_card(); });
        SendInputInstant(type, PlayerUniqueId(client.GetPlayerUid()), &shown);
    }
}

// As anybody may see it.
void Simulation::DescribeCard(int32_t netUid, FunctionRef<CcgRpc::HistoryCard*()> addRecord) const {
    const ServerCard* card = CardCatalog->FindDynamicCard(CardNetUid(netUid));
    if (!card)
        return;
    // Called only when the card exists, because asking for a mutable field already sets it in the
    // message. An unknown id thus leaves the field absent.
    CcgRpc::HistoryCard& record = *addRecord();
    // Made for no player in particular, since the same record goes to the opponent and to all
    // spectators.
    record = card->HistoryCreate_MinimalCard(*CardCatalog);
    ::HistoryLog::SanitizeCard(record, PlayerUniqueId(), PlayerUniqueId(), SanitizeRule::Default, false);
}

// Sends a single item past the history log to everybody except the client of the acting player.
// Those who watch that player do get it.
void Simulation::SendInputInstant(CcgRpc::HistoryType type, PlayerUniqueId actor,
                                  const CcgRpc::HistoryInputVisualization* input) {
    CcgRpc::HistoryQueue queue;
    CcgRpc::HistoryItem& item = *queue.add_queue();
    item.set_type(type);
    item.set_acting_player_instance_id(actor.Id);
    if (input)
        *item.mutable_input_visualization() = *input;
    // Set after the copy above, which would overwrite it. Without an input, as for a disconnect,
    // this line also creates the record.
    item.mutable_input_visualization()->set_player_instance_id(actor.Id);
    for (const std::shared_ptr<PlayerServiceClient>& client : PlayerServiceClients) {
        // Each client gets a copy of its own, so none shares the message with another.
        if (client && client->GetPlayerUid() != actor.Id)
            client->SendHistoryQueueMessage(std::make_shared<CcgRpc::HistoryQueue>(queue));
    }
    for (const std::shared_ptr<PlayerServiceClient>& client : ObserverClients) {
        // Kicked spectators stay in the list until their connection is lost, so they must be left
        // out here.
        if (!client->ClientWasKicked)
            client->SendHistoryQueueMessage(std::make_shared<CcgRpc::HistoryQueue>(queue));
    }
}
