/*
 * Sets up a match, carries it forward step by step and tells when its host can be dropped. `Start`
 * settles the rules and the one random generator first, then fills the player, connection and
 * computer slots seat by seat, so one seat index fits them all. After that each `Update` takes in
 * what the clients sent before it moves the game phase on. Effects reach the shared state through
 * the bundle of pointers that `MakeTriggerGameState` builds from the top turn state.
 */
#include "rules/host/Simulation.h"

#include "base/Log.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "rules/ai/ComputerPlayer.h"
#include "rules/host/MatchConfiguration.h"
#include "rules/host/PlayerSetup.h"
#include "rules/triggers/TriggerGameState.h"

// 900000 ms are 15 minutes, counted from the result. Past that, the connections are stopped even
// if a player is still looking at it.
static constexpr int64_t LingeringMilliseconds = 900000;

// Defined here because the header only forward-declares `ComputerPlayer`, and the `unique_ptr`
// members need the complete type for their cleanup.
Simulation::Simulation() {}

Simulation::~Simulation() {
    Stop();
}

void Simulation::Start(const std::shared_ptr<TcpNetworkServer>& networkServer,
                       const MatchConfiguration::StartInfo& startInfo) {
    const GameManager& content = GameManager::Instance();
    Connections.SetServer(networkServer);
    RandomGenerator = startInfo.RandomNumberGenerator;
    _scenarioId = startInfo.ScenarioId;
    _skipIntroCheat = startInfo.SkipIntro;
    _isBonusMatch = startInfo.IsBonusMatch;
    _isMirethalMatch = startInfo.IsMirethalMatch;
    _matchMode = startInfo.MatchMode;
    _matchType = startInfo.MatchType;
    Ptr<Scenario> scenario = content.FindScenario(_scenarioId);
    // An unknown scenario falls back to the general properties. The raw pointer is kept beyond
    // this function, so the content must keep its owner alive.
    _gameProperties = scenario ? scenario->GameProperties.Get() : content.Config->Properties.Get();
    _turnTimer.SetTimes(*_gameProperties);

    // The catalog, the choice of who begins and the preparation of players share one generator, so
    // reordering these steps can change what a given seed yields.
    CardCatalog = std::make_unique<ServerCardCatalog>(*RandomGenerator);
    CardCatalog->ExcludeCardIds = startInfo.ExcludedCardIds;
    MatchConfiguration::StartInfo seated = startInfo;
    PlayerSetup::DecideWhoBegins(seated, *RandomGenerator);
    for (size_t seat = 0; seat < seated.Users.size(); seat++)
        RegisterPlayer(seat, seated);
    Connections.RegisterDualObservers();
    // These states are for clients that come back, which takes a server. The computer plays many matches without one.
    if (networkServer) {
        HistoryLog.DescribeMatch = [this] {
            HistoryItemPtr item = NewHistoryItem(CcgRpc::FULL_GAME_STATE);
            *item->mutable_full_game_state() = CreateFullGameState();
            // Has to follow the assignment above, which replaces the whole message.
            item->mutable_full_game_state()->set_never_exclude(true);
            return item;
        };
    }
    _gameLengthStopwatch.Restart();
}

// Seats count from 0 and ids from 1, so seat 1 gets id 2. `_computers` has two places, so a third
// user would write past its end. While seat 0 is prepared, `Players` holds nobody else yet.
void Simulation::RegisterPlayer(size_t seat, const MatchConfiguration::StartInfo& startInfo) {
    PlayerState& player = *_players.emplace_back(std::make_unique<PlayerState>());
    Players.push_back(&player);
    player.NetId = PlayerUniqueId(static_cast<int32_t>(seat) + 1);
    const MatchConfiguration::User& user = startInfo.Users[seat];
    const DeckDifficulty difficulty = PlayerSetup::FindDifficulty(startInfo, seat);
    PlayerSetup::Prepare(
        player, {.RandomGenerator = RandomGenerator.Get(), .CardCatalog = CardCatalog.get(), .Players = Players},
        startInfo, seat, difficulty);
    PlayerSetup::AddQuests(player, user, ActiveQuests);
    Connections.AddPlayer(player.NetId.Id, user);
    _computers[seat] = std::make_unique<ComputerPlayer>(user.Attention.value_or(AiAttention::For(difficulty)),
                                                        static_cast<int32_t>(seat));
}

void Simulation::Update() {
    // Before the start and after the end of a match, nobody is there to be listened to.
    if (Connections.PlayerServiceClients.empty())
        return;
    // The result is ignored: after a failed step, the next `Update` simply tries again.
    Guarded([&] {
        UpdateConnections();
        HandleRequests();
        ExecuteGamePhase();
        RefreshClientTurnTimingIfNeeded();
    });
}

bool Simulation::TestGameReadyForShutdown() {
    if (!IsGameOver())
        return false;
    if (_gameCompletionStopwatch.ElapsedMilliseconds() > LingeringMilliseconds)
        Connections.Stop();
    // Looks for lost connections first, so that a player who has just gone no longer holds up the
    // shutdown.
    Connections.DetectConnectionLosses();
    return !Connections.IsAnyPlayerThere();
}

PlayerUniqueId Simulation::GetPlayerUnqiueId(const std::string& secretKey) const {
    const PlayerServiceClient* client = Connections.FindPlayer(secretKey);
    return client ? PlayerUniqueId(client->GetPlayerUid()) : PlayerUniqueId::GetInvalid();
}

bool Simulation::IsValidAvatarCard(int32_t cardId) {
    if (cardId == UniqueResourceId::InvalidResourceId_)
        return false;
    const GameManager& content = GameManager::Instance();
    Ptr<Card> card = content.GetCard(cardId);
    Ptr<CardDefinition> definition = card ? content.LookUpCardDefinition(card) : nullptr;
    // Without a card there is no definition either, so the first test also guards `card->`.
    return definition && card->HasSubtype(CardSubtype::Avatar) &&
           definition->ZoneLookupBoard == GameZoneName::AvatarBoard;
}

// The queues and custom cards point into the top turn state, so build a new bundle after a push or
// pop. Between turns both are null. Loss conditions are handed out only in the main loop, not
// during the mulligan.
TriggerGameState Simulation::MakeTriggerGameState() {
    TurnState* top = GetTopTurnState();
    return {.Log = &HistoryLog,
            .RandomGenerator = RandomGenerator.Get(),
            .CardCatalog = CardCatalog.get(),
            .Players = Players,
            .TriggerQueues = top ? &top->EffectTriggerQueues : nullptr,
            .CustomUiCards = top ? &top->CustomUICards : nullptr,
            .ActiveQuests = &ActiveQuests,
            .SelectedScenarioHash = _scenarioId,
            .LossConditions = _gameState.GamePhase == GamePhase::MainLoop ? &_gameProperties->LossConditions : nullptr};
}

void Simulation::CallMatchEndCallback() {
    // Calling an empty `std::function` would throw. `StrandedGame` is read at this moment, so it
    // must be settled before.
    if (OnMatchEnd)
        OnMatchEnd(_matchMode, _matchType, StrandedGame);
}
