#pragma once

#include <string>

#include "engine/Component.h"

// What tells of friends while their panel is closed.

// A banner for each new request, and then for each friend who has come online.
class FriendNotification : public Component {
    DESCRIBED(FriendNotification, Component)

private:
    enum class NotificationType : uint8_t { NewRequest, FriendIsOnline };

    void EachFrame() override;
    Routine Notify(std::string text, NotificationType type, std::string ouid);
    void KeepClearOfChat();

    Ref<SceneObject> _container;
    Ref<Label> _label;
    // Where the banner hangs, and where it does while the chat is open.
    float _height = -160;
    float _heightWithChat = -160;

    RoutineHandle _showing;
};

// The numbers on the button of the panel: friends online, and their messages that the player has not read.
class FriendsButton : public Component {
    DESCRIBED(FriendsButton, Component)

private:
    void EachFrame() override;
    void UpdateUnreadMessageCount();

    Ref<Label> _onlineCount;
    Ref<Label> _unreadMessageCount;
    Ref<SceneObject> _unreadMessageCountContainer;

    // -1 until the services are there.
    int32_t _lastCount = -1;
    // The change counter of the list that was counted last.
    int32_t _friendsDataId = -1;
};
