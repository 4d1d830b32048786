#pragma once

#include <string>

#include "devtools/panel/GUIDropdown.h"
#include "devtools/panel/tabs/PanelTab.h"
#include "engine/Asset.h"
#include "services/core/ServiceHandlers.h"
#include "services/core/accounts/AccountChecks.h"
#include "services/core/accounts/AccountCreateValidator.h"

namespace PanelTabs {

// What the form for a new account is filled with at a press. Without the record there is no such button.
class DeveloperTestIdentity : public LoadedAsset {
    DESCRIBED(DeveloperTestIdentity, LoadedAsset)

public:
    std::string Username;
    std::string EmailAddress;
    std::string Password;
    std::string SecurityAnswer;
};

// Legal documents, and the ways from a guest to a full account.
class AccountTab : PanelTab {
public:
    using PanelTab::PanelTab;

    void DrawGUIORVOAccount();

private:
    void DrawOwnDocuments();
    void DrawAllDocuments();
    void DrawCreation();
    void DrawCredentials(AccountChecks::State checks);
    void DrawTestIdentityButton();
    void CreateAccount();
    void DrawTransfer();

    int _selectedORVOAccountTab = 0;
    AccountCreateValidator::OfflineData _form{"Username", "Email Address", "Confirm Email Address", "Password",
                                              "Confirm Password"};
    bool _orvoNewsOffersOptIn = false;
    UsernameAndPassword _link{"Username", "Password"};
    GUIDropdown _orvoSecurityQuestionDropdown{AccountCreateValidator::GetSecurityQuestions(), 0, "", 0, 400};
    GUIDropdown _orvoCountry{AccountCreateValidator::GetCountries(), 0, "", 0, 200};
    GUIDropdown _fetchLegalDocsCountry{AccountCreateValidator::GetCountries(), 0, "", 0, 200};
    AccountChecks _accountChecks;
    Vector2 _formScrollPos;
};

}  // namespace PanelTabs
