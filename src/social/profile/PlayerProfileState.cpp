#include "social/profile/PlayerProfileState.h"

#include "audio/AudioPlaybackManager.h"
#include "engine/Bound.h"
#include "menu/hints/MenuHints.h"
#include "menu/navigation/MainMenuNavChangeAnimator.h"
#include "menu/navigation/MainMenuNavManager.h"
#include "services/core/ServicesManager.h"
#include "services/features/progress/Profile.h"
#include "services/features/progress/Stats.h"
#include "social/profile/PlayerProfileNavWin.h"
#include "social/profile/PlayerProfileTitles.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/windows/WinManager.h"

DESCRIBE(PlayerProfileState) {}

static constexpr const char* WindowName = "PlayerProfileNavWin";

void PlayerProfileState::Enabled() {
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::PlayerProfileState);
    ServicesManager::Instance()->Stats->Refresh();
    // That of the last visit may still be fading out, to be destroyed.
    if (WinManager::Instance()->GetWindow(WindowName))
        WinManager::Instance()->DestroyWindow(WindowName);
    WinManager::Instance()->PreloadWin(WindowName, Bound(this, &PlayerProfileState::HandleWindowLoaded));
}

void PlayerProfileState::Disabled() {
    if (auto navigation = MainMenuNavManager::Instance())
        navigation->OnNavEnterMinor.RemoveAll(this);
}

Routine PlayerProfileState::StartExiting(std::string) {
    if (Ref<PlayerProfileNavWin> window = std::exchange(_navWin, nullptr))
        MainMenuNavChangeAnimator::EnsureWindowGetsHidden(&window->Object(), true);
    co_return;
}

void PlayerProfileState::HandleWindowLoaded(SceneObject& window) {
    if (!IsCurrent())
        return WinManager::Instance()->DestroyWindow(WindowName);
    if (_navWin)
        return;
    _navWin = window.GetComponent<PlayerProfileNavWin>();
    _navWin->_landingWin->OnAvatarClick.Add(this, [this] { ChangeState("AvatarPickerState"); });
    _navWin->_titlesWin->OnTitleItemSelected.Add(
        this, [this](const std::string& key) { Titles::Select(key, Bound(this, &PlayerProfileState::UpdateUi)); });
    window.SetActive(true);

    // After the pages' own handlers, so that a page is active when it is drawn.
    MainMenuNavManager& navigation = *MainMenuNavManager::Instance();
    navigation.OnNavEnterMinor.Add(this, &PlayerProfileState::UpdateUi);
    if (Profile& profile = *ServicesManager::Instance()->Profile; profile.IsReady()) {
        UpdateUi();
    } else {
        Log::Warning("ServicesManager ProfileDescription not ready yet, requesting refresh.");
        profile.Refresh(Bound(this, &PlayerProfileState::UpdateUi));
    }
    if (auto tab = navigation.GetMinorNavTabTransform(MainMenuNavData::Id::Profile_Titles))
        MenuHints::Tell(MenuHints::OnEnterPlayerProfileState, tab);
}

void PlayerProfileState::UpdateUi() {
    if (_navWin)
        _navWin->UpdateUi();
}

void PlayerProfileState::HideForPurchasePicker() {
    if (_navWin)
        AnimationUtils::PlayStandardOutAnimation(_navWin->Object());
}

void PlayerProfileState::ShowAfterPurchasePicker() {
    if (_navWin)
        AnimationUtils::PlayStandardInAnimation(_navWin->Object());
}
