#pragma once

#include <functional>
#include <string>

#include "services/core/auth/AuthBase.h"
#include "services/core/auth/OrvoAuthRequest.h"

// The account that belongs to this device.
namespace OrvoDeviceIdAuth {

void Authenticate(bool createAnonymousAccount, const OrvoAuthRequest& request, AuthBase::ResultCallback callback);
// The same for the device with that id.
void DoAuth(const std::string& deviceId, bool createAnonymousAccount, const OrvoAuthRequest& request,
            AuthBase::ResultCallback callback);

// These two tie the device to an account, to which it signs on from now on, and untie it.
using BaseCallback = std::function<void(const HTTPUtils::BaseResult& result)>;
void MapDeviceIdToAccount(const std::string& accountEndpoint, const Ptr<AuthData>& authData, BaseCallback callback);
void DeleteDeviceIdMap(const std::string& accountEndpoint, const Ptr<AuthData>& authData, BaseCallback callback);

}  // namespace OrvoDeviceIdAuth
