#include "services/core/auth/OrvoLoginTokenAuth.h"

#include "base/Log.h"
#include "services/core/ErrorDialogs.h"
#include "services/core/WhileConnected.h"
#include "services/core/auth/OrvoLegalDocumentUtilities.h"
#include "services/core/auth/PostSignOn.h"

namespace Subroutine_OrvoLoginTokenAuth {

void EntryPoint(const std::string& ouid, const OrvoAuthRequest& request,
                std::function<void(const Result&)> completionCallback) {
    Log::Info("OrvoLoginTokenAuth Entry Point");
    auto answered = [=](const AuthBase::AuthResult& result) {
        if (result.resultCode != ResultCode::Ok)
            return ShowError(result.resultCode, result.endpoint,
                             [=] { Subroutine_OrvoUsernameAndPasswordAuth::EntryPoint(request, completionCallback); });
        Log::Info("OrvoLoginTokenAuth Phase: Phase_0_HandleLegalDocuments");
        OrvoLegalDocumentUtilities::HandleLegalDocuments(request.AccountEndPoint, result.data, [=](auto documents) {
            // Accepted ones count from the next sign-on. A failure, which the player was told, begins anew, too.
            if (documents != HandleLegalDocumentsResult::NoNewDocuments)
                return EntryPoint(ouid, request, completionCallback);
            Log::Info("OrvoLoginTokenAuth Phase: Complete");
            result.data->LogSignOn("LoginToken");
            completionCallback({CompletionStatus::Succeeded, result.data});
        });
    };
    DoAuth(ouid, request, WhileConnected(answered));
}

void DoAuth(const std::string& ouid, const OrvoAuthRequest& request, AuthBase::ResultCallback callback) {
    AuthBase::AuthOrvoLoginTokenRequest body;
    body.ouid = ouid;
    PostSignOn(body, "orvoLoginTokenLogin", request, std::move(callback));
}

}  // namespace Subroutine_OrvoLoginTokenAuth

void OrvoLoginTokenAuth::StartProcess(const std::string& ouid, const OrvoAuthRequest& request,
                                      std::function<void(const Ptr<AuthData>&)> callback) {
    using namespace Subroutine_OrvoLoginTokenAuth;
    Log::Info("OrvoLoginTokenAuth.StartProcess");
    EntryPoint(ouid, request, [=](const Result& result) {
        if (result.Status == CompletionStatus::Succeeded)
            return callback(result.AuthData);
        AskToRetry(ResultCode::ClientLoginCancelled, "",
                   [=] { OrvoUsernameAndPasswordAuth::StartProcess(request, callback); });
    });
}
