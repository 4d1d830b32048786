#include "localserver/accounts/Sessions.h"

#include <algorithm>

#include "base/Random.h"
#include "localserver/accounts/Grants.h"

namespace LocalServer {

namespace {

constexpr int SecondsToRefresh = 1800;
constexpr size_t MostSessions = 8;

}  // namespace

JsonValue Sessions::Open(LocalBackend& backend, const std::string& ouid, const std::string& deviceId) {
    Grants::GiveWaiting(backend, ouid);
    JsonValue& account = backend.ChangeState("accounts", ouid);
    bool isElsewhere = !account["device"].AsText().empty() && account["device"].AsText() != deviceId;
    account.Set("device", deviceId);
    std::string token = ouid + "." + Random::Guid();
    std::string socialToken = ouid + "." + Random::Guid();

    // The client's own calls may still be under way with the token before this one.
    JsonValue::List sessions = account["sessions"].Items();
    if (sessions.size() >= MostSessions)
        sessions.erase(sessions.begin());
    sessions.push_back(JsonValue().Set("token", token).Set("socialToken", socialToken).Set("device", deviceId));
    account.Set("sessions", sessions);
    if (isElsewhere)
        backend.Push(ouid, "logged_in_elsewhere", "{}");

    JsonValue data;
    data.Set("token", token);
    data.Set("channel", "live");
    data.Set("sessionToken", socialToken);
    data.Set("ouid", ouid);
    data.Set("nickname", account["nickname"]);
    data.Set("orvoCountry", account["country"].AsText());
    const bool isGuest = account["username"].AsText().empty();
    data.Set("isAnonymousAccount", isGuest);
    // The client invites only limited accounts to register.
    data.Set("isLimitedAccount", isGuest);
    data.Set("timeToRefresh", SecondsToRefresh);
    data.Set("maxRefreshFailures", 3);
    data.Set("secondsBetweenRefreshFailures", 10);
    data.Set("allowTP", account["allowTP"].AsBool());
    JsonValue answer;
    answer.Set("data", data);
    return answer;
}

static Session FindBy(const LocalBackend& backend, std::string_view key, const std::string& token) {
    std::string ouid = token.substr(0, token.find('.'));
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
    constexpr std::string_view Prefix = "Bearer ";
    std::string header = request.Header("authorization");
    if (header.empty() && request.Path.starts_with("/Beam/"))
        return FindBy(backend, "socialToken", request.Header("x-session-token"));
    return Find(backend, header.starts_with(Prefix) ? header.substr(Prefix.size()) : "");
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
