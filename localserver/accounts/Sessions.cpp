#include "localserver/accounts/Sessions.h"

#include <algorithm>

#include "base/Random.h"
#include "localserver/accounts/Grants.h"

namespace LocalServer {

// As clients get it.
static JsonValue Describe(const std::string& ouid, const JsonValue& account, const JsonValue& session) {
    const bool isGuest = account["username"].AsText().empty();
    return JsonValue()
        .Set("token", session["token"])
        .Set("channel", "live")
        .Set("sessionToken", session["socialToken"])
        .Set("ouid", ouid)
        .Set("nickname", account["nickname"])
        .Set("orvoCountry", account["country"].AsText())
        .Set("isAnonymousAccount", isGuest)
        // The client invites only limited accounts to register.
        .Set("isLimitedAccount", isGuest)
        .Set("timeToRefresh", Sessions::SecondsToRefresh)
        .Set("maxRefreshFailures", 3)
        .Set("secondsBetweenRefreshFailures", 10)
        .Set("allowTP", account["allowTP"].AsBool());
}

JsonValue Sessions::Open(LocalBackend& backend, const std::string& ouid, const std::string& deviceId) {
    constexpr size_t MostSessions = 8;
    Grants::GiveWaiting(backend, ouid);
    JsonValue& account = backend.ChangeState("accounts", ouid);
    const std::string before = account["device"].AsText();
    const JsonValue session = JsonValue()
                                  .Set("token", ouid + "." + Random::Guid())
                                  .Set("socialToken", ouid + "." + Random::Guid())
                                  .Set("device", deviceId);
    // Earlier ones stay: the client's own calls may still be under way with them.
    JsonValue::List sessions = account["sessions"].Items();
    if (sessions.size() >= MostSessions)
        sessions.erase(sessions.begin());
    sessions.push_back(session);
    account.Set("device", deviceId).Set("sessions", sessions);
    if (!before.empty() && before != deviceId)
        backend.Push(ouid, "logged_in_elsewhere", "{}");
    return JsonValue().Set("data", Describe(ouid, account, session));
}

static std::string AccountOf(const std::string& token) {
    return token.substr(0, token.find('.'));
}

static std::string TokenIn(const ServerRequest& request) {
    constexpr std::string_view Prefix = "Bearer ";
    const std::string header = request.Header("authorization");
    return header.starts_with(Prefix) ? header.substr(Prefix.size()) : "";
}

// The social services know clients by another token.
static bool IsSocial(const ServerRequest& request) {
    return request.Path.starts_with("/Beam/") && request.Header("authorization").empty();
}

static Session FindBy(const LocalBackend& backend, std::string_view key, const std::string& token) {
    const std::string ouid = AccountOf(token);
    const JsonValue& account = backend.State("accounts")[ouid];
    for (const JsonValue& session : account["sessions"].Items()) {
        if (token.empty() || session[key].AsText() != token)
            continue;
        const bool isLeaving = session["token"].AsText().empty();
        const bool isHere = session["device"] == account["device"] || (isLeaving && account["device"].AsText().empty());
        return {ouid, isHere ? ResultCode::Ok : ResultCode::LoggedInElsewhere, session["socialToken"].AsText(),
                isLeaving};
    }
    return {.Refusal = ResultCode::Unauthorized};
}

Session Sessions::Find(const LocalBackend& backend, const ServerRequest& request) {
    if (IsSocial(request))
        return FindBy(backend, "socialToken", request.Header("x-session-token"));
    return Find(backend, TokenIn(request));
}

std::string Sessions::AccountIn(const ServerRequest& request) {
    return AccountOf(IsSocial(request) ? request.Header("x-session-token") : TokenIn(request));
}

Session Sessions::Find(const LocalBackend& backend, const std::string& token) {
    return FindBy(backend, "token", token);
}

void Sessions::End(LocalBackend& backend, const ServerRequest& request) {
    const Session ending = Find(backend, request);
    JsonValue& account = backend.ChangeState("accounts", ending.Ouid);
    JsonValue::List sessions = account["sessions"].Items();
    auto session = std::ranges::find(sessions, ending.SocialToken,
                                     [](const JsonValue& each) { return each["socialToken"].AsText(); });
    if (session == sessions.end())
        return;
    if (account["device"] == (*session)["device"])
        account.Set("device", "");
    // Guests have no friends who would wait for their last word.
    if (ending.IsLeaving || account["username"].AsText().empty())
        sessions.erase(session);
    else
        session->Set("token", "");
    account.Set("sessions", sessions);
}

}  // namespace LocalServer
