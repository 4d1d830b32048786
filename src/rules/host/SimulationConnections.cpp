// Players and spectators come, leave and come back, and ask for things outside of their turns.

#include "base/Format.h"
#include "base/Log.h"
#include "match/protocol/CheatService.pb.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "rules/host/Simulation.h"
#include "rules/triggers/TriggerGameState.h"

using enum HistoryLog::FullGameStateSendRule;

static constexpr const char* ServerVersion = "local";

// The callbacks are optional, and calling an empty std::function would throw.
static void Call(const std::function<void()>& callback) {
    if (callback)
        callback();
}

// The returned item belongs to the queue, so it can be filled in only as long as the queue lives.
static CcgRpc::HistoryItem& AddInputInstant(CcgRpc::HistoryQueue& queue, CcgRpc::HistoryType type, int32_t actorUid) {
    CcgRpc::HistoryItem& item = *queue.add_queue();
    item.set_type(type);
    item.set_acting_player_instance_id(actorUid);
    item.mutable_input_visualization()->set_player_instance_id(actorUid);
    return item;
}

// One step of watching the connections. Each player client is admitted and listened to first,
// because the checks that follow the loop judge the match by who is there now.
void Simulation::UpdateConnections() {
    for (const std::shared_ptr<PlayerServiceClient>& client : Connections.PlayerServiceClients) {
        if (Connections.AdmitPlayer(*client))
            WelcomePlayer(*client);
        // This fails again in every step while a client stays away. ReportDisconnect keeps that
        // down to one report.
        if (!Connections.Listen(*client))
            ReportDisconnect(*client);
    }
    UpdateObservers();
    UpdateStranded();
    EndDesertedMatch();
}

// ---- Players ----

bool Simulation::Connect(const std::string& secretKey, std::shared_ptr<LocalConnection> connection,
                         const std::string& userName) {
    // The key alone decides which seat the connection gets. An unknown key changes nothing and
    // returns false.
    PlayerServiceClient* client = Connections.FindPlayer(secretKey);
    if (!client)
        return false;
    // The connection has to be in place before the welcome, which sends its messages through it.
    client->SetConnection(std::move(connection), userName);
    WelcomePlayer(*client);
    return true;
}

void Simulation::WelcomePlayer(PlayerServiceClient& client) {
    // A match that was over before both had come has no result. The latecomer only hears that nobody played.
    if (IsGameOver() && !HasBegun)
        return TellNobodyCame(client);
    PlayerState& player = *MakeTriggerGameState().FindPlayer(PlayerUniqueId(client.GetPlayerUid()));
    // The client must learn who it is and which scenario is played before any other message makes
    // sense to it.
    SendInitClient(client);
    // A negative value means that the player has never been here. Somebody who first comes after
    // 12 seconds gets 12, so the next welcome takes the other branch. Even 0 counts as having been
    // here.
    if (player.FirstConnectionSeconds < 0) {
        player.FirstConnectionSeconds = static_cast<int32_t>(_gameLengthStopwatch.ElapsedSeconds());
        Call(OnPlayerInitialConnection);
    } else {
        Log::Info(Format("Player {0} is back", player.NetId.Id));
        SendInputInstant(CcgRpc::INPUT_INSTANT_RECONNECT, player.NetId);
        Call(OnPlayerReconnect);
        // The choice is shown again, with no card marked.
        if (_gameState.GamePhase == GamePhase::Mulligan)
            _gameState.Mulligan.Ask(player);
    }
    // Before the first event there is nothing to catch up with.
    if (HasBegun)
        SendFullStateAfterReconnect(client);
}

// Tells a newcomer, who has missed how the others came and went, who is away now.
void Simulation::TellWhoIsAway(PlayerServiceClient& newcomer) {
    for (const std::shared_ptr<PlayerServiceClient>& client : Connections.PlayerServiceClients) {
        // A player needs no news of himself. An observer is told of every player, also of one
        // whose uid it shares.
        if (client->GetPlayerUid() == newcomer.GetPlayerUid() && !newcomer.IsObserver())
            continue;
        // Players who are present are reported too, as reconnected, so the newcomer need not
        // assume anything about them.
        auto queue = std::make_shared<CcgRpc::HistoryQueue>();
        AddInputInstant(
            *queue, client->IsDisconnectReported() ? CcgRpc::INPUT_INSTANT_DISCONNECT : CcgRpc::INPUT_INSTANT_RECONNECT,
            client->GetPlayerUid());
        newcomer.SendHistoryQueueMessage(std::move(queue));
    }
}

// The same message serves players and observers. The dual mark is set only for observers, whatever
// the client says of itself otherwise.
void Simulation::SendInitClient(PlayerServiceClient& client) {
    CcgRpc::InitClient message;
    message.set_player_instance_id(client.GetPlayerUid());
    message.set_scenario_id(_scenarioId);
    if (client.GetRetryInfo())
        *message.mutable_retry_info() = *client.GetRetryInfo();
    message.set_is_spectating(client.IsObserver());
    message.set_is_dual_spectating(client.IsObserver() && client.IsDualObserver());
    message.set_gameserver_version(ServerVersion);
    client.SendInitClientMessage(message);
}

void Simulation::TellNobodyCame(PlayerServiceClient& client) {
    CcgRpc::InitClient message;
    message.set_reject_reason(CcgRpc::REJECT_NO_OPPONENT);
    client.SendInitClientMessage(message);
}

// Does its work once for each absence, as the mark set here stops the later calls. After the end
// of the match nobody is reported any more.
void Simulation::ReportDisconnect(PlayerServiceClient& client) {
    if (client.IsDisconnectReported() || IsGameOver())
        return;
    // TellWhoIsAway reads this mark to tell newcomers who is missing.
    client.SetDisconnectReported(true);
    SendInputInstant(CcgRpc::INPUT_INSTANT_DISCONNECT, PlayerUniqueId(client.GetPlayerUid()));
    Call(OnPlayerDisconnect);
}

void Simulation::UpdateStranded() {
    // StrandedGame holds what was last announced. Only a difference gets past this line, so
    // flipping the value below is the same as taking over the new one, and each change calls its
    // callback once.
    if (!HasBegun || IsGameOver() || Connections.IsStranded() == StrandedGame)
        return;
    StrandedGame = !StrandedGame;
    Call(StrandedGame ? OnMatchStranded : OnMatchRecovered);
}

void Simulation::EndDesertedMatch() {
    if (IsGameOver())
        return;
    // Before the match has begun, one absent player is enough to end it. After that, with time
    // limits, both must have left. Without time limits no clock moves the match along, so one is
    // enough again.
    const bool hasLeft[] = {Connections.HasLeft(0, HasBegun), Connections.HasLeft(1, HasBegun)};
    // As long as somebody plays on, the turns of the absent one run out.
    if (!(hasLeft[0] || hasLeft[1]) || (HasBegun && IsUsingTimeLimits() && hasLeft[0] != hasLeft[1]))
        return;
    Log::Warning("The match ends because a player stays away");
    // Leaving costs the match unless that player stayed longer. If both have left and seat 0 held
    // out longer, only secondLost is true. If neither counts as having stayed longer, both lose.
    EndGame({.firstLost = hasLeft[0] && !Connections.HasStayedLonger(0),
             .secondLost = hasLeft[1] && !Connections.HasStayedLonger(1)});
    SendSequenceHistoryToClients(Exclude);
}

// ---- Spectators ----

void Simulation::UpdateObservers() {
    // Lost observers are dropped even before the match begins, and the lists are renewed only if
    // somebody has gone.
    if (Connections.DropLostObservers())
        ListSpectators();
    // Observers come in only when the match has begun, so that they see it from its first event on.
    if (!HasBegun)
        return;
    // Admits everyone who is waiting, one at a time. The list of spectators is renewed only after
    // the newcomer has its introduction and the full state.
    while (PlayerServiceClient* observer = Connections.AdmitObserver(Players)) {
        SendInitClient(*observer);
        SendFullStateAfterReconnect(*observer);
        ListSpectators();
    }
}

void Simulation::ListSpectators() {
    for (PlayerState* player : Players) {
        // The names are gathered afresh for each player, so an observer who watches both appears
        // in both players' lists.
        std::vector<std::string> single, dual;
        for (const std::shared_ptr<PlayerServiceClient>& client : Connections.ObserverClients) {
            if (client->IsWatching(player->NetId.Id))
                (client->IsDualObserver() ? dual : single).push_back(client->GetUserName());
        }
        // Unchanged lists are not sent again. The order of the names counts in this comparison as
        // well.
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
    // All waiting interrupts of a client are handled before its cheats, and its live input comes
    // last, so the input is judged by the state that those have left behind.
    for (const std::shared_ptr<PlayerServiceClient>& client : Connections.PlayerServiceClients) {
        const PlayerUniqueId player(client->GetPlayerUid());
        while (std::shared_ptr<CcgRpc::Interrupt> interrupt = client->PopNextInterrupt())
            OnInterrupt(*interrupt, player);
        while (std::shared_ptr<CcgCheat::CheatRequest> cheat = client->PopNextCheatRequest())
            OnCheatRequest(*cheat, player);
        PassOnInput(*client);
    }
}

// Live input is shown at once and is no part of the history. A flood of it would cut off whoever can't keep up, so of
// all that has come since the last step, the others get what is still true.
void Simulation::PassOnInput(PlayerServiceClient& client) {
    Inbox<CcgRpc::InputVisualization> inputs;
    client.AcquireInputVisualizationList(inputs);
    // These point into the list above, which keeps the messages alive until the end of the
    // function.
    const CcgRpc::InputVisualization *end = nullptr, *pointer = nullptr, *emote = nullptr;
    for (const std::shared_ptr<CcgRpc::InputVisualization>& input : inputs) {
        // The other kind of end is turned into the instant one first, so that the filter and the
        // test below treat both alike.
        if (input->type() == CcgRpc::ACTION_INPUT_END)
            input->set_type(CcgRpc::INPUT_INSTANT_END);
        if (!MayPassOn(*input, PlayerUniqueId(client.GetPlayerUid())))
            continue;
        if (input->type() == CcgRpc::INPUT_INSTANT_END) {
            end = input.get();
            // An end makes the movement before it pointless, but not an emote. From drag A, end,
            // emote, drag B, what remains is the end, drag B and the emote.
            pointer = nullptr;
        } else {
            (input->type() == CcgRpc::INPUT_INSTANT_EMOTE ? emote : pointer) = input.get();
        }
    }
    // The end has to go first: sent after the pointer, it would wipe out a movement that is still
    // going on.
    for (const CcgRpc::InputVisualization* input : {end, pointer, emote}) {
        if (!input)
            continue;
        // Only the named fields are copied into a new message, so nothing else that the sender
        // wrote reaches the others.
        CcgRpc::HistoryInputVisualization shown;
        shown.set_emote_type(input->emote_type());
        shown.set_drag_lane_index(input->drag_lane_index());
        DescribeCard(input->card_net_uid(), [&] { return shown.mutable_card(); });
        DescribeCard(input->target_card_net_uid(), [&] { return shown.mutable_target_card(); });
        SendInputInstant(input->type(), PlayerUniqueId(client.GetPlayerUid()), &shown);
    }
}

// The range test relies on the order of the enum values. A drag also needs a known card that
// belongs to the sender, while the other types may name any card or none.
bool Simulation::MayPassOn(const CcgRpc::InputVisualization& input, PlayerUniqueId player) const {
    // The host alone tells who is connected.
    if (input.type() < CcgRpc::INPUT_INSTANT_END || input.type() > CcgRpc::INPUT_INSTANT_DRAG)
        return false;
    const ServerCard* card = CardCatalog->FindDynamicCard(CardNetUid(input.card_net_uid()));
    return input.type() != CcgRpc::INPUT_INSTANT_DRAG || (card && card->OwnerNetId == player);
}

// Adds a record of the card, with no more than anybody may see.
void Simulation::DescribeCard(int32_t netUid, FunctionRef<CcgRpc::HistoryCard*()> addRecord) const {
    // The record is asked for only after the card has been found. An unknown or missing uid
    // therefore leaves the field unset instead of adding an empty card.
    const ServerCard* card = CardCatalog->FindDynamicCard(CardNetUid(netUid));
    if (!card)
        return;
    CcgRpc::HistoryCard& record = *addRecord();
    record = card->HistoryCreate_MinimalCard(*CardCatalog);
    ::HistoryLog::SanitizeCard(record, {}, PlayerUniqueId(), SanitizeRule::Default);
}

// Goes around the history log with a queue of its own, and reaches everybody but the actor.
void Simulation::SendInputInstant(CcgRpc::HistoryType type, PlayerUniqueId actor,
                                  const CcgRpc::HistoryInputVisualization* input) {
    CcgRpc::HistoryQueue queue;
    CcgRpc::HistoryItem& item = AddInputInstant(queue, type, actor.Id);
    // Merging adds to the item instead of replacing it, so the player id set by AddInputInstant
    // stays.
    if (input)
        item.mutable_input_visualization()->MergeFrom(*input);
    Connections.SendToOthers(queue, actor.Id);
}
