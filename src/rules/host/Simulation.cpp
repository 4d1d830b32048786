#include "rules/host/Simulation.h"

#include "base/Log.h"
#include "config/GameManager.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/protocol/PlayerServiceClient.h"
#include "match/protocol/TcpNetworkServer.h"
#include "rules/ai/ComputerPlayer.h"
#include "rules/host/MatchConfiguration.h"
#include "rules/triggers/TriggerGameState.h"

static constexpr int64_t LingeringMilliseconds = 900000;

Simulation::Simulation() {}

Simulation::~Simulation() {
    Stop();
}

// The computer plays as well as the person who asked for the match wanted it to.
static DeckDifficulty FindDifficulty(const MatchConfiguration::StartInfo& startInfo, size_t seat) {
    for (size_t asking : {seat, 1 - seat}) {
        const auto& request = startInfo.Users[asking].RetryInfo;
        if (request && request->ai_difficulty() > 0)
            return static_cast<DeckDifficulty>(std::min(request->ai_difficulty(), 3) - 1);
    }
    return DeckDifficulty::Normal;
}

void Simulation::Start(std::shared_ptr<TcpNetworkServer> networkServer,
                       const MatchConfiguration::StartInfo& startInfo) {
    const GameManager& content = GameManager::Instance();
    _networkServer = std::move(networkServer);
    RandomGenerator = startInfo.RandomNumberGenerator;
    _scenarioId = startInfo.ScenarioId;
    _skipIntroCheat = startInfo.SkipIntro;
    _isBonusMatch = startInfo.IsBonusMatch;
    _isMirethalMatch = startInfo.IsMirethalMatch;
    _matchMode = startInfo.MatchMode;
    _matchType = startInfo.MatchType;
    Ptr<Scenario> scenario = content.FindScenario(_scenarioId);
    _gameProperties = scenario ? scenario->GameProperties.Get() : content.Config->Properties.Get();

    CardCatalog = std::make_unique<ServerCardCatalog>(*RandomGenerator);
    CardCatalog->ExcludeCardIds = startInfo.ExcludedCardIds;
    MatchConfiguration::StartInfo seated = startInfo;
    DecideWhoBegins(seated);
    for (int32_t seat = 0; seat < MatchConfiguration::PlayerCount_; seat++) {
        const DeckDifficulty difficulty = FindDifficulty(seated, static_cast<size_t>(seat));
        RegisterPlayer(seat, seated, difficulty);
        const std::optional<AiAttention>& attention = seated.Users[static_cast<size_t>(seat)].Attention;
        _computers[static_cast<size_t>(seat)] =
            std::make_unique<ComputerPlayer>(attention.value_or(AiAttention::For(difficulty)), seat);
    }
    RegisterDualObservers();
    _gameLengthStopwatch.Restart();
}

void Simulation::Update() {
    if (!CardCatalog)
        return;
    Guarded([&] {
        UpdateConnections();
        HandleRequests();
        ExecuteGamePhase();
        RefreshClientTurnTimingIfNeeded();
    });
}

void Simulation::Stop() {
    for (std::shared_ptr<PlayerServiceClient>& client : PlayerServiceClients) {
        if (client)
            client->Stop();
        client.reset();
    }
    for (const std::shared_ptr<PlayerServiceClient>& client : ObserverClients)
        client->Stop();
    ObserverClients.clear();
}

bool Simulation::TestGameReadyForShutdown() {
    if (!IsGameOver())
        return false;
    const bool isOverdue = _gameCompletionStopwatch.ElapsedMilliseconds() > LingeringMilliseconds;
    bool isAnybodyThere = false;
    for (const std::shared_ptr<PlayerServiceClient>& client : PlayerServiceClients) {
        if (!client)
            continue;
        if (isOverdue)
            client->Stop();
        client->DetectConnectionLoss(_isUsingHeartbeats);
        isAnybodyThere |= client->IsTrueNetworkConnection() &&
                          client->GetConnectionStatus() == PlayerServiceClient::ConnectionStatus::Connected;
    }
    return !isAnybodyThere;
}

PlayerUniqueId Simulation::GetPlayerUnqiueId(const std::string& secretKey) const {
    for (const std::shared_ptr<PlayerServiceClient>& client : PlayerServiceClients) {
        if (client && client->GetSecretKey() == secretKey)
            return PlayerUniqueId(client->GetPlayerUid());
    }
    return PlayerUniqueId::GetInvalid();
}

bool Simulation::IsValidAvatarCard(int32_t cardId) {
    if (cardId == UniqueResourceId::InvalidResourceId_)
        return false;
    const GameManager& content = GameManager::Instance();
    Ptr<Card> card = content.GetCard(cardId);
    Ptr<CardDefinition> definition = card ? content.LookUpCardDefinition(card) : nullptr;
    return definition && card->HasSubtype(CardSubtype::Avatar) &&
           definition->ZoneLookupBoard == GameZoneName::AvatarBoard;
}

TriggerGameState Simulation::MakeTriggerGameState() {
    TurnState* top = GetTopTurnState();
    return {.Log = &HistoryLog,
            .RandomGenerator = RandomGenerator.Get(),
            .CardCatalog = CardCatalog.get(),
            .Players = Players,
            .TriggerQueues = top ? &top->EffectTriggerQueues : nullptr,
            .CustomUiCards = top ? &top->CustomUICards : nullptr,
            .ActiveQuests = &ActiveQuests,
            .SelectedScenarioHash = _scenarioId};
}

void Simulation::CallMatchEndCallback() {
    if (OnMatchEnd)
        OnMatchEnd(_matchMode, _matchType, StrandedGame);
}
