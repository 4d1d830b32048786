#include "services/core/auth/OrvoDeviceIdAuth.h"

#include "services/core/auth/PostSignOn.h"

void OrvoDeviceIdAuth::Authenticate(bool createAnonymousAccount, const OrvoAuthRequest& request,
                                    AuthBase::ResultCallback callback) {
    DoAuth(OrvoAuthUtilities::GetDeviceId(), createAnonymousAccount, request, std::move(callback));
}

void OrvoDeviceIdAuth::DoAuth(const std::string& deviceId, bool createAnonymousAccount, const OrvoAuthRequest& request,
                              AuthBase::ResultCallback callback) {
    AuthBase::AuthOrvoDeviceIdRequest body;
    body.deviceId = deviceId;
    body.createAccount = createAnonymousAccount;
    body.language = request.LanguageCode;
    PostSignOn(body, "orvoDeviceIdLogin", request, std::move(callback));
}

void OrvoDeviceIdAuth::MapDeviceIdToAccount(const std::string& accountEndpoint, const Ptr<AuthData>& authData,
                                            BaseCallback callback) {
    HTTPUtils::Post(AuthBase::DeviceIdMapRequest(), accountEndpoint, "orvoDeviceIdMap", authData->token,
                    std::move(callback));
}

void OrvoDeviceIdAuth::DeleteDeviceIdMap(const std::string& accountEndpoint, const Ptr<AuthData>& authData,
                                         BaseCallback callback) {
    HTTPUtils::Post(AuthBase::DeviceIdMapRequest(), accountEndpoint, "deleteDeviceIdMap", authData->token,
                    std::move(callback));
}
