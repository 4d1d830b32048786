#pragma once

#include <functional>
#include <optional>
#include <string>
#include <vector>

#include "app/information/LegalController.h"
#include "engine/SceneObject.h"
#include "services/core/accounts/AccountChecks.h"
#include "services/core/accounts/OrvoAccountTransfer.h"
#include "services/core/accounts/OrvoAccountUpgrading.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/windows/UiInputController.h"

class Button;
class Dropdown;
class Label;
class LocalizeScrivenTelvo;
class LoginWin;
class LongScroll;
class Sprite;
class TabGroup;
class TextField;
class Toggle;

// Gives a guest an account with a name: a new one, or one that the player already has.
class AccountRegistrationWin : public Component, public UiInputController::EscHandler {
    DESCRIBED(AccountRegistrationWin, Component)

public:
    NESTED_ENUM(AccountRegistrationTab, int32_t, CreateAccount, LinkAccount);
    NESTED_ENUM(CreateAccountState, int32_t, FillForm, ConfirmTerms);
    NESTED_ENUM(InputValidationState, int32_t, Unchecked, Invalid, Valid);

    // The player has decided to stay a guest.
    Event<> OnRegistrationCancelled;
    // The window is gone, whatever came of it.
    Event<> OnClosed;

    // Hidden until it is shown.
    static void Create(
        std::function<void(AccountRegistrationWin& window)> onCreated, std::function<void()> onMissing = [] {});
    void Show();
    void HideAndDestroy();
    // While the services join two accounts.
    static void SetAccountLinkingLoadingWinActive(bool isActive);

    bool HandleEscape() override;

private:
    struct CountryOption {
        std::string DisplayText;
        std::string CountryCode;
    };
    using CheckStatus = AccountChecks::CheckStatus;

    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void Destroyed() override { OnClosed(); }
    void EachFrame() override;
    void SizeForPc();
    void UpdateUi();
    void SetActiveTab(int tab);
    void ConfirmClose();
    static void ShowCompletion();

    // --- The form ---

    void ListenToForm();
    void ResetForm();
    void BuildQuestions();
    void BuildCountries();
    std::string CountryCode() const;
    void HandleUsername(const std::string& username);
    void HandlePassword(const std::string& password);
    void HandleSecurityAnswer(const std::string& answer);
    void HandleQuestionChanged();
    bool IsDataValid() const;
    void ShowFields() const;
    void ShowCheck(const Ref<TextField>& input, CheckStatus status, const Ref<SceneObject>& error,
                   const Ref<LocalizeScrivenTelvo>& errorText, const char* invalidKey, const char* takenKey) const;
    void ShowField(const Ref<TextField>& input, InputValidationState state, const Ref<SceneObject>& error) const;
    void UpdateNextButton();

    // --- The terms ---

    void ListenToTerms();
    void SetCreateAccountState(CreateAccountState state);
    void UpdateTerms();
    void ShowDocuments(const LegalDocumentsResponse& documents);
    static void ShowLoadError();
    void CreateAccount();
    void HandleUpgraded(OrvoAccountUpgrading::AccountUpgradeResult result);

    // --- An account that there is ---

    void AskForLogin();
    void LinkAccount(const UsernameAndPassword& credentials);
    void HandleTransferred(OrvoAccountTransfer::TransferResult result);

    Asset<Sprite> InputFieldDefault;
    Asset<Sprite> InputFieldSelect;
    Asset<Sprite> InputFieldInvalid;
    Asset<Sprite> InputFieldValid;

    Ref<Button> _closeButton;
    Ref<SceneObject> _sizingTransform;
    Ref<TabGroup> _registrationTabNav;
    std::vector<Ref<SceneObject>> _registrationTabPanels;
    Ref<SceneObject> _createAccountForm;
    Ref<SceneObject> _createAccountTermsConfirm;

    Ref<TextField> _createUsernameInput;
    Ref<SceneObject> _createUsernameErr;
    Ref<LocalizeScrivenTelvo> _createUsernameErrText;
    Ref<TextField> _createEmailInput;
    Ref<SceneObject> _createEmailErr;
    Ref<LocalizeScrivenTelvo> _createEmailErrText;
    Ref<TextField> _createPwdInput;
    Ref<SceneObject> _createPwdErr;
    Ref<Dropdown> _createQuestionDropdown;
    Ref<TextField> _createSecurityAnswerInput;
    Ref<SceneObject> _createSecurityAnswerErr;
    Ref<Dropdown> _createCountryDropdown;
    Ref<Toggle> _createSubscribeToggle;
    Ref<Button> _createNextButton;

    Ref<Toggle> _createConfirmTermsToggle;
    Ref<Label> _createConfirmTermsToggleText;
    Ref<Button> _createConfirmBackButton;
    Ref<Button> _createConfirmCreateAcctButton;
    Ref<TabGroup> _termsTabNav;
    // By LegalTextType.
    std::vector<Ref<Toggle>> _termsButtons;
    Ref<LongScroll> _termsLongScroll;
    Ref<SceneObject> _loadingUi;
    Ref<SceneObject> _esrbLogo;

    Ref<LoginWin> _loginWin;

    AccountRegistrationTab _activeRegistrationTabIndex = AccountRegistrationTab::CreateAccount;
    CreateAccountState _createAccountState = CreateAccountState::FillForm;
    bool _createAccountIsWaitingOnResponse = false;

    std::vector<Ref<TextField>> _inputFields;
    // So many frames without a cursor in a field, up to 2.
    int _zeroFocusFrameCount = 0;
    AccountChecks _accountChecks;
    AccountChecks::State _accountChecksState = {};
    InputValidationState _validationStatePwdInput = InputValidationState::Unchecked;
    InputValidationState _validationStateSecurityAnswerInput = InputValidationState::Unchecked;
    std::vector<CountryOption> _countryOptions;

    LegalController _legalController;
    LegalTextType _currentLegalTextType = LegalTextType::EULA;
    RoutineHandle _documentLoad;
    std::optional<LoadingScreenRequest> _loadingScreen;
};
