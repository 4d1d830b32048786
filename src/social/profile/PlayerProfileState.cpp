/*
 * Drives the profile screen of the menu. Enabling the state opens the window by name, and
 * HandleOnWindowLoaded then connects its pages to the avatar picker, the choice of titles and the
 * navigation. Each change of page, profile answer or title answer leads to UpdateUi, which redraws
 * the current page.
 */
#include "social/profile/PlayerProfileState.h"

#include "audio/AudioPlaybackManager.h"
#include "engine/Bound.h"
#include "menu/hints/MenuHints.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Stats.h"
#include "social/profile/PlayerProfileNavWin.h"
#include "social/profile/PlayerProfileTitles.h"

DESCRIBE(PlayerProfileState) {}

void PlayerProfileState::Enabled() {
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::PlayerProfileState);
    OpenWindow("PlayerProfileNavWin");
}

void PlayerProfileState::FirstFrame() {
    ServicesManager::Instance()->Stats->Refresh();
}

void PlayerProfileState::Disabled() {
    // The navigation may already be gone when the state is disabled.
    if (auto navigation = MainMenuNavManager::Instance())
        navigation->OnNavEnterMinor.RemoveAll(this);
}

void PlayerProfileState::HandleOnWindowLoaded(SceneObject& window) {
    _navWin = window.GetComponent<PlayerProfileNavWin>();
    _navWin->_landingWin->OnAvatarClick.Add(this, [this] { ChangeState("AvatarPickerState"); });
    _navWin->_titlesWin->OnTitleItemSelected.Add(
        this, [this](const std::string& key) { Titles::Select(key, Bound(this, &PlayerProfileState::UpdateUi)); });
    window.SetActive(true);

    // After the pages' own handlers, so that a page is active when it is drawn.
    MainMenuNavManager& navigation = *MainMenuNavManager::Instance();
    navigation.OnNavEnterMinor.Add(this, &PlayerProfileState::UpdateUi);
    // Draws at once if the profile is there; otherwise the refresh draws when it calls back.
    if (Profile& profile = *ServicesManager::Instance()->Profile; profile.IsReady()) {
        UpdateUi();
    } else {
        Log::Warning("ServicesManager ProfileDescription not ready yet, requesting refresh.");
        profile.Refresh(Bound(this, &PlayerProfileState::UpdateUi));
    }
    if (auto tab = navigation.GetMinorNavTabTransform(MainMenuNavData::Id::Profile_Titles))
        MenuHints::Tell(MenuHints::OnEnterPlayerProfileState, tab);
}

// Also serves as a callback for requests, which may answer when there is no window; _navWin is not
// touched then.
void PlayerProfileState::UpdateUi() {
    if (Window())
        _navWin->UpdateUi();
}
