#pragma once

#include <functional>
#include <string>
#include <vector>

#include "engine/Component.h"
#include "engine/Event.h"
#include "services/core/social/ChatHistory.h"
#include "ui/windows/UiInputController.h"

class BlockedUserEntry;
class BlockedUserEntryListGroup;
class ChallengeFlow;
class FriendEntry;
class FriendEntryListGroup;
class FriendRequestEntry;
class FriendRequestEntryListGroup;
class FriendsChatWin;
class FriendsSearchWin;
class RecentMessagesOverlay;
class UIPopupWindow;

// The panel of friends, requests and blocked players, with the chat beside it, in the menus and in a match. It follows
// the services by their change counters. FriendsWinChallenges.cpp has the dialogs of a challenge.
class FriendsWin : public Component, public UiInputController::EscHandler {
    DESCRIBED(FriendsWin, Component)

public:
    NESTED_ENUM(Mode, int32_t, Uninitialized, MainMenu, Match);

    // The panel of this scene; none before it is initialised.
    static Ref<FriendsWin> Current();
    static Colour GetMessageTextColor(MessageType type);
    // As long as that window is open. For windows that lie in front of all others while the player waits there: friends
    // may write meanwhile.
    static void StayInFrontOf(SceneObject& window);

    void Initialize(Mode mode);

    bool IsFriendsPanelVisible() const;
    bool IsChatVisible() const;
    void ToggleFriendsPanel() { IsFriendsPanelVisible() ? HideFriendsPanelAndChatWin() : ShowFriendsPanel(); }
    void ToggleChatWin();
    void HideFriendsPanelAndChatWin();
    bool HandleEscape() override;
    Ref<SceneObject> EscapeFace() const override;

    int32_t GetOnlineFriendsCount() const { return _onlineFriendsCount; }
    void OnViewProfile(const std::string& ouid, const std::string& nickname);

    // Lets the player choose the options of the match, then challenges the friend.
    void OnPlayMatch(const std::string& ouid);

private:
    void Created() override;
    void EachFrame() override;
    void Destroyed() override;

    void ReturnToPlace();
    void ShowFriendsPanel();
    void LightWindows();
    void ShowOverlay();
    void HideOverlay();
    void HandleDoNotDisturb(bool isOn);

    void UpdateRequestList();
    void UpdateFriendLists();
    void UpdateActionButtons();
    void RefreshChatAlerts();

    Ref<FriendEntry> FindFriendEntry(const std::string& ouid) const;
    void SelectFriendEntry(const std::string& ouid);
    void HandleFriendSelected(FriendEntry& entry);
    void HandleChatShown(const std::string& ouid);
    void HandleChatHidden();
    void HandlePreviewSelected(const Message& message);
    void PartFromSelected(void (*ask)(const std::string& ouid, const std::string& username,
                                      std::function<void()> onAnswer));

    void ListenTo(ChallengeFlow& flow);
    static void RefuseChallenge(const std::string& type, const std::string& payload);
    Routine ShowProfile(std::string ouid, std::string nickname);
    void AskForAnswer(const std::string& ouid, std::function<void(bool isAccepted)> answer);

    Colour _incomingTextColor{0.7f, 0.7f, 0.7f, 1};
    Colour _outGoingTextColor{1, 1, 1, 1};
    Ref<FriendsChatWin> _chatWin;
    Ref<RecentMessagesOverlay> _recentMessagesOverlay;
    Ref<FriendsSearchWin> _searchWin;
    Ref<Rectangle> _friendsPanel;
    Ref<Button> _friendsPanelOverlay;
    // Pictures behind the panel in the menus, and between the panel and the house beside it.
    Ref<SceneObject> _street;
    Ref<SceneObject> _washingLine;
    Ref<Button> _closeButton;
    Ref<Label> _username;
    Ref<Toggle> _doNotDisturbToggle;
    // Each of the two toggles shows its section of the panel.
    Ref<Toggle> _friendsToggle;
    Ref<Toggle> _blockedToggle;
    Ref<Label> _requestsTitle;
    Ref<Label> _friendsTitle;
    Ref<Label> _blockedTitle;
    Ref<FriendRequestEntry> _requestEntryTemplate;
    Ref<FriendEntry> _friendEntryTemplate;
    Ref<BlockedUserEntry> _blockedUserTemplate;
    // On the containers of the entries.
    Ref<FriendRequestEntryListGroup> _requestsListGroup;
    Ref<FriendEntryListGroup> _friendsListGroup;
    Ref<BlockedUserEntryListGroup> _blockedListGroup;
    Ref<SceneObject> _noRequests;
    Ref<SceneObject> _noFriends;
    Ref<SceneObject> _noBlocked;
    Ref<Button> _addFriend;
    Ref<Button> _removeFriend;
    Ref<Button> _blockUser;
    Ref<Button> _unblockUser;

    Mode _mode = Mode::Uninitialized;
    Ref<SceneObject> _windowBehind;
    // What usually lies next in front of the panel.
    Ref<SceneObject> _neighbour;
    // The counters of the services, as last shown.
    int32_t _requestsDataId = -1;
    int32_t _friendsDataId = -1;
    int32_t _blockDataId = -1;
    int32_t _recentMessageId = 0;
    int32_t _onlineFriendsCount = 0;
    RoutineHandle _profile;

    // Forgotten as soon as it begins to close, because other dialogs use the same object afterwards.
    Ref<UIPopupWindow> _requestPopup;
};
