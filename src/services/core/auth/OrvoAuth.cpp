#include "services/core/auth/OrvoAuth.h"

#include "base/Format.h"
#include "base/Log.h"
#include "services/core/ErrorDialogs.h"
#include "services/core/WhileConnected.h"
#include "services/core/auth/OrvoDeviceIdAuth.h"
#include "services/core/auth/OrvoLegalDocumentUtilities.h"
#include "services/core/auth/OrvoPlatformAuthInstance.h"
#include "services/core/auth/OrvoUsernameAndPasswordAuth.h"

namespace OrvoAuth {

// Is the player new, or has an account? The request goes on in the language that the player picked.
static void AskFirstTimeSignOnChoice(const OrvoAuthRequest& request,
                                     std::function<void(UserChoice choice, const OrvoAuthRequest& request)> callback) {
    auto answered = [request, callback](UserChoice choice, const std::string& language) {
        OrvoAuthRequest changed = request;
        changed.LanguageCode = language;
        callback(choice, changed);
    };
    ServicesManager::Handlers->UserChoice("", "login.question", "login.existingPlayer.button", "login.newPlayer.button",
                                          WhileConnected(answered));
}

static void SignInToPlatform(const OrvoAuthRequest& request, SessionCallback callback) {
    Log::Info("OrvoAuth.Root Entry Point");
    auto complete = [callback](std::string_view kind) {
        return [callback, kind](const Ptr<AuthData>& authData) {
            authData->LogSignOn(kind);
            callback(authData);
        };
    };
    auto answered = [=](ResultCode code) {
        switch (code) {
            case ResultCode::Ok:
                return NativeSignOn::EntryPoint(request, complete("Native"));
            case ResultCode::ClientGooglePlayRequestServerAuthCodeFailure:
            case ResultCode::ClientiOSGameCenterLoginCancelled:
                return DeviceIdSignOn::EntryPoint(request, complete("DeviceId"));
            default:
                return AskToRetry(code, "", [=] { SignInToPlatform(request, callback); });
        }
    };
    request.PlatformAuthInstance->SignIn(request, WhileConnected(answered));
}

void StartProcess(const OrvoAuthRequest& request, SessionCallback callback) {
    SignInToPlatform(request, std::move(callback));
}

// --- With the store's account ---

namespace NativeSignOn {

ENUM(NsoState, int32_t, Phase_0_ExistingNsoAccount, Phase_1_DeviceIdWithNso, Phase_2_FirstTimeSignOnChoice,
     Phase_3a_LinkOrvoAccount, Phase_3b_NewUserEula, Phase_4_NewNsoAccount, Phase_5_LinkSessionToNso,
     Complete_FailedNsoLink, Complete);

static void ProcessPhase(NsoState currentState, const OrvoAuthRequest& request, SessionCallback callback,
                         const Ptr<AuthData>& completionData = {}) {
    Log::Info("OrvoAuth.NativeSignOn Phase: " + ToString(currentState));
    auto next = [=](NsoState state, const Ptr<AuthData>& data = {}) { ProcessPhase(state, request, callback, data); };

    switch (currentState) {
        case NsoState::Phase_0_ExistingNsoAccount:
            return Subroutine_NativeSignOn::EntryPoint(false, request, [=](auto& result) {
                if (result.Status == Subroutine_NativeSignOn::CompletionStatus::Success)
                    next(NsoState::Complete, result.AuthData);
                else
                    next(NsoState::Phase_1_DeviceIdWithNso);
            });
        case NsoState::Phase_1_DeviceIdWithNso:
            return Subroutine_DeviceIdSignOn::EntryPoint(false, request, [=](auto& result) {
                using Status = Subroutine_DeviceIdSignOn::CompletionStatus;
                if (result.Status == Status::AnonymousAuthFailure)
                    next(NsoState::Phase_0_ExistingNsoAccount);
                else if (result.Status != Status::Success)
                    next(NsoState::Phase_2_FirstTimeSignOnChoice);
                else if (result.AuthData->isAnonymousAccount)
                    next(NsoState::Complete, result.AuthData);
                else
                    next(NsoState::Phase_5_LinkSessionToNso, result.AuthData);
            });
        case NsoState::Phase_2_FirstTimeSignOnChoice:
            return AskFirstTimeSignOnChoice(request, [=](UserChoice choice, const OrvoAuthRequest& changed) {
                NsoState state = choice == UserChoice::Option_1   ? NsoState::Phase_3a_LinkOrvoAccount
                                 : choice == UserChoice::Option_2 ? NsoState::Phase_3b_NewUserEula
                                                                  : NsoState::Phase_2_FirstTimeSignOnChoice;
                ProcessPhase(state, changed, callback);
            });
        case NsoState::Phase_3a_LinkOrvoAccount:
            return Subroutine_OrvoUsernameAndPasswordAuth::EntryPoint(true, request, [=](auto& result) {
                if (result.Status == Subroutine_OrvoUsernameAndPasswordAuth::CompletionStatus::Succeeded)
                    next(NsoState::Phase_5_LinkSessionToNso, result.AuthData);
                else
                    next(NsoState::Phase_2_FirstTimeSignOnChoice);
            });
        case NsoState::Phase_3b_NewUserEula:
            return OrvoLegalDocumentUtilities::HandleNewAccountEula(request.AccountEndPoint, [=](auto result) {
                next(result == HandleNewAccountEulaResult::Accepted ? NsoState::Phase_4_NewNsoAccount
                                                                    : NsoState::Phase_2_FirstTimeSignOnChoice);
            });
        case NsoState::Phase_4_NewNsoAccount:
            return Subroutine_NativeSignOn::EntryPoint(true, request, [=](auto& result) {
                if (result.Status == Subroutine_NativeSignOn::CompletionStatus::Success)
                    return next(NsoState::Complete, result.AuthData);
                Log::Error(
                    "Failed to create a linked anonymous account _after_ verifying there is no account already tied to "
                    "the NSO. This should be impossible");
                next(NsoState::Phase_0_ExistingNsoAccount);
            });
        case NsoState::Phase_5_LinkSessionToNso: {
            auto answered = [=](const AuthBase::AuthResult& result) {
                if (result.resultCode == ResultCode::Ok)
                    return next(NsoState::Complete, completionData);
                Log::Error(Format("Session could NOT be linked to NSO. OUID: {0}, Error Code: {1}",
                                  completionData->ouid, result.resultCode));
                ShowError(result.resultCode, "", [=] { next(NsoState::Complete_FailedNsoLink, completionData); });
            };
            return request.PlatformAuthInstance->DoNsoToSessionLink(completionData, request, WhileConnected(answered));
        }
        case NsoState::Complete_FailedNsoLink:
            return callback(completionData);
        case NsoState::Complete:
            completionData->wasNativeSignOn = true;
            return callback(completionData);
    }
}

void EntryPoint(const OrvoAuthRequest& request, SessionCallback completionCallback) {
    Log::Info("OrvoAuth.NativeSignOn Entry Point");
    ServicesManager::Handlers->Progress(ProgressCode::AuthOrvo);
    ProcessPhase(NsoState::Phase_0_ExistingNsoAccount, request, std::move(completionCallback));
}

}  // namespace NativeSignOn

// --- With the device's id ---

namespace DeviceIdSignOn {

ENUM(DeviceIdState, int32_t, Phase_0_DeviceIdSignOn, Phase_1_FirstTimeSignOnChoice, Phase_2a_ExistingPlayerLogin,
     Phase_2b_NewUserEula, Phase_3_NewAnonymousAccount, Phase_4_LinkToDeviceId, Complete);

static void ProcessPhase(DeviceIdState currentState, const OrvoAuthRequest& request, SessionCallback callback,
                         const Ptr<AuthData>& completionData = {}) {
    Log::Info("OrvoAuth.DeviceId Phase: " + ToString(currentState));
    auto next = [=](DeviceIdState state, const Ptr<AuthData>& data = {}) {
        ProcessPhase(state, request, callback, data);
    };
    using Status = Subroutine_DeviceIdSignOn::CompletionStatus;

    switch (currentState) {
        case DeviceIdState::Phase_0_DeviceIdSignOn:
            return Subroutine_DeviceIdSignOn::EntryPoint(false, request, [=](auto& result) {
                if (result.Status == Status::Success)
                    return next(DeviceIdState::Complete, result.AuthData);
                if (result.Status == Status::AnonymousAuthFailure)
                    Log::Error(
                        "Anonymous Auth Failed. Cannot recover old account. Proceed as if this were a new user.");
                next(DeviceIdState::Phase_1_FirstTimeSignOnChoice);
            });
        case DeviceIdState::Phase_1_FirstTimeSignOnChoice:
            return AskFirstTimeSignOnChoice(request, [=](UserChoice choice, const OrvoAuthRequest& changed) {
                DeviceIdState state = choice == UserChoice::Option_1   ? DeviceIdState::Phase_2a_ExistingPlayerLogin
                                      : choice == UserChoice::Option_2 ? DeviceIdState::Phase_2b_NewUserEula
                                                                       : DeviceIdState::Phase_1_FirstTimeSignOnChoice;
                ProcessPhase(state, changed, callback);
            });
        case DeviceIdState::Phase_2a_ExistingPlayerLogin:
            return Subroutine_OrvoUsernameAndPasswordAuth::EntryPoint(true, request, [=](auto& result) {
                if (result.Status == Subroutine_OrvoUsernameAndPasswordAuth::CompletionStatus::Succeeded)
                    next(DeviceIdState::Phase_4_LinkToDeviceId, result.AuthData);
                else
                    next(DeviceIdState::Phase_1_FirstTimeSignOnChoice);
            });
        case DeviceIdState::Phase_2b_NewUserEula:
            return OrvoLegalDocumentUtilities::HandleNewAccountEula(request.AccountEndPoint, [=](auto result) {
                next(result == HandleNewAccountEulaResult::Accepted ? DeviceIdState::Phase_3_NewAnonymousAccount
                                                                    : DeviceIdState::Phase_1_FirstTimeSignOnChoice);
            });
        case DeviceIdState::Phase_3_NewAnonymousAccount:
            return Subroutine_DeviceIdSignOn::EntryPoint(true, request, [=](auto& result) {
                if (result.Status == Status::Success)
                    return next(DeviceIdState::Complete, result.AuthData);
                Log::Error(
                    "Failed to create an anonymous account. This shouldn't happen. Maybe orvo or our services are "
                    "down?");
                next(DeviceIdState::Phase_0_DeviceIdSignOn);
            });
        case DeviceIdState::Phase_4_LinkToDeviceId: {
            auto answered = [=](const HTTPUtils::BaseResult& result) {
                if (result.resultCode == ResultCode::Ok)
                    next(DeviceIdState::Complete, completionData);
                else
                    ShowError(result.resultCode, "", [=] { next(DeviceIdState::Complete, completionData); });
            };
            return OrvoDeviceIdAuth::MapDeviceIdToAccount(request.AccountEndPoint, completionData,
                                                          WhileConnected(answered));
        }
        case DeviceIdState::Complete:
            return callback(completionData);
    }
}

void EntryPoint(const OrvoAuthRequest& request, SessionCallback completionCallback) {
    Log::Info("OrvoAuth.DeviceId Entry Point");
    ServicesManager::Handlers->Progress(ProgressCode::AuthOrvo);
    ProcessPhase(DeviceIdState::Phase_0_DeviceIdSignOn, request, std::move(completionCallback));
}

}  // namespace DeviceIdSignOn

// --- One sign-on each ---

void Subroutine_NativeSignOn::EntryPoint(bool createAnonymousLinkedAccount, const OrvoAuthRequest& request,
                                         std::function<void(const Result&)> completionCallback) {
    Log::Info("OrvoAuth.Subroutine_NativeSignOn Entry Point");
    ServicesManager::Handlers->Progress(ProgressCode::AuthOrvo);
    auto answered = [=](const AuthBase::AuthResult& result) {
        if (result.resultCode == ResultCode::OrvoAuthUnknownAccount)
            return completionCallback({CompletionStatus::NoNsoAssociation});
        if (result.resultCode != ResultCode::Ok)
            return AskToRetry(result.resultCode, result.endpoint,
                              [=] { EntryPoint(createAnonymousLinkedAccount, request, completionCallback); });
        Log::Info("OrvoAuth.Subroutine_NativeSignOn Phase: Phase_0_HandleLegalDocuments");
        OrvoLegalDocumentUtilities::HandleLegalDocuments(request.AccountEndPoint, result.data, [=](auto documents) {
            if (documents != HandleLegalDocumentsResult::NoNewDocuments)
                return EntryPoint(false, request, completionCallback);
            Log::Info("OrvoAuth.Subroutine_NativeSignOn Phase: Complete");
            completionCallback({CompletionStatus::Success, result.data});
        });
    };
    request.PlatformAuthInstance->DoNsoAuth(createAnonymousLinkedAccount, request, WhileConnected(answered));
}

namespace Subroutine_DeviceIdSignOn {

ENUM(Sub_DeviceIdState, int32_t, Phase_0_UsernamePasswordLogin, Phase_1_HandleLegalDocuments, Complete);
using Callback = std::function<void(const Result& result)>;

static void ProcessPhase(Sub_DeviceIdState state, const OrvoAuthRequest& request, Callback callback,
                         const Ptr<AuthData>& completionData = {}) {
    Log::Info("OrvoAuth.Subroutine_DeviceIdSignOn Phase: " + ToString(state));
    auto complete = [=](const Ptr<AuthData>& data) {
        ProcessPhase(Sub_DeviceIdState::Complete, request, callback, data);
    };
    switch (state) {
        case Sub_DeviceIdState::Phase_0_UsernamePasswordLogin:
            return Subroutine_OrvoUsernameAndPasswordAuth::EntryPoint(true, request, [=](auto& result) {
                if (result.Status == Subroutine_OrvoUsernameAndPasswordAuth::CompletionStatus::Cancelled)
                    return callback({CompletionStatus::UsernamePasswordEntryCancelled});
                auto mapped = [=, data = result.AuthData](const HTTPUtils::BaseResult& answer) {
                    if (answer.resultCode == ResultCode::Ok)
                        complete(data);
                    else
                        ShowError(answer.resultCode, "", [=] { complete(data); });
                };
                OrvoDeviceIdAuth::MapDeviceIdToAccount(request.AccountEndPoint, result.AuthData,
                                                       WhileConnected(mapped));
            });
        case Sub_DeviceIdState::Phase_1_HandleLegalDocuments:
            return OrvoLegalDocumentUtilities::HandleLegalDocuments(
                request.AccountEndPoint, completionData, [=](auto documents) {
                    if (documents == HandleLegalDocumentsResult::NoNewDocuments)
                        complete(completionData);
                    else
                        EntryPoint(false, request, callback);
                });
        case Sub_DeviceIdState::Complete:
            return callback({CompletionStatus::Success, completionData});
    }
}

void EntryPoint(bool createAnonymousAccount, const OrvoAuthRequest& request, Callback completionCallback) {
    Log::Info("OrvoAuth.Subroutine_DeviceIdSignOn Entry Point");
    ServicesManager::Handlers->Progress(ProgressCode::AuthOrvo);
    auto answered = [=](const AuthBase::AuthResult& result) {
        // No word about the account: its owner must not be asked to begin anew.
        if (HTTPUtils::IsAnswerLost(result.resultCode))
            return AskToRetry(result.resultCode, "",
                              [=] { EntryPoint(createAnonymousAccount, request, completionCallback); });
        switch (result.resultCode) {
            case ResultCode::Ok:
                return ProcessPhase(result.data->isAnonymousAccount ? Sub_DeviceIdState::Complete
                                                                    : Sub_DeviceIdState::Phase_1_HandleLegalDocuments,
                                    request, completionCallback, result.data);
            case ResultCode::DeviceIdNotFound:
                return completionCallback({CompletionStatus::NoDeviceIdAssociation});
            case ResultCode::NotYetSupported:
            case ResultCode::OrvoAuthFailed:
            case ResultCode::OrvoAuthInvalidLoginCredentials:
                if (!createAnonymousAccount)
                    return ProcessPhase(Sub_DeviceIdState::Phase_0_UsernamePasswordLogin, request, completionCallback);
                [[fallthrough]];
            default:
                return AskToRetry(result.resultCode, "",
                                  [=] { completionCallback({CompletionStatus::AnonymousAuthFailure}); });
        }
    };
    OrvoDeviceIdAuth::Authenticate(createAnonymousAccount, request, WhileConnected(answered));
}

}  // namespace Subroutine_DeviceIdSignOn

}  // namespace OrvoAuth
