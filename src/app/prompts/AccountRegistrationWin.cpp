#include "app/prompts/AccountRegistrationWin.h"

#include "app/prompts/LoginWin.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "ui/PlatformUtils.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/display/LongScroll.h"
#include "ui/input/TabGroup.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

DESCRIBE(AccountRegistrationWin) {
    FIELD(InputFieldDefault);
    FIELD(InputFieldSelect);
    FIELD(InputFieldInvalid);
    FIELD(InputFieldValid);
    FIELD(_closeButton);
    FIELD(_sizingTransform);
    FIELD(_registrationTabNav);
    FIELD(_registrationTabPanels);
    FIELD(_createAccountForm);
    FIELD(_createAccountTermsConfirm);
    FIELD(_createUsernameInput);
    FIELD(_createUsernameErr);
    FIELD(_createUsernameErrText);
    FIELD(_createEmailInput);
    FIELD(_createEmailErr);
    FIELD(_createEmailErrText);
    FIELD(_createPwdInput);
    FIELD(_createPwdErr);
    FIELD(_createQuestionDropdown);
    FIELD(_createSecurityAnswerInput);
    FIELD(_createSecurityAnswerErr);
    FIELD(_createCountryDropdown);
    FIELD(_createSubscribeToggle);
    FIELD(_createNextButton);
    FIELD(_createConfirmTermsToggle);
    FIELD(_createConfirmTermsToggleText);
    FIELD(_createConfirmBackButton);
    FIELD(_createConfirmCreateAcctButton);
    FIELD(_termsTabNav);
    FIELD(_termsButtons);
    FIELD(_termsLongScroll);
    FIELD(_loadingUi);
    FIELD(_esrbLogo);
    FIELD(_loginWin);
}

static constexpr const char* WindowName = "AccountRegistrationWin";

// --- The window ---

void AccountRegistrationWin::Create(std::function<void(AccountRegistrationWin&)> onCreated,
                                    std::function<void()> onMissing) {
    auto prepare = [onCreated](SceneObject& window) {
        auto registration = window.GetComponent<AccountRegistrationWin>();
        if (!PlatformUtils::IsMobileLayout())
            registration->SizeForPc();
        onCreated(*registration);
    };
    WinManager& windows = *WinManager::Instance();
    windows.WhenMissing(windows.PreloadWin(WindowName, prepare), std::move(onMissing));
}

void AccountRegistrationWin::SizeForPc() {
    constexpr float Scale = 0.84f;
    _sizingTransform->Transform().SetLocalScale({Scale, Scale, 1});
}

void AccountRegistrationWin::Show() {
    WinManager::Instance()->MoveToFront(Object());
    AnimationUtils::PlayStandardInAnimation(Object());
}

void AccountRegistrationWin::HideAndDestroy() {
    WinManager::Instance()->HideAndDestroyWindow(WindowName);
}

void AccountRegistrationWin::SetAccountLinkingLoadingWinActive(bool isActive) {
    Ref<SceneObject> window = WinManager::Instance()->GetWindow(WindowName);
    if (!window)
        return;
    auto& loadingScreen = window->GetComponent<AccountRegistrationWin>()->_loadingScreen;
    if (isActive)
        loadingScreen.emplace("TransferResult", LoadingScreenOptions{.HasClearBg = true});
    else
        loadingScreen.reset();
}

void AccountRegistrationWin::Created() {
    _closeButton->OnClick.Add(this, &AccountRegistrationWin::ConfirmClose);
    _registrationTabNav->OnTabSelected = [this](int tab) { SetActiveTab(tab); };
    ListenToForm();
    ListenToTerms();
}

void AccountRegistrationWin::Enabled() {
    WinManager::Instance()->GetUiInputController()->AddEscHandler(*this);
    _createAccountState = CreateAccountState::FillForm;
    _currentLegalTextType = LegalTextType::EULA;
    ResetForm();
    UpdateUi();
}

void AccountRegistrationWin::Disabled() {
    if (auto manager = WinManager::Instance())
        manager->GetUiInputController()->RemoveEscHandler(*this);
}

void AccountRegistrationWin::EachFrame() {
    if (_createAccountState != CreateAccountState::FillForm)
        return;
    _accountChecksState = _accountChecks.RefreshChecks();
    ShowFields();
    UpdateNextButton();
}

void AccountRegistrationWin::SetActiveTab(int tab) {
    auto chosen = static_cast<AccountRegistrationTab>(tab);
    if (chosen == _activeRegistrationTabIndex)
        return;
    _activeRegistrationTabIndex = chosen;
    UpdateUi();
}

void AccountRegistrationWin::UpdateUi() {
    _documentLoad.Stop();
    for (size_t i = 0; i < _registrationTabPanels.size(); i++) {
        SceneObject& panel = *_registrationTabPanels[i];
        bool isChosen = i == static_cast<size_t>(_activeRegistrationTabIndex);
        if (isChosen && !panel.IsActiveSelf())
            AnimationUtils::PlayStandardInAnimation(panel);
        else if (!isChosen && panel.IsActiveSelf())
            AnimationUtils::PlayStandardOutAnimation(panel);
    }
    if (_activeRegistrationTabIndex == AccountRegistrationTab::LinkAccount)
        return AskForLogin();
    bool isConfirming = _createAccountState == CreateAccountState::ConfirmTerms;
    _createAccountForm->SetActive(!isConfirming);
    _createAccountTermsConfirm->SetActive(isConfirming);
    if (isConfirming)
        UpdateTerms();
}

bool AccountRegistrationWin::HandleEscape() {
    if (!_createAccountIsWaitingOnResponse)
        ConfirmClose();
    return true;
}

void AccountRegistrationWin::ConfirmClose() {
    WinManager::Instance()->Popup()->Show({.BodyText = Localized("registration.cancel.areyousure.message"),
                                           .ConfirmBtnText = Localized("registration.cancel.areyousure.yes"),
                                           .CancelBtnText = Localized("registration.cancel.areyousure.no"),
                                           .ConfirmCallback = Bound(this, [this] {
                                               OnRegistrationCancelled();
                                               HideAndDestroy();
                                           })});
}

void AccountRegistrationWin::ShowCompletion() {
    WinManager::Instance()->Popup()->Show({.TitleText = Localized("registration.thanks.RegistedNowTitle"),
                                           .BodyText = Localized("registration.thanks.RegistedNow"),
                                           .ConfirmBtnText = Localized("common.dialog.ok")});
}

// --- An account that there is ---

void AccountRegistrationWin::AskForLogin() {
    _loginWin->OnLogin([this](const UsernameAndPassword& credentials) { LinkAccount(credentials); });
}

void AccountRegistrationWin::LinkAccount(const UsernameAndPassword& credentials) {
    AnimationUtils::PlayStandardOutAnimation(Object());
    OrvoAccountTransfer::Transfer(credentials, Bound(this, &AccountRegistrationWin::HandleTransferred));
}

void AccountRegistrationWin::HandleTransferred(OrvoAccountTransfer::TransferResult result) {
    using enum OrvoAccountTransfer::TransferResult;
    // The client starts anew.
    if (result == SuccessWithReboot)
        return;
    SetAccountLinkingLoadingWinActive(false);
    if (result == Success) {
        HideAndDestroy();
        return ShowCompletion();
    }
    AnimationUtils::PlayStandardInAnimation(Object());
    // After a quick refusal the window was never gone, and did not ask anew.
    if (!_loginWin->Object().IsActiveSelf())
        AskForLogin();
}
