#include "social/friends/ChatLines.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "base/Text.h"
#include "collection/UIDeckUtils.h"
#include "engine/ui/Button.h"
#include "engine/ui/Label.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Chat.h"
#include "services/core/social/Presence.h"
#include "services/features/collection/Inventory.h"
#include "social/ForeignText.h"
#include "social/friends/FriendsWin.h"

DESCRIBE(ChatMessageEntry, _text);
DESCRIBE(MessagePreviewEntry, _text);
DESCRIBE(RecentMessagesOverlay, _incomingTemplate, _messageLayout);

namespace {

constexpr const char* MessageReceivedAudioName_ = "ui_chat_msg_received-player";
constexpr size_t LongestLine = 500;
constexpr size_t LongestPreview = 70;
constexpr size_t MostPreviews = 4;

void ShowMessage(Label& label, const Message& message, const char* separator, size_t length) {
    label.SetPlain(true);
    label.SetText(ForeignText::Cut(message.Username) + separator + ForeignText::Cut(message.Text, length));
    label.SetColour(FriendsWin::GetMessageTextColor(message.Type));
}

}  // namespace

void ChatMessageEntry::Created() {
    GetComponent<Button>()->OnClick.Add(this, &ChatMessageEntry::CheckForDeckCode);
}

void ChatMessageEntry::SetData(const Message& message) {
    _id = message.Id;
    ShowMessage(*_text, message, " - ", LongestLine);
}

void ChatMessageEntry::CheckForDeckCode() {
    if (std::exchange(_hasCheckedForDeckCode, true))
        return;
    for (const std::string& word : Text::Split(_text->Text(), ' ')) {
        if (ServicesManager::Instance()->Inventory->CheckForDeckInString(word))
            return UIDeckUtils::ShowCopyDeckPrompt(word);
    }
}

void MessagePreviewEntry::SetData(const ::Message& message) {
    _message = message;
    ShowMessage(*_text, message, ":\n", LongestPreview);
    StartRoutine(Expire());
}

Routine MessagePreviewEntry::Expire() {
    co_await WaitSeconds(3);
    ServicesManager::Instance()->Chat->RemoveFromRecent(_message.Id);
    SceneObject::Destroy(&Object());
}

void RecentMessagesOverlay::Refresh() {
    const ServicesManager& services = *ServicesManager::Instance();
    const std::deque<Message> messages = services.Chat->RecentMessages()->Messages;
    for (const Message& message : messages) {
        const auto previews = _messageLayout->GetComponentsInChildren<MessagePreviewEntry>();
        auto showsIt = [&](const auto& preview) { return preview->Message().Id == message.Id; };
        if (message.Type != MessageType::Incoming || std::ranges::any_of(previews, showsIt))
            continue;
        if (services.Presence->GetState().DoNotDisturb || previews.size() >= MostPreviews) {
            services.Chat->RemoveFromRecent(message.Id);
            continue;
        }
        AudioPlaybackManager::PlayGenericEvent(MessageReceivedAudioName_);
        Ref<SceneObject> preview = SceneObject::Copy(_incomingTemplate->Object(), _messageLayout.Get());
        preview->SetActive(true);
        preview->GetComponent<MessagePreviewEntry>()->SetData(message);
        preview->GetComponent<Button>()->OnClick.Add(this, [this, message] { OnChatMessageSelected(message); });
    }
}

void RecentMessagesOverlay::Dismiss(const std::string& ouid) {
    for (const Ref<MessagePreviewEntry>& preview : _messageLayout->GetComponentsInChildren<MessagePreviewEntry>()) {
        if (preview->Message().FriendOuid != ouid)
            continue;
        ServicesManager::Instance()->Chat->RemoveFromRecent(preview->Message().Id);
        SceneObject::Destroy(&preview->Object());
    }
}
