/*
 * Signs on to the account service, or links to a session, with an encrypted ticket from the
 * store's client. Both ways first go through GetEncryptedAppTicket, which calls on only when it
 * has a ticket, and then build the body with MakeRequest. SignIn has to connect the client
 * beforehand, as the ticket and the id come from it.
 */
#include "services/core/auth/SteamAuthUtilities.h"

#include "base/Format.h"
#include "base/Log.h"
#include "services/core/WhileConnected.h"
#include "services/core/auth/Steam.h"

namespace {

// A mark in the ticket by which the account service recognises this client.
constexpr uint32_t TicketUserData = 0x5A41564F;
// Counts the repeats after the first try: retryCount runs from 0 to 3, so four empty answers in a
// row bring up the error.
constexpr int SilentRetries = 3;

using TicketCallback = std::function<void(const std::string& ticket)>;

// Writes two digits for each byte, high half first: 0xAF gives 10 and 15, so "AF". The loop
// variable is unsigned because a negative char would shift to a negative index.
std::string ToHexadecimal(const std::string& bytes) {
    constexpr char Digits[] = "0123456789ABCDEF";
    std::string text;
    for (unsigned char byte : bytes) {
        text += Digits[byte >> 4];
        text += Digits[byte & 15];
    }
    return text;
}

void GetEncryptedAppTicket(TicketCallback callback, int retryCount = 0) {
    auto answered = [=](const std::string& ticket) {
        if (!ticket.empty()) {
            Log::Info("Steam gave an encrypted app ticket.");
            return callback(ToHexadecimal(ticket));
        }
        if (retryCount < SilentRetries) {
            Log::Info(Format("Steam GetEncryptedAppTicket Failure: {0}. Silent retry #{1}", ticket.size(), retryCount));
            return GetEncryptedAppTicket(callback, retryCount + 1);
        }
        Log::Warning(Format("Steam GetEncryptedAppTicket Failure: {0}. Showing error message after {1} retries.",
                            ticket.size(), retryCount));
        // Closing the error starts again with retryCount 0, and so with a new set of silent
        // retries.
        ServicesManager::Handlers->Error(ResultCode::SteamNotAvailable, "GetEncryptedAppTicket", 0, true,
                                         WhileConnected([=] { GetEncryptedAppTicket(callback); }));
    };
    // A missing client is treated like an empty ticket, so it takes the same path through the
    // retries to the error.
    if (SteamClient* client = Steam::Client())
        client->RequestEncryptedAppTicket(TicketUserData, WhileConnected(answered));
    else
        answered("");
}

// Serves both request types, which share these fields. Needs a running client, because the id is
// read from it.
template <class Request>
Request MakeRequest(const OrvoAuthRequest& request, const std::string& ticket) {
    Request body;
    body.SetBuild(request.ServicesSettings, request.AuthDevSettings);
    body.language = request.LanguageCode;
    body.steamId = std::to_string(Steam::Client()->SteamId());
    body.encryptedAppTicket = ticket;
    return body;
}

}  // namespace

bool SteamAuthUtilities::SignIn(const OrvoAuthRequest& request) {
    return request.Steam->ConnectToSteam(request.SteamAppId);
}

void SteamAuthUtilities::DoAuth(bool createAnonymousLinkedAccount, const OrvoAuthRequest& request,
                                AuthBase::ResultCallback callback) {
    GetEncryptedAppTicket([=](const std::string& ticket) {
        auto body = MakeRequest<AuthBase::AuthOrvoSteamRequest>(request, ticket);
        body.createAccount = createAnonymousLinkedAccount;
        HTTPUtils::Post(body, request.AccountEndPoint, "orvoSteamLogin", std::nullopt, AuthBase::WithSession(callback));
    });
}

// Unlike DoAuth, sends the token of the existing session and passes the callback on without
// WithSession. The token is read only after the ticket has come, so sessionAuthData must not be
// null.
void SteamAuthUtilities::LinkToSession(const Ptr<AuthData>& sessionAuthData, const OrvoAuthRequest& request,
                                       AuthBase::ResultCallback callback) {
    GetEncryptedAppTicket([=](const std::string& ticket) {
        HTTPUtils::Post(MakeRequest<AuthBase::SteamSessionLinkRequest>(request, ticket), request.AccountEndPoint,
                        "orvoSteamLinkToSession", sessionAuthData->token, callback);
    });
}
