#include "services/core/auth/OrvoDeviceIdAuth.h"

#include "services/core/ServicesManager.h"

void OrvoDeviceIdAuth::Authenticate(bool createAnonymousAccount, const OrvoAuthRequest& request,
                                    AuthBase::ResultCallback callback) {
    ServicesManager::Handlers->Progress(ProgressCode::AuthOrvo);
    AuthBase::AuthOrvoDeviceIdRequest body;
    body.SetBuild(request.ServicesSettings, request.AuthDevSettings);
    body.createAccount = createAnonymousAccount;
    body.language = request.LanguageCode;
    HTTPUtils::Post(body, request.AccountEndPoint, "orvoDeviceIdLogin", std::nullopt,
                    AuthBase::WithSession(std::move(callback)));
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
