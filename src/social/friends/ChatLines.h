#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/ui/UiEvents.h"
#include "services/core/social/ChatHistory.h"
#include "ui/controls/IUiListEntry.h"

// A line of the history, whose text can be selected and copied. As soon as it has the focus, it offers to copy a deck
// code in it, but only once.
class ChatMessageEntry : public Component, public IUiListEntry<Message>, public PointerClickHandler {
    DESCRIBED(ChatMessageEntry, Component)

public:
    void SetData(const Message& message) override;
    std::string GetComparisonKey() const override { return std::to_string(_message.Id); }

    void OnPointerClick(PointerEvent& event) override;

private:
    void EachFrame() override;
    void OfferDeckCode();

    Ref<Label> _text;
    Ref<TextField> _input;

    Message _message{.Id = -1};
    bool _hasCheckedForDeckCode = false;
};

// A message that has just come, for three seconds.
class MessagePreviewEntry : public Component {
    DESCRIBED(MessagePreviewEntry, Component)

public:
    void SetData(const ::Message& message);
    const ::Message& Message() const { return _message; }
    // Leaves out a quarter of the message.
    void Shorten();
    void Remove();

private:
    Routine Expire();

    Ref<Label> _text;

    ::Message _message;
    size_t _shownLength = 0;
};

// Holds the previews.
class RecentMessagesOverlay : public Component {
    DESCRIBED(RecentMessagesOverlay, Component)

public:
    Event<const Message&> OnChatMessageSelected;

    void Refresh();
    // Over the open chat, a preview would hide to whom the next line goes, and take presses on its field.
    void KeepClearOfChat(bool isChatOpen);

private:
    void Created() override;
    void KeepToRoom();

    Ref<MessagePreviewEntry> _incomingTemplate;
    Ref<SceneObject> _messageLayout;
    // The most height for all previews.
    float _room = 0;
    // Where the previews hang while the chat is open, and where they do else.
    float _heightWithChat = 0;
    float _height = 0;
};
