/*
 * Redraws whichever profile page the minor navigation points at. PlayerProfileNavWin passes the
 * call to that page, and the landing page fills its card and ranks from the player's own data.
 */
#include "social/profile/PlayerProfileNavWin.h"

#include "engine/ui/Button.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "social/profile/CollectionProgress.h"
#include "social/profile/PlayerProfileTitles.h"
#include "social/profile/ProfileCard.h"
#include "social/profile/ProfileRanks.h"

DESCRIBE(PlayerProfileLandingWin, _profileCard, _ranks, _avatarBtn);
DESCRIBE(PlayerProfileNavWin, _landingWin, _collectionWin, _titlesWin);

void PlayerProfileLandingWin::Created() {
    _avatarBtn->OnClick.Add(this, [this] { OnAvatarClick(); });
}

void PlayerProfileLandingWin::UpdateUi() {
    // Without a ready profile the page stays as it is, so UpdateUi has to be called again once the
    // data is there.
    if (!ServicesManager::Instance()->Profile->IsReady())
        return;
    _profileCard->ShowOwn();
    _ranks->ShowOwn();
}

void PlayerProfileNavWin::UpdateUi() {
    using enum MainMenuNavData::Id;
    switch (MainMenuNavManager::Instance()->MinorNavId()) {
        case Profile_Overview:
            return _landingWin->UpdateUi();
        case Profile_Collection:
            return _collectionWin->UpdateUi();
        case Profile_Titles:
            return _titlesWin->UpdateUi();
        default:
            return;
    }
}
