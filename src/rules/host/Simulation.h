#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>

#include "base/Stopwatch.h"
#include "rules/history/HistoryLog.h"
#include "rules/host/TurnState.h"
#include "rules/quests/ActiveQuest.h"
#include "rules/state/GameState.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"

namespace CcgCheat {
class CheatRequest;
}
namespace CcgRpc {
class CardCommandList;
class Interrupt;
}  // namespace CcgRpc
namespace MatchConfiguration {
struct StartInfo;
}

class TcpNetworkServer;
enum class MatchMode : int32_t;
enum class MatchType : int32_t;
struct GameProperties;

// Hosts one match: its players, cards, history and connections, and the turn loop. Everything runs on the thread that
// calls `Update`.
class Simulation {
public:
    NESTED_ENUM(SequenceStatus, int32_t, Processing, Complete, Error);
    NESTED_ENUM(DecisionStatus, int32_t, Processing, Complete, EndPhase, Error);

    static constexpr int32_t MaxManaUnbuffed_ = 12;
    static constexpr int32_t BonusTimeForCardPlayMilliseconds = 2000;
    static constexpr int32_t BonusTimeForAttackMilliseconds = 3000;
    static constexpr int32_t MaxBonusMilliseconds_ = 60000;

    Simulation();
    ~Simulation();
    Simulation(const Simulation&) = delete;

    // ---- Life of the host: Simulation.cpp ----

    // Before the start.
    void SetUseHeartbeats(bool use) { _isUsingHeartbeats = use; }
    void SetUseChallengeTurnTimers(bool use) { _usingChallengeTurnTimers = use; }
    void SetDisableAi(bool disable) { _disableAiDecisions = disable; }
    void SetDualSpectateTest(bool test) { _dualSpectateTest = test; }

    // The server may be none: then only players who are no humans take part, or those in `PlayerServiceClients`.
    void Start(std::shared_ptr<TcpNetworkServer> networkServer, const MatchConfiguration::StartInfo& startInfo);
    // Once in each fixed step.
    void Update();
    void Stop();

    bool IsGameOver() const { return _gameState.GamePhase == GamePhase::Results; }
    bool TestGameReadyForShutdown();
    PlayerUniqueId GetPlayerUnqiueId(const std::string& secretKey) const;
    static bool IsValidAvatarCard(int32_t cardId);
    // That of the turn state on top.
    TriggerGameState MakeTriggerGameState();

    // ---- What the clients hear: HostMessages.cpp ----

    HistoryItemPtr GenerateCardCommandHistoryItem(PlayerUniqueId commandOwner,
                                                  const CcgRpc::CardCommandItem& item) const;
    void AddCurrentCardCommandItemToHistoryLog(PlayerUniqueId commandOwner, const CcgRpc::CardCommandItem& item);
    CcgRpc::FloatingCards GenerateFloatingCards();
    HistoryItemPtr GenerateFloatingCardHistoryItem();
    static HistoryItemPtr GenerateEmptyFloatingCardHistoryItem();
    void SendSequenceHistoryToClients(::HistoryLog::FullGameStateSendRule fullGameStateSendRule, bool tryEndAllEvents);
    CcgRpc::FullGameState CreateFullGameState() const;
    void SendFullStateToSpecificClient(PlayerServiceClient& client, bool includeHistory);
    void SendFullStateAfterReconnect(PlayerServiceClient& client);
    void UpdateSpectatorsOnClient(const PlayerState& watchingPlayer);
    // The file holds one message and nothing else.
    void WriteFullReplayFile(const PlayerServiceClient& client, const std::string& filename) const;

    // ---- Turns and time: TurnTimer.cpp ----

    void PushTurnState(TurnState newState);
    TurnState PopTurnState();
    // None between turns.
    TurnState* GetTopTurnState() { return _turnStateStack.empty() ? nullptr : _turnStateStack.back().get(); }
    void GatherCurrentPlayerAndOpponents();
    void AddBonusMilliseconds(int32_t extraBonus);
    static int32_t CalcUnusedBonusMilliseconds(const TurnState* turnState);
    bool HasBonusTimeOnStackForOtherPlayer(PlayerUniqueId notThisPlayerId) const;
    void SetBonusTimeCompleted(PlayerUniqueId playerId, int32_t commandUid);
    bool IsUsingTimeLimits() const;
    int32_t GetTimeRemainingMilliseconds(const TurnState& currentState, bool includeLatencySlop) const;
    void AddTurnTimingToHistoryItem(CcgRpc::HistoryItem& historyItem) const;
    void RefreshClientTurnTimingIfNeeded();
    bool IsWaitingOnPlayerDecision(const TurnState& turnState) const { return turnState.CurrentCommandItem != nullptr; }
    bool IsWaitingOnHumanDecision(const TurnState& turnState) const;

    // ---- Mulligan: Mulligan.cpp ----

    void StartMulligan();
    // A commit is final.
    void ReportMulliganDecision(const PlayerState& player, MulliganResponse response);
    bool IsAllPlayerMulliganDecisionsMade() const;
    void ExecuteMulliganDecision(PlayerState& player);

    // ---- Decisions: Decisions.cpp ----

    static void SelectDecision(TurnState& currentState, std::shared_ptr<const CcgRpc::Decision> decision);
    static bool ValidateDecision(const CcgRpc::Decision& decision, const CcgRpc::CardCommandList& commandList);
    // None while the player thinks.
    std::shared_ptr<const CcgRpc::Decision> GetPlayerDecision(TurnState& turnState);
    // What a choice with a single answer, or none, comes to.
    std::shared_ptr<const CcgRpc::Decision> CheckForAutoDecision(TurnState& turnState, const TriggerContext& context);
    TurnState& CreateAndPushDecisionState(TurnState& turnState, const TriggerContext& context);
    void PopDecisionState(const TriggerContext& context);
    TriggerContext GetAiEffectContext() const;

    DecisionStatus ProcessDecision(TurnState& turnState, const CcgRpc::Decision& decision);
    DecisionStatus ProcessPlayCard(TurnState& turnState, const CcgRpc::Decision& decision);
    DecisionStatus ProcessBetray(TurnState& turnState, const CcgRpc::Decision& decision);
    DecisionStatus ProcessAttack(TurnState& turnState, const CcgRpc::Decision& decision);
    DecisionStatus ProcessActivate(TurnState& turnState, const CcgRpc::Decision& decision);
    DecisionStatus ProcessRing(TurnState& turnState, const CcgRpc::Decision& decision);
    DecisionStatus ProcessToHand(TurnState& turnState, const CcgRpc::Decision& decision);

    // ---- The course of the match: MatchFlow.cpp ----

    void ExecuteGamePhase();
    void ProcessSequence(TurnState& turnState);
    SequenceStatus ProcessStartGame(TurnState& turnState);
    SequenceStatus ProcessStartTurn(TurnState& turnState);
    SequenceStatus ProcessEndTurn(TurnState& turnState);
    SequenceStatus ProcessCardInterrupt(TurnState& turnState);
    void ProcessGameStartSummons(TurnState& turnState);
    void AddFirstMainLoopTurnState();
    void FlushDeathrattleZone();
    void PayCastingCost(const TriggerGameState& triggerGameState, int32_t manaCost, PlayerUniqueId ownerNetId);
    void ProcessDiscards();
    void CheckForRuneBreaks();
    bool AnyQueuedEffectsExist() const;

    static bool DidPlayerLose(const std::vector<Ptr<IPlayerRequirement>>& lossConditions, PlayerState& potentialLoser,
                              PlayerState* otherPlayer, ServerCardCatalog& cardCatalog);
    void EndGame(bool firstLost, bool secondLost);
    void OnInterrupt(const CcgRpc::Interrupt& interrupt, PlayerUniqueId playerId);

    // ---- Cheats: Cheats.cpp ----

    void OnCheatRequest(const CcgCheat::CheatRequest& request, PlayerUniqueId fromPlayerId);

    // ---- State ----

    std::function<void(MatchMode, MatchType)> OnMatchStart;
    std::function<void(MatchMode, MatchType, bool stranded)> OnMatchEnd;
    std::function<void()> OnMatchStranded;
    std::function<void()> OnMatchRecovered;
    std::function<void()> OnPlayerDisconnect;
    std::function<void()> OnPlayerReconnect;
    std::function<void()> OnPlayerInitialConnection;

    // The seeded chance of the match.
    Ptr<RandomIntegerGenerator> RandomGenerator;
    std::unique_ptr<ServerCardCatalog> CardCatalog;
    ::HistoryLog HistoryLog;
    // In seat order, as are their connections.
    std::vector<PlayerState*> Players;
    std::array<std::shared_ptr<PlayerServiceClient>, 2> PlayerServiceClients;
    std::vector<std::shared_ptr<PlayerServiceClient>> ObserverClients;
    std::vector<ActiveQuest> ActiveQuests;
    PlayerState* CurrentPlayer = nullptr;
    std::vector<PlayerState*> CurrentOpponents;

    // Invalid for a draw.
    PlayerUniqueId WinnerId;
    PlayerUniqueId LoserId;
    int32_t LoserCardsPlayed = 0;
    int32_t GameLengthMilliseconds = 0;
    bool StrandedGame = false;
    bool ConcededGame = false;

private:
    void CallMatchEndCallback();
    void RegisterPlayer(int32_t seat, const MatchConfiguration::StartInfo& startInfo);
    void RegisterDualObservers();

    std::vector<std::unique_ptr<PlayerState>> _players;
    // The last one acts. States keep their addresses.
    std::vector<std::unique_ptr<TurnState>> _turnStateStack;
    GameState _gameState;
    std::shared_ptr<TcpNetworkServer> _networkServer;
    const GameProperties* _gameProperties = nullptr;
    std::vector<Ptr<ICollectionConditionalExpression>> _mobilizeRecruitConditions;

    int32_t _scenarioId = UniqueResourceId::InvalidResourceId_;
    int32_t _scenarioLossStreak = 0;
    int32_t _skipIntroCheat = 0;
    bool _isBonusMatch = false;
    bool _isMirethalMatch = false;
    MatchMode _matchMode = MatchMode();
    MatchType _matchType = MatchType();
    int32_t _bonusMillisecondTransfer = 0;

    Stopwatch _gameLengthStopwatch;
    // Since the result.
    Stopwatch _gameCompletionStopwatch;
    bool _hasWrittenReplayFilesAtEndOfGame = false;
    bool _isUsingHeartbeats = true;
    bool _usingChallengeTurnTimers = false;
    bool _debugPauseTurn = false;
    bool _disableAiDecisions = false;
    bool _disableAiAttacking = false;
    bool _dualSpectateTest = false;
    // By seat: the computer decides once.
    std::array<bool, 2> _giveAiDecision{};
};
