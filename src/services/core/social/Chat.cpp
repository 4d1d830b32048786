/*
 * Keeps the conversations of one account and carries messages both ways. A pushed message waits
 * until its sender is known as a friend, and then enters the histories. An outgoing one enters
 * them at once and joins a queue, from which SendNext posts one message at a time. The id given by
 * AddToChatHistory links a queued message to its history entry, so that a failure can be marked
 * there later. Another account empties everything.
 */
#include "services/core/social/Chat.h"

#include <utility>

#include "base/Lists.h"
#include "base/Log.h"
#include "base/TextLimit.h"
#include "engine/GameTime.h"
#include "services/core/PubSub.h"
#include "services/core/ServicePlace.h"
#include "services/core/neighbours/OwnProfile.h"
#include "services/core/social/Friends.h"

static const ServicePlaceOf<Chat> chatPlace(ServiceEnum::Chat, &ServicesManager::Chat);

struct IncomingMessage {
    DESCRIBED(IncomingMessage)

    std::string ouid;
    std::string message;
};

DESCRIBE(OutgoingMessage, toOuid, message);
DESCRIBE(IncomingMessage, ouid, message);
DESCRIBE(Chat) {}

// --- Receiving ---

void Chat::Init() {
    PubSub::AddPushHandler("chatmessage", this, [this](auto&, const std::string& payload) { Receive(payload); });
}

void Chat::Receive(const std::string& payload) {
    IncomingMessage incoming;
    try {
        Json::ReadInto(incoming, payload);
    } catch (const Json::Error&) {
        return Log::Warning("A chat message of " + std::to_string(payload.size()) +
                            " bytes is ignored, because it cannot be read.");
    }
    // The wait may last longer than this call, so the routine takes its own copies of both
    // strings.
    StartRoutine(AddOnceSenderIsKnown(incoming.ouid, TextLimit::Message(incoming.message)));
}

Routine Chat::AddOnceSenderIsKnown(std::string ouid, std::string text) {
    const Ref<Friends> friends = ServicesManager::Instance()->Friends;
    // The wait also ends when no friends list is on its way or nobody is signed on, so the sender
    // can still be unknown afterwards.
    co_await friends->WaitToKnow(ouid);
    const auto* sender = friends->Find(ouid);
    if (!sender) {
        Log::Warning("Chat Message: failed to find username for " + ouid + ". MessageType: Incoming");
    } else if (!sender->blocked) {
        // The list may be older than the friend's sign-on, and whoever is offline gets no answer.
        if (!sender->IsOnline())
            friends->GetFriends();
        // The sender points into the friends list. GetFriends only makes a refresh due and does
        // not replace the list, so the pointer still holds here; a further co_await before this
        // line could break that.
        AddToChatHistory(
            {.Type = MessageType::Incoming, .Username = sender->username, .Text = text, .FriendOuid = ouid});
        // Raised last, so that whoever listens already finds the message in the history.
        OnMessageReceived(ouid);
    }
}

// --- Histories ---

void Chat::AddToChatHistory(Message message) {
    // One counter serves all friends, so ids grow in the shared list as well as in each history.
    // The first message gets 1, as 0 stands for none.
    message.Id = ++_nextMessageId;
    _recent->Add(message);
    auto& history = _history[message.FriendOuid];
    if (!history)
        history = Make<ChatHistory>();
    history->Add(std::move(message));
}

Ptr<ChatHistory> Chat::FindChatHistory(const std::string& friendOuid) const {
    return Lists::ValueAt(_history, friendOuid);
}

std::vector<Ptr<ChatHistory>> Chat::ChatHistories() const {
    std::vector<Ptr<ChatHistory>> histories;
    for (auto& [ouid, history] : _history)
        histories.push_back(history);
    return histories;
}

// --- Sending ---

void Chat::SendChatMessage(const OutgoingMessage& message, Sent callback) {
    if (message.toOuid.empty())
        return Log::Warning("SendChatMessage called with an invalid toOuid");
    AddToChatHistory({.Username = OwnProfile::Get().Describe().profile.nickname,
                      .Text = message.message,
                      .FriendOuid = message.toOuid});
    _recentChatTimestamps[message.toOuid] = GameTime::RealSinceStart();
    // AddToChatHistory has just given the message this id, so nothing may be added to the
    // histories in between.
    _waiting.push_back({message, _nextMessageId, std::move(callback)});
    SendNext();
}

void Chat::MarkUnsent(const std::string& friendOuid, int32_t messageId) {
    const Ptr<ChatHistory> history = FindChatHistory(friendOuid);
    if (!history)
        return;
    for (Message& message : history->Messages) {
        if (message.Id == messageId)
            message.IsUnsent = true;
    }
    OnMessageMarked();
}

void Chat::SendNext() {
    // Called after each new message and after each answer. With one message under way, a second
    // stays in the queue until the first is answered, which keeps the order.
    if (_sending.IsInFlight() || _waiting.empty())
        return;
    Waiting next = std::move(_waiting.front());
    _waiting.pop_front();
    auto answered = [this, to = next.Message.toOuid, id = next.Id,
                     callback = std::move(next.Callback)](const HTTPUtils::BaseResult& result) {
        // The mark is set before the callback runs, so the callback already finds the message
        // marked.
        if (result.resultCode != ResultCode::Ok)
            MarkUnsent(to, id);
        callback(result);
        SendNext();
    };
    _sending.Post(*this, "sendChatMessage", next.Message, answered);
}

void Chat::Abort() {
    _sending.Abort();
    auto unsent = HTTPUtils::Failed(ResultCode::HTTPError);
    unsent.endpoint = EndPoint();
    // The queue is emptied before the first callback runs, so a callback that sends again adds to
    // a new queue and not to the one being walked through.
    for (const Waiting& waiting : std::exchange(_waiting, {})) {
        MarkUnsent(waiting.Message.toOuid, waiting.Id);
        waiting.Callback(unsent);
    }
}

// --- The session ---

void Chat::SetEndpoints(const std::string& endPoint, const Ptr<AuthData>& authData) {
    BackendService::SetEndpoints(endPoint, authData);
    // The same account signing on again keeps its histories, drafts and queue.
    if (std::exchange(_ouid, authData->ouid) == authData->ouid)
        return;
    // Goes before the clearing, while MarkUnsent can still find the histories of the waiting
    // messages.
    Abort();
    _recent = Make<ChatHistory>();
    _history.clear();
    _drafts.clear();
    _recentChatTimestamps.clear();
}

// The histories stay, because only a change of account in SetEndpoints clears them.
void Chat::OnRebootApplication() {
    Abort();
    ForgetSession();
}
