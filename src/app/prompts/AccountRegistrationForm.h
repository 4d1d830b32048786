/*
 * Declares a form that leaves the input in its controls and keeps the verdicts on it in separate
 * fields. Its owner listens to the two events, calls Reset before each use and asks IsDataValid
 * before it takes the Registration. User name and e-mail get their verdicts from AccountChecks,
 * password and security answer from InputValidationState.
 */
#pragma once

#include <string>
#include <vector>

#include "engine/SceneObject.h"
#include "services/core/accounts/AccountChecks.h"
#include "services/core/auth/AuthBase.h"

class LocalizeScrivenTelvo;

// What a new player fills in.
class AccountRegistrationForm : public Component {
    DESCRIBED(AccountRegistrationForm, Component)

public:
    // Unchecked is a state of its own, so that a field nobody has filled in yet is neither right
    // nor wrong.
    NESTED_ENUM(InputValidationState, int32_t, Unchecked, Invalid, Valid);

    // Raised by a choice in the dropdown, not when Reset builds the list.
    Event<> OnCountryChanged;
    // Comes from the next button, which EachFrame unlocks only for valid data.
    Event<> OnNextPressed;

    void Reset();
    bool IsDataValid() const;
    std::string CountryCode() const;
    // The documents that the player agrees to are not part of it.
    AuthBase::UpgradeAccountRequest Registration() const;

private:
    // Keeps name and code together, so that sorting by name moves both.
    struct CountryOption {
        std::string DisplayText;
        std::string CountryCode;
    };
    using CheckStatus = AccountChecks::CheckStatus;
    // A field that the backend checks, too.
    struct CheckedField {
        // The members up to ErrorText are references, so an object of this type must not outlive
        // the Refs it was built from. EachFrame builds one for the length of a call.
        const Ref<TextField>& Input;
        const Ref<SceneObject>& Error;
        const Ref<LocalizeScrivenTelvo>& ErrorText;
        const char* InvalidKey;
        const char* TakenKey;
    };

    void Created() override;
    void EachFrame() override;
    void BuildQuestions();
    void BuildCountries();
    void HandleUsername(const std::string& username);
    void HandlePassword(const std::string& password);
    void HandleSecurityAnswer(const std::string& answer);
    void HandleQuestionChanged();
    void ShowCheck(const CheckedField& field, CheckStatus status) const;
    void ShowField(const Ref<TextField>& input, InputValidationState state, const Ref<SceneObject>& error) const;
    bool AreSecretsValid() const;

    Asset<Sprite> InputFieldDefault;
    Asset<Sprite> InputFieldSelect;
    Asset<Sprite> InputFieldInvalid;
    Asset<Sprite> InputFieldValid;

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

    std::vector<Ref<TextField>> _inputFields;
    // Runs from 0 to 2; the next button needs 2.
    int _zeroFocusFrameCount = 0;
    AccountChecks _accountChecks;
    AccountChecks::State _accountChecksState = {};
    InputValidationState _validationStatePwdInput = InputValidationState::Unchecked;
    InputValidationState _validationStateSecurityAnswerInput = InputValidationState::Unchecked;
    // In the order of the dropdown entries, because CountryCode looks up by index.
    std::vector<CountryOption> _countryOptions;
};
