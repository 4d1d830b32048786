#include "localserver/PushChannel.h"

#include <algorithm>

#include "localserver/accounts/Sessions.h"

namespace LocalServer {

// Clients open the channel with the token of their session.
static const BackendPart pushTokens([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::PubsubAuth, "", [](const Action& action) {
        return JsonValue().Set("authToken", action.Request.Header("authorization").substr(sizeof("Bearer ") - 1));
    });
});

PushChannel::PushChannel(HttpServer& server, LocalBackend& backend) : _sockets(server) {
    _sockets.OnDisconnect = [this](int client) { _tokens.erase(client); };
    _sockets.OnEvent = [this, &backend](int client, const std::string& event, const std::string& text) {
        if (event != "message")
            return;
        std::string token = JsonValue::Parse(text)["auth"].AsText();
        if (Sessions::Find(backend, token).Refusal == ResultCode::Ok)
            _tokens[client] = std::move(token);
        else
            _sockets.Disconnect(client);
    };
    // Also reaches a client whose account is signed on elsewhere by now, which it has to be told, but none that has
    // logged out.
    auto isFor = [&backend](const std::string& ouid, const std::string& token) {
        const Session session = Sessions::Find(backend, token);
        return session.Refusal != ResultCode::Unauthorized && (ouid.empty() || session.Ouid == ouid);
    };
    backend.Push = [this, isFor](const std::string& ouid, const std::string& type, const std::string& payload) {
        for (auto& [client, token] : _tokens) {
            if (isFor(ouid, token))
                _sockets.Emit(client, "push", {type, payload});
        }
    };
    backend.IsConnected = [this, isFor](const std::string& ouid) {
        return std::ranges::any_of(_tokens, [&](const auto& client) { return isFor(ouid, client.second); });
    };
}

}  // namespace LocalServer
