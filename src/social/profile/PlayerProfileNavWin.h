#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

class PlayerProfileCollectionWin;
class PlayerProfileTitles;
class ProfileCard;
class ProfileRanks;

// The first page of the profile: who the player is, and the ranks.
class PlayerProfileLandingWin : public Component {
    DESCRIBED(PlayerProfileLandingWin, Component)

public:
    Event<> OnAvatarClick;

    void UpdateUi();

private:
    void Created() override;

    Ref<ProfileCard> _profileCard;
    Ref<ProfileRanks> _ranks;
    Ref<Button> _avatarBtn;
};

// Holds the pages of the profile, which come and go with the tabs of the navigation.
class PlayerProfileNavWin : public Component {
    DESCRIBED(PlayerProfileNavWin, Component)

public:
    Ref<PlayerProfileLandingWin> _landingWin;
    Ref<PlayerProfileTitles> _titlesWin;

    // Fills the current page. Matches, statistics and gifts fill themselves.
    void UpdateUi();

private:
    Ref<PlayerProfileCollectionWin> _collectionWin;
};
