#pragma once

#include <string>
#include <vector>

#include "engine/Event.h"
#include "engine/SceneObject.h"
#include "engine/draw/Sprite.h"

class ChatMessageEntry;

// The chat with one friend at a time.
class FriendsChatWin : public Component {
    DESCRIBED(FriendsChatWin, Component)

public:
    // Tells the id of the friend who is shown now.
    Event<const std::string&> OnShow;
    Event<> OnHide;

    void Show(const std::string& ouid);
    void Hide();
    bool IsVisible() const { return Object().IsActive(); }
    const std::string& GetSelectedOuid() const { return _ouid; }

    // Opens the chat with whom the player wrote to last, or closes one in which nothing is being written.
    void ChatWinQuickOpen();
    // Shows new messages.
    void Refresh();
    // Follows a new list of friends.
    void RefreshUI();

private:
    void Created() override;
    void Enabled() override;
    void Disabled() override;
    void EachFrame() override;

    void Select(const std::string& ouid);
    void UpdateDropdown();
    void UpdateInputState();
    void DropdownOnValueChanged(int index);
    void SetExpanded(bool isExpanded);
    void SendChatMessage();
    Routine EmptyInputNextFrame();

    Ref<SceneObject> _bigChatSection;
    Ref<TextField> _inputMessage;
    Ref<Dropdown> _dropdownFriendSelect;
    Ref<Toggle> _openChatToggle;
    Ref<Button> _closeWindowBtn;
    Ref<SceneObject> _messageLayout;
    Ref<ChatMessageEntry> _chatMessageTemplate;
    Asset<Sprite> _historyIndicatorNew;
    Asset<Sprite> _historyIndicatorExists;

    std::string _ouid;
    int32_t _historyMessageId = 0;
    // The ids behind the options.
    std::vector<std::string> _dropdownFriends;
    std::string _popupGuid;
    bool _shouldUpdateLayout = false;
};
