/*
 * Draws the account pages of the test panel: legal documents, creation, transfer, reboot and
 * logout. The creation page edits one form that is kept between passes, and judges it both by
 * offline validators and by the account checks. Its button opens up only when both agree, then
 * fetches the legal documents of the chosen country and registers with their ids. Service calls
 * answer through callbacks, so drawing goes on while they run.
 */
#include "devtools/panel/tabs/AccountTab.h"

#include "base/Log.h"
#include "engine/content/AssetCache.h"
#include "engine/device/Browser.h"
#include "services/core/accounts/OrvoAccountTransfer.h"
#include "services/core/accounts/OrvoAccountUpgrading.h"
#include "services/core/auth/OrvoLegalDocumentUtilities.h"

namespace PanelTabs {

DESCRIBE(DeveloperTestIdentity, Username, EmailAddress, Password, SecurityAnswer);

using namespace AccountCreateValidator;

namespace {

std::string AccountEndpoint() {
    return Services().Endpoint(EndpointType::Account);
}

// Needs a real choice: a selection of -1 would become a huge index, which at() rejects with an
// exception. The entries of the dropdown must stand in the same order as this lookup.
std::string CountryOf(const GUIDropdown& countries) {
    return std::string(CountryIndexToIdLookup.at(static_cast<size_t>(countries.Selected())));
}

void DrawCountries(GUIDropdown& countries) {
    Gui::Row row;
    countries.DoGUI();
    Gui::Label("Select your country of residence");
}

// In a group of its own, so that the fields below keep their places, and the caret, when it comes and goes.
void ErrorUnless(bool isValid, std::string_view error) {
    Gui::Column place;
    if (!isValid)
        ErrorLine(error);
}

void DrawCheck(AccountChecks::CheckStatus status, std::string_view taken, std::string_view invalid) {
    using enum AccountChecks::CheckStatus;
    // Only these two statuses bring up a line. Any other, even one that is not yet Valid, shows
    // none, so a missing error does not mean the name or address has passed.
    ErrorUnless(status != Taken && status != Invalid, status == Taken ? taken : invalid);
}

}  // namespace

void AccountTab::DrawGUIORVOAccount() {
    // The order must match the captions below, since the grid answers with a position. Pages comes
    // out as 6, the number of real pages, and so puts all captions in one row.
    enum Page { OwnDocuments, AllDocuments, Create, Transfer, Reboot, Logout, Pages };
    Gui::Column box(Boxed);
    _selectedORVOAccountTab = Gui::SelectionGrid(
        _selectedORVOAccountTab,
        {"Legal Docs for User", "All Legal Docs", "Create", "Transfer", "Soft Reboot", "Logout"}, Pages, Wide(800));
    Gui::Space(20);
    // All pages share this scroll position.
    Gui::Scroll scroll(_formScrollPos, {.MinHeight = 480});
    switch (_selectedORVOAccountTab) {
        case OwnDocuments:
            return DrawOwnDocuments();
        case AllDocuments:
            return DrawAllDocuments();
        case Create:
            return DrawCreation();
        case Transfer:
            return DrawTransfer();
        case Reboot:
            if (Gui::Button("Soft Reboot Now!"))
                ServicesManager::RebootApplication();
            return;
        // Takes Logout, the one page without a case of its own.
        default:
            if (Gui::Button("Log Out!"))
                ServicesManager::LogOutOfApplication();
    }
}

void AccountTab::DrawOwnDocuments() {
    if (!Gui::Button("Handle Legal Documents"))
        return;
    OrvoLegalDocumentUtilities::HandleLegalDocuments(AccountEndpoint(), Services().AuthData(), [](auto result) {
        Log::Info("Legal Docs Result: " + ToString(result));
    });
}

void AccountTab::DrawAllDocuments() {
    DrawCountries(_fetchLegalDocsCountry);
    if (!Gui::Button("Fetch All Legal Documents"))
        return;
    // The country is read at the moment of the press. The answer comes later and goes only to the
    // log.
    OrvoLegalDocumentUtilities::GetAllLegalDocuments(AccountEndpoint(), CountryOf(_fetchLegalDocsCountry),
                                                     [](const LegalDocumentsResponse& answer) {
                                                         for (const auto& document : answer.items)
                                                             Log::Info("Legal Doc Url: " + document.url);
                                                     });
}

void AccountTab::DrawCreation() {
    // The checks are handed the current text in each pass, before the fields are drawn. What is
    // typed in this pass therefore reaches them in the next.
    _accountChecks.CheckUsername(_form.UserName);
    _accountChecks.CheckEmail(_form.Email);
    AccountChecks::State checks = _accountChecks.RefreshChecks();
    DrawCredentials(checks);
    {
        Gui::Row row;
        _orvoSecurityQuestionDropdown.DoGUI();
        _form.SecurityAnswer = Gui::TextField(_form.SecurityAnswer, Wide(200));
        Gui::Label("4 character minimum");
    }
    ErrorUnless(ValidateSecurityAnswer(_form.SecurityAnswer), "SecurityAnswerError");
    DrawCountries(_orvoCountry);
    _form.CoppaCompliant = Gui::Toggle(_form.CoppaCompliant, "I am 13 years or older");
    _orvoNewsOffersOptIn =
        Gui::Toggle(_orvoNewsOffersOptIn, "Sign up for Halcyra updates on products, news, and special offers!");
    Gui::Space(20);
    constexpr auto Valid = AccountChecks::CheckStatus::Valid;
    // Asks for Valid itself and not just for the absence of an error line, because other statuses
    // show no line either.
    if (ButtonIf(ValidateOfflineData(_form) && checks.Username == Valid && checks.Email == Valid, "Next", 400))
        CreateAccount();
    Gui::Space(50);
    DrawTestIdentityButton();
}

void AccountTab::DrawCredentials(AccountChecks::State checks) {
    {
        Gui::Row row;
        _form.UserName = Gui::TextField(_form.UserName, Wide(200));
        Gui::Label(
            "Pick your Username! 3-20 characters. Must only contain letters, numbers, and no repeating symbols (+-._)");
    }
    // Name and address are judged by the checks passed in, while the other fields here are
    // validated on the spot from the form.
    DrawCheck(checks.Username, "Username Taken", "Invalid Username");
    _form.Email = Gui::TextField(_form.Email, Wide(200));
    DrawCheck(checks.Email, "Email Taken", "Invalid Email");
    _form.ConfirmEmail = Gui::TextField(_form.ConfirmEmail, Wide(200));
    ErrorUnless(ValidateConfirmEmail(_form.Email, _form.ConfirmEmail), "ConfirmEmailError");
    {
        Gui::Row row;
        _form.Password = Gui::SecretField(_form.Password, Wide(200));
        Gui::Label(
            "8 character minimum. At least one: Upper case letter, lower case ltter, and symbol or number. Cannot "
            "contain username.");
    }
    // The user name is needed too, as the password must not contain it. Changing the name can
    // therefore make a password invalid that was fine before.
    ErrorUnless(ValidatePassword(_form.Password, _form.UserName), "PasswordError");
    _form.ConfirmPassword = Gui::SecretField(_form.ConfirmPassword, Wide(200));
    ErrorUnless(ValidateConfirmPassword(_form.Password, _form.ConfirmPassword), "ConfirmPasswordError");
}

void AccountTab::DrawTestIdentityButton() {
    constexpr const char* Record = "DeveloperTestIdentity";
    // The record is looked for first, so without it the button is not even drawn.
    if (!AssetCache::Has<DeveloperTestIdentity>(Record) || !Gui::Button("Fill with Valid (test iteration)"))
        return;
    if (auto identity = AssetCache::Load<DeveloperTestIdentity>(Record)) {
        // Filled by position, so this must follow the order of the form's fields. Address and
        // password appear twice to satisfy their confirmation fields, and the last value ticks the
        // age box. Country, security question and news choice are left as they are.
        _form = {identity->Username,
                 identity->EmailAddress,
                 identity->EmailAddress,
                 identity->Password,
                 identity->Password,
                 identity->SecurityAnswer,
                 true};
    }
}

// Works in two steps, because the registration has to list the ids of the legal documents, and
// these depend on the country. The country is copied at the press, so the documents and the
// registration are for the same one even if the dropdown changes before the answer comes.
void AccountTab::CreateAccount() {
    std::string country = CountryOf(_orvoCountry);
    auto upgrade = [this, country](const LegalDocumentsResponse& answer) {
        // Without the documents no registration is sent, and the form stays filled for another
        // try.
        if (answer.resultCode != ResultCode::Ok)
            return;
        AuthBase::UpgradeAccountRequest registration;
        registration.username = _form.UserName;
        registration.emailAddress = _form.Email;
        registration.password = _form.Password;
        registration.passwordConfirmation = _form.ConfirmPassword;
        registration.newsOffersOptIn = _orvoNewsOffersOptIn;
        registration.country = country;
        registration.language = "en";
        // The service takes the id of the question, not its text, so the dropdown and this lookup
        // must keep the same order.
        registration.secret1Question =
            SecurityQuestionIndexToIdLookup.at(static_cast<size_t>(_orvoSecurityQuestionDropdown.Selected()));
        registration.secret1Answer = _form.SecurityAnswer;
        // The id of each document in the answer is added, with no selection among them.
        for (const auto& document : answer.items)
            registration.legalDocumentIds.push_back(document.id);
        OrvoAccountUpgrading::UpgradeAccount(registration, Ignored);
    };
    OrvoLegalDocumentUtilities::GetAllLegalDocuments(AccountEndpoint(), country, Answered(upgrade));
}

void AccountTab::DrawTransfer() {
    // These fields are kept apart from the creation form, so filling in one page leaves the other
    // as it was.
    _link.username = Gui::TextField(_link.username, Wide(200));
    _link.password = Gui::SecretField(_link.password, Wide(200));
    Gui::Space(20);
    // Not tied to any validation here, unlike the button of the creation page. The result of the
    // transfer is not shown either.
    if (Gui::Button("Next", Wide(400)))
        OrvoAccountTransfer::Transfer(_link, Ignored);
    Gui::Space(20);
    Gui::Row row;
    if (Gui::Button("I FORGOT MY USERNAME", Wide(200)))
        Browser::Open(ForgotUsernameLink());
    if (Gui::Button("I FORGOT MY PASSWORD", Wide(200)))
        Browser::Open(ForgotPasswordLink());
}

}  // namespace PanelTabs
