#pragma once

#include <functional>
#include <string>

#include "app/prompts/AccountRegistrationPrompts.h"
#include "menu/State.h"
#include "onboarding/GlossaryController.h"

class BackAndTabs;
class EntryChecks;
class FriendsWin;
class MainMenuLandingWin;

// The first page of the menus. It goes on listening to the buttons of the bars while other states are current, but can
// start no routine then.
class MainMenu : public State {
    DESCRIBED(MainMenu, State)

public:
    using Action = std::function<void()>;
    using NavId = MainMenuNavData::Id;

    ScreenLook Look() const override;
    Routine StartExiting(std::string nextState) override;
    bool LeavesWithoutBlack() const override;

    // ---- The page: MainMenu.cpp ----

    // The page takes presses only after `UnlockLandingPage`. `onShown` also runs when the page cannot be loaded.
    void ShowLandingPage(Action onShown);
    void UnlockLandingPage();
    // These open the glossary and the quests.
    void HandleOnHelp() { _glossaryController.ShowGlossaryWindow(); }
    void HandleOnQuests();

    // ---- Friends, and guests: MainMenuGuests.cpp ----

    // The panel for this layout. The first call destroys the one for the other layout.
    Ref<FriendsWin> GetFriendsWin();
    bool IsFriendsWinOpen() const;
    // No button leads here yet.
    void HandleOnDeals();
    static void ShowSocialComingSoonPopup();

private:
    // ---- MainMenu.cpp ----
    void Created() override;
    void EachFrame() override;
    void ListenToWindows();
    void ListenToOverlay();
    void ListenTo(MainMenuLandingWin& landing);
    void HandleOnStateEntered(SceneObject& state);
    void HandleOnStateLeaving();
    void HandleOnStateExited();
    void ReportPresence();
    void ShowPage();
    void HidePage();

    // ---- MainMenuGuests.cpp ----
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
    Ref<BackAndTabs> _backAndTabs;
    Ref<FriendsWin> _friendsWin;
    Ref<MainMenuLandingWin> _landingWin;
    // True from the moment when the entry checks have brought the page until the player leaves the menu.
    bool _hasPage = false;
    // The choice of a mode or deck lies over the page, or the wait for an opponent.
    bool _isUnderWay = false;
    GlossaryController _glossaryController;
    Action _onAccountRegistrationCancelled;
};
