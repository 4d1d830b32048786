/*
 * Declares three requests that return nothing and answer through a callback. SignIn yields just a
 * result code, while the other two take the callback type of AuthBase, as the other sign-ons do.
 */
#pragma once

#include "services/core/auth/AuthBase.h"
#include "services/core/auth/OrvoAuthRequest.h"

// The sign-in of the platform that the client is built for.
class OrvoPlatformAuthInstance : public Component {
    DESCRIBED(OrvoPlatformAuthInstance, Component)

public:
    void SignIn(const OrvoAuthRequest& request, std::function<void(ResultCode code)> callback);
    void DoNsoAuth(bool createAnonymousLinkedAccount, const OrvoAuthRequest& request,
                   AuthBase::ResultCallback callback);
    void DoNsoToSessionLink(const Ptr<AuthData>& sessionAuthData, const OrvoAuthRequest& request,
                            AuthBase::ResultCallback callback);
};
