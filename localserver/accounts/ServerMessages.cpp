#include <algorithm>
#include <memory>
#include <utility>

#include "base/DateTime.h"
#include "localserver/LocalBackend.h"
#include "localserver/Texts.h"

namespace LocalServer {

namespace {

// What is won and bought while the disk takes nothing is gone when the backend ends, so players have to know.
class DiskWarning {
public:
    void Update(const LocalBackend& backend) {
        // Another program may hold the file for a moment.
        constexpr int64_t Patience = 5;
        const int64_t now = DateTime::UtcNow().ToUnixSeconds();
        if (backend.CanSave())
            _since = now;
        const bool wasDue = std::exchange(_isDue, now - _since >= Patience);
        if (_isDue && !wasDue)
            backend.Push("", "servermessage", "{}");
    }

    void AddTo(JsonValue& messages, const std::string& language) const {
        if (_isDue)
            messages.Append(JsonValue()
                                // No posted message has such a number, and each full disk has its own.
                                .Set("id", -_since)
                                .Set("messageUrgency", "push")
                                .Set("title", Texts::Get(language, "servers.unsaved.title"))
                                .Set("message", Texts::Get(language, "servers.unsaved.text"))
                                .Set("createdTime", _since));
    }

private:
    int64_t _since = DateTime::UtcNow().ToUnixSeconds();
    bool _isDue = false;
};

// Orders are for the clients that run then. Whoever comes back later has started anew already.
bool IsOldOrder(const JsonValue& message) {
    constexpr int64_t Day = 24 * 60 * 60;
    const std::string type = message["messageType"].AsText();
    const bool isOrder = type == "disconnect" || type == "exit" || type == "restart";
    return isOrder && message["createdTime"].AsInt() < DateTime::UtcNow().ToUnixSeconds() - Day;
}

}  // namespace

// Notices to all players. Whoever runs the server posts them, with the fields that clients get:
//
//     curl 127.0.0.1:3000/operator/message -H "Authorization: Bearer $(cat operator-key)" \
//         -d '{"title": "Hello", "message": "The servers restart at noon."}'
//
static const BackendPart messages([](LocalBackend& backend) {
    auto warning = std::make_shared<DiskWarning>();
    backend.InEachStep([&backend, warning] { warning->Update(backend); });

    backend.ForOperator("message", [&backend](JsonValue message) {
        int64_t id = backend.State("lastMessage").AsInt() + 1;
        backend.ChangeState("lastMessage") = id;
        message.Set("id", id);
        message.Set("createdTime", DateTime::UtcNow().ToUnixSeconds());
        backend.ChangeState("messages").Append(message);
        backend.Push("", "servermessage", "{}");
        return message;
    });

    backend.ForPlayers(EndpointType::ServerMessages, "fetch", [&backend, warning](const Action& action) {
        const JsonValue& account = backend.State("accounts")[action.Ouid];
        JsonValue unseen{JsonValue::List()};
        for (const JsonValue& message : backend.State("messages").Items()) {
            const int64_t id = message["id"].AsInt();
            if (id > account["messageBefore"].AsInt() && !account["seenMessages"].Has(std::to_string(id)) &&
                !IsOldOrder(message))
                unseen.Append(message);
        }
        warning->AddTo(unseen, action.Request.Parameter("lang"));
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
