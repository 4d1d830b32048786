/*
 * Asks for a name and a password and hands them to the callback given to `Ask`. The login button
 * and a submitted password both lead to `Close`, and `Answer` follows when the closing animation
 * has ended. The two help buttons open a web page and leave the question open.
 */
#include "app/prompts/LoginWin.h"

#include <utility>

#include "engine/device/Browser.h"
#include "engine/ui/Button.h"
#include "engine/ui/TextField.h"
#include "services/core/accounts/AccountCreateValidator.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/UiSelectableUtils.h"
#include "ui/localisation/LocalizationManager.h"

DESCRIBE(LoginWin, _unameInput, _pwdInput, _loginBtn, _unameForgotBtn, _pwdForgotBtn);

// Each language may have a page of its own.
static void OpenHelp(const char* key, const std::string& fallback) {
    std::string address;
    LocalizationManager::TryGetText(key, address);
    // A missing text and a blank one both lead to the fallback.
    Browser::Open(address.empty() ? fallback : address);
}

void LoginWin::Created() {
    _loginBtn->OnClick.Add(this, &LoginWin::Close);
    _pwdInput->OnSubmitted.Add(this, &LoginWin::HandlePasswordSubmitted);
    _unameForgotBtn->OnClick.Add(
        this, [] { OpenHelp("login.forgot.username.url", AccountCreateValidator::ForgotUsernameLink()); });
    _pwdForgotBtn->OnClick.Add(
        this, [] { OpenHelp("login.forgot.password.url", AccountCreateValidator::ForgotPasswordLink()); });
    UiSelectableUtils::SetNavigationOrder({_unameInput, _pwdInput, _loginBtn});
}

void LoginWin::Ask(LoginCallback callback) {
    _onLoginCallback = std::move(callback);
    // A field can only take the focus once the window has appeared.
    AnimationUtils::PlayStandardInAnimation(Object(), {.CompleteCallback = [this] { _unameInput->Focus(); }});
}

void LoginWin::HandlePasswordSubmitted() {
    // Submitting with an empty field does nothing. The login button has no such test, so the
    // callback must be ready for empty credentials.
    if (!_unameInput->Text().empty() && !_pwdInput->Text().empty())
        Close();
}

void LoginWin::Close() {
    AnimationUtils::PlayStandardOutAnimation(Object(),
                                             {.CompleteCallback = [this] { Answer(); }, .KeepsPointer = true});
}

void LoginWin::Answer() {
    UsernameAndPassword credentials{_unameInput->Text(), _pwdInput->Text()};
    // Cleared after the copy is taken and before the callback runs. The name stays in its field
    // for the next attempt.
    _pwdInput->SetText("");
    // Emptied first, so that the callback can `Ask` again and no answer is given twice.
    if (auto callback = std::exchange(_onLoginCallback, nullptr))
        callback(credentials);
}
