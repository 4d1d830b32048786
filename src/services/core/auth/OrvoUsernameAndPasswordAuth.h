#pragma once

#include <functional>

#include "services/core/ServiceHandlers.h"
#include "services/core/auth/AuthBase.h"
#include "services/core/auth/OrvoAuthRequest.h"

// Asks for user name and password until they are right or, where that is allowed, the player gives up. Puts the legal
// documents that still wait for the account to the player, too.
namespace Subroutine_OrvoUsernameAndPasswordAuth {

ENUM(CompletionStatus, int32_t, Succeeded, Cancelled);
struct Result {
    CompletionStatus Status = CompletionStatus::Cancelled;
    // Only with Succeeded.
    Ptr<::AuthData> AuthData = {};
};
struct Options {
    bool CancellationAllowed = false;
};
void EntryPoint(const OrvoAuthRequest& request, std::function<void(const Result& result)> completionCallback,
                Options options = {});

// One attempt, without a question.
void DoAuth(const UsernameAndPassword& credentials, const OrvoAuthRequest& request, AuthBase::ResultCallback callback);

}  // namespace Subroutine_OrvoUsernameAndPasswordAuth

namespace OrvoUsernameAndPasswordAuth {

// Asks until the player has signed on: there is no way to give up.
void StartProcess(const OrvoAuthRequest& request, std::function<void(const Ptr<AuthData>& authData)> callback);

}  // namespace OrvoUsernameAndPasswordAuth
