#include "app/landing/MainMenu.h"

#include "app/landing/MainMenuLandingWin.h"
#include "base/Log.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/ui/CanvasGroup.h"
#include "match/hud/hangers/MenuCardHangersManager.h"
#include "menu/StateMachine.h"
#include "menu/navigation/MainMenuNavChangeAnimator.h"
#include "menu/navigation/MainMenuNavData.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "menu/overlay/MainMenuOverlayController.h"
#include "modes/play/MatchSeekingWin.h"
#include "modes/play/PlayWin.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Presence.h"
#include "social/friends/FriendsWin.h"
#include "store/shop/PurchaseController.h"
#include "story/StoryState.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/TooltipManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/UiInputController.h"
#include "ui/windows/WinManager.h"

DESCRIBE(MainMenu) {
    FIELD(_playWinDesktop);
    FIELD(_playWinMobile);
    FIELD(_matchSeekingWin);
    FIELD(_accountRegistrationPrompts);
    FIELD(_friendsWinDesktop);
    FIELD(_friendsWinMobile);
    FIELD(_debugTestCarrierDownloadPopup);
}

// --- Set-up ---

void MainMenu::Created() {
    State::Created();
    GetPlayWin();
    GetFriendsWin();
    ListenToWindows();
    ListenToNavigation();
    ListenToOverlay();

    ::StateMachine& machine = *StateMachine();
    machine.OnStateEntered.Add(this, &MainMenu::HandleOnStateEntered);
    machine.OnStateExited.Add(this, &MainMenu::HandleOnStateExited);
    machine.OnSubStateChanged.Add(this, [this](auto&&...) { HandleOnSubStateEntered(); });
    machine.StayWhileShown(&_matchSeekingWin->Object());
    // The machine has announced this first entry already.
    MenuWorld::Instance()->Init(machine);
    HandleOnStateEntered(Object());
}

Ref<PlayWin> MainMenu::GetPlayWin() {
    if (_playWin)
        return _playWin;
    bool isMobile = PlatformUtils::IsMobileLayout();
    _playWin = isMobile ? _playWinMobile : _playWinDesktop;
    Ref<PlayWin> other = isMobile ? _playWinDesktop : _playWinMobile;
    PurchaseController::Instance()->SetPlayWinToDisableIfActive(_playWin->Object(), other->Object());
    SceneObject::Destroy(&other->Object());
    return _playWin;
}

Ref<FriendsWin> MainMenu::GetFriendsWin() {
    if (_friendsWin)
        return _friendsWin;
    bool isMobile = PlatformUtils::IsMobileLayout();
    _friendsWin = isMobile ? _friendsWinMobile : _friendsWinDesktop;
    SceneObject::Destroy(&(isMobile ? _friendsWinDesktop : _friendsWinMobile)->Object());
    _friendsWin->Object().SetActive(true);
    return _friendsWin;
}

bool MainMenu::IsFriendsWinOpen() const {
    return _friendsWin && _friendsWin->IsFriendsPanelVisible();
}

void MainMenu::ListenToWindows() {
    PurchaseController& purchases = *PurchaseController::Instance();
    purchases.OnPurchaseSuccess.Add(this, &MainMenu::HandleOnPurchaseSuccess);
    purchases.OnPurchasePickerOpenAttempt.Add(this, &MainMenu::StartTransitionToStore);

    _playWin->OnEditDeck.Add(this, &MainMenu::HandleOnDeckFromPlayWin);
    _playWin->OnCreateDeck.Add(this, &MainMenu::HandleOnDeckFromPlayWin);
    _playWin->OnMatchSeek.Add(this, &MainMenu::HandleOnMatchSeek);
    _playWin->OnBack.Add(this, &MainMenu::HandleOnPlayWinBack);
    _playWin->OnClose.Add(this, &MainMenu::HandleOnPlayWinClosed);
    _matchSeekingWin->OnMatchSeekCancel.Add(this, &MainMenu::HandleOnMatchSeekCancel);
    _accountRegistrationPrompts->OnSignUpNowPressed.Add(this, &MainMenu::HandleOnSignUpNowPressed);

    UiInputController& input = *WinManager::Instance()->GetUiInputController();
    input.AddEscHandler(*this);
    input.OnOptions.Add(this, &MainMenu::HandleOnOptionsFromUiInputController);
    input.OnGamepadOptions.Add(this, &MainMenu::HandleOnOptionsFromUiInputControllerGamepad);
    input.OnEnter.Add(this, [this] { _friendsWin->ToggleChatWin(); });

    _optionsController.OnArenaResign.Add(this, &MainMenu::HandleOnArenaResign);
    _glossaryController.OnHide = Bound(this, [this] { _glossaryLights.reset(); });
}

void MainMenu::ListenToOverlay() {
    auto overlay = MainMenuOverlayController::Instance();
    if (!overlay)
        return Log::Error("MainMenu.Awake() MainMenuOverlayController.Instance is null");
    overlay->Init(*StateMachine());
    if (!overlay->IsInitialized())
        return;
    overlay->OnFriends.Add(this, &MainMenu::HandleOnFriends);
    overlay->OnOptions.Add(this, &MainMenu::HandleOnOptions);
    overlay->OnPackOpen.Add(this, &MainMenu::HandleOnPackOpen);
    overlay->OnTickets.Add(this, &MainMenu::HandleOnTickets);
    overlay->OnCollection.Add(this, &MainMenu::HandleOnDeck);
    overlay->OnQuestListEntry.Add(this, &MainMenu::HandleOnOverlayQuestListEntry);
    overlay->OnProfile.Add(this, [] {
        MainMenuNavManager::Instance()->SetNavIds(NavId::Profile, NavId::Profile_Overview,
                                                  MainMenuNavData::SlideStyle::None);
    });
}

// --- Following the states ---

void MainMenu::HandleOnStateEntered(SceneObject& state) {
    SettingsManager::Instance()->CurrentState = state.Name();
    if (auto story = state.GetComponent<StoryState>())
        story->SetPlayWin(_playWin);
    ReportPresence();
    FollowStateWithNavigation(state.Name());
}

void MainMenu::HandleOnSubStateEntered() {
    ReportPresence();
    if (IsCurrent())
        UpdateLandingWin();
}

void MainMenu::ReportPresence() {
    ServicesManager::Instance()->Presence->SetPresence(StateMachine()->Look().Status);
}

void MainMenu::HandleOnStateExited() {
    MenuCardHangersManager::Instance()->HideCardHangers();
    TooltipManager::Instance()->HideTooltip();
}

void MainMenu::HandleOnHelp() {
    _glossaryLights.emplace();
    _glossaryController.ShowGlossaryWindow();
}

ScreenLook MainMenu::Look() const {
    ScreenLook look = State::Look();
    if (SubState == "Onboarding_FinishPackPurchaseForcePackOpen")
        look.Bars = MainMenuOverlayView::MainMenuOverlayStyle::PACK_OPEN_TUTORIAL;
    return look;
}

void MainMenu::UpdateLandingWin() {
    WinManager& windows = *WinManager::Instance();
    if (SubState.empty()) {
        auto listen = [this](SceneObject& window) {
            // The menu was left before its page came.
            if (!IsActiveAndEnabled() || IsExiting)
                return WinManager::Instance()->DestroyWindow(GetLandingWinName());
            ListenTo(*window.GetComponent<MainMenuLandingWin>());
        };
        windows.ShowWindow(GetLandingWinName(), Bound(this, listen), true);
        return;
    }
    Ref<SceneObject> landing = windows.GetWindow(GetLandingWinName());
    if (!landing || (SubState != "PurchasePickerWin" && SubState != "PlayFlowWin" && SubState != "PlayWin"))
        return;
    constexpr float HardlySeen = 0.1f;
    AnimationUtils::PlayFadeOutAnimation(*landing,
                                         {.Immediate = landing->GetComponent<CanvasGroup>()->Alpha() < HardlySeen});
}

std::string MainMenu::CurrentStateName() const {
    const Ref<SceneObject>& current = StateMachine()->CurrentState();
    return current ? current->Name() : "";
}

void MainMenu::SetOwnSubState(const std::string& subState) {
    if (IsActiveAndEnabled())
        OnSubStateChanged(subState);
}

bool MainMenu::RefusesInDemo() {
    bool isDemo = SettingsManager::Instance()->DemoMode();
    if (isDemo)
        ShowDemoModePopup();
    return isDemo;
}

// --- Leaving ---

Routine MainMenu::StartExiting(std::string) {
    _visit++;
    WinManager& windows = *WinManager::Instance();
    if (windows.IsWindowVisible(GetLandingWinName()))
        MainMenuNavChangeAnimator::EnsureWindowGetsHidden(windows.GetWindow(GetLandingWinName()), true);
    else
        windows.DestroyWindow(GetLandingWinName());
    _mainMenuCanvasGroup = nullptr;

    if (windows.IsWindowVisible("PlayFlowWin"))
        windows.HideAndDestroyWindow("PlayFlowWin");
    else
        windows.DestroyWindow("PlayFlowWin");

    if (!_wasRedirection)
        co_await EndOfFrame();
}
