/*
 * Shows the chat with one friend, whose id in _ouid decides the messages, the draft in the input
 * field and the chosen option of the selector. A change of friend goes through Select, which sets
 * the id, then refreshes messages, selector and field, and raises OnShow last. Refresh compares
 * message ids to skip needless work, so whoever wants a forced rebuild sets _historyMessageId to 0
 * first. Layout and scrolling are only requested through _shouldUpdateLayout and carried out in
 * EachFrame. The chat service's events are heard only between Enabled and Disabled.
 */
#include "social/friends/FriendsChatWin.h"

#include <algorithm>

#include "base/StableSort.h"
#include "engine/ui/Button.h"
#include "engine/ui/Dropdown.h"
#include "engine/ui/Label.h"
#include "engine/ui/Layout.h"
#include "engine/ui/ScrollView.h"
#include "engine/ui/TextField.h"
#include "services/core/ServicesManager.h"
#include "services/core/social/Chat.h"
#include "services/core/social/Friends.h"
#include "social/ForeignText.h"
#include "social/friends/ChatLines.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/controls/UiListEntry.h"
#include "ui/localisation/LocalizationManager.h"
#include "ui/settings/SettingsManager.h"
#include "ui/windows/PassingNotices.h"
#include "ui/windows/UiInputController.h"

DESCRIBE(FriendsChatWin, _bigChatSection, _inputMessage, _dropdownFriendSelect, _openChatToggle, _closeWindowBtn,
         _messageLayout, _chatMessageTemplate, _historyIndicatorNew, _historyIndicatorExists);

void FriendsChatWin::Created() {
    const bool isExpanded = SettingsManager::Instance()->ShowExpandedChat().Value();
    _openChatToggle->SetOnSilently(isExpanded);
    // The silent toggle does not call SetExpanded, so the section is switched here by hand.
    _bigChatSection->SetActive(isExpanded);
    _openChatToggle->OnValueChanged.Add(this, &FriendsChatWin::SetExpanded);
    _closeWindowBtn->OnClick.Add(this, &FriendsChatWin::Hide);
    _inputMessage->OnSubmitted.Add(this, &FriendsChatWin::SendChatMessage);
    // Every edit is kept as the draft of the friend shown at that moment, so _ouid must already be
    // right whenever the text changes with its event.
    _inputMessage->OnValueChanged.Add(this,
                                      [this](const std::string& text) { Services().Chat->DraftFor(_ouid) = text; });
    _dropdownFriendSelect->OnValueChanged.Add(this, &FriendsChatWin::DropdownOnValueChanged);
}

void FriendsChatWin::Enabled() {
    Services().Chat->OnMessageReceived.Add(this, &FriendsChatWin::UpdateDropdown);
    // Marking leaves the newest id as it was; without the reset to 0, Refresh would return early
    // and keep the old rows.
    Services().Chat->OnMessageMarked.Add(this, [this] {
        _historyMessageId = 0;
        Refresh();
    });
    _shouldUpdateLayout = true;
}

void FriendsChatWin::Disabled() {
    // The services may already be gone when the window is disabled, and then there is nothing to
    // detach from.
    Ref<ServicesManager> services = ServicesManager::Instance();
    if (!services || !services->Chat)
        return;
    services->Chat->OnMessageReceived.RemoveAll(this);
    services->Chat->OnMessageMarked.RemoveAll(this);
}

void FriendsChatWin::EachFrame() {
    // Tab goes to the next friend and wraps around: with three friends, index 2 leads to (2 + 1) %
    // 3 = 0. The check for an empty list also keeps the modulo from dividing by zero. SetValue
    // raises the event, which selects the friend.
    if (!_dropdownFriends.empty() && UiInputController::Hears(*this, Key::Tab))
        _dropdownFriendSelect->SetValue((_dropdownFriendSelect->Value() + 1) %
                                        static_cast<int>(_dropdownFriends.size()));
    // The section is tested first so that a request made while it is collapsed is not used up, but
    // waits until it is open.
    if (_bigChatSection->IsActive() && std::exchange(_shouldUpdateLayout, false)) {
        // Scrolling comes last because the position depends on the rebuilt heights. Position 0 is
        // the end, where the newest lines are.
        Layout::RebuildNow(Rectangle::Of(*this));
        Layout::RebuildNow(Rectangle::Of(_messageLayout->Transform()));
        _bigChatSection->GetComponent<ScrollView>()->SetVerticalPosition(0);
    }
}

// --- Opening and closing ---

void FriendsChatWin::Show(const std::string& ouid) {
    if (ouid == _ouid && IsVisible())
        return;
    AnimationUtils::PlayStandardInAnimation(Object(), {.Immediate = true});
    Select(ouid);
    // Must follow Select, which decides through UpdateInputState whether the field can be used: it
    // is locked for a friend who is offline.
    if (_inputMessage->IsInteractable() && !SettingsManager::Instance()->UseTouchInput())
        _inputMessage->Focus();
}

void FriendsChatWin::Hide() {
    if (!IsVisible())
        return;
    AnimationUtils::PlayStandardOutAnimation(Object(), {.Immediate = true});
    OnHide();
}

// The one to whom the player wrote last since the start.
static const Friends::FriendItem* FindPartner() {
    const auto& friends = Services().Friends->List();
    auto rank = [](const Friends::FriendItem& item) { return std::pair(item.blocked, item.TimeSinceLastMessaged()); };
    // False sorts before true, so a friend who is not blocked wins over a blocked one however
    // recent: unblocked after 60 beats blocked after 5. The first is therefore blocked only if all
    // are, and the next line turns that into no partner, like an empty list or one nobody in which
    // was written to.
    auto first = std::ranges::min_element(friends, {}, rank);
    return first != friends.end() && !first->blocked && first->HasBeenMessaged() ? &*first : nullptr;
}

void FriendsChatWin::ChatWinQuickOpen() {
    if (Services().AuthData()->isLimitedAccount)
        return;
    if (IsVisible()) {
        // A line that is being written keeps the chat open, so the shortcut cannot take it from
        // view.
        if (_inputMessage->Text().empty())
            Hide();
        return;
    }
    if (const Friends::FriendItem* partner = FindPartner())
        Show(partner->ouid);
    else if (!PassingNotices::Instance()->IsQueued(_popupGuid))
        _popupGuid = PassingNotices::Instance()->QueueFadeOutPopup(Localized("social.chat.nochats"));
}

void FriendsChatWin::SetExpanded(bool isExpanded) {
    SettingsManager::Instance()->ShowExpandedChat().SetValue(isExpanded, true);
    _bigChatSection->SetActive(isExpanded);
    _shouldUpdateLayout = true;
}

// --- With whom ---

void FriendsChatWin::Select(const std::string& ouid) {
    // The id comes first because all the following calls read it. The message id belongs to the
    // former friend and is reset, so that Refresh rebuilds the rows and goes to the end.
    _ouid = ouid;
    _historyMessageId = 0;
    Refresh();
    UpdateDropdown();
    OnShow(ouid);
}

void FriendsChatWin::RefreshUI() {
    if (!IsVisible())
        return;
    const Friends::FriendItem* partner = Services().Friends->Find(_ouid);
    if (partner && !partner->blocked)
        return UpdateDropdown();
    // The friend is gone. An open chat would send the next line to whomever the list names then.
    _inputMessage->SetText("");
    Hide();
}

// Fills the selector without its events, because they would choose another friend.
void FriendsChatWin::UpdateDropdown() {
    // Done before the early return below, so the field follows the friend's status even while the
    // list is held still.
    UpdateInputState();
    // While the player looks at the open list, its rows must not change under the pointer.
    if (_dropdownFriendSelect->IsOpen() && std::ranges::count(_dropdownFriends, _ouid) > 0)
        return;
    std::vector<const Friends::FriendItem*> listed;
    for (const Friends::FriendItem& item : Services().Friends->List()) {
        // The chosen friend is listed even when offline and without history, because the selector
        // has to find a position for that id below.
        if (!item.blocked && (item.IsOnline() || item.HasChatHistory() || item.ouid == _ouid))
            listed.push_back(&item);
    }
    // Who is away stands first.
    StableSort(listed, [](const auto* a, const auto* b) {
        // Compares status first, then the time since the last message. Offline after 50, online
        // after 5 and online after 90 stand in just this order; equal ones keep the order of the
        // friend list.
        return std::pair(a->IsOnline(), a->TimeSinceLastMessaged()) <
               std::pair(b->IsOnline(), b->TimeSinceLastMessaged());
    });

    constexpr size_t LongestOption = 20;
    std::vector<Dropdown::Option> options;
    // Filled in the same pass as the options, so an index in the selector is also the index of the
    // id here.
    _dropdownFriends.clear();
    for (const Friends::FriendItem* item : listed) {
        // A friend whom the player wrote to keeps the marker for that, even when unread messages wait.
        Ptr<ChatHistory> history = Services().Chat->FindChatHistory(item->ouid);
        Asset<Sprite> marker = history && history->HasUnacknowledgedMessages() ? _historyIndicatorNew : nullptr;
        options.push_back({ForeignText::Cut(item->username, LongestOption),
                           item->HasBeenMessaged() ? _historyIndicatorExists : marker});
        _dropdownFriends.push_back(item->ouid);
    }
    _dropdownFriendSelect->ClearOptions();
    _dropdownFriendSelect->AddOptions(options);
    _dropdownFriendSelect->SetValueSilently(
        static_cast<int>(std::ranges::find(_dropdownFriends, _ouid) - _dropdownFriends.begin()));
    _dropdownFriendSelect->RefreshShownValue();
}

void FriendsChatWin::UpdateInputState() {
    const Friends::FriendItem* item = Services().Friends->Find(_ouid);
    const bool isOnline = item && item->IsOnline();
    _inputMessage->Placeholder()->GetComponent<Label>()->SetText(
        Localized(isOnline ? "social.chat.placeholder.online" : "social.chat.placeholder.offline"));
    _inputMessage->SetInteractable(isOnline);
    // Only an empty field shows that the friend is away.
    const std::string draft = isOnline ? Services().Chat->DraftFor(_ouid) : "";
    // This runs with every received message. Returning when nothing differs leaves the caret where
    // the player is writing.
    if (draft == _inputMessage->Text())
        return;
    // With its event, the empty text shown for an offline friend would be stored as the draft and
    // erase what was kept for later.
    _inputMessage->SetTextSilently(draft);
    // The caret still stands where it was in another friend's line.
    const int end = _inputMessage->Edited().Length();
    // Equal start and end select nothing and just place the caret behind the text.
    _inputMessage->SelectText(end, end);
}

void FriendsChatWin::DropdownOnValueChanged(int index) {
    if (index < 0 || index >= std::ssize(_dropdownFriends))
        return;
    // The id is copied because Select takes a reference and rebuilds _dropdownFriends, which would
    // destroy the string before OnShow gets it.
    Select(std::string(_dropdownFriends[static_cast<size_t>(index)]));
}

// --- Messages ---

// Lines that all fit have no end to scroll to.
static bool IsScrolledUp(const SceneObject& section) {
    constexpr float AtEnd = 0.02f;
    const ScrollView& lines = *section.GetComponent<ScrollView>();
    // A small distance still counts as the end: 0.01 is not scrolled up, 0.5 is. A collapsed
    // section never counts as scrolled up.
    return section.IsActive() && lines.Content()->Height() > lines.Viewport().Height() &&
           lines.VerticalPosition() > AtEnd;
}

void FriendsChatWin::Refresh() {
    Ptr<ChatHistory> history = Services().Chat->FindChatHistory(_ouid);
    if (!history)
        return UiListEntry::ClearContainer<ChatMessageEntry>(*_messageLayout);
    // Stores the new id and keeps the former one, which is 0 when the friend has just been chosen
    // or messages were marked.
    const int32_t shownBefore = std::exchange(_historyMessageId, history->NewestId);
    if (shownBefore == history->NewestId)
        return;
    const bool isIncoming = history->Messages.back().Type == MessageType::Incoming;
    // Measured before the rows change, since new rows alter the height. The view stays put only if
    // this chat was already shown, the newest line came from the friend and the player has
    // scrolled up; a line of the player's own goes to the end.
    const bool isReadingOlderLines = shownBefore != 0 && isIncoming && IsScrolledUp(*_bigChatSection);
    OrderedMap<std::string, Message> messages;
    for (const Message& message : history->Messages)
        messages[std::to_string(message.Id)] = message;
    UiListEntry::Refresh(messages, *_chatMessageTemplate, *_messageLayout);
    // Only adds a request, so one that is still waiting from elsewhere is not lost.
    _shouldUpdateLayout |= !isReadingOlderLines;
}

void FriendsChatWin::SendChatMessage() {
    const std::string text = _inputMessage->Text();
    _inputMessage->Unfocus();
    StartRoutine(EmptyInputNextFrame());
    if (text.empty())
        return;
    // The answer handler captures nothing of this window, so it can run after the window is gone;
    // the notices are checked for the same reason.
    Services().Chat->SendChatMessage({_ouid, text}, [](const HTTPUtils::BaseResult& result) {
        if (auto notices = PassingNotices::Instance(); notices && result.resultCode != ResultCode::Ok)
            notices->QueueFadeOutPopup(Localized("social.chat.notsent"));
    });
}

// The same Return would close a chat whose line is empty already.
Routine FriendsChatWin::EmptyInputNextFrame() {
    co_await NextFrame();
    _inputMessage->SetText("");
}
