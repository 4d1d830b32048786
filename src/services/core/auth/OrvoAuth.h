#pragma once

#include <functional>

#include "services/core/auth/AuthData.h"
#include "services/core/auth/OrvoAuthRequest.h"

// Signs the player on to the account service: with the account of the platform's store, or that of this device, or by
// name and password, or as somebody new. It asks and tries again until there is a session.
namespace OrvoAuth {

using SessionCallback = std::function<void(const Ptr<AuthData>& authData)>;
void StartProcess(const OrvoAuthRequest& request, SessionCallback callback);

// Signs on with the store's account, which is tied to the session that comes out.
namespace NativeSignOn {
void EntryPoint(const OrvoAuthRequest& request, SessionCallback completionCallback);
}

// Without a store: by the device's id.
namespace DeviceIdSignOn {
void EntryPoint(const OrvoAuthRequest& request, SessionCallback completionCallback);
}

// One sign-on by the store's account, with the legal documents that wait for it.
namespace Subroutine_NativeSignOn {
ENUM(CompletionStatus, int32_t, Success, NoNsoAssociation);
struct Result {
    CompletionStatus Status;
    // Only with Success.
    Ptr<::AuthData> AuthData = {};
};
struct Options {
    // For a player who has none.
    bool createAnonymousLinkedAccount = false;
};
void EntryPoint(const OrvoAuthRequest& request, std::function<void(const Result& result)> completionCallback,
                Options options = {});
}  // namespace Subroutine_NativeSignOn

// One sign-on by the device's id, with the legal documents that wait for the account.
namespace Subroutine_DeviceIdSignOn {
ENUM(CompletionStatus, int32_t, Success, NoDeviceIdAssociation, AnonymousAuthFailure, UsernamePasswordEntryCancelled);
struct Result {
    CompletionStatus Status;
    // Only with Success.
    Ptr<::AuthData> AuthData = {};
};
struct Options {
    // For a device that has none.
    bool createAnonymousAccount = false;
};
void EntryPoint(const OrvoAuthRequest& request, std::function<void(const Result& result)> completionCallback,
                Options options = {});
}  // namespace Subroutine_DeviceIdSignOn

}  // namespace OrvoAuth
