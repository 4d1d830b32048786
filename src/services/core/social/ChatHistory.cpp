/*
 * Holds up to MaxSize_ messages, dropping the oldest, and tells read from unread by comparing ids
 * with the newest one acknowledged.
 */
#include "services/core/social/ChatHistory.h"

#include <algorithm>

#include "services/core/ServicesManager.h"
#include "services/core/social/Chat.h"

void ChatHistory::Add(Message message) {
    NewestId = message.Id;
    Messages.push_back(std::move(message));
    if (Messages.size() > MaxSize_)
        Messages.pop_front();
}

void ChatHistory::Remove(int32_t messageId) {
    std::erase_if(Messages, [=](const Message& message) { return message.Id == messageId; });
}

void ChatHistory::Acknowledge() {
    _acknowledgedId = NewestId;
    ServicesManager::Instance()->Chat->OnMessageAcknowledged();
}

// With 7 acknowledged and the messages 6, 8 and 9 held, this gives 2. Messages that were dropped
// or removed no longer count.
int ChatHistory::GetUnacknowledgedMessageCount() const {
    return static_cast<int>(
        std::ranges::count_if(Messages, [this](const Message& message) { return message.Id > _acknowledgedId; }));
}
