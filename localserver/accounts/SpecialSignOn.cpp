#include "localserver/accounts/Accounts.h"
#include "localserver/accounts/Sessions.h"

namespace LocalServer {

// Whoever runs the server opens these ways in by records of the database: "developerSecret" for developers, which has
// no section, and in "gamecodes" the account of each code.

namespace {

JsonValue SignOnDeveloper(LocalBackend& backend, const Action& action) {
    const std::string& secret = backend.State().developerSecret;
    if (secret.empty() || action.Body["secretDevKey"].AsText() != secret)
        return LocalBackend::Failure(ResultCode::DevAuthFailed);
    std::string name = action.Body["accountId"].AsText();
    std::string ouid = backend.Find(&StoredState::developers, name);
    if (ouid.empty()) {
        ouid = Accounts::Add(backend);
        backend.Change(&StoredState::developers, name) = ouid;
    }
    if (std::string nickname = action.Body["nickname"].AsText(); !nickname.empty())
        backend.ChangeAccount(ouid).nickname = nickname;
    return Sessions::Open(backend, ouid, action.Body["deviceId"].AsText());
}

JsonValue SignOnByGamecode(LocalBackend& backend, const Action& action) {
    std::string ouid = backend.Find(&StoredState::gamecodes, action.Body["gamecode"].AsText());
    if (ouid.empty())
        return LocalBackend::Failure(ResultCode::OrvoAuthInvalidLoginCredentials);
    return Sessions::Open(backend, ouid, action.Body["deviceId"].AsText());
}

// Ids of accounts are no secret, so only the device that is signed on there already gets in again.
JsonValue SignOnAgain(LocalBackend& backend, const Action& action) {
    std::string ouid = action.Body["ouid"].AsText();
    std::string device = action.Body["deviceId"].AsText();
    if (device.empty() || backend.AccountOf(ouid).device != device)
        return LocalBackend::Failure(ResultCode::LoginTokenNotFound);
    return Sessions::Open(backend, ouid, device);
}

const BackendPart specialSignOn([](LocalBackend& backend) {
    backend.ForEverybody(EndpointType::AuthDev, "", &SignOnDeveloper);
    backend.ForEverybody(EndpointType::Account, "orvoGamecodeLogin", &SignOnByGamecode);
    backend.ForEverybody(EndpointType::Account, "orvoLoginTokenLogin", &SignOnAgain);
});

}  // namespace

}  // namespace LocalServer
