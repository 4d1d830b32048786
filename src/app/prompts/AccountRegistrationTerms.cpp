/*
 * Loads the legal documents of a country, shows one of them per tab and holds the player's
 * agreement. ShowTermsOf and a change of tab both go through Update, which locks the controls and
 * asks for the documents; ShowDocuments unlocks them and starts loading the text of the current
 * tab. Update keeps the value of the toggle, so an agreement survives a change of tab, and the
 * owner has to call WithdrawAgreement when the country changes.
 */
#include "app/prompts/AccountRegistrationTerms.h"

#include <algorithm>

#include "base/Log.h"
#include "base/Text.h"
#include "engine/Bound.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "engine/ui/Toggle.h"
#include "ui/display/LongScroll.h"
#include "ui/input/TabGroup.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/windows/Notices.h"
#include "ui/windows/UIPopupWindow.h"

DESCRIBE(AccountRegistrationTerms, _createConfirmTermsToggle, _createConfirmTermsToggleText, _createConfirmBackButton,
         _createConfirmCreateAcctButton, _termsTabNav, _termsButtons, _termsLongScroll, _loadingUi, _esrbLogo);

void AccountRegistrationTerms::Created() {
    _createConfirmTermsToggle->OnValueChanged.Add(
        this, [this](bool isOn) { _createConfirmCreateAcctButton->SetInteractable(isOn); });
    _createConfirmBackButton->OnClick.Add(this, [this] { OnBackPressed(); });
    _createConfirmCreateAcctButton->OnClick.Add(this, [this] { OnCreatePressed(); });
    _termsTabNav->OnTabSelected.Add(this, [this](int tab) {
        // The tab number is used as the enum value, so the tabs must stand in the order of
        // LegalTextType.
        _currentLegalTextType = static_cast<LegalTextType>(tab);
        Update();
    });
}

void AccountRegistrationTerms::Reset() {
    // The licence would stand under the name of what was read last.
    for (const Ref<Toggle>& tab : _termsButtons)
        tab->SetOn(tab == _termsButtons.front());
    _currentLegalTextType = LegalTextType::EULA;
    _legalController.ClearCache();
    WithdrawAgreement();
}

void AccountRegistrationTerms::WithdrawAgreement() {
    // Being silent, this does not lock the create button through the handler in Created. Update
    // does that before the terms are shown again.
    _createConfirmTermsToggle->SetOnSilently(false);
}

std::optional<std::vector<int32_t>> AccountRegistrationTerms::AgreedDocumentIds() const {
    return _createConfirmTermsToggle->IsOn() ? _legalController.GetCachedLegalDocumentIds() : std::nullopt;
}

void AccountRegistrationTerms::ShowTermsOf(std::string country) {
    _country = std::move(country);
    Update();
}

void AccountRegistrationTerms::Update() {
    // Stops the text of the previous tab first, or it could still arrive in the scroll after the
    // new one was chosen.
    _documentLoad.Stop();
    _esrbLogo->SetActive(_currentLegalTextType == LegalTextType::PRIVACY);
    // Hidden until the documents are there, so that nobody can agree to terms that have not been
    // loaded.
    _createConfirmTermsToggle->Object().SetActive(false);
    _createConfirmCreateAcctButton->SetInteractable(false);
    _loadingUi->SetActive(true);
    // The callback holds its own copy of the country. If "DE" was asked for and "FR" chosen before
    // the answer, the two differ and the answer is dropped. The tab is not compared, because
    // ShowDocuments reads the current one when it runs.
    _legalController.LoadLegalDocuments(
        _country, Bound(this, [this, country = _country](const LegalController::Documents& documents) {
            if (!documents) {
                // The toggle stays hidden and the button locked after a failure. Changing the tab
                // or coming back from the form asks again.
                _loadingUi->SetActive(false);
                return ShowLoadError();
            }
            // Meanwhile the player may have gone back and chosen another country.
            if (Object().IsActive() && country == _country)
                ShowDocuments(*documents);
        }));
}

void AccountRegistrationTerms::ShowDocuments(const LegalDocumentsResponse& documents) {
    std::vector<std::string> names;
    const LegalDocumentsResponse::LegalDocEntry* current = nullptr;
    for (size_t i = 0; i < _termsButtons.size(); i++) {
        auto type = static_cast<LegalTextType>(i);
        auto entry = std::ranges::find(documents.items, OrvoLegalDocumentUtilities::GetLegalTextTypeStringId(type),
                                       &LegalDocumentsResponse::LegalDocEntry::doctype);
        bool exists = entry != documents.items.end();
        // A country need not have each type of document, and a tab without one is hidden.
        _termsButtons[i]->Object().SetActive(exists);
        if (!exists)
            continue;
        // Collected for each document found and not just the open one, since the single toggle
        // stands for them all. Three documents give a text like "A, B, C", in tab order.
        names.push_back(OrvoLegalDocumentUtilities::FindLocalizedName(*entry));
        if (type == _currentLegalTextType)
            current = &*entry;
    }
    // Without a document for the current tab there is nothing to read, so toggle and button stay
    // locked as Update left them.
    if (!current)
        return _loadingUi->SetActive(false);
    _documentLoad = StartRoutine(LegalController::ShowDocument(current->url, _termsLongScroll, _loadingUi));
    // Takes the button state from the toggle, which may still be on from another tab.
    _createConfirmCreateAcctButton->SetInteractable(_createConfirmTermsToggle->IsOn());
    _createConfirmTermsToggleText->SetText(Localized("legalDocs.readandagree", Text::Join(names, ", ")));
    _createConfirmTermsToggle->Object().SetActive(true);
}

void AccountRegistrationTerms::ShowLoadError() {
    Log::Error("Unable to load legal document");
    Notices::Insist({.TitleText = Localized("legalDocs.error.title"),
                     .TopBodyText = Localized("Error.Accounts.GeneralError", 0),
                     .ClickingBackgroundTriggersHide = true});
}
