#pragma once

#include "services/core/auth/AuthBase.h"
#include "services/core/auth/OrvoAuthRequest.h"

// Sign-on with the account that the player has at the desktop store. In reserve.
namespace SteamAuthUtilities {

// Connects to the store's client. False when that does not run.
bool SignIn(const OrvoAuthRequest& request);
// Without a ticket of the store the player is asked to try again, as often as it takes.
void DoAuth(bool createAnonymousLinkedAccount, const OrvoAuthRequest& request, AuthBase::ResultCallback callback);
void LinkToSession(const Ptr<AuthData>& sessionAuthData, const OrvoAuthRequest& request,
                   AuthBase::ResultCallback callback);

}  // namespace SteamAuthUtilities
