#pragma once

#include <functional>
#include <string>

#include "engine/Component.h"
#include "services/core/ProfileRecords.h"
#include "ui/windows/UiInputController.h"

class CollectionProgress;
class FriendsSearchWin;
class GenericProfileWin;
class ProfileCard;
class ProfileRanks;

// What the player can do about the one whose profile is shown, and the search for another one.
class FriendProfileWin : public Component {
    DESCRIBED(FriendProfileWin, Component)

public:
    void SetData(const std::string& ouid, const std::string& nickname, const Ref<FriendsSearchWin>& searchWin);

private:
    void Created() override;
    void EachFrame() override;
    void UpdateUi();
    void Search(const std::string& name);

    Ref<TextField> _searchStringInputField;
    Ref<Button> _searchClearBtn;
    Ref<Button> _addFriendBtn;
    Ref<Button> _removeFriendBtn;
    Ref<Button> _unblockBtn;
    Ref<Button> _blockBtn;

    std::string _ouid;
    std::string _nickname;
    Ref<FriendsSearchWin> _searchWin;
    int32_t _friendsDataId = 0;
    int32_t _blockedDataId = 0;
};

// What all may see of another player.
class GenericProfileWin : public Component, public UiInputController::EscHandler {
    DESCRIBED(GenericProfileWin, Component)

public:
    // Loads it, and shows nothing yet.
    static void Create(std::function<void(GenericProfileWin& window)> onCreated);

    void Show();
    void SetData(const ProfileForOuidResponse& response);
    void EnableFriendsProfileWin(const std::string& ouid, const std::string& nickname,
                                 const Ref<FriendsSearchWin>& searchWin);
    // Hides the window and destroys it.
    void Hide();

    bool HandleEscape() override;

private:
    void Created() override;

    Ref<Button> _overlay;
    Ref<Button> _closeButton;
    Ref<ProfileCard> _profileCard;
    Ref<ProfileRanks> _ranks;
    Ref<CollectionProgress> _collectionProgress;
    Ref<FriendProfileWin> _friendProfileWin;
};
