/*
 * Runs the sign-up form: it gathers the input, judges it and shows the verdict on each field. User
 * name and e-mail go to _accountChecks, whose state is polled once a frame, while password and
 * security answer are judged on the spot when editing ends. EachFrame turns both kinds of verdict
 * into frames, error texts and the state of the next button. Reset has to run before use, as it
 * fills the two dropdowns that CountryCode and Registration read by index.
 */
#include "app/prompts/AccountRegistrationForm.h"

#include <algorithm>

#include "base/Text.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "services/core/accounts/AccountCreateValidator.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/localisation/LocalizeScrivenTelvo.h"
#include "ui/options/OptionsController.h"
#include "ui/windows/EngineBugBypass.h"

DESCRIBE(AccountRegistrationForm, InputFieldDefault, InputFieldSelect, InputFieldInvalid, InputFieldValid,
         _createUsernameInput, _createUsernameErr, _createUsernameErrText, _createEmailInput, _createEmailErr,
         _createEmailErrText, _createPwdInput, _createPwdErr, _createQuestionDropdown, _createSecurityAnswerInput,
         _createSecurityAnswerErr, _createCountryDropdown, _createSubscribeToggle, _createNextButton);

void AccountRegistrationForm::Created() {
    constexpr int LongestUsername = 20;
    UiSelectableUtils::SetNavigationOrder({_createUsernameInput, _createEmailInput, _createPwdInput,
                                           _createCountryDropdown, _createQuestionDropdown, _createSecurityAnswerInput,
                                           _createSubscribeToggle, _createNextButton});
    // Reset clears these fields and EachFrame watches them for focus. A new text field has to be
    // added here, or it keeps its old text and the next button ignores that it is being edited.
    _inputFields = {_createUsernameInput, _createEmailInput, _createPwdInput, _createSecurityAnswerInput};
    _createUsernameInput->SetCharacterLimit(LongestUsername);
    _createUsernameInput->OnEndEdit.Add(this, &AccountRegistrationForm::HandleUsername);
    // No verdict comes back here; EachFrame picks it up later through RefreshChecks.
    _createEmailInput->OnEndEdit.Add(this, [this](const std::string& email) { _accountChecks.CheckEmail(email); });
    _createPwdInput->OnEndEdit.Add(this, &AccountRegistrationForm::HandlePassword);
    _createSecurityAnswerInput->OnEndEdit.Add(this, &AccountRegistrationForm::HandleSecurityAnswer);
    _createQuestionDropdown->OnValueChanged.Add(this, &AccountRegistrationForm::HandleQuestionChanged);
    _createCountryDropdown->OnValueChanged.Add(this, [this](int) { OnCountryChanged(); });
    _createNextButton->OnClick.Add(this, [this] { OnNextPressed(); });
}

void AccountRegistrationForm::Reset() {
    // Comes before the fields are emptied, so that a check still under way for the old text does
    // not mark the new, empty form.
    _accountChecks.AbortChecks();
    _accountChecksState = {};
    // Unchecked gives the default frame and no error, so an empty form does not start out as
    // wrong.
    _validationStatePwdInput = _validationStateSecurityAnswerInput = InputValidationState::Unchecked;
    _zeroFocusFrameCount = 0;
    for (const Ref<TextField>& input : _inputFields)
        input->SetText("");
    _createSubscribeToggle->SetOnSilently(false);
    BuildQuestions();
    BuildCountries();
}

// --- Lists ---

static void Fill(Dropdown& dropdown, const std::vector<std::string>& texts, int value) {
    dropdown.ClearOptions();
    dropdown.AddOptions(texts);
    // Set silently, because the value handlers clear the security answer and raise
    // OnCountryChanged, which is meant for choices made by the player.
    dropdown.SetValueSilently(value);
    dropdown.RefreshShownValue();
}

void AccountRegistrationForm::BuildQuestions() {
    std::vector<std::string> questions = AccountCreateValidator::GetSecurityQuestions();
    std::ranges::transform(questions, questions.begin(), &LocalizationManager::GetText);
    // The questions stay in the order they came in. Registration uses the dropdown index to look
    // up the question id, so sorting the texts here would send the id of another question.
    Fill(*_createQuestionDropdown, questions, 0);
}

void AccountRegistrationForm::BuildCountries() {
    _countryOptions.clear();
    for (std::string_view code : AccountCreateValidator::CountryIndexToIdLookup)
        _countryOptions.push_back({Localized(AccountCreateValidator::GenerateCountryLocKey(code)), std::string(code)});
    // Sorted by the translated name under the rules of the current language. From here on a
    // dropdown index is a position in _countryOptions and no longer one in CountryIndexToIdLookup.
    std::ranges::sort(_countryOptions, [language = LocalizationManager::CurrentLanguageCode()](auto& a, auto& b) {
        return Text::Compare(a.DisplayText, b.DisplayText, language) < 0;
    });

    std::vector<std::string> names;
    // Copied after the sort, so that names and _countryOptions share the same order.
    std::ranges::transform(_countryOptions, std::back_inserter(names), &CountryOption::DisplayText);
    std::string own = OptionsController::GenerateCountryCodeBasedOnCurrentLanguageSetting();
    auto preferred = std::ranges::find(_countryOptions, own, &CountryOption::CountryCode);
    bool isKnown = preferred != _countryOptions.end();
    // The distance from the start is the dropdown index: a match in the third entry gives 2. A
    // country that is not in the list falls back to 0, the first name in sorted order.
    Fill(*_createCountryDropdown, names, isKnown ? static_cast<int>(preferred - _countryOptions.begin()) : 0);
}

std::string AccountRegistrationForm::CountryCode() const {
    // A negative value turns into a very large size_t, so the one comparison below catches it as
    // well as an index past the end or a list that is still empty. All of these give "US".
    auto index = static_cast<size_t>(_createCountryDropdown->Value());
    return index < _countryOptions.size() ? _countryOptions[index].CountryCode : "US";
}

// --- What was written ---

void AccountRegistrationForm::HandleUsername(const std::string& username) {
    _accountChecks.CheckUsername(username);
    // Checked again, because the password must not contain the user name.
    if (_validationStatePwdInput != InputValidationState::Unchecked)
        HandlePassword(_createPwdInput->Text());
}

void AccountRegistrationForm::HandlePassword(const std::string& password) {
    // Compared with the user name as it stands in its field now, which is why HandleUsername calls
    // this again after a change.
    bool isValid = AccountCreateValidator::ValidatePassword(password, _createUsernameInput->Text());
    _validationStatePwdInput = isValid ? InputValidationState::Valid : InputValidationState::Invalid;
}

void AccountRegistrationForm::HandleSecurityAnswer(const std::string& answer) {
    bool isValid = AccountCreateValidator::ValidateSecurityAnswer(answer);
    _validationStateSecurityAnswerInput = isValid ? InputValidationState::Valid : InputValidationState::Invalid;
}

void AccountRegistrationForm::HandleQuestionChanged() {
    // An answer belongs to its question, so a new question empties it. Going back to Unchecked
    // keeps the emptied field from showing an error at once.
    _createSecurityAnswerInput->SetText("");
    _validationStateSecurityAnswerInput = InputValidationState::Unchecked;
}

bool AccountRegistrationForm::AreSecretsValid() const {
    // Validates the current texts again instead of reading the stored states, which are only as
    // fresh as the last end of editing.
    return AccountCreateValidator::ValidatePassword(_createPwdInput->Text(), _createUsernameInput->Text()) &&
           AccountCreateValidator::ValidateSecurityAnswer(_createSecurityAnswerInput->Text());
}

bool AccountRegistrationForm::IsDataValid() const {
    // Only Valid counts, so a name or address that has not been checked to the end blocks the form
    // just as a refused one does.
    return _accountChecksState.Username == CheckStatus::Valid && _accountChecksState.Email == CheckStatus::Valid &&
           AreSecretsValid();
}

AuthBase::UpgradeAccountRequest AccountRegistrationForm::Registration() const {
    // Relies on BuildQuestions having filled the dropdown, since the index goes into the lookup
    // below as it is.
    auto question = static_cast<size_t>(_createQuestionDropdown->Value());
    AuthBase::UpgradeAccountRequest registration;
    registration.username = _createUsernameInput->Text();
    registration.emailAddress = _createEmailInput->Text();
    // The form has one password field, so the confirmation is the same text.
    registration.password = registration.passwordConfirmation = _createPwdInput->Text();
    registration.newsOffersOptIn = _createSubscribeToggle->IsOn();
    registration.country = CountryCode();
    registration.language = LocalizationManager::CurrentLanguageCode();
    registration.secret1Question = AccountCreateValidator::SecurityQuestionIndexToIdLookup[question];
    registration.secret1Answer = _createSecurityAnswerInput->Text();
    return registration;
}

// --- What the player sees of that ---

void AccountRegistrationForm::EachFrame() {
    // Fetched once and kept, so that the fields shown below and IsDataValid work from the same
    // state within a frame.
    _accountChecksState = _accountChecks.RefreshChecks();
    ShowCheck({.Input = _createUsernameInput,
               .Error = _createUsernameErr,
               .ErrorText = _createUsernameErrText,
               .InvalidKey = "accountCreation.username.invalid",
               .TakenKey = "accountCreation.username.taken"},
              _accountChecksState.Username);
    ShowCheck({.Input = _createEmailInput,
               .Error = _createEmailErr,
               .ErrorText = _createEmailErrText,
               .InvalidKey = "accountCreation.email.invalid.format",
               .TakenKey = "accountCreation.email.invalid.inUse"},
              _accountChecksState.Email);
    ShowField(_createPwdInput, _validationStatePwdInput, _createPwdErr);
    ShowField(_createSecurityAnswerInput, _validationStateSecurityAnswerInput, _createSecurityAnswerErr);

    // A field that was left is only checked in the next frame.
    constexpr int Enough = 2;
    const bool isWriting = std::ranges::any_of(_inputFields, [](const auto& input) { return input->HasFocus(); });
    // Counts frames in a row without focus and stops at 2. When a field is left, the first frame
    // gives 1 and the button stays locked; the second gives 2, and by then the verdict on that
    // field counts. Focus on another field sets it back to 0.
    _zeroFocusFrameCount = isWriting ? 0 : std::min(Enough, _zeroFocusFrameCount + 1);
    _createNextButton->SetInteractable(_zeroFocusFrameCount == Enough && IsDataValid());
}

void AccountRegistrationForm::ShowCheck(const CheckedField& field, CheckStatus status) const {
    using enum InputValidationState;
    // Invalid and Taken look the same on the field and differ only in the text below. Any status
    // besides these two and Valid ends up as Unchecked, with the default frame.
    const bool isWrong = status == CheckStatus::Invalid || status == CheckStatus::Taken;
    ShowField(field.Input, isWrong ? Invalid : status == CheckStatus::Valid ? Valid : Unchecked, field.Error);
    // The key is left alone otherwise, as ShowField hides the error then.
    if (isWrong)
        field.ErrorText->SetKey(status == CheckStatus::Taken ? field.TakenKey : field.InvalidKey);
}

void AccountRegistrationForm::ShowField(const Ref<TextField>& input, InputValidationState state,
                                        const Ref<SceneObject>& error) const {
    bool isWriting = input->HasFocus();
    // Focus comes first in this chain, so a field being edited shows the select frame whatever its
    // last verdict was. The error below follows the same rule and returns once the field is left,
    // if the state is still Invalid.
    const Asset<Sprite>& frame = isWriting                                ? InputFieldSelect
                                 : state == InputValidationState::Valid   ? InputFieldValid
                                 : state == InputValidationState::Invalid ? InputFieldInvalid
                                                                          : InputFieldDefault;
    EngineBugBypass::Image_SetSprite(*input->GetComponent<Image>(), frame);
    error->SetActive(!isWriting && state == InputValidationState::Invalid);
}
