/*
 * Opens, finds and ends the sessions by which clients prove who they are. An account keeps its
 * sessions oldest first, and its device field names the device that signed on last. Open appends a
 * session and moves that field; Find looks a token up and compares the session's device with the
 * field, so an earlier device learns that it was replaced. End works on what Find returns and
 * either removes the session or leaves it for one last social call.
 */
#include "localserver/accounts/Sessions.h"

#include <algorithm>
#include <utility>

#include "base/Random.h"
#include "localserver/accounts/Grants.h"
#include "localserver/collection/PlayerDecks.h"
#include "localserver/matches/ArenaRuns.h"
#include "localserver/matches/EventRuns.h"
#include "localserver/progress/QuestLog.h"
#include "localserver/shop/PersonalSale.h"

namespace LocalServer {

// The session as clients get it.
static JsonValue Describe(const std::string& ouid, const Account& account, const OpenSession& session) {
    const bool isGuest = account.username.empty();
    return JsonValue()
        .Set("token", session.token)
        .Set("channel", "live")
        .Set("sessionToken", session.socialToken)
        .Set("ouid", ouid)
        .Set("nickname", account.nickname)
        .Set("orvoCountry", account.country)
        .Set("isAnonymousAccount", isGuest)
        // The client invites only limited accounts to register.
        .Set("isLimitedAccount", isGuest)
        .Set("timeToRefresh", Sessions::SecondsToRefresh)
        .Set("maxRefreshFailures", 3)
        .Set("secondsBetweenRefreshFailures", 10)
        .Set("allowTP", account.allowTP);
}

// Ordered by last use: a known device moves to the end, and the twenty-first pushes out the one
// unused for longest. An empty id is not noted.
static void NoteDevice(std::vector<std::string>& known, const std::string& deviceId) {
    constexpr size_t MostDevices = 20;
    std::erase(known, deviceId);
    if (!deviceId.empty())
        known.push_back(deviceId);
    if (known.size() > MostDevices)
        known.erase(known.begin());
}

JsonValue Sessions::Open(LocalBackend& backend, const std::string& ouid, const std::string& deviceId) {
    constexpr size_t MostSessions = 8;
    Grants::GiveWaiting(backend, ouid, deviceId);
    // Accounts of earlier builds may have no decks yet.
    PlayerDecks(backend, ouid).GiveStart();
    EventRuns::ReplaceLostDeck(backend, ouid);
    ArenaRuns::FitContent(backend, ouid);
    PersonalSale::Begin(backend, ouid);
    QuestLog::GoOn(backend, ouid);
    Account& account = backend.ChangeAccount(ouid);
    // The former device is needed below, where it is told of the new sign-on. Signing on again
    // from the same device, or after a log-out, tells nobody.
    const std::string before = std::exchange(account.device, deviceId);
    NoteDevice(account.knownDevices, deviceId);
    // Earlier sessions stay: the client's own calls may still be under way with them.
    if (account.sessions.size() >= MostSessions)
        account.sessions.erase(account.sessions.begin());
    // Both tokens start with the account's id, which lets AccountOf find the account without a
    // search through all of them.
    account.sessions.push_back(
        {.token = ouid + "." + Random::Guid(), .socialToken = ouid + "." + Random::Guid(), .device = deviceId});
    if (!before.empty() && before != deviceId)
        backend.Push(ouid, "logged_in_elsewhere", "{}");
    return JsonValue().Set("data", Describe(ouid, account, account.sessions.back()));
}

// Takes what stands before the first dot, so an id must not contain one. A token without a dot
// comes back whole.
static std::string AccountOf(const std::string& token) {
    return token.substr(0, token.find('.'));
}

static std::string TokenIn(const ServerRequest& request) {
    constexpr std::string_view Prefix = "Bearer ";
    const std::string header = request.Header("authorization");
    // A missing header or another scheme gives an empty token, which FindBy refuses.
    return header.starts_with(Prefix) ? header.substr(Prefix.size()) : "";
}

// The social services know clients by another token.
static bool IsSocial(const ServerRequest& request) {
    return request.Path.starts_with("/Beam/") && request.Header("authorization").empty();
}

static bool HasLoggedOut(const OpenSession& session) {
    return session.token.empty();
}

// After a log-out the account may be in use nowhere, but its last call still comes from this device.
static bool IsInUse(const Account& account, const OpenSession& session) {
    // If A signs on and then B, calls from A's session are refused, since the account's device is
    // B.
    return session.device == account.device || (HasLoggedOut(session) && account.device.empty());
}

// The key chooses which of the two tokens is compared. A session replaced by another device still
// gets its account's id along with the refusal, so End can close it; an unknown token gets no id.
static Session FindBy(const LocalBackend& backend, std::string OpenSession::* key, const std::string& token) {
    const std::string ouid = AccountOf(token);
    const Account& account = backend.AccountOf(ouid);
    const auto session = std::ranges::find(account.sessions, token, key);
    // The test for an empty token matters because logged-out sessions have theirs cleared and
    // would equal it.
    if (token.empty() || session == account.sessions.end())
        return {.Refusal = ResultCode::Unauthorized};
    return {.Ouid = ouid,
            .Refusal = IsInUse(account, *session) ? ResultCode::Ok : ResultCode::LoggedInElsewhere,
            .SocialToken = session->socialToken,
            .IsLeaving = HasLoggedOut(*session)};
}

Session Sessions::Find(const LocalBackend& backend, const ServerRequest& request) {
    if (IsSocial(request))
        return FindBy(backend, &OpenSession::socialToken, request.Header("x-session-token"));
    return Find(backend, TokenIn(request));
}

// Only reads the id out of the token. Whether such a session exists is for Find to tell.
std::string Sessions::AccountIn(const ServerRequest& request) {
    return AccountOf(IsSocial(request) ? request.Header("x-session-token") : TokenIn(request));
}

Session Sessions::Find(const LocalBackend& backend, const std::string& token) {
    return FindBy(backend, &OpenSession::token, token);
}

bool Sessions::End(LocalBackend& backend, const ServerRequest& request) {
    const Session ending = Find(backend, request);
    // Without an account, the session has ended before.
    if (ending.Ouid.empty())
        return false;
    Account& account = backend.ChangeAccount(ending.Ouid);
    // Searched by the social token, because the other one may be cleared already. Find has just
    // seen this session, so the search can't fail.
    const auto session = std::ranges::find(account.sessions, ending.SocialToken, &OpenSession::socialToken);
    // Last means that no later session has the same device. With sessions from A, B and A, ending
    // the first A leaves the account's device alone, as the client has signed on again since.
    const bool isLast = std::none_of(std::next(session), account.sessions.end(),
                                     [&](const OpenSession& later) { return later.device == session->device; });
    if (isLast && account.device == session->device)
        account.device.clear();
    // Friends still have to see the player go offline, but a guest has none.
    if (!isLast || ending.IsLeaving || account.username.empty())
        account.sessions.erase(session);
    else
        session->token.clear();
    return isLast;
}

}  // namespace LocalServer
