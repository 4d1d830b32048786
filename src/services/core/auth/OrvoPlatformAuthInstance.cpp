/*
 * Passes the sign-in, the account sign-on and the linking to a session on to
 * GooglePlayAuthUtilities, so that callers depend on this component and not on the platform's own
 * functions. It keeps no state. The answers come through the callbacks, which are moved along.
 */
#include "services/core/auth/OrvoPlatformAuthInstance.h"

#include "services/core/ServicesManager.h"
#include "services/core/auth/GooglePlayAuthUtilities.h"

DESCRIBE(OrvoPlatformAuthInstance) {}

// The request is not used here; the progress is reported before the sign-on starts.
void OrvoPlatformAuthInstance::SignIn(const OrvoAuthRequest&, std::function<void(ResultCode)> callback) {
    ServicesManager::Handlers->Progress(ProgressCode::AuthAndroid);
    GooglePlayAuthUtilities::SignOn(std::move(callback));
}

void OrvoPlatformAuthInstance::DoNsoAuth(bool createAnonymousLinkedAccount, const OrvoAuthRequest& request,
                                         AuthBase::ResultCallback callback) {
    GooglePlayAuthUtilities::DoAuth(createAnonymousLinkedAccount, request, std::move(callback));
}

void OrvoPlatformAuthInstance::DoNsoToSessionLink(const Ptr<AuthData>& sessionAuthData, const OrvoAuthRequest& request,
                                                  AuthBase::ResultCallback callback) {
    GooglePlayAuthUtilities::LinkToSession(sessionAuthData, request, std::move(callback));
}
