#pragma once

#include <string>

#include "localserver/LocalBackend.h"

namespace LocalServer {

struct Session {
    std::string Ouid;
    // Ok, or why this client is not signed on.
    ResultCode Refusal = ResultCode::Ok;
    // What the social services know the client by.
    std::string SocialToken = {};
    // The player has logged out. One more call is answered: the "offline" that the client's friends see.
    bool IsLeaving = false;
};

// Which client is signed on with which account. An account is in use on one device at a time.
namespace Sessions {

// When clients refresh a session.
constexpr int SecondsToRefresh = 1800;

// The answer to a successful sign-on.
JsonValue Open(LocalBackend& backend, const std::string& ouid, const std::string& deviceId);
Session Find(const LocalBackend& backend, const ServerRequest& request);
Session Find(const LocalBackend& backend, const std::string& token);
// Whose session a call names, whether it is good or not.
std::string AccountIn(const ServerRequest& request);
// Called by the log-out, and again by the client's last call. False when the device has signed on again, which only
// ends the old session.
bool End(LocalBackend& backend, const ServerRequest& request);

}  // namespace Sessions

}  // namespace LocalServer
