#include "base/Text.h"
#include "localserver/social/Relations.h"

namespace LocalServer {

// Carries messages between friends who are both connected.
static const BackendPart chat([](LocalBackend& backend) {
    backend.ForPlayers(EndpointType::Profile, "sendChatMessage", [&backend](const Action& action) {
        // The client's field for a message takes no more.
        constexpr size_t MostCharacters = 300;
        const std::string to = action.Body["toOuid"].AsText();
        const std::string text = action.Body["message"].AsText();
        const Relations relations(backend);
        // A friend who has just gone may still be shown as online.
        if (!relations.Has(Relations::Kind::Friend, action.Ouid, to) || !backend.IsConnected(to) ||
            Text::Length(text) > MostCharacters)
            return LocalBackend::Failure(ResultCode::BadParameters);
        // A blocked player is not told so.
        if (relations.MayReach(action.Ouid, to))
            backend.Push(to, "chatmessage", JsonValue().Set("ouid", action.Ouid).Set("message", text).Write());
        return JsonValue();
    });
});

}  // namespace LocalServer
