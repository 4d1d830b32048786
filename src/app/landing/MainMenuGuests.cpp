/*
 * Puts an invitation to register in front of some actions and chooses the friends panel that fits
 * the layout. Callers give `HandleNavigationWithRegistrationPrompt` one action for registered
 * players and one for guests who put it off. The second is also kept in
 * `_onAccountRegistrationCancelled`, from where `HandleOnSignUpNowPressed` takes it once the
 * registration window has closed.
 */
#include <utility>

#include "app/landing/MainMenu.h"
#include "app/prompts/AccountRegistrationWin.h"
#include "engine/Bound.h"
#include "menu/DemoMode.h"
#include "services/core/ServicesManager.h"
#include "services/core/auth/AuthData.h"
#include "social/friends/FriendsWin.h"
#include "store/shop/ShopAccess.h"
#include "ui/PlatformUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"

// A guest is invited to create an account on the way to the store and to friends.

void MainMenu::HandleNavigationWithRegistrationPrompt(RegistrationPromptType registrationType,
                                                      Action onAlreadyRegistered, Action onSignUpLater) {
    // Missing account data counts as registered, so nobody is held up by a prompt then.
    const Ptr<AuthData>& account = Services().AuthData();
    if (!account || !account->isLimitedAccount)
        return onAlreadyRegistered();
    const SettingsManager& settings = *SettingsManager::Instance();
    // Only the warning can be switched off, by either of the two settings. The incentives prompt
    // ignores both.
    if (registrationType == RegistrationPromptType::Warning &&
        (settings.GetSettings()._dontShowRegistrationWarningPrompt ||
         settings.DontShowRegistrationWarningPromptNonPersistent))
        return onSignUpLater();
    // The copy must be made before the next line moves the action away.
    _onAccountRegistrationCancelled = onSignUpLater;
    _accountRegistrationPrompts->Show(registrationType, std::move(onSignUpLater));
}

void MainMenu::HandleOnSignUpNowPressed() {
    // Goes on even without a new account, because the player has left the page already.
    auto goOn = Bound(this, [this] {
        // The member is emptied before the action runs, so a second call finds nothing and can't
        // lead the player on twice.
        if (Action next = std::exchange(_onAccountRegistrationCancelled, nullptr))
            next();
    });
    auto show = [this, goOn](AccountRegistrationWin& window) {
        window.Show();
        window.OnClosed.Add(this, goOn);
    };
    AccountRegistrationWin::Create(Bound(this, show), goOn);
}

// --- The store ---

void MainMenu::StartTransitionToStore(const Action& onComplete) {
    // While the shop's tutorial is due, guests go straight on without the prompt.
    if (ShopAccess::IsTutorialDue())
        onComplete();
    else
        HandleNavigationWithRegistrationPrompt(RegistrationPromptType::Warning, onComplete, onComplete);
}

void MainMenu::HandleOnStore() {
    if (!RefusesInDemo())
        StartTransitionToStore(Bound(this, [this] { ChangeState("StoreState"); }));
}

static void Tell(const std::string& title, const std::string& body, const std::string& confirm) {
    Notices::Tell({.TitleText = title, .BodyText = body, .ConfirmBtnText = confirm});
}

// In reserve: no button leads here, and there is no such window.
void MainMenu::HandleOnDeals() {
    auto show = [] { Tell("TODO", "Show Deals Window", "OK"); };
    if (!RefusesInDemo())
        HandleNavigationWithRegistrationPrompt(RegistrationPromptType::Warning, show, show);
}

// --- Friends ---

Ref<FriendsWin> MainMenu::GetFriendsWin() {
    // The choice is made once. A later change of layout has no effect, because the other panel has
    // been destroyed.
    if (_friendsWin)
        return _friendsWin;
    bool isMobile = PlatformUtils::IsMobileLayout();
    _friendsWin = isMobile ? _friendsWinMobile : _friendsWinDesktop;
    SceneObject::Destroy(&(isMobile ? _friendsWinDesktop : _friendsWinMobile)->Object());
    _friendsWin->Object().SetActive(true);
    return _friendsWin;
}

bool MainMenu::IsFriendsWinOpen() const {
    // Before a panel has been chosen the answer is false, and asking doesn't choose one.
    return _friendsWin && _friendsWin->IsFriendsPanelVisible();
}

// Guests see the invitation in place of the panel.
void MainMenu::HandleOnFriends() {
    // The action for putting it off is empty: unlike on the way to the store, a guest who declines
    // gets no further.
    if (!RefusesInDemo())
        HandleNavigationWithRegistrationPrompt(RegistrationPromptType::Incentives,
                                               Bound(this, [this] { _friendsWin->ToggleFriendsPanel(); }), [] {});
}

void MainMenu::ShowSocialComingSoonPopup() {
    if (!RefusesInDemo())
        Tell(Localized("common.comingsoon"), Localized("607692afb42d2d740b16a30fc896be8e"),
             Localized("common.dialog.ok"));
}
