/*
 * Carries a match from its announcement to its end: it enters the match, keeps a connection to the
 * host and hands what arrives to the board. The announcement supplies address, secret and key, and
 * from then on FixedStep drives the work in a fixed order. Messages pass through _inbox, because
 * they may arrive before the scene has a board to take them. _phase decides whether steps are
 * taken at all, _rejectReason and the timers when to give up, and _isOver ends the reconnecting.
 */
#include "match/session/GameNetworkManager.h"

#include <algorithm>
#include <iterator>
#include <utility>

#include <sodium.h>

#include "base/Json.h"
#include "base/Lists.h"
#include "base/Log.h"
#include "base/Text.h"
#include "config/GameManager.h"
#include "engine/GameTime.h"
#include "engine/Scenes.h"
#include "engine/content/AssetCache.h"
#include "match/protocol/LoginData.h"
#include "match/protocol/LostConnection.h"
#include "match/protocol/PlayerService.pb.h"
#include "match/session/MatchFacts.h"
#include "services/core/PubSub.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Matching.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Rewards.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(GameNetworkManager) {}

namespace {

constexpr int64_t MostMsToConnect = SecondsToComeBack * 1000;
constexpr int64_t MsBetweenAttempts = 1000;
constexpr int64_t ResponseOverdueMs_ = 2000;
// Counts connections that were dropped with lost history. A history delivered in between sets the
// count back to zero, so only two such losses without a delivery interrupt the match.
constexpr int32_t MostLostHistories = 2;

// None unless the text is a whole key.
EncryptionKey ReadKey(const std::string& text) {
    ZAVOEncryption::Key key = {};
    size_t size = 0;
    const char* end = nullptr;
    bool isRead = sodium_base642bin(key.data(), key.size(), text.data(), text.size(), nullptr, &size, &end,
                                    sodium_base64_VARIANT_ORIGINAL) == 0;
    // Because an end pointer is passed, sodium_base642bin also succeeds when other characters
    // follow the key, and it succeeds for a key that is too short. Both are refused here.
    if (!isRead || size != key.size() || end != text.data() + text.size())
        return std::nullopt;
    return key;
}

// Null without services, so callers have to check before they read the nickname.
Ptr<AuthData> SignedOn() {
    auto services = ServicesManager::Instance();
    return services ? services->AuthData() : nullptr;
}

}  // namespace

void GameNetworkManager::OnRegistration() {
    PubSub::AddPushHandler("matchready", this, &GameNetworkManager::HandleMatchReady);
    PubSub::AddPushHandler("logged_in_elsewhere", this, &GameNetworkManager::HandleLoginElsewhere);
    // The match is announced in one scene and played in another, so the connection and the inbox
    // must outlive the change.
    Object().KeepOverSceneChanges();
    Scenes::OnActiveSceneChanged->Add(this, &GameNetworkManager::HandleNewScene);
}

// The services sign the player out.
void GameNetworkManager::HandleLoginElsewhere() {
    // FixedStep does nothing while frozen, so the connection is not renewed. A phase other than
    // Active stays, or a leave in progress would be lost.
    if (_phase == Phase::Active)
        _phase = Phase::Frozen;
    SetIsInMatch(false);
}

// Leaving ends only with the new scene: the old one might have stopped the match a second time.
void GameNetworkManager::HandleNewScene() {
    _nextScene = nullptr;
    if (_phase != Phase::Leaving || !IsOutsideOfMatch())
        return;
    _phase = Phase::Active;
    // The match ended while its scene was on the way. The dialog that would lead back went with the menus.
    if (Scenes::Active() == MatchScene)
        GoToMainScene();
}

// ---- Entering a match ----

void GameNetworkManager::HandleMatchReady(const std::string&, const std::string& data) {
    MatchReady matchReady;
    try {
        Json::ReadInto(matchReady, data);
    } catch (const Json::Error&) {
        // The text may hold a key, so it isn't logged.
        return Log::Warning("A matchready that cannot be read is ignored.");
    }
    ProcessMatchReady(matchReady);
}

void GameNetworkManager::ProcessMatchReady(const MatchReady& matchReady, bool spectate) {
    if (!MayEnter(matchReady, spectate ? matchReady.spectatorId : matchReady.requestId))
        return;
    ResetForMatch(matchReady, spectate);
    ReportMatchStart();
    // ResetForMatch has set the phase to Active, so the next FixedStep finds this reason in
    // HasFailed and gives the match up in the usual way.
    if (!_encryptionKey || _hostServer.empty()) {
        Log::Error("The announced match has no usable address or key, so it is given up.");
        _rejectReason = CcgRpc::REJECT_TIMEOUT;
        return;
    }
    SetIsInMatch(!spectate);
    // The first attempt is made before the scene is loaded. What the host sends meanwhile waits in
    // _inbox.
    AttemptConnection();
    // A watcher gets no rewards.
    if (auto rewards = ServicesManager::Instance()->Rewards)
        rewards->SetCurrentMatchIdForRewards(spectate ? "" : _matchId);
    LoadGameBoard();
}

bool GameNetworkManager::MayEnter(const MatchReady& matchReady, const std::string& secretKey) const {
    auto services = ServicesManager::Instance();
    if (!services || !services->Matching->IsExpected(matchReady)) {
        Log::Warning("Received matchready for a requestid we no longer or never had.");
        return false;
    }
    if (IsOutsideOfMatch())
        return true;
    Log::Info("Received matchready when already inside match (maybe from matching_refresh?)");
    // The comparison only decides about the warning. Inside a match an announcement is refused in
    // either case, or ResetForMatch would cut the running connection.
    if (!secretKey.empty() && secretKey != _secretKey)
        Log::Warning("Received matchready for a different match.");
    return false;
}

// This object outlives its matches, so whatever one match has set must be cleared here for the
// next. An _isOver left at true, for example, would keep KeepConnected from reconnecting and
// HasFailed from noticing the timeout.
void GameNetworkManager::ResetForMatch(const MatchReady& matchReady, bool spectate) {
    // Not through DropConnection, which would first take in the last messages of the old host and
    // admit its welcome.
    _tcpClient.reset();
    _sinceLastAttempt.Reset();
    _sinceFirstAttempt.Reset();
    _sinceDecision.Reset();
    _lostHistories = 0;
    _isOver = false;
    _inbox = {};
    _matchNetworkClient = nullptr;

    _localPlayerUid = PlayerUniqueId::GetInvalid();
    _isSpectating = spectate;
    _isDualSpectating = false;
    _currentGameserverVersion.clear();
    _rejectReason = CcgRpc::REJECT_NONE;
    _readyToShowPlaymat = false;
    _everConnected = false;
    _phase = Phase::Active;
    _exitAttempts = 0;
    _reconnectTested = false;

    _hostServer = matchReady.ip;
    _hostPort = matchReady.port;
    _secretKey = spectate ? matchReady.spectatorId : matchReady.requestId;
    _encryptionKey = ReadKey(matchReady.encryptionKeyBase64);
    _matchId = matchReady.matchId;
    _opponentMatchingAvatarName = matchReady.opponentAvatarName;
}

void GameNetworkManager::ReportMatchStart() const {
    SettingsManager& settings = *SettingsManager::Instance();
    // Comes before the check for a player, so the ending of the last match is cleared even when
    // nothing is logged.
    settings.GameCompletionType = SettingsData::EndGameType::None;
    ServicesManager& services = *ServicesManager::Instance();
    Ptr<AuthData> player = services.AuthData();
    if (!player)
        return;
    const Presence::State& state = services.Presence->GetState();
    services.Profile->LogMatchStart({.ouid = player->ouid,
                                     .username = player->nickname,
                                     .matchId = _matchId,
                                     .allowSpectators = settings.AllowSpectate(),
                                     .disallowSpectators = state.DisallowSpectators,
                                     .doNotDisturb = state.DoNotDisturb});
}

void GameNetworkManager::LoadGameBoard() {
    // The menus may still show who the opponent is, which leaves time to read the match's scene.
    ReadAhead(MatchScene);
    // The delegate is taken out before it is called, so it loads one board and has to be set again
    // for the next match.
    if (auto load = std::exchange(LoadGameBoardDelegate, nullptr))
        load();
    else
        Log::Error("Bad call to GameNetworkManager.LoadGameBoard");
}

// ---- The match ----

PlayerUniqueId GameNetworkManager::GetLocalPlayerNetId() const {
    if (!_localPlayerUid.IsValid())
        Log::Error(
            "GameNetworkManager.Instance.GetLocalPlayerNetId called before a match has started. The local player id is "
            "invalid at this point.");
    return _localPlayerUid;
}

// Everyone but the local player counts as the opponent. The answer means something only after a
// welcome has brought the local id; before that, the call logs an error.
PlayerControllerType GameNetworkManager::GetPlayerControllerType(PlayerUniqueId owner) const {
    return owner == GetLocalPlayerNetId() ? PlayerControllerType::Player : PlayerControllerType::Opponent;
}

// Before the welcome there is no match to miss, and after the end a lost line no longer matters.
// In between, an answer is overdue after more than 2000 ms, until a delivered history resets
// _sinceDecision.
bool GameNetworkManager::IsHavingConnectionIssues() const {
    if (!_localPlayerUid.IsValid() || _isOver)
        return false;
    return !IsConnected() || _tcpClient->IsHavingNetworkDifficulties() ||
           _sinceDecision.ElapsedMilliseconds() > ResponseOverdueMs_;
}

// Whatever ends the match is checked first. Messages are taken before they are delivered, so they
// can reach the board in the same step. A connection dropped by the heartbeat is noticed by
// KeepConnected in the next step.
void GameNetworkManager::FixedStep() {
    if (_phase != Phase::Active)
        return;
    if (HasFailed())
        return GiveUp();
    if (_lostHistories >= MostLostHistories)
        return InterruptMatch();
    // HideLoadingScreen sets _everConnected, so this happens once for each match.
    if (_readyToShowPlaymat && !_everConnected && !IsOutsideOfMatch())
        HideLoadingScreen();
    PlayReplay();
    StepLocalHost();
    KeepConnected();
    TakeMessages();
    DeliverMessages();
    SendHeartbeatToVerifyConnection();
}

// A rejection counts even after the end of the match. The timeout does not, because nothing tries
// to reconnect by then.
bool GameNetworkManager::HasFailed() const {
    return _rejectReason != CcgRpc::REJECT_NONE ||
           (!_isOver && _sinceFirstAttempt.ElapsedMilliseconds() > MostMsToConnect);
}

void GameNetworkManager::GiveUp() {
    // A player who only wanted to watch may have a match of their own to go back to.
    if (!_everConnected && !_isSpectating && SignedOn())
        ServicesManager::Instance()->Matching->DenyRejoin();
    StopMatch(_everConnected);
}

void GameNetworkManager::HideLoadingScreen() {
    // The pictures of the menus are still loaded, and not needed any more.
    AssetCache::UnloadUnused();
    LoadingScreenManager::UncoverScene();
    _everConnected = true;
}

// ---- The connection ----

void GameNetworkManager::KeepConnected() {
    // While ForceClientDisconnect is set, even a working connection is dropped, and the check
    // below keeps a new one from being made.
    if (!ForceClientDisconnect && _tcpClient && (_tcpClient->IsConnected() || _tcpClient->IsConnecting()))
        return;
    DropConnection();
    // Counted from the start of the last attempt. One that fails after 300 ms is repeated 700 ms
    // later, while a connection lost after five seconds is renewed in the same step.
    bool isTooEarly = _sinceLastAttempt.IsRunning() && _sinceLastAttempt.ElapsedMilliseconds() < MsBetweenAttempts;
    if (!ForceClientDisconnect && !IsOutsideOfMatch() && !isTooEarly && !_isOver)
        AttemptConnection();
}

// Beside the key there is little room, of which an emoji takes twelve bytes.
static LoginData WithFittingName(const std::string& secretKey, std::string_view name) {
    // A character takes at least one byte, so more characters than the block has bytes can never
    // fit. This first cut keeps the loop short for a very long name; the loop then drops one
    // character at a time and stops at an empty name.
    LoginData login{secretKey, std::string(Text::First(name, sizeof(LoginBlock)))};
    while (!login.userName.empty() && !FitsLoginBlock(login))
        login.userName = Text::First(login.userName, Text::Length(login.userName) - 1);
    return login;
}

void GameNetworkManager::AttemptConnection() {
    Ptr<AuthData> player = SignedOn();
    _tcpClient.emplace(_hostServer, _hostPort, WithFittingName(_secretKey, player ? player->nickname : ""),
                       _encryptionKey);
    _sinceLastAttempt.Restart();
    // Unlike the line above, this doesn't begin anew with each attempt: the time runs on over
    // failed attempts until a message arrives, and HasFailed compares it with MostMsToConnect.
    _sinceFirstAttempt.Start();
}

// What arrived last may be the end of the match.
void GameNetworkManager::DropConnection() {
    TakeMessages();
    if (_tcpClient && _tcpClient->HasLostHistory())
        _lostHistories++;
    _tcpClient.reset();
}

void GameNetworkManager::SendHeartbeatToVerifyConnection() {
    // The heartbeat is sent within this condition. The method goes on only when one was due and
    // could not be written.
    if (!_tcpClient || !_tcpClient->ReadyToSendHeartbeat() ||
        _tcpClient->WriteMessage(MatchMessageType::Heartbeat, CcgRpc::Heartbeat()))
        return;
    Log::Warning("failed to send heartbeat");
    DropConnection();
}

void GameNetworkManager::ForceReconnect(bool dumpMessages) {
    // Works once for each match, until ResetForMatch clears the flag. Messages the client still
    // holds are not taken, and KeepConnected makes the next connection.
    if (std::exchange(_reconnectTested, true))
        return;
    Log::Error("Force Reconnect");
    _tcpClient.reset();
    if (dumpMessages)
        _inbox = {};
}

// ---- What arrives ----

// A message waits until the board is loaded. Meanwhile it holds the moments at which its times run out, counted from
// when the first one came.
static void ShiftTimes(CcgRpc::HistoryQueue& history, double seconds) {
    for (CcgRpc::HistoryItem& item : *history.mutable_queue()) {
        const int32_t remaining = item.time_remaining_milliseconds_update();
        // A time of zero or less is left alone. One that has run out stops at zero: 5000 ms
        // shifted by minus seven seconds gives 0, not -2000.
        if (remaining > 0)
            item.set_time_remaining_milliseconds_update(std::max(0, remaining + static_cast<int32_t>(seconds * 1000)));
    }
}

void GameNetworkManager::TakeMessages() {
    if (!_tcpClient)
        return;
    PlayerInbox arrived;
    _tcpClient->ExtractMessagesFromNetworkStream(arrived);
    // Any answer of the host, even a rejection, stops the count towards the timeout.
    if (!arrived.InitMessages.empty() || !arrived.HistoryMessages.empty())
        _sinceFirstAttempt.Reset();
    for (const auto& welcome : arrived.InitMessages)
        Admit(welcome);
    // Must come before the new histories are moved in, while an empty inbox still shows that they
    // are the first to wait. Say a history with 20000 ms left comes three seconds after the first:
    // it is stored with 23000. Delivered ten seconds after the first, it has 13000 left, which is
    // right after a wait of seven.
    if (_inbox.HistoryMessages.empty())
        _historyWaitsSince = GameTime::UnscaledNow();
    for (const auto& history : arrived.HistoryMessages)
        ShiftTimes(*history, GameTime::UnscaledNow() - _historyWaitsSince);
    std::ranges::move(arrived.HistoryMessages, std::back_inserter(_inbox.HistoryMessages));
}

void GameNetworkManager::Admit(const std::shared_ptr<CcgRpc::InitClient>& welcome) {
    _currentGameserverVersion = welcome->gameserver_version();
    // A refused welcome doesn't reach the inbox. Its reason makes HasFailed true in the next step.
    if (welcome->reject_reason() != CcgRpc::REJECT_NONE) {
        // An attempt from before the end was heard may come too late, and nobody needs the host any more.
        if (!_isOver || welcome->reject_reason() != CcgRpc::REJECT_TIMEOUT)
            _rejectReason = welcome->reject_reason();
        return;
    }
    _localPlayerUid = PlayerUniqueId(welcome->player_instance_id());
    _matchType =
        welcome->has_retry_info() ? static_cast<MatchType>(welcome->retry_info().match_type()) : MatchType::Multi;
    // The host's word replaces what the announcement had set.
    _isSpectating = welcome->is_spectating();
    _isDualSpectating = welcome->is_dual_spectating();
    // Read before Remember is called, so that a concession can put the player's wish back whatever
    // Remember has stored.
    const bool wantsRetry = SettingsManager::Instance()->LastRetryMatchRequestData->IsRetryRequested;
    MatchFacts::Remember(*welcome);
    // The line may have been away when the player gave up, perhaps to play the match again.
    if (IsConcedingMatch()) {
        SettingsManager::Instance()->LastRetryMatchRequestData->IsRetryRequested = wantsRetry;
        SendConcession();
    }
    _inbox.InitMessages.push_back(welcome);
}

static bool EndsTheMatch(const CcgRpc::HistoryQueue& history) {
    return Lists::Contains(history.queue(), CcgRpc::EVENT_GAME_END, &CcgRpc::HistoryItem::type);
}

// The board can take messages once its object exists and somebody listens to OnBoardHistory. The
// object is searched for by name only until it is found.
bool GameNetworkManager::FindBoard() {
    if (!_matchNetworkClient) {
        if (auto object = SceneObject::Find("MatchNetworkClient"))
            _matchNetworkClient = object->GetComponent<MatchNetworkClient>();
    }
    return _matchNetworkClient && _matchNetworkClient->OnBoardHistory.HasHandlers();
}

void GameNetworkManager::DeliverMessages() {
    if (_rejectReason != CcgRpc::REJECT_NONE || (_inbox.InitMessages.empty() && _inbox.HistoryMessages.empty()) ||
        !FindBoard())
        return;
    // Reconnecting while the scene loads may gather several welcomes. Only the first is used, and
    // it goes ahead of the histories so that the scenario is known before they play.
    if (auto welcomes = std::exchange(_inbox.InitMessages, {}); !welcomes.empty()) {
        if (auto presence = ServicesManager::Instance()->Presence) {
            presence->SetPresence(MatchFacts::FindPresence(*welcomes.front()));
            presence->SetMatchId(_matchId);
        }
        _matchNetworkClient->OnScenarioId(welcomes.front()->scenario_id());
    }
    auto history = std::exchange(_inbox.HistoryMessages, {});
    if (history.empty())
        return;
    _sinceDecision.Reset();
    _lostHistories = 0;
    for (const auto& queue : history) {
        // Once true it stays true, whatever the later queues hold.
        _isOver |= EndsTheMatch(*queue);
        ShiftTimes(*queue, _historyWaitsSince - GameTime::UnscaledNow());
        _matchNetworkClient->AddHistoryQueue(queue);
    }
}

// ---- For developers ----

int32_t GameNetworkManager::DebugScenarioId() {
    int32_t usual = UniqueResourceId::FromName("Default").Id;
    // The default is taken only while no scenario is chosen and the config knows it. Otherwise the
    // invalid id may be returned.
    if (_debugScenarioId == UniqueResourceId::InvalidResourceId_ && GameManager::Instance().FindScenario(usual))
        _debugScenarioId = usual;
    return _debugScenarioId;
}

void GameNetworkManager::PlayReplay() {
    // The replay stays in ReplayHistory until there is a board, and is then taken out so that it
    // plays once.
    if (!ReplayHistory || !FindBoard())
        return;
    auto replay = std::exchange(ReplayHistory, nullptr);
    for (const CcgRpc::HistoryItem& item : replay->queue()) {
        // The first item with an acting player decides from whose side the replay is seen. If
        // there is none, the local id stays as it was.
        if (item.acting_player_instance_id() != 0) {
            _localPlayerUid = PlayerUniqueId(item.acting_player_instance_id());
            break;
        }
    }
    _matchNetworkClient->AddHistoryQueue(replay);
}
