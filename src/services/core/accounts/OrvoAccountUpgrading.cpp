#include "services/core/accounts/OrvoAccountUpgrading.h"

#include "base/Log.h"
#include "services/core/ErrorDialogs.h"
#include "services/core/WhileConnected.h"
#include "services/core/accounts/AccountSteps.h"
#include "services/core/auth/OrvoLegalDocumentUtilities.h"
#include "services/core/auth/OrvoUsernameAndPasswordAuth.h"

using namespace OrvoAccountUpgrading;

namespace {

using Callback = std::function<void(AccountUpgradeResult result)>;

void HandleUpgradeSuccess(const Callback& callback) {
    AccountSteps::RefreshProfileAndPackages([callback] { callback(AccountUpgradeResult::Success); });
}

void SignOn(const UsernameAndPassword& credentials,
            const std::function<void(const AuthBase::AuthResult& result)>& answered) {
    auto root = ServicesManager::Instance();
    OrvoAuthRequest request;
    request.AuthDevSettings = root->AuthDevSettings();
    request.ServicesSettings = root->ServicesSettings();
    request.AccountEndPoint = root->Endpoint(EndpointType::Account);
    Subroutine_OrvoUsernameAndPasswordAuth::DoAuth(credentials, request, WhileConnected(answered));
}

// Accepted documents have changed the account, so the session's copy is out of date.
void SignOnAgain(const UsernameAndPassword& credentials, const Callback& callback) {
    auto answered = [callback](const AuthBase::AuthResult& result) {
        Log::Info("UpgradeAccount UsernameAndPasswordAuth Result: " + ToString(result.resultCode));
        if (result.resultCode != ResultCode::Ok)
            return ShowError(result.resultCode, result.endpoint, [callback] { HandleUpgradeSuccess(callback); });
        ServicesManager::Instance()->SetAuthData(result.data);
        HandleUpgradeSuccess(callback);
    };
    SignOn(credentials, answered);
}

void TakeOver(const Ptr<AuthData>& session, const UsernameAndPassword& credentials, const Callback& callback) {
    auto root = ServicesManager::Instance();
    root->SetAuthData(session);
    auto handled = [=](HandleLegalDocumentsResult result) {
        Log::Info("UpgradeAccount HandleLegalDocuments Result: " + ToString(result));
        if (result == HandleLegalDocumentsResult::AcceptedNewDocuments)
            SignOnAgain(credentials, callback);
        else
            HandleUpgradeSuccess(callback);
    };
    OrvoLegalDocumentUtilities::HandleLegalDocuments(root->Endpoint(EndpointType::Account), session, handled);
}

// Finds out by a sign-on whether the account got its new name although the answer was lost.
void HandleLostAnswer(const AuthBase::AuthResult& lost, const UsernameAndPassword& credentials,
                      const Callback& callback) {
    SignOn(credentials, [=](const AuthBase::AuthResult& result) {
        if (result.resultCode == ResultCode::Ok && result.data->ouid == ServicesManager::Instance()->AuthData()->ouid)
            TakeOver(result.data, credentials, callback);
        else
            ShowError(lost.resultCode, lost.endpoint, [callback] { callback(AccountUpgradeResult::Failure); });
    });
}

}  // namespace

void OrvoAccountUpgrading::UpgradeAccount(AuthBase::UpgradeAccountRequest registration, Callback callback) {
    auto root = ServicesManager::Instance();
    if (!root || !root->IsReady()) {
        Log::Error("UpgradeAccount invalid ServicesManager");
        return callback(AccountUpgradeResult::Failure);
    }
    Log::Info("UpgradeAccount Entry Point");
    registration.SetBuild(root->ServicesSettings(), root->AuthDevSettings());
    UsernameAndPassword credentials{registration.username, registration.password};
    auto answered = [=](const AuthBase::AuthResult& result) {
        Log::Info("UpgradeAccount DoUpgrade Result: " + ToString(result.resultCode));
        if (result.resultCode == ResultCode::Ok)
            TakeOver(result.data, credentials, callback);
        else if (HTTPUtils::IsAnswerLost(result.resultCode))
            HandleLostAnswer(result, credentials, callback);
        else
            ShowError(result.resultCode, result.endpoint, [callback] { callback(AccountUpgradeResult::Failure); });
    };
    HTTPUtils::Post(registration, root->Endpoint(EndpointType::Account), "orvoUpgradeAccount", root->AuthData()->token,
                    AuthBase::WithSession(WhileConnected(answered)));
}
