/*
 * Runs a sign-on by name and password as a chain of phases. ProcessPhase picks the function of a
 * phase, which starts a question or a request and returns; its callback then calls ProcessPhase
 * with the next phase. Constants and Mutables are copied into these callbacks, so the chain needs
 * no shared state. A failure leads back to the login with empty Mutables, which drops the old
 * credentials and auth data. The chain ends in CompletionCallback, called by Complete with the
 * auth data or by OfferRetry with Cancelled.
 */
#include "services/core/auth/OrvoUsernameAndPasswordAuth.h"

#include "base/Log.h"
#include "services/core/ErrorDialogs.h"
#include "services/core/WhileConnected.h"
#include "services/core/auth/OrvoLegalDocumentUtilities.h"
#include "services/core/auth/PostSignOn.h"

using namespace Subroutine_OrvoUsernameAndPasswordAuth;

namespace {

// Phase_2 runs only when new documents were accepted; with none to accept, Phase_1 goes straight
// to Complete.
ENUM(Phase, int32_t, Phase_0_UsernamePasswordLogin, Phase_1_HandleLegalDocuments, Phase_2_SignOnAgain, Complete);

// The same in all phases.
struct Constants {
    OrvoAuthRequest Request;
    std::function<void(const Result& result)> CompletionCallback;
    bool CancellationAllowed;
};

// What one phase hands to the next. The first begins with nothing.
struct Mutables {
    // Kept beyond the first sign-on because Phase_2 sends them a second time.
    UsernameAndPassword Credentials;
    // Must be set on entry to Complete, which dereferences it. Both ways there carry the data of a
    // sign-on that answered Ok.
    Ptr<AuthData> AuthResultData;
};

void ProcessPhase(Phase phase, const Constants& constants, const Mutables& mutables = {});

// Follows a failed sign-on, after the error was shown. Without cancellation it returns to the
// login at once; otherwise the player chooses.
void OfferRetry(const Constants& constants, const AuthBase::AuthResult& result) {
    if (!constants.CancellationAllowed)
        return ProcessPhase(Phase::Phase_0_UsernamePasswordLogin, constants);
    auto answered = [constants](UserChoice choice, const std::string&) {
        // Retry is passed as the second button below, so it comes back as Option_2. The other
        // answer ends the chain.
        if (choice == UserChoice::Option_2)
            ProcessPhase(Phase::Phase_0_UsernamePasswordLogin, constants);
        else
            constants.CompletionCallback({CompletionStatus::Cancelled});
    };
    ServicesManager::Handlers->UserChoice(ToString(result.resultCode), result.errorMessage, "common.dialog.cancel",
                                          "options.buttons.retry", WhileConnected(answered));
}

// Nests two callbacks: the first gets the player's entry, the second the answer of the service.
// The credentials are captured by copy, since they are still needed when that answer arrives.
void LogIn(const Constants& constants) {
    auto entered = [constants](const UsernameAndPassword& credentials) {
        auto answered = [constants, credentials](const AuthBase::AuthResult& result) {
            if (result.resultCode == ResultCode::Ok)
                return ProcessPhase(Phase::Phase_1_HandleLegalDocuments, constants, {credentials, result.data});
            // The retry is offered from the callback of the error, not beside it, so the two
            // dialogs follow one another.
            ShowError(result.resultCode, constants.Request.AccountEndPoint,
                      [constants, result] { OfferRetry(constants, result); });
        };
        DoAuth(credentials, constants.Request, WhileConnected(answered));
    };
    ServicesManager::Handlers->Login("", "login.existingPlayer.button", WhileConnected(entered));
}

void HandleLegalDocuments(const Constants& constants, const Mutables& mutables) {
    auto handled = [=](HandleLegalDocumentsResult result) {
        switch (result) {
            case HandleLegalDocumentsResult::AcceptedNewDocuments:
                return ProcessPhase(Phase::Phase_2_SignOnAgain, constants, mutables);
            case HandleLegalDocumentsResult::NoNewDocuments:
                return ProcessPhase(Phase::Complete, constants, mutables);
            // Starts over at the login without OfferRetry, even where cancellation is allowed.
            case HandleLegalDocumentsResult::UnknownError:
                return ProcessPhase(Phase::Phase_0_UsernamePasswordLogin, constants);
        }
    };
    OrvoLegalDocumentUtilities::HandleLegalDocuments(constants.Request.AccountEndPoint, mutables.AuthResultData,
                                                     handled);
}

// Signs on with the credentials already entered, so the player isn't asked again. The new auth
// data replaces that of the first sign-on; on failure the login begins anew.
void SignOnAgain(const Constants& constants, const Mutables& mutables) {
    auto answered = [=](const AuthBase::AuthResult& result) {
        if (result.resultCode == ResultCode::Ok)
            ProcessPhase(Phase::Complete, constants, {mutables.Credentials, result.data});
        else
            ProcessPhase(Phase::Phase_0_UsernamePasswordLogin, constants);
    };
    DoAuth(mutables.Credentials, constants.Request, WhileConnected(answered));
}

void ProcessPhase(Phase phase, const Constants& constants, const Mutables& mutables) {
    Log::Info("OrvoAuth.Subroutine_UsernameAndPasswordSignOn Phase: " + ToString(phase));
    switch (phase) {
        case Phase::Phase_0_UsernamePasswordLogin:
            return LogIn(constants);
        case Phase::Phase_1_HandleLegalDocuments:
            return HandleLegalDocuments(constants, mutables);
        case Phase::Phase_2_SignOnAgain:
            return SignOnAgain(constants, mutables);
        case Phase::Complete:
            // Logged here and not after each DoAuth, so a run with two sign-ons is logged once.
            mutables.AuthResultData->LogSignOn("UsernameAndPassword");
            constants.CompletionCallback({CompletionStatus::Succeeded, mutables.AuthResultData});
    }
}

}  // namespace

void Subroutine_OrvoUsernameAndPasswordAuth::EntryPoint(const OrvoAuthRequest& request,
                                                        std::function<void(const Result&)> completionCallback,
                                                        Options options) {
    Log::Info("OrvoAuth.Subroutine_UsernameAndPasswordSignOn Entry Point");
    ServicesManager::Handlers->Progress(ProgressCode::AuthOrvo);
    ProcessPhase(Phase::Phase_0_UsernamePasswordLogin,
                 {request, std::move(completionCallback), options.CancellationAllowed});
}

void Subroutine_OrvoUsernameAndPasswordAuth::DoAuth(const UsernameAndPassword& credentials,
                                                    const OrvoAuthRequest& request, AuthBase::ResultCallback callback) {
    AuthBase::AuthUsernameAndPasswordRequest body;
    body.username = credentials.username;
    body.password = credentials.password;
    PostSignOn(body, "orvoUsernameAndPasswordLogin", request, std::move(callback));
}

// Leaves Options at its default, so OfferRetry never gets as far as Cancelled. That is why the
// callback takes result.AuthData without a look at Status.
void OrvoUsernameAndPasswordAuth::StartProcess(const OrvoAuthRequest& request,
                                               std::function<void(const Ptr<AuthData>&)> callback) {
    Log::Info("OrvoUsernameAndPasswordAuth.StartProcess");
    // Without a way to give up: there is no other sign-on to go back to.
    Subroutine_OrvoUsernameAndPasswordAuth::EntryPoint(request,
                                                       [callback](const Result& result) { callback(result.AuthData); });
}
