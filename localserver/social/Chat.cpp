#include "localserver/social/Relations.h"

namespace LocalServer {

// Carries messages between friends. Whoever is not connected misses them.
static const BackendPart chat([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Profile, "sendChatMessage", [&backend](const Action& action) {
        using Kind = Relations::Kind;
        std::string to = action.Body["toOuid"].AsText();
        Relations relations(backend);
        if (!relations.Has(Kind::Friend, action.Ouid, to) || relations.Has(Kind::Blocked, to, action.Ouid))
            return LocalBackend::Failure(ResultCode::BadParameters);
        JsonValue message;
        message.Set("ouid", action.Ouid).Set("message", action.Body["message"]);
        backend.Push(to, "chatmessage", message.Write());
        return JsonValue(JsonValue::Object());
    });
});

}  // namespace LocalServer
