#include "localserver/LocalBackend.h"

#include "base/DateTime.h"

namespace LocalServer {

// Notices to all players. Whoever runs the server posts them to /operator/message, with the fields that clients get:
//
//     curl 127.0.0.1:3000/operator/message -d '{"title": "Hello", "message": "The servers restart at noon."}'
//
static const BackendPart messages([](LocalBackend& backend) {
    backend.Handlers().Add("POST", "/operator/message", [&backend](const ServerRequest& request) {
        JsonValue message = JsonValue::Parse(request.Body);
        int64_t id = backend.State("lastMessage").AsInt() + 1;
        backend.ChangeState("lastMessage") = id;
        message.Set("id", id);
        message.Set("createdTime", DateTime::UtcNow().ToUnixSeconds());
        backend.ChangeState("messages").Append(message);
        backend.Save();
        backend.Push("", "servermessage", "{}");
        return ServerReply{.Body = message.Write()};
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
        std::string id = std::to_string(action.Body["messageId"].AsInt());
        backend.ChangeState("accounts").Member(action.Ouid).Member("seenMessages").Set(id, true);
        return JsonValue(JsonValue::Object());
    });
});

}  // namespace LocalServer
