/*
 * Wires the landing page, the bars and several windows to their handlers, brings the page in, and
 * keeps it shown or hidden to match what lies over it. `Created` does the wiring once.
 * `ShowLandingPage` later loads the page and sets `_hasPage`, and from then on `EachFrame`
 * corrects its visibility while this state is current. `StartExiting` clears `_hasPage` before it
 * takes the page away, so the two don't work against each other. Handlers on the state machine
 * follow the other states too, closing windows and reporting presence.
 */
#include "app/landing/MainMenu.h"

#include "app/landing/BackAndTabs.h"
#include "app/landing/EntryChecks.h"
#include "base/Log.h"
#include "cards/hangers/MenuCardHangersManager.h"
#include "engine/Bound.h"
#include "engine/ui/CanvasGroup.h"
#include "menu/DemoMode.h"
#include "menu/StateMachine.h"
#include "menu/navigation/MainMenuNavChangeAnimator.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "menu/overlay/MainMenuOverlayController.h"
#include "menu/world/MenuWorld.h"
#include "modes/landing/MainMenuLandingWin.h"
#include "modes/play/PlayRoutes.h"
#include "modes/play/StoryRoutes.h"
#include "onboarding/MenuOnboardingProgress.h"
#include "services/core/ServicesManager.h"
#include "social/friends/FriendsWin.h"
#include "social/quests/QuestWin.h"
#include "store/shop/PurchaseController.h"
#include "store/shop/ShopRoutes.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/TooltipManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/WinManager.h"
#include "ui/windows/WindowUtils.h"

using MainMenuNavData::SlideStyle;

DESCRIBE(MainMenu, _accountRegistrationPrompts, _friendsWinDesktop, _friendsWinMobile);

static void GoToTab(MainMenuNavData::Id major, MainMenuNavData::Id minor, SlideStyle slideStyle) {
    MainMenuNavManager::Instance()->SetNavIds(major, minor, slideStyle);
}

// --- Set-up ---

void MainMenu::Created() {
    State::Created();
    // Both components must be found before the wiring below: `ListenToWindows` hands
    // `_entryChecks` to an event as its listener, and `ListenToOverlay` does the same with
    // `_backAndTabs`.
    _entryChecks = GetComponent<EntryChecks>();
    _backAndTabs = StateMachine()->GetComponent<BackAndTabs>();
    ListenToWindows();
    _backAndTabs->Init(*StateMachine());
    _backAndTabs->OnStore.Add(this, &MainMenu::HandleOnStore);
    ListenToOverlay();

    ::StateMachine& machine = *StateMachine();
    machine.OnStateEntered.Add(this, &MainMenu::HandleOnStateEntered);
    machine.OnStateLeaving.Add(this, &MainMenu::HandleOnStateLeaving);
    machine.OnStateExited.Add(this, &MainMenu::HandleOnStateExited);
    // A change of sub state can alter the status in the look without a new state being entered, so
    // presence is reported here as well.
    machine.OnSubStateChanged.Add(this, &MainMenu::ReportPresence);
    // The machine entered its first state before anybody listened, so its event is handled here.
    MenuWorld::Instance()->Init(machine);
    HandleOnStateEntered(Object());
}

void MainMenu::ListenToWindows() {
    PurchaseController& purchases = *PurchaseController::Instance();
    purchases.OnPurchaseSuccess.Add(this, &ShopRoutes::HandleOnPurchaseSuccess);
    purchases.OnPurchasePickerOpenAttempt.Add(this, &MainMenu::StartTransitionToStore);
    _accountRegistrationPrompts->OnSignUpNowPressed.Add(this, &MainMenu::HandleOnSignUpNowPressed);
    MenuOnboardingProgress::Instance()->OnMainMenuUnlocked.Add(_entryChecks.Get(),
                                                               &EntryChecks::OnOnboardingUnlockMainMenu);

    // `_friendsWin` is read when the key is pressed, not while wiring, so `GetFriendsWin` may
    // choose the panel for the layout later.
    WinManager::Instance()->GetUiInputController()->OnEnter.Add(this, [this] { _friendsWin->ToggleChatWin(); });
}

// Without an overlay, or with one that isn't initialised after `Init`, none of its buttons are
// wired. `Created` still goes on to listen to the state machine.
void MainMenu::ListenToOverlay() {
    auto overlay = MainMenuOverlayController::Instance();
    if (!overlay)
        return Log::Error("MainMenu.Awake() MainMenuOverlayController.Instance is null");
    overlay->Init(*StateMachine());
    if (!overlay->IsInitialized())
        return;
    overlay->OnFriends.Add(this, &MainMenu::HandleOnFriends);
    overlay->OnOptions.Add(_backAndTabs.Get(), &BackAndTabs::HandleOnOptions);
    overlay->OnHelp.Add(this, &MainMenu::HandleOnHelp);
    overlay->OnPackOpen.Add(this, &ShopRoutes::HandleOnPackOpen);
    overlay->OnTickets.Add(this, &ShopRoutes::HandleOnTickets);
    overlay->OnCollection.Add(this, &ShopRoutes::HandleOnDeck);
    overlay->OnQuestListEntry.Add(this, &PlayRoutes::HandleOnOverlayQuestListEntry);
    overlay->OnProfile.Add(this, [] { GoToTab(NavId::Profile, NavId::Profile_Overview, SlideStyle::None); });
}

// --- Following the states ---

void MainMenu::HandleOnStateEntered(SceneObject& state) {
    SettingsManager::Instance()->CurrentState = state.Name();
    ReportPresence();
}

void MainMenu::ReportPresence() {
    // The status comes from the look of the whole machine, not of this state, so it is also right
    // while another state is current.
    Services().Presence->SetPresence(StateMachine()->Look().Status);
}

// Closes what may lie over any screen, so that nobody who leads elsewhere has to think of it. The options stay until
// the player closes them.
void MainMenu::HandleOnStateLeaving() {
    _friendsWin->HideFriendsPanelAndChatWin();
    for (const char* profile : {"PlayerProfileWin", "GenericProfileWin", "RankedResultWin", "SeasonRewardWin"})
        WinManager::Instance()->HideAndDestroyWindow(profile);
    PurchaseController::Instance()->ClosePurchasePicker();
    // Because the window is destroyed here, `ShowPlayFlowWin` must cope with finding it on its way
    // out after a quick return.
    WinManager::Instance()->HideAndDestroyWindow("PlayFlowWin");
}

void MainMenu::HandleOnStateExited() {
    MenuCardHangersManager::Instance()->HideCardHangers();
    TooltipManager::Instance()->HideTooltip();
}

// --- The page ---

ScreenLook MainMenu::Look() const {
    ScreenLook look = State::Look();
    if (SubState == "Onboarding_FinishPackPurchaseForcePackOpen")
        look.Bars = MainMenuOverlayView::MainMenuOverlayStyle::PACK_OPEN_TUTORIAL;
    // The choice of a mode or deck has a back button of its own in the place of the game's name.
    if (_isUnderWay)
        look.Navigation = MainMenuNavWin::MainMenuNavWinStyle::HIDE_BACK_AND_TITLE;
    return look;
}

void MainMenu::ShowLandingPage(Action onShown) {
    // The name is taken once and captured, so a late answer destroys the same window that was
    // asked for.
    const std::string name = MainMenuLandingWin::GetLandingWinName();
    auto loaded = [this, name, onShown](SceneObject& window) {
        // The load may end after the player has left. The window is then destroyed and `onShown`
        // isn't called, so nothing goes on in a menu that is no longer current.
        if (!IsCurrent())
            return WinManager::Instance()->DestroyWindow(name);
        // After a quick return this is the same window as before, on its way out.
        window.GetComponent<MainMenuNavChangeAnimator>()->DoShow(SlideDirection::NONE);
        // This must come before the controls are locked, because it is what sets `_landingWin`.
        ListenTo(*window.GetComponent<MainMenuLandingWin>());
        // From here on `EachFrame` may hide the page again, for instance when a picker already
        // lies over it.
        _hasPage = true;
        _landingWin->Controls()->SetInteractable(false);
        onShown();
    };
    WinManager& windows = *WinManager::Instance();
    windows.WhenMissing(windows.PreloadWin(name, Bound(this, loaded)), onShown);
}

void MainMenu::UnlockLandingPage() {
    // There may be no page, since the steps after `ShowLandingPage` also run when loading has
    // failed.
    if (_landingWin)
        _landingWin->Controls()->SetInteractable(true);
}

void MainMenu::ListenTo(MainMenuLandingWin& landing) {
    landing.UpdateUi();
    // Handlers are added only once for each window. If the same window comes back, it is refreshed
    // above and the method ends here; otherwise one press on Play would run `HandleOnPlay` twice.
    if (std::exchange(_landingWin, &landing) == &landing)
        return;
    landing.OnPlay.Add(this, &PlayRoutes::HandleOnPlay);
    landing.OnSoloPlay.Add(this, &PlayRoutes::HandleOnSoloPlay);
    landing.OnVersusPlay.Add(this, &PlayRoutes::HandleOnVersusPlay);
    landing.OnVersus.Add(this, [] { GoToTab(NavId::Versus, NavId::Invalid, SlideStyle::Normal); });
    landing.OnFeatureArena.Add(this, &PlayRoutes::HandleOnSoloArena);
    landing.OnFeatureShopFeaturedItems.Add(this, &ShopRoutes::HandleOnSpecialOffers);
    landing.OnFeatureQuellin.Add(this, &StoryRoutes::HandleOnQuellinStoryPicked);
    landing.OnFeatureShopItem.Add(this, &ShopRoutes::HandleOnSpecialOffers);
    landing.OnFeaturePacks.Add(this, &ShopRoutes::HandleOnPromoPanelPacks);
    landing.OnEventPressed.Add(this, &PlayRoutes::HandleOnEventsWidget);
    landing.OnEventRewardPressed.Add(this, &PlayRoutes::HandleOnEventsWidgetReward);
    landing.OnStore.Add(this, [] { GoToTab(NavId::Store, NavId::Invalid, SlideStyle::Normal); });
}

// The page and the bars follow what really lies over them. Whatever is remembered of a window may outlive it, and would
// leave the menu empty.
void MainMenu::EachFrame() {
    if (!IsCurrent())
        return;
    const bool isUnderWay = PlayRoutes::IsUnderWay();
    // The sub state is passed on unchanged, only to make the listeners look again, since `Look`
    // depends on `_isUnderWay`. The exchange stores the new value first, so they already see the
    // new look.
    if (std::exchange(_isUnderWay, isUnderWay) != isUnderWay)
        OnSubStateChanged(SubState);
    // A picker covers the page but leaves `_isUnderWay` alone, so it doesn't take away the back
    // button and title.
    const bool isCovered = isUnderWay || IsBehindPicker();
    // Equal values mean that the page is wrong: there (true) while covered (true), so it is
    // hidden, or absent (false) while uncovered (false), so it is shown. When they differ nothing
    // needs doing, and no animation is started again.
    if (_hasPage && _landingWin && WindowUtils::IsThere(_landingWin->Object()) == isCovered)
        isCovered ? HidePage() : ShowPage();
}

void MainMenu::ShowPage() {
    AnimationUtils::PlayFadeInAnimation(_landingWin->Object());
    // Updated once it is active, because hidden parts don't load their pictures.
    _landingWin->UpdateUi();
}

void MainMenu::HidePage() {
    constexpr float HardlySeen = 0.1f;
    SceneObject& landing = _landingWin->Object();
    // A page that has hardly begun to fade in goes at once: with an alpha of 0.05 it vanishes
    // immediately, with 0.5 it fades out.
    AnimationUtils::PlayFadeOutAnimation(landing,
                                         {.Immediate = landing.GetComponent<CanvasGroup>()->Alpha() < HardlySeen});
}

void MainMenu::HandleOnQuests() {
    if (RefusesInDemo())
        return;
    SettingsManager::Instance()->HasShownQuests = false;
    QuestWin::ShowQuestWin(false, nullptr);
}

// --- Leaving ---

Routine MainMenu::StartExiting(std::string) {
    // Cleared first, so that `EachFrame` can't bring the page back while it is leaving.
    _hasPage = _isUnderWay = false;
    WinManager& windows = *WinManager::Instance();
    const std::string landing = MainMenuLandingWin::GetLandingWinName();
    // A visible page is animated out and destroyed once hidden. One that can't be seen needs no
    // animation and is destroyed directly.
    if (windows.IsWindowVisible(landing))
        MainMenuNavChangeAnimator::EnsureWindowGetsHidden(windows.GetWindow(landing), OnceHidden::Destroy);
    else
        windows.DestroyWindow(landing);
    // After a redirection the routine ends without this wait.
    if (!LeavesWithoutBlack())
        co_await EndOfFrame();
}

bool MainMenu::LeavesWithoutBlack() const {
    return _entryChecks->WasRedirection();
}
