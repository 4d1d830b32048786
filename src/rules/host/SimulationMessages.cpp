/*
 * Turns the state of a match into messages for its clients, and into replay files. During play,
 * items gather in the history log, and SendSequenceHistoryToClients adds the open command list,
 * adds a full state if asked to, and then sends what is unsent. A client that reconnects is served
 * beside the log: it gets the history again or a full state, then the facts that a full state
 * lacks. Full states and command lists built for one client are sanitized for that client before
 * they leave. The last command list of a player is remembered on the player, which links the two
 * paths.
 */
#include "base/Files.h"
#include "base/Log.h"
#include "match/protocol/HistoryUtilities.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "rules/host/Simulation.h"
#include "rules/triggers/TriggerGameState.h"

using enum HistoryLog::FullGameStateSendRule;

// Only builds the item. The log and the reconnect path both use it, so a list that is sent again
// has the same form, with turn timing taken at the time of the call.
HistoryItemPtr Simulation::GenerateCardCommandHistoryItem(PlayerUniqueId commandOwner,
                                                          const CcgRpc::CardCommandItem& item) const {
    HistoryItemPtr historyItem = NewHistoryItem(CcgRpc::CARD_COMMAND_LIST);
    historyItem->set_acting_player_instance_id(commandOwner.Id);
    *historyItem->mutable_card_command_item() = item;
    AddTurnTimingToHistoryItem(*historyItem);
    return historyItem;
}

void Simulation::AddCurrentCardCommandItemToHistoryLog(PlayerUniqueId commandOwner,
                                                       const CcgRpc::CardCommandItem& item) {
    HistoryLog.AddCardCommandItem(GenerateCardCommandHistoryItem(commandOwner, item));
}

// ---- Floating cards ----

CcgRpc::FloatingCards Simulation::GenerateFloatingCards() {
    const TurnState* top = GetTopTurnState();
    // Without a turn on the stack there is no turn player to generate for, and the result is an
    // empty list.
    if (!top)
        return {};
    // The list is made for the player whose turn it is, even while the other one interrupts.
    PlayerState& turnPlayer = *Players[static_cast<size_t>(top->TurnPlayerIndex)];
    return CardCatalog->GenerateFloatingCardList(turnPlayer, Players);
}

HistoryItemPtr Simulation::GenerateFloatingCardHistoryItem() {
    HistoryItemPtr item = GenerateEmptyFloatingCardHistoryItem();
    *item->mutable_floating_cards_update() = GenerateFloatingCards();
    return item;
}

HistoryItemPtr Simulation::GenerateEmptyFloatingCardHistoryItem() {
    HistoryItemPtr item = NewHistoryItem(CcgRpc::FLOATING_CARDS);
    // Touching the mutable field marks it as present, so that a client can tell an empty list from
    // no list.
    item->mutable_floating_cards_update();
    return item;
}

// ---- Sending ----

// Tells one client something beside the history.
static void SendItem(PlayerServiceClient& client, CcgRpc::HistoryItem item) {
    auto queue = std::make_shared<CcgRpc::HistoryQueue>();
    // Asked before the item is moved into the queue, since its type can't be read afterwards.
    const bool isEvent = HistoryUtilities::IsHeader(item.type());
    if (isEvent) {
        item.set_effect_trigger_type(static_cast<int32_t>(EffectTriggerType::Invalid));
        item.set_mechanic_type(static_cast<int32_t>(UIGameMechanicTypes::Invalid));
    }
    *queue->add_queue() = std::move(item);
    // An event header needs its footer: such a message holds two items, while a plain one holds
    // one.
    if (isEvent)
        queue->add_queue()->set_type(CcgRpc::EVENT_FOOTER);
    client.SendHistoryQueueMessage(std::move(queue));
}

// The order counts: the command list goes into the log first, then the full state, and sending
// comes last so that both are included.
void Simulation::SendSequenceHistoryToClients(FullGameStateSendRule fullGameStateSendRule) {
    if (CurrentPlayer) {
        // In the mulligan the players keep the lists they have. Later the top turn state decides,
        // and if it has no list, the remembered one is cleared and none is logged.
        if (_gameState.GamePhase != GamePhase::Mulligan && !_turnStateStack.empty())
            CurrentPlayer->LastSentCommandItem = _turnStateStack.back()->CurrentCommandItem;
        if (CurrentPlayer->LastSentCommandItem)
            AddCurrentCardCommandItemToHistoryLog(CurrentPlayer->NetId, *CurrentPlayer->LastSentCommandItem);
    }
    if (fullGameStateSendRule == Include)
        HistoryLog.AddFullGameState(CreateFullStateItem());
    SendUnsentHistory(fullGameStateSendRule);
}

void Simulation::SendUnsentHistory(FullGameStateSendRule fullGameStateSendRule) {
    // Plain pointers for the length of the call; the connections keep ownership of the clients.
    std::vector<PlayerServiceClient*> players, observers;
    for (const std::shared_ptr<PlayerServiceClient>& client : Connections.PlayerServiceClients)
        players.push_back(client.get());
    for (const std::shared_ptr<PlayerServiceClient>& client : Connections.ObserverClients)
        observers.push_back(client.get());
    HistoryLog.SendUnsentMessages(players, observers, fullGameStateSendRule);
}

// Holds the zones of all players without hiding anything. Whoever sends it to a client must
// sanitize it for that client.
CcgRpc::FullGameState Simulation::CreateFullGameState() const {
    CcgRpc::FullGameState state;
    for (const PlayerState* player : Players) {
        CcgRpc::FullPlayerState& record = *state.add_player_states();
        *record.mutable_player() = HistoryPlayerDiffLogger::HistoryCreate_FullStatePlayer(*player, *CardCatalog);
        for (CcgRpc::NetStaticGameZone& zone : CardCatalog->GetNetStaticGameZones(*player))
            *record.add_static_game_zones() = std::move(zone);
        for (CcgRpc::NetDynamicGameZone& zone : CardCatalog->GetNetDynamicGameZones(*player))
            *record.add_dynamic_game_zones() = std::move(zone);
    }
    // The main loop names the turn player, if there is a turn. Phases other than that and the
    // results report a mulligan, unless the match is set up without one.
    if (_gameState.GamePhase == GamePhase::MainLoop) {
        if (!_turnStateStack.empty())
            state.set_current_turn_player_id(
                Players[static_cast<size_t>(_turnStateStack.back()->TurnPlayerIndex)]->NetId.Id);
    } else if (_gameState.GamePhase != GamePhase::Results) {
        state.set_during_mulligan(!_gameProperties->MulliganDisabled);
    }
    return state;
}

HistoryItemPtr Simulation::CreateFullStateItem() {
    HistoryItemPtr item = NewHistoryItem(CcgRpc::FULL_GAME_STATE);
    *item->mutable_full_game_state() = CreateFullGameState();
    *item->mutable_floating_cards_update() = GenerateFloatingCards();
    return item;
}

void Simulation::SendFullStateToSpecificClient(PlayerServiceClient& client, bool includeHistory) {
    HistoryItemPtr item = CreateFullStateItem();
    for (const PlayerState* player : Players) {
        CcgRpc::HistoryPlayerDescription& description = *item->add_match_intro_players();
        description = player->HistoryCreate_FullPlayerDescription(*CardCatalog);
        description.clear_arena_bonus_match();
    }
    // This is a reference into the item, so the sanitizing and the added history change what is
    // sent. The history is added after the sanitizing, and gets the client so that it can be
    // fitted to it.
    CcgRpc::FullGameState& state = *item->mutable_full_game_state();
    ::HistoryLog::SanitizeFullGameState(state, {PlayerUniqueId(client.GetPlayerUid()), client.IsDualObserver()});
    if (includeHistory)
        HistoryLog.AddPastHistoryToFullState(state, client);
    SendItem(client, std::move(*item));
}

void Simulation::SendFullStateAfterReconnect(PlayerServiceClient& client) {
    // A full state would not open the choice of the opening hand; the history does.
    if (_gameState.GamePhase == GamePhase::Mulligan)
        SendHistoryAgain(client);
    else
        SendFullStateToSpecificClient(client, true);
    // After the end there are no turns or choices to restore, so the result is the last message.
    if (IsGameOver())
        return SendResult(client);
    SendTurnControl(client);
    SendOpenCommandList(client);
    TellWhoIsAway(client);
}

void Simulation::SendHistoryAgain(PlayerServiceClient& client) {
    // A queue of its own, so the changed start event affects this client and not the log.
    auto history = std::make_shared<CcgRpc::HistoryQueue>(HistoryLog.GetCompleteHistoryQueue(client));
    // The start event hides the avatars, and an intro that was seen already doesn't bring them back.
    for (CcgRpc::HistoryItem& item : *history->mutable_queue()) {
        if (item.type() == CcgRpc::EVENT_GAME_START)
            item.set_asset_hash(HistoryUtilities::StartWithoutIntro);
    }
    client.SendHistoryQueueMessage(std::move(history));
}

// Clients list the history within a full state, but don't play it.
void Simulation::SendResult(PlayerServiceClient& client) const {
    SendItem(client, *NewHistoryItem(CcgRpc::EVENT_GAME_END, WinnerId));
}

// A full state names only whose turn it is, not who decides in the middle of it.
void Simulation::SendTurnControl(PlayerServiceClient& client) {
    const TurnState* top = GetTopTurnState();
    // With turn player 0 and active player 1 the client is told who decides. If both are the same,
    // the full state has said enough.
    if (top && top->ActivePlayerIndex != top->TurnPlayerIndex)
        SendItem(client, *NewHistoryItem(CcgRpc::EVENT_SET_TURN_CONTROL, CurrentPlayer->NetId));
}

// The list has a message of its own, because a client that reads a full state forgets the list that came with it.
void Simulation::SendOpenCommandList(PlayerServiceClient& client) {
    for (const PlayerState* player : Players) {
        const bool isTheirs = player->NetId.Id == client.GetPlayerUid();
        // In the mulligan each player decides for themselves, so a client gets just its own list.
        // Later only the current player decides, and other clients get that list in sanitized
        // form.
        const bool isDeciding = _gameState.GamePhase == GamePhase::Mulligan ? isTheirs : player == CurrentPlayer;
        if (!isDeciding || !player->LastSentCommandItem)
            continue;
        // The item holds a copy of the list, so sanitizing it leaves the remembered one whole for
        // the next reconnect.
        HistoryItemPtr item = GenerateCardCommandHistoryItem(player->NetId, *player->LastSentCommandItem);
        ::HistoryLog::SanitizeCardCommandItem(!isTheirs, *item, client.IsDualObserver());
        SendItem(client, std::move(*item));
    }
}

void Simulation::UpdateSpectatorsOnClient(const PlayerState& watchingPlayer) {
    HistoryLog.StartEvent({.Type = CcgRpc::EVENT_SPECTATOR, .ActingPlayer = watchingPlayer.NetId});
    HistoryItemPtr item = NewHistoryItem(CcgRpc::ACTION_SPECTATOR_CHANGE);
    CcgRpc::HistoryPlayer& record = *item->add_affected_players_array();
    record = HistoryPlayerDiffLogger::HistoryCreate_MinimalPlayer(watchingPlayer);
    // The names are sent in full and not as a difference, so an empty list means that nobody
    // watches any more.
    for (const std::string& name : watchingPlayer.AttachedSpectators)
        record.add_spectators(name);
    for (const std::string& name : watchingPlayer.AttachedDualSpectators)
        record.add_dual_spectators(name);
    HistoryLog.AddInstant(std::move(item));
    HistoryLog.EndEvent();
}

// ---- Replays ----

void Simulation::WriteFullReplayFile(const PlayerServiceClient& client, const std::string& filename) const {
    const std::string dataFolder = Files::PersistentFolder();
    if (dataFolder.empty())
        return;
    // Only a bare name is accepted. A separator or ".." would lead out of the replay folder, and
    // an empty name would mean the folder itself.
    if (filename.empty() || filename.find_first_of("/\\") != std::string::npos || filename == "..")
        return Log::Error("Failed to write replay file: " + filename + " is no name for a file");
    const std::string folder = Files::Join(dataFolder, "Quorrin");
    const CcgRpc::HistoryQueue replay = HistoryLog.GenerateFullReplayForPlayer(client, Exclude);
    // Writing is tried only once the folder exists; a failure of either step is logged with the
    // same message.
    if (!Files::MakeFolders(folder) || !Files::Write(Files::Join(folder, filename), replay.SerializeAsString()))
        Log::Error("Failed to write replay file: " + Files::Join(folder, filename) + " can't be written");
}

void Simulation::WriteReplaysOnce() {
    if (_hasWrittenReplayFilesAtEndOfGame)
        return;
    // Set before the writing, so a failed file isn't tried again on the next call.
    _hasWrittenReplayFilesAtEndOfGame = true;
    for (const std::shared_ptr<PlayerServiceClient>& client : Connections.PlayerServiceClients) {
        // The player's id is part of the name, so that two people in one match don't share a file:
        // id 7 writes LastMatch7.replay.
        if (client->IsExpectingHuman())
            WriteFullReplayFile(*client, "LastMatch" + std::to_string(client->GetPlayerUid()) + ".replay");
    }
}
