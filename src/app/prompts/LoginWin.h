#pragma once

#include <functional>

#include "engine/Component.h"
#include "services/core/ServiceHandlers.h"

// Asks for the name and password of an account. The password only leaves the window in the answer.
class LoginWin : public Component {
    DESCRIBED(LoginWin, Component)

public:
    using LoginCallback = std::function<void(const UsernameAndPassword& credentials)>;
    void Ask(LoginCallback callback);

private:
    void Created() override;
    void HandlePasswordSubmitted();
    void Close();
    void Answer();

    Ref<TextField> _unameInput;
    Ref<TextField> _pwdInput;
    Ref<Button> _loginBtn;
    Ref<Button> _unameForgotBtn;
    Ref<Button> _pwdForgotBtn;

    LoginCallback _onLoginCallback;
};
