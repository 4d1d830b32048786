#include "match/hud/mulligan/MulliganController.h"

#include "base/Format.h"
#include "base/Log.h"
#include "cards/Card3D.h"
#include "cards/MatchCardPool.h"
#include "engine/GameTime.h"
#include "engine/motion/Tween.h"
#include "match/board/BoardState.h"
#include "match/board/MatchIntroSettings.h"
#include "match/hud/WatcherTexts.h"
#include "match/hud/mulligan/MulliganCardController.h"
#include "match/hud/mulligan/MulliganWin.h"
#include "match/session/GameNetworkManager.h"
#include "ui/PlatformUtils.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(MulliganController) {}

void MulliganController::Initialize(Ref<MulliganWin> window, Ref<MulliganCardController> stage) {
    _window = window;
    _stage = stage;
    _window->OnConfirmPressed.Add(this, &MulliganController::OnMulliganConfirmed);
    _window->OnCancelPressed.Add(this, &MulliganController::OnMulliganRejected);
    _window->OnMinimizeChange.Add(this, &MulliganController::HandleOnMinimize);
    _window->Object().SetActive(false);
}

void MulliganController::SetMulliganTimeLength(float time, float initialTimeAllowed) {
    _playerMulliganTimeLength = time;
    _playerMulliganTimeAllowed = initialTimeAllowed;
    Log::Info(
        Format("The opening hand is to be answered by {0:0.0}, {1:0.0} seconds after it was offered; now it is "
               "{2:0.0}.",
               time, initialTimeAllowed, GameTime::Now()));
}

void MulliganController::Update(float accTime) {
    if (!_window->Object().IsActive() || _playerMulliganTimeAllowed <= 0)
        return;
    const auto remaining = static_cast<int32_t>(_playerMulliganTimeLength - accTime);
    if (std::exchange(_lastTimeRemaining, remaining) == remaining)
        return;
    Log::Info(Format("{0} seconds are left for the opening hand.", remaining));
    _window->ShowTimeRemaining(remaining);
}

// ---- The player's part ----

void MulliganController::ToggleMulliganCard(Ref<Card3D> card) {
    // While the hand is dealt again the HUD is away, and a mark would vanish but count.
    if (GameNetworkManager::Instance()->IsSpectating() || _commandSent || !Object().IsActive())
        return;
    if (!card)
        return Log::Warning("Cannot toggle mulligan card. Card argument is null");
    if (_stage->GetCardIndex(card->NetUid()) < 0)
        return Log::Warning("Cannot toggle mulligan card. Card is not valid for mulligan");

    const bool isMarked = std::erase(MulliganCardInstanceIds, card->NetUid()) == 0;
    if (isMarked)
        MulliganCardInstanceIds.push_back(card->NetUid());
    _stage->SetSlashActive(card->NetUid(), isMarked);
    MulliganFocusCard(SettingsManager::Instance()->UseTouchInput() ? nullptr : card);
    // The host hears of each mark, because the last ones count when the time runs out.
    GameNetworkManager::Instance()->SendMulliganDecision(MulliganCardInstanceIds);
    RefreshButtons();
}

void MulliganController::MulliganFocusCard(Ref<Card3D> card) {
    if (!_commandSent && !_isEnded)
        _stage->SetFocusCard(card);
}

void MulliganController::MulliganFocusNone() {
    MulliganFocusCard(nullptr);
}

void MulliganController::OnMulliganConfirmed() {
    HandleOnMinimize(false);
    SendMarkedCards();
}

void MulliganController::MakeRoomFor(std::optional<Rect> hangers) {
    if (!_isOnStage)
        hangers.reset();
    _window->MakeRoomFor(hangers);
    // On phones the boxes stand beside the enlarged card, and cover the other ones.
    _stage->SetVeil(hangers && PlatformUtils::IsMobileLayout());
}

void MulliganController::SendMarkedCards() {
    _window->ToggleVisible(false);
    _stage->SetAllSlashActive(false);
    if (!std::exchange(_commandSent, true) && !GameNetworkManager::Instance()->IsSpectating())
        GameNetworkManager::Instance()->CommitMulligan(MulliganCardInstanceIds);
}

bool MulliganController::IsMinimized() const {
    return _window->IsMinimized();
}

void MulliganController::HandleOnMinimize(bool minimize) {
    if (minimize && _commandSent)
        return;
    RefreshButtons();
    MoveStage(minimize);
}

void MulliganController::MoveStage(bool isAside) {
    using enum MulliganVisualState;
    _leaving.Stop();
    if (!isAside)
        _isOnStage = true;
    else if (Object().IsActive())
        _leaving = StartRoutine(LeaveStage());
    if (PlatformUtils::IsMobileLayout())
        _stage->TriggerState(isAside ? Minimize_Mobile : Maximize_Mobile);
    else
        _stage->TriggerState(isAside ? Minimize : Maximize);
}

// The HUD returns when no card is in its way any more.
Routine MulliganController::LeaveStage() {
    constexpr float SecondsToHand = 0.4f;
    co_await WaitSeconds(SecondsToHand);
    _isOnStage = false;
}

void MulliganController::RefreshButtons() {
    _window->UpdateUi(!MulliganCardInstanceIds.empty());
}

// ---- The host's part ----

void MulliganController::OnMulliganStart(BoardState& board, const std::vector<Ref<Card3D>>& cards, bool isPlayerFirst) {
    _board = &board;
    _isStarted = true;
    MulliganCardInstanceIds.clear();
    _stage->SetCards(board, cards);
    // Who is dealt the hand again after a lost connection may have answered for the old cards meanwhile.
    if (!_commandSent)
        _window->ToggleVisible(true);
    if (!std::exchange(board.MulliganIntroPlayed, true))
        _stage->TriggerState(MulliganVisualState::Intro);
    // A lost connection may have put the HUD away before it noted that the cards were put aside.
    _isOnStage = !IsMinimized();
    _window->SetHeader(isPlayerFirst ? "brisel.match.prompt.youGoFirst" : "brisel.match.prompt.opponentGoesFirst");
    if (GameNetworkManager::Instance()->IsSpectating())
        _window->SetWhoChooses(WatcherTexts::WhoChooses(board, PlayerControllerType::Player));
    RefreshButtons();
}

void MulliganController::OnCommandListUpdated() {
    if (!_isStarted || _isEnded || !std::exchange(_commandSent, false))
        return;
    MulliganCardInstanceIds.clear();
    RefreshButtons();
    _window->ToggleVisible(true);
}

Routine MulliganController::OnMulliganResponseReceived(std::vector<CardNetUid> discardCardUids) {
    // A player whose time has run out was answered for by the host, and must send nothing more.
    _commandSent = true;
    OnMulliganConfirmed();
    _stage->SetAllCardsAnimating(true);

    std::vector<Ref<Card3D>> returned;
    for (CardNetUid uid : discardCardUids) {
        Ref<Card3D> card = _board ? _board->RemoveAndGetCard(uid.Id) : nullptr;
        if (!card)
            continue;
        _board->IntroSettings->CardsForRedraw.push_back(_stage->GetCardIndex(uid));
        std::erase(_board->IntroSettings->CardsForMulligan, card);
        returned.push_back(card);
    }

    co_await WaitUntil([this] { return !AreMulliganAnimationsRunning(); });
    // The host names the cards that go back. What was marked at the last moment may have come too late for it.
    _stage->DiscardCards(discardCardUids);
    co_await WaitSeconds(2);
    for (const Ref<Card3D>& card : returned) {
        _stage->RemoveCard(card);
        _board->MatchCardPool->ReturnCard(card);
    }
}

void MulliganController::RedrawCard(Ref<Card3D> card, int32_t index) {
    _stage->RedrawCard(card, index);
}

void MulliganController::OnMulliganPhaseComplete() {
    _window->ToggleVisible(false);
    _stage->DetachCards();
    _isEnded = true;
    _isOnStage = false;
}

void MulliganController::ClearMulliganCards() {
    _stage->ClearAllCards();
    MulliganCardInstanceIds.clear();
    // An answer would keep a hand that can't be seen.
    _window->ToggleVisible(false);
}

bool MulliganController::AreMulliganAnimationsRunning() const {
    return !_stage->IsInDefaultState();
}
