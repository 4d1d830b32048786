#include "app/landing/MainMenu.h"

#include <algorithm>

#include "app/landing/MainMenuLandingWin.h"
#include "base/Log.h"
#include "config/GameConfiguration.h"
#include "config/GameManager.h"
#include "engine/Bound.h"
#include "engine/SceneObject.h"
#include "engine/draw/Light.h"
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
#include "ui/loading/LoadingScreenManager.h"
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
    FIELD(_spaceBgWithNoScroll);
    FIELD(_scrollBg);
    FIELD(_directionalLight);
    FIELD(_fillLight);
    FIELD(_debugTestCarrierDownloadPopup);
}

namespace {

using enum MainMenu::BackgroundType;

struct World {
    std::string_view State;
    MainMenu::BackgroundType Background = Space_Background;
    bool IsLit = false;
};

constexpr World Worlds[] = {
    {"RewardsState", Scroll_Background, true},         {"PackOpenState", Scroll_Background, true},
    {"VersusArena", Scroll_Background, true},          {"SoloArena", Scroll_Background, true},
    {"IntroOnboardingState", Scroll_Background, true}, {"StoreState", Space_Background, true},
    {"DeckEditorState", Space_Background, true},       {"SeasonRolloverState", No_Background, true},
};

bool IsDrafting(std::string_view subState) {
    return subState == "ClassSelection" || subState == "CardSelection";
}

bool HasStoryAMap() {
    auto campaign = FindById(GameManager::Instance().Config->Campaigns, StoryState::GetSelectedGampaignId());
    return campaign && !campaign->IsLinear;
}

World WorldOf(std::string_view state, std::string_view subState) {
    if (IsDrafting(subState) || subState == "DeckEditorState_WindowReady")
        return {state, Space_Background, true};
    if (state == "StoryState" && HasStoryAMap())
        return {state, Scroll_Background, true};
    auto found = std::ranges::find(Worlds, state, &World::State);
    return found == std::end(Worlds) ? World{state} : *found;
}

Presence::UserPresence PresenceOf(std::string_view state, std::string_view subState) {
    using enum Presence::UserPresence;
    if (IsDrafting(subState))
        return state == "SoloArena" ? drafting_solodeck : drafting_versusdeck;
    return state == "StoreState" ? instore : state == "RewardsState" ? rewards : online;
}

}  // namespace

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
    machine.OnSubStateChanged.Add(this,
                                  [this](SceneObject&, const std::string& name) { HandleOnSubStateEntered(name); });
    // The machine has announced this first entry already.
    ShowWorldOf(Object(), "");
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
    _glossaryController.OnHide =
        Bound(this, [this] { SetBackgroundAndLighting(_backgroundType, _lightsOnBeforeGlossaryShow); });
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
    ShowWorldOf(state, "");
    FollowStateWithNavigation(state.Name());
}

// The sub-state may be this object's while another state is current: the bars open the store from everywhere.
void MainMenu::HandleOnSubStateEntered(const std::string& subState) {
    if (const Ref<SceneObject>& current = StateMachine()->CurrentState())
        ShowWorldOf(*current, subState);
    if (IsActiveAndEnabled() && !IsExiting)
        UpdateLandingWin();
}

void MainMenu::HandleOnStateExited() {
    MenuCardHangersManager::Instance()->HideCardHangers();
    TooltipManager::Instance()->HideTooltip();
}

void MainMenu::ShowWorldOf(SceneObject& state, const std::string& subState) {
    SettingsManager::Instance()->CurrentState = state.Name();
    const World world = WorldOf(state.Name(), subState);
    SetBackgroundAndLighting(world.Background, world.IsLit);
    if (auto story = state.GetComponent<StoryState>())
        story->SetPlayWin(_playWin);
    ServicesManager::Instance()->Presence->SetPresence(PresenceOf(state.Name(), subState));
}

void MainMenu::SetBackgroundAndLighting(BackgroundType type, bool lightsEnabled) {
    _backgroundType = type;
    _spaceBgWithNoScroll->SetActive(type == Space_Background);
    _scrollBg->SetActive(type == Scroll_Background);
    _directionalLight->SetEnabled(lightsEnabled);
    _fillLight->SetEnabled(lightsEnabled);
}

bool MainMenu::AreLightsOn() const {
    return _directionalLight->IsEnabled() || _fillLight->IsEnabled();
}

void MainMenu::HandleOnHelp() {
    _lightsOnBeforeGlossaryShow = AreLightsOn();
    SetBackgroundAndLighting(_backgroundType, true);
    _glossaryController.ShowGlossaryWindow();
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

void MainMenu::StartExiting(const std::string& nextState) {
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
        StartRoutine(PlayExitAnimation(nextState));
}

Routine MainMenu::PlayExitAnimation(std::string nextState) {
    IsExiting = true;
    co_await EndOfFrame();
    // That is where the player sees who the opponent is.
    co_await WaitUntil([this] { return !_matchSeekingWin->IsActiveAndEnabled(); });
    if (LoadingScreenManager::ShouldBlackout(Name(), nextState))
        LoadingScreenManager::Blackout(Bound(this, [this] { IsExiting = false; }));
    else
        IsExiting = false;
}
