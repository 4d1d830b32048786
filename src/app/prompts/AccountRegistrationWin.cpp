/*
 * Runs the registration window from its creation to its end, with one tab for a new account and
 * one for linking an existing one. UpdateUi works out what is visible from the active tab and
 * _createAccountState; the handlers change one of these and then call it. A new account goes from
 * the form to the terms, then through CreateAccount to HandleUpgraded. Linking goes from the login
 * window through LinkAccount to HandleTransferred.
 */
#include "app/prompts/AccountRegistrationWin.h"

#include "app/prompts/AccountRegistrationForm.h"
#include "app/prompts/AccountRegistrationTerms.h"
#include "app/prompts/LoginWin.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/input/TabGroup.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/QuorrinWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(AccountRegistrationWin, _closeButton, _sizingTransform, _registrationTabNav, _registrationTabPanels,
         _createAccountForm, _createAccountTermsConfirm, _loginWin);

// WinManager loads, finds and destroys the window by this name, so all calls have to use the same
// one.
static constexpr const char* RegistrationWindowName = "AccountRegistrationWin";

// --- The window ---

void AccountRegistrationWin::Create(std::function<void(AccountRegistrationWin&)> onCreated,
                                    std::function<void()> onMissing) {
    // Runs on the loaded window and sizes it before the caller gets it, so the caller never shows
    // it at the wrong scale. Showing it is left to the caller.
    auto prepare = [onCreated](SceneObject& window) {
        auto registration = window.GetComponent<AccountRegistrationWin>();
        if (!PlatformUtils::IsMobileLayout())
            registration->SizeForPc();
        onCreated(*registration);
    };
    WinManager& windows = *WinManager::Instance();
    windows.WhenMissing(windows.PreloadWin(RegistrationWindowName, prepare), std::move(onMissing));
}

void AccountRegistrationWin::SizeForPc() {
    // Shrinks width and height alike: 1000 units become 840. Depth stays at 1.
    constexpr float Scale = 0.84f;
    _sizingTransform->Transform().SetLocalScale({Scale, Scale, 1});
}

void AccountRegistrationWin::Show() {
    WinManager::Instance()->MoveToFront(Object());
    AnimationUtils::PlayStandardInAnimation(Object());
}

void AccountRegistrationWin::HideAndDestroy() {
    WinManager::Instance()->HideAndDestroyWindow(RegistrationWindowName);
}

void AccountRegistrationWin::SetAccountLinkingLoadingWinActive(bool isActive) {
    // Works on the window registered under the name, and does nothing if there is none, for
    // instance after it was destroyed.
    Ref<SceneObject> window = WinManager::Instance()->GetWindow(RegistrationWindowName);
    if (!window)
        return;
    // The loading screen lasts as long as this member holds it. A second emplace replaces the
    // first, so one reset is enough however often it was switched on.
    auto& loadingScreen = window->GetComponent<AccountRegistrationWin>()->_loadingScreen;
    if (isActive)
        loadingScreen.emplace("TransferResult", LoadingScreenOptions{.HasClearBg = true});
    else
        loadingScreen.reset();
}

void AccountRegistrationWin::Created() {
    _closeButton->OnClick.Add(this, &AccountRegistrationWin::ConfirmClose);
    // From the fields, a gamepad finds no way to that button.
    GetComponent<QuorrinWindow>()->CancelHandler = [this](UiEvent& event) {
        // Used up even while a response is awaited, so that cancel does nothing then instead of
        // being handled elsewhere.
        event.Use();
        if (!_createAccountIsWaitingOnResponse)
            ConfirmClose();
    };
    _registrationTabNav->OnTabSelected.Add(this, &AccountRegistrationWin::SetActiveTab);
    // Each country has its own terms, which the player has not seen yet.
    _createAccountForm->OnCountryChanged.Add(this, [this] { _createAccountTermsConfirm->WithdrawAgreement(); });
    _createAccountForm->OnNextPressed.Add(this, [this] { SetCreateAccountState(CreateAccountState::ConfirmTerms); });
    _createAccountTermsConfirm->OnBackPressed.Add(this,
                                                  [this] { SetCreateAccountState(CreateAccountState::FillForm); });
    _createAccountTermsConfirm->OnCreatePressed.Add(this, &AccountRegistrationWin::CreateAccount);
}

void AccountRegistrationWin::Enabled() {
    // Set directly and not through SetCreateAccountState, so that UpdateUi runs once, after both
    // parts have been reset. The active tab is kept, and if that is the linking tab, UpdateUi asks
    // for the login again.
    _createAccountState = CreateAccountState::FillForm;
    _createAccountForm->Reset();
    _createAccountTermsConfirm->Reset();
    UpdateUi();
}

void AccountRegistrationWin::SetActiveTab(int tab) {
    auto chosen = static_cast<AccountRegistrationTab>(tab);
    // Choosing the open tab again would otherwise reload the terms or ask for the login a second
    // time.
    if (chosen == _activeRegistrationTabIndex)
        return;
    _activeRegistrationTabIndex = chosen;
    UpdateUi();
}

void AccountRegistrationWin::UpdateUi() {
    for (size_t i = 0; i < _registrationTabPanels.size(); i++) {
        SceneObject& panel = *_registrationTabPanels[i];
        // The position of a panel is the value of its tab in AccountRegistrationTab, so both must
        // keep the same order.
        bool isChosen = i == static_cast<size_t>(_activeRegistrationTabIndex);
        // Animates only panels whose state changes. UpdateUi also runs for each step within a tab,
        // and the open panel would otherwise appear anew each time.
        if (isChosen && !panel.IsActiveSelf())
            AnimationUtils::PlayStandardInAnimation(panel);
        else if (!isChosen && panel.IsActiveSelf())
            AnimationUtils::PlayStandardOutAnimation(panel);
    }
    if (_activeRegistrationTabIndex == AccountRegistrationTab::LinkAccount)
        return AskForLogin();
    bool isConfirming = _createAccountState == CreateAccountState::ConfirmTerms;
    _createAccountForm->Object().SetActive(!isConfirming);
    _createAccountTermsConfirm->Object().SetActive(isConfirming);
    // Reads the country at this moment, so the terms belong to what is chosen in the form now.
    if (isConfirming)
        _createAccountTermsConfirm->ShowTermsOf(_createAccountForm->CountryCode());
}

void AccountRegistrationWin::SetCreateAccountState(CreateAccountState state) {
    _createAccountState = state;
    UpdateUi();
}

void AccountRegistrationWin::ConfirmClose() {
    Notices::Ask({.BodyText = Localized("registration.cancel.areyousure.message"),
                  .ConfirmBtnText = Localized("registration.cancel.areyousure.yes"),
                  .CancelBtnText = Localized("registration.cancel.areyousure.no"),
                  .ConfirmCallback = Bound(this, &AccountRegistrationWin::HideAndDestroy)});
}

void AccountRegistrationWin::ShowCompletion() {
    Notices::Insist("registration.thanks.RegistedNowTitle", Localized("registration.thanks.RegistedNow"));
}

// --- A new account ---

void AccountRegistrationWin::CreateAccount() {
    const std::optional<std::vector<int32_t>> documentIds = _createAccountTermsConfirm->AgreedDocumentIds();
    // Asked again although the buttons are locked for such cases, because the request must go out
    // once, with valid data and with an agreement. The ids are read below only after this test.
    if (_createAccountIsWaitingOnResponse || !_createAccountForm->IsDataValid() || !documentIds)
        return;
    // Set before the request starts. If the answer came within the call, setting it afterwards
    // would leave the window waiting for good.
    _createAccountIsWaitingOnResponse = true;
    _loadingScreen.emplace("CreateAccount", LoadingScreenOptions{.IsImmediate = true, .HasClearBg = true});

    AuthBase::UpgradeAccountRequest registration = _createAccountForm->Registration();
    // The form leaves the ids out, as the agreement is held by the terms.
    registration.legalDocumentIds = *documentIds;
    OrvoAccountUpgrading::UpgradeAccount(registration, Bound(this, &AccountRegistrationWin::HandleUpgraded));
}

void AccountRegistrationWin::HandleUpgraded(OrvoAccountUpgrading::AccountUpgradeResult result) {
    _createAccountIsWaitingOnResponse = false;
    _loadingScreen.reset();
    // The window goes after a refusal too. It is destroyed only when the animation has ended, and
    // the callback finds it by name, so it holds no pointer to this object.
    AnimationUtils::PlayStandardOutAnimation(
        Object(), {.CompleteCallback = [] { WinManager::Instance()->DestroyWindow(RegistrationWindowName); }});
    // The services have told of a refusal.
    if (result == OrvoAccountUpgrading::AccountUpgradeResult::Success)
        ShowCompletion();
}

// --- An account that there is ---

void AccountRegistrationWin::AskForLogin() {
    _loginWin->Ask([this](const UsernameAndPassword& credentials) { LinkAccount(credentials); });
}

void AccountRegistrationWin::LinkAccount(const UsernameAndPassword& credentials) {
    // Hidden but not destroyed while the transfer runs, because HandleTransferred needs the window
    // again after a refusal.
    AnimationUtils::PlayStandardOutAnimation(Object());
    OrvoAccountTransfer::Transfer(credentials, Bound(this, &AccountRegistrationWin::HandleTransferred));
}

void AccountRegistrationWin::HandleTransferred(OrvoAccountTransfer::TransferResult result) {
    using enum OrvoAccountTransfer::TransferResult;
    // The client restarts, and this window ends with it.
    if (result == SuccessWithReboot)
        return;
    // Comes before HideAndDestroy, since it finds the window by its name.
    SetAccountLinkingLoadingWinActive(false);
    if (result == Success) {
        HideAndDestroy();
        return ShowCompletion();
    }
    // Any other result is a refusal, and the player gets the window back to try again. If it had
    // faded out completely, appearing runs Enabled, which opens the login through UpdateUi. The
    // test below keeps it from being asked for twice.
    AnimationUtils::PlayStandardInAnimation(Object());
    // After a quick refusal this window was still fading out, and appearing again has not opened the login.
    if (!_loginWin->Object().IsActiveSelf())
        AskForLogin();
}
