#pragma once

#include <functional>
#include <string>

#include "services/core/auth/AuthBase.h"
#include "services/core/auth/OrvoAuthRequest.h"

// The games service of phones. An empty code is none.
class GooglePlayGames {
public:
    virtual ~GooglePlayGames() = default;

    // Makes it ready to hand out codes for the player's profile.
    virtual void Activate() = 0;
    virtual bool IsAuthenticated() const = 0;
    virtual void Authenticate(std::function<void(bool success)> callback) = 0;
    virtual std::string GetServerAuthCode() = 0;
    virtual void GetAnotherServerAuthCode(std::function<void(const std::string& code)> callback) = 0;
    virtual void SignOut() = 0;

    // None where the client runs without it.
    inline static GooglePlayGames* Current = nullptr;
};

// Sign-on with the account that the player has there.
namespace GooglePlayAuthUtilities {

// Ok, or ClientGooglePlayRequestServerAuthCodeFailure.
void SignOn(std::function<void(ResultCode code)> callback);
using CodeCallback = std::function<void(const std::string& code)>;
void RequestGooglePlayServerAuthCode(CodeCallback callback);
void SignOut();
void DoAuth(bool createAnonymousLinkedAccount, const OrvoAuthRequest& request, AuthBase::ResultCallback callback);
void LinkToSession(const Ptr<AuthData>& sessionAuthData, const OrvoAuthRequest& request,
                   AuthBase::ResultCallback callback);

}  // namespace GooglePlayAuthUtilities
