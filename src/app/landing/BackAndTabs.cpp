/*
 * Connects the tabs, the Back button, Escape and the options button to the state machine of the
 * menus. A pressed tab is turned into a change of state, and a state entered by other means moves
 * the tabs along with it. Back first offers itself to the purchase picker and the current state,
 * then leaves either through the tabs or through the history of the state machine. Init has to run
 * before the rest, as nearly all of it reads the state machine.
 */
#include "app/landing/BackAndTabs.h"

#include "base/Log.h"
#include "engine/SceneObject.h"
#include "menu/DemoMode.h"
#include "menu/StateMachine.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "modes/arena/ArenaState.h"
#include "modes/play/PlayWin.h"
#include "modes/play/PlayWindows.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Arena.h"
#include "services/features/progress/Rewards.h"
#include "store/shop/PurchaseController.h"
#include "store/shop/ShopAccess.h"
#include "ui/neighbours/Tutorial.h"
#include "ui/options/OptionsData.h"
#include "ui/windows/WinManager.h"

DESCRIBE(BackAndTabs) {}

namespace {

constexpr const char* MainPage = "MainMenu";

using NavId = MainMenuNavData::Id;
using MainMenuNavData::SlideStyle;

void ReportInvalid(NavId navId) {
    // Another id without a state is passed over silently.
    if (navId == NavId::Invalid)
        Log::Error("Invalid main menu nav id sent to main menu.");
}

}  // namespace

void BackAndTabs::Init(::StateMachine& stateMachine) {
    // Set first, because ListenToNavigation already dereferences it.
    _stateMachine = &stateMachine;
    ListenToNavigation();
    stateMachine.OnStateEntered.Add(this, [this](SceneObject& state) { FollowStateWithNavigation(state.Name()); });

    UiInputController& input = *WinManager::Instance()->GetUiInputController();
    input.OnOptions.Add(this, &BackAndTabs::HandleOnOptionsFromUiInputController);
    input.OnGamepadOptions.Add(this, &BackAndTabs::HandleOnOptionsFromUiInputControllerGamepad);
    _optionsController.OnArenaResign.Add(this, &BackAndTabs::HandleOnArenaResign);
}

std::string BackAndTabs::CurrentStateName() const {
    const Ref<SceneObject>& current = _stateMachine->CurrentState();
    return current ? current->Name() : "";
}

// --- Tabs ---

void BackAndTabs::ListenToNavigation() {
    MainMenuNavManager& navigation = *MainMenuNavManager::Instance();
    navigation.OnNavEnterMajor.Add(this, [this](NavId id, SlideDirection) { HandleOnMainMenuNavEnterMajor(id); });
    navigation.OnNavEnterMajorAgain.Add(this, [this](NavId id) {
        // The shop may lie over the screen that the player wants to see.
        PurchaseController::Instance()->ClosePurchasePicker();
        HandleOnMainMenuNavEnterMajor(id);
    });
    navigation.OnNavExitMajor.Add(this, [this](NavId id, SlideDirection) { HandleOnMainMenuNavExitMajor(id); });
    navigation.OnBack.Add(this, [this] { HandleOnBackInternal(true); });
    // RefusesInDemo is asked only for a screen that is not part of the demo.
    navigation.MayEnterMajor = [&machine = *_stateMachine](NavId id) {
        return machine.LookOf(machine.FindStateOf(id)).IsInDemo || !RefusesInDemo();
    };
    navigation.Init(*_stateMachine);
}

bool BackAndTabs::IsStateRootNav(const std::string& stateName) const {
    return _stateMachine->LookOf(stateName).IsRoot;
}

std::pair<NavId, NavId> BackAndTabs::GetNavIdsFromState(const std::string& stateName) const {
    const ScreenLook look = _stateMachine->LookOf(stateName);
    // Without a page to return to, the tab is withheld as well, and Back then uses the history
    // instead of the tabs.
    if (!look.PageOnReturn)
        return {NavId::Invalid, NavId::Invalid};
    return {look.Tab, *look.PageOnReturn};
}

// States also change without the navigation, which would keep the title and the tabs of the old one.
void BackAndTabs::FollowStateWithNavigation(const std::string& stateName) {
    if (const NavId tab = _stateMachine->LookOf(stateName).Tab; tab != NavId::Invalid)
        MainMenuNavManager::Instance()->SetMajorNavigable(tab, NavId::Invalid, SlideStyle::None);
}

void BackAndTabs::HandleOnMainMenuNavEnterMajor(NavId navId) {
    const std::string state = _stateMachine->FindStateOf(navId);
    if (state.empty())
        return ReportInvalid(navId);
    // The tabs also follow the states, so a tab can be entered whose state is already current.
    // Going there again would start the screen anew.
    if (state == CurrentStateName())
        return;
    // The store is not entered here. Whoever listens to OnStore decides whether and when to go
    // there.
    if (navId == NavId::Store)
        OnStore();
    else
        StateMachine::GoTo({state});
}

void BackAndTabs::HandleOnMainMenuNavExitMajor(NavId navId) {
    if (_stateMachine->FindStateOf(navId).empty())
        return ReportInvalid(navId);
    const Ref<PlayWin>& playWin = PlayWindows::Instance()->GetPlayWin();
    // The choice of a deck for a challenge belongs to no page, and a friend is waiting for it.
    const bool isForChallenge = playWin->GetPlayMode() == SettingsData::PlayMode::Challenge;
    // Leaving the main tab closes the play window, which would otherwise stay open over the next
    // screen.
    if (navId == NavId::Main && playWin->Object().IsActiveSelf() && !isForChallenge)
        playWin->CloseWindow();
    PurchaseController::Instance()->ClosePurchasePicker();
}

// --- Back ---

bool BackAndTabs::HandleOnBackInternal(bool goToNewState) {
    // An open picker takes the press, even when a due tutorial keeps it open. True means that the
    // press is used up, not that something has changed.
    if (auto purchases = PurchaseController::Instance(); purchases->IsPurchasePickerUp()) {
        if (!ShopAccess::IsTutorialDue())
            purchases->ClosePurchasePicker();
        return true;
    }
    ::StateMachine& machine = *_stateMachine;
    MainMenuNavManager& navigation = *MainMenuNavManager::Instance();
    const bool isRoot = IsStateRootNav(CurrentStateName());
    // Between two states, or on an inner screen whose Back button is hidden, the press is
    // swallowed.
    if (!machine.CurrentState() || (!isRoot && !navigation.IsBackButtonVisible()))
        return true;
    Ref<State> state = machine.CurrentState()->GetComponent<State>();
    // The state is asked before the lock is checked, so it can handle Back itself even while the
    // machine is locked.
    if (state->OnBack() || machine.IsLocked())
        return true;
    // Nothing lies behind the main page. HandleEscape passes this false on, which leaves the
    // Escape to others, such as the one that opens the options.
    if (state->Name() == MainPage)
        return false;
    // A state that is already leaving swallows a second press.
    if (!goToNewState || state->IsExiting)
        return true;

    auto [major, minor] =
        GetNavIdsFromState(machine.HasPreviousState() ? machine.PreviousStateInfo().stateName : MainPage);
    // A root screen with a known tab behind it goes back through the tabs; anything else uses the
    // history. For example, if the previous state has no PageOnReturn, major is Invalid and the
    // machine goes back by itself.
    if (!isRoot || major == NavId::Invalid) {
        machine.GoBackToPreviousState(MainPage);
        return true;
    }
    // Has to be asked for before the navigation starts the change. Otherwise the screen being left
    // could become the previous one, and Back would swing between two tabs.
    if (machine.HasPreviousState())
        machine.ClearPreviousStateOnNextStateChange();
    navigation.SetNavIds(major, minor, SlideStyle::Normal);
    return true;
}

// --- Options ---

void BackAndTabs::HandleOnOptions() {
    const std::string state = CurrentStateName();
    if ((state == "SoloArena" && TryShowArenaOptions(ArenaType::Solo)) ||
        (state == "VersusArena" && TryShowArenaOptions(ArenaType::Versus)))
        return;
    _optionsController.ToggleWindow(OptionsData::GetOptionSet(OptionsData::OptionSet::MAIN_MENU_OPTIONS));
}

bool BackAndTabs::TryShowArenaOptions(ArenaType arenaType) {
    using enum OptionsData::OptionSet;
    const bool isSolo = arenaType == ArenaType::Solo;
    auto run = Services().Arena->FindRun(arenaType);
    // Without an open run that is choosing its match there is nothing to resign from here, and the
    // caller shows the options of the main menu instead.
    if (!run || run->phase != ArenaPhase::MatchSelection || run->isCompleted)
        return false;
    _optionsController.ToggleWindow(OptionsData::GetOptionSet(isSolo ? SOLO_ARENA_OPTIONS : VERSUS_ARENA_OPTIONS));
    return true;
}

// Unlike Escape, this button works on inner screens too. Nothing has filtered the press
// beforehand, so the glossary is checked here.
void BackAndTabs::HandleOnOptionsFromUiInputControllerGamepad() {
    if (!_optionsController.IsSettingsWinVisible() && !_optionsController.IsGlossaryWinVisible())
        HandleOnOptions();
}

// For an Escape that nobody has used (the glossary does), or that met a dialog which only closes with an answer.
void BackAndTabs::HandleOnOptionsFromUiInputController() {
    // On inner screens Escape means Back, and the daily rewards must not be covered by the
    // options.
    const bool mayOpenHere =
        IsStateRootNav(CurrentStateName()) && !WinManager::Instance()->IsWindowVisible("DailyRewardsWin");
    if (!_optionsController.IsSettingsWinVisible() && (mayOpenHere || Tutorial::Get().IsConfirmTextboxVisible()))
        HandleOnOptions();
}

void BackAndTabs::HandleOnArenaResign(bool success) {
    const Ref<SceneObject>& state = _stateMachine->CurrentState();
    if (!success || !state)
        return;
    // In an arena the state deals with the result itself. Elsewhere no screen does, so the data is
    // fetched again directly.
    if (auto arena = state->GetComponent<ArenaState>())
        return arena->OnResignSucceeded();
    Services().Arena->Refresh();
    Services().Rewards->Refresh();
}
