/*
 * Leads the player through one arena run. EnterScreen is the hub: it resets the table and makes
 * sure that the arena service has fresh data, and OnFreshArenaDataReady then shows the purchase
 * window, the class choice, the draft, the table or the end, by the phase of the run. Paying,
 * choosing a class and finishing the draft all come back to EnterScreen, so the run held by the
 * service decides what follows. Waiting happens in routines, which Disabled and StartExiting stop.
 * Several handlers check IsCurrent, since their events can outlast the visit.
 */
#include "modes/arena/ArenaState.h"

#include "audio/ArenaVOManager.h"
#include "audio/AudioPlaybackManager.h"
#include "base/Format.h"
#include "base/Log.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "engine/draw/Camera.h"
#include "engine/motion/Animator.h"
#include "engine/motion/Tween.h"
#include "menu/StateMachine.h"
#include "modes/arena/ArenaDeck.h"
#include "modes/arena/ArenaUtils.h"
#include "modes/arena/coins/ArenaCoins.h"
#include "modes/arena/windows/ArenaClassSelectWin.h"
#include "modes/arena/windows/ArenaDraftWin.h"
#include "modes/arena/windows/ArenaEndWin.h"
#include "modes/arena/windows/ArenaOpponentsWin.h"
#include "modes/arena/windows/ArenaPurchaseWin.h"
#include "modes/play/MatchRequest.h"
#include "modes/ranked/SeasonRolloverState.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/GenericInventory.h"
#include "services/features/matches/ArenaScore.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Quests.h"
#include "services/features/progress/Rewards.h"
#include "store/shop/PurchaseController.h"
#include "ui/PlatformUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

// Fields that are missing from this list, such as _tokenAnimator and _arenaDraftWin, are set in
// code.
DESCRIBE(ArenaState, _3dUiRoot, _ground, _matchTokens, _playerRankToken, _playerAvatarCoin, _endWinBackgroundToken,
         _windows, _arenaClassSelectWin, _arenaDraftWinMobile, _arenaDraftWinDesktop, _arenaOpponentsWin, _arenaEndWin,
         _timeUntilEndWindowVisible, _timeUntilWinsCountVisible);

using Status = PolledService::ResponseStatus;

// Loading and destroying the window both go by this name.
constexpr const char* PurchaseWinName = "ArenaPurchaseWin";
constexpr int32_t MaxLosses = 3;

static SettingsManager& Settings() {
    return *SettingsManager::Instance();
}

void ArenaState::Created() {
    State::Created();
    _windows->SetParent(&WinManager::Instance()->GetRoot(Name()), Placement::KeepLocal);
    _windows->SetAsFirstSibling();
    _tokenAnimator = _matchTokens->GetComponent<Animator>();
    // Chosen once, at creation. The rest of the code works with this window alone, whichever
    // layout it belongs to.
    _arenaDraftWin = PlatformUtils::IsMobileLayout() ? _arenaDraftWinMobile : _arenaDraftWinDesktop;

    // These subscriptions stay when the state is left, as Disabled removes only the one for
    // purchases. That is why a class choice or a resize is ignored unless the state is current.
    _arenaClassSelectWin->OnClassSelected.Add(this, [this](int32_t arenaClassTypeHash) {
        if (IsCurrent())
            StartRoutine(SelectClass(arenaClassTypeHash));
    });
    _arenaDraftWin->OnDraftError.Add(this, &ArenaState::LeaveForMainMenu);
    _arenaDraftWin->OnDraftComplete.Add(this, &ArenaState::EnterScreen);
    _arenaOpponentsWin->OnDeckToggled.Add(this, &ArenaState::PlaceTable);
    _arenaOpponentsWin->OnPlayButtonPressed.Add(this, &ArenaState::HandlePlayButtonPressed);
    WinManager::Instance()->OnResize.Add(this, [this] {
        if (IsCurrent())
            PlaceTable(_isDeckOpen);
    });
}

// Undoes what a visit has set up. The loading screen of a match request and the ticket flag go
// first, since they belong to the state itself. The rest reaches into other objects and is skipped
// at shutdown or when there are no windows.
void ArenaState::Disabled() {
    StopAllRoutines();
    _matchRequestScreen.reset();
    _isTicketPurchaseSuccess = false;
    if (IsShuttingDown() || !_windows)
        return;
    PurchaseController::Instance()->OnPurchaseSuccess.RemoveAll(this);
    HidePurchaseWin();
    HideWindows();
    _3dUiRoot->SetActive(false);
    if (Ref<Camera> camera = Camera::Main())
        camera->SetSortsByViewDepth(false);
}

ArenaState::Run ArenaState::FindRun() const {
    return Services().Arena->FindRun(OwnKind().Type);
}

// The handler's name is used for the log alone. Callers must still check for none, because the
// notice does not stop them.
ArenaState::Run ArenaState::RequireRun(std::string_view handler) const {
    if (Run run = FindRun())
        return run;
    Notices::Insist({.TitleText = Localized("error.generic.title"),
                     .BodyText = Localized("soloArena.error.failClientInstance", OwnKind().Type)});
    Log::Warning(Format("{0} {1}() failed to find {2} ArenaClientInstance data", Name(), handler,
                        Arena::TextOf(OwnKind().Type)));
    return nullptr;
}

void ArenaState::Announce(ArenaAudioTriggerType line) {
    ArenaVOManager::OnEventTriggered(line);
}

// Only the class choice and the draft differ from the base look. Both get the space backdrop and
// the drafting status, but the special bars belong to the draft alone.
ScreenLook ArenaState::Look() const {
    ScreenLook look = State::Look();
    const bool choosesCards = SubState == ToString(ArenaPhase::CardSelection);
    if (!choosesCards && SubState != ToString(ArenaPhase::ClassSelection))
        return look;
    look.Backdrop = BackgroundType::Space_Background;
    look.Status = OwnKind().Drafting;
    if (choosesCards)
        look.Bars = MainMenuOverlayView::MainMenuOverlayStyle::ARENA_DRAFT;
    return look;
}

// --- Choosing the screen ---

void ArenaState::EnterScreen() {
    if (!IsCurrent())
        return;
    AudioPlaybackManager::TriggerBgMusicChange(OwnKind().Music);
    // Must be cleared before PlaceTable below, which would otherwise keep the full scale from the
    // end of the previous run.
    _isRunOver = false;
    _matchTokens->SetActive(false);
    _endWinBackgroundToken->SetActive(false);
    _3dUiRoot->SetActive(true);
    // The deck may have been open when the player last left the table.
    PlaceTable(false);
    // Fighters stand up from the table, so what lies higher is in front.
    Camera::Main()->SetSortsByViewDepth(true);
    HideWindows();

    Arena& arena = *Services().Arena;
    // A successful answer is enough to go on, unless the run in it already has rewards. Such a run
    // is fetched once more before its end is shown.
    if (Run run = FindRun(); arena.GetResponseStatus() == Status::Succeeded && !(run && run->hasRewards))
        return OnFreshArenaDataReady();
    // A fetch that is already in flight is waited for, not started a second time.
    if (arena.Status() != Arena::StatusType::FetchInFlight)
        arena.Refresh();
    StartRoutine(WaitForFreshArenaData(false));
}

void ArenaState::HideWindows() {
    _arenaClassSelectWin->Hide();
    _arenaDraftWin->Hide();
    _arenaOpponentsWin->Object().SetActive(false);
    _arenaEndWin->Hide();
}

// Both refreshes go out even if the player has left the state meanwhile. Only the waiting and the
// next screen depend on being here.
void ArenaState::OnResignSucceeded() {
    Services().Arena->Refresh();
    Services().Rewards->Refresh();
    if (!IsCurrent())
        return;
    // Stops the routines that may still bring in the coins.
    StopAllRoutines();
    // Rewards are awaited too, because EndRun goes on to decide from them whether to open the
    // rewards screen.
    StartRoutine(WaitForFreshArenaData(true));
}

Routine ArenaState::WaitForFreshArenaData(bool waitForFreshRewards) {
    {
        // The block ends the loading screen's life before the next screen or an error is shown.
        StateLoading loadingScreen(*this);
        // The run as it was before a match is of no use.
        auto isAwaited = [](const PolledService& service) {
            return service.IsUnderWay() || service.GetResponseStatus() == Status::Waiting;
        };
        co_await WaitUntil([isAwaited, waitForFreshRewards] {
            // Without waitForFreshRewards, rewards that are still under way hold nothing up. With
            // it, both services must have settled, whether they succeeded or failed.
            return !isAwaited(*Services().Arena) && !(waitForFreshRewards && isAwaited(*Services().Rewards));
        });
    }
    // Only the arena's answer counts here: failed rewards do not keep the player from the run.
    if (Services().Arena->GetResponseStatus() == Status::Succeeded)
        co_return OnFreshArenaDataReady();
    SetIsLocked(false);
    ArenaUtils::ShowError("soloArena.error.unavailable", Bound(this, &ArenaState::LeaveForMainMenu));
}

void ArenaState::OnFreshArenaDataReady() {
    const Run run = FindRun();
    // No run means that the fee is still to be paid. This path returns early, so it does not set a
    // substate here.
    if (!run) {
        _matchTokens->SetActive(true);
        _tokenAnimator->SetTrigger("SoloArenaPurchase");
        ShowRankCoin();
        StartRoutine(ShowPurchaseWin());
        return HandleScreenChosen(run);
    }
    // Whether the run is completed matters only in MatchSelection. A phase other than these three
    // shows no window and leaves the substate alone, but HandleScreenChosen is still told.
    if (run->phase == ArenaPhase::ClassSelection)
        _arenaClassSelectWin->Show(run->potentialClassTypeHashes);
    else if (run->phase == ArenaPhase::CardSelection)
        _arenaDraftWin->Show(OwnKind().Type);
    else if (run->phase != ArenaPhase::MatchSelection)
        return HandleScreenChosen(run);
    else if (run->isCompleted)
        StartRoutine(EndRun(run));
    else
        UpdateReadyForMatchUi(run);
    // Look compares the substate with these same texts, so both places must get them from
    // ToString.
    OnSubStateChanged(std::string(ToString(run->phase)));
    HandleScreenChosen(run);
}

// --- Buying a run ---

Routine ArenaState::ShowPurchaseWin() {
    // The window is loaded once and kept until HidePurchaseWin. The subscription is made along
    // with the loading, so showing a kept window again does not add a second listener.
    if (!_arenaPurchaseWin) {
        auto window = WinManager::Instance()->PreloadWin(PurchaseWinName);
        co_await window;
        // Without the window there is no way to pay here, so the player goes back to the main
        // menu.
        if (!window.Value())
            co_return LeaveForMainMenu();
        _arenaPurchaseWin = window.Value()->GetComponent<ArenaPurchaseWin>();
        _arenaPurchaseWin->OnArenaPurchase.Add(this, &ArenaState::HandleArenaPurchaseAttempt);
    }
    _arenaPurchaseWin->Show(OwnKind().Type);
}

void ArenaState::HidePurchaseWin() {
    WinManager::Instance()->DestroyWindow(PurchaseWinName);
    // Cleared together with the window, or ShowPurchaseWin would skip the loading and show one
    // that has been destroyed.
    _arenaPurchaseWin = nullptr;
}

void ArenaState::HandleArenaPurchaseAttempt(Arena::ArenaPurchaseCurrencyType currencyType) {
    // The handle keeps purchases apart: a second press while one is running is dropped, so the fee
    // is not requested twice at once.
    if (IsCurrent() && !_purchase.IsRunning())
        _purchase = StartRoutine(Purchase(currencyType));
}

// Has three outcomes. A refusal shows an error over the purchase window, a yes with a run enters
// that run, and a yes without a run opens the store for tickets.
Routine ArenaState::Purchase(Arena::ArenaPurchaseCurrencyType currencyType) {
    Answer<bool> purchased;
    {
        StateLoading loadingScreen(*this);
        Services().Arena->Purchase(Arena::TextOf(OwnKind().Type), currencyType, purchased);
        co_await purchased;
    }
    if (!purchased.Value()) {
        // While the store was open, the purchase window was closed.
        if (!_arenaPurchaseWin)
            StartRoutine(ShowPurchaseWin());
        co_return ArenaUtils::ShowError("soloArena.error.purchaseFail");
    }
    if (FindRun()) {
        // HideWindows does not cover the purchase window, so it has to go here, before EnterScreen
        // picks the next one.
        HidePurchaseWin();
        Announce(ArenaAudioTriggerType::PayEntryCost);
        co_return EnterScreen();
    }
    StoreOpenRequest tickets = StoreOpenRequest::GetEventTicketsRequest();
    tickets.Origin = OwnKind().Origin;
    PurchaseController::Instance()->OpenPurchasePicker(tickets);
}

void ArenaState::HideForPurchasePicker() {
    // With a run the fee is paid, so there is no purchase window to hide and no ticket purchase to
    // listen for.
    if (FindRun())
        return;
    Event<>& succeeded = PurchaseController::Instance()->OnPurchaseSuccess;
    // Removing first keeps it at one subscription, even if the picker opens several times in a
    // visit.
    succeeded.RemoveAll(this);
    succeeded.Add(this, &ArenaState::OnPurchasePickerSuccess);
    HidePurchaseWin();
    _playerRankToken->Hide();
}

void ArenaState::OnPurchasePickerSuccess() {
    PurchaseController& purchases = *PurchaseController::Instance();
    // From the tickets in the bars the player may have gone on to the packs, and bought those.
    if (!purchases.SellsTickets())
        return;
    // Set before the picker is closed, because ShowAfterPurchasePicker reads it to choose between
    // waiting for tickets and showing the window. It holds until Disabled.
    _isTicketPurchaseSuccess = true;
    purchases.ClosePurchasePicker();
}

void ArenaState::ShowAfterPurchasePicker() {
    PurchaseController::Instance()->OnPurchaseSuccess.RemoveAll(this);
    Log::Info(Format("{0}.OnPurchasePickerClose() currentState:{1}, _isTicketPurchaseSuccess:{2}", Name(),
                     StateMachine()->CurrentState()->Name(), _isTicketPurchaseSuccess));
    ShowRankCoin();
    if (FindRun())
        return;
    // Tickets that were bought earlier in this visit may still be on their way to pay the fee.
    if (_isTicketPurchaseSuccess)
        StartRoutine(
            ArenaUtils::WaitTicketPurchaseProfileRefresh(Name(), Bound(this, &ArenaState::HandleTicketsArrived)));
    else
        StartRoutine(ShowPurchaseWin());
}

// Also called when the wait ran out of time, so the price is checked again. With a price of 3, 3
// tickets pay at once, while 2 bring back the purchase window, as do missing prices.
void ArenaState::HandleTicketsArrived(int32_t tickets) {
    const Ptr<ArenaClientDataStruct>& prices = Services().Arena->ArenaClientData();
    if (prices && tickets >= prices->costTickets)
        HandleArenaPurchaseAttempt(Arena::ArenaPurchaseCurrencyType::Tickets);
    else
        StartRoutine(ShowPurchaseWin());
}

Routine ArenaState::SelectClass(int32_t arenaClassTypeHash) {
    Answer<bool> selected;
    {
        StateLoading loadingScreen(*this, {.HasClearBg = true});
        Services().Arena->SelectClass(Arena::TextOf(OwnKind().Type), arenaClassTypeHash, selected);
        co_await selected;
    }
    // EnterScreen reads the run anew, so the phase after the choice comes from the service and is
    // not assumed here.
    if (selected.Value())
        EnterScreen();
    else
        ArenaUtils::ShowError("soloArena.error.classFail", Bound(this, &ArenaState::LeaveForMainMenu));
}

// --- The table ---

std::string ArenaState::OwnAvatarImage() {
    if (!Services().Profile->IsReady())
        return {};
    const std::string selected = Services().GenericInventory->GetSelected("avatar");
    auto avatar = GameManager::Instance().Config->AvatarCollection->FindAvatar(selected);
    return avatar ? avatar->CircularImage : "";
}

void ArenaState::ShowTokens() {
    _matchTokens->SetActive(true);
    _playerAvatarCoin->Object().SetActive(true);
    // Without a known picture the coin keeps the one that it has.
    if (const std::string image = OwnAvatarImage(); !image.empty())
        _playerAvatarCoin->UpdateAvatarImage(image);
}

// Shifts the table left by the width that the deck takes, and shrinks it if the outer coins would
// not fit in what remains. Only the local x changes; y and z stay. It is safe to repeat, as the
// targets are computed from the view and not from the current place.
void ArenaState::PlaceTable(bool isDeckOpen) {
    _isDeckOpen = isDeckOpen;
    // In the world: half of the view's height, and how far the outer coins reach. The deck takes its part of the width.
    constexpr float HalfHeight = 5.43f, Reach = 9.0f, PartOfDeck = 0.235f, Seconds = 0.25f;
    const float halfWidth = HalfHeight * Camera::Main()->Aspect();
    const float taken = isDeckOpen ? PartOfDeck * halfWidth : 0;
    // At 16:9 half the width is about 9.65, so the closed table has scale 1. The open deck takes
    // about 2.27, and 7.38 / 9 gives 0.82. At 4:3 the coins go from 0.80 to 0.62, and the ground,
    // which is divided by the closed scale, to 0.765. Once the run is over the scale is 1
    // throughout.
    auto fit = [&](float width) { return _isRunOver ? 1 : std::min(1.0f, width / Reach); };
    auto move = [&](SceneObject& part, float scale) {
        const Vector3 before = part.Transform().LocalPosition();
        Tween::LocalPosition(part.Transform(), {-taken, before.y, before.z},
                             {.Seconds = Seconds, .Curve = Curve::EaseOut});
        Tween::Scale(part.Transform(), {scale, scale, scale}, {.Seconds = Seconds, .Curve = Curve::EaseOut});
    };
    move(*_matchTokens, fit(halfWidth - taken));
    // The ground fills the screen by itself, and only makes room for the deck, so that nobody steps out of the ring.
    move(*_ground, fit(halfWidth - taken) / fit(halfWidth));
}

Routine ArenaState::PlayEnterAnimation() {
    _tokenAnimator->Play("SoloArenaEnter");
    PlaceTable(false);
    // Returns only when the coins have come to rest, so a caller that awaits this can build on a
    // finished table.
    co_await _tokenAnimator->WaitUntilIn("EnterIdle");
}

// The run must exist, since it is dereferenced. The deck is built anew from it on each call.
void ArenaState::ShowOpponentsWin(const Run& run, bool isMatchSeeking) {
    _arenaOpponentsWin->Show(OwnKind().Type, isMatchSeeking, ArenaDeck::Make(*run),
                             ArenaScore::GetArenaInstanceTotalWinLossCounts(run));
}

std::optional<ArenaAudioTriggerType> ArenaState::TakeReturnFromMatchLine(const Run& run) {
    if (_hasAlreadyPlayedReturnFromMatchAudio || Settings().LastArenaType != OwnKind().Type)
        return {};
    const auto [wins, losses] = ArenaScore::GetArenaInstanceTotalWinLossCounts(run);
    // The saved result must agree with the score of this run: a saved win while the run has 0 wins
    // gives no line.
    const bool hasWon = Settings().GameCompletionType == SettingsData::EndGameType::Win && wins > 0;
    const bool hasLost = Settings().GameCompletionType == SettingsData::EndGameType::Lose && losses > 0;
    if (!hasWon && !hasLost)
        return {};
    // Set only when a line is really given, so a call that finds nothing to say does not use up
    // the one chance.
    _hasAlreadyPlayedReturnFromMatchAudio = true;
    return hasWon ? ArenaAudioTriggerType::EnterPlayScreenAfterWin : ArenaAudioTriggerType::EnterPlayScreenAfterLoss;
}

void ArenaState::RequestMatch(int32_t orderIndex) {
    // The loading screen doubles as the mark of a request under way, so a second press on Play
    // sends nothing.
    if (!IsCurrent() || _matchRequestScreen)
        return;
    // Put up before sending. If the answer came at once and the screen only afterwards, it would
    // stay and block later requests.
    _matchRequestScreen.emplace(*this, LoadingScreenOptions{.HasClearBg = true});
    MatchRequest::Send(
        {.matchType = OwnKind().MatchType, .matchMode = OwnKind().MatchMode, .arenaMatchOrderIndex = orderIndex},
        Bound(this, &ArenaState::HandleMatchAnswer));
}

void ArenaState::HandleMatchAnswer(const ClientMatchRequestResult& answer) {
    // Comes before any outcome is looked at, so that a cancelled or failed request also lets the
    // player try again.
    _matchRequestScreen.reset();
    if (answer.IsCancelled)
        return;
    if (answer.resultCode != ResultCode::Ok) {
        // No dialog: the table stays as it is, and the player can press Play again.
        Log::Warning(Name() + " match seek failed");
        if (answer.resultCode == ResultCode::SeasonRolloverRequired && IsCurrent())
            SeasonRolloverState::TriggerSeasonRollover(*this);
        return;
    }
    HandleMatchRequested();
}

// --- The end of a run ---

ArenaAudioTriggerType ArenaState::EndLineFor(const Run& run, int32_t maxWins, ArenaAudioTriggerType maxWinsLine) {
    const auto [wins, losses] = ArenaScore::GetArenaInstanceTotalWinLossCounts(run);
    // Wins are checked first. If maxWins were 12, then 12 wins give maxWinsLine, 5 wins with 3
    // losses give the line for most losses, and 5 wins with 1 loss give the one for resigning.
    if (wins == maxWins)
        return maxWinsLine;
    return losses == MaxLosses ? ArenaAudioTriggerType::EnterPlayScreenMaxLosses
                               : ArenaAudioTriggerType::EnterPlayScreenResign;
}

// What the last match has changed is fetched while its rewards are still on their way.
Routine ArenaState::EndRun(Run run) {
    ClearTable();
    Ref<Rewards> rewards = Services().Rewards;
    // A push notification is enough to go on to the refreshes below, even while the rewards
    // themselves are still awaited.
    co_await WaitUntil([rewards] { return !rewards->WaitingOnMatchRewards() || rewards->ReceivedPushNotification(); });
    Services().Quests->Refresh();
    // Obtained before the second wait and handed to PlayEndSequence, which decides when to await
    // it.
    const RoutineWait profile = Services().Profile->News();
    co_await WaitUntil([rewards] { return !rewards->WaitingOnMatchRewards(); });

    SetIsLocked(true);
    // Works through PlaceTable: a resize during the end sequence then keeps the coins at scale 1.
    _isRunOver = true;
    co_await PlayEndSequence(run, profile);
    SetIsLocked(false);

    // Both must hold: the run has rewards, and the rewards service has something to show for this
    // mode. Otherwise the run ends in the main menu.
    if (!run->hasRewards || !RewardsState::ShouldEnterRewardsState(rewards, OwnKind().Rewards))
        co_return LeaveForMainMenu();
    ChangeState(RewardsState::InfoFor(OwnKind().Rewards, OwnKind().Origin));
}

// --- Leaving ---

Routine ArenaState::StartExiting(std::string newState) {
    // Stops the routines first: a window that they showed again would never report that it is hidden.
    StopAllRoutines();
    ClearTable();
    // Coins that are switched off have nothing to play, and the purchase pose has no way out
    // either, so the state is left at once.
    if (_matchTokens->IsActive() && !_tokenAnimator->IsIn("SoloArenaPurchase"))
        co_await PlayExitAnimation(newState != "MainMenu");
}

// The coins wait until the opponents window reports that it is hidden. Any target but the main
// menu counts as toMatch, the rewards screen included.
Routine ArenaState::PlayExitAnimation(bool toMatch) {
    Answer<> hidden;
    _arenaOpponentsWin->Hide(hidden);
    co_await hidden;
    // An animator left at speed 0 would never reach ExitIdle, and the wait below would not end.
    _tokenAnimator->SetSpeed(1);
    // From the idle pose of a completed run it jumps straight to the end pose. If it is there
    // already, nothing is triggered and the wait is over at once.
    if (_tokenAnimator->IsIn("SoloArenaCompleteIdle"))
        _tokenAnimator->Play("ExitIdle");
    else if (!_tokenAnimator->IsIn("ExitIdle"))
        _tokenAnimator->SetTrigger(toMatch ? "SoloArenaExitMatch" : "SoloArenaExitBack");
    co_await _tokenAnimator->WaitUntilIn("ExitIdle");
}
