#pragma once

#include <functional>
#include <string>

#include "app/prompts/AccountRegistrationPrompts.h"
#include "menu/State.h"
#include "onboarding/GlossaryController.h"
#include "services/features/matches/ArenaType.h"
#include "ui/options/OptionsController.h"
#include "ui/windows/UiInputController.h"

class EntryChecks;
class FriendsWin;
class MainMenuLandingWin;

// The first page of the menus. It goes on listening while other states are current, but can start no routine then: it
// decides what Back, Escape and the buttons of the bars do.
class MainMenu : public State, public UiInputController::EscHandler {
    DESCRIBED(MainMenu, State)

public:
    using Action = std::function<void()>;
    using NavId = MainMenuNavData::Id;

    ScreenLook Look() const override;
    Routine StartExiting(std::string nextState) override;
    bool LeavesWithoutBlack() const override;

    // ---- The page: MainMenu.cpp ----

    // It takes presses once it is unlocked. `onShown` also runs when there is none.
    void ShowLandingPage(Action onShown);
    void UnlockLandingPage();
    void HandleOnHelp();
    void HandleOnQuests();

    // ---- Back, tabs and options: BackAndTabs.cpp ----

    bool HandleEscape() override { return HandleOnBackInternal(true); }
    bool IsStateRootNav(const std::string& stateName) const;
    // The major and the minor one to go back to.
    std::pair<NavId, NavId> GetNavIdsFromState(const std::string& stateName) const;

    // ---- Friends, and guests: Guests.cpp ----

    // The one for this layout; the other one goes at the first call.
    Ref<FriendsWin> GetFriendsWin();
    bool IsFriendsWinOpen() const;
    void HandleOnDeals();
    static void ShowSocialComingSoonPopup();

private:
    // ---- MainMenu.cpp ----
    void Created() override;
    void ListenToWindows();
    void ListenToOverlay();
    void ListenTo(MainMenuLandingWin& landing);
    void HandleOnStateEntered(SceneObject& state);
    void HandleOnSubStateEntered();
    void HandleOnStateExited();
    void ReportPresence();
    void UpdateLandingWin();
    // Empty between two states.
    std::string CurrentStateName() const;

    // ---- BackAndTabs.cpp ----
    void ListenToNavigation();
    bool HandleOnBackInternal(bool goToNewState);
    void FollowStateWithNavigation(const std::string& stateName);
    void HandleOnMainMenuNavEnterMajor(NavId navId);
    void HandleOnMainMenuNavExitMajor(NavId navId);
    void HandleOnOptions();
    bool TryShowArenaOptions(ArenaType arenaType);
    void HandleOnOptionsFromUiInputController();
    void HandleOnOptionsFromUiInputControllerGamepad();
    void HandleOnArenaResign(bool success);

    // ---- Guests.cpp ----
    using RegistrationPromptType = AccountRegistrationPrompts::RegistrationPromptType;
    void HandleNavigationWithRegistrationPrompt(RegistrationPromptType registrationType, Action onAlreadyRegistered,
                                                Action onSignUpLater);
    void HandleOnSignUpNowPressed();
    void StartTransitionToStore(const Action& onComplete);
    void HandleOnStore();
    void HandleOnFriends();

    Ref<AccountRegistrationPrompts> _accountRegistrationPrompts;
    Ref<FriendsWin> _friendsWinDesktop;
    Ref<FriendsWin> _friendsWinMobile;

    Ref<EntryChecks> _entryChecks;
    Ref<FriendsWin> _friendsWin;
    Ref<MainMenuLandingWin> _landingWin;
    OptionsController _optionsController;
    GlossaryController _glossaryController;
    Action _onAccountRegistrationCancelled;
};
