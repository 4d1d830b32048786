#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "base/Stopwatch.h"
#include "config/ResourceIds.h"
#include "config/match/MatchIds.h"
#include "config/match/MatchMode.h"
#include "engine/Singleton.h"
#include "engine/content/AssetLoader.h"
#include "match/protocol/Messages.h"
#include "match/protocol/TcpNetworkClient.h"
#include "match/session/MatchNetworkClient.h"
#include "match/session/PlayerControllerType.h"

class Simulation;
class TcpNetworkServer;
struct MatchReady;

// The player's session in a match: enters the match that the backend announces, keeps the connection to its host alive,
// hands what arrives to the match's screen, and sends what the player does. It lives as long as the client.
class GameNetworkManager : public Singleton<GameNetworkManager> {
    DESCRIBED(GameNetworkManager, Component)

public:
    static constexpr const char* MatchScene = "QRGameBoard";

    // ---- Entering a match: GameNetworkManager.cpp ----

    // Enters the match, but only if it belongs to the current request.
    void ProcessMatchReady(const MatchReady& matchReady, bool spectate = false);
    // Leads from the menus to the match's scene, once. Whoever owns the menus installs it for each match.
    std::function<void()> LoadGameBoardDelegate;
    void LoadGameBoard();

    // ---- The match ----

    bool IsOutsideOfMatch() const { return _hostServer.empty(); }
    // From the match's first message on; invalid before, which is an error.
    PlayerUniqueId GetLocalPlayerNetId() const;
    PlayerControllerType GetPlayerControllerType(PlayerUniqueId owner) const;
    bool IsSpectating() const { return _isSpectating; }
    // Sees the cards of both players.
    bool IsDualSpectating() const { return _isDualSpectating; }
    const std::string& MatchId() const { return _matchId; }
    // Both are empty until they are known.
    const std::string& OpponentMatchingAvatarName() const { return _opponentMatchingAvatarName; }
    const std::string& CurrentGameserverVersion() const { return _currentGameserverVersion; }

    bool IsHavingConnectionIssues() const;
    // The board can be seen, so the loading screen may go.
    void OnReadyToShowPlaymat() { _readyToShowPlaymat = true; }

    // ---- Leaving it: GameNetworkManagerLeaving.cpp ----

    // While the board still shows the end: reads the menus.
    void PrepareToLeave();
    // Goes back to the menus. Does nothing while the match is being left.
    void StopMatch(bool dueToNetworkIssues = false);
    // After network trouble: offers to start the client anew, so that it may rejoin.
    void InterruptMatch() { StopMatch(true); }
    // True once after a match that the player has not left: the connection was lost, or the client was closed.
    static bool TakeInterruption();
    // The player who was watched does not want that any more.
    void KickFromMatch();
    // Throws: scenes have names, not ids.
    [[noreturn]] static void LoadScene(int32_t id);
    // What was looked up to show the match is not needed after it. The board puts its function here when it has looked
    // something up.
    inline static void (*ClearSequenceData)() = [] {};

    // ---- What the player does: GameNetworkManagerDecisions.cpp ----
    // Each answers a command list by its id. Without a connection it is dropped: the host offers the list again when
    // the player is back.

    void PlayCard(int32_t listUid, CardNetUid card, int32_t laneIndex, int32_t positionIndex);
    void PlayCardOnLane(int32_t listUid, CardNetUid card, CcgRpc::BoardLaneTarget lane);
    void PlayCardToHand(int32_t listUid, CardNetUid card);
    void PlayCardWithTarget(int32_t listUid, CardNetUid card, CardNetUid target, int32_t laneIndex,
                            int32_t positionIndex);
    void PlayCardWithDiscard(int32_t listUid, CardNetUid card, CardNetUid discard, int32_t laneIndex,
                             int32_t positionIndex);
    void PlayInstantCardWithTarget(int32_t listUid, CardNetUid card, CardNetUid target);
    void PlayInstantCardNoTarget(int32_t listUid, CardNetUid card);
    void PlayEquipCard(int32_t listUid, CardNetUid item, CardNetUid creature);
    void PlayEquipCardWithTarget(int32_t listUid, CardNetUid item, CardNetUid creature, CardNetUid target);
    void BetrayChoice(int32_t listUid, CardNetUid card, CardNetUid sacrifice);
    void BetrayDecline(int32_t listUid, CardNetUid card);
    void ActivateAbilityOnLane(int32_t listUid, CardNetUid card, CcgRpc::BoardLaneTarget lane);
    void ActivateAbilityWithTarget(int32_t listUid, CardNetUid card, CardNetUid target);
    void ActivateAbilityNoTarget(int32_t listUid, CardNetUid card);
    void AttackCard(int32_t listUid, CardNetUid attacker, CardNetUid target);
    void EndTurn(int32_t listUid);
    void DeclineDecision(int32_t listUid);
    void UseRing(int32_t listUid);
    void CustomChoice(int32_t listUid, int32_t choiceIndex);
    void SendMulliganDecision(const std::vector<CardNetUid>& cards, bool isFinal = false);
    // Ends the player's mulligan.
    void CommitMulligan(const std::vector<CardNetUid>& cards) { SendMulliganDecision(cards, true); }
    void SendDecision(const CcgRpc::Decision& decision);

    // Concedes. When the host does not react to several requests, the match ends on this device.
    void PlayerExitGameRequested();
    bool IsConcedingMatch() const { return _exitAttempts > 0; }
    // Without names all of them. The reason is for the host's log.
    void KickSpectators(const std::vector<std::string>& userNames, const std::string& reason);
    // The player can see the command list; the time to think begins.
    void NotifyControlStarted(int32_t listUid);
    void SendInterrupt(const CcgRpc::Interrupt& interrupt);
    // What the pointer does, for the opponent and for those who watch.
    void SendInputVisualization(const CcgRpc::InputVisualization& input, bool hasSpectators);

    // ---- For developers ----

    bool IsHostingMatch() const { return _simulation != nullptr; }
    // Against the computer, with the host inside this client: GameNetworkManagerLocalMatch.cpp.
    struct LocalMatch {
        bool SkipIntro = false;
        bool DisableAi = false;
        bool ShowAll = false;
    };
    void StartSinglePlayerMatch(LocalMatch options);
    void SendCheat(const CcgCheat::CheatRequest& cheat);
    // No connection as long as it is set.
    bool ForceClientDisconnect = false;
    // Once in each match.
    void ForceReconnect(bool dumpMessages);
    // The scenario of matches on this device: "Default" until another one is chosen. 0 when content has none.
    int32_t DebugScenarioId();
    void SetDebugScenarioId(int32_t scenarioId) { _debugScenarioId = scenarioId; }
    // A match from a file: played once there is a board.
    MatchNetworkClient::History ReplayHistory;

private:
    // Only an active session touches its connection. A frozen one can still be stopped.
    enum class Phase { Active, Frozen, Leaving };

    // ---- GameNetworkManager.cpp ----

    static void SetIsInMatch(bool isInMatch);
    void OnRegistration() override;
    void HandleMatchReady(const std::string& type, const std::string& data);
    void HandleLoginElsewhere();
    void HandleNewScene();
    bool MayEnter(const MatchReady& matchReady, const std::string& secretKey) const;
    void ResetForMatch(const MatchReady& matchReady, bool spectate);
    void ReportMatchStart() const;

    void FixedStep() override;
    bool HasFailed() const;
    void GiveUp();
    void HideLoadingScreen();

    void KeepConnected();
    void AttemptConnection();
    void DropConnection();
    void SendHeartbeatToVerifyConnection();

    void TakeMessages();
    void Admit(const std::shared_ptr<CcgRpc::InitClient>& welcome);
    bool FindBoard();
    void DeliverMessages();
    void PlayReplay();

    // ---- GameNetworkManagerLeaving.cpp ----

    void OfferReconnection();
    void ShowRejection();
    void ShowPopup(const char* title, const char* text, const char* button, std::function<void()> whenHidden) const;
    void EndConnectionToServer();
    void GoToMainScene();
    // Reads the files of a scene before it is opened, unless memory is short.
    void ReadAhead(const char* scene);

    // ---- GameNetworkManagerLocalMatch.cpp ----
    void StartTcpServer();
    void StepLocalHost();
    void StopLocalHost();

    // ---- GameNetworkManagerDecisions.cpp ----

    bool IsConnected() const { return _tcpClient && _tcpClient->IsConnected(); }
    void SendConcession();

    // The host; empty outside of a match.
    std::string _hostServer;
    int32_t _hostPort = 0;
    // What lets this client in; never logged.
    std::string _secretKey;
    EncryptionKey _encryptionKey;
    std::string _matchId;
    std::string _opponentMatchingAvatarName;

    // As the host's welcome tells.
    PlayerUniqueId _localPlayerUid;
    MatchType _matchType = MatchType::Solo;
    bool _isSpectating = false;
    bool _isDualSpectating = false;
    std::string _currentGameserverVersion;
    CcgRpc::RejectReason _rejectReason = {};

    // Read while the present one still shows something.
    Ptr<AssetLoad> _nextScene;
    std::optional<TcpNetworkClient> _tcpClient;
    Stopwatch _sinceLastAttempt;
    // Runs until a message arrives.
    Stopwatch _sinceFirstAttempt;
    // Runs until history arrives.
    Stopwatch _sinceDecision;
    // Connections that ended with unreadable history, one after another.
    int32_t _lostHistories = 0;

    // What the board does not have yet.
    PlayerInbox _inbox;
    double _historyWaitsSince = 0;
    Ref<MatchNetworkClient> _matchNetworkClient;

    bool _readyToShowPlaymat = false;
    // The player has seen the board.
    bool _everConnected = false;
    // The board has been told the end, and nobody needs the host any more.
    bool _isOver = false;
    Phase _phase = Phase::Active;
    int32_t _exitAttempts = 0;
    int32_t _debugScenarioId = UniqueResourceId::InvalidResourceId_;
    bool _reconnectTested = false;
    // Both are there only in a match on this device.
    std::shared_ptr<TcpNetworkServer> _tcpServer;
    std::shared_ptr<Simulation> _simulation;
};
