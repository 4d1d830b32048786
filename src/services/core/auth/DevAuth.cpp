#include "services/core/auth/DevAuth.h"

#include "base/Log.h"
#include "base/Text.h"
#include "engine/SceneObject.h"
#include "services/core/BackendService.h"
#include "services/core/ErrorDialogs.h"
#include "services/core/WhileConnected.h"

DESCRIBE(DevAuth) {}

void DevAuth::StartProcess(const Ptr<AuthDevSettings>& authDevSettings, const Ptr<ServicesSettings>& servicesSettings,
                           const std::string& endPoint, std::function<void(const Ptr<AuthData>&)> callback) {
    ServicesManager::Handlers->Progress(ProgressCode::AuthDev);
    AuthDevRequest request;
    request.SetBuild(servicesSettings, authDevSettings);
    if (!authDevSettings->Channel.empty())
        request.channel = authDevSettings->Channel;
    request.secretDevKey = authDevSettings->DevAuthSecret;
    request.nickname = authDevSettings->Nickname;
    request.accountId = authDevSettings->AccountId;
    request.group = authDevSettings->Group;

    auto answered = [=, this](const AuthResult& result) {
        if (result.resultCode == ResultCode::Ok) {
            if (auto packages = ServicesManager::Instance()->Service(ServiceEnum::Packages))
                packages->Refresh();
            callback(result.data);
            Log::Info("Authenticated as " + result.data->nickname);
            return SceneObject::Destroy(this);
        }
        if (result.resultCode == ResultCode::InvalidBuildComponent && !result.validChangelists.empty())
            Log::Error("Auth failed with InvalidBuildComponent. Valid changelists: " +
                       Text::Join(result.validChangelists, ", ") + ". Override in AuthDevSettings?");
        AskToRetry(result.resultCode, result.endpoint,
                   [=, this] { StartProcess(authDevSettings, servicesSettings, endPoint, callback); });
    };
    HTTPUtils::Post(request, endPoint, "", std::nullopt, WithSession(WhileConnected(answered)));
}
