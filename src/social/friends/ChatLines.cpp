/*
 * Shows chat messages in two forms: as lines of a history whose text can be marked, and as
 * previews that vanish by themselves. RecentMessagesOverlay::Refresh walks through the recent
 * messages of the chat service, makes a preview for each incoming one that has none yet, and trims
 * the stack to its height. A preview times its own end and takes its message off the service's
 * list when it is removed, or the next Refresh would show it again.
 */
#include "social/friends/ChatLines.h"

#include <algorithm>

#include "audio/AudioPlaybackManager.h"
#include "base/Text.h"
#include "collection/UIDeckUtils.h"
#include "engine/ui/Button.h"
#include "engine/ui/CanvasGroup.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/Pointer.h"
#include "engine/ui/Rectangle.h"
#include "engine/ui/TextField.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Chat.h"
#include "services/core/social/Presence.h"
#include "services/features/collection/Inventory.h"
#include "social/ForeignText.h"
#include "social/friends/FriendsWin.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"

DESCRIBE(ChatMessageEntry, _text, _input);
DESCRIBE(MessagePreviewEntry, _text);
DESCRIBE(RecentMessagesOverlay, _incomingTemplate, _messageLayout, _room, _heightWithChat);

namespace {

constexpr const char* MessageReceivedAudioName_ = "ui_chat_msg_received-player";

// A limit for what other clients may send; this one sends shorter lines.
constexpr size_t LongestLine = 500;

std::string TextOf(const Message& message, const char* separator, size_t length) {
    return ForeignText::Cut(message.Username) + separator + ForeignText::Cut(message.Text, length);
}

}  // namespace

void ChatMessageEntry::SetData(const Message& message) {
    _message = message;
    _input->SetTextSilently(TextOf(message, " - ", LongestLine) +
                            (message.IsUnsent ? "\n" + Localized("social.chat.unsent") : ""));
    _text->SetColour(FriendsWin::GetMessageTextColor(message.Type));
}

void ChatMessageEntry::EachFrame() {
    // A finger that is drawn over the lines scrolls them. It marks text only in the line that it has tapped.
    _input->SetEnabled(_input->HasFocus() || !SettingsManager::Instance()->UseTouchInput());
    if (_input->HasFocus())
        OfferDeckCode();
}

// Matters only where EachFrame has switched the field off. Giving it the focus along with enabling
// it is what makes EachFrame leave it on.
void ChatMessageEntry::OnPointerClick(PointerEvent& event) {
    if (event.Button != MouseButton::Left || _input->IsEnabled())
        return;
    _input->SetEnabled(true);
    _input->Focus();
}

void ChatMessageEntry::OfferDeckCode() {
    // Set before the search, so that a line without a deck code is not searched again in each
    // frame.
    if (std::exchange(_hasCheckedForDeckCode, true))
        return;
    // In the shown text, the remark that a line was not sent would run into a code.
    for (const std::string& word : Text::Split(ForeignText::Cut(_message.Text, LongestLine), ' ')) {
        if (ServicesManager::Instance()->Inventory->CheckForDeckInString(word))
            return UIDeckUtils::ShowCopyDeckPrompt(word);
    }
}

void MessagePreviewEntry::SetData(const ::Message& message) {
    _message = message;
    _text->SetPlain(true);
    _shownLength = LongestLine;
    _text->SetText(TextOf(message, ":\n", _shownLength));
    _text->SetColour(FriendsWin::GetMessageTextColor(message.Type));
    StartRoutine(Expire());
}

void MessagePreviewEntry::Shorten() {
    // Starts from the real length when that is below the limit, so that the first cut already
    // shows. A message of 40 characters goes to 30, 22 and 16, and the result stays at 1 or more.
    _shownLength = std::max<size_t>(std::min(_shownLength, Text::Length(_message.Text)) * 3 / 4, 1);
    _text->SetText(TextOf(_message, ":\n", _shownLength));
}

// An expired preview keeps its place, unseen, until it is the last one. Of A, B and C, C is
// destroyed first, then B, then A, unless KeepToRoom removes one sooner.
Routine MessagePreviewEntry::Expire() {
    constexpr double Seconds = 3;
    // A press that is on its way when the letter comes is for what lies below.
    co_await WaitSeconds(Pointer::SecondsToLook);
    GetComponent<CanvasGroup>()->SetBlocksPointer(true);
    co_await WaitSeconds(Seconds - Pointer::SecondsToLook);
    // A hand that was on its way to the letter must not pick a card there either.
    GetComponent<Button>()->SetInteractable(false);
    GetComponent<CanvasGroup>()->SetAlpha(0);
    co_await WaitSeconds(Pointer::SecondsToLook);
    GetComponent<CanvasGroup>()->SetBlocksPointer(false);
    // Letters that came later would move up.
    co_await WaitUntil(
        [this] { return Object().Parent()->GetComponentsInChildren<MessagePreviewEntry>().back().Get() == this; });
    Remove();
}

void MessagePreviewEntry::Remove() {
    ServicesManager::Instance()->Chat->RemoveFromRecent(_message.Id);
    // Inactive at once, so that the layout which KeepToRoom measures next no longer counts it,
    // whenever the destruction takes effect.
    Object().SetActive(false);
    SceneObject::Destroy(&Object());
}

void RecentMessagesOverlay::Created() {
    // Remembers the height set in the scene, which KeepClearOfChat restores when the chat closes.
    _height = Rectangle::Of(_messageLayout->Transform()).AnchoredPosition().y;
}

void RecentMessagesOverlay::KeepClearOfChat(bool isChatOpen) {
    Rectangle& previews = Rectangle::Of(_messageLayout->Transform());
    previews.SetAnchoredPosition({previews.AnchoredPosition().x, isChatOpen ? _heightWithChat : _height});
}

void RecentMessagesOverlay::Refresh() {
    const ServicesManager& services = *ServicesManager::Instance();
    // A copy, because RemoveFromRecent would change the list during the loop.
    const std::deque<Message> messages = services.Chat->RecentMessages()->Messages;
    for (const Message& message : messages) {
        if (services.Presence->GetState().DoNotDisturb) {
            // Dropped and not just skipped, or the messages would all pop up once do not disturb
            // is switched off.
            services.Chat->RemoveFromRecent(message.Id);
            continue;
        }
        const auto previews = _messageLayout->GetComponentsInChildren<MessagePreviewEntry>();
        auto showsIt = [&](const auto& preview) { return preview->Message().Id == message.Id; };
        if (message.Type != MessageType::Incoming || std::ranges::any_of(previews, showsIt))
            continue;
        AudioPlaybackManager::PlayGenericEvent(MessageReceivedAudioName_);
        Ref<SceneObject> preview = SceneObject::Copy(_incomingTemplate->Object(), _messageLayout.Get());
        preview->SetActive(true);
        preview->GetComponent<MessagePreviewEntry>()->SetData(message);
        // Needs the text from SetData, as the height depends on it.
        KeepToRoom();
        // The handler holds its own copy of the message, since the list above is gone when the
        // click comes.
        preview->GetComponent<Button>()->OnClick.Add(this, [this, message] { OnChatMessageSelected(message); });
    }
}

// Keeps the previews within their height: the oldest are removed, then the last message is shortened.
void RecentMessagesOverlay::KeepToRoom() {
    auto isTooHigh = [this] {
        Rectangle& rectangle = Rectangle::Of(_messageLayout->Transform());
        // Without the rebuild, the height would not yet reflect a preview that was just added,
        // removed or shortened.
        Layout::RebuildNow(rectangle);
        return rectangle.Height() > _room;
    };
    std::vector<Ref<MessagePreviewEntry>> previews = _messageLayout->GetComponentsInChildren<MessagePreviewEntry>();
    // There is at least one preview here, because Refresh has just added the newest.
    const Ref<MessagePreviewEntry> newest = previews.back();
    previews.pop_back();
    // Measures again before each removal, so no more go than needed. With room for 300 and three
    // previews of 120, the first goes and the remaining 240 fit.
    for (const Ref<MessagePreviewEntry>& preview : previews) {
        if (isTooHigh())
            preview->Remove();
    }
    // Ten cuts bring a message of 500 characters down to 27. The limit also ends the loop when
    // even the shortest text is too high.
    constexpr int MostCuts = 10;
    for (int i = 0; i < MostCuts && isTooHigh(); i++)
        newest->Shorten();
}
