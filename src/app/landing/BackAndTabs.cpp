#include "app/landing/MainMenu.h"
#include "base/Log.h"
#include "engine/SceneObject.h"
#include "menu/DemoMode.h"
#include "menu/StateMachine.h"
#include "menu/navigation/MainMenuNavData.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "modes/arena/SoloArena.h"
#include "modes/arena/VersusArena.h"
#include "modes/play/PlayWin.h"
#include "modes/play/PlayWindows.h"
#include "services/core/ServicesManager.h"
#include "services/features/matches/Arena.h"
#include "services/features/matches/ArenaType.h"
#include "services/features/progress/Rewards.h"
#include "store/shop/PurchaseController.h"
#include "store/shop/ShopAccess.h"
#include "ui/options/OptionsData.h"

namespace {

using NavId = MainMenuNavData::Id;
using MainMenuNavData::SlideStyle;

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
    navigation.MayEnterMajor = [&machine = *StateMachine()](NavId id) {
        return machine.LookOf(machine.FindStateOf(id)).IsInDemo || !RefusesInDemo();
    };
    navigation.Init(*StateMachine());
}

bool MainMenu::IsStateRootNav(const std::string& stateName) const {
    return StateMachine()->LookOf(stateName).IsRoot;
}

std::pair<NavId, NavId> MainMenu::GetNavIdsFromState(const std::string& stateName) const {
    const ScreenLook look = StateMachine()->LookOf(stateName);
    if (!look.PageOnReturn)
        return {NavId::Invalid, NavId::Invalid};
    return {look.Tab, *look.PageOnReturn};
}

// States also change without the navigation, which would keep the title and the tabs of the old one.
void MainMenu::FollowStateWithNavigation(const std::string& stateName) {
    if (const NavId tab = StateMachine()->LookOf(stateName).Tab; tab != NavId::Invalid)
        MainMenuNavManager::Instance()->SetMajorNavigable(tab, NavId::Invalid, SlideStyle::None);
}

void MainMenu::HandleOnMainMenuNavEnterMajor(NavId navId) {
    const std::string state = StateMachine()->FindStateOf(navId);
    if (state.empty())
        return ReportInvalid(navId);
    if (state == CurrentStateName())
        return;
    if (navId == NavId::Store)
        HandleOnStore();
    else
        ChangeState(state);
}

void MainMenu::HandleOnMainMenuNavExitMajor(NavId navId) {
    if (StateMachine()->FindStateOf(navId).empty())
        return ReportInvalid(navId);
    const Ref<PlayWin>& playWin = PlayWindows::Instance()->GetPlayWin();
    if (navId == NavId::Main && playWin->Object().IsActiveSelf())
        playWin->CloseWindow(false);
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
