/*
 * Keeps the list of unseen messages and turns the backend's texts into enums. A new session or a
 * "servermessage" notice starts a fetch through PolledService; a good answer replaces the whole
 * list and is announced as "server_messages_refresh". Marking a message as seen goes to the
 * backend first, and only its consent changes the list here. `Abort` empties the list and ends the
 * open marks, but leaves `_isReady` as it is.
 */
#include "services/core/ServerMessages.h"

#include <algorithm>

#include "services/core/ServicePlace.h"

static const ServicePlaceOf<ServerMessages> serverMessagesPlace(ServiceEnum::ServerMessages,
                                                                &ServicesManager::ServerMessages);

struct ServerMessages::SetSeenRequest {
    DESCRIBED(SetSeenRequest)

    int64_t messageId = 0;
};

// Exactly as the backend writes them; anything else counts as `otherwise`.
template <class E>
static E ParseName(const std::string& text, std::initializer_list<std::pair<std::string_view, E>> names, E otherwise) {
    auto found = std::ranges::find(names, text, &std::pair<std::string_view, E>::first);
    return found == names.end() ? otherwise : found->second;
}

static ServerMessages::BalanceChange Convert(const std::vector<BalanceChangeEntryRaw>& changes) {
    using enum ServerMessages::BalanceType;
    ServerMessages::BalanceChange change;
    // "nerf" becomes Nerf; any other text, even "Nerf" or an empty one, becomes Buff.
    for (const BalanceChangeEntryRaw& entry : changes)
        change.changes.push_back(
            {entry.cardTypeHash, ParseName(entry.balanceType, {{"nerf", Nerf}}, Buff), entry.balanceAreas});
    return change;
}

static ServerMessages::ServerMessageData Convert(const ServerMessageDataRaw& raw) {
    using Urgency = ServerMessages::Urgency;
    using enum ServerMessages::Type;
    // Only the shared part, ServerMessageContent, is copied from `raw`; the enums and the balance
    // change start with their defaults and are filled below.
    ServerMessages::ServerMessageData data{raw};
    data.messageUrgency =
        ParseName(raw.messageUrgency, {{"poll", Urgency::Poll}, {"push", Urgency::Push}}, Urgency::Disable);
    data.messageType = ParseName(
        raw.messageType, {{"notice", Notice}, {"disconnect", Disconnect}, {"exit", Exit}, {"restart", Restart}}, Popup);
    if (raw.balanceChange && raw.balanceChange->changes)
        data.balanceChange = Convert(*raw.balanceChange->changes);
    return data;
}

DESCRIBE(BalanceChangeEntryRaw, cardTypeHash, balanceType, balanceAreas);
DESCRIBE(BalanceChangeRaw, changes);
DESCRIBE(ServerMessageContent, id, title, message, url, createdTime, isUserSpecific, subType, imageKey);
DESCRIBE(ServerMessageDataRaw, messageUrgency, messageType, messageSubType, balanceChange);
DESCRIBE(ServerMessagesFetchResponse, messages);
DESCRIBE(ServerMessages::SetSeenRequest, messageId);
DESCRIBE(ServerMessages) {}

void ServerMessages::Init() {
    // The arguments are ignored, because the notice only tells that there is something to fetch.
    PubSub::AddPushHandler("servermessage", this, [this](auto&&...) { Refresh(); });
}

void ServerMessages::SetEndpoints(const std::string& endPoint, const Ptr<AuthData>& authData) {
    PolledService::SetEndpoints(endPoint, authData);
    Refresh();
}

std::string ServerMessages::GetUrlPath() const {
    return "fetch?lang=" + ToString(ServicesManager::Instance()->CurrentLanguage());
}

void ServerMessages::OnResponse(const ServerMessagesFetchResponse& answer, Completed completed) {
    // Set after a failure, too, so that a screen waiting for readiness can go on without messages.
    // A failed answer leaves the old list in place.
    _isReady = true;
    if (answer.resultCode == ResultCode::Ok) {
        _messages.clear();
        for (const ServerMessageDataRaw& raw : answer.messages)
            _messages.push_back(Convert(raw));
        // The list must be complete by now, as listeners may read it during this call. The
        // callbacks of `Refresh` come later, through `completed`.
        PubSub::CreatePushNotification("server_messages_refresh");
    }
    completed();
}

void ServerMessages::SetSeen(int64_t messageId, Callback callback) {
    // When the session has ended meanwhile, the answer must not touch the list, which may belong
    // to the next session; the callback still runs.
    auto answered = [=, this, connection = ServicesManager::Connection()](const HTTPUtils::BaseResult& answer) {
        if (!connection || answer.resultCode != ResultCode::Ok) {
            if (callback)
                callback();
            return;
        }
        // A fetch that left before the mark could bring the seen message back, so its answer is
        // dropped.
        NoteChange();
        auto message = std::ranges::find(_messages, messageId, &ServerMessageData::id);
        // Without the message, the list is out of date; `Refresh` brings it anew.
        if (message != _messages.end())
            _messages.erase(message);
        else
            _messages.clear();
        Refresh(callback);
    };
    // Kept so that `Abort` can end the call; answered ones stay in the list until then.
    _marks.push_back(Post("setSeen", SetSeenRequest{messageId}, answered));
}

void ServerMessages::Abort() {
    PolledService::Abort();
    // The list is taken out first, so a `SetSeen` during the loop adds to a fresh one and not to
    // the one being walked.
    for (const Ptr<HttpRequest>& mark : std::exchange(_marks, {})) {
        if (mark)
            mark->Abort();
    }
    _messages.clear();
}
