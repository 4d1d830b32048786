#pragma once

#include <functional>
#include <optional>
#include <vector>

#include "engine/SceneObject.h"
#include "services/core/accounts/OrvoAccountTransfer.h"
#include "services/core/accounts/OrvoAccountUpgrading.h"
#include "ui/loading/LoadingScreenRequest.h"
#include "ui/windows/EscapableWindow.h"

class AccountRegistrationForm;
class AccountRegistrationTerms;
class LoginWin;
class TabGroup;

// Gives a guest an account with a name: a new one, or one that the player already has.
class AccountRegistrationWin : public EscapableWindow {
    DESCRIBED(AccountRegistrationWin, EscapableWindow)

public:
    NESTED_ENUM(AccountRegistrationTab, int32_t, CreateAccount, LinkAccount);
    NESTED_ENUM(CreateAccountState, int32_t, FillForm, ConfirmTerms);

    // Raised when the window is gone, with or without an account.
    Event<> OnClosed;

    // The new window is hidden until somebody calls `Show`.
    static void Create(
        std::function<void(AccountRegistrationWin& window)> onCreated, std::function<void()> onMissing = [] {});
    void Show();
    void HideAndDestroy();
    // Covers the window while the services join two accounts.
    static void SetAccountLinkingLoadingWinActive(bool isActive);

private:
    void Created() override;
    void Enabled() override;
    void Destroyed() override { OnClosed(); }
    void SizeForPc();
    void UpdateUi();
    void SetActiveTab(int tab);
    void ConfirmClose();
    static void ShowCompletion();

    // --- A new account ---

    void SetCreateAccountState(CreateAccountState state);
    void CreateAccount();
    void HandleUpgraded(OrvoAccountUpgrading::AccountUpgradeResult result);

    // --- An account that there is ---

    void AskForLogin();
    void LinkAccount(const UsernameAndPassword& credentials);
    void HandleTransferred(OrvoAccountTransfer::TransferResult result);

    Ref<Button> _closeButton;
    Ref<SceneObject> _sizingTransform;
    Ref<TabGroup> _registrationTabNav;
    std::vector<Ref<SceneObject>> _registrationTabPanels;
    Ref<AccountRegistrationForm> _createAccountForm;
    Ref<AccountRegistrationTerms> _createAccountTermsConfirm;
    Ref<LoginWin> _loginWin;

    AccountRegistrationTab _activeRegistrationTabIndex = AccountRegistrationTab::CreateAccount;
    CreateAccountState _createAccountState = CreateAccountState::FillForm;
    bool _createAccountIsWaitingOnResponse = false;
    std::optional<LoadingScreenRequest> _loadingScreen;
};
