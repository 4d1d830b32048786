/*
 * Opens the avatar window on entering the state and saves the choice that the window reports
 * through `OnDone`. The window may arrive late, so `HandleWindowLoaded` connects it and keeps the
 * reference that `Disabled` needs to animate it out. After a successful save the player goes back
 * to the main menu if the menu is unlocked, or else on with the new player's guide.
 */
#include "social/profile/AvatarPickerState.h"

#include "audio/AudioPlaybackManager.h"
#include "engine/Bound.h"
#include "menu/StateMachine.h"
#include "menu/hints/NewPlayerGuide.h"
#include "services/core/ServicesManager.h"
#include "services/features/collection/GenericInventory.h"
#include "services/features/progress/Profile.h"
#include "social/profile/AvatarPickerWin.h"
#include "ui/animation/AnimationUtils.h"
#include "ui/windows/WinManager.h"

DESCRIBE(AvatarPickerState) {}

static constexpr const char* WindowName = "AvatarPickerWin";

static bool HasDone(Profile::OnboardingProgressType step) {
    return ServicesManager::Instance()->Profile->HasOnboardingProgress(step);
}

void AvatarPickerState::Enabled() {
    AudioPlaybackManager::TriggerBgMusicChange(AudioBgMusicTriggerType::AvatarPickerState);
    WinManager::Instance()->ShowWindow(WindowName, Bound(this, &AvatarPickerState::HandleWindowLoaded));
}

void AvatarPickerState::Disabled() {
    // Still null if the state is left before its window has loaded.
    if (_avatarPickerWin)
        AnimationUtils::PlayStandardOutAnimation(_avatarPickerWin->Object());
}

void AvatarPickerState::HandleWindowLoaded(SceneObject& window) {
    // The state may have been left while the window was loading.
    if (!IsActiveAndEnabled())
        return window.SetActive(false);
    _avatarPickerWin = window.GetComponent<AvatarPickerWin>();
    _avatarPickerWin->OnDone = Bound(this, &AvatarPickerState::HandleOnDone);
    AnimationUtils::PlayStandardInAnimation(window);
}

bool AvatarPickerState::HandleEscape() {
    return !HasDone(Profile::OnboardingProgressType::HasSelectedAvatar);
}

void AvatarPickerState::HandleOnDone(const std::string& avatarName) {
    auto answered = [this](const HTTPUtils::BaseResult& answer) {
        // After a failed save the player stays here. An answer that arrives when another state is
        // current must not move the player away from that one.
        if (answer.resultCode != ResultCode::Ok || !IsCurrent())
            return;
        if (HasDone(Profile::OnboardingProgressType::HasUnlockedMenu))
            StateMachine()->GoBackToPreviousState("MainMenu");
        else
            NewPlayerGuide::Get().OnAvatarSelected();
    };
    // An avatar can only be chosen once the list of the player's avatars is loaded.
    const Ref<GenericInventory> inventory = ServicesManager::Instance()->GenericInventory;
    // Copies the name, the inventory and the handler, because a refresh may call this after the
    // method has returned and its locals are gone.
    auto send = Bound(this, [=, this] { inventory->SetSelected("avatar", avatarName, Bound(this, answered)); });
    if (inventory->GetAvailable("avatar").empty())
        inventory->Refresh(send);
    else
        send();
}
