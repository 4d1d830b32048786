#include "localserver/PushChannel.h"

#include "localserver/accounts/Sessions.h"

namespace LocalServer {

// The channel's token is that of the session.
static const BackendPart pushTokens([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::PubsubAuth, "", [](const Action& action) {
        return JsonValue().Set("authToken", action.Request.Header("authorization").substr(sizeof("Bearer")));
    });
});

PushChannel::PushChannel(HttpServer& server, LocalBackend& backend) : _sockets(server) {
    _sockets.OnDisconnect = [this](int client) { _accounts.erase(client); };
    _sockets.OnEvent = [this, &backend](int client, const std::string& event, const std::string& text) {
        if (event != "message")
            return;
        Session session = Sessions::Find(backend, JsonValue::Parse(text)["auth"].AsText());
        if (session.Refusal == ResultCode::Ok)
            _accounts[client] = session.Ouid;
        else
            _sockets.Disconnect(client);
    };
    backend.Push = [this](const std::string& ouid, const std::string& type, const std::string& payload) {
        for (auto& [client, account] : _accounts) {
            if (ouid.empty() || account == ouid)
                _sockets.Emit(client, "push", {type, payload});
        }
    };
}

}  // namespace LocalServer
