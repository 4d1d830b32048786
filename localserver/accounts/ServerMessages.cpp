#include <memory>
#include <utility>

#include "base/DateTime.h"
#include "base/Lists.h"
#include "localserver/LocalBackend.h"
#include "localserver/Texts.h"

namespace LocalServer {

namespace {

// What is won and bought while the disk takes nothing is gone when the backend ends, so players have to know.
class DiskWarning {
public:
    void Update(const LocalBackend& backend) {
        // In seconds. Another program may hold the file for a moment, which is no reason for a warning.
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
                                // Negative, unlike the ids of posted messages, and different each time that the disk is
                                // full.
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

// Orders such as a restart are for clients that run when they are posted, so they expire sooner than notices.
bool IsOutdated(const PostedMessage& message) {
    constexpr int64_t Day = 24 * 60 * 60;
    const std::string& type = message.messageType;
    const bool isOrder = type == "disconnect" || type == "exit" || type == "restart";
    return message.createdTime < DateTime::UtcNow().ToUnixSeconds() - (isOrder ? 1 : 30) * Day;
}

}  // namespace

// Notices to all players, for a month. Whoever runs the server posts them, with the fields that clients get:
//
//     curl --noproxy '*' --header @<(echo "Authorization: Bearer $(cat operator-key)") \
//         --data '{"title": "Hello", "message": "The servers restart at noon."}' 127.0.0.1:3000/operator/message
//
static const BackendPart messages([](LocalBackend& backend) {
    auto warning = std::make_shared<DiskWarning>();
    backend.InEachStep([&backend, warning] { warning->Update(backend); });

    backend.ForOperator("message", [&backend](const JsonValue& body) {
        auto message = StoredForm::FromJson<PostedMessage>(body, "message");
        message.id = ++backend.Change(&StoredState::lastMessage);
        message.createdTime = DateTime::UtcNow().ToUnixSeconds();
        backend.Change(&StoredState::messages).push_back(message);
        backend.Push("", "servermessage", "{}");
        return StoredForm::ToJson(message);
    });

    backend.ForPlayers(EndpointType::ServerMessages, "fetch", [&backend, warning](const Action& action) {
        const Account& account = backend.AccountOf(action.Ouid);
        JsonValue unseen{JsonValue::List()};
        for (const PostedMessage& message : backend.State().messages) {
            if (message.id > account.messageBefore && !account.seenMessages.contains(message.id) &&
                !IsOutdated(message))
                unseen.Append(StoredForm::ToJson(message));
        }
        warning->AddTo(unseen, action.Request.Parameter("lang"));
        return JsonValue().Set("messages", unseen);
    });
    backend.ForPlayers(EndpointType::ServerMessages, "setSeen", [&backend](const Action& action) {
        const int64_t id = action.Body["messageId"].AsInt();
        if (Lists::Find(backend.State().messages, id, &PostedMessage::id))
            backend.ChangeAccount(action.Ouid).seenMessages[id] = true;
        return JsonValue();
    });
});

}  // namespace LocalServer
