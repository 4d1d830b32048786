// What a new player has to agree to before there is an account.

#include <algorithm>

#include "app/prompts/AccountRegistrationWin.h"
#include "base/Format.h"
#include "base/Log.h"
#include "base/Text.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/TextField.h"
#include "engine/ui/Toggle.h"
#include "services/core/accounts/AccountCreateValidator.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/input/TabGroup.h"
#include "ui/loading/LoadingScreenManager.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/UIPopupWindow.h"
#include "ui/windows/WinManager.h"

void AccountRegistrationWin::ListenToTerms() {
    _createConfirmTermsToggle->OnValueChanged.Add(
        this, [this](bool isOn) { _createConfirmCreateAcctButton->SetInteractable(isOn); });
    _createConfirmBackButton->OnClick.Add(this, [this] { SetCreateAccountState(CreateAccountState::FillForm); });
    _createConfirmCreateAcctButton->OnClick.Add(this, &AccountRegistrationWin::CreateAccount);
    _termsTabNav->OnTabSelected = [this](int tab) {
        _currentLegalTextType = static_cast<LegalTextType>(tab);
        UpdateUi();
    };
}

void AccountRegistrationWin::SetCreateAccountState(CreateAccountState state) {
    _createAccountState = state;
    UpdateUi();
}

// --- The documents ---

void AccountRegistrationWin::UpdateTerms() {
    _esrbLogo->SetActive(_currentLegalTextType == LegalTextType::PRIVACY);
    _createConfirmTermsToggle->Object().SetActive(false);
    _createConfirmCreateAcctButton->SetInteractable(false);
    std::string country = CountryCode();
    _legalController.LoadLegalDocuments(country,
                                        Bound(this, [this, country](const LegalController::Documents& documents) {
                                            // Meanwhile the player may have gone back and chosen another one.
                                            if (!_createAccountTermsConfirm->IsActive() || country != CountryCode())
                                                return;
                                            if (documents)
                                                ShowDocuments(*documents);
                                            else
                                                ShowLoadError();
                                        }));
}

void AccountRegistrationWin::ShowDocuments(const LegalDocumentsResponse& documents) {
    std::vector<std::string> names;
    const LegalDocumentsResponse::LegalDocEntry* current = nullptr;
    for (size_t i = 0; i < _termsButtons.size(); i++) {
        auto type = static_cast<LegalTextType>(i);
        auto entry = std::ranges::find(documents.items, OrvoLegalDocumentUtilities::GetLegalTextTypeStringId(type),
                                       &LegalDocumentsResponse::LegalDocEntry::doctype);
        bool exists = entry != documents.items.end();
        _termsButtons[i]->Object().SetActive(exists);
        if (!exists)
            continue;
        names.push_back(OrvoLegalDocumentUtilities::FindLocalizedName(*entry));
        if (type == _currentLegalTextType)
            current = &*entry;
    }
    if (!current) {
        // Not every country has the first one.
        auto first = std::ranges::find_if(_termsButtons, [](auto& tab) { return tab->Object().IsActiveSelf(); });
        if (first != _termsButtons.end())
            (*first)->SetOn(true);
        return;
    }
    _documentLoad = StartRoutine(LegalController::ShowDocument(current->url, _termsLongScroll, _loadingUi));
    _createConfirmCreateAcctButton->SetInteractable(_createConfirmTermsToggle->IsOn());
    _createConfirmTermsToggleText->SetText(
        FormatLocalized(LocalizationManager::GetText("legalDocs.readandagree"), Text::Join(names, ", ")));
    _createConfirmTermsToggle->Object().SetActive(true);
}

void AccountRegistrationWin::ShowLoadError() {
    Log::Error("Unable to load legal document");
    WinManager::Instance()->Popup()->Show(
        {.TitleText = LocalizationManager::GetText("legalDocs.error.title"),
         .TopBodyText = FormatLocalized(LocalizationManager::GetText("Error.Accounts.GeneralError"), 0),
         .ConfirmBtnText = LocalizationManager::GetText("common.dialog.ok"),
         .ClickingBackgroundTriggersHide = true});
}

// --- The account ---

void AccountRegistrationWin::CreateAccount() {
    const std::optional<std::vector<int32_t>> documentIds = _legalController.GetCachedLegalDocumentIds();
    if (_createAccountIsWaitingOnResponse || !IsDataValid() || !_createConfirmTermsToggle->IsOn() || !documentIds)
        return;
    _createAccountIsWaitingOnResponse = true;
    _loadingScreen.emplace("CreateAccount", LoadingScreenOptions{.IsImmediate = true, .HasClearBg = true});
    if (auto loadingScreen = LoadingScreenManager::Instance())
        WinManager::Instance()->SetWindowAsLastSibling(loadingScreen->Object());

    auto question = static_cast<size_t>(_createQuestionDropdown->Value());
    AuthBase::UpgradeAccountRequest registration;
    registration.username = _createUsernameInput->Text();
    registration.emailAddress = _createEmailInput->Text();
    registration.password = registration.passwordConfirmation = _createPwdInput->Text();
    registration.newsOffersOptIn = _createSubscribeToggle->IsOn();
    registration.country = CountryCode();
    registration.language = LocalizationManager::CurrentLanguageCode();
    registration.secret1Question = AccountCreateValidator::SecurityQuestionIndexToIdLookup[question];
    registration.secret1Answer = _createSecurityAnswerInput->Text();
    registration.legalDocumentIds = *documentIds;
    OrvoAccountUpgrading::UpgradeAccount(registration, Bound(this, &AccountRegistrationWin::HandleUpgraded));
}

void AccountRegistrationWin::HandleUpgraded(OrvoAccountUpgrading::AccountUpgradeResult result) {
    _createAccountIsWaitingOnResponse = false;
    _loadingScreen.reset();
    AnimationUtils::PlayStandardOutAnimation(
        Object(), {.CompleteCallback = [] { WinManager::Instance()->DestroyWindow("AccountRegistrationWin"); }});
    if (result == OrvoAccountUpgrading::AccountUpgradeResult::Success)
        ShowCompletion();
}
