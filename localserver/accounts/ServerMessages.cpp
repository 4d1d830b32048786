#include <algorithm>

#include "base/DateTime.h"
#include "localserver/LocalBackend.h"

namespace LocalServer {

// Notices to all players. Whoever runs the server posts them, with the fields that clients get:
//
//     curl 127.0.0.1:3000/operator/message -H "Authorization: Bearer $(cat operator-key)" \
//         -d '{"title": "Hello", "message": "The servers restart at noon."}'
//
static const BackendPart messages([](LocalBackend& backend) {
    backend.ForOperator("message", [&backend](JsonValue message) {
        int64_t id = backend.State("lastMessage").AsInt() + 1;
        backend.ChangeState("lastMessage") = id;
        message.Set("id", id);
        message.Set("createdTime", DateTime::UtcNow().ToUnixSeconds());
        backend.ChangeState("messages").Append(message);
        backend.Push("", "servermessage", "{}");
        return message;
    });

    backend.ForPlayers(EndpointType::ServerMessages, "fetch", [&backend](const Action& action) {
        const JsonValue& seen = backend.State("accounts")[action.Ouid]["seenMessages"];
        JsonValue unseen{JsonValue::List()};
        for (const JsonValue& message : backend.State("messages").Items()) {
            if (!seen.Has(std::to_string(message["id"].AsInt())))
                unseen.Append(message);
        }
        return JsonValue().Set("messages", unseen);
    });
    backend.ForPlayers(EndpointType::ServerMessages, "setSeen", [&backend](const Action& action) {
        const int64_t id = action.Body["messageId"].AsInt();
        if (std::ranges::any_of(backend.State("messages").Items(),
                                [id](const JsonValue& message) { return message["id"].AsInt() == id; }))
            backend.ChangeState("accounts", action.Ouid).Member("seenMessages").Set(std::to_string(id), true);
        return JsonValue();
    });
});

}  // namespace LocalServer
