#pragma once

#include "engine/Component.h"
#include "services/core/ProfileRecords.h"

class AvatarImage;

// One of the two profiles, as a tab that can be chosen.
class AccountLinkingConflictWinChoiceWidget : public Component {
    DESCRIBED(AccountLinkingConflictWinChoiceWidget, Component)

public:
    struct Options {
        // Guests have no name of their own, but one that goes with their avatar.
        bool IsGuestAccount = false;
    };
    void SetData(const ProfileForOuidResponse& profileData, Options options);

private:
    void Created() override;
    void HandleViewProfile();
    void ShowAvatar();

    Ref<Toggle> _mainToggle;
    Ref<Button> _viewProfileBtn;
    Ref<Label> _profileNameLbl;
    Ref<Label> _profileSummaryLbl;
    Ref<AvatarImage> _avatarImage;

    ProfileForOuidResponse _profileData;
};
