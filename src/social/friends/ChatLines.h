#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Event.h"
#include "services/core/social/ChatHistory.h"
#include "ui/controls/IUiListEntry.h"

// A line of the history. Pressed, it offers to copy a deck code that it holds.
class ChatMessageEntry : public Component, public IUiListEntry<Message> {
    DESCRIBED(ChatMessageEntry, Component)

public:
    void SetData(const Message& message) override;
    std::string GetComparisonKey() const override { return std::to_string(_id); }

private:
    void Created() override;
    void CheckForDeckCode();

    Ref<Label> _text;

    int32_t _id = -1;
    bool _hasCheckedForDeckCode = false;
};

// A message that has just come, for three seconds.
class MessagePreviewEntry : public Component {
    DESCRIBED(MessagePreviewEntry, Component)

public:
    void SetData(const ::Message& message);
    const ::Message& Message() const { return _message; }

private:
    Routine Expire();

    Ref<Label> _text;

    ::Message _message;
};

// Holds the previews.
class RecentMessagesOverlay : public Component {
    DESCRIBED(RecentMessagesOverlay, Component)

public:
    Event<const Message&> OnChatMessageSelected;

    void Refresh();
    // The friend's letter is open.
    void Dismiss(const std::string& ouid);

private:
    Ref<MessagePreviewEntry> _incomingTemplate;
    Ref<SceneObject> _messageLayout;
};
