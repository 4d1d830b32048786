#pragma once

#include <cstdint>
#include <deque>
#include <string>

#include "base/Enum.h"
#include "base/Ptr.h"

ENUM(MessageType, int32_t, Outgoing, Incoming);

struct Message {
    // Grows from message to message, whoever the friend is.
    int32_t Id = 0;
    MessageType Type = MessageType::Outgoing;
    // The writer's.
    std::string Username;
    std::string Text;
    // Who sent or gets it.
    std::string FriendOuid;
    // The message could not be sent: nobody has confirmed that it arrived.
    bool IsUnsent = false;
};

// The newest messages of one friend, or of all.
class ChatHistory : public Record {
public:
    static constexpr size_t MaxSize_ = 50;

    // Oldest first.
    std::deque<Message> Messages;
    // Of the message added last; 0 before the first.
    int32_t NewestId = 0;

    void Add(Message message);
    void Remove(int32_t messageId);

    // The player has read everything.
    void Acknowledge();
    bool HasUnacknowledgedMessages() const { return NewestId != _acknowledgedId; }
    int GetUnacknowledgedMessageCount() const;

private:
    int32_t _acknowledgedId = 0;
};
