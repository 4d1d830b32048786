#pragma once

#include <functional>

#include "services/core/auth/AuthBase.h"

// Signs developers on without the account service, as the account that their settings name.
class DevAuth : public AuthBase {
    DESCRIBED(DevAuth, AuthBase)

public:
    // Tries again until it works, and is gone then. The services settings may be none.
    void StartProcess(const Ptr<AuthDevSettings>& authDevSettings, const Ptr<ServicesSettings>& servicesSettings,
                      const std::string& endPoint, std::function<void(const Ptr<AuthData>& authData)> callback);
};
