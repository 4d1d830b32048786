#pragma once

#include <functional>

#include "services/core/auth/AuthBase.h"

// Signs developers on without the account service, as the account that their settings name.
class DevAuth : public AuthBase {
    DESCRIBED(DevAuth, AuthBase)

public:
    // Offers to try again after each failure, and removes itself after success. The services settings may be none.
    void StartProcess(const Ptr<AuthDevSettings>& authDevSettings, const Ptr<ServicesSettings>& servicesSettings,
                      const std::string& endPoint, std::function<void(const Ptr<AuthData>& authData)> callback);
};
