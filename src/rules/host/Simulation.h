#pragma once

#include <array>
#include <functional>
#include <memory>
#include <string>

#include "base/Stopwatch.h"
#include "match/protocol/Messages.h"
#include "rules/history/HistoryLog.h"
#include "rules/host/GameState.h"
#include "rules/host/MatchConnections.h"
#include "rules/host/PlayerStep.h"
#include "rules/host/TurnTimer.h"
#include "rules/quests/ActiveQuest.h"
#include "rules/state/PlayerState.h"
#include "rules/state/ServerCardCatalog.h"
#include "rules/triggers/TriggerGameState.h"

namespace CcgCheat {
class CheatRequest;
}
namespace MatchConfiguration {
struct StartInfo;
}

class ComputerPlayer;
struct GameProperties;
struct LocalConnection;

// Hosts one match: its players, cards, history and connections, and the turn loop. Everything runs on the thread that
// calls `Update`.
class Simulation {
public:
    static constexpr int32_t MaxManaUnbuffed_ = 12;

    Simulation();
    ~Simulation();
    Simulation(const Simulation&) = delete;

    // Before the start.
    void SetUseHeartbeats(bool use) { Connections.SetUseHeartbeats(use); }
    void SetUseChallengeTurnTimers(bool use) { _turnTimer.SetUseChallengeTurnTimers(use); }
    void SetDisableAi(bool disable) { _disableAiDecisions = disable; }
    void SetDualSpectateTest(bool test) { Connections.SetDualSpectateTest(test); }

    // The server may be none: then only players who are no humans take part, and those who use `Connect`.
    void Start(const std::shared_ptr<TcpNetworkServer>& networkServer, const MatchConfiguration::StartInfo& startInfo);
    // For a player on this device, once the match has been started. False when nobody has that key.
    bool Connect(const std::string& secretKey, std::shared_ptr<LocalConnection> connection,
                 const std::string& userName);
    // Once in each fixed step.
    void Update();
    void Stop() { Connections.Stop(); }

    // What a player asks for without having the turn.
    void OnInterrupt(const CcgRpc::Interrupt& interrupt, PlayerUniqueId playerId);
    void OnCheatRequest(const CcgCheat::CheatRequest& request, PlayerUniqueId fromPlayerId);
    struct Losers {
        bool firstLost = false;
        bool secondLost = false;
    };
    // A draw when both have lost.
    void EndGame(Losers losers);

    bool IsGameOver() const { return _gameState.GamePhase == GamePhase::Results; }
    bool TestGameReadyForShutdown();
    // Somebody is away who may still return, if only to see the result.
    bool MayAnybodyComeBack() const { return Connections.MayAnybodyComeBack(); }
    PlayerUniqueId GetPlayerUnqiueId(const std::string& secretKey) const;
    static bool IsValidAvatarCard(int32_t cardId);
    CcgRpc::FullGameState CreateFullGameState() const;
    // The file holds one message and nothing else.
    void WriteFullReplayFile(const PlayerServiceClient& client, const std::string& filename) const;

    // ---- Who acts, and how long ----

    // None between turns.
    TurnState* GetTopTurnState() { return _turnStateStack.empty() ? nullptr : _turnStateStack.back().get(); }
    void PushTurnState(TurnState newState);
    TurnState PopTurnState();
    int32_t GetTimeRemainingMilliseconds(const TurnState& currentState, bool includeLatencySlop = false) const;
    bool AnyQueuedEffectsExist() const;
    // For the turn state on top.
    TriggerGameState MakeTriggerGameState();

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
    // In seat order.
    std::vector<PlayerState*> Players;
    MatchConnections Connections;
    std::vector<ActiveQuest> ActiveQuests;
    PlayerState* CurrentPlayer = nullptr;
    std::vector<PlayerState*> CurrentOpponents;

    // Invalid for a draw.
    PlayerUniqueId WinnerId;
    PlayerUniqueId LoserId;
    int32_t LoserCardsPlayed = 0;
    int32_t GameLengthMilliseconds = 0;
    // Both players have come.
    bool HasBegun = false;
    bool StrandedGame = false;
    bool ConcededGame = false;

private:
    NESTED_ENUM(SequenceStatus, int32_t, Processing, Complete, Error);
    using FullGameStateSendRule = ::HistoryLog::FullGameStateSendRule;

    void RegisterPlayer(size_t seat, const MatchConfiguration::StartInfo& startInfo);
    void CallMatchEndCallback();

    // ---- SimulationConnections.cpp ----

    void UpdateConnections();
    void WelcomePlayer(PlayerServiceClient& client);
    void SendInitClient(PlayerServiceClient& client);
    static void TellNobodyCame(PlayerServiceClient& client);
    void TellWhoIsAway(PlayerServiceClient& newcomer);
    void ReportDisconnect(PlayerServiceClient& client);
    void UpdateStranded();
    void EndDesertedMatch();
    void UpdateObservers();
    void ListSpectators();
    void HandleRequests();
    void PassOnInput(PlayerServiceClient& client);
    bool MayPassOn(const CcgRpc::InputVisualization& input, PlayerUniqueId player) const;
    void DescribeCard(int32_t netUid, FunctionRef<CcgRpc::HistoryCard*()> addRecord) const;
    void SendInputInstant(CcgRpc::HistoryType type, PlayerUniqueId actor,
                          const CcgRpc::HistoryInputVisualization* input = nullptr);

    // ---- What the clients hear: SimulationMessages.cpp ----

    HistoryItemPtr GenerateCardCommandHistoryItem(PlayerUniqueId commandOwner,
                                                  const CcgRpc::CardCommandItem& item) const;
    void AddCurrentCardCommandItemToHistoryLog(PlayerUniqueId commandOwner, const CcgRpc::CardCommandItem& item);
    CcgRpc::FloatingCards GenerateFloatingCards();
    HistoryItemPtr GenerateFloatingCardHistoryItem();
    static HistoryItemPtr GenerateEmptyFloatingCardHistoryItem();
    // With the open list, and with a full state if asked to.
    void SendSequenceHistoryToClients(FullGameStateSendRule fullGameStateSendRule);
    void SendUnsentHistory(FullGameStateSendRule fullGameStateSendRule);
    HistoryItemPtr CreateFullStateItem();
    void SendFullStateToSpecificClient(PlayerServiceClient& client, bool includeHistory);
    void SendFullStateAfterReconnect(PlayerServiceClient& client);
    void SendHistoryAgain(PlayerServiceClient& client);
    void SendResult(PlayerServiceClient& client) const;
    void SendTurnControl(PlayerServiceClient& client);
    void SendOpenCommandList(PlayerServiceClient& client);
    // `watchingPlayer` is the player whom the spectators watch.
    void UpdateSpectatorsOnClient(const PlayerState& watchingPlayer);
    void WriteReplaysOnce();

    // ---- SimulationTurnStates.cpp ----

    void GatherCurrentPlayerAndOpponents();
    const PlayerState& ActingPlayer(const TurnState& state) const;
    void AnnounceTurnControl();
    static int32_t CalcUnusedBonusMilliseconds(const TurnState* turnState) {
        return TurnTimer::CalcUnusedBonusMilliseconds(turnState);
    }
    bool HasBonusTimeOnStackForOtherPlayerRecursive(PlayerUniqueId notThisPlayerId) const;
    void SetBonusTimeCompleted(PlayerUniqueId playerId, int32_t commandUid);
    bool IsUsingTimeLimits() const;
    // Leaves an answer that is on its way time to arrive.
    bool IsTimeUp(const TurnState& currentState) const;
    void AddTurnTimingToHistoryItem(CcgRpc::HistoryItem& historyItem) const;
    void RefreshClientTurnTimingIfNeeded();
    bool IsWaitingOnPlayerDecision(const TurnState& turnState) const { return turnState.CurrentCommandItem != nullptr; }
    bool IsWaitingOnHumanDecision(const TurnState& turnState) const;

    // ---- Lists and answers: SimulationDecisions.cpp ----

    void OfferCommands(TurnState& state, CcgRpc::CardCommandItem item);
    static void SelectDecision(TurnState& currentState, std::shared_ptr<const CcgRpc::Decision> decision);
    static bool ValidateDecision(const CcgRpc::Decision& decision, const CcgRpc::CardCommandList& commandList);
    // None while the player thinks.
    std::shared_ptr<const CcgRpc::Decision> GetPlayerDecision(TurnState& turnState);
    void RefuseDecision(TurnState& turnState, const CcgRpc::Decision& decision);
    void TakeBackPlay(const TurnState& turnState, const CcgRpc::Decision& decision);
    void DropForeignDecisions(size_t actingSeat);
    std::shared_ptr<const CcgRpc::Decision> DecideForPlayer(const TurnState& turnState);
    TriggerContext GetAiEffectContext() const;

    PlayerState& FindChooser(const TriggerContext& context);
    CcgRpc::CardCommandItem GenerateChoice(const TriggerContext& context, const std::vector<CustomDisplayCard>& offers);
    // What a choice with a single answer, or none, comes to.
    std::shared_ptr<const CcgRpc::Decision> CheckForAutoDecision(TurnState& turnState, const TriggerContext& context);
    TurnState& CreateAndPushDecisionState(TurnState& turnState, const TriggerContext& context);
    void AnnounceCustomChoice(const TriggerContext& context, const PlayerState& chooser);
    void PopDecisionState(const TriggerContext& context);
    void ContinueChoice(TurnState& choice);
    std::shared_ptr<const CcgRpc::Decision> CompleteChoice(const TurnState& choice, const TriggerContext& context);

    // ---- SimulationInterrupts.cpp ----

    DecisionStatus ProcessDecision(TurnState& turnState, const CcgRpc::Decision& decision);
    void StartCardInterrupt(CardInterruptContext context);
    SequenceStatus ProcessCardInterrupt(TurnState& turnState);
    void OfferProphecy(ServerCard& card, const CardInterruptContext& context);
    void ContinueInterrupt(TurnState& state);
    void OfferBetray(const ServerCard& action);

    // ---- SimulationEffects.cpp: what takes one step answers whether there was one ----

    bool ResolveWithinEvent(TurnState& state);
    bool ResolveNext(TurnState& state);
    bool RunFirstOf(TurnState& state, std::vector<TriggerContext>& queue);
    bool SettleBoard();
    bool ProcessDiscards();
    bool CheckForRuneBreaks();
    bool FlushDeathrattleZoneIfAny();
    void FlushDeathrattleZone();
    void RunWaitingEffect(TurnState& state, TriggerContext context);
    void RunEffect(TurnState& state, TriggerContext context, std::shared_ptr<const CcgRpc::Decision> decision);
    void ResolveCardText(TurnState& state, const TriggerContext& context, const CcgRpc::Decision* decision);

    // ---- SimulationTurns.cpp ----

    SequenceStatus ProcessStartGame(TurnState& turnState);
    void ShowBoard();
    HistoryItemPtr CreateIntro() const;
    void DealOpeningHand(PlayerState& player);
    void AddFirstMainLoopTurnState();
    void ProcessGameStartSummons();
    void BeginTurnOf(int32_t seat);
    void BeginNextTurn();
    SequenceStatus ProcessStartTurn(TurnState& turnState);
    void WakeFirstCreatures(const PlayerState& player);
    SequenceStatus ProcessEndTurn(TurnState& turnState);
    void DiscardToHandSize(const PlayerState& player);
    void PenalizeIdleness(PlayerState& player);

    // ---- The course of the match: SimulationFlow.cpp ----

    void ExecuteGamePhase();
    void BeginMatch();
    void FinishStart();
    void BeginMainLoop();
    void StartMulligan();
    void ProcessMulligan();
    void TakeMulliganDecisions(size_t seat);
    void ReportMulliganDecision(const PlayerState& player, MulliganResponse response) {
        _gameState.Mulligan.Report(player, std::move(response));
    }
    bool IsAllPlayerMulliganDecisionsMade() const { return _gameState.Mulligan.AreAllDecisionsMade(Players); }
    void ExecuteMulliganDecision(PlayerState& player) { _gameState.Mulligan.Execute(MakeTriggerGameState(), player); }
    void PlayOn();
    void RunUntilQuestion(GamePhase phase);
    // False when the step has failed. The events that it opened are closed then, and the match goes on.
    bool Guarded(FunctionRef<void()> step);
    void CountFailure();
    void DropEndlessEffects();
    void Advance();
    void TakeDecision();
    void ContinueTurn(TurnState& state);
    void ProcessSequence(TurnState& turnState);
    SequenceStatus RunStage(TurnState& turnState);
    void FailSequence(TurnState& turnState);
    SequenceStatus ProcessDecisionSequence(TurnState& turnState);
    bool EndWhenDecided();
    void FinishLastBlow();
    void CountResult();
    void KickSpectators(const CcgRpc::Interrupt& interrupt, PlayerUniqueId playerId);

    // ---- SimulationCheats.cpp ----

    bool ApplyCheat(const CcgCheat::CheatRequest& request, PlayerUniqueId fromPlayerId);
    bool CheatWithCards(const CcgCheat::CheatRequest& request, PlayerUniqueId target);
    void GiveAiDecision(PlayerUniqueId fromPlayerId);
    void RefreshAfterCheat();
    bool RegenerateCommands(TurnState& state);

    std::vector<std::unique_ptr<PlayerState>> _players;
    // The last one acts. States keep their addresses.
    std::vector<std::unique_ptr<TurnState>> _turnStateStack;
    TurnTimer _turnTimer;
    GameState _gameState;
    const GameProperties* _gameProperties = nullptr;
    CardTexts _cardTexts;
    std::array<std::unique_ptr<ComputerPlayer>, 2> _computers;

    int32_t _scenarioId = UniqueResourceId::InvalidResourceId_;
    int32_t _skipIntroCheat = 0;
    bool _isBonusMatch = false;
    bool _isMirethalMatch = false;
    MatchMode _matchMode = MatchMode();
    MatchType _matchType = MatchType();

    // No aura, death or broken rune is left to be found.
    bool _isBoardSettled = true;
    // As the clients were told last.
    const PlayerState* _playerInControl = nullptr;
    int32_t _failuresSinceDecision = 0;

    Stopwatch _gameLengthStopwatch;
    // Since the result.
    Stopwatch _gameCompletionStopwatch;
    bool _hasWrittenReplayFilesAtEndOfGame = false;
    bool _disableAiDecisions = false;
    bool _disableAiAttacking = false;
    // By seat: the computer decides once.
    std::array<bool, 2> _giveAiDecision{};
};
