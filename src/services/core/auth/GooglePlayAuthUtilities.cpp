#include "services/core/auth/GooglePlayAuthUtilities.h"

#include "services/core/WhileConnected.h"

namespace {

// Hands the code on, or answers that there is none.
void WithServerAuthCode(AuthBase::ResultCallback callback, GooglePlayAuthUtilities::CodeCallback use) {
    GooglePlayAuthUtilities::RequestGooglePlayServerAuthCode(WhileConnected([=](const std::string& code) {
        if (!code.empty())
            return use(code);
        callback(HTTPUtils::Failed<AuthBase::AuthResult>(ResultCode::ClientGooglePlayRequestServerAuthCodeFailure));
    }));
}

}  // namespace

void GooglePlayAuthUtilities::SignOn(std::function<void(ResultCode)> callback) {
    if (GooglePlayGames::Current)
        GooglePlayGames::Current->Activate();
    RequestGooglePlayServerAuthCode([=](const std::string& code) {
        callback(code.empty() ? ResultCode::ClientGooglePlayRequestServerAuthCodeFailure : ResultCode::Ok);
    });
}

void GooglePlayAuthUtilities::RequestGooglePlayServerAuthCode(CodeCallback callback) {
    GooglePlayGames* games = GooglePlayGames::Current;
    if (!games)
        return callback("");
    if (games->IsAuthenticated())
        return games->GetAnotherServerAuthCode(std::move(callback));
    games->Authenticate([=](bool success) { callback(success ? games->GetServerAuthCode() : ""); });
}

void GooglePlayAuthUtilities::SignOut() {
    if (GooglePlayGames::Current)
        GooglePlayGames::Current->SignOut();
}

void GooglePlayAuthUtilities::DoAuth(bool createAnonymousLinkedAccount, const OrvoAuthRequest& request,
                                     AuthBase::ResultCallback callback) {
    WithServerAuthCode(callback, [=](const std::string& code) {
        AuthBase::AuthOrvoGoogleAndroidRequest body;
        body.SetBuild(request.ServicesSettings, request.AuthDevSettings);
        body.createAccount = createAnonymousLinkedAccount;
        body.language = request.LanguageCode;
        body.serverAuthCode = code;
        HTTPUtils::Post(body, request.AccountEndPoint, "orvoGoogleAndroidLogin", std::nullopt,
                        AuthBase::WithSession(callback));
    });
}

void GooglePlayAuthUtilities::LinkToSession(const Ptr<AuthData>& sessionAuthData, const OrvoAuthRequest& request,
                                            AuthBase::ResultCallback callback) {
    WithServerAuthCode(callback, [=](const std::string& code) {
        AuthBase::AndroidSessionLinkRequest body;
        body.SetBuild(request.ServicesSettings, request.AuthDevSettings);
        body.language = request.LanguageCode;
        body.serverAuthCode = code;
        HTTPUtils::Post(body, request.AccountEndPoint, "orvoGoogleAndroidLinkToSession", sessionAuthData->token,
                        callback);
    });
}
