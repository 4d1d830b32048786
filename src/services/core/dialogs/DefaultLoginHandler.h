#pragma once

#include <functional>
#include <string>

#include "engine/Component.h"
#include "services/core/ServiceHandlers.h"

// One of the `PlainDialogs`: asks for the name and password of an account.
class DefaultLoginHandler : public Component {
    DESCRIBED(DefaultLoginHandler, Component)

public:
    using Entered = std::function<void(const UsernameAndPassword& credentials)>;
    static void LoginHandler(const std::string& titleText, const std::string& descriptionText, Entered callback);
    static bool IsActive();

private:
    void GuiPass() override;
};
