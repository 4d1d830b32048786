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

static void SignOnByName(const OrvoAuthRequest& request, SessionCallback signedOn, std::function<void()> cancelled) {
    using namespace Subroutine_OrvoUsernameAndPasswordAuth;
    auto completed = [=](const Result& result) {
        if (result.Status == CompletionStatus::Succeeded)
            signedOn(result.AuthData);
        else
            cancelled();
    };
    Subroutine_OrvoUsernameAndPasswordAuth::EntryPoint(request, completed, {.CancellationAllowed = true});
}

static void ShowNewAccountEula(const OrvoAuthRequest& request, std::function<void()> accepted,
                               std::function<void()> failed) {
    OrvoLegalDocumentUtilities::HandleNewAccountEula(request.AccountEndPoint, [=](HandleNewAccountEulaResult result) {
        if (result == HandleNewAccountEulaResult::Accepted)
            accepted();
        else
            failed();
    });
}

// After a failure, which the player is told, the device does not know the account, and all else goes on.
static void LinkToDevice(const OrvoAuthRequest& request, const Ptr<AuthData>& account, std::function<void()> done) {
    auto answered = [done](const HTTPUtils::BaseResult& result) {
        if (result.resultCode == ResultCode::Ok)
            done();
        else
            ShowError(result.resultCode, "", done);
    };
    OrvoDeviceIdAuth::MapDeviceIdToAccount(request.AccountEndPoint, account, WhileConnected(answered));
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

// --- With the store's account, the native sign-on ("NSO") ---

namespace NativeSignOn {

ENUM(NsoState, int32_t, Phase_0_ExistingNsoAccount, Phase_1_DeviceIdWithNso, Phase_2_FirstTimeSignOnChoice,
     Phase_3a_LinkOrvoAccount, Phase_3b_NewUserEula, Phase_4_NewNsoAccount, Phase_5_LinkSessionToNso,
     Complete_FailedNsoLink, Complete);

static void ProcessPhase(NsoState currentState, const OrvoAuthRequest& request, SessionCallback callback,
                         const Ptr<AuthData>& completionData = {}) {
    using enum NsoState;
    Log::Info("OrvoAuth.NativeSignOn Phase: " + ToString(currentState));
    auto next = [=](NsoState state, const Ptr<AuthData>& data = {}) { ProcessPhase(state, request, callback, data); };
    auto to = [=](NsoState state) { return [=](const Ptr<AuthData>& data = {}) { next(state, data); }; };

    switch (currentState) {
        case Phase_0_ExistingNsoAccount:
            return Subroutine_NativeSignOn::EntryPoint(request, [=](auto& result) {
                if (result.Status == Subroutine_NativeSignOn::CompletionStatus::Success)
                    next(Complete, result.AuthData);
                else
                    next(Phase_1_DeviceIdWithNso);
            });
        case Phase_1_DeviceIdWithNso:
            return Subroutine_DeviceIdSignOn::EntryPoint(request, [=](auto& result) {
                using Status = Subroutine_DeviceIdSignOn::CompletionStatus;
                if (result.Status == Status::AnonymousAuthFailure)
                    next(Phase_0_ExistingNsoAccount);
                else if (result.Status != Status::Success)
                    next(Phase_2_FirstTimeSignOnChoice);
                else
                    // An anonymous account is not tied to the store's, but counts as signed on with it.
                    next(result.AuthData->isAnonymousAccount ? Complete : Phase_5_LinkSessionToNso, result.AuthData);
            });
        case Phase_2_FirstTimeSignOnChoice:
            return AskFirstTimeSignOnChoice(request, [=](UserChoice choice, const OrvoAuthRequest& changed) {
                NsoState state = choice == UserChoice::Option_1   ? Phase_3a_LinkOrvoAccount
                                 : choice == UserChoice::Option_2 ? Phase_3b_NewUserEula
                                                                  : Phase_2_FirstTimeSignOnChoice;
                ProcessPhase(state, changed, callback);
            });
        case Phase_3a_LinkOrvoAccount:
            return SignOnByName(request, to(Phase_5_LinkSessionToNso), to(Phase_2_FirstTimeSignOnChoice));
        case Phase_3b_NewUserEula:
            return ShowNewAccountEula(request, to(Phase_4_NewNsoAccount), to(Phase_2_FirstTimeSignOnChoice));
        case Phase_4_NewNsoAccount:
            return Subroutine_NativeSignOn::EntryPoint(
                request,
                [=](auto& result) {
                    if (result.Status == Subroutine_NativeSignOn::CompletionStatus::Success)
                        return next(Complete, result.AuthData);
                    Log::Error(
                        "Failed to create a linked anonymous account _after_ verifying there is no account already "
                        "tied to the NSO. This should be impossible");
                    next(Phase_0_ExistingNsoAccount);
                },
                {.createAnonymousLinkedAccount = true});
        case Phase_5_LinkSessionToNso: {
            auto answered = [=](const AuthBase::AuthResult& result) {
                if (result.resultCode == ResultCode::Ok)
                    return next(Complete, completionData);
                Log::Error(Format("Session could NOT be linked to NSO. OUID: {0}, Error Code: {1}",
                                  completionData->ouid, result.resultCode));
                ShowError(result.resultCode, "", [=] { next(Complete_FailedNsoLink, completionData); });
            };
            return request.PlatformAuthInstance->DoNsoToSessionLink(completionData, request, WhileConnected(answered));
        }
        case Complete_FailedNsoLink:
            return callback(completionData);
        case Complete:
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
    using enum DeviceIdState;
    using Status = Subroutine_DeviceIdSignOn::CompletionStatus;
    Log::Info("OrvoAuth.DeviceId Phase: " + ToString(currentState));
    auto next = [=](DeviceIdState state, const Ptr<AuthData>& data = {}) {
        ProcessPhase(state, request, callback, data);
    };
    auto to = [=](DeviceIdState state) { return [=](const Ptr<AuthData>& data = {}) { next(state, data); }; };

    switch (currentState) {
        case Phase_0_DeviceIdSignOn:
            return Subroutine_DeviceIdSignOn::EntryPoint(request, [=](auto& result) {
                if (result.Status == Status::Success)
                    return next(Complete, result.AuthData);
                if (result.Status == Status::AnonymousAuthFailure)
                    Log::Error(
                        "Anonymous Auth Failed. Cannot recover old account. Proceed as if this were a new user.");
                next(Phase_1_FirstTimeSignOnChoice);
            });
        case Phase_1_FirstTimeSignOnChoice:
            return AskFirstTimeSignOnChoice(request, [=](UserChoice choice, const OrvoAuthRequest& changed) {
                DeviceIdState state = choice == UserChoice::Option_1   ? Phase_2a_ExistingPlayerLogin
                                      : choice == UserChoice::Option_2 ? Phase_2b_NewUserEula
                                                                       : Phase_1_FirstTimeSignOnChoice;
                ProcessPhase(state, changed, callback);
            });
        case Phase_2a_ExistingPlayerLogin:
            return SignOnByName(request, to(Phase_4_LinkToDeviceId), to(Phase_1_FirstTimeSignOnChoice));
        case Phase_2b_NewUserEula:
            return ShowNewAccountEula(request, to(Phase_3_NewAnonymousAccount), to(Phase_1_FirstTimeSignOnChoice));
        case Phase_3_NewAnonymousAccount:
            return Subroutine_DeviceIdSignOn::EntryPoint(
                request,
                [=](auto& result) {
                    if (result.Status == Status::Success)
                        return next(Complete, result.AuthData);
                    Log::Error(
                        "Failed to create an anonymous account. This shouldn't happen. Maybe orvo or our services are "
                        "down?");
                    next(Phase_0_DeviceIdSignOn);
                },
                {.createAnonymousAccount = true});
        case Phase_4_LinkToDeviceId:
            return LinkToDevice(request, completionData, [=] { next(Complete, completionData); });
        case Complete:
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

void Subroutine_NativeSignOn::EntryPoint(const OrvoAuthRequest& request,
                                         std::function<void(const Result&)> completionCallback, Options options) {
    Log::Info("OrvoAuth.Subroutine_NativeSignOn Entry Point");
    ServicesManager::Handlers->Progress(ProgressCode::AuthOrvo);
    auto answered = [=](const AuthBase::AuthResult& result) {
        if (result.resultCode == ResultCode::OrvoAuthUnknownAccount)
            return completionCallback({CompletionStatus::NoNsoAssociation});
        if (result.resultCode != ResultCode::Ok)
            return AskToRetry(result.resultCode, result.endpoint,
                              [=] { EntryPoint(request, completionCallback, options); });
        Log::Info("OrvoAuth.Subroutine_NativeSignOn Phase: Phase_0_HandleLegalDocuments");
        OrvoLegalDocumentUtilities::HandleLegalDocuments(request.AccountEndPoint, result.data, [=](auto documents) {
            // Only a new session knows what was accepted. The account exists by now, and is not created again.
            if (documents != HandleLegalDocumentsResult::NoNewDocuments)
                return EntryPoint(request, completionCallback);
            Log::Info("OrvoAuth.Subroutine_NativeSignOn Phase: Complete");
            completionCallback({CompletionStatus::Success, result.data});
        });
    };
    request.PlatformAuthInstance->DoNsoAuth(options.createAnonymousLinkedAccount, request, WhileConnected(answered));
}

namespace Subroutine_DeviceIdSignOn {

ENUM(Sub_DeviceIdState, int32_t, Phase_0_UsernamePasswordLogin, Phase_1_HandleLegalDocuments, Complete);
using Callback = std::function<void(const Result& result)>;

static void ProcessPhase(Sub_DeviceIdState state, const OrvoAuthRequest& request, Callback callback,
                         const Ptr<AuthData>& completionData = {}) {
    using enum Sub_DeviceIdState;
    Log::Info("OrvoAuth.Subroutine_DeviceIdSignOn Phase: " + ToString(state));
    auto complete = [=](const Ptr<AuthData>& data) { ProcessPhase(Complete, request, callback, data); };
    switch (state) {
        case Phase_0_UsernamePasswordLogin:
            return SignOnByName(
                request,
                [=](const Ptr<AuthData>& account) { LinkToDevice(request, account, [=] { complete(account); }); },
                [=] { callback({CompletionStatus::UsernamePasswordEntryCancelled}); });
        case Phase_1_HandleLegalDocuments:
            return OrvoLegalDocumentUtilities::HandleLegalDocuments(
                request.AccountEndPoint, completionData, [=](auto documents) {
                    if (documents == HandleLegalDocumentsResult::NoNewDocuments)
                        complete(completionData);
                    else
                        EntryPoint(request, callback);
                });
        case Complete:
            return callback({CompletionStatus::Success, completionData});
    }
}

void EntryPoint(const OrvoAuthRequest& request, Callback completionCallback, Options options) {
    Log::Info("OrvoAuth.Subroutine_DeviceIdSignOn Entry Point");
    ServicesManager::Handlers->Progress(ProgressCode::AuthOrvo);
    auto answered = [=](const AuthBase::AuthResult& result) {
        // Nobody knows yet whether the device has an account. Its owner must not be asked to begin anew.
        if (HTTPUtils::IsAnswerLost(result.resultCode))
            return AskToRetry(result.resultCode, "", [=] { EntryPoint(request, completionCallback, options); });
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
                if (!options.createAnonymousAccount)
                    return ProcessPhase(Sub_DeviceIdState::Phase_0_UsernamePasswordLogin, request, completionCallback);
                [[fallthrough]];
            default:
                return AskToRetry(result.resultCode, "",
                                  [=] { completionCallback({CompletionStatus::AnonymousAuthFailure}); });
        }
    };
    OrvoDeviceIdAuth::Authenticate(options.createAnonymousAccount, request, WhileConnected(answered));
}

}  // namespace Subroutine_DeviceIdSignOn

}  // namespace OrvoAuth
