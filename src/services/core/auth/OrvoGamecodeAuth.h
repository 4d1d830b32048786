#pragma once

#include <functional>
#include <string>

#include "services/core/auth/AuthBase.h"
#include "services/core/auth/OrvoAuthRequest.h"

// Signs on as the account that a game code stands for. When the code is refused, the player is asked for name and
// password. In reserve.
namespace OrvoGamecodeAuth {

void StartProcess(const std::string& gamecode, const OrvoAuthRequest& request,
                  std::function<void(const Ptr<AuthData>& authData)> callback);
// Only sends the code.
void DoAuth(const std::string& gamecode, const OrvoAuthRequest& request, AuthBase::ResultCallback callback);

}  // namespace OrvoGamecodeAuth
