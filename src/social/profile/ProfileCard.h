#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/Component.h"
#include "services/core/ProfileRecords.h"
#include "social/LatestPicture.h"

class LocalizeScrivenTelvo;
class ProfileProgressWidget;

// Who a player is: avatar, name, title and level.
class ProfileCard : public Component {
    DESCRIBED(ProfileCard, Component)

public:
    // Does nothing until the profile is there. A guest is named after the avatar, until there is an account.
    void ShowOwn();
    // Before the content is loaded, avatar and title are left out.
    void Show(const ProfileStruct& profile, const std::vector<SelectedItem>& categories);

private:
    void EachFrame() override;
    void ShowAvatar(const std::string& avatarName);
    void ShowTitle(const std::string& titleKey);

    Ref<Image> _avatarImage;
    // Shows the avatar in a round picture instead of as a full figure.
    bool _showsRoundPicture = false;
    Ref<Label> _playerNameText;
    Ref<LocalizeScrivenTelvo> _playerTitleText;
    Ref<Image> _playerTitleBanner;
    Ref<ProfileProgressWidget> _profileProgressWidget;

    // None on the card of somebody else.
    std::optional<std::string> _ownName;
    // The backend may take a new one after its picker was left.
    std::string _ownAvatar;
    LatestPicture _avatar;
};
