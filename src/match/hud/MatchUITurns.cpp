/*
 * Drives the end-turn button, the mulligan and turn clocks, and the turn banner. Times arrive
 * through the setters; EachFrame then moves the clocks on and hands the result to the mulligan
 * controller or to the panel of the side that has to decide. Both sides share _turnClock:
 * _localTurnTimerTicking tells whose time it holds and _isPlayerTurn what the last SetIsPlayerTurn
 * said, and the two can differ for a while. The turn clock does not advance in EachFrame until the
 * first SetIsPlayerTurn has set _gameStarted.
 */
#include <cmath>

#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "engine/GameTime.h"
#include "match/board/BoardState.h"
#include "match/board/CommandStates.h"
#include "match/hud/MatchUI.h"
#include "match/hud/WatcherTexts.h"
#include "match/hud/mulligan/MulliganController.h"
#include "match/hud/players/PlayerInfoPanel.h"
#include "match/session/GameNetworkManager.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/neighbours/DeveloperTools.h"
#include "ui/windows/PassingNotices.h"

static EndTurnButtonState EndTurnLookFor(const CommandStates& commands) {
    // Without commands of a main phase the host is asking a question, which has to be answered before the turn can end.
    if (!HasMainPhaseCommands(commands))
        return EndTurnButtonState::EndTurnButton_Disabled;
    // A single command that fails this test keeps the button in its enabled look. An empty list
    // would count as done, since all_of holds when there are no elements.
    bool isDone = std::ranges::all_of(
        commands, [](const auto& command) { return Has(command, CardCommand::EndTurn | CardCommand::UseRing); });
    return isDone ? EndTurnButtonState::EndTurnButton_NoMoreMoves : EndTurnButtonState::EndTurnButton_Enabled;
}

void MatchUI::ListenToTurns() {
    _endTurn->Initialize();
    _endTurn->OnPressed.Add(this, [this] { OnEndTurnPressed(); });
    // Each time commands are shown, the button's look is worked out anew from the whole list. A
    // list without main phase commands darkens the button and does not begin a main phase.
    _boardState->Highlights.OnCommandsShown.Add(this, [this](const CcgRpc::CardCommandList& commands) {
        SetEndTurnButtonState(EndTurnLookFor(commands.valid_commands()));
        if (HasMainPhaseCommands(commands.valid_commands()))
            _endTurn->BeginMainPhase();
    });
}

void MatchUI::SetEndTurnButtonState(EndTurnButtonState newState) {
    // Whether the player can act is asked at the moment of the call, so a later change there needs
    // another call to reach the button.
    _endTurn->SetState(newState, _boardState->CommandOffer.CanPlayerTakeAction());
}

// --- Clocks ---

void MatchUI::SetIsPlayerTurn(bool isPlayerTurn) {
    _isPlayerTurn = isPlayerTurn;
    // The host's clock has run on while the board was built.
    if (!std::exchange(_gameStarted, true))
        _turnClock.Passed = GameTime::Now() - _turnClock.SetAt;
    // The middle case is a decision of the opponent within the local player's own turn:
    // isPlayerTurn is false while the board still counts the turn as the local player's.
    _endTurn->SetWaitingKey(isPlayerTurn                        ? "hud.endTurn"
                            : _boardState->IsLocalPlayersTurn() ? "hud.opponentDecides"
                                                                : "hud.opponentsTurn");
    if (GameNetworkManager::Instance()->IsSpectating())
        _endTurn->SetWaitingCaption(WatcherTexts::WhoActsInShort(
            *_boardState, isPlayerTurn ? PlayerControllerType::Player : PlayerControllerType::Opponent));
}

void MatchUI::SetTurnTimeLength(PlayerControllerType side, float time, float initialTimeAllowed) {
    // Replaces the whole clock, so nothing of the time already passed is carried over. SetAt lets
    // the first SetIsPlayerTurn catch up: set at 100 and started at 108, the clock begins with 8
    // seconds passed.
    _turnClock = {.Length = time, .InitialTimeAllowed = initialTimeAllowed, .SetAt = GameTime::Now()};
    _localTurnTimerTicking = side == PlayerControllerType::Player;
    // Only one clock runs; the other side's timer would stand still and go on ticking.
    ResetTurnTimer(_localTurnTimerTicking ? PlayerControllerType::Opponent : PlayerControllerType::Player);
    DeveloperTools::Get().SetTurnTimeLength(_localTurnTimerTicking, time, initialTimeAllowed);
}

void MatchUI::SetMulliganTimeLength(float time, float initialTimeAllowed) {
    Log::Info(Format("MatchUI.SetMulliganTimeLength() time:{0}, initialTimeAllowed:{1}, Time.time:{2}", time,
                     initialTimeAllowed, GameTime::Now()));
    // Counts from a moment on the game's clock instead of adding up frames, because the HUD gets no frames during the
    // intro.
    const float now = GameTime::Now();
    // Length is a moment here, not a duration. With 30 seconds given at 50, it becomes 80; at 65
    // EachFrame sets Passed to 65, which leaves 15. The controller is given the same moment, and
    // if it is not there yet, the clock still keeps it.
    _mulliganClock = {.Length = now + time, .InitialTimeAllowed = initialTimeAllowed, .Passed = now};
    if (MulliganController)
        MulliganController->SetMulliganTimeLength(_mulliganClock.Length, initialTimeAllowed);
}

void MatchUI::ResetTurnTimer(PlayerControllerType side) {
    FindPlayerInfoPanel(side)->SetEndTurnTimerPercent(1, 0);
}

void MatchUI::ResetAllTurnTimers() {
    for (PlayerControllerType side : BothPlayers)
        ResetTurnTimer(side);
}

float MatchUI::GetTurnTimingRemaining(PlayerControllerType side) const {
    const bool localPlayer = side == PlayerControllerType::Player;
    // If the turn is not the player's, asking for the player gives -1. If it is the player's but
    // the clock holds the opponent's time, asking for the player gives 0.
    if (localPlayer != _isPlayerTurn)
        return -1;
    return localPlayer == _localTurnTimerTicking ? _turnClock.Remaining() : 0;
}

void MatchUI::UpdateTurnCount(PlayerControllerType ownerType, int32_t count) {
    // A negative count is shown as 0.
    FindPlayerInfoPanel(ownerType)->SetTurnCount(ownerType, std::max(0, count));
}

void MatchUI::EachFrame() {
    _mulliganClock.Passed = GameTime::Now();
    // Stands before the test of _gameStarted, because the mulligan's clock has to run before the
    // first turn.
    if (MulliganController && !MulliganController->IsPhaseEnded())
        MulliganController->Update(_mulliganClock.Passed);
    if (!_gameStarted)
        return;
    auto session = GameNetworkManager::Instance();
    SetConnectionIssueActive(session && session->IsHavingConnectionIssues());

    // The host tells the time of the player's turn while the board still shows the end of the opponent's.
    if (!_localTurnTimerTicking || _isPlayerTurn || _turnClock.IsForAnswer()) {
        _turnClock.Passed += GameTime::Delta();
        PlayerInfoPanel& panel = _localTurnTimerTicking ? *_myInfoPanel : *_urInfoPanel;
        // Has to be read before the panel is updated. Comparing it with the state afterwards finds
        // the one frame in which the timer appears, so the notice is not repeated while the timer
        // stays visible.
        const bool wasShown = panel.IsEndTurnTimerShown();
        panel.SetEndTurnTimerPercent(_turnClock.Percent(), _turnClock.Remaining());
        const bool isOwn = _localTurnTimerTicking && session && !session->IsSpectating();
        if (isOwn && !wasShown && panel.IsEndTurnTimerShown()) {
            PassingNotices::Instance()->TellIfCovered(
                Object(), Localized("brisel.match.mulligan.warning.prompt", std::lround(_turnClock.Remaining())));
        }
    }
}

void MatchUI::SetConnectionIssueActive(bool isCutOff) {
    // Without a connection nothing can be played. Once it is back, the new glows also light the button again.
    if (!ConnectionIssueIcon || ConnectionIssueIcon->IsActiveSelf() == isCutOff)
        return;
    // The icon's own active state serves as the memory of the last known connection, so the steps
    // from here on run only when it changes, not on each frame.
    ConnectionIssueIcon->SetActive(isCutOff);
    _boardState->Highlights.MarkHighlightsDirty();
    if (isCutOff)
        _endTurn->Block();
}

// --- The banner ---

void MatchUI::ShowPlayerTurnWidget() {
    if (!GameNetworkManager::Instance()->IsSpectating())
        return Announce("brisel.match.prompt.yourTurn");
    // A watcher's banner names the player, so it takes a finished text instead of a key. This path
    // leaves out the notice that Announce gives.
    _playerTurnWidgetText->SetLocalizedText(
        WatcherTexts::About(*_boardState, PlayerControllerType::Player, "hud.playersTurn"));
    ShowPlayerTurnWidgetWithAudio();
}

void MatchUI::ShowPlayerTurnWidgetFirstTurn(bool isPlayerFirst) {
    Announce(isPlayerFirst ? "brisel.match.prompt.youGoFirst" : "brisel.match.prompt.opponentGoesFirst");
}

void MatchUI::ShowPlayerTurnWidgetProphecy() {
    Announce("playmat.prompts.foretold");
}

void MatchUI::Announce(const char* key) {
    // The text has to be set before the banner is played, which shows whatever was set last.
    _playerTurnWidgetText->SetKey(key);
    PassingNotices::Instance()->TellIfCovered(Object(), Localized(key));
    ShowPlayerTurnWidgetWithAudio();
}

void MatchUI::ShowPlayerTurnWidgetWithAudio() {
    AudioPlaybackManager::PlayFxSfxAudio("ui_banner", 0);
    AnimationUtils::PlayStandardInAnimation(*_playerTurnWidget);
}

void MatchUI::HidePlayerTurnWidget() {
    AnimationUtils::PlayStandardOutAnimation(*_playerTurnWidget);
}
