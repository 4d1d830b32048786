#include <algorithm>

#include "app/landing/MainMenu.h"
#include "base/Log.h"
#include "engine/SceneObject.h"
#include "menu/StateMachine.h"
#include "menu/navigation/MainMenuNavData.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "modes/arena/SoloArena.h"
#include "modes/arena/VersusArena.h"
#include "modes/play/PlayWin.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Arena.h"
#include "services/features/matches/ArenaType.h"
#include "services/features/progress/Rewards.h"
#include "social/friends/FriendsWin.h"
#include "store/shop/PurchaseController.h"
#include "store/shop/ShopAccess.h"
#include "ui/neighbours/Tutorial.h"
#include "ui/options/OptionsData.h"
#include "ui/windows/WinManager.h"

namespace {

using NavId = MainMenuNavData::Id;
using MainMenuNavData::SlideStyle;

struct Tab {
    NavId Major;
    std::string_view State;
    // Back leaves it, also where the navigation shows no button for that.
    bool IsRoot = true;
    // Back leads to it through the navigation, and to this page of it.
    std::optional<NavId> PageOnReturn = {};
    bool IsInDemo = true;
};

constexpr Tab Tabs[] = {
    {.Major = NavId::Main, .State = "MainMenu", .PageOnReturn = NavId::Invalid},
    {.Major = NavId::Solo, .State = "SoloLandingState"},
    {.Major = NavId::Versus, .State = "VersusLandingState"},
    {.Major = NavId::Profile,
     .State = "PlayerProfileState",
     .PageOnReturn = NavId::Profile_Overview,
     .IsInDemo = false},
    {.Major = NavId::Store, .State = "StoreState", .PageOnReturn = NavId::Invalid, .IsInDemo = false},
    {.Major = NavId::Collection, .State = "CollectionLandingState", .IsRoot = false, .IsInDemo = false},
    {.Major = NavId::Events, .State = "EventsState", .PageOnReturn = NavId::Events_Overview},
};

template <class Key>
const Tab* FindTab(Key Tab::* by, std::type_identity_t<Key> key) {
    auto found = std::ranges::find(Tabs, key, by);
    return found == std::end(Tabs) ? nullptr : found;
}

void ReportInvalid(NavId navId) {
    if (navId == NavId::Invalid)
        Log::Error("Invalid main menu nav id sent to main menu.");
}

}  // namespace

// --- Tabs ---

void MainMenu::ListenToNavigation() {
    MainMenuNavManager& navigation = *MainMenuNavManager::Instance();
    navigation.OnNavEnterMajor.Add(this, [this](NavId id, SlideDirection) { HandleOnMainMenuNavEnterMajor(id); });
    navigation.OnNavExitMajor.Add(this, [this](NavId id, SlideDirection) { HandleOnMainMenuNavExitMajor(id); });
    navigation.OnBack.Add(this, [this] { HandleOnBackInternal(true); });
    navigation.MayEnterMajor = [](NavId id) { return FindTab(&Tab::Major, id)->IsInDemo || !RefusesInDemo(); };
    navigation.Init(*StateMachine());
}

bool MainMenu::IsStateRootNav(std::string_view stateName) {
    const Tab* tab = FindTab(&Tab::State, stateName);
    return tab && tab->IsRoot;
}

std::pair<NavId, NavId> MainMenu::GetNavIdsFromState(std::string_view stateName) {
    const Tab* tab = FindTab(&Tab::State, stateName);
    if (!tab || !tab->PageOnReturn)
        return {NavId::Invalid, NavId::Invalid};
    return {tab->Major, *tab->PageOnReturn};
}

// States also change without the navigation, which would keep the title and the tabs of the old one.
void MainMenu::FollowStateWithNavigation(const std::string& stateName) {
    if (const Tab* tab = FindTab(&Tab::State, stateName))
        MainMenuNavManager::Instance()->SetMajorNavigable(tab->Major, NavId::Invalid, SlideStyle::None);
}

void MainMenu::HandleOnMainMenuNavEnterMajor(NavId navId) {
    const Tab* tab = FindTab(&Tab::Major, navId);
    if (!tab)
        return ReportInvalid(navId);
    if (tab->State == CurrentStateName())
        return;
    if (navId == NavId::Store)
        HandleOnStore();
    else
        ChangeState(std::string(tab->State));
}

void MainMenu::HandleOnMainMenuNavExitMajor(NavId navId) {
    if (!FindTab(&Tab::Major, navId))
        return ReportInvalid(navId);
    if (navId == NavId::Main && _playWin && _playWin->Object().IsActiveSelf())
        _playWin->CloseWindow(false);
    PurchaseController::Instance()->ClosePurchasePicker();
}

// --- Back ---

bool MainMenu::HandleOnBackInternal(bool goToNewState) {
    if (auto purchases = PurchaseController::Instance(); purchases->IsPurchasePickerUp()) {
        if (!ShopAccess::IsTutorialDue())
            purchases->ClosePurchasePicker();
        return true;
    }
    ::StateMachine& machine = *StateMachine();
    MainMenuNavManager& navigation = *MainMenuNavManager::Instance();
    const bool isRoot = IsStateRootNav(CurrentStateName());
    if (!machine.CurrentState() || (!isRoot && !navigation.IsBackButtonVisible()))
        return true;
    Ref<State> state = machine.CurrentState()->GetComponent<State>();
    if (state->OnBack() || state->IsLocked())
        return true;
    if (state.Get() == this)
        return false;
    if (!goToNewState || state->IsExiting)
        return true;

    auto [major, minor] =
        GetNavIdsFromState(machine.HasPreviousState() ? machine.PreviousStateInfo().stateName : Name());
    if (!isRoot || major == NavId::Invalid) {
        machine.GoBackToPreviousState(Name());
        return true;
    }
    if (machine.HasPreviousState())
        machine.ClearPreviousStateOnNextStateChange();
    navigation.SetNavIds(major, minor, SlideStyle::Normal);
    return true;
}

// --- Options ---

void MainMenu::HandleOnOptions() {
    const std::string state = CurrentStateName();
    if ((state == "SoloArena" && TryShowArenaOptions(ArenaType::Solo)) ||
        (state == "VersusArena" && TryShowArenaOptions(ArenaType::Versus)))
        return;
    _optionsController.ToggleWindow(OptionsData::GetOptionSet(OptionsData::OptionSet::MAIN_MENU_OPTIONS));
}

bool MainMenu::TryShowArenaOptions(ArenaType arenaType) {
    using enum OptionsData::OptionSet;
    const bool isSolo = arenaType == ArenaType::Solo;
    auto run = ServicesManager::Instance()->Arena->FindRun(arenaType);
    if (!run || run->phase != ArenaPhase::MatchSelection || run->isCompleted)
        return false;
    _optionsController.ToggleWindow(OptionsData::GetOptionSet(isSolo ? SOLO_ARENA_OPTIONS : VERSUS_ARENA_OPTIONS));
    return true;
}

void MainMenu::HandleOnOptionsFromUiInputControllerGamepad() {
    if (!_optionsController.IsSettingsWinVisible() && !_optionsController.IsGlossaryWinVisible())
        HandleOnOptions();
}

// An Escape that nobody has used, or that lies before a window that wants an answer.
void MainMenu::HandleOnOptionsFromUiInputController() {
    if (!_optionsController.IsSettingsWinVisible())
        HandleOnOptions();
}

void MainMenu::HandleOnArenaResign(bool success) {
    const Ref<SceneObject>& state = StateMachine()->CurrentState();
    if (!success || !state)
        return;
    if (auto solo = state->GetComponent<SoloArena>())
        return solo->OnResignSucceeded();
    if (auto versus = state->GetComponent<VersusArena>())
        return versus->OnResignSucceeded();
    ServicesManager::Instance()->Arena->Refresh();
    ServicesManager::Instance()->Rewards->Refresh();
}
