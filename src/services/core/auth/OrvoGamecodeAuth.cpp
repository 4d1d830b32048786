#include "services/core/auth/OrvoGamecodeAuth.h"

#include "base/Log.h"
#include "services/core/ErrorDialogs.h"
#include "services/core/WhileConnected.h"
#include "services/core/auth/OrvoLegalDocumentUtilities.h"
#include "services/core/auth/OrvoLoginTokenAuth.h"
#include "services/core/auth/OrvoUsernameAndPasswordAuth.h"
#include "services/core/auth/PostSignOn.h"

namespace {

using Callback = std::function<void(const Ptr<AuthData>& authData)>;

ENUM(State, int32_t, StartOver_LogingTokenAuth, Phase_0_HandleLegalDocuments, Phase_1_LoginTokenAuth, Complete);

void ProcessPhase(State state, const OrvoAuthRequest& request, const Callback& callback,
                  const Ptr<AuthData>& completionData) {
    Log::Info("OrvoGamecodeAuth Phase: " + ToString(state));
    auto signOnThen = [=](State next) {
        OrvoLoginTokenAuth::StartProcess(completionData->ouid, request, [=](const Ptr<AuthData>& session) {
            ProcessPhase(next, request, callback, session);
        });
    };
    switch (state) {
        case State::StartOver_LogingTokenAuth:
            return signOnThen(State::Phase_0_HandleLegalDocuments);
        case State::Phase_0_HandleLegalDocuments: {
            auto handled = [=](HandleLegalDocumentsResult result) {
                State next = result == HandleLegalDocumentsResult::AcceptedNewDocuments ? State::Phase_1_LoginTokenAuth
                             : result == HandleLegalDocumentsResult::NoNewDocuments     ? State::Complete
                                                                                    : State::StartOver_LogingTokenAuth;
                ProcessPhase(next, request, callback, completionData);
            };
            return OrvoLegalDocumentUtilities::HandleLegalDocuments(request.AccountEndPoint, completionData, handled);
        }
        case State::Phase_1_LoginTokenAuth:
            return signOnThen(State::Complete);
        case State::Complete:
            completionData->LogSignOn("GamecodeAuth");
            return callback(completionData);
    }
}

}  // namespace

void OrvoGamecodeAuth::StartProcess(const std::string& gamecode, const OrvoAuthRequest& request, Callback callback) {
    Log::Info("OrvoGamecodeAuth StartProcess");
    auto answered = [=](const AuthBase::AuthResult& result) {
        if (result.resultCode == ResultCode::Ok)
            return ProcessPhase(State::StartOver_LogingTokenAuth, request, callback, result.data);
        AskToRetry(result.resultCode, "", [=] { OrvoUsernameAndPasswordAuth::StartProcess(request, callback); });
    };
    DoAuth(gamecode, request, WhileConnected(answered));
}

void OrvoGamecodeAuth::DoAuth(const std::string& gamecode, const OrvoAuthRequest& request,
                              AuthBase::ResultCallback callback) {
    AuthBase::AuthOrvoGamecodeRequest body;
    body.gamecode = gamecode;
    PostSignOn(body, "orvoGamecodeLogin", request, std::move(callback));
}
