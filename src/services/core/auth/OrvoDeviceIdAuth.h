#pragma once

#include <functional>
#include <string>

#include "services/core/auth/AuthBase.h"
#include "services/core/auth/OrvoAuthRequest.h"

// The account that belongs to this device.
namespace OrvoDeviceIdAuth {

void Authenticate(bool createAnonymousAccount, const OrvoAuthRequest& request, AuthBase::ResultCallback callback);

// From now on, or no longer, the device signs on to that account.
using BaseCallback = std::function<void(const HTTPUtils::BaseResult& result)>;
void MapDeviceIdToAccount(const std::string& accountEndpoint, const Ptr<AuthData>& authData, BaseCallback callback);
void DeleteDeviceIdMap(const std::string& accountEndpoint, const Ptr<AuthData>& authData, BaseCallback callback);

}  // namespace OrvoDeviceIdAuth
