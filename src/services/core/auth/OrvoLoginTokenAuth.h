#pragma once

#include <functional>
#include <string>

#include "services/core/auth/OrvoUsernameAndPasswordAuth.h"

// Signs on as a known account, without its password. When that fails, the player is asked for name and password.
namespace OrvoLoginTokenAuth {

void StartProcess(const std::string& ouid, const OrvoAuthRequest& request,
                  std::function<void(const Ptr<AuthData>& authData)> callback);

}  // namespace OrvoLoginTokenAuth

// One such sign-on, with the legal documents that wait for the account.
namespace Subroutine_OrvoLoginTokenAuth {

using Subroutine_OrvoUsernameAndPasswordAuth::CompletionStatus;
using Subroutine_OrvoUsernameAndPasswordAuth::Result;
void EntryPoint(const std::string& ouid, const OrvoAuthRequest& request,
                std::function<void(const Result& result)> completionCallback);
// Only the sign-on.
void DoAuth(const std::string& ouid, const OrvoAuthRequest& request, AuthBase::ResultCallback callback);

}  // namespace Subroutine_OrvoLoginTokenAuth
