#pragma once

#include <functional>
#include <string>

#include "engine/Component.h"
#include "ui/windows/ServiceDialogs.h"

class LoginWin;

// Asks the player, for the services, for the name and password of an account.
class LoginHandler : public Component, public ServiceDialog {
    DESCRIBED(LoginHandler, Component)

public:
    void OnLogin(const std::string& titleText, const std::string& descriptionText,
                 std::function<void(const UsernameAndPassword& credentials)> callback);

    void AddTo(ServiceHandlers& handlers) override {
        handlers.Login = [this](const auto&... question) { OnLogin(question...); };
    }

private:
    // May be none.
    Ref<LoginWin> _loginWin;
};
