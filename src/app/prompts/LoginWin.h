#pragma once

#include <functional>

#include "services/core/ServiceHandlers.h"
#include "ui/windows/EscapableWindow.h"

// Asks for the name and password of an account. The password only leaves the window in the answer.
class LoginWin : public EscapableWindow {
    DESCRIBED(LoginWin, EscapableWindow)

public:
    using LoginCallback = std::function<void(const UsernameAndPassword& credentials)>;
    void Ask(LoginCallback callback);

    bool HandleEscape() override;

private:
    void Created() override;
    void HandlePasswordSubmitted();
    void HandleCancel();
    void Close();
    void Answer();

    Ref<TextField> _unameInput;
    Ref<TextField> _pwdInput;
    Ref<Button> _loginBtn;
    Ref<Button> _unameForgotBtn;
    Ref<Button> _pwdForgotBtn;
    // May be none.
    Ref<Button> _cancelBtn;

    LoginCallback _onLoginCallback;
};
