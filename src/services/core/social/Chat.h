#pragma once

#include <deque>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/Event.h"
#include "services/core/ServiceAction.h"
#include "services/core/social/ChatHistory.h"

struct OutgoingMessage {
    DESCRIBED(OutgoingMessage)

    std::string toOuid;
    std::string message;
};

// Messages between the player and friends. They are kept for as long as the client runs and the account stays the same.
class Chat : public BackendService {
    DESCRIBED(Chat, BackendService)

public:
    // Tells the id of the friend who has written.
    Event<const std::string&> OnMessageReceived;
    // Raised when the player has read a history.
    Event<> OnMessageAcknowledged;
    // A message could not be sent.
    Event<> OnMessageMarked;

    // The message stands in the histories at once and is sent as soon as those before it are. The callback runs when it
    // has arrived, or could not be sent. Without a receiver nothing happens, and the callback does not run.
    using Sent = std::function<void(const HTTPUtils::BaseResult& result)>;
    void SendChatMessage(const OutgoingMessage& message, Sent callback);

    // None when no message was exchanged.
    Ptr<ChatHistory> FindChatHistory(const std::string& friendOuid) const;
    std::vector<Ptr<ChatHistory>> ChatHistories() const;
    // The newest messages of all friends.
    const Ptr<ChatHistory>& RecentMessages() const { return _recent; }
    // The friend's own history keeps it.
    void RemoveFromRecent(int32_t messageId) { _recent->Remove(messageId); }
    // The half-written line to a friend. It outlives the window, which ends with each match.
    std::string& DraftFor(const std::string& friendOuid) { return _drafts[friendOuid]; }
    // When the player has last written to whom, in real seconds since the start.
    const std::map<std::string, double>& RecentChatTimestamps() const { return _recentChatTimestamps; }

    void Init() override;
    void SetEndpoints(const std::string& endPoint, const Ptr<AuthData>& authData) override;
    void OnRebootApplication() override;
    void Abort();

private:
    struct Waiting {
        OutgoingMessage Message;
        int32_t Id = 0;
        Sent Callback;
    };

    void Receive(const std::string& payload);
    Routine AddOnceSenderIsKnown(std::string ouid, std::string text);
    void AddToChatHistory(Message message);
    void MarkUnsent(const std::string& friendOuid, int32_t messageId);
    void SendNext();

    // The account to which the messages belong.
    std::string _ouid;

    std::deque<Waiting> _waiting;
    ServiceAction _sending;

    int32_t _nextMessageId = 0;
    Ptr<ChatHistory> _recent = Make<ChatHistory>();
    std::map<std::string, Ptr<ChatHistory>> _history;
    std::map<std::string, std::string> _drafts;
    std::map<std::string, double> _recentChatTimestamps;
};
