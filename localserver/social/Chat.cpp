#include "base/Text.h"
#include "localserver/social/Relations.h"

namespace LocalServer {

// Carries messages between friends who are both connected.
static const BackendPart chat([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Profile, "sendChatMessage", [&backend](const Action& action) {
        using Kind = Relations::Kind;
        // As long as the field for it takes.
        constexpr size_t MostCharacters = 300;
        std::string to = action.Body["toOuid"].AsText(), text = action.Body["message"].AsText();
        Relations relations(backend);
        if (!relations.Has(Kind::Friend, action.Ouid, to) || relations.Has(Kind::Blocked, to, action.Ouid) ||
            Text::Length(text) > MostCharacters)
            return LocalBackend::Failure(ResultCode::BadParameters);
        // Who has just gone still looks present for a while.
        if (!backend.IsConnected(to))
            return LocalBackend::Failure(ResultCode::BadParameters);
        JsonValue message;
        message.Set("ouid", action.Ouid).Set("message", text);
        backend.Push(to, "chatmessage", message.Write());
        return JsonValue();
    });
});

}  // namespace LocalServer
